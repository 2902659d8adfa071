#include "kivadd/commands.h"

// Handlers whose topic isn't written yet.
namespace commands {

void SetDshLine() {}
void SetSldLine() {}
void SetUvByEnt() {}
void MatByEnt() {}
void AutoMapUV() {}
void RrMat() {}

} // namespace commands

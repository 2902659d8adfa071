#include "kivadd/commands.h"

// Handlers whose topic isn't written yet.
namespace commands {

void SetDshLine() {}
void SetSldLine() {}

} // namespace commands

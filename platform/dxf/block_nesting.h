#pragma once

struct DrawingData;

// Whether all blocks can be drawn and measured in a time that somebody would wait for. They can't when they
// nest or multiply as those of no drawing do, or when one shows itself.
enum class Nesting { Fine, Excessive, Endless };
Nesting nestingOf(const DrawingData& data);

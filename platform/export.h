#pragma once

// Marks what the platform library offers to the program and its modules; everything else stays inside it.
#define KIV_PLATFORM __attribute__((visibility("default")))

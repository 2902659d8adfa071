#include "app/main_window.h"

#include <cstdio>

int runWindow() {
    std::fputs("There is no window yet; use --script FILE.\n", stderr);
    return 1;
}

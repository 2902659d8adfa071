#!/bin/bash
# check_format.sh ROOT: fails when a source isn't laid out as .clang-format wants it, and says where.
cd "$1" || exit 1
find . -path './build*' -prune -o \( -name '*.cpp' -o -name '*.h' \) -print0 |
  xargs -0 -P "$(nproc)" -n 60 clang-format --dry-run --Werror

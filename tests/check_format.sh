#!/bin/bash
# check_format.sh ROOT: fails when a source isn't laid out as .clang-format wants it, and says where. With
# KIV_ACCEPT it lays them out.
cd "$1" || exit 1
[[ $(clang-format --version) =~ version\ 14 ]] || exit 77 # the version that the layout was made for
find . -path './build*' -prune -o \( -name '*.cpp' -o -name '*.h' \) -print0 |
  xargs -0 -P "$(nproc)" -n 60 clang-format $([ -n "$KIV_ACCEPT" ] && echo -i || echo --dry-run --Werror)

#!/bin/bash
# check_layers.sh ROOT LAYER...: fails when an include points upwards. The layers are folders, from the bottom
# to the top. Of the files that lie in a library's own folder, the headers are its floor (export.h) and the
# sources its roof (module.cpp).
cd "$1" && shift || exit 1
libraries=$(printf '%s\n' "$@" | grep -v /)
grep -rHnE "^#include (\"|<($(paste -sd'|' <<< "$libraries")|app)/)" $libraries | awk -F'["<>]' -v layers="$*" '
  BEGIN {
    count = split(layers, layer, " ")
    for (i = 1; i <= count; i++) { split(layer[i], part, "/"); level[layer[i]] = roof[part[1]] = i }
  }
  function levelOf(file,  part, inner) {
    if (split(file, part, "/") == 2)
      return file ~ /\.h$/ ? level[part[1]] : roof[part[1]]
    inner = level[part[1] "/" part[2] "/" part[3]]
    return inner ? inner : level[part[1] "/" part[2]]
  }
  {
    split($1, place, ":")
    from = levelOf(place[1]); to = levelOf($2)
    if (!from || !to || to > from) {
      print place[1] ":" place[2] ": " $2 (from && to ? " lies above it" : ": one of the two lies in no layer")
      failed = 1
    }
  }
  END { exit failed || !NR }'

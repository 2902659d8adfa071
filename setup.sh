#!/bin/bash
# setup.sh [TARGET]: installs what the build needs on Debian 12 and 13, if something is missing, and builds
# TARGET. ./start calls it for the program (kiv), ./check for everything (all), which needs more.
cd "$(dirname "$(readlink -f "$0")")" || exit 1
set -o pipefail
export PATH # which cmake needs, also without an environment
[ "$(locale charmap 2> /dev/null)" = UTF-8 ] || export LC_ALL=C.UTF-8 # or newer Qt tools remark on it
packages="cmake ninja-build ccache g++ lld pkg-config qt6-base-dev qt6-svg-dev qt6-image-formats-plugins libqt6sql6-sqlite
  libqt6sql6-odbc libocct-foundation-dev libocct-modeling-data-dev libocct-modeling-algorithms-dev
  libocct-visualization-dev libocct-data-exchange-dev libocct-ocaf-dev libtbb-dev libgl-dev libgl1-mesa-dri
  libfontconfig-dev fonts-noto-cjk qt6-translations-l10n zlib1g-dev libxlsxwriter-dev xdg-utils"
# Newer releases have what reads the pictures of the dialogs in a package of its own. Others don't know its
# name, which as a pattern stops nothing there.
ls /usr/lib/*/qt6/plugins/imageformats/libqsvg.so &> /dev/null ||
  packages+=" ~nqt6-svg-plugins~r$(dpkg --print-architecture)"
[ "$1" = kiv ] || packages+=" libgtest-dev libgmock-dev libbenchmark-dev clang-format xvfb xauth unzip"

# Says every quarter of a minute how far the work is, from the lines with a percentage; all others are shown.
showProgress() {
  local began=$SECONDS next=$((SECONDS + 15)) line took doing
  while IFS= read -r line; do
    if [[ ! $line =~ ^(@|dlstatus:[0-9]+:|pmstatus:[^:]+:)\ *([0-9]+) ]]; then
      [[ $line =~ ^ninja:\ (Entering|no\ work) ]] || echo "$line"
    elif ((SECONDS >= next)); then
      next=$((SECONDS + 15)) took=$((SECONDS - began))
      [[ $line == dl* ]] && doing="Downloading packages" || doing=$1
      printf '%s: %d %% after %d:%02d minutes\n' "$doing" "${BASH_REMATCH[2]}" $((took / 60)) $((took % 60))
    fi
  done
}

# For root. Other programs use apt too: a fresh desktop refreshes its lists by itself.
installPackages() {
  exec 3>&1
  local refused said waits
  patiently() {
    until said=$(apt-get -qq -o APT::Status-Fd=3 "$@" 2>&1 > /dev/null); do
      [[ $said =~ (get|to|frontend)\ lock ]] && ((SECONDS < 1800)) || return
      [ -n "$waits" ] || echo "Another program is installing packages; this one waits for it."
      waits=yes
      sleep 3
    done
  }
  patiently update -o APT::Status-Fd=-1; refused=$said # a dead repository mustn't keep the others from being used
  patiently install -y --no-install-recommends "$@" || { echo "$refused"; tail -n 12 <<< "$said"; return 1; }
}

# Whether a source of the program is newer than a file, or there is no such file.
isOlder() {
  local folders=$(ls -d */ | grep -vE '^(build.*|bench|data|docs|samples|tests)/$')
  [ -n "$(find CMakeLists.txt setup.sh $folders -newer "$1" -print -quit 2>&1)" ]
}
# A folder that was moved or copied has brought along the build of its former place, where that would go on.
isFromElsewhere() {
  [ -e build/CMakeCache.txt ] && ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" build/CMakeCache.txt
}
# Its program is as good as before, if it came along too and finds on this computer what it needs.
runsHere() { ! isFromElsewhere || { [ ! -L build ] && build/kiv --help > /dev/null 2>&1; }; }
canWrite() { mkdir -p build && [ -w build ] && { [ ! -e build/.ninja_log ] || [ -w build/.ninja_log ]; }; }

# Whoever finds the program up to date neither configures nor writes: somebody else may have built it.
[ "$1" = kiv ] && [ -x build/kiv ] && ! isOlder build/built && runsHere && exit 0
if [ -n "$1" ] && ! canWrite 2> /dev/null; then
  owner=$(stat -c %U build/.ninja_log 2> /dev/null || stat -c %U .)
  if [ "$1" = kiv ] && [ -x build/kiv ]; then
    ! isOlder build/kiv || echo "The program is older than its sources; $owner can build it anew with $PWD/start."
    exit 0
  fi
  echo "$(id -un) may not write in $PWD: $owner has to build the program, with $PWD/start."
  exit 1
fi

misread='&$#;[]"\|<>' # in a path, by CMake, Qt's tools or ccache
if [ -n "$1" ] && [[ $PWD == *["$misread"]* ]]; then
  echo "The program can't be built in $PWD: no folder on the way there may have one of $misread in its name."
  exit 1
fi

missing=$(dpkg-query -W -f='${Package} ${db:Status-Status}\n' $packages 2>/dev/null | awk '$2 == "installed" {print $1}' |
  sort | comm -13 - <(tr -s ' \n' '\n' <<< "$packages" | grep . | sort))
if [ -n "$missing" ]; then
  echo "Installing packages, which can take some minutes: "$missing
  sudo=$([ "$(id -u)" = 0 ] || command -v sudo || echo false)
  $sudo env DEBIAN_FRONTEND=noninteractive LC_ALL=C bash -c "$(declare -f installPackages)"'; installPackages "$@"' - $missing |
    showProgress "Installing packages" || {
    echo "They could not be installed. If you may not install packages, let the administrator (root) run this, and start again:"
    echo "  apt-get update; apt-get install --no-install-recommends "$missing
    exit 1
  }
fi
[ -n "$1" ] || exit 0

# The compiler's cache mustn't stop the build where it can't be written.
{ cache=$(ccache -k cache_dir) && mkdir -p "$cache" && [ -w "$cache" ]; } 2> /dev/null || export CCACHE_DISABLE=1
isFromElsewhere && { rm -rf build && mkdir build || exit 1; }
if [ ! -x build/kiv ]; then
  echo "Building the program, which takes some minutes the first time."
elif isOlder build/built; then
  echo "Building what is new."
fi
# Fewer compilers than Ninja would start where memory is short: one takes up to half a gigabyte.
most=$(ninja -h 2>&1 | sed -n 's/.*-j N.*default=\([0-9]*\).*/\1/p')
jobs=$(awk -v most="$most" '/^MemAvailable/ {fit = int($2 / 500000); if (fit < most) print fit < 1 ? 1 : fit}' /proc/meminfo)
touch build/begun && cmake -B build -G Ninja > /dev/null &&
  NINJA_STATUS="@%p " ninja -C build ${jobs:+-j "$jobs"} "$1" | showProgress Building && mv build/begun build/built

#!/bin/bash
# Installs what the build needs on Debian 12, if something is missing. Called by ./start and ./check.
packages="cmake ninja-build ccache g++ lld pkg-config qt6-base-dev qt6-svg-dev libqt6sql6-sqlite
  libqt6sql6-odbc libsqliteodbc libocct-foundation-dev libocct-modeling-data-dev libocct-modeling-algorithms-dev
  libocct-visualization-dev libocct-data-exchange-dev libocct-ocaf-dev libtbb-dev libgtest-dev libgmock-dev
  libbenchmark-dev clang-format libgl-dev libgl1-mesa-dri libfontconfig-dev fonts-noto-cjk qt6-translations-l10n xvfb xauth
  zlib1g-dev libxlsxwriter-dev unzip xdg-utils"
missing=$(dpkg-query -W -f='${Package} ${db:Status-Status}\n' $packages 2>/dev/null | awk '$2 == "installed" {print $1}' |
  sort | comm -13 - <(tr -s ' \n' '\n' <<< "$packages" | grep . | sort))
[ -z "$missing" ] && exit 0
echo "Installing: "$missing
sudo=$([ "$(id -u)" = 0 ] || echo sudo)
$sudo apt-get update -qq && $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing > /dev/null

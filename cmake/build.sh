# Sourced by play, test, bench and others: installs what is missing, configures, builds.
# Usage: prepare PRESET TARGET...

set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

# Checkouts share what they have compiled, so a second one builds within seconds.
export CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1 CCACHE_MAXSIZE=20G
# Precompiled headers are identified by what went into them; see cmake/precompile.
export CCACHE_PCH_EXTSUM=1 CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime,locale
# These options contain the path of this folder only to remove it from the output.
export CCACHE_IGNOREOPTIONS="-fdebug-compilation-dir=* -ffile-prefix-map=*"

install_packages() {
  local list stamp missing
  list=$(grep -v '^#' cmake/packages.txt)
  stamp=build/packages-$(md5sum < cmake/packages.txt | cut -c1-12)
  [ -e "$stamp" ] && return
  missing=$(comm -23 <(sort <<< "$list") \
    <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' 2>/dev/null | sed -n 's/^installed //p' | sort -u))
  if [ -n "$missing" ]; then
    echo "Installing: $(echo $missing)"
    local sudo=
    [ "$(id -u)" = 0 ] || sudo=sudo
    # A package source that is gone must not stop the others. And users who may not install anything can still
    # play without the packages that only the tests need.
    $sudo env DEBIAN_FRONTEND=noninteractive sh -c \
      'apt-get update -qq; apt-get install -qq -y --no-install-recommends "$@" > /dev/null' sh $missing ||
      { echo "Continuing without them"; return; }
  fi
  touch "$stamp"
}

prepare() {
  local preset=$1 home
  shift
  # Editors set breakpoints by absolute path, so debug builds contain the path of this folder and are not
  # shared.
  [ "$preset" != debug ] || unset CCACHE_NOHASHDIR
  mkdir -p build
  exec {lock}> build/lock  # two builds at once would break each other
  flock -n "$lock" || { echo "Waiting for another build in this folder"; flock "$lock"; }
  install_packages
  home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "build/$preset/CMakeCache.txt" 2> /dev/null || true)
  if [ ! -e "build/$preset/build.ninja" ] || [ ! "$home" -ef . ]; then  # the checkout may have been moved
    cmake --fresh --preset "$preset" > /dev/null
  fi
  # Updated system headers keep old dates, so the build would not notice that a precompiled header is
  # outdated.
  for headers in "build/$preset"/*.headers; do
    md5sum --status -c "$headers" 2> /dev/null || rm -f "${headers%.headers}"
  done
  set -- cmake --build "build/$preset" --target "$@" -- ${JOBS:+-j "$JOBS"}
  if [ -t 1 ]; then
    "$@"  # may take minutes, and shows its progress
  else
    "$@" --quiet 2>&1 | sed -uE '/^(-- |ninja: no work to do)/d'
  fi
  exec {lock}>&-
}

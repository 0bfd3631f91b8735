# Shared by play, test, bench and .ci/run: installs missing packages and builds. Sourced, never run. `--help` prints
# the comment at the top of the command's own file.
set -euo pipefail
if [ "${1:-}" = --help ]; then
  sed -n '2,/^[^#]/s/^# \{0,1\}//p' "$0"
  exit
fi
cd "$(dirname "${BASH_SOURCE[0]}")/.."

install_packages() {
  local missing
  missing=$(comm -23 <(grep -v '^#' packages.txt | sort) \
    <(dpkg-query -W -f '${db:Status-Abbrev}${Package}\n' 2>/dev/null | sed -n 's/^ii //p' | sort -u))
  [ -z "$missing" ] && return
  echo "Installing: $(echo $missing)"
  local root=()
  [ "$(id -u)" = 0 ] || root=(sudo)
  "${root[@]}" apt-get update -qq
  "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing > /dev/null
}

# build PRESET [target ...]
build() {
  local preset=$1
  shift
  install_packages
  local made_in
  made_in=$(sed -n 's/^CMAKE_CACHEFILE_DIR:INTERNAL=//p' "build/$preset/CMakeCache.txt" 2> /dev/null) || true
  [ -z "$made_in" ] || [ "$made_in" -ef "build/$preset" ] || rm -rf "build/$preset"  # CMake refuses a moved folder
  # Always with g++, also where CXX names another compiler: Debian's Asio has coroutines for no other.
  [ "build/$preset/build.ninja" -nt CMakePresets.json ] || CXX=g++ cmake --preset "$preset" > /dev/null
  # In containers the home folder, where the compiler's cache belongs, often cannot be written.
  [ -w "${HOME:-}" ] || export CCACHE_DIR=${CCACHE_DIR:-$PWD/build/ccache}
  [ -e "build/$preset/.ninja_log" ] || echo "Building; the first time takes some minutes."
  local log
  log=$(mktemp)
  if ! cmake --build "build/$preset" ${1:+--target "$@"} ${JOBS:+-j "$JOBS"} -- --quiet > "$log" 2>&1; then
    head -n 200 "$log"  # the first error is the mistake, the rest follows from it
    rm -f "$log"
    exit 1
  fi
  rm -f "$log"
}

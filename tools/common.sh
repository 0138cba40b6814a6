# Shared by the commands of the checkout's top folder: sets up the machine and builds.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
build=${BUILD_DIR:-build}
case $build in /*) ;; *) build=$root/$build ;; esac

# install_missing [PACKAGE…]: installs the Debian packages that are missing, these too, and says which.
install_missing() {
  local wanted missing sudo=
  wanted="$(sed '/^#/d' "$root/tools/packages.txt") $*"
  missing=$(for p in $wanted; do
    [ "$(dpkg-query -W -f='${db:Status-Status}' "$p" 2>/dev/null)" = installed ] || echo "$p"
  done)
  [ -n "$missing" ] || return 0
  if ! command -v apt-get >/dev/null; then
    echo "These packages are needed, and this is no Debian system to install them on:" $missing >&2
    return 1
  fi
  [ "$(id -u)" = 0 ] || sudo=sudo
  echo "Installing:" $missing
  $sudo apt-get update -qq
  DEBIAN_FRONTEND=noninteractive $sudo apt-get install -y -qq --no-install-recommends $missing >/dev/null
}

# configure PRESET: makes the build folder of a preset.
configure() {
  cmake -S "$root" --preset "$1" -B "$build/$1" >"$build/$1.configure.log" 2>&1 ||
    { cat "$build/$1.configure.log" >&2; return 1; }
}

# build PRESET TARGET…
build() {
  local preset=$1
  shift
  cmake --build "$build/$preset" ${JOBS:+-j "$JOBS"} --target "$@"
}

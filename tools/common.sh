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
  [ "$1" != arm64 ] || { install_missing qemu-user && get_arm64_libraries "$build/arm64-libraries"; }
  cmake -S "$root" --preset "$1" -B "$build/$1" >"$build/$1.configure.log" 2>&1 ||
    { cat "$build/$1.configure.log" >&2; return 1; }
}

# build PRESET TARGET…
build() {
  local preset=$1
  shift
  cmake --build "$build/$preset" ${JOBS:+-j "$JOBS"} --target "$@"
}

# get_arm64_libraries FOLDER: Debian's, for the processor of a phone. They stand in a folder of their own, since some
# can't be installed beside those of this machine.
get_arm64_libraries() {
  local folder=$1 work=$1/packages archive link target options
  [ ! -e "$folder/complete" ] || return 0
  echo "Getting the libraries for arm64"
  rm -rf "$folder"
  mkdir -p "$work/lists/partial" "$work/archives/partial"
  touch "$work/status"
  options=(-qq -o Dir::State="$work" -o Dir::State::status="$work/status" -o Dir::Cache="$work"
    -o APT::Architecture=arm64 -o APT::Architectures=arm64 -o APT::Sandbox::User="$(id -un)")
  apt-get "${options[@]}" update
  apt-get "${options[@]}" install -y --download-only --no-install-recommends libstdc++-12-dev \
    $(grep -x 'lib.*-dev' "$root/tools/packages.txt") >/dev/null
  for archive in "$work"/archives/*.deb; do dpkg-deb -x "$archive" "$folder"; done
  find "$folder" -lname '/*' -printf '%p %l\n' | while read -r link target; do ln -sfnr "$folder$target" "$link"; done
  rm -r "$work"
  touch "$folder/complete"
}

# Sourced by ./play and ./test: installs what is missing and builds the programs that are named.
#   build game content
cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1

packages="g++ cmake ninja-build ccache mold pkg-config libsdl2-dev libsdl2-image-dev
libfreetype-dev libharfbuzz-dev libpng-dev libopenal-dev libsndfile1-dev libpugixml-dev
rapidjson-dev libprotobuf-dev protobuf-compiler libwebsockets-dev libavcodec-dev libavformat-dev libswscale-dev
libswresample-dev libzip-dev libdeflate-dev libsqlite3-dev libcurl4-openssl-dev zlib1g-dev libssl-dev libgtest-dev
libbenchmark-dev fonts-noto-color-emoji fonts-noto-cjk fonts-quicksand fonts-manrope
libfluidsynth-dev libebur128-dev musescore-general-soundfont-small libimgui-dev"

# Whoever builds another way sets these before calling build.
build_folder=build
build_options=()

say() { printf '%s\n' "$*" >&2; }

install_missing() {
  local missing=() sudo=
  for package in $packages; do
    [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
  done
  [ ${#missing[@]} = 0 ] && return
  say "Installing ${#missing[@]} packages: ${missing[*]}"
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || { say "Installing needs root: run this once as root, or install sudo."; exit 1; }
    sudo=sudo
  fi
  { $sudo apt-get update -qq && $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}"; } >/tmp/quillbarrow-install.log 2>&1 ||
    { tail -n 5 /tmp/quillbarrow-install.log >&2; say "The packages could not be installed."; exit 1; }
}

build() {
  install_missing
  [ -f "$build_folder/build.ninja" ] || say "Building: up to a quarter of an hour the first time, seconds from then on."
  { cmake -S . -B "$build_folder" -G Ninja "${build_options[@]}" && cmake --build "$build_folder" --target "$@"; } >build.log 2>&1 || {
    grep -a -E -A3 'error|undefined|FAILED|CMake Error' build.log | head -n 30 >&2
    say "The build failed; all of it is in build.log."
    exit 1
  }
}

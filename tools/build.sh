# Sourced by ./play and ./test: installs what is missing and builds the programs that are named.
#   build game content
cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1
set -o pipefail

packages="g++ cmake ninja-build ccache mold pkg-config libsdl2-dev libsdl2-image-dev
libfreetype-dev libharfbuzz-dev libpng-dev libopenal-dev libsndfile1-dev libpugixml-dev
rapidjson-dev libprotobuf-dev protobuf-compiler libwebsockets-dev libavcodec-dev libavformat-dev libswscale-dev
libswresample-dev libzip-dev libdeflate-dev libsqlite3-dev libcurl4-openssl-dev zlib1g-dev libssl-dev libgtest-dev
libbenchmark-dev fonts-noto-color-emoji fonts-noto-cjk fonts-quicksand fonts-manrope
libfluidsynth-dev libebur128-dev musescore-general-soundfont-small libimgui-dev
libdecor-0-plugin-1-cairo"

# Whoever builds another way sets these before calling build.
build_folder=build
build_options=()

say() { printf '%s\n' "$@" >&2; }

# Keeps what a long step says in a log. On a terminal one line meanwhile counts up how far it is: ninja's lines begin with
# "[12/340]", and those of apt with "pmstatus:", a package and the percentage.
keep_log() {
  local line progress
  while IFS= read -r line; do
    printf '%s\n' "$line"
    [ -t 2 ] || continue
    if [[ $line =~ ^\[([0-9]+)/([0-9]+)\] ]]; then
      progress="step ${BASH_REMATCH[1]} of ${BASH_REMATCH[2]}"
    elif [[ $line =~ ^dlstatus:[^:]*:([0-9]+) ]]; then
      progress="${BASH_REMATCH[1]} % downloaded"
    elif [[ $line =~ ^pmstatus:[^:]*:([0-9]+) ]]; then
      progress="${BASH_REMATCH[1]} % installed"
    fi
    printf '\r%s\e[K' "$progress" >&2
  done >"$1"
  if [ -t 2 ]; then printf '\r\e[K' >&2; fi
}

install_missing() {
  local missing=() sudo= log
  for package in $packages; do
    [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
  done
  [ ${#missing[@]} = 0 ] && return
  say "Installing ${#missing[@]} packages: ${missing[*]}"
  [ "$(id -u)" = 0 ] || sudo=sudo
  log=$(mktemp)
  { $sudo apt-get update -qq && $sudo env DEBIAN_FRONTEND=noninteractive \
    apt-get install -y -qq --no-install-recommends -o APT::Status-Fd=1 "${missing[@]}"; } 2>&1 | keep_log "$log" &&
    rm "$log" && return
  grep -v '^..status:' "$log" | tail -n 5 >&2
  say "The packages could not be installed; all of it is in $log. Let root run this line, and start again as yourself:" \
    "" "apt-get update && apt-get install --no-install-recommends ${missing[*]}"
  exit 1
}

build() {
  install_missing
  : >build.log || { say "If another user has built here, let root delete build.log and $build_folder."; exit 1; }
  [ -f "$build_folder/build.ninja" ] || say \
    "The first build takes about five minutes on eight cores and ten on four, later ones seconds." \
    "The last step draws all pictures and plays all sounds, so it takes half a minute or more."
  { cmake -S . -B "$build_folder" -G Ninja "${build_options[@]}" &&
    cmake --build "$build_folder" --target "$@"; } 2>&1 | keep_log build.log && return
  grep -a -E -A3 'error|undefined|FAILED|CMake Error' build.log | head -n 30 >&2
  say "The build failed; all of it is in build.log."
  exit 1
}

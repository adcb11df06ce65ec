#!/usr/bin/env bash
# Checks how the sources are written.
#   tools/lint.sh            all are formatted, and clang reads them without a complaint
#   tools/lint.sh FILE...    clang-tidy looks closely at these
# Clang gets flags and a precompiled header of its own, since it can use neither of those that g++ builds with.
. "$(dirname "$0")/build.sh"
packages+=" clang clang-format clang-tidy"
build generate

flags=(-std=c++20 -Isrc -Ibuild/generated -DSOURCE_FOLDER='"src"' -Wall -Wextra -Wcomma -Wno-missing-field-initializers
       -Wno-invalid-offsetof)
for folder in $(pkg-config --cflags-only-I sdl2 openal freetype2 harfbuzz imgui); do flags+=(-isystem "${folder#-I}"); done
[ $# = 0 ] || exec clang-tidy --quiet "$@" -- "${flags[@]}" -include engine/Prelude.h

sources() { find src server tools -name "$1" -print0; }
{ sources '*.cpp'; sources '*.h'; } | xargs -0 -P "$(nproc)" -n 50 clang-format --dry-run -Werror || exit 1
clang++ "${flags[@]}" -fpch-instantiate-templates -x c++-header src/engine/Prelude.h -o build/prelude.pch || exit 1
sources '*.cpp' | xargs -0 -P "$(nproc)" -n 4 clang++ "${flags[@]}" -include-pch build/prelude.pch -Werror -fsyntax-only || exit 1
echo "All sources are formatted, and clang reads them."

#!/usr/bin/env bash
# Runs the compiler through ccache so that all work trees of a machine share what any of them has compiled.
#   compile.sh SOURCE_FOLDER COMPILER ARGUMENTS...
export CCACHE_BASEDIR=$1 CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1 CCACHE_INODECACHE=1 CCACHE_PCH_EXTSUM=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
shift
output=${*: -3:1}  # ... -o OUTPUT -c SOURCE

# A tree that wants what another one is compiling just now waits for it.
locks=${TMPDIR:-/tmp}/quillbarrow-compiling-$UID
[ -d "$locks" ] || mkdir -p "$locks"
exec 9>"$locks/${output//\//-}"
flock 9
[[ $output == *.gch ]] || exec ccache "$@"

# No two precompiled headers have the same bytes, so ccache is given a sum of what went into one.
ccache "$@" || exit
tr -s ' \\' '\n' <"$output.d" | grep -v -e ':$' -e '^$' | xargs cat | md5sum >"$output.sum"

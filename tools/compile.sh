#!/usr/bin/env bash
# Runs the compiler through ccache so that all work trees of a machine share what any of them has compiled.
#   compile.sh SOURCE_FOLDER COMPILER ARGUMENTS...
# No include_file_mtime: a header that is saved while the compiler runs would put an old object under its new text.
export CCACHE_BASEDIR=$1 CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1 CCACHE_INODECACHE=1 CCACHE_PCH_EXTSUM=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_ctime
shift
output=${*: -3:1} source=${*: -1}  # ... -o OUTPUT -c SOURCE

# A tree that wants what another one is compiling just now waits for it. One that has changed the file doesn't.
locks=${TMPDIR:-/tmp}/quillbarrow-compiling-$UID
wanted=$({ echo "$output"; cat "$source"; } | md5sum)
mkdir -p "$locks" && exec 9>"$locks/${wanted:0:3}" && flock 9
[[ $output == *.gch ]] || exec ccache "$@"

# No two precompiled headers have the same bytes, so ccache is given a sum of what went into one. Where that is in
# doubt, because one of the files is missing or was saved meanwhile, the header's own bytes count.
: >"$output.sum"
ccache "$@" || exit
read -d '' -a words <"$output.d"  # without -r, to join its lines and keep "\ " within a name
files=("${words[@]:1}")
changed=$(find "${files[@]}" -newer "$output.sum" 2>&1) && [ -z "$changed" ] || files=("$output")
cat "${files[@]}" | md5sum >"$output.sum"
sleep 1  # ccache keeps nothing that was made from a file of the same second

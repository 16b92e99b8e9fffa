#!/usr/bin/env bash
# names.sh OBJECT LIBRARY: every name that the host's headers declare and the library has can be linked.
# Prints the others. OBJECT is names.cpp with its debugging information.
set -eu -o pipefail
export LC_ALL=C

names() { nm "$@" | awk '$(NF - 1) != "U" { print $NF }' | sort -u; }

# Constructors have one name there and several in the library. Destructors that nobody wrote are in both.
declared=$(readelf --debug-dump=info "$1" | sed -n 's/.*DW_AT_\(linkage_\)\?name *: .*\(\b_Z.*\|\bcq.*\)$/\2/p' |
    sed 's/C4E/C1E/' | grep -vE '^_ZN?K?St|D[0-9]E' | sort -u)
hidden=$(comm -23 <(names "$2") <(names -D --defined-only "$2"))
missing=$(comm -12 <(echo "$declared") <(echo "$hidden") | comm -23 - <(names "$1"))
[[ -z $missing ]] || { echo "declared for hosts, but not exported:"; c++filt <<<"$missing"; exit 1; }

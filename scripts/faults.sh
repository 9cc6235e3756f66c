#!/usr/bin/env bash
# The long form of tests/app/falhas, about half an hour: kills the program, the server or both at every step of each of
# its commands, races two workstations for many rounds, and fills a real disk. That disk is a small one mounted in a user
# namespace, so root is not needed. Give a folder to run the rest on another disk than /tmp.
# TORVIC_COMANDOS, a regular expression, narrows the kills and races in the tables of commands to the rows that it names.
# Beside them runs the random walk of tests/app/passeio, on the seeds of TORVIC_SEMENTES ("7" or "1-100").
# JOBS says how many of its cases run at once, by default one on each core: more of them run into their time limits.
# Meanwhile it restores a thousand archives, each with one wrong byte.
set -euo pipefail
source "$(dirname "$0")/setup.sh"

# PROGRAM names a test_app_falhas that is already built, with the other two beside it.
[ -n "${PROGRAM:-}" ] || build_targets test_app_falhas test_maintenance_backup test_app_passeio
program=${PROGRAM:-$build/bin/test_app_falhas}
work=$(mktemp -d "${1:-/tmp}/torvic-faults-XXXXXX")

run() {
    if [[ $1 = *FullDisk* ]]; then
        mkdir "$work/disk"
        TORVIC_FALHAS=$work/disk unshare --map-root-user --mount sh -c \
            'mount -t tmpfs -o size=600m tmpfs "$TORVIC_FALHAS" && exec "$@"' sh "$program" --gtest_filter="*$1*"
    elif [ "$1" = OneWrongByte ]; then
        TORVIC_ARQUIVOS=1000 "$(dirname "$program")/test_maintenance_backup" --gtest_filter="*$1*"
    elif [ "$1" = RandomWalk ]; then
        TORVIC_SEMENTES=${TORVIC_SEMENTES:-1-60} "$(dirname "$program")/test_app_passeio" --gtest_brief=1
    else
        TORVIC_FALHAS=$work "$program" --gtest_filter="*$1*"
    fi
}

report() {
    local log=$work/${1/\//-}.log verdict=passed outcomes
    run "$1" >"$log" 2>&1 || { verdict=FAILED && touch "$work/failed"; }
    outcomes=$(sed -nE 's/.*: (absent|whole|refused|accepted)$/\1/p' "$log" | sort | uniq -c | xargs)
    echo "$1: $verdict${outcomes:+ ($outcomes)}"
}

for case in $("$program" --gtest_list_tests --gtest_filter=-Rede.* | awk '/^  /{print $1}') OneWrongByte RandomWalk; do
    while [ "$(jobs -rp | wc -l)" -ge "${JOBS:-$(nproc)}" ]; do sleep 1; done
    report "$case" &
done
wait
echo "Logs: $work"
[ ! -e "$work/failed" ]

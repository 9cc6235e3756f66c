#!/usr/bin/env bash
# Trials over a real network: a server and two workstations, each with a network card of its own, whose cables are
# pulled at the worst moments. For root, since it makes network namespaces; a few minutes. They are the tests of
# tests/app/falhas/rede_test.cpp: an argument narrows them, as --gtest_filter does. Ends with 77 where not even root may
# make such a network, as in many containers.
set -euo pipefail
source "$(dirname "$0")/setup.sh"
[ "$(id -u)" = 0 ] || { echo "Run this as root." >&2; exit 1; }

# PROGRAM names a test_app_falhas that is already built.
[ -n "${PROGRAM:-}" ] || build_targets test_app_falhas
program=${PROGRAM:-$build/bin/test_app_falhas}

export TORVIC_REDE=torvic$$-
trap 'for i in 0 1 2; do ip netns del "$TORVIC_REDE$i" 2>/dev/null || true; done' EXIT
trap 'echo "No network can be made here." >&2; exit 77' ERR
for i in 0 1 2; do
    ip netns add "$TORVIC_REDE$i"
    ip netns exec "$TORVIC_REDE$i" ip link set lo up
done
# The switch is in the server's namespace, so nothing touches the network of this computer.
ip -n "${TORVIC_REDE}0" link add switch type bridge
ip -n "${TORVIC_REDE}0" address add 10.77.0.1/24 dev switch
ip -n "${TORVIC_REDE}0" link set switch up
for i in 1 2; do
    ip -n "${TORVIC_REDE}0" link add "port$i" type veth peer name eth0 netns "$TORVIC_REDE$i"
    ip -n "${TORVIC_REDE}0" link set "port$i" master switch up
    ip -n "$TORVIC_REDE$i" address add "10.77.0.$((i + 1))/24" dev eth0
    ip -n "$TORVIC_REDE$i" link set eth0 up
done
trap - ERR

"$program" --gtest_filter="Rede.${1:-*}"

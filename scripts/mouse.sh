#!/usr/bin/env bash
# A careless hand at random over every window (tests/app/descuido), for many minutes: no title may change that was not
# under the pointer. It needs DISPLAY, with a window manager, and takes that screen's mouse: a screen of Xvfb will do.
# TORVIC_SEMENTES is the seed, and TORVIC_PASSOS the gestures in each window. An argument keeps the windows it matches.
set -euo pipefail
source "$(dirname "$0")/setup.sh"
build_targets test_app_descuido tool_platform_servidor
exec "$build/bin/tool_platform_servidor" "$build/bin/test_app_descuido" --gtest_filter="*${1:-}*"

# Sourced by the commands at the root. Sets $root and $build; PRESET chooses release, debug, sanitize or gcc.
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
preset=${PRESET:-release}
build=$root/build/$preset

install_packages() {
    local package missing=() as_root=()
    for package in $(grep -v '^#' "$root/scripts/packages.txt"); do
        dpkg-query -W -f '${Status}\n' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} -gt 0 ] || return 0
    echo "Installing: ${missing[*]}"
    [ "$(id -u)" -eq 0 ] || as_root=(sudo)
    "${as_root[@]}" apt-get update
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}"
}

build_targets() {
    # The build follows the CMake files by itself, but neither the presets nor a checkout that was moved or renamed.
    if [ ! -f "$build/build.ninja" ] || [ "$root/CMakePresets.json" -nt "$build/CMakeCache.txt" ] ||
        ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$build/CMakeCache.txt"; then
        cmake -S "$root" --preset "$preset" --fresh
    fi
    cmake --build "$build" --parallel "$(nproc)" --target "$@" |
        sed -u '/Re-checking globbed directories/d; /no work to do/d'
}

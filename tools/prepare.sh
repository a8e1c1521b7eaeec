# What ./play, ./test and .ci/run have in common: packages, build and starter pack. They source this file from
# any folder and stay where they were called, so that files named in options are found.
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)
export HOME=~  # Some services start programs without it.

packages=(
    clang-19 libclang-rt-19-dev lld-19 cmake ninja-build ccache pkg-config
    libsdl2-dev libsdl2-image-dev libsdl2-mixer-dev libpango1.0-dev libglib2.0-dev libsqlite3-dev libfmt-dev
    libssl-dev zlib1g-dev libzip-dev libtsl-ordered-map-dev nlohmann-json3-dev libprotobuf-dev protobuf-compiler
    librsvg2-dev libwebp-dev libpng-dev libjpeg62-turbo-dev libfluidsynth-dev libvorbis-dev libogg-dev
    musescore-general-soundfont-small
    fonts-quicksand fonts-noto-core fonts-noto-cjk fonts-noto-color-emoji
    libcurl4-openssl-dev ca-certificates libwslay-dev libmicrohttpd-dev dbus-daemon libimgui-dev libfontconfig-dev
    libgtest-dev libgmock-dev libbenchmark-dev clang-format
)

# One build at a time: whoever comes second waits, and then finds everything done.
lock() {
    mkdir -p "$root/build"
    exec 9>"$root/build/.lock"
    flock -n 9 || { echo "Waiting for another build of this clone"; flock 9; }
}
unlock() { exec 9>&-; }

install_packages() {
    # Asking Debian takes a while, so it is asked only when packages have come or gone since.
    local checked="$root/build/.packages"
    if [ "$checked" -nt /var/lib/dpkg/status ] && [ "$checked" -nt "${BASH_SOURCE[0]}" ]; then return 0; fi
    local missing
    missing=$(comm -13 <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' "${packages[@]}" 2>/dev/null |
        sed -n 's/^installed //p' | sort) <(printf '%s\n' "${packages[@]}" | sort))
    # The pictures of things are fetched with npm, once. It may come from elsewhere than Debian.
    if ! ls "${XDG_CACHE_HOME:-$HOME/.cache}"/rovanti/*.tgz >/dev/null 2>&1 && ! command -v npm >/dev/null; then
        missing+=" npm"
    fi
    if [ -z "${missing// /}" ]; then touch "$checked"; return 0; fi
    echo "Installing" $missing
    local as_root=()
    [ "$(id -u)" = 0 ] || as_root=(sudo)
    if [ "$(id -u)" != 0 ] && ! command -v sudo >/dev/null; then
        echo "There is no sudo here. As root: apt-get install --no-install-recommends" $missing >&2
        return 1
    fi
    local apt=("${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -qq -o DPkg::Lock::Timeout=600)
    "${apt[@]}" update || true  # One of the sources may be broken, and the others have everything.
    "${apt[@]}" install -y --no-install-recommends $missing >"$root/build/packages.log" 2>&1 9>&- ||
        { cat "$root/build/packages.log" >&2; return 1; }
    touch "$checked"
}

# build PRESET TARGET... With STRICT=ON no warning passes, not even one that an earlier build has let through. New
# presets count for old folders, too.
build() {
    local folder="$root/build/$1" strict="CMAKE_COMPILE_WARNING_AS_ERROR:BOOL=${STRICT:-OFF}"
    # A renamed clone can't go on in its old folder, and a copy would build the original's sources there.
    grep -sqxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$folder/CMakeCache.txt" || rm -rf "$folder"
    if [ "$root/CMakePresets.json" -nt "$folder/.configured" ] || ! grep -sqx "$strict" "$folder/CMakeCache.txt"; then
        local log="$root/build/cmake.log"
        (cd "$root" && cmake --preset "$1" "-D$strict" >"$log" 2>&1) || { cat "$log" >&2; return 1; }
        touch "$folder/.configured"
    fi
    ninja -C "$folder" "${@:2}" 2>&1 9>&- | show_progress
}

# Says that something is being built, on a terminal also how much of it; lets through what the compiler says.
show_progress() {
    local line begun=
    while IFS= read -r line; do
        case $line in
        '[0/'* | 'ninja: Entering directory'* | 'ninja: no work to do.' | '-- '*) ;;
        '['*/*']'*)
            if [ -t 1 ]; then printf '\rBuilding %s ' "${line%%]*}]"
            elif [ -z "$begun" ]; then echo "Building"; fi
            begun=yes ;;
        *) printf '%s\n' "$line" >&2 ;;
        esac
    done
    if [ -t 1 ] && [ -n "$begun" ]; then echo; fi
}

# The fonts' library keeps memory to the end, which a debug build would take for a leak. The tests find real ones.
pack() { (cd "$root" && ASAN_OPTIONS=detect_leaks=0 "build/$1/packer" content build/pack 9>&-); }

# publish PRESET FOLDER: lays the pack out for players who fetch it, unless it lies there already. The same content may
# have got another name in bundles.json.
publish() {
    if cmp -s "$root/build/pack/versionfile/Version.json" "$2"/android/Version.*.txt &&
        [ "$2/share" -nt "$root/content/share" ] && [ "$2/share" -nt "$root/content/bundles.json" ]; then return 0; fi
    rm -rf "$2"
    (cd "$root" && "build/$1/packer" content build/pack "$2" 9>&-)
}

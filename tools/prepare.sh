# Shared by ./play, ./check and .ci/run: installs what is missing, and builds.

PACKAGES=(
    g++ cmake ninja-build pkg-config ccache mold
    libsdl2-dev libx11-dev libepoxy-dev libegl1 libgl1 libgl1-mesa-dri libglm-dev libbullet-dev librecast-dev
    libvorbis-dev libpugixml-dev nlohmann-json3-dev libfmt-dev libssl-dev libcurl4-openssl-dev libfreetype-dev
    libstb-dev libicu-dev ca-certificates fonts-roboto-unhinted fonts-noto-cjk
    libgtest-dev libgmock-dev libbenchmark-dev libcpp-httplib-dev
)

say() { printf '== %s\n' "$*" >&2; }

# The system may be installing updates of its own, above all on a new machine. By itself, apt-get waits for none of these
# locks. It can be told to wait for the last of them, but says nothing meanwhile.
wait_for_updates() {
    local locks
    locks=$(stat -c ':%i ' /var/lib/apt/lists/lock /var/cache/apt/archives/lock /var/lib/dpkg/lock-frontend \
        2>/dev/null) || true
    [[ $locks ]] && grep -qsF "$locks" /proc/locks || return 0
    say "Waiting for another installation to end, such as the system's updates"
    while grep -qsF "$locks" /proc/locks; do sleep 1; done
}

# install_missing PACKAGE...
install_missing() {
    local installed package missing=() as_root=()
    installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' "$@" 2>/dev/null || true)
    for package in "$@"; do
        grep -qxF "installed $package" <<<"$installed" || missing+=("$package")
    done
    ((${#missing[@]})) || return 0

    say "Installing ${missing[*]}"
    ((EUID == 0)) || as_root=(sudo)
    wait_for_updates
    "${as_root[@]}" apt-get update -qq || true # one unreachable source need not stop the others
    wait_for_updates
    if "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends \
        -o DPkg::Lock::Timeout=-1 "${missing[@]}"; then # another may have begun since
        return 0
    fi
    say "Could not install them. Someone who may has to run:"
    echo "sudo apt-get install --no-install-recommends ${missing[*]}" >&2
    return 1
}

# configure FOLDER [CMAKE OPTION...]
configure() {
    local folder=$1 sources owner
    shift
    if [[ $PWD == *[]['#$;"\|<>']* ]]; then
        say 'The build fails below a folder with one of # $ ; " \ [ ] | < > in its name. Please rename or move it:'
        echo "$PWD" >&2
        return 1
    fi
    # Harmless: objects that the compiler cache made read-only, and the list that "sudo cmake --install" leaves.
    owner=$(find "$folder" ! -type l ! -writable ! -user "$UID" ! -name install_manifest.txt \
        -printf %u -quit 2>/dev/null) || true
    if [[ $owner ]]; then # as after "sudo ./play"
        say "$folder/ belongs to $owner, so you cannot build there. To have it back:"
        echo "sudo chown -R $(id -un) '$PWD/$folder'" >&2
        return 1
    fi
    # A folder that was moved or copied with its checkout would still build the old one.
    sources=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null) || true
    [[ -f $folder/build.ninja && $sources -ef . ]] && return 0
    say "Setting up $folder/"
    cmake --fresh -S . -B "$folder" -G Ninja --log-level=WARNING "$@" >&2
}

# build FOLDER TARGET...
build() {
    local folder=$1 cache
    shift
    # In a read-only home, or after a "sudo" that kept it, the compiler cache would fail instead of being passed over.
    cache=$(ccache --get-config cache_dir 2>/dev/null) || true
    mkdir -p "$cache" 2>/dev/null || true
    [[ -z $(find "$cache" -maxdepth 2 -type d ! -writable -print -quit 2>&1) ]] || export CCACHE_DISABLE=1
    say "Building $*"
    cmake --build "$folder" --parallel "${JOBS:-$(nproc)}" --target "$@" >&2
}

# refuse_warnings FOLDER: fails if a source that was built there, even by ./play, has any (see tools/compile).
refuse_warnings() {
    local warnings refused=0
    ninja -C "$1" -t cleandead >/dev/null # the objects whose sources are gone
    while read -r warnings; do
        [[ -e ${warnings%.warnings} ]] || continue
        cat "$warnings" >&2
        refused=1
    done < <(find "$1" -name '*.o.warnings' -size +0)
    ((refused == 0)) || say "These warnings have to be mended"
    return $refused
}

# run_tests FOLDER [CTEST OPTION...]
run_tests() {
    local folder=$1
    shift
    say "Running the tests and play sessions in $folder/"
    ctest --test-dir "$folder" --parallel "${JOBS:-$(nproc)}" --output-on-failure --no-tests=error "$@"
}

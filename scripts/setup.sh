# Sourced by the commands at the root: installs the packages that are missing, configures and builds a preset.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

install_packages() {
  local missing=()
  while read -r package; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
  done < scripts/packages.txt
  [ ${#missing[@]} -gt 0 ] || return 0
  echo "Installing ${missing[*]}"
  local as_root=()
  [ "$(id -u)" -eq 0 ] || as_root=(sudo)
  "${as_root[@]}" apt-get update -qq
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" \
    > /dev/null
}

exec {messages}>&2  # for what users read though the output of the build goes elsewhere

# build PRESET TARGET...
# One at a time for each preset: two would damage the books of the build.
build() {
  mkdir -p "build/$1"
  (
    if ! flock --timeout 2 9; then
      echo "Waiting for another build in this folder." >&"$messages"
      flock 9
    fi
    build_alone "$@"
  ) 9> "build/$1/.lock"
}

build_alone() {
  local preset=$1 log
  shift
  (flock 8 && install_packages) 8> build/.packages
  log=$(mktemp)
  if ! cmake --preset "$preset" > "$log" 2>&1; then
    cat "$log"
    rm -f "$log"
    echo "The build could not be configured." >&2
    return 1
  fi
  rm -f "$log"
  cmake --build --preset "$preset" --target "$@"
}

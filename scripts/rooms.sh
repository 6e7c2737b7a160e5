#!/usr/bin/env bash
# Whether every folder of sources has its place in the list of docs/architecture.md, and includes only what stands
# before it there.
cd "$(dirname "${BASH_SOURCE[0]}")/.."

awk '
  FILENAME ~ /architecture.md$/ {
    if (/^## /) isList = /Rooms$/
    if (isList && /^- `/) {
      for (i = 2; i <= NF && $i ~ /^`.*\/`$/; ++i) order[substr($i, 2, length($i) - 3)] = ++rooms
    }
    next
  }
  FNR == 1 {
    room = FILENAME
    sub(/\/[^\/]*$/, "", room)
    if (!(room in order) && !(room in missed)) missed[room] = print_fault(room ": is not in the list")
  }
  /^#include "/ {
    split($0, quoted, "\"")
    included = quoted[2]
    if (!sub(/\/[^\/]*$/, "", included)) next  # of the same folder
    if (order[room_of(included)] > order[room]) print_fault(FILENAME ":" FNR ": " quoted[2] " stands in a later room")
  }
  function room_of(path) {  # as the compiler looks for it
    if (room "/" path in order) return room "/" path
    if ("src/" path in order) return "src/" path
    return ("platform/" path in order) ? "platform/" path : path
  }
  function print_fault(text) { print text; return faults = 1 }
  END { exit faults }
' docs/architecture.md $(find src platform host -name '*.h' -o -name '*.cpp' -o -name '*.def')

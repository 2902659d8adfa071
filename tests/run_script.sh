#!/bin/bash
# run_script.sh KIV SCRIPT: runs a script in a fresh folder and compares what it prints with the file
# beside it (NAME.out). With KIV_ACCEPT=1 the print-out becomes the expected one.
kiv=$1 script=$2 expected=${2%.kiv}.out
work=$(mktemp -d) || exit 1
trap 'rm -rf "$work"' EXIT
mkdir "$work/cwd" "$work/tmp" && cd "$work/cwd" || exit 1
# A drawing that no command can make lies beside the script, under its name.
[ ! -f "${script%.kiv}.dxf" ] || cp "${script%.kiv}.dxf" .
# The pictures of the dialogs are taken so that all previews are painted.
KIV_PHOTOS=${KIV_PHOTOS:-$work/photos} TMPDIR=$work/tmp QT_QPA_PLATFORM=offscreen "$kiv" --root "$work/root" --script "$script" > "$work/out" 2> "$work/err"
status=$?
# The folders, and the names of temporary workbooks, are others in each run.
LC_ALL=C sed -i -E "s|$work/||Ig; s|(tmp/[a-z_]+)-[A-Za-z]{6}\.xlsx|\1.xlsx|" "$work/out"
[ $status -eq 0 ] || echo "exit status $status" >> "$work/out"
[ -z "$KIV_ACCEPT" ] || cp "$work/out" "$expected"
# Handles are compared no further than that there is one: they shift with what a new drawing holds. The
# identity of a kitchen's run is another each time. The catalogue's greeting is no part of any workflow.
plain() {
  sed -E '/^五金件庫管理程序加載成功!$/d
    s/#[0-9A-F]+|1005 [0-9A-F]+|\*[AU][0-9]+|1000 1[0-9a-f]{13}$/#/g' "$1"
}
if ! diff -u <(plain "$expected") <(plain "$work/out"); then
  cat "$work/err"
  exit 1
fi

#!/usr/bin/python3
"""check_includes.py FOLDER [MAY_USE ...]: each include of another folder must be on the folder's list in CMakeLists.txt."""
import pathlib
import re
import sys

folder, *may_use = sys.argv[1:]
wrong = 0
for source in sorted(pathlib.Path(folder).glob("*.*")):
    if source.suffix not in (".h", ".cpp"):
        continue
    for number, line in enumerate(source.read_text().splitlines(), 1):
        found = re.match(r'#include "((?:engine|game|tools)/[^"]+)/[^/"]+"', line)
        if found and not found[1].startswith(folder) and found[1] not in may_use:
            print(f"{source}:{number}: error: {folder} may not use {found[1]} (see its line in CMakeLists.txt)")
            wrong = 1
sys.exit(wrong)

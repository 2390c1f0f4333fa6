#!/usr/bin/env python3
"""Prints CaseTable.inc: by how much the code of each non-ASCII letter changes in the other case."""
import sys
import unicodedata


def upper(c):
    # For letters whose capital is several letters, use the title form if that is a single one.
    return next((u for u in (c.upper(), c.title()) if len(u) == 1), c)


def lower(c):
    return c.lower()[0]


def runs(change):
    """Returns (first, last, step, difference) for evenly spaced letters with the same difference."""
    found = []
    for code in range(0x80, sys.maxunicode + 1):
        if 0xD800 <= code < 0xE000:
            continue
        delta = ord(change(chr(code))) - code
        if delta == 0:
            continue
        if found:
            first, last, step, difference = found[-1]
            if delta == difference and code - last in ((1, 2) if first == last else (step,)):
                found[-1] = (first, code, code - last, difference)
                continue
        found.append((code, code, 1, delta))
    return found


print(f"// Made by make_case_table.py from Unicode {unicodedata.unidata_version}: first, last, step, difference.")
for name, change in (("ToUpperRuns", upper), ("ToLowerRuns", lower)):
    print(f"constexpr CaseRun {name}[] = {{")
    line = "   "
    for run in runs(change):
        item = " {0x%X, 0x%X, %d, %d}," % run
        if len(line) + len(item) > 108:
            print(line)
            line = "   "
        line += item
    print(line + "\n};")

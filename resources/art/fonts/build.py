"""Builds the bundled text faces from free fonts: build.py SOURCES OUT

SOURCES is the folder with `node_modules`; the squarish text face comes from the
Debian package fonts-play and is copied unchanged. See README.md for licences.
"""

import glob
import os
import shutil
import sys
import tempfile
import unicodedata

from fontTools import merge, subset
from fontTools.pens.recordingPen import DecomposingRecordingPen
from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.ttLib import TTFont
from fontTools.ttLib.scaleUpem import scale_upem
from fontTools.varLib import instancer

SCRIPTS = ("latin", "latin-ext", "vietnamese", "greek", "cyrillic", "cyrillic-ext")
PLAY = "/usr/share/fonts/truetype/play/"
FIRA = "Copyright 2012-2018 The Mozilla Foundation and Telefonica S.A."


def parts(sources, package, pattern, scripts=SCRIPTS, **axes):
    """The files of one face, a file for each script; variable ones are pinned to `axes`."""
    fonts = []
    for script in scripts:
        for path in glob.glob(f"{sources}/node_modules/{package}/files/{pattern.format(script)}"):
            font = TTFont(path)
            font.flavor = None
            if "fvar" in font:
                font = instancer.instantiateVariableFont(font, axes)
            for table in ("GSUB", "GDEF", "STAT", "HVAR", "MVAR", "DSIG", "gasp", "prep", "fpgm", "cvt "):
                if table in font:
                    del font[table]
            fonts.append(font)
    if not fonts:
        sys.exit(f"no files found for {package}")
    return fonts


def joined(fonts):
    with tempfile.TemporaryDirectory() as folder:
        paths = []
        for i, font in enumerate(fonts):
            paths.append(f"{folder}/{i}.ttf")
            font.save(paths[-1])
        return merge.Merger().merge(paths) if len(paths) > 1 else TTFont(paths[0])


def reshape(font, other, place):
    """Redraws every glyph: place(x, y, other_x, other_y) gives its new points."""
    glyphs, others, table = font.getGlyphSet(), other.getGlyphSet(), font["glyf"]
    drawn = {}
    for name in font.getGlyphOrder():
        a, b = DecomposingRecordingPen(glyphs), DecomposingRecordingPen(others)
        glyphs[name].draw(a)
        others[name].draw(b)
        pen = TTGlyphPen(None)
        for (step, points), (_, other_points) in zip(a.value, b.value):
            getattr(pen, step)(*(p and tuple(round(v) for v in place(*p, *q)) for p, q in zip(points, other_points)))
        drawn[name] = pen.glyph()
    for name, glyph in drawn.items():
        table[name] = glyph
        glyph.recalcBounds(table)
        width = font["hmtx"][name][0], other["hmtx"][name][0]
        new_width = round(place(width[0], 0, width[1], 0)[0]) if width[0] else 0
        font["hmtx"][name] = (new_width, getattr(glyph, "xMin", 0))


def loosen(font, codes, room):
    """Gives these letters more room, half of it on each side."""
    cmap, table = font.getBestCmap(), font["glyf"]
    for name in {cmap[code] for code in codes if code in cmap}:
        width, bearing = font["hmtx"][name]
        if width:
            table[name].coordinates.translate((room // 2, 0))
            font["hmtx"][name] = (width + room, bearing + room // 2)


def stretch_kerning(font, factor):
    def scale(value):
        for field in ("XAdvance", "XPlacement"):
            if value is not None and getattr(value, field, None):
                setattr(value, field, round(getattr(value, field) * factor))

    for lookup in font["GPOS"].table.LookupList.Lookup if "GPOS" in font else []:
        for table in lookup.SubTable:
            table = getattr(table, "ExtSubTable", table)
            for pairs in getattr(table, "PairSet", None) or []:
                for pair in pairs.PairValueRecord:
                    scale(pair.Value1)
            for row in getattr(table, "Class1Record", None) or []:
                for cell in row.Class2Record:
                    scale(cell.Value1)


def finish(font, family, weight, credit, path):
    """Names the derived face; its sources reserve none of these names."""
    name = font["name"]
    bold = weight >= 700
    style = "Bold" if bold else "Regular"
    name.names = []
    for number, text in (
        (0, credit),
        (1, family),
        (2, style),
        (3, f"{family} {style} 1.0"),
        (4, f"{family} {style}"),
        (5, "Version 1.0"),
        (6, f"{family.replace(' ', '')}-{style}"),
        (13, "SIL Open Font License, Version 1.1"),
        (14, "https://openfontlicense.org"),
    ):
        name.setName(text, number, 3, 1, 0x409)
    os2, head = font["OS/2"], font["head"]
    os2.usWeightClass = weight
    os2.fsSelection = (os2.fsSelection & ~0x61) | (0x20 if bold else 0x40)
    head.macStyle = 1 if bold else 0
    font["post"].formatType = 3  # glyph names are not needed
    font.recalcTimestamp = False
    head.created = head.modified = 3800000000  # the same file every time
    font.save(path)


def level(font, ascent, descent):
    """One set of line metrics on all systems."""
    upem = font["head"].unitsPerEm
    hhea, os2 = font["hhea"], font["OS/2"]
    hhea.ascent = os2.sTypoAscender = os2.usWinAscent = round(ascent * upem)
    hhea.descent = os2.sTypoDescender = round(-descent * upem)
    os2.usWinDescent = round(descent * upem)
    hhea.lineGap = os2.sTypoLineGap = 0


def wide_titles(sources, path):
    """Jura, widened. Heights follow a heavier weight than widths, so that upright and
    level strokes stay equally strong."""
    pattern = "jura-{}-wght-normal.woff2"
    light = joined(parts(sources, "@fontsource-variable/jura", pattern, wght=400))
    heavy = joined(parts(sources, "@fontsource-variable/jura", pattern, wght=700))
    wide, across, upright, tracking = 1.17, 1.50, 1.90, -46

    def place(x, y, heavy_x, heavy_y):
        return (x + (heavy_x - x) * across) * wide + tracking / 2, y + (heavy_y - y) * upright

    reshape(light, heavy, place)
    for glyph, (width, bearing) in list(light["hmtx"].metrics.items()):
        light["hmtx"][glyph] = (max(0, round(width + tracking / 2)) if width else 0, bearing)
    loosen(light, range(0x400, 0x530), 160)  # Jura's Cyrillic is spaced tighter, so heavier letters would touch
    stretch_kerning(light, wide)
    level(light, 0.92, 0.26)
    finish(light, "Ombrivantel Wide", 500, "Derived from Jura. Copyright 2019 The Jura Project Authors", path)


def chat_text(sources, path, weight):
    font = joined(parts(sources, "@fontsource/fira-sans", f"fira-sans-{{}}-{weight}-normal.woff2"))
    level(font, 0.935, 0.265)
    finish(font, "Ombrivantel Text", weight, "Derived from Fira Sans. " + FIRA, path)


# Combining mark: the spacing sign that stands for it, and a letter that shows its proper height.
MARKS = {
    "\u0300": ("`", "ò"),
    "\u0301": ("´", "ó"),
    "\u0302": ("ˆ", "ô"),
    "\u0303": ("˜", "õ"),
    "\u0304": ("¯", ""),
    "\u0307": (".", "i"),
    "\u0308": ("¨", "ö"),
    "\u030a": ("˚", "å"),
    "\u030b": ("˝", ""),
    "\u030c": ("ˇ", "š"),
    "\u0327": ("¸", ""),
    "\u0328": ("¸", ""),
    "\u0326": (",", ""),
}


def add_accented(font, codes):
    """Composes missing letters from a base letter and a mark that the face already has."""
    cmap, glyphs, added = font.getBestCmap(), font["glyf"], {}

    def top(letter):
        return glyphs[cmap[ord(letter)]].yMax

    for code in codes:
        letter, mark = (unicodedata.normalize("NFD", chr(code)) + " ")[:2]
        if code in cmap or mark not in MARKS or ord(letter) not in cmap or letter in "ij" and mark != "\u0328":
            continue
        sign, model = MARKS[mark]
        tall = letter.isupper() or letter in "bdhklt"
        base, over = glyphs[cmap[ord(letter)]], glyphs[cmap[ord(sign)]]
        x, y, flip = (base.xMin + base.xMax - over.xMin - over.xMax) // 2, 0, 1
        if mark == "\u0328":  # ogonek: a turned cedilla at the foot of the last stroke
            x, flip = base.xMax + over.xMin - (base.xMax - base.xMin) // 12, -1
        elif mark == "\u0326":  # comma below
            y = -round(over.yMax * 1.6)
        elif mark != "\u0327":
            y = top(model) - over.yMax if model else 0
            if tall:
                y = top(model.upper()) - over.yMax if model not in ("", "i") else y + top("H") - top("x")
        pen = TTGlyphPen(font.getGlyphSet())
        pen.addComponent(cmap[ord(letter)], (1, 0, 0, 1, 0, 0))
        pen.addComponent(cmap[ord(sign)], (flip, 0, 0, 1, x, y))
        added[code] = (pen.glyph(), font["hmtx"][cmap[ord(letter)]][0])
    order = font.getGlyphOrder()
    for code, (glyph, width) in added.items():
        name = f"uni{code:04X}"
        order = order + [name]
        font.setGlyphOrder(order)
        glyphs.glyphs[name] = glyph
        glyph.recalcBounds(glyphs)
        font["hmtx"][name] = (width, glyph.xMin)
        for table in font["cmap"].tables:
            if table.isUnicode():
                table.cmap[code] = name


def hall_titles(sources, path):
    """El Messiri, with rare Cyrillic from its close relative Philosopher and Greek from Alegreya."""
    fonts = parts(
        sources,
        "@fontsource/el-messiri",
        "el-messiri-{}-600-normal.woff2",
        ("latin", "latin-ext", "cyrillic"),
    )
    known = {code for font in fonts for code in font.getBestCmap()}
    upem = fonts[0]["head"].unitsPerEm
    for package, pattern, scripts, size in (
        (
            "@fontsource/philosopher",
            "philosopher-{}-700-normal.woff2",
            ("latin-ext", "vietnamese", "cyrillic", "cyrillic-ext"),
            1.0,
        ),
        ("@fontsource/alegreya", "alegreya-{}-500-normal.woff2", ("greek", "latin-ext"), 1.07),
    ):
        for lender in parts(sources, package, pattern, scripts):
            new = {
                c
                for c in set(lender.getBestCmap()) - known  # accented Latin is composed below
                if c > 0x24F or unicodedata.normalize("NFD", chr(c))[1:] not in MARKS
            }
            if not new:
                continue
            chosen = subset.Subsetter(subset.Options(notdef_outline=True))
            chosen.populate(unicodes=new)
            chosen.subset(lender)
            scale_upem(lender, round(upem * size))
            lender["head"].unitsPerEm = upem
            fonts.append(lender)
            known |= new
    font = joined(fonts)
    add_accented(font, range(0x100, 0x21C))
    level(font, 0.95, 0.30)
    finish(
        font,
        "Ombrivantel Hall",
        600,
        "Derived from El Messiri, Copyright 2015 The El Messiri Project Authors; "
        "Philosopher, Copyright 2011 The Philosopher Project Authors; and Alegreya, Copyright 2011 The Alegreya "
        "Project Authors",
        path,
    )


def licences(sources, path):
    """Every source with its copyright line, then the licence they all share."""
    lines, text = [
        "Play (eurostile-reg.otf, eurostile-bol.otf; unchanged)",
        "  Copyright (c) 2011, Jonas Hecksher, Playtypes, e-types AS, with Reserved Font Name 'Play',",
        "  'Playtype', 'Playtype Sans'.",
        "",
    ], ""
    for package in sorted(glob.glob(f"{sources}/node_modules/@fontsource*/*")):
        with open(package + "/LICENSE") as file:
            head, _, text = file.read().partition("This Font Software is licensed")
        name = os.path.basename(package)
        owner = FIRA if name == "fira-sans" else head.split(")")[0].strip() + ")"
        lines += [f"{name}: glyphs used in changed form, under other names", f"  {owner}", ""]
    with open(path, "w") as file:
        file.write("\n".join(lines) + "\nThis Font Software is licensed" + text)


def report(path):
    font = TTFont(path)
    cmap = font.getBestCmap()
    blocks = {"Latin": (0x20, 0x17F), "Greek": (0x391, 0x3CE), "Cyrillic": (0x400, 0x45F)}
    cover = ", ".join(
        f"{name} {sum(c in cmap for c in range(a, b + 1))}/{b - a + 1}" for name, (a, b) in blocks.items()
    )
    missing = "".join(c for c in "•·…—×←↑→↓↵⏎✓✕☐☑▾▸‹♦" if ord(c) not in cmap)
    print(
        f"{os.path.basename(path):22} {font['name'].getDebugName(4):26} {cover}; falls back for {missing or 'nothing'}"
    )


def main(sources, out):
    os.makedirs(out, exist_ok=True)
    wide_titles(sources, f"{out}/eurostileext-med.otf")
    shutil.copyfile(PLAY + "Play-Regular.ttf", f"{out}/eurostile-reg.otf")
    shutil.copyfile(PLAY + "Play-Bold.ttf", f"{out}/eurostile-bol.otf")
    chat_text(sources, f"{out}/bl.ttf", 400)
    chat_text(sources, f"{out}/bl-bold.ttf", 700)
    hall_titles(sources, f"{out}/frizqt.ttf")
    licences(sources, f"{out}/OFL.txt")
    for name in (
        "eurostileext-med.otf",
        "eurostile-reg.otf",
        "eurostile-bol.otf",
        "bl.ttf",
        "bl-bold.ttf",
        "frizqt.ttf",
    ):
        report(f"{out}/{name}")


if __name__ == "__main__":
    main(*sys.argv[1:3])

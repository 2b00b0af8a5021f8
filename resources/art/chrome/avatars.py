"""A family of emblem avatars: one raised figure on a coloured field each."""

import multiprocessing
import os

import numpy as np
from PIL import Image

import shapes
from kit import Picture, blur, grain, relief, rgb, smooth, stencil

# Metal of the figure: shadow, light, gloss.
METALS = [
    (0x2C2418, 0xE8C47A, 0xFFF4D8),
    (0x242C36, 0xC4D4E4, 0xFFFFFF),
    (0x33180F, 0xE08E5C, 0xFFE0C8),
    (0x10302A, 0x7FD8B4, 0xE8FFF6),
    (0x241C38, 0xB8A2EC, 0xF6EEFF),
    (0x2A2622, 0xEDE4D2, 0xFFFFFF),
]
# Field: dark edge, lit middle.
FIELDS = [
    (0x081220, 0x2B6296),
    (0x1A0A0E, 0x843038),
    (0x07150E, 0x2C6A46),
    (0x130E22, 0x544088),
    (0x191007, 0x855A26),
    (0x061519, 0x226A76),
    (0x101318, 0x4A5464),
    (0x1A0B1A, 0x7C3A6E),
]


def field(size, kind, dark, light):
    """The ground behind a figure: light from the upper left and one of six plain patterns."""
    y, x = (np.mgrid[0:size, 0:size] + 0.5) / size * 2 - 1
    glow = np.exp(-((x + 0.25) ** 2 + (y + 0.35) ** 2) / 0.9)
    pattern = [
        np.zeros_like(x),
        np.sign(x) * 0.10,  # halves
        0.09 * np.sign(np.sin(np.arctan2(y, x) * 8)),  # rays
        0.10 * np.sign(np.sin((x + y) * 9.4)),  # diagonal bars
        0.10 * np.sign(np.abs(x) * 0.9 - y - 0.15),  # chevron
        0.12 * smooth(0.03, 0.0, np.abs(np.hypot(x, y) - 0.80) - 0.02),  # ring
    ][kind % 6]
    tone = np.clip(glow * 0.95 + pattern * (0.4 + glow), 0, 1)[..., None]
    colour = dark + (light - dark) * tone
    return np.clip(colour + grain(x.shape, 5 + kind, 0.8)[..., None] * 0.018, 0, 1)


def avatar(figure, field_colours, pattern, metal, size, seed=0):
    big = size * 3
    dark, light, gloss = (rgb(c) for c in metal)
    shape = stencil(big, lambda cr: (cr.scale(0.86, 0.86), figure(cr)))
    p = Picture(big, big)
    p.over(np.ones((big, big)), field(big, pattern, rgb(field_colours[0]), rgb(field_colours[1])))
    shadow = np.roll(blur(shape, big * 0.022), (int(big * 0.028), int(big * 0.014)), (0, 1))
    p.over(shadow * 0.75, rgb(field_colours[0]) * 0.35)
    outline = np.clip(blur(shape, big * 0.008) * 3.2, 0, 1)
    p.over(outline, dark * 0.45)
    p.over(shape, relief(shape, big * 0.050, dark, light, gloss, roughness=0.10, seed=seed))
    y, x = (np.mgrid[0:big, 0:big] + 0.5) / big * 2 - 1
    p.over(smooth(0.80, 1.02, np.maximum(np.abs(x), np.abs(y))) * 0.45, np.zeros(3))
    return p.image(size).convert("RGB")


def member(number, size):
    """Avatar `number` of an endless series; consecutive avatars show different figures."""
    count = len(shapes.EMBLEMS)
    a, b, c = shapes.scatter(f"avatar {number}", 3)
    lap = number // count
    return avatar(
        shapes.EMBLEMS[number % count],
        FIELDS[(number * 3 + lap + int(a * 2)) % len(FIELDS)],
        int(b * 6) + lap,
        METALS[(number + lap * 5 + int(c * 3)) % len(METALS)],
        size,
        number,
    )


def build(out):
    """Portraits by number, and the few avatars that the client asks for by name."""
    portraits = out + "/images/products/wc3/portraits"
    os.makedirs(portraits, exist_ok=True)
    with multiprocessing.Pool() as pool:
        pool.starmap(save_member, [(n, 64, f"{portraits}/p{n:03}.png") for n in (*range(1, 63), *range(68, 208))])

    # Sheets of 6 x 6 portraits, numbered after the single portraits.
    sheets = out + "/images/products/sc2/portraits"
    os.makedirs(sheets, exist_ok=True)
    with multiprocessing.Pool() as pool:
        pool.starmap(save_sheet, [(300 + 36 * n, 6, 64, f"{sheets}/atlas-{n:02}.png") for n in range(17)])

    folder = out + "/images/products/scr/avatars"
    os.makedirs(folder, exist_ok=True)
    steel, copper, jade = METALS[1:4]
    avatar(shapes.ship, FIELDS[0], 2, steel, 84).save(folder + "/avatar_default_scrlogo.png", optimize=True)
    for name, figure, ground, pattern, metal in (
        ("avatar_terran_marine", shapes.helm, FIELDS[6], 4, copper),
        ("avatar_protoss_zealot", shapes.crystal, FIELDS[5], 5, steel),
        ("avatar_zerg_queen", shapes.bee, FIELDS[3], 0, jade),
    ):
        avatar(figure, ground, pattern, metal, 84).save(f"{folder}/{name}.jpg", quality=92)


def save_member(number, size, path):
    member(number, size).quantize(128, dither=Image.Dither.FLOYDSTEINBERG).save(path, optimize=True)


def save_sheet(first, across, size, path):
    sheet = Image.new("RGB", (across * size, across * size))
    for i in range(across * across):
        sheet.paste(member(first + i, size), (i % across * size, i // across * size))
    sheet.quantize(256, dither=Image.Dither.FLOYDSTEINBERG).save(path, optimize=True)

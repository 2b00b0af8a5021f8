"""Free shapes for emblems and icons. Each draws itself in a -1..1 square, y upwards."""

import math
import random

import cairo

TAU = 2 * math.pi


def poly(cr, *points, close=True):
    cr.move_to(*points[0])
    for point in points[1:]:
        cr.line_to(*point)
    if close:
        cr.close_path()


def both(cr, *points):
    """A polygon given by its right half; the left half mirrors it."""
    poly(cr, *points, *[(-x, y) for x, y in reversed(points)])


def disc(cr, x, y, r):
    cr.new_sub_path()
    cr.arc(x, y, r, 0, TAU)


def cut(cr, draw):
    """Take the shape filled or stroked by `draw` out of what is there."""
    cr.save()
    cr.set_operator(cairo.OPERATOR_CLEAR)
    draw()
    cr.restore()


def line(cr, width, *points):
    cr.set_line_width(width)
    poly(cr, *points, close=False)
    cr.stroke()


def leaf(cr, x, y, length, width, turn):
    """A pointed leaf from (x, y) in the direction `turn` (0 = up, clockwise)."""
    cr.save()
    cr.translate(x, y)
    cr.rotate(-turn)
    cr.move_to(0, 0)
    cr.curve_to(width, length * 0.30, width * 0.75, length * 0.72, 0, length)
    cr.curve_to(-width * 0.75, length * 0.72, -width, length * 0.30, 0, 0)
    cr.restore()


# ---------------------------------------------------------------- emblems


def tower(cr):
    both(
        cr,
        (0.52, -0.85),
        (0.44, 0.25),
        (0.60, 0.42),
        (0.60, 0.80),
        (0.38, 0.80),
        (0.38, 0.60),
        (0.13, 0.60),
        (0.13, 0.80),
        (0, 0.80),
    )
    cr.fill()

    def gate():
        cr.arc(0, -0.45, 0.19, 0, math.pi)
        poly(cr, (-0.19, -0.45), (-0.19, -0.9), (0.19, -0.9), (0.19, -0.45))
        cr.rectangle(-0.05, 0.02, 0.10, 0.28)
        cr.fill()

    cut(cr, gate)


def flame(cr):
    cr.move_to(0.05, 0.95)
    cr.curve_to(0.12, 0.50, 0.68, 0.25, 0.60, -0.30)
    cr.curve_to(0.55, -0.72, 0.25, -0.90, 0.0, -0.90)
    cr.curve_to(-0.30, -0.90, -0.60, -0.68, -0.60, -0.25)
    cr.curve_to(-0.60, 0.05, -0.42, 0.18, -0.36, 0.45)
    cr.curve_to(-0.22, 0.32, -0.16, 0.22, -0.15, 0.05)
    cr.curve_to(0.02, 0.30, 0.10, 0.60, 0.05, 0.95)
    cr.fill()

    def heart():
        leaf(cr, 0.02, -0.78, 0.72, 0.27, 0.12)
        cr.fill()

    cut(cr, heart)
    leaf(cr, 0.02, -0.70, 0.44, 0.15, 0.05)
    cr.fill()


def tree(cr):
    for x, y, r in (
        (0, 0.42, 0.40),
        (-0.42, 0.15, 0.30),
        (0.42, 0.15, 0.30),
        (-0.24, 0.48, 0.30),
        (0.24, 0.48, 0.30),
        (0, 0.10, 0.36),
    ):
        disc(cr, x, y, r)
        cr.fill()
    both(cr, (0.08, 0.0), (0.10, -0.60), (0.34, -0.90), (0, -0.78))
    cr.fill()

    def boughs():
        line(cr, 0.07, (0, -0.35), (0, 0.45))
        line(cr, 0.06, (0, -0.05), (0.30, 0.25))
        line(cr, 0.06, (0, -0.15), (-0.32, 0.15))

    cut(cr, boughs)


def anchor(cr):
    cr.set_line_width(0.15)
    cr.arc(0, 0.68, 0.16, 0, TAU)
    cr.stroke()
    line(cr, 0.17, (0, 0.50), (0, -0.72))
    line(cr, 0.15, (-0.34, 0.30), (0.34, 0.30))
    cr.set_line_width(0.17)
    cr.arc(0, -0.10, 0.64, math.pi + 0.35, TAU - 0.35)
    cr.stroke()
    for side in (-1, 1):
        poly(cr, (side * 0.86, -0.02), (side * 0.38, -0.24), (side * 0.74, -0.58))
        cr.fill()


def key(cr):
    cr.set_line_width(0.19)
    cr.arc(0, 0.50, 0.30, 0, TAU)
    cr.stroke()
    line(cr, 0.18, (0, 0.16), (0, -0.80))
    line(cr, 0.16, (0, -0.46), (0.30, -0.46))
    line(cr, 0.16, (0, -0.76), (0.38, -0.76))


def moon(cr):
    disc(cr, -0.08, 0, 0.82)
    cr.fill()
    cut(cr, lambda: (disc(cr, 0.34, 0.10, 0.64), cr.fill()))
    for x, y, r in ((0.42, 0.34, 0.10), (0.62, -0.06, 0.14), (0.30, -0.18, 0.07)):
        disc(cr, x, y, r)
        cr.fill()


def star(cr, x=0.0, y=0.0, outer=0.92, inner=0.30, points=8, long_every=1):
    for i in range(points * 2):
        r = inner if i % 2 else outer * (1 if (i // 2) % long_every == 0 else 0.66)
        a = TAU * i / (points * 2)
        (cr.line_to if i else cr.move_to)(x + math.sin(a) * r, y + math.cos(a) * r)
    cr.close_path()
    cr.fill()


def compass(cr):
    star(cr, outer=0.95, inner=0.24, points=8, long_every=2)
    cut(cr, lambda: (disc(cr, 0, 0, 0.12), cr.fill()))


def gear(cr):
    for i in range(9):
        a = TAU * i / 9
        line(cr, 0.26, (0, 0), (math.sin(a) * 0.72, math.cos(a) * 0.72))
    disc(cr, 0, 0, 0.62)
    cr.fill()
    cut(cr, lambda: (disc(cr, 0, 0, 0.26), cr.fill()))


def eye(cr):
    cr.move_to(-0.95, 0)
    cr.curve_to(-0.45, 0.68, 0.45, 0.68, 0.95, 0)
    cr.curve_to(0.45, -0.68, -0.45, -0.68, -0.95, 0)
    cr.fill()
    cut(cr, lambda: (disc(cr, 0, 0, 0.37), cr.fill()))
    disc(cr, 0, 0, 0.25)
    cr.fill()
    cut(cr, lambda: (leaf(cr, 0, -0.2, 0.4, 0.07, 0), cr.fill()))


def feather(cr):
    cr.save()
    cr.rotate(-0.62)
    cr.move_to(0, -0.62)
    cr.curve_to(0.42, -0.40, 0.44, 0.45, 0.04, 1.05)
    cr.curve_to(-0.40, 0.70, -0.40, -0.25, 0, -0.62)
    cr.fill()

    def barbs():
        line(cr, 0.055, (0, -0.70), (0.01, 0.70))
        for x, y in ((0.40, 0.10), (-0.42, 0.02), (0.36, -0.22), (-0.36, 0.46)):
            poly(cr, (x * 1.3, y + 0.16), (x * 0.22, y - 0.16), (x * 1.3, y + 0.02))
            cr.fill()

    cut(cr, barbs)
    line(cr, 0.09, (0, -1.02), (0, -0.50))
    cr.restore()


def serpent(cr):
    cr.set_line_width(0.24)
    cr.move_to(-0.50, -0.78)
    cr.curve_to(0.95, -0.95, 0.75, -0.10, 0.0, -0.05)
    cr.curve_to(-0.85, 0.0, -0.70, 0.75, 0.12, 0.66)
    cr.stroke()
    poly(cr, (0.02, 0.88), (0.42, 0.82), (0.72, 0.58), (0.40, 0.44), (0.02, 0.46))
    cr.fill()
    cut(cr, lambda: (disc(cr, 0.34, 0.68, 0.06), cr.fill()))


def crystal(cr):
    both(cr, (0, 0.95), (0.30, 0.55), (0.30, -0.45), (0, -0.90))
    cr.fill()
    for side in (-1, 1):
        poly(
            cr,
            (side * 0.38, 0.22),
            (side * 0.60, 0.50),
            (side * 0.78, 0.18),
            (side * 0.60, -0.52),
            (side * 0.38, -0.62),
        )
        cr.fill()
    cut(
        cr,
        lambda: (
            line(cr, 0.045, (0, 0.95), (-0.10, 0.45), (-0.10, -0.50), (0, -0.9)),
            line(cr, 0.045, (-0.30, 0.55), (-0.10, 0.45), (0.30, 0.55)),
        ),
    )


def mushroom(cr):
    cr.arc(0, 0.05, 0.80, 0, math.pi)
    cr.curve_to(-0.60, -0.16, 0.60, -0.16, 0.80, 0.05)
    cr.fill()
    both(cr, (0.20, -0.05), (0.17, -0.45), (0.30, -0.82), (0, -0.90))
    cr.fill()
    cut(
        cr,
        lambda: [
            (disc(cr, x, y, r), cr.fill()) for x, y, r in ((-0.36, 0.30, 0.13), (0.10, 0.52, 0.15), (0.46, 0.22, 0.11))
        ],
    )


def lantern(cr):
    cr.set_line_width(0.10)
    cr.arc(0, 0.66, 0.22, 0, math.pi)
    cr.stroke()
    both(cr, (0.22, 0.64), (0.46, 0.42), (0.46, 0.30), (0, 0.30))
    both(cr, (0.50, -0.66), (0.50, -0.84), (0, -0.84), (0, -0.66))
    cr.fill()
    for x in (-0.40, 0.40):
        line(cr, 0.09, (x, 0.30), (x, -0.66))
    leaf(cr, 0, -0.54, 0.72, 0.22, 0)
    cr.fill()


def fox(cr):
    both(cr, (0, 0.28), (0.30, 0.34), (0.72, 0.86), (0.78, 0.10), (0.52, -0.30), (0, -0.88))
    cr.fill()

    def marks():
        for side in (-1, 1):
            poly(cr, (side * 0.18, -0.02), (side * 0.48, 0.16), (side * 0.40, -0.10))
            poly(cr, (side * 0.46, 0.38), (side * 0.64, 0.62), (side * 0.64, 0.26))
            cr.fill()
        poly(cr, (-0.11, -0.60), (0.11, -0.60), (0, -0.74))
        cr.fill()

    cut(cr, marks)


def owl(cr):
    both(cr, (0, 0.46), (0.34, 0.58), (0.62, 0.88), (0.66, 0.30), (0.58, -0.50), (0.28, -0.88), (0, -0.92))
    cr.fill()

    def face():
        for side in (-1, 1):
            disc(cr, side * 0.28, 0.22, 0.23)
            cr.fill()
        for side in (-1, 1):  # folded wings
            cr.set_line_width(0.06)
            cr.move_to(side * 0.44, -0.08)
            cr.curve_to(side * 0.46, -0.40, side * 0.36, -0.62, side * 0.14, -0.80)
            cr.stroke()

    cut(cr, face)
    for side in (-1, 1):
        disc(cr, side * 0.28, 0.22, 0.12)
        cr.fill()
    poly(cr, (-0.09, 0.10), (0.09, 0.10), (0, -0.16))
    cr.fill()


def helm(cr):
    cr.move_to(-0.60, -0.55)
    cr.curve_to(-0.72, 0.25, -0.55, 0.70, 0, 0.74)
    cr.curve_to(0.55, 0.70, 0.72, 0.25, 0.60, -0.55)
    cr.line_to(0.20, -0.88)
    cr.line_to(-0.20, -0.88)
    cr.close_path()
    cr.fill()
    both(cr, (0, 0.98), (0.10, 0.90), (0.07, 0.3), (0, 0.3))
    cr.fill()

    def visor():
        for side in (-1, 1):
            poly(cr, (side * 0.08, 0.12), (side * 0.50, 0.20), (side * 0.48, 0.02), (side * 0.08, -0.04))
            cr.fill()
            for y in (-0.32, -0.48, -0.64):
                line(cr, 0.055, (side * 0.12, y), (side * 0.30, y + 0.04))
        line(cr, 0.05, (0, -0.10), (0, -0.86))

    cut(cr, visor)


def ship(cr):
    both(
        cr,
        (0, 0.95),
        (0.16, 0.55),
        (0.22, -0.05),
        (0.82, -0.52),
        (0.82, -0.72),
        (0.26, -0.58),
        (0.14, -0.86),
        (0, -0.86),
    )
    cr.fill()
    cut(
        cr,
        lambda: (
            leaf(cr, 0, 0.10, 0.50, 0.09, 0),
            cr.fill(),
            line(cr, 0.05, (0.30, -0.32), (0.30, -0.56)),
            line(cr, 0.05, (-0.30, -0.32), (-0.30, -0.56)),
        ),
    )


def hourglass(cr):
    both(
        cr,
        (0.58, 0.88),
        (0.58, 0.70),
        (0.46, 0.70),
        (0.08, 0.0),
        (0.46, -0.70),
        (0.58, -0.70),
        (0.58, -0.88),
        (0, -0.88),
        (0, 0.88),
    )
    cr.fill()
    cut(
        cr,
        lambda: (
            both(cr, (0.32, 0.62), (0.22, 0.38), (0, 0.38), (0, 0.62)),
            both(cr, (0, -0.10), (0.25, -0.55), (0, -0.55)),
            cr.fill(),
        ),
    )


def wave(cr):
    for y, w in ((-0.62, 0.20), (-0.22, 0.20), (0.18, 0.20)):
        cr.set_line_width(w)
        cr.move_to(-0.90, y)
        for k in range(3):
            x = -0.90 + k * 0.60
            cr.curve_to(x + 0.15, y + 0.26, x + 0.45, y + 0.26, x + 0.60, y)
        cr.stroke()
    disc(cr, 0.30, 0.66, 0.24)
    cr.fill()


def peak(cr):
    poly(cr, (-0.95, -0.70), (-0.28, 0.55), (0.02, 0.10), (0.30, 0.42), (0.95, -0.70))
    cr.fill()
    cut(cr, lambda: line(cr, 0.07, (-0.55, 0.05), (-0.36, 0.20), (-0.24, 0.02), (-0.08, 0.20)))
    disc(cr, 0.52, 0.68, 0.17)
    cr.fill()


def antlers(cr):
    for side in (-1, 1):
        cr.set_line_width(0.12)
        cr.move_to(side * 0.10, -0.10)
        cr.curve_to(side * 0.55, 0.0, side * 0.80, 0.35, side * 0.62, 0.88)
        cr.stroke()
        line(cr, 0.10, (side * 0.40, 0.06), (side * 0.28, 0.52))
        line(cr, 0.10, (side * 0.66, 0.34), (side * 0.92, 0.58))
        poly(cr, (side * 0.16, -0.14), (side * 0.52, -0.06), (side * 0.26, -0.32))
        cr.fill()
    both(cr, (0, 0.02), (0.20, -0.08), (0.14, -0.62), (0, -0.88))
    cr.fill()


def comet(cr):
    disc(cr, 0.42, -0.42, 0.44)
    cr.fill()
    for dx, dy, length, width in (
        (0.20, 0.34, 1.45, 0.15),
        (-0.02, 0.02, 1.85, 0.19),
        (-0.34, -0.20, 1.45, 0.15),
    ):
        leaf(cr, 0.44 + dx, -0.44 + dy, length, width, -math.pi / 4)
        cr.fill()
    cut(cr, lambda: (disc(cr, 0.50, -0.50, 0.17), cr.fill()))


def bee(cr):
    for side in (-1, 1):
        leaf(cr, side * 0.08, 0.25, 0.92, 0.24, side * 1.15)
        leaf(cr, side * 0.08, 0.12, 0.66, 0.17, side * 1.75)
        cr.fill()
    cr.save()
    cr.translate(0, -0.22)
    cr.scale(0.34, 0.60)
    disc(cr, 0, 0, 1)
    cr.restore()
    cr.fill()
    disc(cr, 0, 0.50, 0.20)
    cr.fill()
    for side in (-1, 1):
        line(cr, 0.06, (side * 0.06, 0.62), (side * 0.22, 0.90))
    cut(cr, lambda: [line(cr, 0.09, (-0.4, y), (0.4, y)) for y in (0.08, -0.18, -0.44)])


EMBLEMS = [
    tower,
    fox,
    comet,
    helm,
    tree,
    crystal,
    owl,
    ship,
    flame,
    moon,
    anchor,
    gear,
    antlers,
    eye,
    mushroom,
    key,
    feather,
    compass,
    serpent,
    lantern,
    bee,
    wave,
    hourglass,
    peak,
]


def scatter(seed, count):
    """A few reproducible numbers for variations."""
    source = random.Random(seed)
    return [source.random() for _ in range(count)]

"""Small signs: presence, groups, placeholders, the brand mark and the application icon."""

import math
import os

import numpy as np

import avatars
import shapes
from kit import Grid, Picture, blur, relief, rgb, stencil
from shapes import both, cut, disc, leaf, line, poly

ICE, SKY = rgb(0xE4F5FF), rgb(0x6BC2F2)


def sign(draw, top=ICE, bottom=SKY, glow=rgb(0x1E6AA8), size=256, zoom=0.90):
    """A flat sign lit from above, with a soft glow that lifts it from dark ground."""
    shape = stencil(size, lambda cr: (cr.scale(zoom, zoom), draw(cr)))
    p = Picture(size, size)
    p.over(np.clip(blur(shape, size * 0.030) * 1.3, 0, 1) * 0.55, glow * 0.45)
    t = np.linspace(0, 1, size)[:, None, None]
    p.over(shape, np.broadcast_to(top * (1 - t) + bottom * t, (size, size, 3)))
    return p


# ---------------------------------------------------------------- presence


def presence(out):
    """Five states that differ in shape as well as in colour."""

    def available(cr):
        disc(cr, 0, 0, 0.74)
        cr.fill()
        cut(cr, lambda: line(cr, 0.22, (-0.33, 0.02), (-0.08, -0.25), (0.36, 0.26)))

    def away(cr):
        disc(cr, 0, 0, 0.74)
        cr.fill()
        cut(cr, lambda: line(cr, 0.20, (0, 0.40), (0, -0.04), (0.30, -0.22)))

    def busy(cr):
        disc(cr, 0, 0, 0.74)
        cr.fill()
        cut(cr, lambda: line(cr, 0.25, (-0.36, 0), (0.36, 0)))

    def in_game(cr):
        poly(cr, (0, 0.88), (0.88, 0), (0, -0.88), (-0.88, 0))
        cr.fill()
        cut(cr, lambda: (poly(cr, (-0.20, 0.36), (0.40, 0), (-0.20, -0.36)), cr.fill()))

    def offline(cr):
        cr.set_line_width(0.26)
        disc(cr, 0, 0, 0.58)
        cr.stroke()

    for name, draw, colour in (
        ("available", available, 0x47D184),
        ("away", away, 0xD6B95A),
        ("busy", busy, 0xE33D45),
        ("in-game", in_game, 0x4A9DE0),
        ("offline", offline, 0x6F8096),
    ):
        tint = rgb(colour)
        sign(draw, tint * 0.6 + 0.4, tint, tint, 208, 0.94).save(f"{out}/images/icons/status-{name}.png", 26)


# ---------------------------------------------------------------- groups


def person(cr, x, y, size):
    disc(cr, x, y + 0.42 * size, 0.30 * size)
    cr.fill()
    cr.move_to(x - 0.58 * size, y - 0.55 * size)
    cr.curve_to(x - 0.58 * size, y + 0.16 * size, x + 0.58 * size, y + 0.16 * size, x + 0.58 * size, y - 0.55 * size)
    cr.close_path()
    cr.fill()


def clan(cr):
    both(cr, (0, 0.90), (0.72, 0.66), (0.68, -0.10), (0.42, -0.62), (0, -0.92))
    cr.fill()
    cut(
        cr,
        lambda: (
            line(cr, 0.15, (-0.38, 0.06), (0, 0.36), (0.38, 0.06)),
            line(cr, 0.15, (-0.34, -0.30), (0, 0.0), (0.34, -0.30)),
        ),
    )


def community(cr):
    person(cr, -0.52, 0.10, 0.72)
    person(cr, 0.52, 0.10, 0.72)
    cut(
        cr,
        lambda: (
            cr.save(),
            cr.translate(0, -0.20),
            cr.scale(1.18, 1.16),
            person(cr, 0, 0.02, 0.95),
            cr.restore(),
        ),
    )
    person(cr, 0, -0.20, 0.98)


def barcraft(cr):
    poly(cr, (-0.62, 0.52), (0.38, 0.52), (0.32, -0.86), (-0.56, -0.86))
    cr.fill()
    cr.set_line_width(0.17)
    cr.arc(0.40, -0.14, 0.34, -1.5, 1.5)
    cr.stroke()
    for x, y, r in ((-0.48, 0.62, 0.24), (-0.12, 0.72, 0.27), (0.24, 0.62, 0.22)):
        disc(cr, x, y, r)
        cr.fill()
    cut(cr, lambda: [line(cr, 0.11, (x, 0.10), (x * 0.94, -0.58)) for x in (-0.34, -0.11, 0.12)])


def esports_teams(cr):
    both(
        cr,
        (0.50, 0.86),
        (0.48, 0.16),
        (0.26, -0.14),
        (0.10, -0.24),
        (0.10, -0.56),
        (0.40, -0.70),
        (0.40, -0.88),
        (0, -0.88),
        (0, 0.86),
    )
    cr.fill()
    cr.set_line_width(0.13)
    for side in (-1, 1):
        cr.move_to(side * 0.50, 0.66)
        cr.curve_to(side * 1.0, 0.72, side * 0.92, 0.08, side * 0.34, 0.06)
        cr.stroke()
    cut(cr, lambda: shapes.star(cr, 0, 0.38, 0.28, 0.12, 5))


def coaching(cr):
    disc(cr, -0.22, -0.20, 0.56)
    cr.fill()
    poly(cr, (-0.30, 0.36), (0.90, 0.36), (0.90, 0.04), (0.30, 0.04))
    cr.fill()
    cut(cr, lambda: (disc(cr, -0.22, -0.20, 0.22), cr.fill()))
    for x in (-0.22, 0.06, 0.34):
        line(cr, 0.11, (x, 0.58), (x + (x - 0.06) * 0.4, 0.86))


def company(cr):
    cr.rectangle(-0.86, -0.74, 1.72, 1.16)
    cr.fill()
    cr.set_line_width(0.14)
    poly(cr, (-0.30, 0.40), (-0.30, 0.72), (0.30, 0.72), (0.30, 0.40), close=False)
    cr.stroke()
    cut(
        cr,
        lambda: (line(cr, 0.09, (-0.9, -0.14), (-0.18, -0.14)), line(cr, 0.09, (0.18, -0.14), (0.9, -0.14))),
    )


def region(cr):
    cr.set_line_width(0.14)
    disc(cr, 0, 0, 0.80)
    cr.stroke()
    line(cr, 0.10, (-0.78, 0), (0.78, 0))
    for side in (-1, 1):
        cr.move_to(0, 0.80)
        cr.curve_to(side * 0.52, 0.35, side * 0.52, -0.35, 0, -0.80)
        cr.set_line_width(0.11)
        cr.stroke()
        cr.move_to(-0.62, side * 0.46)
        cr.curve_to(-0.25, side * 0.34, 0.25, side * 0.34, 0.62, side * 0.46)
        cr.stroke()


def school(cr):
    poly(cr, (0, 0.68), (0.98, 0.24), (0, -0.20), (-0.98, 0.24))
    cr.fill()
    poly(cr, (-0.54, -0.08), (0, -0.34), (0.54, -0.08), (0.50, -0.52), (0, -0.76), (-0.50, -0.52))
    cr.fill()
    line(cr, 0.09, (0.84, 0.22), (0.84, -0.44))
    disc(cr, 0.84, -0.54, 0.13)
    cr.fill()


def shoutcast(cr):
    cr.set_line_width(0.54)
    cr.move_to(0, 0.56)
    cr.line_to(0, 0.12)
    cr.stroke()
    cr.set_line_width(0.13)
    cr.arc(0, 0.10, 0.54, math.pi, 2 * math.pi)
    cr.stroke()
    line(cr, 0.14, (0, -0.44), (0, -0.82))
    line(cr, 0.14, (-0.34, -0.84), (0.34, -0.84))


def other(cr):
    cr.set_line_width(0.15)
    poly(cr, *[(math.sin(a) * 0.86, math.cos(a) * 0.86) for a in [math.pi / 3 * k for k in range(6)]])
    cr.stroke()
    for x in (-0.34, 0, 0.34):
        disc(cr, x, 0, 0.115)
        cr.fill()


def esports_leagues(cr):
    for side in (-1, 1):  # laurel
        for i in range(6):
            a = 2.80 - 0.40 * i
            leaf(cr, side * math.sin(a) * 0.80, math.cos(a) * 0.80 + 0.02, 0.46, 0.16, side * (a - 2.45))
            cr.fill()
    shapes.star(cr, 0, 0.04, 0.46, 0.19, 5)


def arcade(cr):
    disc(cr, 0, 0.58, 0.30)
    cr.fill()
    line(cr, 0.14, (0, 0.40), (0, -0.30))
    poly(cr, (-0.84, -0.26), (0.84, -0.26), (0.92, -0.80), (-0.92, -0.80))
    cr.fill()
    cut(cr, lambda: [(disc(cr, x, -0.52, 0.10), cr.fill()) for x in (0.34, 0.62)])


def igr(cr):
    cr.rectangle(-0.90, -0.28, 1.80, 1.12)
    cr.fill()
    poly(cr, (-0.14, -0.28), (0.14, -0.28), (0.22, -0.62), (-0.22, -0.62))
    cr.fill()
    line(cr, 0.14, (-0.48, -0.70), (0.48, -0.70))
    cut(cr, lambda: (cr.rectangle(-0.74, -0.12, 1.48, 0.80), cr.fill()))
    for i, r in enumerate((0.12, 0.30, 0.48)):
        if i:
            cr.set_line_width(0.10)
            cr.arc(0, 0.02, r, math.pi * 0.25, math.pi * 0.75)
            cr.stroke()
        else:
            disc(cr, 0, 0.04, 0.09)
            cr.fill()


def groups(out):
    for draw in (
        clan,
        community,
        barcraft,
        esports_teams,
        coaching,
        company,
        region,
        school,
        shoutcast,
        other,
        esports_leagues,
        arcade,
        igr,
    ):
        sign(draw).save(f"{out}/images/groups/{draw.__name__.replace('_', '-')}.png", 44)

    def friends(cr):
        person(cr, 0.40, 0.12, 0.80)
        cut(
            cr,
            lambda: (
                cr.save(),
                cr.translate(-0.28, -0.08),
                cr.scale(1.16, 1.14),
                person(cr, 0, 0, 1.0),
                cr.restore(),
            ),
        )
        person(cr, -0.28, -0.08, 1.04)

    def channel(cr):
        disc(cr, 0, 0.16, 0.66)
        cr.fill()
        poly(cr, (-0.46, -0.20), (-0.56, -0.82), (0.12, -0.36))
        cr.fill()
        cut(cr, lambda: [(disc(cr, x, 0.16, 0.10), cr.fill()) for x in (-0.30, 0, 0.30)])

    sign(friends).save(out + "/images/icons/friends.png", 56)
    sign(channel).save(out + "/images/icons/channel.png", 44)

    def tick(cr):
        line(cr, 0.30, (-0.58, 0.02), (-0.16, -0.42), (0.62, 0.50))

    sign(tick, glow=rgb(0x33A8F0)).save(out + "/images/settings/checkbox-mark.png", 30)


# ---------------------------------------------------------------- placeholders


def placeholder(out, name, size, dark, light, body):
    """A quiet bust for people without a portrait."""
    big = size * 4
    p = Picture(big, big)
    p.over(np.ones((big, big)), avatars.field(big, 0, rgb(dark), rgb(light)))

    def bust(cr):
        disc(cr, 0, 0.22, 0.36)
        cr.fill()
        cr.move_to(-0.74, -1.05)
        cr.curve_to(-0.74, -0.10, 0.74, -0.10, 0.74, -1.05)
        cr.close_path()
        cr.fill()

    shape = stencil(big, bust)
    p.over(blur(shape, big * 0.03) * 0.6, rgb(dark) * 0.4)
    t = np.linspace(1.15, 0.45, big)[:, None, None]
    p.over(shape, np.clip(rgb(body) * t, 0, 1))
    p.save(f"{out}/images/icons/{name}.png", size)


# ---------------------------------------------------------------- brand


def mark(cr, weight):
    """An eclipse that talks: a ring with the tail of a speech bubble."""
    cr.set_line_width(weight)
    disc(cr, 0, 0.06, 0.53)
    cr.stroke()
    poly(cr, (-0.52, -0.16), (-0.66, -0.78), (-0.08, -0.50))
    cr.fill()
    cut(cr, lambda: (disc(cr, 0, 0.06, 0.53 - weight / 2), cr.fill()))


def brand(size, flat=False):
    """The mark on a dark tile, with the first ray of light breaking over its edge."""
    big = max(size * 4, 256) if size < 256 else size * 2
    g = Grid(big, big, big / 100)
    p = Picture(big, big)
    tile = g.round_box(3, 3, 97, 97, 21)
    t = (g.y / 100)[..., None]
    p.over(g.inside(tile), rgb(0x13283F) * (1 - t) + rgb(0x060C15) * t)
    p.shine(g.inside(tile) * np.exp(-((g.x - 64) ** 2 + (g.y - 30) ** 2) / 900) * 0.75, rgb(0x1F7CC8))

    cover = stencil(big, lambda cr: mark(cr, 0.30 if flat else 0.23))
    angle = np.arctan2(47 - g.y, g.x - 50)
    lit = 0.5 + 0.5 * np.cos(angle - math.radians(52))
    p.shine(np.clip(blur(cover * lit**2, big * 0.050) * 1.4, 0, 1) * g.inside(tile) * 0.8, rgb(0x38B0FF))
    steel = relief(cover, big * 0.045, rgb(0x1C4E80), rgb(0x8FD4FF), rgb(0xFFFFFF))
    p.over(cover, np.clip(steel * ((0.80 if flat else 0.55) + (0.55 if flat else 0.75) * lit[..., None]), 0, 1))
    sx, sy = 50 + 26.5 * math.cos(math.radians(52)), 47 - 26.5 * math.sin(math.radians(52))
    r = np.hypot(g.x - sx, g.y - sy)
    p.shine(np.exp(-((r / 4.2) ** 2)) * 1.0 + 0.45 * np.exp(-r / 7) * g.inside(tile), rgb(0xFFF6E2))
    if size >= 48:
        ray = np.exp(-np.abs(g.y - sy) * 1.5) * np.exp(-np.abs(g.x - sx) / 9) + np.exp(
            -np.abs(g.x - sx) * 1.5
        ) * np.exp(-np.abs(g.y - sy) / 9)
        p.shine(ray * 0.7 * g.inside(tile), rgb(0xDFF2FF))
    p.over(g.line(tile, -0.9, 1.8 if size >= 48 else 3.0), rgb(0x5FB4EC) * (1 - t) + rgb(0x1C4468) * t)
    p.keep(g.inside(tile))
    return p.image(size)


def application(out):
    os.makedirs(out + "/images/brand", exist_ok=True)
    for size in (16, 24, 32, 48, 64, 128, 256):
        brand(size, flat=size < 48).save(f"{out}/images/brand/app-icon-{size}.png", optimize=True)
    brand(144).save(out + "/images/brand/logo-tile.png", optimize=True)


def toast_badge(out):
    """A sealed letter on a raised hexagon: somebody invites you."""
    size = 400
    corners = [(math.sin(math.pi / 3 * k) * 0.97, math.cos(math.pi / 3 * k) * 0.97) for k in range(6)]
    plate = stencil(size, lambda cr: (poly(cr, *corners), cr.fill()))

    def letter(cr):
        cr.rectangle(-0.52, -0.36, 1.04, 0.74)
        cr.fill()
        cut(cr, lambda: line(cr, 0.075, (-0.50, 0.32), (0, -0.06), (0.50, 0.32)))

    shape = stencil(size, letter)
    p = Picture(size, size)
    p.over(blur(plate, 9) * 0.8, rgb(0x0B3A66))
    p.over(plate, relief(plate, 22, rgb(0x123252), rgb(0x3F8ECC), rgb(0xDDF4FF)))
    p.over(np.roll(blur(shape, 6), 7, 0) * 0.7, rgb(0x06121E))
    p.over(shape, relief(shape, 12, rgb(0x5A90BC), rgb(0xF2FAFF), rgb(0xFFFFFF)))
    p.rgb, p.alpha = p.rgb[:, 8:392], p.alpha[:, 8:392]
    p.save(out + "/images/toast/toast-badge.png", (96, 100))


def build(out):
    presence(out)
    groups(out)
    placeholder(out, "friend-placeholder", 96, 0x0A1420, 0x24486A, 0x6E9CC4)
    placeholder(out, "account-placeholder", 70, 0x0A1622, 0x2B5E8C, 0xA8D4F4)
    application(out)
    toast_badge(out)

#!/usr/bin/env python3
"""Draws the soldiers, machines and ships of the armies as SVG files of 96 x 96.
    tools/draw_units.py assets/sprites/units"""
import math, pathlib, sys

from draw_buildings import light

SKIN, STEEL, WOOD, GOLD, DARK = '#f0c39a', '#c3cbd6', '#9a6a3c', '#f0bb3c', '#2c2420'


class Unit:
    def __init__(self, gradients=None):
        self.parts, self.gradients = [], {} if gradients is None else gradients
        self.ellipse(48, 90, 30, 4.5, '#000000', None, opacity=.22)

    def shade(self, colour, across=False):
        key = (colour, across)
        return f'url(#{self.gradients.setdefault(key, f"g{len(self.gradients)}")})'

    def add(self, text, fill, line, width, opacity=None, flat=False):
        solid = fill and fill.startswith('#') and not flat
        outline = 'none' if line is None else line or light(fill if fill else DARK, .38)
        extra = f' opacity="{opacity}"' if opacity else ''
        self.parts.append(f'<{text} fill="{self.shade(fill) if solid else fill or "none"}" stroke="{outline}" stroke-width="{width}" stroke-linejoin="round" stroke-linecap="round"{extra}/>')

    def path(self, d, fill, line='', width=2, **more):
        self.add(f'path d="{d}"', fill, line, width, **more)

    def ellipse(self, x, y, rx, ry, fill, line='', width=2, **more):
        self.add(f'ellipse cx="{x}" cy="{y}" rx="{rx}" ry="{ry}"', fill, line, width, **more)

    def rect(self, x, y, w, h, fill, line='', width=2, r=0, **more):
        self.add(f'rect x="{x}" y="{y}" width="{w}" height="{h}" rx="{r}"', fill, line, width, **more)

    def line(self, d, colour, width, **more):
        self.add(f'path d="{d}"', None, colour, width, **more)

    def stick(self, d, colour, width):
        """A line with an outline."""
        self.line(d, light(colour, .38), width + 3)
        self.line(d, colour, width)

    def write(self, path):
        defs = ''.join(f'<linearGradient id="{name}" x1="0%" y1="0%" x2="{0 if not across else 100}%" y2="{100 if not across else 0}%"><stop offset="0%" stop-color="{light(c, 1.16)}"/>'
                       f'<stop offset="100%" stop-color="{light(c, .8)}"/></linearGradient>\n' for (c, across), name in self.gradients.items())
        path.write_text('<svg xmlns="http://www.w3.org/2000/svg" width="96" height="96" viewBox="-2 -5 100 100">\n<defs>\n' + defs + '</defs>\n' + '\n'.join(self.parts) + '\n</svg>\n')


def body(u, coat, trousers='#5d4a3a', boots='#3f2d20', belt='#5b3a20'):
    for x in (38, 50):
        u.path(f'M{x} 72 L{x + 9} 72 L{x + 9} 84 L{x} 84 Z', trousers)
        u.path(f'M{x - 2} 83 L{x + 9} 83 L{x + 9} 90 L{x - 3} 90 Z', boots)
    u.path('M34 52 Q48 44 62 52 L65 76 Q48 81 31 76 Z', coat)
    u.path('M32 68 Q48 73 64 68 L64.5 72.5 Q48 77.5 31.5 72.5 Z', belt, width=1.4)
    u.rect(45, 69.5, 7, 6, GOLD, width=1.2, r=1)


def head(u, beard=None):
    u.ellipse(48, 34, 17, 16, SKIN)
    for x in (42, 54):
        u.ellipse(x, 36, 2.2, 3.1, '#2a1c14', None, flat=True)
        u.ellipse(x + .7, 34.9, .8, 1, '#ffffff', None, flat=True)
    if beard:
        u.path('M34 39 Q36 53 48 53 Q60 53 62 39 Q55 45 48 42 Q41 45 34 39 Z', beard, width=1.6)
    else:
        u.line('M45 43.5 Q48 45.5 51 43.5', '#8a4a30', 1.6)


def arm(u, side, coat, x, y, glove=SKIN):
    """From a shoulder to a hand at that place."""
    sx = 35 if side < 0 else 61
    u.line(f'M{sx} 56 Q{(sx + x) / 2 + side * 4} {(56 + y) / 2} {x} {y}', light(coat, .38), 11)
    u.line(f'M{sx} 56 Q{(sx + x) / 2 + side * 4} {(56 + y) / 2} {x} {y}', light(coat, .95), 7.6)
    u.ellipse(x, y, 4.6, 4.6, glove, width=1.6)


# What soldiers wear on the head
def hood(u, c):
    u.path('M28 40 Q26 13 48 11 Q70 13 68 40 Q64 24 48 24 Q32 24 28 40 Z', c)
    u.path('M48 11 Q58 6 64 12 Q58 13 54 14 Z', c, width=1.6)


def feather_hat(u, c):
    u.path('M62 20 Q76 4 82 10 Q78 20 64 25 Z', '#d9483a', width=1.6)
    u.path('M27 27 Q48 17 69 27 Q48 31 27 27 Z', c)
    u.path('M33 24 Q35 9 48 9 Q61 9 63 24 Q48 20 33 24 Z', c)


def helmet(u, c=STEEL, plume=None, nose=True):
    if plume:
        u.path('M46 11 Q44 -2 62 3 Q74 8 72 26 Q66 12 50 13 Z', plume, width=1.6)
    u.path('M29 34 Q27 11 48 10 Q69 11 67 34 Q58 27 48 27 Q38 27 29 34 Z', c)
    u.path('M28 31 Q48 21 68 31 L67.5 35 Q48 26 28.5 35 Z', GOLD, width=1.4)
    if nose:
        u.path('M46 26 L50 26 L49.4 38 L46.6 38 Z', c, width=1.4)


def kettle(u, c=STEEL):
    u.path('M33 25 Q34 9 48 9 Q62 9 63 25 Z', c)
    u.path('M22 29 Q48 17 74 29 Q48 36 22 29 Z', c)


def bearskin(u, c='#2d2a33'):
    u.path('M31 31 Q26 2 48 1 Q70 2 65 31 Q48 23 31 31 Z', c)
    u.path('M40 20 L56 20 L48 28 Z', GOLD, width=1.2)


def tricorne(u, c):
    u.path('M22 27 Q34 10 48 11 Q62 10 74 27 Q60 22 48 24 Q36 22 22 27 Z', c)
    u.line('M24 25.5 Q36 20.5 48 22.5 Q60 20.5 72 25.5', GOLD, 1.8)


def round_helmet(u, c, goggles=False):
    u.path('M28 31 Q28 9 48 9 Q68 9 68 31 Q48 25 28 31 Z', c)
    u.path('M26 29 Q48 21 70 29 L70 33 Q48 25.5 26 33 Z', c, width=1.5)
    if goggles:
        u.rect(34, 17, 28, 9, '#3d4452', width=1.5, r=4)
        u.rect(36.5, 19, 10, 5, '#7fe0ff', width=1, r=2)
        u.rect(49.5, 19, 10, 5, '#7fe0ff', width=1, r=2)


# What soldiers hold
def bow(u, x, size=26, c='#a5652f'):
    u.line(f'M{x} {58 - size} L{x} {58 + size}', '#f4efe0', 1.3)
    u.stick(f'M{x} {58 - size} Q{x + 15} {58} {x} {58 + size}', c, 3)


def arrow(u, x, y):
    u.line(f'M{x - 20} {y} L{x + 12} {y}', '#7a5230', 2)
    u.path(f'M{x + 11} {y - 3.4} L{x + 18} {y} L{x + 11} {y + 3.4} Z', STEEL, width=1.2)


def pole(u, x, top, tip='spear'):
    u.stick(f'M{x} {top} L{x} 89', WOOD, 3.2)
    if tip == 'spear':
        u.path(f'M{x - 4.6} {top + 3} L{x} {top - 12} L{x + 4.6} {top + 3} Z', STEEL, width=1.6)
    else:
        u.path(f'M{x - 3} {top + 4} L{x} {top - 13} L{x + 3} {top + 4} Z', STEEL, width=1.5)
        u.path(f'M{x + 2} {top + 4} Q{x + 15} {top - 1} {x + 14} {top + 16} Q{x + 8} {top + 11} {x + 2} {top + 13} Z', STEEL, width=1.6)
        u.path(f'M{x - 2} {top + 5} L{x - 10} {top + 8} L{x - 2} {top + 11} Z', STEEL, width=1.4)


def shield(u, x, y, c, r=15):
    u.ellipse(x, y, r, r * 1.1, c, width=2.2)
    u.ellipse(x, y, r * .72, r * .8, light(c, 1.25), None, flat=True)
    u.ellipse(x, y, r * .3, r * .33, GOLD, width=1.4)


def sword(u, x, y, turn=1):
    u.path(f'M{x - 2.6} {y - 4} L{x - 2.6 + turn * 9} {y - 40} L{x + turn * 13} {y - 46} L{x + 2.6 + turn * 10} {y - 38} L{x + 3} {y - 3} Z', '#dfe6ee', '#4d5563', 1.7)
    u.line(f'M{x - 7} {y - 5.5} L{x + 8} {y - 3}', light(GOLD, .5), 5.4)
    u.line(f'M{x - 7} {y - 5.5} L{x + 8} {y - 3}', GOLD, 3)
    u.line(f'M{x} {y - 3} L{x - 1.4 * turn} {y + 6}', '#5b3a20', 4)


def gun(u, x, y, length=44, c=WOOD, barrel='#5b6370', modern=False):
    """Held across the chest, its muzzle up to the right."""
    def at(a, b):
        k = math.radians(-38)
        return f'{x + a * math.cos(k) - b * math.sin(k):.1f} {y + a * math.sin(k) + b * math.cos(k):.1f}'
    u.path(f'M{at(-4, -2.4)} L{at(length, -2.4)} L{at(length, 1)} L{at(-4, 1.6)} Z', barrel, width=1.6)
    u.path(f'M{at(-22, -1)} L{at(-20, 8)} L{at(-6, 4.4)} L{at(length * .55, 3)} L{at(length * .55, -.6)} L{at(-8, -2.2)} Z', c, width=1.6)
    if modern:
        u.path(f'M{at(6, 3)} L{at(13, 3)} L{at(10, 14)} L{at(4, 13)} Z', '#3b424e', width=1.5)
        u.path(f'M{at(2, -3)} L{at(16, -3)} L{at(16, -7)} L{at(2, -7)} Z', '#3b424e', width=1.4)


def soldier(coat, wear, back=None, front=None, hands=((30, 68), (66, 68)), beard=None, legs='#5d4a3a', over=None):
    def draw(u):
        if back:
            back(u)
        body(u, coat, legs)
        if over:
            over(u)
        head(u, beard)
        wear(u)
        if front:
            front(u)
        for side, (x, y) in zip((-1, 1), hands):
            arm(u, side, coat, x, y)
    return draw


def mail(u):
    for row in range(4):
        for k in range(7):
            u.line(f'M{35 + k * 4 + row % 2 * 2} {53 + row * 4} q1.6 2 3.2 0', '#7d8592', 1)


def belts(u):
    u.line('M37 51 L60 69', '#f4efe4', 3.6)
    u.line('M59 51 L36 69', '#f4efe4', 3.6)


def vest(u):
    u.path('M37 50 L59 50 L61 68 L35 68 Z', '#4d5a45', width=1.6)
    for x in (38, 45, 52):
        u.rect(x, 58, 5.6, 8, '#3d4838', width=1.2, r=1)


# Machines, animals and ships
def wheel(u, x, y, r, c=WOOD, spokes=8):
    u.ellipse(x, y, r, r, '#4a3220', width=2)
    u.ellipse(x, y, r - 2.6, r - 2.6, c, width=1.4)
    u.ellipse(x, y, r - 5.4, r - 5.4, '#3a2a1c', None, flat=True)
    for k in range(spokes // 2):
        a = math.pi * k / (spokes // 2)
        u.line(f'M{x - (r - 4) * math.cos(a):.1f} {y - (r - 4) * math.sin(a):.1f} L{x + (r - 4) * math.cos(a):.1f} {y + (r - 4) * math.sin(a):.1f}', light(c, 1.15), 2.2)
    u.ellipse(x, y, 3, 3, GOLD, width=1.2)


def horse(u, c='#9c6236', mane='#4a2c18', dx=0, dy=0, blanket=None):
    p = lambda t: ' '.join(w if w.isalpha() else ','.join(str(round(float(v) + d, 1)) for v, d in zip(w.split(','), (dx, dy))) for w in t.split())
    u.path(p('M 18,50 Q 6,50 7,70 Q 13,66 16,58 Z'), mane, width=1.7)
    for x in (22, 33, 56, 66):
        u.path(p(f'M {x},62 L {x + 8},62 L {x + 6.5},84 L {x + 1},84 Z'), light(c, .85 if x in (33, 56) else 1), width=1.8)
        u.path(p(f'M {x + .4},83 L {x + 7.4},83 L {x + 8},89 L {x - .4},89 Z'), '#3a2a20', width=1.4)
    u.path(p('M 16,50 Q 20,42 36,44 Q 50,46 58,38 Q 62,24 70,18 L 73,10 L 78,18 Q 90,24 93,34 Q 92,40 86,39 Q 79,38 76,38 Q 78,54 74,64 Q 66,71 48,69 Q 22,72 17,64 Q 14,56 16,50 Z'), c, width=2.2)
    u.path(p('M 70,17 Q 58,20 55,40 Q 62,41 66,32 Q 69,24 73,19 Z'), mane, width=1.6)
    u.ellipse(80 + dx, 25 + dy, 1.9, 2.2, '#1d120b', None, flat=True)
    u.line(p('M 76,33 Q 84,30 90,37'), '#5b3216', 1.6)
    if blanket:
        u.path(p('M 34,44 Q 46,47 56,41 L 58,60 Q 46,64 34,60 Z'), blanket, '#f0d48a', 1.8)


def horseman(u):
    horse(u, '#a86a3a', blanket='#c8483a', dy=1)
    u.line('M88 6 L50 44', light(WOOD, .4), 5.4)
    u.line('M88 6 L50 44', WOOD, 3)
    u.path('M86 4 L94 -1 L91 9 Z', STEEL, width=1.4)
    u.path('M38 28 Q46 23 54 28 L56 48 Q46 51 37 48 Z', '#3d74c4')
    u.path('M44 46 L52 46 L54 62 L47 63 Z', '#5d4a3a', width=1.7)
    u.ellipse(46, 17, 9.5, 9.5, SKIN, width=1.8)
    u.path('M36 17 Q35 4 46 4 Q57 4 56.5 17 Q46 11 36 17 Z', STEEL, width=1.8)
    u.path('M46 4 Q42 -4 30 2 Q36 6 42 7 Z', '#d9483a', width=1.4)
    u.line('M42 32 Q46 40 56 38', light('#3d74c4', .4), 8)
    u.line('M42 32 Q46 40 56 38', '#3d74c4', 5)


def chariot(u):
    horse(u, '#c9b08a', '#6b5236', dx=8, dy=-4)
    u.path('M2 46 Q4 34 10 36 L40 44 L42 66 L6 68 Z', '#c8483a', '#5b1d14', 2.2)
    u.line('M5 49 L39 53', GOLD, 2.6)
    u.ellipse(21, 25, 8.6, 8.6, SKIN, width=1.8)
    u.path('M12 24 Q12 12 21 12 Q31 12 30.6 24 Q21 18 12 24 Z', GOLD, width=1.8)
    u.path('M21 12 Q22 2 8 6 Q12 10 17 13 Z', '#d9483a', width=1.4)
    u.path('M13 34 Q21 30 29 34 L30 44 L13 41 Z', '#e9dfc6')
    u.line('M28 38 L52 46', '#5b3a20', 1.6)
    wheel(u, 22, 74, 15, '#b98449')


def catapult(u):
    u.path('M8 72 L84 66 L86 74 L10 80 Z', WOOD)
    u.stick('M30 72 L44 34 L58 70', '#8b5a2f', 5)
    u.stick('M62 62 L18 18', '#a5713c', 5)
    u.path('M8 16 Q10 28 24 24 Q26 12 18 8 Z', '#7a4f28')
    u.ellipse(17, 12, 7.5, 7, '#8d8f96')
    u.ellipse(44, 41, 5, 5, GOLD, width=1.6)
    u.line('M60 60 L74 68', '#d8c8a0', 2.4)
    wheel(u, 24, 78, 11)
    wheel(u, 70, 75, 11)


def artillery(u):
    u.path('M10 80 L52 58 L60 66 L18 87 Z', WOOD)
    u.path('M30 62 L82 26 Q91 30 90 38 L44 74 Q28 76 30 62 Z', '#5b6370', '#22262e', 2.4)
    u.path('M80 25 L87 22 L94 36 L89 41 Z', '#747e8e', '#22262e', 2)
    u.line('M46 52 L56 65 M62 41 L72 54', '#c79a4b', 3)
    wheel(u, 48, 73, 16)
    for x, y in ((76, 84), (86, 84), (81, 76)):
        u.ellipse(x, y, 5.4, 5.4, '#3a3f49', width=1.5)


def tank(u):
    c = '#6f8a4f'
    u.path('M52 34 L92 28 L92.6 34 L53 42 Z', light(c, .85))
    u.path('M24 46 Q26 28 38 27 L56 27 Q63 30 64 46 Z', c)
    u.rect(34, 21, 14, 7, light(c, .9), r=2)
    u.path('M8 48 L82 46 L92 58 L88 66 L8 66 Z', c)
    u.path('M10 62 L86 62 Q94 68 86 82 L14 82 Q2 72 10 62 Z', '#3c4038', '#1c1e1a', 2.2)
    for x in (18, 32, 46, 60, 74):
        u.ellipse(x + 2, 72, 6.4, 6.4, '#8b9480', width=1.6)
        u.ellipse(x + 2, 72, 2, 2, '#2c2f28', None, flat=True)
    u.path('M44 32 L47 38 L53 38.6 L48.6 42 L50 48 L44 44.8 L38 48 L39.4 42 L35 38.6 L41 38 Z', '#ffffff', '#39462a', 1)


def plane(u):
    c = '#7f95b5'
    u.path('M40 44 L58 6 L70 8 L62 44 Z', light(c, .85))
    u.path('M6 34 L2 16 L14 18 L24 38 Z', light(c, .9))
    u.path('M4 44 Q10 34 40 34 L74 38 Q92 42 94 50 Q88 58 70 58 L30 58 Q8 56 4 44 Z', c, width=2.2)
    u.path('M56 36 Q62 26 72 30 Q78 34 80 40 Z', '#9fe4ff', '#2c4a63', 2)
    u.path('M34 50 L46 88 L60 86 L60 50 Z', light(c, 1.05))
    u.ellipse(51, 70, 5.5, 5.5, '#c8483a', '#ffffff', 2)
    u.path('M12 44 L24 44 L24 49 L14 50 Z', '#c8483a', width=1.2)
    u.path('M58 57 L74 57 L76 62 L60 62 Z', '#e9ecf2', width=1.4)


def water(u):
    u.path('M2 78 Q10 72 18 78 T34 78 T50 78 T66 78 T82 78 T94 78 L94 88 Q48 95 2 88 Z', '#4f9fd9', '#1f5a8a', 1.8)
    u.line('M12 84 q5 -3 10 0 M40 85 q5 -3 10 0 M68 84 q5 -3 10 0', '#d6efff', 1.8)


def galley(u):
    u.stick('M46 62 L46 8', WOOD, 3.4)
    u.path('M22 16 Q48 8 72 16 Q78 34 72 50 Q48 42 22 50 Q30 34 22 16 Z', '#f4ead2', '#6b5230', 2)
    u.path('M37 12.6 Q48 11 58 12.8 Q64 30 58 45.4 Q48 43.6 37 45.4 Q43 30 37 12.6 Z', '#c8483a', None)
    u.path('M46 8 L62 3 L46 -1 Z', '#3d74c4', width=1.3)
    u.path('M4 50 Q14 60 24 60 L76 60 Q88 58 92 46 Q95 72 78 82 L20 82 Q6 74 4 50 Z', '#a5713c', width=2.2)
    u.line('M12 67 L86 66', '#f0d48a', 2.4)
    for x in (26, 38, 50, 62, 74):
        u.line(f'M{x} 72 L{x - 9} 88', '#5b3a20', 2.6)
    water(u)


def warship(u):
    for x, top, w in ((28, 18, 13), (52, 8, 16), (74, 22, 11)):
        u.stick(f'M{x} 62 L{x} {top - 4}', WOOD, 2.6)
        for y in (top, top + 21):
            if y < 46:
                u.path(f'M{x - w} {y} L{x + w} {y} Q{x + w + 5} {y + 10} {x + w - 1} {y + 19} L{x - w + 1} {y + 19} Q{x - w + 6} {y + 10} {x - w} {y} Z', '#fdf6e4', '#6b5f48', 1.7)
    u.path('M52 4 L66 0 L52 -4 Z', '#c8483a', width=1.2)
    u.path('M4 50 L18 52 L18 60 L80 60 L94 48 Q92 76 78 82 L18 82 Q8 70 4 50 Z', '#7a4a26', width=2.2)
    u.path('M8 63 L89 62 L87 70 L10 71 Z', '#f0d48a', '#6b4514', 1.4)
    for x in (20, 34, 48, 62, 76):
        u.rect(x, 64, 5.4, 5, '#2c1c10', None, flat=True)
    water(u)


def battleship(u):
    c = '#8d9aad'
    u.path('M2 60 L94 56 L84 82 L14 82 Z', c, width=2.2)
    u.path('M8 72 L88 71 L85 82 L14 82 Z', '#a3322b', width=1.4)
    u.path('M32 59 L36 40 L62 40 L68 58 Z', light(c, 1.1))
    u.path('M40 40 L42 24 L56 24 L58 40 Z', light(c, 1.02))
    u.rect(44, 28, 10, 4, '#9fe4ff', width=1.1)
    u.stick('M49 24 L49 6', '#6b7687', 2)
    u.line('M42 13 L56 13', '#6b7687', 2)
    u.path('M60 41 L62 26 L70 26 L70 44 Z', light(c, .75))
    for x, way in ((20, -1), (78, 1)):
        u.path(f'M{x - 8} 59 L{x - 6} 49 L{x + 6} 49 L{x + 8} 58 Z', light(c, .9))
        for y in (50, 54):
            u.stick(f'M{x + way * 4} {y} L{x + way * 18} {y - 5}', '#6b7687', 1.8)
    water(u)


UNITS = {
    'Archer': soldier('#5a9a4a', lambda u: hood(u, '#3f7a3a'), lambda u: bow(u, 72), lambda u: arrow(u, 66, 60), ((40, 64), (74, 60))),
    'Crossbowman': soldier('#b5653a', kettle, None, lambda u: (u.stick('M26 70 L70 56', WOOD, 4), u.stick('M58 40 Q78 50 72 76', '#6b717d', 3.4), u.line('M58 40 L50 63 L72 76', '#f4efe0', 1.4), arrow(u, 62, 58)), ((38, 68), (56, 62))),
    'Longbowman': soldier('#3f7ab0', lambda u: feather_hat(u, '#2f5f3a'), lambda u: bow(u, 74, 34, '#8b4f24'), lambda u: arrow(u, 68, 60), ((40, 64), (76, 60)), '#a5713c'),
    'Arquebusier': soldier('#c79a3a', lambda u: (u.path('M26 30 Q48 14 70 30 Q60 33 48 30 Q36 33 26 30 Z', STEEL), u.path('M34 25 Q36 8 48 7 Q60 8 62 25 Q48 19 34 25 Z', STEEL), u.path('M46 9 Q48 3 50 9 L51 21 L45 21 Z', light(STEEL, .85), width=1.3)),
                            None, lambda u: gun(u, 42, 70, 46), ((34, 72), (60, 58)), '#5b3a20'),
    'Musketman': soldier('#3d5fae', lambda u: tricorne(u, '#2a2f45'), None, lambda u: gun(u, 42, 70, 50), ((34, 72), (60, 58)), None, '#e9e2d0', belts),
    'Rifleman': soldier('#7d8a55', lambda u: round_helmet(u, '#66743f'), None, lambda u: gun(u, 42, 70, 46, '#6b4a2a'), ((34, 72), (60, 58)), None, '#66743f'),
    'ModernLight': soldier('#5f6f5a', lambda u: round_helmet(u, '#4d5a45', True), None, lambda u: gun(u, 42, 70, 36, '#3b424e', '#2f3540', True), ((34, 72), (58, 60)), None, '#4d5a45', vest),
    'Swordsman': soldier('#b0483a', helmet, lambda u: sword(u, 72, 64), lambda u: shield(u, 26, 66, '#3d74c4'), ((30, 70), (72, 64))),
    'Spearman': soldier('#3d74c4', lambda u: helmet(u, GOLD, '#d9483a'), lambda u: pole(u, 74, 12), lambda u: shield(u, 26, 66, '#c8483a', 16), ((30, 70), (74, 62))),
    'Pikeman': soldier('#8d9aad', lambda u: helmet(u, STEEL, '#e0a83a', False), lambda u: pole(u, 73, 16, 'axe'), None, ((31, 70), (73, 62)), '#8a5a34', '#5d6472', mail),
    'Grenadier': soldier('#c8403a', bearskin, None, lambda u: (u.ellipse(72, 56, 8, 8, '#3a3f49'), u.line('M76 49 Q80 42 84 45', '#a5713c', 2.4), u.ellipse(85, 44, 3.2, 3.2, '#ffcf4a', '#e0641f', 1.6)), ((30, 70), (70, 64)), None, '#e9e2d0', belts),
    'MachineGunner': soldier('#8a7a52', lambda u: round_helmet(u, '#7a6a45'), None, lambda u: (u.stick('M52 74 L46 90 M56 74 L66 90', '#4d5563', 2.4), u.rect(34, 64, 30, 10, '#5b6370', r=2), u.stick('M62 68 L92 62', '#4a515e', 4.6), u.rect(42, 73, 12, 9, '#6f7a4a', width=1.5, r=1)), ((34, 72), (58, 66)), '#6b4a2e'),
    'ModernHeavy': soldier('#4d5f7d', lambda u: round_helmet(u, '#3d4a63', True), lambda u: (u.stick('M40 62 L88 34', '#56604a', 8), u.path('M84 30 L94 28 L91 41 Z', '#c8483a', width=1.5)), None, ((32, 70), (66, 54)), None, '#3d4a63', vest),
    'Horseman': horseman, 'Chariot': chariot, 'Tank': tank, 'Catapult': catapult, 'Artillery': artillery, 'AirForce': plane,
    'Galley': galley, 'Warship': warship, 'Battleship': battleship,
    'MedievalSpy': soldier('#3b3550', lambda u: (hood(u, '#2d2840'), u.path('M33 40 Q48 46 63 40 Q62 52 48 52 Q34 52 33 40 Z', '#2d2840')), None, lambda u: u.path('M68 62 L80 40 L83 44 L73 64 Z', '#dfe6ee', '#4d5563', 1.6), ((32, 70), (69, 64)), None, '#2d2840'),
    'Spy': soldier('#8a6f4a', lambda u: (u.path('M24 28 Q48 18 72 28 Q48 33 24 28 Z', '#5b4630'), u.path('M33 25 Q33 8 48 9 Q63 8 63 25 Q48 20 33 25 Z', '#5b4630'), u.line('M33.5 24 Q48 19 62.5 24', '#2c2018', 3.4)), None,
                   lambda u: (u.ellipse(74, 56, 8.5, 8.5, '#bfeaff', '#5b3a20', 3), u.stick('M69 64 L65 72', '#5b3a20', 3)), ((32, 70), (66, 70)), None, '#4a3c2c'),
    'ModernSpy': soldier('#2f3540', lambda u: (u.path('M30 31 Q28 12 48 11 Q68 12 66 31 Q60 20 48 21 Q36 20 30 31 Z', '#4a3020'), u.path('M33 32 L63 32 L62 39 Q56 42 50 37 L46 37 Q40 42 34 39 Z', '#14181f', width=1.4)), None,
                         lambda u: (u.rect(62, 66, 22, 16, '#5b3a20', r=2), u.path('M68 66 L68 62 L78 62 L78 66', None, '#3a2412', 2.4)), ((32, 70), (66, 66)), None, '#23272f', lambda u: u.path('M44 49 L52 49 L50 66 L48 70 L46 66 Z', '#c8403a', width=1.3)),
}

if __name__ == '__main__':
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    for name, draw in UNITS.items():
        unit = Unit()
        draw(unit)
        unit.write(folder / f'{name}.svg')

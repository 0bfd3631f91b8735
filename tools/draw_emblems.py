#!/usr/bin/env python3
"""Draws the badges of honour, the chests, and what frames a winner, a place or a time, as SVG files.
    tools/draw_emblems.py assets/sprites/emblems"""
import math, pathlib, sys

from draw_buildings import light
from draw_signs import INK, Sign, bust, crown_shape, star
from draw_units import GOLD, STEEL, soldier

BRONZE, SILVER, RUBY, SKY = '#c07a40', '#c3cbd6', '#cf3f4a', '#4f95e0'


def sized(width, height):
    return type('Sized', (Sign,), {'size': (width, height)})


def leaf(s, x, y, turn, length, c):
    """From its foot, turned clockwise from straight up."""
    a = math.radians(turn)
    at = lambda along, aside: f'{x + along * math.sin(a) + aside * math.cos(a):.1f} {y - along * math.cos(a) + aside * math.sin(a):.1f}'
    s.path(f'M{at(0, 0)} Q{at(length * .5, -length * .32)} {at(length, 0)} Q{at(length * .5, length * .32)} {at(0, 0)} Z', c, width=1.6)


def wreath(s, x, y, r, length, c, leaves=6, spread=132):
    for way in (-1, 1):
        for k in range(leaves):
            turn = 180 - way * (18 + k * spread / (leaves - 1))
            a = math.radians(turn)
            px, py = x + r * math.sin(a), y - r * math.cos(a)
            leaf(s, px, py, turn - way * 62, length, light(c, 1.12 if k % 2 else .92))
            leaf(s, px, py, turn - way * 118, length * .8, c)


# Sixty stages of honour: five metals, four shapes in each, one to three stars.
def honour(stage):
    metal, shape, stars = (stage - 1) // 12, (stage - 1) // 3 % 4, (stage - 1) % 3 + 1
    rim = (BRONZE, SILVER, GOLD, SKY, RUBY)[metal]
    field = ('#6b3f1f', '#4a5a78', '#a3322b', '#24407d', '#4a1530')[metal]

    def draw(s):
        if shape == 3:
            wreath(s, 32, 33, 24, 13, GOLD if metal > 1 else '#7fae4e', 5, 120)
        inner = 1 if shape < 3 else .82
        at = lambda v, middle=32: middle + (v - middle) * inner
        if shape == 0:
            s.ellipse(32, 32, 27, 27, rim, width=3)
            s.ellipse(32, 32, 20, 20, field, light(rim, .55), 1.8)
        elif shape == 1:
            s.path('M32 3 L57 17.5 L57 46.5 L32 61 L7 46.5 L7 17.5 Z', rim, width=3)
            s.path('M32 11 L50 21.5 L50 42.5 L32 53 L14 42.5 L14 21.5 Z', field, light(rim, .55), 1.8)
        else:
            s.path(f'M{at(32)} {at(2)} Q{at(45)} {at(9)} {at(59)} {at(8)} L{at(59)} {at(30)} Q{at(57)} {at(51)} {at(32)} {at(62)} Q{at(7)} {at(51)} {at(5)} {at(30)} L{at(5)} {at(8)} Q{at(19)} {at(9)} {at(32)} {at(2)} Z', rim, width=3)
            s.path(f'M{at(32)} {at(10)} Q{at(42)} {at(15)} {at(52)} {at(14.5)} L{at(52)} {at(30)} Q{at(50)} {at(46)} {at(32)} {at(54)} Q{at(14)} {at(46)} {at(12)} {at(30)} L{at(12)} {at(14.5)} Q{at(22)} {at(15)} {at(32)} {at(10)} Z', field, light(rim, .55), 1.8)
        places = {1: ((32, 32, 12),), 2: ((24.5, 32, 8.4), (39.5, 32, 8.4)), 3: ((32, 24, 8), (24, 38, 8), (40, 38, 8))}[stars]
        for x, y, r in places:
            s.path(star(at(x), at(y), r * inner), '#ffe08a', '#6b4514', 1.6)
    return draw


# Chests: by where they come from
def band(s, x, way, metal):
    s.path(f'M{x} 33 C{x} 16 {x + way * 5} 9 {x + way * 10} 8 L{x + way * 17} 8 C{x + way * 11} 10 {x + way * 7} 18 {x + way * 7} 33 L{x + way * 7} 63 L{x + way} 63 Z', metal, width=2)


def closed_chest(wood, metal, sign=None):
    def draw(s):
        s.ellipse(36, 65, 32, 5, '#000000', None, opacity=.25, flat=True)
        s.path('M6 34 L66 34 L64 63 L8 63 Z', wood)
        s.path('M6 34 C6 14 14 8 22 8 L50 8 C58 8 66 14 66 34 Z', light(wood, 1.12))
        s.line('M7 26 L65 26 M8 18 L64 18 M7 44 L65 44 M8 54 L64 54', light(wood, .7), 1.2)
        band(s, 13, 1, metal)
        band(s, 59, -1, metal)
        s.rect(5, 31, 62, 6.5, metal, width=2)
        s.path('M27 27 L45 27 L45 43 C45 48 36 53 36 53 C36 53 27 48 27 43 Z', metal, width=2.2)
        if sign:
            sign(s)
        else:
            s.ellipse(36, 37, 3, 3, '#3a2412', None, flat=True)
            s.path('M35 38 L37 38 L38 45 L34 45 Z', '#3a2412', None, flat=True)
    return draw


def open_chest(wood, metal):
    def draw(s):
        s.ellipse(36, 65, 32, 5, '#000000', None, opacity=.25, flat=True)
        s.path('M8 34 C4 14 10 3 20 3 L52 3 C62 3 68 14 64 34 Z', light(wood, .55))
        s.path('M13 33 C11 16 15 8 22 8 L50 8 C57 8 61 16 59 33 Z', light(wood, .35), None)
        s.path('M10 36 Q16 22 26 25 Q36 14 46 24 Q57 22 62 36 Z', '#ffcf4a')
        for x, y in ((22, 31), (36, 25), (49, 31), (30, 33), (42, 33)):
            s.ellipse(x, y, 6, 4.6, '#ffdf7c', '#a86d12', 1.5)
        s.path('M6 36 L66 36 L64 63 L8 63 Z', wood)
        s.line('M7 46 L65 46 M8 55 L64 55', light(wood, .7), 1.2)
        for x in (13, 52):
            s.rect(x, 37, 7, 26, metal, width=2)
        s.rect(5, 34, 62, 6, metal, width=2)
        s.path(star(36, 16, 7, .25, 4), '#ffffff', None, flat=True)
        s.path(star(54, 22, 5, .25, 4), '#ffffff', None, flat=True)
    return draw


def on_lock(d, c):
    return lambda s: s.path(d, c, width=1.4)


CHESTS = {
    'campaign': ('#b9773c', GOLD, None),
    'match': ('#4a78b5', SILVER, on_lock(star(36, 38, 6.5), '#ffffff')),
    'worldWar': ('#5f7f3c', '#d8b04a', on_lock('M36 31 L42 35 L40.5 43 L36 46 L31.5 43 L30 35 Z', RUBY)),
    'share': ('#c4608f', '#f3dfe8', on_lock('M36 46 Q26 38 30 33 Q34 30 36 34.5 Q38 30 42 33 Q46 38 36 46 Z', RUBY)),
    'special': ('#6a45a8', GOLD, on_lock(star(36, 38, 7), '#fff3c4')),
    'vip': ('#e4dcd0', GOLD, on_lock('M29 44 L28 33 L32.5 37 L36 31 L39.5 37 L44 33 L43 44 Z', '#a3322b')),
}


def no_chest(s):
    """A free place."""
    s.path('M8 32 C8 15 15 9 22 9 L50 9 C57 9 64 15 64 32 L62 62 L10 62 Z', '#8fa3cc', '#c8d6f5', 2.4, opacity=.3)
    s.line('M8 33 L64 33', '#c8d6f5', 2, opacity=.4)
    s.line('M36 39 L36 55 M28 47 L44 47', '#e9f0ff', 4, opacity=.8)


# Frames, ribbons and markers
def laurels(s):
    s.line('M78 120 Q20 112 22 50 M82 120 Q140 112 138 50', '#8f6a1c', 3)
    wreath(s, 80, 66, 56, 27, '#e0b03c', 7, 115)
    s.path('M70 114 L90 114 L96 126 L64 126 Z', RUBY, width=2)


def pedestal(s):
    """White: it takes the colour of a quality."""
    s.ellipse(45, 50, 43, 7, '#000000', None, opacity=.28, flat=True)
    s.path('M6 40 L84 40 L86 50 Q45 58 4 50 Z', '#b4b4b4')
    s.path('M14 20 L76 20 L80 40 Q45 48 10 40 Z', '#dcdcdc')
    s.ellipse(45, 17, 37, 11, '#f4f4f4')
    s.ellipse(45, 16, 27, 7, '#c9c9c9', None)


def ring(s):
    s.line('M36 5 A31 31 0 1 1 35.9 5', INK, 9)
    s.line('M36 5 A31 31 0 1 1 35.9 5', '#ffffff', 5)


def ripple(s):
    for width, opacity in ((9, .14), (5.5, .3), (2.4, .95)):
        s.line('M36 7 A29 29 0 1 1 35.9 7', '#fff3c4', width, opacity=opacity)


def way(s):
    s.path('M3 12 L27 12 L27 3 L45 18 L27 33 L27 24 L3 24 Z', '#f4f4f4', width=2.4)


def ribbon(s):
    """White: for the time that is left, and the like."""
    s.path('M2 8 L24 8 L24 33 L2 33 L9 20.5 Z', '#b0b0b0', width=2)
    s.path('M118 8 L96 8 L96 33 L118 33 L111 20.5 Z', '#b0b0b0', width=2)
    s.rect(14, 3, 92, 26, '#e6e6e6', r=3, width=2)
    s.shine('M17 6 L103 6 L103 13 L17 13 Z', .35)


def xmas_tree(s):
    s.ellipse(32, 90, 24, 5, '#000000', None, opacity=.22, flat=True)
    s.rect(27, 76, 10, 14, '#7a4a26', r=1, width=2.2)
    for y, half, c in ((80, 28, '#3a7a45'), (60, 23, '#43894e'), (41, 17, '#4c9a58')):
        s.path(f'M32 {y - 34} L{32 + half} {y} Q32 {y + 7} {32 - half} {y} Z', c, width=2.4)
    for x, y, c in ((22, 74, RUBY), (40, 76, GOLD), (31, 64, SKY), (44, 58, RUBY), (23, 54, GOLD), (35, 46, RUBY), (27, 36, SKY), (36, 28, GOLD)):
        s.ellipse(x, y, 3.2, 3.2, c, width=1.3)
    s.path(star(32, 8, 7.6), '#ffe07a', width=1.8)


def nobody(s):
    bust(s, 32, 24, 1.35, '#7b88a3', '#66728c')
    s.ellipse(32, 29.4, 14, 15.4, '#8f9cb8')


def versus(s):
    s.ellipse(36, 36, 33, 33, GOLD, width=3)
    s.ellipse(36, 36, 27, 27, '#b5322e', '#5c1410', 2)
    for way_ in (-1, 1):
        x = lambda v: 36 + way_ * (v - 36)
        s.path(f'M{x(15)} 14 L{x(22)} 16 L{x(48)} 44 L{x(44)} 48 L{x(17)} 21 Z', STEEL, width=2)
        s.path(f'M{x(38)} 52 L{x(52)} 38 L{x(55)} 41 L{x(41)} 55 Z', GOLD, width=1.8)
        s.line(f'M{x(49)} 49 L{x(55)} 55', '#5b3a20', 4.4)


EMBLEMS = {'laurels': (160, 130, laurels), 'pedestal': (90, 58, pedestal), 'ring': (72, 72, ring), 'ripple': (72, 72, ripple), 'way': (48, 36, way),
           'ribbon': (120, 36, ribbon), 'nobody': (64, 72, nobody), 'versus': (72, 72, versus), 'xmasTree': (64, 96, xmas_tree), 'noChest': (72, 72, no_chest)}
for kind, look in CHESTS.items():
    EMBLEMS[f'{kind}Chest'] = (72, 72, closed_chest(*look))
for kind in ('campaign', 'special', 'vip'):
    EMBLEMS[f'{kind}ChestOpen'] = (72, 72, open_chest(*CHESTS[kind][:2]))
for number in range(1, 61):
    EMBLEMS[f'honour{number}'] = (64, 64, honour(number))

if __name__ == '__main__':
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    for name, (width, height, draw) in EMBLEMS.items():
        sign = sized(width, height)()
        draw(sign)
        sign.write(folder / f'{name}.svg')

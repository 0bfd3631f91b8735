#!/usr/bin/env python3
"""Draws the goods and the king's things for which there is no emoji, as SVG files of 64 x 64.
    tools/draw_goods.py assets/sprites/goods"""
import math, pathlib, sys

from draw_buildings import light
from draw_signs import INK, Sign, star
from draw_units import GOLD, STEEL


def ingot(s, x, y, c):
    s.path(f'M{x + 6} {y} L{x + 26} {y} L{x + 32} {y + 17} L{x} {y + 17} Z', c, width=2.4)
    s.path(f'M{x + 6} {y} L{x + 26} {y} L{x + 23.5} {y + 5} L{x + 8.5} {y + 5} Z', light(c, 1.45), None)
    s.line(f'M{x + 6} {y} L{x + 26} {y} L{x + 32} {y + 17} L{x} {y + 17} Z', INK, 2.4)


def ingots(c):
    def draw(s):
        ingot(s, 1, 38, c)
        ingot(s, 31, 38, light(c, .92))
        ingot(s, 16, 20, light(c, 1.08))
    return draw


def leather(s):
    s.path('M14 6 Q20 11 24 8 L32 11 L40 8 Q44 11 50 6 L57 12 Q52 17 53 24 Q50 32 53 40 Q54 46 60 50 L54 57 Q46 52 41 55 L36 60 L32 55 L28 60 L23 55 Q18 52 10 57 L4 50 Q10 46 11 40 Q14 32 11 24 Q12 17 7 12 Z', '#b0743c')
    s.line('M17 13 Q24 16 32 16 Q40 16 47 13 M17 46 Q24 49 32 48 Q40 49 47 46', '#e8bd84', 1.6)
    s.path('M22 25 Q30 20 41 26 Q44 34 38 40 Q28 43 22 37 Z', '#c68a4e', None)


def crystals(c):
    def draw(s):
        s.path('M8 57 L4 38 L13 26 L22 38 L22 57 Z', light(c, .85))
        s.path('M42 57 L43 34 L53 24 L60 37 L56 57 Z', light(c, .78))
        s.path('M18 59 L16 22 L31 4 L46 22 L45 59 Z', c, width=3)
        s.path('M18.5 57 L17.5 23 L31 6 L30 57 Z', light(c, 1.35), None)
        s.path('M31 6 L44.5 23 L36 26 Z', light(c, 1.55), None)
        s.line('M18 59 L16 22 L31 4 L46 22 L45 59 Z', INK, 2.6)
    return draw


def obsidian(s):
    s.path('M6 46 L12 20 L30 5 L50 12 L60 38 L46 58 L18 59 Z', '#2d2740', width=3)
    s.path('M12 20 L30 5 L27 30 Z', '#8d7fc0', None)
    s.path('M30 5 L50 12 L27 30 Z', '#5a4d86', None)
    s.path('M50 12 L60 38 L38 38 L27 30 Z', '#3a3158', None)
    s.path('M6 46 L12 20 L27 30 L18 59 Z', '#4b4070', None)
    s.path('M27 30 L38 38 L46 58 L18 59 Z', '#241d36', None)
    s.line('M6 46 L12 20 L30 5 L50 12 L60 38 L46 58 L18 59 Z', INK, 3)
    s.shine('M15 21 L27 10 L24 20 Z', .7)


def cotton(s):
    s.line('M33 60 Q31 50 32 42', '#6b4a2a', 4)
    for x, y, r in ((20, 24, 13), (44, 24, 13), (32, 15, 13), (25, 36, 12), (40, 36, 12)):
        s.ellipse(x, y, r, r, '#f7f9ff')
    for x, y, r in ((20, 24, 10), (44, 24, 10), (32, 16, 11), (26, 35, 10), (39, 35, 10)):
        s.ellipse(x, y, r, r, '#ffffff', None)
    s.path('M32 52 Q16 52 11 40 Q23 40 32 52 Z', '#7d9a4a', width=2.2)
    s.path('M32 52 Q48 52 53 40 Q41 40 32 52 Z', '#6b8a3c', width=2.2)


def block(c, vein):
    def draw(s):
        s.path('M5 22 L32 8 L59 22 L32 36 Z', light(c, 1.3))
        s.path('M5 22 L32 36 L32 59 L5 44 Z', c)
        s.path('M59 22 L32 36 L32 59 L59 44 Z', light(c, .8))
        s.line('M11 30 Q17 38 26 38 M10 41 L18 46 M40 40 Q45 34 53 34 M24 20 Q31 24 40 19', vein, 1.8)
    return draw


def cloth(c):
    def draw(s):
        s.path('M6 20 Q8 11 18 12 L50 12 Q58 13 58 22 L58 46 Q58 54 50 53 L16 53 Q7 53 6 44 Z', c)
        s.path('M6 20 Q8 11 18 12 L50 12 Q44 14 44 22 L44 44 Q44 52 50 53 L16 53 Q7 53 6 44 Z', light(c, 1.2), width=2)
        s.line('M14 21 L14 44 M22 20 L22 45 M30 20 L30 45 M38 20 L38 45', light(c, .75), 1.8)
    return draw


def flask(c):
    def draw(s):
        s.path('M25 6 L39 6 L39 23 L55 50 Q58 59 49 59 L15 59 Q6 59 9 50 L25 23 Z', '#dcecf6')
        s.path('M19 37 L45 37 L53 51 Q55 57 49 57 L15 57 Q9 57 11 51 Z', c, None)
        s.ellipse(26, 47, 3, 3, light(c, 1.5), None)
        s.ellipse(38, 51, 2.2, 2.2, light(c, 1.5), None)
        s.rect(22, 3, 20, 7, '#a5713c', r=2)
        s.shine('M27 12 L30 12 L30 25 L18 46 L16 46 Z', .75)
    return draw


def drop(c):
    def draw(s):
        s.path('M32 3 Q52 28 52 41 Q52 60 32 60 Q12 60 12 41 Q12 28 32 3 Z', c, width=3)
        s.shine('M22 30 Q17 38 19 46 Q22 52 27 53 Q21 44 25 31 Z', .6)
    return draw


def tusk(s):
    s.path('M8 8 Q6 44 52 58 Q60 60 59 54 Q34 40 25 6 Q16 0 8 8 Z', '#f7ecd0', width=3)
    s.line('M15 10 Q16 36 46 52', '#cdb98a', 2)


def jade(s):
    s.ellipse(32, 32, 28, 28, '#4fae7a', width=3)
    s.ellipse(32, 32, 10, 10, '#16222f', width=2.6)
    s.line('M14 32 A18 18 0 0 1 32 14 M50 32 A18 18 0 0 1 32 50', '#b6ecca', 3)


def amber(s):
    """With a fly inside."""
    s.path('M14 20 Q24 6 40 9 Q57 14 56 33 Q54 53 35 57 Q14 58 9 40 Q7 29 14 20 Z', '#f0a02c', width=3)
    s.shine('M18 24 Q26 12 38 15 Q25 19 20 32 Z', .55)
    s.line('M33 30 L41 40 M37 28 L34 42 M30 37 L43 33', '#6e3508', 2.4)
    s.ellipse(37, 35, 3.4, 5, '#6e3508', None, flat=True)


def parchment(s):
    s.path('M12 6 L47 6 Q53 7 53 14 L50 14 L50 48 Q50 57 42 58 L16 58 Q9 57 10 49 L14 49 L14 15 Q8 12 12 6 Z', '#f1ddaf', width=3)
    s.path('M10 49 L40 49 Q39 56 44 58 L16 58 Q9 57 10 49 Z', '#d9bd84', width=2.4)
    s.line('M21 18 L43 18 M21 26 L43 26 M21 34 L36 34', '#8f6f3c', 2.6)
    s.ellipse(42, 41, 5, 5, '#c8403a', width=1.8)


def ink(s):
    s.path('M58 3 Q40 8 33 30 L38 34 Q56 24 58 3 Z', '#f4f7ff', width=2.4)
    s.line('M55 8 Q42 20 33 38', '#8fa1bd', 2)
    s.path('M17 30 L43 30 L43 37 Q54 41 54 51 Q54 61 44 61 L16 61 Q6 61 6 51 Q6 41 17 37 Z', '#3d4f86', width=3)
    s.path('M12 49 Q30 43 48 49 Q49 56 43 56 L17 56 Q11 56 12 49 Z', '#1c2447', None, flat=True)
    s.rect(14, 26, 32, 7, '#b98449', r=2.5, width=2.4)
    s.shine('M11 47 Q13 41 20 40 Q15 44 14 50 Z', .55)


# The king's equipment, policies and sceptre
def armour(s):
    s.path('M14 8 L24 4 Q32 12 40 4 L50 8 L58 22 L50 28 L50 42 Q50 56 32 60 Q14 56 14 42 L14 28 L6 22 Z', '#b9c6da', width=3)
    s.line('M32 14 L32 56 M16 30 Q24 36 32 30 Q40 36 48 30 M18 44 Q32 50 46 44', '#6a7890', 2.2)
    s.path(star(32, 24, 6), GOLD, '#6b4514', 1.6)


def cloak(s):
    s.path('M22 6 Q32 14 42 6 Q58 22 60 58 Q46 52 40 59 Q32 52 24 59 Q18 52 4 58 Q6 22 22 6 Z', '#a3322b', width=3)
    s.line('M24 18 Q18 36 20 52 M40 18 Q46 36 44 52 M32 20 L32 52', '#6e1d1a', 2.2)
    s.path('M19 8 Q32 20 45 8 L47 15 Q32 27 17 15 Z', '#f3ead8', width=2.2)
    s.ellipse(32, 17.5, 4.6, 4.6, GOLD, width=2)


def belt(s):
    s.path('M3 24 Q32 38 61 24 L61 40 Q32 54 3 40 Z', '#8f5726', width=3)
    s.line('M7 29.5 Q32 42 57 29.5 M7 37 Q32 49.5 57 37', '#d09a5c', 1.5)
    s.ellipse(32, 39, 12.5, 13.5, GOLD)
    s.path(star(32, 39, 8), '#d9483a', '#6b4514', 1.6)


def sickle(s):
    s.path('M20 40 Q2 16 24 5 Q50 -3 59 24 Q46 10 32 15 Q20 21 29 36 Z', STEEL, width=3)
    s.shine('M20 33 Q8 16 26 8 Q14 18 23 34 Z', .7)
    s.path('M19 38 L29 34 L44 55 Q44 62 36 61 Z', '#7a4a26')


def totem(s):
    s.path('M32 1 Q42 9 40 16 Q45 13 45 9 Q51 18 45 26 L19 26 Q13 18 21 11 Q21 16 25 17 Q23 8 32 1 Z', '#f08a2c')
    s.path('M32 12 Q37 17 36 26 L27 26 Q26 18 32 12 Z', '#ffe07a', None)
    s.path('M16 26 L48 26 L46 61 L18 61 Z', '#9a6a3c', width=3)
    s.path('M12 33 L52 33 L49 40 L15 40 Z', '#7d4f28', width=2.2)
    for x in (25.5, 38.5):
        s.ellipse(x, 45, 3.6, 3.6, '#fff0b8', width=1.8)
    s.path('M24 52 L40 52 L38 57 L26 57 Z', '#3a2412', None, flat=True)


def basilica(s):
    s.rect(6, 34, 52, 26, '#e7c79a', r=1, width=3)
    s.path('M14 34 Q14 14 32 13 Q50 14 50 34 Z', '#c8483a', width=3)
    s.shine('M18 31 Q19 19 30 17 Q23 22 23 31 Z', .4)
    s.line('M32 13 L32 2 M27.5 6 L36.5 6', INK, 5.4)
    s.line('M32 13 L32 2.6 M28 6 L36 6', GOLD, 2.4)
    for x in (13, 28, 43):
        s.path(f'M{x} 60 L{x} 47 Q{x + 4} 41 {x + 8} 47 L{x + 8} 60 Z', '#5b3a20', width=1.8)


def sceptre(s):
    s.line('M14 54 L42 20', INK, 10)
    s.line('M14 54 L42 20', '#e0a83a', 5)
    s.line('M18 42 L25 48 M29 29 L36 35', INK, 6)
    s.line('M18 42 L25 48 M29 29 L36 35', '#fff0b8', 2.6)
    s.ellipse(12, 56, 5, 5, GOLD, width=2.2)
    s.path('M38 10 L47 4 L58 7 L61 18 L54 27 L42 25 L36 18 Z', '#d9483a', width=2.8)
    s.path('M47 4 L58 7 L50 14 Z', '#f2a08c', None)
    s.path('M38 10 L50 14 L42 25 L36 18 Z', '#b5322e', None)
    s.line('M38 10 L47 4 L58 7 L61 18 L54 27 L42 25 L36 18 Z', GOLD, 2)


# Civilizations
def wheel(s):
    """Of a cart."""
    s.ellipse(32, 32, 28.5, 28.5, '#a5713c', width=3)
    s.ellipse(32, 32, 20.5, 20.5, '#f3e6c8', width=2.4)
    for k in range(8):
        turn = math.pi * (k / 4 + .125)
        spoke = f'M32 32 L{32 + 21 * math.cos(turn):.1f} {32 + 21 * math.sin(turn):.1f}'
        s.line(spoke, INK, 7.4)
        s.line(spoke, '#c98f52', 3.6)
    s.ellipse(32, 32, 8.5, 8.5, '#7a4a26', width=2.6)
    s.ellipse(32, 32, 3, 3, STEEL, width=1.6)
    s.shine('M8 29 Q11 12 28 7 Q17 14 13 30 Z', .5)


def telegraph(s):
    """A pole with its wires."""
    s.line('M0 20 Q16 28 32 17 Q48 28 64 20 M0 34 Q16 42 32 31 Q48 42 64 34', INK, 2.6)
    s.path('M27.5 4 L36.5 4 L38 61 L26 61 Z', '#9a6a3c', width=2.8)
    for y in (17, 31):
        s.rect(9, y, 46, 6.5, '#b8783c', r=1.5)
        for x in (13, 24, 40, 51):
            s.path(f'M{x - 3.6} {y} L{x - 3.6} {y - 5} Q{x} {y - 10} {x + 3.6} {y - 5} L{x + 3.6} {y} Z', '#8fd0e8', width=1.8)


def bottle(s):
    """Of plastic."""
    s.path('M25 13 L39 13 L39 20 Q50 25 50 35 L48 39 L50 43 L50 55 Q50 61 44 61 L20 61 Q14 61 14 55 L14 43 L16 39 L14 35 Q14 25 25 20 Z', '#7fd0f2', width=3)
    s.path('M15.5 33 L48.5 33 L47 39 L49 44 L49 49 L15 49 L15 44 L17 39 Z', '#e2503f', '#8f2a20', 1.8)
    s.rect(22.5, 3, 19, 10.5, '#3f7fd0', r=2.5)
    s.line('M28 5.5 L28 11 M32 5.5 L32 11 M36 5.5 L36 11', '#28507f', 1.8)
    s.shine('M20 31 Q20 26 27 23 L27 26 Q23 28 23.5 31 Z M19 52 L23 52 L23 57 L20 57 Z', .8)


GOODS = {
    'copper': ingots('#c9733c'), 'silver': ingots('#c9d2de'), 'iron': ingots('#7f8896'), 'leather': leather, 'obsidian': obsidian,
    'sulfur': crystals('#e6c52e'), 'niter': crystals('#dfe7f2'), 'cotton': cotton, 'marble': block('#e6e8ee', '#9aa3b5'), 'velvet': cloth('#a82b3c'),
    'silk': cloth('#e8a9c4'), 'mercury': flask('#b9c4d4'), 'resin': drop('#e08a2c'), 'amber': amber, 'parchment': parchment, 'ink': ink, 'ivory': tusk, 'jade': jade, 'armour': armour, 'cloak': cloak,
    'belt': belt, 'sickle': sickle, 'totem': totem, 'wheel': wheel, 'telegraph': telegraph, 'bottle': bottle, 'basilica': basilica, 'sceptre': sceptre,
}

if __name__ == '__main__':
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    for name, draw in GOODS.items():
        sign = Sign()
        draw(sign)
        sign.write(folder / f'{name}.svg')

#!/usr/bin/env python3
"""Draws what lies, stands and flies over the world map, and its weapons, as SVG files.
    tools/draw_map.py assets/sprites/map"""
import math, pathlib, sys

from draw_buildings import light
from draw_emblems import sized
from draw_signs import INK, star

RED, OLIVE, VIOLET, YELLOW = '#d9534f', '#7d8f4e', '#8a5fc9', '#f2c23d'


# On the ground; white, to be tinted
def dome(s):
    """Around a place: whose it is."""
    s.parts.append('<defs><radialGradient id="d" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="106" gradientTransform="translate(120 66) scale(1 0.51)"><stop offset="0%" stop-color="#ffffff" stop-opacity="0.04"/><stop offset="65%" stop-color="#ffffff" stop-opacity="0.12"/><stop offset="100%" stop-color="#ffffff" stop-opacity="0.42"/></radialGradient></defs>')
    s.parts.append('<ellipse cx="120" cy="66" rx="106" ry="54" fill="url(#d)"/>')
    for wide, opacity in ((13, .14), (8, .25)):
        s.parts.append(f'<ellipse cx="120" cy="66" rx="106" ry="54" fill="none" stroke="#ffffff" stroke-width="{wide}" stroke-opacity="{opacity}"/>')
    s.parts.append('<ellipse cx="120" cy="66" rx="106" ry="54" fill="none" stroke="#ffffff" stroke-width="3.6"/>')


def march_step(s):
    """Round, so that it never needs turning."""
    s.parts.append('<circle cx="16" cy="17" r="13" fill="#10180e" fill-opacity="0.4"/>')
    s.parts.append('<circle cx="16" cy="15.5" r="11" fill="#ffffff" stroke="#26301f" stroke-width="2.6"/>')
    s.parts.append('<ellipse cx="14" cy="12" rx="5" ry="3" fill="#ffffff" fill-opacity="0.6"/>')


def march_ground(s):
    """Below the unit that marches."""
    s.parts.append('<ellipse cx="50" cy="28" rx="46" ry="23" fill="#10180e" fill-opacity="0.35"/>')
    s.parts.append('<ellipse cx="50" cy="26" rx="42" ry="20" fill="#ffffff" fill-opacity="0.55" stroke="#ffffff" stroke-width="5"/>')


def spotlight(s):
    """Night around what is chosen."""
    s.parts.append('<defs><radialGradient id="d" cx="50%" cy="50%" r="50%"><stop offset="0%" stop-color="#000000" stop-opacity="0"/><stop offset="20%" stop-color="#000000" stop-opacity="0"/><stop offset="52%" stop-color="#000000" stop-opacity="0.36"/><stop offset="100%" stop-color="#000000" stop-opacity="0.44"/></radialGradient></defs>')
    s.parts.append('<circle cx="128" cy="128" r="128" fill="url(#d)"/>')


# Weapons
def accelerate(s):
    for x, c in ((4, '#ffd766'), (20, '#ffc03a'), (36, '#f59a23')):
        s.path(f'M{x} 12 L{x + 10} 12 L{x + 24} 32 L{x + 10} 52 L{x} 52 L{x + 12} 32 Z', c)
        s.shine(f'M{x + 4} 15 L{x + 8.5} 15 L{x + 18} 29 L{x + 14} 29 Z')


def round_bomb(s):
    s.line('M42 20 Q46 10 55 11', INK, 6.5)
    s.line('M42 20 Q46 10 55 11', '#c9a25e', 2.6)
    s.path(star(56, 10, 8.5, .42, 7), '#ffd24a', '#c2561b', 1.8)
    s.ellipse(28, 38, 23, 22, '#4c586e', width=3)
    s.path('M34 17 L45 24 L41 30 L30 22 Z', '#7c889c')
    s.shine('M12 34 Q14 23 25 21 Q17 27 16 37 Z', .55)


def rocket(body, band, sign, fat=0):
    """Stands on its fire, a little to the right."""
    def draw(s):
        s.parts.append('<g transform="rotate(38 32 32)">')
        s.path('M27 52 Q32 68 37 52 Z', '#ffb23a', '#b5481d', 2)
        for way in (-1, 1):
            s.path(f'M{32 + way * (9 + fat)} 36 L{32 + way * (18 + fat)} 47 L{32 + way * (18 + fat)} 54 L{32 + way * (8 + fat)} 50 Z', band)
        w = 10 + fat
        s.path(f'M{32 - w} 52 L{32 - w} 22 Q{32 - w + 1} 7 32 -2 Q{32 + w - 1} 7 {32 + w} 22 L{32 + w} 52 Z', body, width=2.8)
        s.path(f'M{32 - w + 2} 17 Q{32 - w + 4} 6 32 -2 Q{32 + w - 4} 6 {32 + w - 2} 17 Z', band, width=2.4)
        s.shine(f'M{32 - w + 3} 24 L{32 - w + 6} 24 L{32 - w + 6} 49 L{32 - w + 3} 49 Z', .55)
        sign(s)
        s.parts.append('</g>')
    return draw


def plain(s):
    s.path('M22 40 L42 40 L42 45 L22 45 Z', RED, width=1.6)


def plague(s):
    s.ellipse(32, 34, 8.4, 8.4, '#e9f7d0', width=2)
    for k in range(3):
        a = math.radians(120 * k - 90)
        s.ellipse(round(32 + 3.4 * math.cos(a), 1), round(34 + 3.4 * math.sin(a), 1), 2.7, 2.7, '#3f7a2c', None)


def atom(s):
    s.ellipse(32, 34, 9.4, 9.4, YELLOW, width=2)
    for k in range(3):
        a, b = math.radians(120 * k - 120), math.radians(120 * k - 60)
        s.path(f'M32 34 L{32 + 7.6 * math.cos(a):.1f} {34 + 7.6 * math.sin(a):.1f} A7.6 7.6 0 0 1 {32 + 7.6 * math.cos(b):.1f} {34 + 7.6 * math.sin(b):.1f} Z', '#241d14', None, flat=True)
    s.ellipse(32, 34, 1.8, 1.8, '#241d14', YELLOW, 1)


# From above, flying to the right.
def both_wings(s, d, c, **more):
    """A shape of the upper half, and its mirror in the shade."""
    flipped = ' '.join(f'{word.split(",")[0]},{96 - float(word.split(",")[1]):g}' if ',' in word else word for word in d.split())
    s.path(d, c, **more)
    s.path(flipped, light(c, .8), **more)


def monoplane(s):
    c = '#8b9a62'
    both_wings(s, 'M 64,47 L 63,6 Q 58,2 53,6 L 45,47 Z', c)
    both_wings(s, 'M 16,47 L 13,31 Q 9,28 6,32 L 5,47 Z', c)
    both_wings(s, 'M 61.5,22 L 61,14 L 52,14 L 50.5,22 Z', '#f2c23d', width=1.4)
    s.path('M4 48 Q5 45 14 43.5 L58 39.5 L78 40 Q86 42 86 48 Q86 54 78 56 L58 56.5 L14 52.5 Q5 51 4 48 Z', light(c, 1.12), width=2.4)
    s.path('M73 40 L78 40 Q86 42 86 48 Q86 54 78 56 L73 56 Z', '#d9534f', width=2)
    s.path('M48 43.5 L60 42.5 Q65 48 60 53.5 L48 52.5 Q45 48 48 43.5 Z', '#9fe4ff', '#2c4a63', 1.8)
    s.ellipse(89, 48, 2.4, 25, '#e9ecf2', None, flat=True, opacity=.5)
    s.ellipse(87.5, 48, 4, 4, '#4b556b', width=2)


def helicopter(s):
    c = '#6f8a5a'
    s.path('M4 45.5 L44 43 L44 53 L4 50.5 Z', light(c, .85), width=2.2)
    both_wings(s, 'M 8,46 L 6,34 L 13,34 L 15,46 Z', c, width=2)
    both_wings(s, 'M 44,36 L 46,26 L 68,26 L 70,29 L 54,30 L 54,36 Z', '#4b556b', width=1.8)
    s.path('M36 48 Q37 33 58 33 Q90 34 92 48 Q90 62 58 63 Q37 63 36 48 Z', c, width=2.6)
    s.path('M70 36 Q87 39 88 48 Q87 57 70 60 Q75 48 70 36 Z', '#9fe4ff', '#2c4a63', 1.8)
    s.shine('M42 42 Q45 37 60 36.5 Q50 39 45 45 Z', .4)
    s.ellipse(54, 48, 39, 39, '#e9ecf2', None, flat=True, opacity=.2)
    for turn in (24, 114):
        a = math.radians(turn)
        x, y = 39 * math.cos(a), 39 * math.sin(a)
        s.line(f'M{54 - x:.1f} {48 - y:.1f} L{54 + x:.1f} {48 + y:.1f}', INK, 6.4)
        s.line(f'M{54 - x:.1f} {48 - y:.1f} L{54 + x:.1f} {48 + y:.1f}', '#aeb6c9', 3)
    s.ellipse(54, 48, 5.4, 5.4, '#d9534f', width=2.2)


def fighter(s):
    c = '#5f9a78'
    both_wings(s, 'M 66,44 L 26,8 L 17,8 L 24,44 Z', c)
    both_wings(s, 'M 20,44 L 8,24 L 2,24 L 6,44 Z', light(c, .92))
    both_wings(s, 'M 12,5 L 33,5 L 39,8 L 33,11 L 12,11 Z', '#c8f07a', width=1.8)
    both_wings(s, 'M 42,45 L 60,45 L 62,38 L 48,36 L 42,38 Z', light(c, .7), width=1.8)
    s.path('M4 42 L58 42 Q82 43 95 48 Q82 53 58 54 L4 54 Z', light(c, 1.15), width=2.4)
    s.path('M58 45 Q72 44.5 77 48 Q72 51.5 58 51 Q61 48 58 45 Z', '#9fe4ff', '#2c4a63', 1.8)
    both_wings(s, 'M 4,47 L 4,42.5 L 9,42.5 L 9,47 Z', '#ffb23a', width=1.6)


def stealth_bomber(s):
    c = '#5a6278'
    both_wings(s, 'M 88,48 L 34,2 L 24,4 L 38,22 L 26,30 L 34,38 L 20,48 Z', c, width=2.6)
    s.path('M88 48 L62 36 Q44 36 32 48 Q44 60 62 60 Z', light(c, 1.2), width=2)
    both_wings(s, 'M 46,40 L 58,40 L 54,34 L 44,35 Z', light(c, .55), width=1.6)
    s.path('M66 44 L77 48 L66 52 Q69 48 66 44 Z', '#f2c23d', width=1.6)
    s.shine('M84 45 L38 6 L35 6 L76 43 Z', .3)


def missile(c, band, length=40, fat=0):
    def draw(s):
        top, low = 12 - 5 - fat, 12 + 5 + fat
        for way in (-1, 1):
            s.path(f'M14 {12 + way * 4} L5 {12 + way * (10 + fat)} L3 {12 + way * (10 + fat)} L6 {12 + way * 3} Z', band, width=1.8)
        s.path(f'M5 {top} L{length - 4} {top} Q{length + 8} {top + 1} {length + 14} 12 Q{length + 8} {low - 1} {length - 4} {low} L5 {low} Z', c, width=2.2)
        s.path(f'M{length - 2} {top} Q{length + 8} {top + 1} {length + 14} 12 Q{length + 8} {low - 1} {length - 2} {low} Z', band, width=1.8)
        s.shine(f'M8 {top + 2} L{length - 5} {top + 2} L{length - 5} {top + 3.6} L8 {top + 3.6} Z', .55)
    return draw


DRAWINGS = {
    'dome': (240, 132, dome), 'marchStep': (32, 32, march_step), 'marchGround': (100, 54, march_ground), 'spotlight': (256, 256, spotlight),
    'accelerate': (64, 64, accelerate), 'bomb': (64, 64, round_bomb), 'bigBomb': (64, 64, rocket('#c3cbd6', RED, plain)),
    'bio': (64, 64, rocket('#a9c25f', '#4f7a34', plague, 1.5)), 'nuke': (64, 64, rocket('#e6e9ef', '#2f3a55', atom, 2.5)),
    'monoplane': (96, 96, monoplane), 'helicopter': (96, 96, helicopter), 'fighter': (96, 96, fighter), 'stealthBomber': (96, 96, stealth_bomber),
    'missile1': (60, 24, missile('#6d788c', '#3c4456', 24)), 'missile2': (60, 24, missile('#c3cbd6', RED, 30)), 'missile3': (60, 24, missile('#a9c25f', '#4f7a34', 34, .5)),
    'missile4': (60, 24, missile('#e6e9ef', '#2f3a55', 38, 1)), 'missile5': (60, 24, missile('#f0bb3c', '#a3322b', 34)), 'missile6': (60, 24, missile('#8a5fc9', '#3d3357', 38, 1)),
}

if __name__ == '__main__':
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    for name, (width, height, draw) in DRAWINGS.items():
        drawing = sized(width, height)()
        draw(drawing)
        drawing.write(folder / f'{name}.svg')

#!/usr/bin/env python3
"""Draws the signs that stand on every screen as SVG files of 64 x 64.
    tools/draw_signs.py assets/sprites/signs"""
import math, pathlib, sys

from draw_buildings import light
from draw_units import GOLD, STEEL, Unit

INK = '#1d1826'


class Sign(Unit):
    """A unit without ground below it, and with one dark line round all parts."""
    size = (64, 64)

    def __init__(self):
        self.parts, self.gradients = [], {}

    def path(self, d, fill, line=INK, width=2.6, **more):
        super().path(d, fill, line, width, **more)

    def ellipse(self, x, y, rx, ry, fill, line=INK, width=2.6, **more):
        super().ellipse(x, y, rx, ry, fill, line, width, **more)

    def rect(self, x, y, w, h, fill, line=INK, width=2.6, r=0, **more):
        super().rect(x, y, w, h, fill, line, width, r, **more)

    def shine(self, d, opacity=.45):
        """Light on a surface."""
        super().path(d, '#ffffff', None, flat=True, opacity=opacity)

    def write(self, path):
        super().write(path)
        w, h = self.size
        text = path.read_text().replace('width="96" height="96" viewBox="-2 -5 100 100"', f'width="{w}" height="{h}" viewBox="0 0 {w} {h}"')
        path.write_text(text)


def star(x, y, r, inner=.45, points=5):
    corners = []
    for k in range(points * 2):
        turn, far = math.pi * (k / points - .5), r if k % 2 == 0 else r * inner
        corners.append(f'{x + far * math.cos(turn):.1f} {y + far * math.sin(turn):.1f}')
    return 'M' + ' L'.join(corners) + ' Z'


# The resources of a city
def money(s):
    s.ellipse(32, 32, 28, 28, '#f0ae2c', width=3)
    s.ellipse(32, 32, 21, 21, '#ffd766', '#b57a16', 2.4)
    s.path('M20 41 L18 25 L26 31 L32 21 L38 31 L46 25 L44 41 Z', '#c98a1e', '#8f5d0e', 1.8)
    s.shine('M10 28 Q13 12 30 8 Q18 15 15 29 Z', .7)


def brick(s, x, y, c):
    s.path(f'M{x} {y + 6} L{x + 7} {y} L{x + 33} {y} L{x + 26} {y + 6} Z', light(c, 1.3), width=2.2)
    s.path(f'M{x + 26} {y + 6} L{x + 33} {y} L{x + 33} {y + 12} L{x + 26} {y + 19} Z', light(c, .7), width=2.2)
    s.path(f'M{x} {y + 6} L{x + 26} {y + 6} L{x + 26} {y + 19} L{x} {y + 19} Z', c, width=2.2)
    s.shine(f'M{x + 3} {y + 9} L{x + 23} {y + 9} L{x + 23} {y + 11.5} L{x + 3} {y + 11.5} Z', .25)


def material(s):
    brick(s, 2, 36, '#c85f3c')
    brick(s, 29, 36, '#b9502f')
    brick(s, 15, 17, '#d9734a')


def hourglass(cap, sand, glass='#d6efff'):
    def draw(s):
        s.path('M15 11 L49 11 Q49 25 36 32 Q49 39 49 53 L15 53 Q15 39 28 32 Q15 25 15 11 Z', glass)
        s.path('M21 20 L43 20 Q40 27 32 31 Q24 27 21 20 Z', sand, None)
        s.path('M19.5 51 Q21 43 32 39 Q43 43 44.5 51 Z', sand, None)
        s.line('M32 30 L32 41', light(sand, .9), 2.2)
        s.shine('M19 14 L23 14 Q22 21 27 27 Q19 23 19 14 Z', .75)
        for y in (4, 51):
            s.rect(10, y, 44, 9, cap, r=3)
            s.shine(f'M13 {y + 2.4} L51 {y + 2.4} L51 {y + 4.4} L13 {y + 4.4} Z')
    return draw


def knowledge(s):
    s.path('M13 9 Q13 4 19 4 L52 4 L52 48 L19 48 Q13 48 13 54 Z', '#7d55bd')
    s.path('M13 54 Q13 48 19 48 L52 48 L52 59 L19 59 Q13 59 13 54 Z', '#f6ecd2')
    s.line('M19 53.5 L50 53.5', '#b9a67c', 1.6)
    s.path('M13 9 Q13 4 19 4 L21 4 L21 48 L19 48 Q13 48 13 54 Z', '#5b3a94', width=2)
    s.path(star(36, 26, 12), GOLD, '#6b4514', 1.8)
    for d in ('M44 4 L52 4 L52 12 Z', 'M44 48 L52 48 L52 40 Z'):
        s.path(d, GOLD, '#6b4514', 1.4)


def gem(s):
    s.path('M16 10 L48 10 L61 25 L32 58 L3 25 Z', '#43b7ef', width=3)
    s.path('M16 10 L32 10 L22 25 L3 25 Z', '#a5e6ff', None)
    s.path('M32 10 L48 10 L61 25 L42 25 Z', '#6fd0fa', None)
    s.path('M32 10 L42 25 L22 25 Z', '#e4f9ff', None)
    s.path('M3 25 L22 25 L32 58 Z', '#3aa7e6', None)
    s.path('M42 25 L61 25 L32 58 Z', '#1f74bd', None)
    s.path('M22 25 L42 25 L32 58 Z', '#5cc6f6', None)
    s.line('M16 10 L48 10 L61 25 L32 58 L3 25 Z', INK, 3)
    s.shine(star(20, 17, 7, .25, 4), .95)


def bust(s, x, y, by, coat, hair):
    def at(d):
        out = []
        for word in d.split():
            head, number = (word[0], word[1:]) if word[0].isalpha() else ('', word)
            out.append((head, number))
        numbers, text, across = [], '', True
        for head, number in out:
            if not number:
                text += head
                continue
            value = float(number) * by + (x if across else y)
            text += f' {head}{value:.1f}'
            across = not across
        return text
    s.path(at('M-17 34 Q-17 17 0 17 Q17 17 17 34 Z'), coat)
    s.ellipse(x, y + 4 * by, 10.5 * by, 11.5 * by, '#f2c79e')
    s.path(at('M-11 4 Q-12 -10 0 -10 Q12 -10 11 4 Q6 -2 0 -3 Q-6 -2 -11 4 Z'), hair, width=2)


def population(s):
    bust(s, 43, 16, 1, '#c8503f', '#6b4326')
    bust(s, 23, 22, 1.1, '#3f7fd0', '#3d2a1c')


def honour(s):
    s.path('M14 3 L27 3 L35 25 L24 30 Z', '#d9483a')
    s.path('M50 3 L37 3 L29 25 L40 30 Z', '#b93228')
    s.path('M19.5 3 L23 3 L31 26 L28 28 Z', '#fff3dc', None)
    s.path('M44.5 3 L41 3 L33 26 L36 28 Z', '#f3e2c4', None)
    s.ellipse(32, 42, 18.5, 18.5, '#f0b02e')
    s.ellipse(32, 42, 13.5, 13.5, '#ffd766', '#b57a16', 1.8)
    s.path(star(32, 42, 10.5), '#fff6d6', '#a86d12', 1.6)


def shield(s):
    s.path('M32 3 Q44 10 58 9 L58 30 Q57 50 32 61 Q7 50 6 30 L6 9 Q20 10 32 3 Z', GOLD, width=3)
    s.path('M32 10 Q43 15.5 52 15 L52 30 Q51 45 32 54 Q13 45 12 30 L12 15 Q21 15.5 32 10 Z', '#3f86d9', '#4a3210', 1.8)
    s.path('M32 10 Q21 15.5 12 15 L12 30 Q13 45 32 54 Z', '#69aef2', None)
    s.path('M28.5 18 L35.5 18 L35.5 27 L44 27 L44 34 L35.5 34 L35.5 46 L28.5 46 L28.5 34 L20 34 L20 27 L28.5 27 Z', '#fff6df', '#28507f', 1.6)


def peace(s):
    s.path('M3 44 Q11 42 15 36 Q10 33 4 34 Q12 28 21 31 Q28 33 33 25 Q38 17 47 18 Q52 19 54 23 L61 26 L54 29 Q54 42 42 49 Q29 56 17 48 Q10 48 3 44 Z', '#f8fbff')
    s.path('M20 34 Q15 14 27 3 Q29 9 32 11 Q36 9 39 11 Q41 28 31 39 Q25 41 20 34 Z', '#e3ebf8')
    s.line('M27 12 Q28 22 26 31 M33 15 Q34 23 31 32', '#9fb0cc', 1.6)
    s.ellipse(48.5, 23.5, 1.8, 1.8, INK, None, flat=True)
    s.line('M57 28 Q55 38 49 44', '#3d6b2a', 2)
    for x, y in ((57, 35), (50, 35), (53, 43)):
        s.ellipse(x, y, 3.6, 2.5, '#6fb548', '#2c4f1c', 1.3)


def crown_shape(s, y=0):
    s.path(f'M8 {50 + y} L4 {20 + y} L18 {31 + y} L32 {9 + y} L46 {31 + y} L60 {20 + y} L56 {50 + y} Z', '#f6bb34', width=3)
    s.path(f'M8 {44 + y} L56 {44 + y} L55 {55 + y} L9 {55 + y} Z', '#ffd766')
    for x, top, c in ((4.5, 18, '#5cb8f2'), (32, 8, '#e2503f'), (59.5, 18, '#5cb8f2')):
        s.ellipse(x + (1.2 if x < 9 else -1.2 if x > 55 else 0), top + y, 4.2, 4.2, c, width=2)
    for x, c in ((19, '#58b05a'), (32, '#e2503f'), (45, '#58b05a')):
        s.ellipse(x, 49.5 + y, 3.2, 3.2, c, width=1.6)
    s.shine(f'M11 {27 + y} L18 {34 + y} L31 {14 + y} L20 {40 + y} L12.5 {40 + y} Z', .35)


def crown(s):
    crown_shape(s)


def settings(s):
    teeth, corners = 8, []
    for k in range(teeth):
        for part, far in ((-.30, 22), (-.19, 29.5), (.19, 29.5), (.30, 22)):
            turn = 2 * math.pi * (k + part) / teeth
            corners.append(f'{32 + far * math.sin(turn):.1f} {32 - far * math.cos(turn):.1f}')
    s.path('M' + ' L'.join(corners) + ' Z', '#b9c6da', width=3)
    s.ellipse(32, 32, 16.5, 16.5, '#8fa1bd', '#4d5d78', 1.8)
    s.ellipse(32, 32, 8.5, 8.5, '#2b3650', width=2.4)


def chevron(way):
    def draw(s):
        x = lambda v: 32 + way * (v - 32)
        s.path(f'M{x(22)} 5 L{x(49)} 32 L{x(22)} 59 L{x(11)} 48 L{x(27)} 32 L{x(11)} 16 Z', '#f6c04a', width=3)
        s.shine(f'M{x(22)} 9 L{x(45)} 32 L{x(40)} 32 L{x(18)} 13 Z', .5)
    return draw


# Signs for lists and buttons
def heart(s):
    s.path('M32 58 Q4 38 5 21 Q7 7 20 7 Q28 7 32 15 Q36 7 44 7 Q57 7 59 21 Q60 38 32 58 Z', '#e0453f', width=3)
    s.shine('M11 25 Q10 13 22 12 Q15 17 15.5 28 Z', .6)


def stamina(s):
    s.path('M37 3 L10 36 L27 36 L21 61 L54 25 L35 25 L45 3 Z', '#ffc53a', width=3)
    s.shine('M36 8 L18 31 L24 31 L40 8 Z', .5)


def clock(s):
    s.rect(27, 2, 10, 9, GOLD, r=3)
    s.ellipse(32, 35, 26, 26, '#e0a83a', width=3)
    s.ellipse(32, 35, 18.5, 18.5, '#fffaf0', '#5f4118', 2)
    s.line('M32 23 L32 35 L41 40', INK, 4)


def lock(s):
    bow = 'M18 31 L18 20 Q18 6 32 6 Q46 6 46 20 L46 31'
    s.line(bow, INK, 12)
    s.line(bow, '#b9c1d0', 6)
    s.rect(9, 27, 46, 33, '#e0a83a', r=7, width=3)
    s.shine('M14 32 L50 32 L50 36 L14 36 Z', .3)
    s.ellipse(32, 40, 5, 5, INK, None, flat=True)
    s.rect(29.6, 40, 4.8, 12, INK, None, r=2, flat=True)


def key(s):
    s.line('M28 36 L55 9 M50 14 L57 21 M42 22 L48 28', INK, 11)
    s.line('M28 36 L55 9 M50 14 L57 21 M42 22 L48 28', '#e9b43c', 5.4)
    s.ellipse(20, 44, 15, 15, '#f0b83c', width=3)
    s.ellipse(18, 46, 5.4, 5.4, '#2b3650', width=2.4)
    s.shine('M9 41 Q11 32 21 32 Q14 36 13 44 Z', .6)


def trash(s):
    s.path('M12 20 L52 20 L48 56 Q47.5 61 42 61 L22 61 Q16.5 61 16 56 Z', '#8fa1bd', width=3)
    s.line('M23 28 L25 53 M32 28 L32 53 M41 28 L39 53', '#4d5d78', 3)
    s.line('M25 11 Q25 4.5 32 4.5 Q39 4.5 39 11', INK, 7)
    s.line('M25 11 Q25 4.5 32 4.5 Q39 4.5 39 11', '#b9c6da', 2.6)
    s.rect(7, 11, 50, 9.5, '#b9c6da', r=4, width=3)


def gift(s):
    s.rect(8, 28, 48, 32, '#d9483a', r=3, width=3)
    s.rect(4, 18, 56, 13, '#e86a55', r=3, width=3)
    s.rect(26, 18, 12, 42, GOLD, width=2.2)
    for way in (-1, 1):
        s.path(f'M32 18 Q{32 + way * 22} 20 {32 + way * 21} 9 Q{32 + way * 17} -1 32 18 Z', '#ffd766')
    s.ellipse(32, 17, 5, 4.6, '#ffd766', width=2.2)


# Deeds and places
def sword_at(s, way, c=STEEL):
    x = lambda v: 32 + way * (v - 32)
    s.path(f'M{x(4)} 4 L{x(13)} 6 L{x(46)} 41 L{x(41)} 46 L{x(6)} 13 Z', c)
    s.line(f'M{x(8)} 8 L{x(42)} 42', light(c, 1.5), 2)
    s.path(f'M{x(35)} 51 L{x(51)} 35 L{x(55)} 39 L{x(39)} 55 Z', GOLD, width=2.4)
    s.path(f'M{x(45)} 49 L{x(49)} 45 L{x(58)} 54 L{x(54)} 58 Z', '#7a4a26', width=2.2)
    s.ellipse(x(57.5), 57.5, 4, 4, GOLD, width=2.2)


def battle(s):
    sword_at(s, -1, light(STEEL, .92))
    sword_at(s, 1)


def missions(s):
    s.path('M13 8 L51 8 L51 52 L13 52 Z', '#f8edd0')
    for y in (3, 49):
        s.rect(7, y, 50, 11, '#e2c68c', r=5.5)
    for k, y in enumerate((21, 30, 39)):
        s.line(f'M30 {y} L45 {y}', '#a08a5c', 3)
        s.line(f'M18 {y} L21.5 {y + 3.5} L26.5 {y - 4}' if k < 2 else f'M19 {y} L25 {y}', '#3f9c2b' if k < 2 else '#a08a5c', 3)


def ranks(s):
    for x, top, c in ((4, 37, '#c3cbd6'), (41, 43, '#cd8a4e'), (21, 24, '#f2b836')):
        s.rect(x, top, 21, 60 - top, c, r=2)
        s.shine(f'M{x + 3} {top + 3} L{x + 18} {top + 3} L{x + 18} {top + 6} L{x + 3} {top + 6} Z', .5)
    s.path(star(31.5, 12, 10.5), '#ffd766')
    s.line('M29 34 L32 32 L32 50', '#8f5d0e', 3.4)


def inventory(s):
    s.line('M20 18 Q20 4 32 4 Q44 4 44 18', INK, 8)
    s.line('M20 18 Q20 4 32 4 Q44 4 44 18', '#8f5726', 3.4)
    s.path('M9 26 Q10 14 22 14 L42 14 Q54 14 55 26 L58 52 Q58 60 50 60 L14 60 Q6 60 6 52 Z', '#b8783c', width=3)
    s.path('M9 26 Q10 14 22 14 L42 14 Q54 14 55 26 L56 36 Q32 50 8 36 Z', '#d09050')
    s.rect(26, 33, 12, 15, GOLD, r=3, width=2.2)
    s.rect(30, 38, 4, 5, '#4a2a10', None, flat=True)


def majesty(s):
    s.path('M4 55 Q3 45 12 46 Q32 50 52 46 Q61 45 60 55 Q60 64 51 62 Q32 59 13 62 Q4 64 4 55 Z', '#b5322e')
    s.line('M14 54 Q32 57 50 54', '#ee8b7a', 1.8)
    crown_shape(s, -4)


def messages(s):
    s.rect(3, 11, 58, 42, '#fbf1d9', r=4, width=3)
    s.line('M5 50 L25 31 M59 50 L39 31', '#b59a62', 2.4)
    s.path('M4 13 L60 13 L36 36 Q32 39 28 36 Z', '#f3e0b4')
    s.ellipse(32, 36, 8.5, 8.5, '#c8403a', width=2.2)
    s.path(star(32, 36, 4.6), '#f6a08c', None)


def bubble(s, x, y, w, h, c, way):
    tail = x + (10 if way < 0 else w - 10)
    s.path(f'M{x + 9} {y} L{x + w - 9} {y} Q{x + w} {y} {x + w} {y + 9} L{x + w} {y + h - 9} Q{x + w} {y + h} {x + w - 9} {y + h} L{tail + 7} {y + h} L{tail + way * 4} {y + h + 10} L{tail - 5} {y + h} L{x + 9} {y + h} Q{x} {y + h} {x} {y + h - 9} L{x} {y + 9} Q{x} {y} {x + 9} {y} Z', c)


def chat(s):
    bubble(s, 20, 5, 41, 28, '#5aa5ea', 1)
    bubble(s, 3, 20, 43, 29, '#fdfdff', -1)
    for x in (14, 24.5, 35):
        s.ellipse(x, 34.5, 3.4, 3.4, '#5b6b8a', None)


def shop(s):
    s.rect(9, 28, 46, 32, '#a8703a', r=2)
    s.rect(15, 36, 34, 24, '#5b3a20', r=1, width=2)
    s.ellipse(25, 51, 6, 6, '#d9483a', width=1.8)
    s.ellipse(37, 50, 7, 7, GOLD, width=1.8)
    s.rect(12, 54, 40, 7, '#d09a5c', r=1)
    for k in range(5):
        x = 3 + k * 11.6
        s.path(f'M{7 + k * 10} 5 L{17 + k * 10} 5 L{x + 11.6} 25 Q{x + 11.6} 32 {x + 5.8} 32 Q{x} 32 {x} 25 Z', '#d9483a' if k % 2 == 0 else '#fff3dc', width=2.2)


def arena(s):
    s.path('M12 8 Q32 -4 54 10 L47 18 Q32 10 17 18 Z', '#d9483a')
    s.path('M10 38 Q8 13 32 12 Q56 13 54 38 L52 56 L41 60 L41 40 L36 36 L36 30 L50 30 L50 26 L14 26 L14 30 L28 30 L28 36 L23 40 L23 60 L12 56 Z', GOLD, width=3)
    s.path('M14 26 L50 26 L50 31 L36 31 L36 37 L41 41 L41 57 L23 57 L23 41 L28 37 L28 31 L14 31 Z', '#2a2033', None)
    s.line('M15 22 Q32 17 49 22', '#fff0b8', 2)


def expedition(s):
    s.path('M3 57 L25 14 L46 57 Z', '#e9dcc0')
    s.path('M18 57 L25 26 L33 57 Z', '#6b4a2e', width=2)
    s.path('M25 14 L46 57 L37 57 L25 26 Z', '#c9b48c', None)
    s.line('M25 14 L46 57', INK, 2.6)
    s.line('M50 59 L50 6', INK, 6)
    s.line('M50 58 L50 7', '#a5713c', 2.6)
    s.path('M50 6 L30 11 L50 21 Z', '#d9483a')


def move(s):
    d = 'M32 2 L43 14 L36 14 L36 28 L50 28 L50 21 L62 32 L50 43 L50 36 L36 36 L36 50 L43 50 L32 62 L21 50 L28 50 L28 36 L14 36 L14 43 L2 32 L14 21 L14 28 L28 28 L28 14 L21 14 Z'
    s.path(d, '#f3f6fc', width=3)


def upgrade(s):
    s.path('M32 3 L60 31 L45 31 L45 40 L19 40 L19 31 L4 31 Z', '#7fd45c', width=3)
    s.rect(19, 45, 26, 6.5, '#7fd45c', r=1, width=2.6)
    s.rect(19, 55, 26, 6.5, '#5fb83f', r=1, width=2.6)
    s.shine('M32 8 L52 28 L42 28 L32 18 L22 28 L12 28 Z', .4)


def refresh(s):
    for way in (1, -1):
        x, y = (lambda v: 32 + way * (v - 32)), (lambda v: 32 + way * (v - 32))
        arc = f'M{x(10)} {y(32)} Q{x(10)} {y(10)} {x(32)} {y(10)} Q{x(41)} {y(10)} {x(46)} {y(16)}'
        s.line(arc, INK, 13)
        s.path(f'M{x(38)} {y(24)} L{x(58)} {y(26)} L{x(55)} {y(5)} Z', '#ffffff')
        s.line(arc, '#ffffff', 7.6)


def info(s):
    s.ellipse(32, 32, 28, 28, '#4f95e0', width=3)
    s.ellipse(32, 17.5, 5, 5, '#ffffff', None, flat=True)
    s.path('M25 27 L37 27 L37 45 L42 45 L42 51 L24 51 L24 45 L28 45 L28 33 L25 33 Z', '#ffffff', None, flat=True)
    s.shine('M8 30 Q10 10 30 7 Q18 14 14 30 Z', .4)


# Ranks and rewards
def medal(c, number):
    def draw(s):
        s.path('M15 2 L29 2 L37 24 L26 30 Z', '#4f86d0')
        s.path('M49 2 L35 2 L27 24 L38 30 Z', '#3a68ad')
        s.ellipse(32, 41, 20, 20, c, width=3)
        s.ellipse(32, 41, 14.5, 14.5, light(c, 1.25), light(c, .6), 1.8)
        shape = {1: 'M28 35.5 L33 32 L33 50', 2: 'M27 36 Q28 32 32.5 32.5 Q38 34 35.5 39 L27 49.5 L38 49.5', 3: 'M27 33 L37 33 L31.5 39 Q38 40 37 45 Q34 52 27 48.5',
                 4: 'M34 50 L34 32.5 L26 44.5 L38.5 44.5', 5: 'M36.5 33 L28.5 33 L28 40 Q37 38 37 44.5 Q35 51.5 27 48.5'}[number]
        s.line(shape, light(c, .35), 4)
    return draw


def hand(s):
    s.path('M22 60 L20 50 Q10 42 6 33 Q5 27 11 28 Q15 30 19 35 L19 9 Q19 3 24.5 3 Q30 3 30 9 L30 26 Q34 22 38 27 Q43 24 46 29 Q51 27 53 33 L53 45 Q52 52 48 60 Z', '#fde3c4', width=3)
    s.line('M30 26 L30 36 M38 28 L38 37 M46 30 L46 38', '#c99a72', 2)
    s.rect(19, 55, 32, 8, '#3f7fd0', r=2)


def footprint(s):
    s.path('M22 8 Q33 6 33 22 Q33 32 28 38 L18 36 Q12 10 22 8 Z', '#5b4226', None, flat=True)
    s.path('M18 42 L28 44 Q27 55 21 54 Q15 52 18 42 Z', '#5b4226', None, flat=True)


BOOKMARK = 'M13 9 Q13 5 17 5 L47 5 Q51 5 51 9 L51 58 L32 44 L13 58 Z'


def favourite(s):
    s.path(BOOKMARK, '#ffd24a', width=3)
    s.path(star(32, 23, 12.5), '#e2503f', '#8f2a20', 1.8)
    s.shine('M17 9 Q17 7 20 7 L22 7 L22 46 L17 50 Z', .5)


def no_favourite(s):
    s.line(BOOKMARK, INK, 9)
    s.line(BOOKMARK, '#dfe6f5', 4.6)


def boot(s):
    """A soldier's boot that strides away."""
    s.line('M4 22 L15 22 M2 34 L13 34 M6 46 L15 46', '#ffffff', 4)
    s.path('M21 5 L43 3 L43 30 Q45 35 52 37 Q61 39 61 48 L61 52 L21 52 Z', '#8f5726', width=3)
    s.path('M21 5 L43 3 L43 12 L21 14 Z', '#d9a05c')
    s.path('M18 51 L62 51 L62 59 L41 59 L38 55 L34 55 L34 60 L18 60 Z', '#3a2a1e')
    s.line('M36 24 L45 23 M37 31 L46 29 M41 37 L49 33', '#f3d9a8', 2.4)
    s.shine('M25 17 L29 17 L29 46 L25 46 Z', .3)


def trophies(c, gem_colour):
    """What a place in the ranks brings: a cup."""
    def draw(s):
        s.line('M15 14 Q3 14 6 24 Q9 33 20 34 M49 14 Q61 14 58 24 Q55 33 44 34', INK, 8)
        s.line('M15 14 Q3 14 6 24 Q9 33 20 34 M49 14 Q61 14 58 24 Q55 33 44 34', c, 3.4)
        s.path('M13 6 L51 6 Q51 36 36 42 L36 49 L28 49 L28 42 Q13 36 13 6 Z', c, width=3)
        s.path('M18 60 L20 50 L44 50 L46 60 Z', '#7a4a26')
        s.ellipse(32, 22, 7, 7, gem_colour, width=2)
        s.shine('M17 10 L22 10 Q22 26 27 36 Q17 28 17 10 Z', .5)
    return draw


SIGNS = {
    'money': money, 'material': material, 'timeSand': hourglass('#b8783c', '#f5bd3d'), 'frozenHourglass': hourglass('#7fb4dd', '#f4fbff', '#a9dcf7'),
    'knowledge': knowledge, 'gem': gem, 'population': population, 'honour': honour, 'shield': shield, 'peace': peace, 'crown': crown,
    'settings': settings, 'back': chevron(-1), 'next': chevron(1), 'battle': battle, 'missions': missions, 'ranks': ranks, 'inventory': inventory,
    'majesty': majesty, 'messages': messages, 'chat': chat, 'shop': shop, 'arena': arena, 'expedition': expedition, 'move': move, 'upgrade': upgrade,
    'refresh': refresh, 'info': info, 'medal1': medal('#f2b836', 1), 'medal2': medal('#c3cbd6', 2), 'medal3': medal('#cd8a4e', 3), 'hand': hand,
    'footprint': footprint, 'boot': boot, 'favourite': favourite, 'noFavourite': no_favourite, 'medal4': medal('#6fa8d8', 4), 'medal5': medal('#6fb58a', 5), 'trophy': trophies('#f2b836', '#e2503f'),
    'heart': heart, 'stamina': stamina, 'clock': clock, 'lock': lock, 'key': key, 'trash': trash, 'gift': gift,
}

if __name__ == '__main__':
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    for name, draw in SIGNS.items():
        sign = Sign()
        draw(sign)
        sign.write(folder / f'{name}.svg')

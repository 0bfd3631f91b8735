#!/usr/bin/env python3
"""Draws the halls and grounds that stand behind the screens of brotherhoods, council, throne, casino, VIP and chests, as SVG files.
    tools/draw_halls.py assets/sprites/halls"""
import math, pathlib, sys

from draw_buildings import light
from draw_emblems import open_chest
from draw_scenes import castle, clouds, scene
from draw_signs import INK, star
from draw_units import GOLD


def glow(s, x, y, rx, ry, colour, opacity):
    """Light that fades to all sides."""
    name = f'r{len(s.blends)}'
    s.blends.append(f'<radialGradient id="{name}" cx="50%" cy="50%" r="50%"><stop offset="0%" stop-color="{colour}" stop-opacity="{opacity}"/>'
                    f'<stop offset="45%" stop-color="{colour}" stop-opacity="{opacity * .42:.3f}"/><stop offset="100%" stop-color="{colour}" stop-opacity="0"/></radialGradient>\n')
    s.parts.append(f'<g transform="translate({x} {y}) scale({rx / 100} {ry / 100})"><circle cx="0" cy="0" r="100" fill="url(#{name})"/></g>')


def frame(s):
    """The picture's frame."""
    w, h = s.size
    for inset, wide, c, o in ((1.5, 3, '#0c1220', 1), (4, 2, '#c79a4b', .9), (5.8, 1.4, '#0c1220', .6)):
        s.parts.append(f'<rect x="{inset}" y="{inset}" width="{w - 2 * inset}" height="{h - 2 * inset}" fill="none" stroke="{c}" stroke-width="{wide}" opacity="{o}"/>')


def shadow(s, top=0, bottom=.5, c='#0a0f1e'):
    """Darkness from above and below, so that words stand on it."""
    a = lambda o: f'{c}{int(255 * o):02x}'
    s.back(a(top), a(0), a(0), a(bottom))


def banner(s, x, y, wide, high, c, sign=True):
    s.line(f'M{x - wide / 2 - 5} {y} L{x + wide / 2 + 5} {y}', INK, 6.5)
    s.line(f'M{x - wide / 2 - 5} {y} L{x + wide / 2 + 5} {y}', GOLD, 3)
    s.path(f'M{x - wide / 2} {y + 2} L{x + wide / 2} {y + 2} L{x + wide / 2} {y + high} L{x} {y + high * .82} L{x - wide / 2} {y + high} Z', c, width=2.2)
    s.line(f'M{x - wide / 2 + 4} {y + 5} L{x - wide / 2 + 4} {y + high * .93} M{x + wide / 2 - 4} {y + 5} L{x + wide / 2 - 4} {y + high * .93}', GOLD, 1.6, opacity=.8)
    if sign:
        s.path(star(x, y + high * .42, wide * .24), '#fff0bf', width=1.6)


def bro_hall(s):
    """The brotherhood's hall by firelight; its crest stands in the middle."""
    w, h = s.size
    s.back('#6a4c3c', '#4a342f')
    for row in range(int(h / 22) + 1):
        y = row * 22
        s.line(f'M0 {y} L{w} {y}', '#1d1420', 1.3, opacity=.28)
        for k in range(int(w / 52) + 2):
            x = k * 52 + (26 if row % 2 else 0)
            s.line(f'M{x} {y} L{x} {y + 22}', '#1d1420', 1.2, opacity=.22)
    for side in (-1, 1):
        x = w / 2 + side * w * .385
        s.fill(f'M{x - 19} {h * .66} L{x - 19} {h * .32} Q{x - 19} {h * .13} {x} {h * .1} Q{x + 19} {h * .13} {x + 19} {h * .32} L{x + 19} {h * .66} Z', '#20161c')
        s.fill(f'M{x - 14.5} {h * .635} L{x - 14.5} {h * .32} Q{x - 14.5} {h * .17} {x} {h * .14} Q{x + 14.5} {h * .17} {x + 14.5} {h * .32} L{x + 14.5} {h * .635} Z', s.blend('#fff1bd', '#f7b865'))
        s.line(f'M{x} {h * .14} L{x} {h * .635} M{x - 14} {h * .36} L{x + 14} {h * .36} M{x - 14} {h * .5} L{x + 14} {h * .5}', '#4a3020', 2.2)
        s.fill(f'M{x - 14} {h * .2} L{x + 14} {h * .2} L{x - side * 60 + 30} {h} L{x - side * 60 - 44} {h} Z', s.blend('#ffe3a42e', '#ffe3a400'))
    glow(s, w / 2, h * .46, w * .42, h * .62, '#ffcf7a', .6)
    for side in (-1, 1):
        banner(s, w / 2 + side * w * .235, h * .1, 40, h * .62, '#b0302c')
    s.fill(f'M0 {h * .78} L{w} {h * .78} L{w} {h} L0 {h} Z', s.blend('#7a5234', '#4b3022'))
    for k in range(-7, 8):
        s.line(f'M{w / 2 + k * 26} {h * .78} L{w / 2 + k * 46} {h}', '#1d1420', 1.3, opacity=.35)
    s.fill(f'M{w / 2 - 44} {h * .78} L{w / 2 + 44} {h * .78} L{w / 2 + 82} {h} L{w / 2 - 82} {h} Z', s.blend('#a5342f', '#7c2226'))
    s.line(f'M{w / 2 - 39} {h * .78} L{w / 2 - 73} {h} M{w / 2 + 39} {h * .78} L{w / 2 + 73} {h}', GOLD, 2, opacity=.85)
    s.fill(f'M0 0 L{w} 0 L{w} 11 L0 11 Z', s.blend('#5b3a24', '#3a2418'))
    s.line(f'M0 11.5 L{w} 11.5', '#150f16', 2, opacity=.7)
    glow(s, w / 2, h * .5, w * .3, h * .56, '#ffd98a', .6)
    shadow(s, .26, .3, '#140c16')
    frame(s)


def gift_hall(s):
    """Where gifts for the brotherhood are laid down: its crest hangs over the chest."""
    w, h = s.size
    s.back('#5f4537', '#4a342f')
    for row in range(int(h / 24) + 1):
        s.line(f'M0 {row * 24} L{w} {row * 24}', '#1d1420', 1.3, opacity=.28)
        for k in range(int(w / 52) + 2):
            x = k * 52 + (26 if row % 2 else 0)
            s.line(f'M{x} {row * 24} L{x} {row * 24 + 24}', '#1d1420', 1.2, opacity=.22)
    glow(s, w / 2, h * .36, w * .7, h * .46, '#ffcf7a', .7)
    banner(s, w / 2, 26, w * .7, h * .6, '#b23a34', sign=False)
    s.fill(f'M0 {h - 92} L{w} {h - 92} L{w} {h} L0 {h} Z', s.blend('#7a5234', '#4b3022'))
    for k in range(-4, 5):
        s.line(f'M{w / 2 + k * 24} {h - 92} L{w / 2 + k * 46} {h}', '#1d1420', 1.3, opacity=.35)
    s.place(open_chest('#b9773c', GOLD), w / 2 - 8, h - 26, 2.0, unit=False)
    shadow(s, .35, .2, '#140c16')
    frame(s)


def war_field(s):
    """Two hosts at dawn: the own side blue, the other red."""
    w, h = s.size
    s.fill(f'M0 0 L{w} 0 L{w} {h} L0 {h} Z', s.blend('#1d3f78', '#35609c', '#8f86a8', '#a4564f', '#6f1f2c', across=True))
    glow(s, w / 2, h * .62, w * .36, h * 1.0, '#ffe2a0', .95)
    for x, size in ((96, 1.25), (w - 170, 1.25)):
        castle(s, x, h * .66, size, '#1b2544' if x < w / 2 else '#43162a')
    s.hills(h * .66, 7, '#3b4560', 7)
    for side, dark, cloth in ((-1, '#1a2647', '#2f66b5'), (1, '#431626', '#b8342f')):
        for k in (9.5, 24.5):
            x = w / 2 + side * (150 + k * 10.6)
            s.line(f'M{x} {h} L{x} {h * .6}', INK, 4.2)
            s.line(f'M{x} {h} L{x} {h * .605}', '#b98449', 1.8)
            s.path(f'M{x} {h * .61} L{x + side * 25} {h * .625} L{x + side * 20} {h * .685} L{x + side * 26} {h * .75} L{x} {h * .74} Z', cloth, width=1.8)
        for k in range(30):
            x = w / 2 + side * (126 + k * 10.6 + (k * 7) % 5)
            up = h * .78 - (k * 13) % 10
            s.line(f'M{x:.1f} {h} L{x - side * 4:.1f} {up:.1f}', dark, 2.4)
            s.fill(f'M{x - side * 4 - 2.6:.1f} {up + 2:.1f} L{x - side * 5:.1f} {up - 7:.1f} L{x - side * 4 + 2.6:.1f} {up + 2:.1f} Z', '#b9c2d6')
            s.ellipse(round(x + 3, 1), round(h * .945 - (k * 5) % 5, 1), 6.2, 7, dark, None, flat=True)
    s.fill(f'M0 {h - 13} Q{w / 2} {h - 24} {w} {h - 13} L{w} {h} L0 {h} Z', s.blend('#141a30', '#2a2130', '#2a0f1a', across=True))
    shadow(s, .42, .2)
    frame(s)


def council_hall(s):
    """Below the dome: light falls on the first seat."""
    w, h = s.size
    s.back('#38457a', '#6476b4', '#46528c')
    s.fill(f'M{w * .18} {h} L{w * .18} {h * .44} Q{w * .2} {h * .02} {w / 2} {h * .0} Q{w * .8} {h * .02} {w * .82} {h * .44} L{w * .82} {h} Z', s.blend('#a3a9cf', '#6a74ab'))
    for k in range(-4, 5):
        s.line(f'M{w / 2} -8 Q{w / 2 + k * 56} {h * .08} {w / 2 + k * 70} {h * .8}', '#ffffff', 1.4, opacity=.14)
    glow(s, w / 2, h * .24, w * .42, h * .62, '#fff0c4', 1)
    for k, x in enumerate((w * .045, w * .15, w * .255, w * .745, w * .85, w * .955)):
        wide = 25
        s.fill(f'M{x - wide} 0 L{x + wide} 0 L{x + wide} {h} L{x - wide} {h} Z', '#1c254a', .18)
        s.fill(f'M{x - 17} 20 L{x + 17} 20 L{x + 19} {h} L{x - 19} {h} Z', s.blend('#c9cfe6', '#f7f5ee', '#a9b2d2', across=True))
        for g in (-10, -3.4, 3.4, 10):
            s.line(f'M{x + g} 24 L{x + g * 1.1} {h}', '#7f8ab5', 1.5, opacity=.5)
        s.path(f'M{x - 25} 4 L{x + 25} 4 L{x + 20} 20 L{x - 20} 20 Z', '#e4c06a', width=1.8)
        s.path(f'M{x - 27} -4 L{x + 27} -4 L{x + 25} 6 L{x - 25} 6 Z', '#f3dc98', width=1.8)
    s.fill(f'M{w / 2 - 60} 0 L{w / 2 + 60} 0 L{w / 2 + 190} {h} L{w / 2 - 190} {h} Z', s.blend('#fff6d84d', '#fff6d805'))
    for k, y in enumerate((h * .70, h * .78, h * .87)):
        s.fill(f'M{w * (.2 - k * .07)} {y} L{w * (.8 + k * .07)} {y} L{w * (.8 + k * .07)} {h} L{w * (.2 - k * .07)} {h} Z', s.blend('#d9ddec', '#9ba5cb'))
        s.line(f'M{w * (.2 - k * .07)} {y} L{w * (.8 + k * .07)} {y}', '#ffffff', 2, opacity=.6)
    s.fill(f'M{w / 2 - 96} {h * .7} L{w / 2 + 96} {h * .7} L{w / 2 + 150} {h} L{w / 2 - 150} {h} Z', s.blend('#b8383a', '#8a2430'))
    shadow(s, .1, .3, '#141a3a')
    frame(s)


STEPS = [(84, 288), (196, 300), (312, 284), (428, 300), (544, 284), (660, 300), (776, 262), (790, 176), (676, 192), (560, 176), (444, 194), (328, 176), (212, 190), (112, 128), (222, 84), (340, 96)]


def house(s, x, y, size, roof):
    s.parts.append(f'<g transform="translate({x} {y}) scale({size})">')
    s.ellipse(0, 0, 17, 4, '#20401c', None, flat=True, opacity=.35)
    s.path('M-12 -13 L12 -13 L12 0 L-12 0 Z', '#f0e2c2', width=2)
    s.path('M-16 -12 L-8 -25 L8 -25 L16 -12 Z', roof, width=2)
    s.path('M-3 -8 L3 -8 L3 0 L-3 0 Z', '#6b4326', width=1.4)
    s.parts.append('</g>')


def policy_way(s):
    """The way of the council's sixteen policies, from the village to the palace."""
    w, h = s.size
    s.back('#6fb0d9', '#cfe6e2', '#dbe8c2', '#dbe8c2')
    clouds(s, 20, '#ffffff', .6, 6)
    for x, y, half in ((690, 12, 96), (790, 20, 90), (610, 26, 80), (866, 8, 90), (150, 24, 80), (60, 16, 90)):
        s.fill(f'M{x - half} 90 L{x} {y} L{x + half} 90 Z', s.blend('#8ea9c4', '#a3bfb4'))
        s.fill(f'M{x - half * .2} {y + 15} L{x} {y} L{x + half * .2} {y + 15} L{x + half * .07} {y + 12} L{x} {y + 20} L{x - half * .08} {y + 12} Z', '#f6fbff')
    for y, wave, c, seed in ((58, 5, '#a5cb84', 3), (112, 7, '#93c070', 5), (160, 7, '#83b461', 8), (214, 7, '#74a855', 4), (262, 7, '#669d4b', 2)):
        s.hills(y, wave, c, seed)
    points = [(-40, 296), *STEPS, (452, 72)]
    d = f'M{points[0][0]} {points[0][1]}'
    for k in range(1, len(points)):
        (x0, y0), (x1, y1) = points[k - 1], points[k]
        before, after = points[max(k - 2, 0)], points[min(k + 1, len(points) - 1)]
        d += f' C{x0 + (x1 - before[0]) / 6:.0f} {y0 + (y1 - before[1]) / 6:.0f} {x1 - (after[0] - x0) / 6:.0f} {y1 - (after[1] - y0) / 6:.0f} {x1} {y1}'
    s.line(d, '#4f6f34', 30, opacity=.45)
    s.line(d, '#a98a54', 25)
    s.line(d, '#e8d09a', 20)
    spots = []
    for k in range(400):
        x, y = s.dice.uniform(12, w - 12), s.dice.uniform(84, h - 10)
        near = min(math.hypot((x - a) * .75, y - 12 - b) for a, b in points)
        if near > 47 and all(math.hypot(x - a, (y - b) * 2) > 30 for a, b in spots) and math.hypot(x - 500, (y - 80) * 1.4) > 90:
            spots.append((x, y))
    for x, y in sorted(spots[:46], key=lambda p: p[1]):
        size = .42 + y / h * .42
        s.ellipse(round(x), round(y), round(13 * size, 1), round(4.5 * size, 1), '#20401c', None, flat=True, opacity=.3)
        for up, half, c in ((0, 12, '#3f7f46'), (-13, 9, '#4d9150')):
            s.path(f'M{x:.0f} {y + (up - 22) * size:.0f} L{x + half * size:.1f} {y + up * size:.0f} L{x - half * size:.1f} {y + up * size:.0f} Z', c, width=1.2)
    for x, y, size, roof in ((30, 262, 1.0, '#c8573f'), (128, 250, .86, '#4f7fb8'), (138, 334, 1.05, '#b9873f')):
        house(s, x, y, size, roof)
    frame(s)


def casino_table(s):
    """The casino's table by lamplight."""
    w, h = s.size
    s.back('#1f7a5a', '#145a45')
    glow(s, w / 2, h * .42, w * .52, h * .7, '#b6f5c8', .42)
    shadow(s, .3, .42, '#04180f')
    for inset, wide, c in ((6, 12, '#5a3520'), (3, 2, '#2a160d'), (11.5, 2, '#2a160d'), (6, 3, '#8a5a35'), (19, 1.6, '#e8c96a')):
        s.parts.append(f'<rect x="{inset}" y="{inset}" width="{w - 2 * inset}" height="{h - 2 * inset}" fill="none" stroke="{c}" stroke-width="{wide}" opacity="{.55 if c == "#e8c96a" else 1}"/>')


def vip_curtain(s):
    """A curtain, opened a little, with light behind it."""
    w, h = s.size
    s.back('#5a3a94', '#2f1c5c')
    s.fill(f'M0 0 L{w} 0 L{w} {h} L0 {h} Z', '#8a4f9c', .8)
    glow(s, w / 2, h * .5, w * .3, h * 1.0, '#ffd98a', 1)
    glow(s, w / 2, h * .5, w * .2, h * .7, '#fff3c4', .9)
    for k in range(24):
        a = math.tau * k / 24
        s.fill(f'M{w / 2} {h * .5} L{w / 2 + w * math.cos(a - .045):.0f} {h * .5 + w * math.sin(a - .045):.0f} L{w / 2 + w * math.cos(a + .045):.0f} {h * .5 + w * math.sin(a + .045):.0f} Z', '#fff3c4', .1)
    for side in (-1, 1):
        at = lambda v: w / 2 + side * v
        for k in range(7):
            a, b = w / 2 - k * w * .048, w / 2 - (k + 1) * w * .048
            sway = 1 - k * .02
            s.fill(f'M{at(a)} 0 L{at(b)} 0 Q{at(b - w * .03)} {h * .6} {at(b + w * .055 * sway)} {h} L{at(a + w * .055)} {h} Q{at(a - w * .03)} {h * .6} {at(a)} 0 Z', s.blend(*(('#8a5fd0', '#4a2c8a') if k % 2 else ('#6a42b0', '#38206e'))))
        s.line(f'M{at(w * .164)} 0 Q{at(w * .134)} {h * .6} {at(w * .219)} {h}', GOLD, 3)
    s.path(f'M0 0 L{w} 0 L{w} 20 ' + ' '.join(f'Q{w - (k + .5) * w / 14:.0f} 42 {w - (k + 1) * w / 14:.0f} 20' for k in range(14)) + ' Z', '#7a4cc0', width=2)
    s.line('M0 20 ' + ' '.join(f'Q{(k + .5) * w / 14:.0f} 42 {(k + 1) * w / 14:.0f} 20' for k in range(14)), GOLD, 2.6)
    shadow(s, .1, .26, '#140a2c')
    frame(s)


def throne_hall(s):
    """A hall with light from above, a carpet, and banners; what stands in it comes later."""
    s.back('#2a2f5c', '#4a3f78', '#7a5a86')
    s.parts.append('<defs><radialGradient id="lit" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="300" gradientTransform="translate(435 150) scale(1 0.9)"><stop offset="0%" stop-color="#ffe2a0" stop-opacity="0.75"/><stop offset="45%" stop-color="#ffc978" stop-opacity="0.25"/><stop offset="100%" stop-color="#ffc978" stop-opacity="0"/></radialGradient></defs>')
    s.fill('M0 330 L870 330 L870 440 L0 440 Z', s.blend('#4b3a63', '#2c2547'))
    for k in range(-7, 8):
        s.parts.append(f'<path d="M{435 + k * 62} 330 L{435 + k * 118} 440" stroke="#241d3c" stroke-opacity="0.5" stroke-width="1.5"/>')
    for x in (20, 120, 220, 610, 710, 810):
        s.fill(f'M{x} 0 L{x + 40} 0 L{x + 40} 336 L{x} 336 Z', s.blend('#5b5288', '#8d7fb0', '#4d4576', across=True))
        s.fill(f'M{x - 7} 322 L{x + 47} 322 L{x + 47} 340 L{x - 7} 340 Z', s.blend('#8d7fb0', '#544a7c'))
        s.fill(f'M{x - 6} 0 L{x + 46} 0 L{x + 46} 12 L{x - 6} 12 Z', s.blend('#9c8dbd', '#6a5f94'))
    s.fill('M0 0 L870 0 L870 440 L0 440 Z', 'url(#lit)')
    s.fill('M355 330 L515 330 L600 440 L270 440 Z', s.blend('#c23b44', '#8a2531'))
    for a, b in ((361, 282), (509, 588)):
        s.parts.append(f'<path d="M{a} 330 L{b} 440" stroke="#f0bb3c" stroke-width="4"/>')


def chest_wall(s):
    """Boards behind the king's chests, by lamplight."""
    w, h = s.size
    for y in range(0, h, 48):
        s.rect(0, y, w, 48, s.dice.choice(('#46372f', '#4a3a34', '#4c3c33')), None, flat=True)
        s.rect(0, y, w, 1.6, '#ffffff', None, flat=True, opacity=.07)
        s.rect(0, y + 45.5, w, 2.5, '#000000', None, flat=True, opacity=.35)
        for x in (s.dice.randint(60, 400), s.dice.randint(440, 790)):
            s.rect(x, y, 2.4, 46, '#000000', None, flat=True, opacity=.3)
            for dx, dy in ((-7, 10), (9, 37)):
                s.ellipse(x + dx, y + dy, 1.8, 1.8, '#000000', None, flat=True, opacity=.4)
    glow(s, w / 2, h * .3, w * .62, h * .8, '#ffcf7a', .4)
    shadow(s, .15, .5, '#0a0812')
    s.fill(f'M0 0 L{w} 0 L{w} {h} L0 {h} Z', s.blend('#0a081299', '#0a081200', '#0a081200', '#0a081299', across=True))


HALLS = {'broHall': (330, 178, bro_hall), 'giftHall': (204, 440, gift_hall), 'warField': (874, 200, war_field), 'councilHall': (874, 428, council_hall),
         'policyWay': (874, 340, policy_way), 'throneHall': (870, 440, throne_hall), 'casinoTable': (874, 500, casino_table), 'vipCurtain': (874, 250, vip_curtain),
         'chestWall': (834, 412, chest_wall)}

if __name__ == '__main__':
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    for name, (width, height, draw) in HALLS.items():
        picture = scene(width, height)()
        draw(picture)
        picture.write(folder / f'{name}.svg')

#!/usr/bin/env python3
"""Draws the title picture: the city on its hill in the evening sun, with room for buttons on the left. The middle
960 x 640 are always seen, the rest in windows of another shape.
    tools/draw_title.py assets/sprites/title.svg"""
import math, pathlib, random, sys

from draw_buildings import light, mix

LEFT, TOP, RIGHT, BOTTOM = -240, -40, 1200, 680
WIDTH, HEIGHT = RIGHT - LEFT, BOTTOM - TOP
SUN = (318, 318)
STONE, ROOF, GOLD = '#e3c7a2', '#7a4fae', '#f2c353'


class Picture:
    def __init__(self):
        self.parts, self.ends = [], []

    def add(self, text):
        self.parts.append(text)

    def gradient(self, *colours, across=False, alphas=None):
        """Colours from the top down, or from the left."""
        name = f'g{len(self.ends)}'
        stops = ''.join(
            f'<stop offset="{100 * k / (len(colours) - 1):.0f}%" stop-color="{c}"' + (f' stop-opacity="{alphas[k]}"' if alphas else '') + '/>' for k, c in enumerate(colours))
        self.ends.append(f'<linearGradient id="{name}" x1="0%" y1="0%" x2="{100 if across else 0}%" y2="{0 if across else 100}%">{stops}</linearGradient>')
        return f'url(#{name})'

    def glow(self, x, y, r, colour, strength):
        name = f'g{len(self.ends)}'
        self.ends.append(f'<radialGradient id="{name}" cx="50%" cy="50%" r="50%"><stop offset="0%" stop-color="{colour}" stop-opacity="{strength}"/>'
                         f'<stop offset="100%" stop-color="{colour}" stop-opacity="0"/></radialGradient>')
        self.add(f'<circle cx="{x}" cy="{y}" r="{r}" fill="url(#{name})"/>')

    def flat(self, points, fill, line=None, width=1.0, opacity=None):
        way = ' '.join(f'{x:.1f},{y:.1f}' for x, y in points)
        self.add(f'<polygon points="{way}" fill="{fill}"' + (f' stroke="{line}" stroke-width="{width}" stroke-linejoin="round"' if line else '') + (f' opacity="{opacity}"' if opacity else '') + '/>')

    def block(self, x, y, w, h, fill, line=None, width=1.0):
        self.flat([(x, y), (x + w, y), (x + w, y + h), (x, y + h)], fill, line, width)

    def ellipse(self, x, y, rx, ry, fill, opacity=None):
        self.add(f'<ellipse cx="{x:.1f}" cy="{y:.1f}" rx="{rx:.1f}" ry="{ry:.1f}" fill="{fill}"' + (f' opacity="{opacity}"' if opacity else '') + '/>')

    def line(self, points, colour, width, opacity=None):
        way = 'M' + ' L'.join(f'{x:.1f} {y:.1f}' for x, y in points)
        self.add(f'<path d="{way}" fill="none" stroke="{colour}" stroke-width="{width}" stroke-linecap="round" stroke-linejoin="round"' + (f' opacity="{opacity}"' if opacity else '') + '/>')

    def write(self, path):
        path.write_text(f'<svg xmlns="http://www.w3.org/2000/svg" width="{WIDTH}" height="{HEIGHT}" viewBox="{LEFT} {TOP} {WIDTH} {HEIGHT}">\n<defs>\n' + '\n'.join(self.ends) + '\n</defs>\n' + '\n'.join(self.parts) + '\n</svg>\n')


def ridge(p, dice, base, rise, step, fill, rim=None, down=BOTTOM):
    """A range of mountains from edge to edge."""
    tops, x = [], LEFT - step
    while x < RIGHT + step:
        tops.append((x, base - dice.uniform(.25, 1) * rise))
        tops.append((x + step * dice.uniform(.4, .6), base - dice.uniform(0, .25) * rise))
        x += step
    p.flat([(LEFT - step, down)] + tops + [(RIGHT + step, down)], fill)
    if rim:
        for a, top, b in zip(tops[1::2], tops[2::2], tops[3::2]):
            p.flat([top, (top[0] + (b[0] - top[0]) * .55, top[1] + (b[1] - top[1]) * .55), (top[0] + 3, top[1] + (b[1] - top[1]) * .8)], rim, opacity=.35)


def hill(p, points, fill, rim=None, width=2):
    d = f'M{points[0][0]} {points[0][1]}'
    for a, b in zip(points[1:-1], points[2:]):
        d += f' Q{a[0]} {a[1]} {(a[0] + b[0]) / 2} {(a[1] + b[1]) / 2}'
    d += f' L{points[-1][0]} {points[-1][1]}'
    p.add(f'<path d="{d} L{points[-1][0]} {BOTTOM} L{points[0][0]} {BOTTOM} Z" fill="{fill}"/>')
    if rim:
        p.add(f'<path d="{d}" fill="none" stroke="{rim}" stroke-width="{width}" opacity="0.7"/>')


def flag(p, x, y, h, colour, wide=20):
    p.line([(x, y), (x, y - h)], '#4a3120', 1.8)
    p.flat([(x, y - h), (x - wide, y - h + wide * .16), (x - wide * .72, y - h + wide * .3), (x - wide, y - h + wide * .5), (x, y - h + wide * .56)], colour, light(colour, .5), .8)
    p.ellipse(x, y - h - 1.5, 2, 2, GOLD)


def window(p, x, y, w=5, h=9):
    p.add(f'<path d="M{x - w / 2:.1f} {y:.1f} L{x - w / 2:.1f} {y - h * .6:.1f} Q{x:.1f} {y - h * 1.3:.1f} {x + w / 2:.1f} {y - h * .6:.1f} L{x + w / 2:.1f} {y:.1f} Z" fill="#ffdf7e" stroke="#6d4630" stroke-width="1.1"/>')


def teeth(p, x, y, w, colour, size=6.0):
    count = max(2, round(w / size / 2))
    each = w / (2 * count - 1)
    for k in range(count):
        p.block(x + 2 * k * each, y - size, each, size + 1, colour, light(colour, .5), .8)


def wall(p, x, y, w, h, colour=STONE, size=6.0, courses=True, dice=random.Random(4)):
    """Its foot stands at y."""
    p.block(x, y - h, w, h, p.gradient(light(colour, 1.04), light(colour, .72)), light(colour, .42), 1.1)
    if courses:
        for k in range(int(w * h / 260)):
            bx, by = dice.uniform(x + 3, x + w - 13), dice.uniform(y - h + 5, y - 6)
            p.block(bx, by, 9, 3.6, light(colour, dice.choice((.74, .82, .94))))
    teeth(p, x, y - h, w, light(colour, 1.0), size)


def tower(p, x, y, w, h, roof=ROOF, rows=2, banner=None, tall=1.35):
    """Round, with a pointed roof; lit from the left, where the sun stands."""
    side = p.gradient(light(STONE, 1.12), STONE, light(STONE, .78), light(STONE, .52), across=True)
    p.block(x - w / 2, y - h, w, h, side, light(STONE, .4), 1.1)
    crown = w * 1.24
    p.block(x - crown / 2, y - h - 9, crown, 10, side, light(STONE, .4), 1.1)
    for k in range(rows):
        window(p, x + (w * .16 if k % 2 else -w * .1), y - h + 22 + k * 27, max(4, w * .15), max(7, w * .27))
    top = y - h - 9
    tip = top - w * tall
    p.flat([(x - crown * .6, top), (x, tip), (x + crown * .6, top)], p.gradient(light(roof, 1.35), roof, light(roof, .5), across=True), light(roof, .36), 1.1)
    p.flat([(x - crown * .6, top), (x, tip), (x - crown * .22, top)], light(roof, 1.5), opacity=.35)
    p.block(x - crown * .6, top - 1, crown * 1.2, 3, GOLD, '#8f6a24', .6)
    if banner:
        flag(p, x, tip + 2, 26, banner)
    else:
        p.ellipse(x, tip - 1, 2.6, 2.6, GOLD)


def house(p, dice, x, y, s):
    colour = dice.choice(('#e9d3ae', '#dcbf98', '#e6c9b0'))
    roof = dice.choice(('#b5533c', '#a8473a', '#c46a40', '#7d4a6a'))
    w, h = 26 * s, 17 * s
    p.block(x - w / 2, y - h, w, h, p.gradient(light(colour, 1.05), light(colour, .66), across=True), light(colour, .42), .9)
    p.flat([(x - w * .62, y - h + 1), (x - w * .3, y - h - 14 * s), (x + w * .3, y - h - 14 * s), (x + w * .62, y - h + 1)], p.gradient(light(roof, 1.2), light(roof, .62), across=True), light(roof, .4), .9)
    for k in (-1, 1):
        if dice.random() < .8:
            p.block(x + k * w * .22 - 2.4 * s, y - h * .72, 4.8 * s, 6 * s, '#ffdb74', '#6d4630', .7)


def pine(p, x, y, s, colour):
    for up, w in ((0, 13), (11, 10.5), (22, 7.5)):
        p.flat([(x - w * s, y - up * s), (x + w * s, y - up * s), (x, y - (up + 20) * s)], colour)
        p.flat([(x - w * s, y - up * s), (x - w * s * .35, y - up * s), (x, y - (up + 20) * s)], light(colour, 1.5), opacity=.45)


def cloud(p, dice, x, y, w, colour, opacity):
    for _ in range(5):
        p.ellipse(x + dice.uniform(-.36, .36) * w, y + dice.uniform(-3, 3), w * dice.uniform(.2, .4), dice.uniform(3, 7), colour, opacity)


def tent(p, x, y, s, colour):
    p.flat([(x - 26 * s, y), (x, y - 34 * s), (x + 26 * s, y)], p.gradient(light(colour, 1.25), light(colour, .5), across=True), light(colour, .32), 1.1)
    p.flat([(x - 5 * s, y), (x, y - 24 * s), (x + 8 * s, y)], '#ffcf6a', light(colour, .32), .9)
    flag(p, x, y - 33 * s, 15 * s, GOLD, 12 * s)


def title():
    p, dice = Picture(), random.Random(11)
    p.block(LEFT, TOP, WIDTH, HEIGHT, p.gradient('#2c3a7a', '#5a4f96', '#b3688f', '#f0945f', '#ffcf7d', '#ffe2a0'))
    for _ in range(76):
        x, y = dice.uniform(LEFT, RIGHT), dice.uniform(TOP, 190)
        p.ellipse(x, y, *([dice.uniform(.5, 1.4)] * 2), '#ffffff', round(.75 * (1 - max(0, y) / 200), 2) + .05)
    p.glow(*SUN, 330, '#ffe9a8', .75)
    p.glow(*SUN, 120, '#fff8dc', .9)
    p.ellipse(*SUN, 44, 44, '#fff6d2')
    for x, y, w, colour, opacity in ((120, 120, 210, '#f3a58c', .32), (430, 92, 260, '#e38f95', .28), (760, 150, 300, '#d98396', .28), (250, 205, 260, '#ffc48d', .4), (620, 226, 220, '#ffbd8a', .36), (40, 262, 200, '#ffd7a0', .4), (-150, 190, 240, '#f3a58c', .34), (1070, 236, 260, '#f0a08a', .32)):
        cloud(p, dice, x, y, w, colour, opacity)

    ridge(p, dice, 372, 130, 170, p.gradient('#9a6f9c', '#e5a58a'), '#ffd9a8')
    ridge(p, dice, 404, 96, 130, p.gradient('#6f5a8e', '#b98a8c'), '#f6bd97')
    p.glow(SUN[0], 390, 240, '#ffe1a0', .38)
    hill(p, [(LEFT, 392), (-110, 420), (0, 408), (120, 384), (300, 412), (470, 388), (620, 396), (960, 372), (RIGHT, 396)], p.gradient('#7c8a62', '#3c5a45'), '#f4d58c')

    # The river shines below the sun.
    p.add('<path d="M268 402 Q340 420 292 446 Q214 486 300 528 Q372 566 250 640 L430 640 Q470 560 384 522 Q308 484 366 448 Q404 422 330 402 Z" fill="' + p.gradient('#ffe7ac', '#f0a877', '#7f7fa8', '#4a5f92') + '"/>')
    for y, x in ((408, 306), (418, 336), (430, 350), (443, 322), (456, 300), (470, 288), (484, 284), (498, 296), (512, 318), (526, 344), (541, 356), (557, 362), (574, 356), (592, 348)):
        p.line([(x - dice.uniform(6, 20), y), (x + dice.uniform(6, 20), y)], '#fff3cf', 1.6, .6)

    # The city's hill, the town around the palace, and the walls before it.
    hill(p, [(424, 640), (426, 500), (480, 440), (600, 372), (735, 340), (860, 372), (980, 416), (1080, 452), (RIGHT, 462)], p.gradient('#8ea25c', '#4d7445'), '#ffe39a')
    for x, y, s in ((498, 446, .9), (530, 436, 1), (566, 424, .95), (906, 424, 1), (936, 436, 1.1), (872, 410, .95)):
        house(p, dice, x, y, s)
    tower(p, 622, 412, 34, 104, banner='#c8483a')
    tower(p, 866, 408, 34, 96, banner='#c8483a')
    wall(p, 628, 410, 234, 66)
    tower(p, 690, 374, 40, 132, rows=3)
    tower(p, 800, 374, 40, 126, rows=3)
    tower(p, 745, 330, 56, 162, '#c99a34', rows=3, banner='#4f8fd9', tall=1.3)
    wall(p, 698, 372, 96, 92, light(STONE, 1.05))
    for x in (718, 745, 772):
        window(p, x, 338, 10, 18)
    for x in (650, 840):
        window(p, x, 384, 7, 13)
    for x, y, s in ((600, 452, 1.05), (640, 444, 1.1), (684, 448, 1.15), (812, 450, 1.15), (856, 446, 1.1), (898, 456, 1.15), (560, 462, 1)):
        house(p, dice, x, y, s)

    wall(p, 470, 506, RIGHT - 470, 42, size=7)
    for x in (482, 596, 898, 1050, 1180):
        wall(p, x - 19, 508, 38, 66, light(STONE, 1.04), 7)
        window(p, x, 470, 6, 11)
    for x in (708, 786):
        tower(p, x, 512, 38, 78, rows=1)
    wall(p, 724, 510, 46, 66, light(STONE, 1.02), 7)
    p.add('<path d="M731 510 L731 478 Q747 454 763 478 L763 510 Z" fill="#5a3722" stroke="#3b2416" stroke-width="1.6"/>')
    for x in (737, 743, 749, 755):
        p.line([(x, 508), (x, 472)], '#3b2416', 1)
    for x in (718, 776):
        p.glow(x, 486, 16, '#ffb347', .8)
        p.ellipse(x, 486, 2.2, 3.6, '#fff0b0')
    for x, colour in ((533, '#c8483a'), (652, '#4f8fd9'), (842, '#c8483a')):
        p.flat([(x - 7, 470), (x + 7, 470), (x + 7, 492), (x, 499), (x - 7, 492)], p.gradient(light(colour, 1.2), light(colour, .7)), light(colour, .45), .9)

    # The fields before the gate, with the road and the army's camp.
    hill(p, [(380, 640), (420, 520), (560, 502), (740, 516), (860, 500), (960, 508), (RIGHT, 500)], p.gradient('#6f9350', '#2f5136'), '#d9d58a')
    p.add('<path d="M731 511 L763 511 Q770 545 690 566 Q610 590 640 640 L500 640 Q500 588 630 556 Q730 534 731 511 Z" fill="' + p.gradient('#e3c08a', '#a9824f') + '" stroke="#7d6138" stroke-width="1.2"/>')
    hill(p, [(LEFT, 540), (-130, 486), (-20, 508), (80, 470), (210, 500), (262, 566), (330, 640)], p.gradient('#4f7448', '#203a2d'), '#e4d890')
    for x, y, s, colour in ((812, 560, 1, '#c8483a'), (868, 572, 1.15, '#4f8fd9'), (928, 562, 1.05, '#c8483a'), (1000, 576, 1.15, '#4f8fd9'), (1072, 560, 1, '#c8483a')):
        tent(p, x, y, s, colour)
    for x, y, s in ((-212, 548, 1.3), (-176, 526, 1.1), (-138, 512, 1.4), (-96, 512, 1.15), (-58, 520, 1.35), (-20, 522, 1), (18, 512, 1.2), (52, 498, 1.45), (92, 496, 1.1), (132, 506, 1.35), (170, 518, 1), (206, 540, 1.15), (455, 566, .95), (478, 552, .75), (432, 590, 1.1)):
        pine(p, x, y, s, mix('#1f4234', '#3b6a45', dice.random()))
    hill(p, [(LEFT, 606), (-90, 588), (60, 596), (180, 574), (420, 622), (640, 612), (800, 590), (960, 604), (1090, 590), (RIGHT, 600)], p.gradient('#2b4a35', '#14261f'))
    for x, s in ((700, 1.5), (742, 1.1), (786, 1.7), (930, 1.6), (890, 1.15), (1010, 1.3), (1090, 1.7), (1150, 1.2), (-190, 1.5), (-140, 1.1)):
        pine(p, x, 618, s, '#1c3529')
    return p


title().write(pathlib.Path(sys.argv[1]))

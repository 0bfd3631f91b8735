#!/usr/bin/env python3
"""Draws the land below the city and the world map, in pieces of 200 x 275 that overlap by a hair.
    tools/draw_ground.py assets/sprites/ground"""
import math, pathlib, random, sys

from draw_buildings import light

PIECE = (200, 275)

# Warm in the middle, cool towards the edges; drawn over a whole land, piece by piece.
SUNLIGHT = """<defs><radialGradient id="sun" gradientUnits="userSpaceOnUse" cx="800" cy="500" r="880"><stop offset="0%" stop-color="#fff2a8" stop-opacity="0.2"/><stop offset="38%" stop-color="#fff2a8" stop-opacity="0.03"/><stop offset="62%" stop-color="#0d3a2a" stop-opacity="0.07"/><stop offset="100%" stop-color="#0a2c30" stop-opacity="0.38"/></radialGradient></defs><rect x="-4" y="-4" width="1608" height="1108" fill="url(#sun)"/>"""


class Land:
    """Shapes of a large picture; each piece gets those that reach into it."""

    def __init__(self, width, height, colour):
        self.width, self.height, self.colour, self.shapes = width, height, colour, []

    def add(self, points, text, grow=0):
        xs, ys = [p[0] for p in points], [p[1] for p in points]
        self.shapes.append((min(xs) - grow, min(ys) - grow, max(xs) + grow, max(ys) + grow, text))

    def blob(self, points, fill, line=None, width=0, opacity=None):
        """A closed shape with soft corners."""
        n = len(points)
        middle = lambda a, b: ((a[0] + b[0]) / 2, (a[1] + b[1]) / 2)
        start = middle(points[-1], points[0])
        way = f'M{start[0]:.0f} {start[1]:.0f}' + ''.join(
            f' Q{points[k][0]:.0f} {points[k][1]:.0f} {middle(points[k], points[(k + 1) % n])[0]:.0f} {middle(points[k], points[(k + 1) % n])[1]:.0f}' for k in range(n))
        self.add(points, f'<path d="{way} Z" fill="{fill}"' + (f' stroke="{line}" stroke-width="{width}"' if line else '') + (f' opacity="{opacity}"' if opacity else '') + '/>', width)

    def way(self, points, colour, width, opacity=None):
        d = f'M{points[0][0]:.0f} {points[0][1]:.0f}'
        for a, b in zip(points[1:-1], points[2:]):
            d += f' Q{a[0]:.0f} {a[1]:.0f} {(a[0] + b[0]) / 2:.0f} {(a[1] + b[1]) / 2:.0f}'
        d += f' L{points[-1][0]:.0f} {points[-1][1]:.0f}'
        self.add(points, f'<path d="{d}" fill="none" stroke="{colour}" stroke-width="{width}" stroke-linecap="round" stroke-linejoin="round"' + (f' opacity="{opacity}"' if opacity else '') + '/>', width)

    def ellipse(self, x, y, rx, ry, fill, line=None, width=1, opacity=None):
        self.add([(x - rx, y - ry), (x + rx, y + ry)], f'<ellipse cx="{x:.0f}" cy="{y:.0f}" rx="{rx:.1f}" ry="{ry:.1f}" fill="{fill}"' + (f' stroke="{line}" stroke-width="{width}"' if line else '') + (f' opacity="{opacity}"' if opacity else '') + '/>', width)

    def flat(self, points, fill, line=None, width=1, opacity=None):
        way = ' '.join(f'{x:.1f},{y:.1f}' for x, y in points)
        self.add(points, f'<polygon points="{way}" fill="{fill}"' + (f' stroke="{line}" stroke-width="{width}" stroke-linejoin="round"' if line else '') + (f' opacity="{opacity}"' if opacity else '') + '/>', width)

    def write(self, folder, name, light=''):
        number = 0
        for top in range(0, self.height, PIECE[1]):
            for left in range(0, self.width, PIECE[0]):
                number += 1
                right, bottom = left + PIECE[0] + 1, top + PIECE[1] + 1
                inside = [text for x0, y0, x1, y1, text in self.shapes if x1 >= left and x0 <= right and y1 >= top and y0 <= bottom]
                (folder / f'{name}{number}.svg').write_text(
                    f'<svg xmlns="http://www.w3.org/2000/svg" width="{PIECE[0] + 1}" height="{PIECE[1] + 1}" viewBox="{left} {top} {PIECE[0] + 1} {PIECE[1] + 1}">\n'
                    f'<rect x="{left}" y="{top}" width="{PIECE[0] + 1}" height="{PIECE[1] + 1}" fill="{self.colour}"/>\n' + '\n'.join(inside) + f'\n{light}</svg>\n')


def around(dice, x, y, rx, ry, n=9, rough=.22):
    return [(x + rx * dice.uniform(1 - rough, 1 + rough) * math.cos(2 * math.pi * k / n), y + ry * dice.uniform(1 - rough, 1 + rough) * math.sin(2 * math.pi * k / n)) for k in range(n)]


def along(points):
    """Places on the line that `way` draws."""
    start, places = points[0], []
    for a, b in list(zip(points[1:-1], points[2:])):
        end = ((a[0] + b[0]) / 2, (a[1] + b[1]) / 2)
        places += [tuple((1 - t) ** 2 * start[k] + 2 * t * (1 - t) * a[k] + t * t * end[k] for k in (0, 1)) for t in [q / 24 for q in range(24)]]
        start = end
    return places + [tuple(start[k] + (points[-1][k] - start[k]) * t / 24 for k in (0, 1)) for t in range(25)]


def tree(land, x, y, s, colour='#4f9a3c'):
    dark = light(colour, .5)
    land.ellipse(x + 5 * s, y + 1, 12 * s, 4.6 * s, '#16300f', opacity=.28)
    land.flat([(x - 2.2 * s, y), (x + 2.2 * s, y), (x + 1.6 * s, y - 12 * s), (x - 1.6 * s, y - 12 * s)], '#7a5231', '#3f2918', .9)
    for px, py, r, l in ((6, -17, 8, .78), (-6, -17, 8, .98), (0, -24, 9.5, 1.08)):
        land.ellipse(x + px * s, y + py * s, r * s, r * s * .92, light(colour, l), dark, 1)
    land.ellipse(x - 3 * s, y - 27 * s, 4 * s, 2.8 * s, light(colour, 1.3))


def pine(land, x, y, s, colour='#3f7a4a'):
    land.ellipse(x + 5 * s, y + 1, 10 * s, 4 * s, '#16300f', opacity=.28)
    land.flat([(x - 1.8 * s, y), (x + 1.8 * s, y), (x + 1.8 * s, y - 7 * s), (x - 1.8 * s, y - 7 * s)], '#6b4a2e', '#3a2616', .9)
    for up, w in ((6, 11), (15, 8.6), (24, 6)):
        land.flat([(x - w * s, y - up * s), (x + w * s, y - up * s), (x, y - (up + 16) * s)], colour, light(colour, .5), 1)
        land.flat([(x, y - up * s), (x + w * s, y - up * s), (x, y - (up + 16) * s)], light(colour, .78))


def rock(land, dice, x, y, s):
    land.ellipse(x + 3 * s, y, 11 * s, 4 * s, '#16300f', opacity=.25)
    land.flat([(x - 9 * s, y), (x - 7 * s, y - 8 * s), (x - 1 * s, y - 12 * s), (x + 6 * s, y - 9 * s), (x + 9 * s, y)], '#a3a5a8', '#55575c', 1)
    land.flat([(x - 1 * s, y - 12 * s), (x + 6 * s, y - 9 * s), (x + 9 * s, y), (x + 1 * s, y)], '#7f8288')


def meadow(land, dice, grass):
    for _ in range(70):
        x, y = dice.uniform(0, land.width), dice.uniform(0, land.height)
        land.blob(around(dice, x, y, dice.uniform(50, 150), dice.uniform(26, 70)), light(grass, dice.choice((.95, 1.045, 1.07))), opacity=.75)
    for _ in range(int(land.width * land.height / 5200)):
        x, y = dice.uniform(0, land.width), dice.uniform(0, land.height)
        land.way([(x - 3, y - 5), (x, y), (x + 3, y - 6)], light(grass, .78), 1.3, .55)
    for _ in range(90):
        x, y = dice.uniform(0, land.width), dice.uniform(0, land.height)
        colour = dice.choice(('#fff6d8', '#ffd95e', '#f2a0b5', '#c9b5f2'))
        for _ in range(4):
            land.ellipse(x + dice.uniform(-9, 9), y + dice.uniform(-5, 5), 1.7, 1.4, colour)


def city(dice):
    grass = '#83b356'
    land = Land(1600, 1100, grass)
    meadow(land, dice, grass)
    # the sea in the lower left, with a beach
    shore = [(-60, 700), (60, 726), (150, 800), (270, 838), (350, 922), (470, 968), (560, 1040), (640, 1180)]
    corner = [(-400, 1500), (-400, 640)]
    moved = lambda by: [(x - by, y + by) for x, y in shore]
    land.blob(moved(-20) + corner, light(grass, .86))
    land.blob(moved(-10) + corner, '#e8d49c', '#bfa566', 2)
    land.blob(moved(20) + corner, '#f4e6ba')
    for by, colour in ((38, '#dff4f2'), (44, '#86d0dc'), (78, '#5fb7d4'), (130, '#4a9fc9')):
        land.blob(moved(by) + corner, colour)
    for _ in range(26):
        x, y = dice.uniform(0, 420), dice.uniform(900, 1090)
        if y > 800 + x * .62 + 90:
            land.way([(x, y), (x + 8, y - 4), (x + 16, y), (x + 24, y - 4), (x + 32, y)], '#d8f2f7', 2, .7)
    # paths: from the square in the middle to the gates
    square = (800, 550)
    ways = [[square, (980, 470), (1150, 330), (1330, 260), (1640, 170)], [square, (640, 440), (500, 330), (330, 250), (-40, 190)], [square, (860, 700), (1010, 800), (1200, 850), (1640, 930)],
            [square, (700, 660), (560, 740), (430, 790), (330, 850)], [square, (800, 380), (850, 230), (800, 100), (790, -40)]]
    for colour, width in ((light('#d2b783', .72), 40), ('#d2b783', 35), ('#dfc898', 22)):
        for points in ways:
            land.way(points, colour, width)
    for _ in range(170):
        x, y = dice.choice(along(dice.choice(ways)))
        land.ellipse(x + dice.uniform(-9, 9), y + dice.uniform(-8, 8), dice.uniform(2, 4), dice.uniform(1.4, 2.4), light('#d2b783', dice.choice((.85, 1.12))))
    land.ellipse(*square, 118, 66, light('#cbb58a', .7))
    land.ellipse(*square, 113, 62, '#cdb88e')
    for ring in (100, 78, 56, 34):
        land.ellipse(*square, ring, ring * .55, light('#cdb88e', 1.1 if ring % 4 else .94), light('#cdb88e', .78), 1.2)
    # woods and rocks along the edges; the middle stays free for buildings
    spots = []
    for _ in range(900):
        x, y = dice.uniform(-10, 1610), dice.uniform(20, 1110)
        edge = min(x, 1600 - x, y * 1.15, (1100 - y) * 1.3)
        if edge > 95 + 40 * math.sin(x / 90) or (x < 700 and y > 690 + x * .58 - 60):
            continue
        near = min(math.hypot(x - a, (y - b) * 1.3) for points in ways for a, b in along(points))
        if near > 46 and all(math.hypot(x - a, (y - b) * 1.7) > 22 for a, b in spots):
            spots.append((x, y))
    for x, y in sorted(spots, key=lambda s: s[1]):
        kind = dice.random()
        if kind < .5:
            tree(land, x, y, dice.uniform(1, 1.5), dice.choice(('#4f9a3c', '#5fa544', '#468a3a', '#7aa33c')))
        elif kind < .9:
            pine(land, x, y, dice.uniform(.95, 1.35), dice.choice(('#3f7a4a', '#46835a', '#386e45')))
        else:
            rock(land, dice, x, y, dice.uniform(.8, 1.4))
    return land


def soft(land, x, y, rx, ry, colour, opacity):
    """Colour that fades away from the middle: what makes a land look painted."""
    name = f's{len(land.shapes)}'
    land.add([(x - rx, y - ry), (x + rx, y + ry)], f'<defs><radialGradient id="{name}" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="{rx}" gradientTransform="translate({x:.0f} {y:.0f}) scale(1 {ry / rx:.2f})">'
             f'<stop offset="0%" stop-color="{colour}" stop-opacity="{opacity}"/><stop offset="50%" stop-color="{colour}" stop-opacity="{opacity * .6:.2f}"/><stop offset="100%" stop-color="{colour}" stop-opacity="0"/></radialGradient></defs>'
             f'<ellipse cx="{x:.0f}" cy="{y:.0f}" rx="{rx}" ry="{ry}" fill="url(#{name})"/>')


def mountain(land, dice, x, y, s):
    w, h = 40 * s, 52 * s
    peak, foot = x + dice.uniform(-5, 5) * s, x + dice.uniform(2, 9) * s
    land.ellipse(x + 9 * s, y + 1 * s, w * 1.08, 7 * s, '#1d2a1c', opacity=.2)
    land.flat([(x - w, y), (x - w * .55, y - h * .42), (x - w * .4, y - h * .46), (peak, y - h), (x + w * .42, y - h * .5), (x + w * .6, y - h * .4), (x + w, y), (foot, y + 3 * s)], '#b5ada0', '#6d675f', 1.1)
    land.flat([(peak, y - h), (x + w * .42, y - h * .5), (x + w * .6, y - h * .4), (x + w, y), (foot, y + 3 * s), (x + 1 * s, y - h * .42)], '#857e78')
    land.flat([(peak, y - h), (x + w * .3, y - h * .62), (x + w * .16, y - h * .56), (x + 2 * s, y - h * .68), (x - w * .1, y - h * .54), (x - w * .24, y - h * .65)], '#ffffff')
    land.flat([(peak, y - h), (x + w * .3, y - h * .62), (x + w * .16, y - h * .56), (x + 2 * s, y - h * .68)], '#d3dcea')


def fields(land, dice, x, y):
    """Strips of corn and grass, seen from a corner."""
    for k in range(dice.randint(4, 6)):
        px, py = x + dice.uniform(-46, 46), y + dice.uniform(-20, 20)
        w, h, c = dice.uniform(13, 20), dice.uniform(6, 9), dice.choice(('#cfc16f', '#b9c46a', '#d9b865', '#9dbb5c'))
        land.flat([(px - w, py), (px, py - h), (px + w, py), (px, py + h)], c, light(c, .8), .8, .85)
        for t in (.25, .5, .75):
            land.way([(px - w + w * t, py - h * t), (px - w + w * t, py - h * t), (px + w * t, py + h - h * t)], light(c, .87), .8)


def world(dice):
    """Drawn small: the map shows it two and a half times as large. Places stand where it is open."""
    places = [(74, 362), (249, 597), (413, 304), (519, 503), (659, 773), (800, 480), (929, 269), (1034, 620), (1175, 398), (1269, 784), (1386, 480), (1550, 316), (823, 890)]
    free = lambda x, y, far=1: all(math.hypot((x - a) / 62, (y - b) / 44) > far for a, b in places)
    sea, grass = '#3d8dbd', '#92b968'
    land = Land(1600, 1100, sea)
    for _ in range(14):
        soft(land, dice.uniform(0, 1600), dice.choice((dice.uniform(0, 200), dice.uniform(900, 1100))), 260, 90, '#2c74a8', .5)
    for _ in range(150):
        x, y = dice.uniform(0, 1600), dice.uniform(0, 1100)
        land.way([(x, y), (x + 4, y - 2), (x + 8, y), (x + 12, y - 2), (x + 16, y)], '#8fd0e6', 1.1, .5)
    coast = [(-60, 250), (60, 232), (170, 262), (250, 205), (330, 196), (430, 214), (560, 178), (650, 232), (740, 214), (850, 172), (1010, 164), (1130, 196), (1210, 262), (1290, 250), (1370, 200), (1500, 196), (1660, 214),
             (1660, 470), (1560, 560), (1470, 600), (1480, 690), (1410, 800), (1380, 890), (1250, 905), (1120, 880), (1010, 925), (900, 975), (760, 975), (690, 905), (560, 895), (430, 870), (330, 800), (280, 735), (140, 705), (40, 640), (-60, 610)]
    rough = []
    for a, b in zip(coast, coast[1:] + coast[:1]):
        rough += [a] + [(a[0] + (b[0] - a[0]) * t + dice.uniform(-13, 13), a[1] + (b[1] - a[1]) * t + dice.uniform(-11, 11)) for t in (.3, .6)]
    for wide, colour, opacity in ((96, '#58aed0', .35), (62, '#6cc0d6', .45), (34, '#93d8e0', .7), (19, '#e3f6f4', .75), (14, '#ecdcae', None)):
        land.blob(rough, 'none', colour, wide, opacity)
    land.blob(rough, grass, light(grass, .86), 1.2)
    def ashore(x, y):
        inside = False
        for (ax, ay), (bx, by) in zip(rough, rough[1:] + rough[:1]):
            if (ay > y) != (by > y) and x < ax + (y - ay) / (by - ay) * (bx - ax):
                inside = not inside
        return inside
    # large, soft colours: woods in the west, steppe in the east, snow in the north
    for x, y, rx, ry, colour, opacity in ((330, 380, 330, 190, '#5f9a55', .62), (150, 520, 200, 130, '#6ba45a', .5), (1280, 430, 360, 190, '#d9c179', .75), (1390, 560, 200, 120, '#d6b56a', .6), (960, 240, 240, 90, '#a9ab98', .8),
                                          (640, 800, 260, 120, '#a9c766', .7), (800, 500, 260, 150, '#b9cf78', .65), (1180, 800, 240, 110, '#7da85a', .6), (500, 620, 220, 100, '#a4c56c', .5), (1050, 640, 200, 100, '#b3c573', .5)):
        soft(land, x, y, rx, ry, colour, opacity)
    for _ in range(150):
        x, y, wide = dice.uniform(40, 1560), dice.uniform(250, 870), dice.uniform(26, 64)
        if all(ashore(x + a * wide, y + b * wide) for a, b in ((-1.1, 0), (1.1, 0), (0, -.5), (0, .5))):
            soft(land, x, y, wide, wide * .42, dice.choice(('#d8e08a', '#6f9e50', '#7fae57', '#e0d58c')), dice.uniform(.22, .4))
    for _ in range(900):
        x, y = dice.uniform(20, 1580), dice.uniform(240, 870)
        if ashore(x, y):
            land.way([(x - 1.3, y - 2.2), (x, y), (x + 1.3, y - 2.6)], '#5f8743', .7, .5)
    for _ in range(90):
        x, y = dice.uniform(40, 1560), dice.uniform(250, 870)
        colour = dice.choice(('#fff6d8', '#ffe27a', '#f6b7c6'))
        for _ in range(4 if ashore(x, y) else 0):
            land.ellipse(x + dice.uniform(-5, 5), y + dice.uniform(-2.5, 2.5), 1, .8, colour)
    # a river from the snow to the southern sea
    river = [(860, 236), (700, 300), (655, 380), (640, 460), (720, 580), (800, 660), (760, 760), (745, 850), (735, 980)]
    for colour, wide in (('#7fa257', 15), ('#e6d7a6', 12), ('#67b9d4', 9), ('#93d6e2', 4)):
        land.way(river, colour, wide)
    dry = lambda x, y: all(math.hypot(x - a, y - b) > 15 for a, b in along(river))
    for x, y in ((249, 597), (659, 773), (1175, 398), (1386, 480)):
        fields(land, dice, x + dice.choice((-62, 66)), y + dice.uniform(12, 34))
    things = []
    for x0, x1, y0, y1, n, most in ((800, 1085, 196, 222, 15, 1.0), (1110, 1300, 300, 318, 6, .7), (300, 460, 640, 700, 9, .75), (1120, 1190, 690, 730, 5, .6)):
        for _ in range(n):
            x, y = dice.uniform(x0, x1), dice.uniform(y0, y1)
            if free(x, y, 1.05) and dry(x, y):
                things.append((x, y, 'm', dice.uniform(.6, 1.35) * most))
    for cx, cy, wx, wy, n in ((300, 330, 62, 34, 150), (170, 440, 46, 26, 90), (350, 480, 52, 26, 90), (560, 300, 40, 26, 70), (590, 640, 44, 18, 60), (450, 790, 50, 24, 80), (930, 780, 52, 24, 90), (1110, 500, 34, 16, 30),
                              (1330, 690, 44, 24, 70), (1120, 820, 40, 18, 60), (920, 400, 36, 14, 34), (1460, 380, 40, 16, 34), (1010, 330, 60, 10, 40), (70, 560, 40, 20, 50)):
        for _ in range(n):
            x, y = cx + dice.gauss(0, wx), cy + dice.gauss(0, wy)
            if free(x, y) and dry(x, y) and ashore(x, y + 5) and ashore(x - 9, y) and ashore(x + 9, y) and all(math.hypot(x - a, (y - b) * 1.6) > 7.5 for a, b, kind, s in things[-n:] if kind == 't'):
                things.append((x, y, 't', dice.uniform(.36, .5)))
    for x, y, kind, s in things:
        if kind == 't':
            soft(land, x, y - 2, 15, 8, '#3f7340', .5)
    for x, y, kind, s in sorted(things, key=lambda thing: thing[1]):
        if kind == 'm':
            mountain(land, dice, x, y, s)
        else:
            (pine if dice.random() < .55 else tree)(land, x, y, s, dice.choice(('#4f8f45', '#467f48', '#5c9a48', '#3f7a4a')))
    return land


if __name__ == '__main__':
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    city(random.Random(5)).write(folder, 'city', SUNLIGHT)
    world(random.Random(9)).write(folder, 'world', SUNLIGHT)

#!/usr/bin/env python3
"""Draws the land below the city and the world map, in pieces of 200 x 275 that overlap by a hair.
    tools/draw_ground.py assets/sprites/ground"""
import math, pathlib, random, sys

from draw_buildings import light

PIECE = (200, 275)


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

    def write(self, folder, name):
        number = 0
        for top in range(0, self.height, PIECE[1]):
            for left in range(0, self.width, PIECE[0]):
                number += 1
                right, bottom = left + PIECE[0] + 1, top + PIECE[1] + 1
                inside = [text for x0, y0, x1, y1, text in self.shapes if x1 >= left and x0 <= right and y1 >= top and y0 <= bottom]
                (folder / f'{name}{number}.svg').write_text(
                    f'<svg xmlns="http://www.w3.org/2000/svg" width="{PIECE[0] + 1}" height="{PIECE[1] + 1}" viewBox="{left} {top} {PIECE[0] + 1} {PIECE[1] + 1}">\n'
                    f'<rect x="{left}" y="{top}" width="{PIECE[0] + 1}" height="{PIECE[1] + 1}" fill="{self.colour}"/>\n' + '\n'.join(inside) + '\n</svg>\n')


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


def world(dice):
    land = Land(1600, 1100, '#4a9fc9')
    for _ in range(90):
        x, y = dice.uniform(0, 1600), dice.uniform(0, 1100)
        land.way([(x, y), (x + 8, y - 4), (x + 16, y), (x + 24, y - 4), (x + 32, y)], '#8fd0e6', 2, .55)
    grass = '#93b964'
    coast = [(110 + dice.uniform(-24, 24), 560), (100, 300), (220, 150), (420, 90), (640, 130), (850, 70), (1080, 110), (1290, 90), (1470, 210), (1500, 430), (1470, 640), (1520, 820), (1330, 990), (1090, 960), (900, 1030),
             (700, 960), (480, 1010), (260, 930), (130, 780)]
    rough = []
    for a, b in zip(coast, coast[1:] + coast[:1]):
        rough += [a] + [(a[0] + (b[0] - a[0]) * t + dice.uniform(-26, 26), a[1] + (b[1] - a[1]) * t + dice.uniform(-22, 22)) for t in (.33, .66)]
    coast = rough
    grown = lambda by: [(800 + (x - 800) * by, 550 + (y - 550) * by) for x, y in coast]
    for by, colour in ((1.075, '#5fb7d4'), (1.045, '#86d0dc'), (1.02, '#e8d49c')):
        land.blob(grown(by), colour)
    land.blob(grown(1), grass, light(grass, .75), 2)
    for _ in range(46):
        x, y = dice.uniform(300, 1300), dice.uniform(220, 880)
        land.blob(around(dice, x, y, dice.uniform(60, 130), dice.uniform(30, 70)), dice.choice((light(grass, 1.07), light(grass, .93), '#b9b870', '#c9bd7a')), opacity=.7)
    river = [(640, 128), (680, 260), (620, 380), (720, 500), (680, 640), (760, 780), (702, 930), (694, 958)]
    land.way(river, '#e8d49c', 24)
    land.way([(637, 110)] + river + [(693, 976)], '#86d0dc', 17)
    def mountain(x, y, s):
        land.flat([(x - 34 * s, y), (x, y - 52 * s), (x + 34 * s, y)], '#a39d92', '#5c574f', 1.6)
        land.flat([(x, y - 52 * s), (x + 34 * s, y), (x + 5 * s, y)], '#7d776d')
        land.flat([(x - 11 * s, y - 35 * s), (x, y - 52 * s), (x + 11 * s, y - 35 * s), (x + 4 * s, y - 30 * s), (x - 2 * s, y - 36 * s), (x - 7 * s, y - 30 * s)], '#ffffff', '#8b93a0', 1)
    things = [(dice.uniform(940, 1230), dice.uniform(200, 330), 'm') for _ in range(11)] + [(dice.uniform(250, 480), dice.uniform(640, 790), 'm') for _ in range(8)]
    for cx, cy, n in ((380, 240, 26), (900, 760, 26), (1300, 620, 22), (520, 500, 14), (1180, 880, 16)):
        things += [(cx + dice.gauss(0, 60), cy + dice.gauss(0, 30), 't') for _ in range(n)]
    for x, y, kind in sorted(things, key=lambda s: s[1]):
        if kind == 'm':
            mountain(x, y, dice.uniform(.7, 1.25))
        elif abs(x - 690) > 60:
            (pine if dice.random() < .5 else tree)(land, x, y, dice.uniform(.6, .85))
    return land


if __name__ == '__main__':
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    city(random.Random(5)).write(folder, 'city')
    world(random.Random(9)).write(folder, 'world')

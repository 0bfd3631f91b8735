#!/usr/bin/env python3
"""Draws the buildings of the city as SVG files, each kind in the looks through which it grows.
    tools/draw_buildings.py assets/sprites/buildings
Seen from above at an angle: x goes down to the right, y down to the left, z up. Light comes from the left."""
import math, pathlib, random, sys


def mix(a, b, way):
    one, two = ([int(c[k:k + 2], 16) for k in (1, 3, 5)] for c in (a, b))
    return '#' + ''.join(f'{round(p + (q - p) * way):02x}' for p, q in zip(one, two))


def light(colour, by):
    return mix(colour, '#ffffff', by - 1) if by > 1 else mix('#0f0a12', colour, by)


LEFT, RIGHT, TOP = 1.0, 0.72, 1.16  # how much light falls on a side


class Drawing:
    def __init__(self, seed):
        self.parts, self.gradients = [], {}
        self.box_ = [1e9, 1e9, -1e9, -1e9]
        self.dice = random.Random(seed)

    def at(self, x, y, z=0):
        return x - y, (x + y) / 2 - z

    def seen(self, points):
        for x, y in points:
            b = self.box_
            self.box_ = [min(b[0], x), min(b[1], y), max(b[2], x), max(b[3], y)]

    def flat(self, points, fill, line=None, width=0.9, opacity=None, closed=True):
        """A shape of screen points."""
        self.seen(points)
        way = ' '.join(f'{x:.1f},{y:.1f}' for x, y in points)
        line = 'none' if line == '' else line or (light(fill, 0.55) if fill.startswith('#') else '#3a2c22')
        extra = f' opacity="{opacity}"' if opacity else ''
        self.parts.append(f'<poly{"gon" if closed else "line"} points="{way}" fill="{fill}" stroke="{line}" '
                          f'stroke-width="{width}" stroke-linejoin="round" stroke-linecap="round"{extra}/>')

    def shape(self, points, fill, **more):
        self.flat([self.at(*p) for p in points], fill, **more)

    def line(self, points, colour, width=1, opacity=None):
        self.flat([self.at(*p) for p in points], 'none', colour, width, opacity, closed=False)

    def ellipse(self, x, y, rx, ry, fill, line='none', width=0.9, opacity=None):
        self.seen([(x - rx, y - ry), (x + rx, y + ry)])
        extra = f' opacity="{opacity}"' if opacity else ''
        self.parts.append(f'<ellipse cx="{x:.1f}" cy="{y:.1f}" rx="{rx:.1f}" ry="{ry:.1f}" fill="{fill}" stroke="{line}" stroke-width="{width}"{extra}/>')

    def gradient(self, *colours):
        """From left to right."""
        if colours not in self.gradients:
            self.gradients[colours] = f'g{len(self.gradients)}'
        return f'url(#{self.gradients[colours]})'

    def round_gradient(self, colour):
        return self.gradient(light(colour, 0.9), light(colour, 1.12), light(colour, 0.92), light(colour, 0.58))

    def path(self, d, fill, line, width=0.9):
        self.parts.append(f'<path d="{d}" fill="{fill}" stroke="{line}" stroke-width="{width}" stroke-linejoin="round"/>')

    # Blocks -------------------------------------------------------------------------------------------------------
    def box(self, x, y, z, w, d, h, colour, top=None, courses=0, planks=0):
        X, Y, Z = x + w, y + d, z + h
        self.shape([(x, Y, z), (X, Y, z), (X, Y, Z), (x, Y, Z)], light(colour, LEFT))
        self.shape([(X, y, z), (X, Y, z), (X, Y, Z), (X, y, Z)], light(colour, RIGHT))
        self.shape([(x, y, Z), (X, y, Z), (X, Y, Z), (x, Y, Z)], top or light(colour, TOP))
        for k in range(1, courses):
            up = z + h * k / courses
            self.line([(x, Y, up), (X, Y, up), (X, y, up)], light(colour, 0.6), 0.5, 0.45)
            for _ in range(max(1, int(w / 9))):
                at = self.dice.uniform(x + 2, X - 4)
                self.line([(at, Y, up), (at, Y, up - h / courses)], light(colour, 0.6), 0.5, 0.45)
            for _ in range(max(1, int(d / 9))):
                at = self.dice.uniform(y + 2, Y - 4)
                self.line([(X, at, up), (X, at, up - h / courses)], light(colour, 0.5), 0.5, 0.45)
        for k in range(1, planks):
            self.line([(x + w * k / planks, Y, z), (x + w * k / planks, Y, Z)], light(colour, 0.6), 0.5, 0.6)
            self.line([(X, y + d * k / planks, z), (X, y + d * k / planks, Z)], light(colour, 0.5), 0.5, 0.6)

    def battlements(self, x, y, z, w, d, colour, size=4):
        def tooth(a, b):
            self.box(a, b, z, size, size, size, colour)
        across, along = max(2, round(w / (size * 1.9))), max(2, round(d / (size * 1.9)))
        xs = [x + (w - size) * k / (across - 1) for k in range(across)]
        ys = [y + (d - size) * k / (along - 1) for k in range(along)]
        for b in ys[:-1]:
            tooth(x, b)
        for a in xs[1:]:
            tooth(a, y)
        for a in xs:
            tooth(a, ys[-1])
        for b in ys[1:-1]:
            tooth(xs[-1], b)

    def gable(self, x, y, z, w, d, h, colour, wall, along='x', over=3, tiles=4):
        """A roof with its ridge along x or y."""
        X, Y = x + w, y + d
        if along == 'x':
            m = y + d / 2
            self.shape([(x - over, y - over, z - 1), (X + over, y - over, z - 1), (X + over, m, z + h), (x - over, m, z + h)], light(colour, 0.8))
            self.shape([(X, y, z), (X, Y, z), (X, m, z + h)], light(wall, RIGHT))
            slope = lambda u, v: (x - over + (w + 2 * over) * u, m + (d / 2 + over) * v, z + h - (h + 2) * v)
            self.shape([slope(0, 0), slope(1, 0), slope(1, 1), slope(0, 1)], light(colour, 1.02))
        else:
            m = x + w / 2
            self.shape([(x - over, y - over, z - 1), (x - over, Y + over, z - 1), (m, Y + over, z + h), (m, y - over, z + h)], light(colour, 1.05))
            self.shape([(x, Y, z), (X, Y, z), (m, Y, z + h)], light(wall, LEFT))
            slope = lambda u, v: (m + (w / 2 + over) * v, y - over + (d + 2 * over) * u, z + h - (h + 2) * v)
            self.shape([slope(0, 0), slope(1, 0), slope(1, 1), slope(0, 1)], light(colour, 0.76))
        shade = light(colour, 0.62 if along == 'x' else 0.5)
        for k in range(1, tiles):
            self.line([slope(0, k / tiles), slope(1, k / tiles)], shade, 0.6, 0.6)
        for k in range(tiles * 3):
            row, u = k % tiles, self.dice.uniform(0.04, 0.96)
            self.line([slope(u, row / tiles), slope(u, (row + 1) / tiles)], shade, 0.5, 0.45)
        self.line([slope(0, 0), slope(1, 0)], light(colour, 1.35), 1.6)

    def hip(self, x, y, z, w, d, h, colour, over=3, tiles=4, knob=None):
        x, y, w, d = x - over, y - over, w + 2 * over, d + 2 * over
        X, Y, top = x + w, y + d, (x + w / 2, y + d / 2, z + h)
        self.shape([(x, y, z), (X, y, z), top], light(colour, 0.9))
        self.shape([(x, y, z), (x, Y, z), top], light(colour, 1.12))
        self.shape([(x, Y, z), (X, Y, z), top], light(colour, 1.02))
        self.shape([(X, y, z), (X, Y, z), top], light(colour, 0.74))
        toward = lambda p, v: tuple(a + (b - a) * v for a, b in zip(p, top))
        for k in range(1, tiles):
            v = k / tiles
            self.line([toward((x, Y, z), v), toward((X, Y, z), v), toward((X, y, z), v)], light(colour, 0.58), 0.6, 0.55)
        self.line([toward((X, Y, z), 0), top], light(colour, 1.3), 1.1, 0.8)
        if knob:
            self.ball(*top, 2.2, knob)

    def tower(self, x, y, z, r, h, colour, courses=0):
        cx, cy = self.at(x, y, z)
        rx, ry = r * 1.414, r * 0.707
        self.seen([(cx - rx, cy - h - ry), (cx + rx, cy + ry)])
        self.path(f'M{cx - rx:.1f} {cy:.1f} A{rx:.1f} {ry:.1f} 0 0 0 {cx + rx:.1f} {cy:.1f} L{cx + rx:.1f} {cy - h:.1f} L{cx - rx:.1f} {cy - h:.1f} Z',
                  self.round_gradient(colour), light(colour, 0.5))
        for k in range(1, courses):
            up = cy - h * k / courses
            self.path(f'M{cx - rx:.1f} {up:.1f} A{rx:.1f} {ry:.1f} 0 0 0 {cx + rx:.1f} {up:.1f}', 'none', light(colour, 0.7), 0.5)
        self.ellipse(cx, cy - h, rx, ry, light(colour, TOP), light(colour, 0.5))

    def crown(self, x, y, z, r, colour, h=5, teeth=9):
        """Battlements of a round tower."""
        self.tower(x, y, z, r, h * 0.6, colour)
        cx, cy = self.at(x, y, z + h * 0.6)
        for k in range(teeth * 2):
            angle = math.pi * 2 * k / (teeth * 2)
            if k % 2 == 0:
                px, py = cx + r * 1.414 * math.cos(angle) * 0.93, cy + r * 0.707 * math.sin(angle) * 0.93
                shade = light(colour, 1.05 - 0.4 * (math.cos(angle) + 1) / 2)
                self.flat([(px - 1.6, py), (px + 1.6, py), (px + 1.6, py - h * 0.7), (px - 1.6, py - h * 0.7)], shade, width=0.6)

    def cone(self, x, y, z, r, h, colour, knob=None):
        cx, cy = self.at(x, y, z)
        rx, ry = r * 1.414, r * 0.707
        self.seen([(cx - rx, cy + ry), (cx + rx, cy - h)])
        self.path(f'M{cx - rx:.1f} {cy:.1f} A{rx:.1f} {ry:.1f} 0 0 0 {cx + rx:.1f} {cy:.1f} L{cx:.1f} {cy - h:.1f} Z', self.round_gradient(colour), light(colour, 0.5))
        for k in (0.3, 0.6):
            a, b, up = rx * (1 - k), ry * (1 - k), cy - h * k
            self.path(f'M{cx - a:.1f} {up:.1f} A{a:.1f} {b:.1f} 0 0 0 {cx + a:.1f} {up:.1f}', 'none', light(colour, 0.62), 0.6)
        if knob:
            self.ball(x, y, z + h, 2.2, knob)

    def dome(self, x, y, z, r, h, colour, knob=None, ribs=3):
        cx, cy = self.at(x, y, z)
        rx, ry = r * 1.414, r * 0.707
        self.seen([(cx - rx, cy + ry), (cx + rx, cy - h)])
        self.path(f'M{cx - rx:.1f} {cy:.1f} A{rx:.1f} {ry:.1f} 0 0 0 {cx + rx:.1f} {cy:.1f} C{cx + rx:.1f} {cy - h * .75:.1f} {cx + rx * .45:.1f} {cy - h:.1f} {cx:.1f} {cy - h:.1f} '
                  f'C{cx - rx * .45:.1f} {cy - h:.1f} {cx - rx:.1f} {cy - h * .75:.1f} {cx - rx:.1f} {cy:.1f} Z', self.round_gradient(colour), light(colour, 0.5))
        for k in range(ribs):
            a = rx * (k - (ribs - 1) / 2) / ribs * 1.6
            self.path(f'M{cx + a:.1f} {cy + ry * math.sqrt(max(0, 1 - (a / rx) ** 2)):.1f} Q{cx + a:.1f} {cy - h * .7:.1f} {cx:.1f} {cy - h:.1f}', 'none', light(colour, 0.66), 0.6)
        self.path(f'M{cx - rx * .62:.1f} {cy - h * .3:.1f} Q{cx - rx * .55:.1f} {cy - h * .72:.1f} {cx - rx * .2:.1f} {cy - h * .86:.1f}', 'none', light(colour, 1.55), 1.6)
        if knob:
            self.ball(x, y, z + h, 2.4, knob)

    def ball(self, x, y, z, r, colour):
        cx, cy = self.at(x, y, z)
        self.ellipse(cx, cy - r * .6, r, r, colour, light(colour, 0.5), 0.8)
        self.ellipse(cx - r * .3, cy - r, r * .35, r * .35, light(colour, 1.6))

    # On a wall: "L" is the side at the far y, "R" the one at the far x ----------------------------------------------
    def on(self, side, x, y, z):
        return (lambda u, v: (x + u, y, z + v)) if side == 'L' else (lambda u, v: (x, y - u, z + v))

    def arch(self, side, x, y, z, w, h, colour, frame=None):
        wall = self.on(side, x, y, z)
        ring = lambda grow: [wall(-w / 2 - grow, 0)] + [wall(-(w / 2 + grow) * math.cos(a), h - w / 2 + (w / 2 + grow) * math.sin(a))
                             for a in [math.pi * k / 8 for k in range(9)]] + [wall(w / 2 + grow, 0)]
        if frame:
            self.shape(ring(1.6), light(frame, 1.05 if side == 'L' else 0.8), width=0.7)
        self.shape(ring(0), colour, width=0.7)

    def window(self, side, x, y, z, w=5, h=7, glass='#ffd36b', frame='#5b432e'):
        wall = self.on(side, x, y, z)
        quad = lambda g: [wall(-w / 2 - g, -g), wall(w / 2 + g, -g), wall(w / 2 + g, h + g), wall(-w / 2 - g, h + g)]
        self.shape(quad(1), frame, width=0.5)
        self.shape(quad(0), glass, line='', width=0.4)
        self.line([wall(0, 0), wall(0, h)], frame, 0.7)
        self.line([wall(-w / 2, h / 2), wall(w / 2, h / 2)], frame, 0.7)

    def door(self, side, x, y, z, w=10, h=14, colour='#7a4a26', frame='#cdbb9a'):
        self.arch(side, x, y, z, w, h, light(colour, 1 if side == 'L' else 0.8), frame)
        wall = self.on(side, x, y, z)
        self.line([wall(0, 0), wall(0, h - 0.5)], light(colour, 0.55), 0.8)

    def shield(self, side, x, y, z, colour, size=7):
        wall = self.on(side, x, y, z)
        s = size / 2
        self.shape([wall(-s, s), wall(s, s), wall(s, -s * .2), wall(0, -s * 1.3), wall(-s, -s * .2)], colour, line='#f0d48a', width=1.1)

    def banner(self, side, x, y, z, colour, w=6, h=14):
        wall = self.on(side, x, y, z)
        self.shape([wall(-w / 2, 0), wall(w / 2, 0), wall(w / 2, -h), wall(0, -h + 3), wall(-w / 2, -h)], light(colour, 1 if side == 'L' else 0.82), line='#e8c671', width=0.8)

    # Things around buildings -----------------------------------------------------------------------------------------
    def flag(self, x, y, z, h, colour, wide=13):
        cx, cy = self.at(x, y, z)
        self.flat([(cx, cy), (cx, cy - h)], 'none', '#5a4630', 1.4, closed=False)
        self.flat([(cx, cy - h), (cx + wide * .5, cy - h + 1.6), (cx + wide, cy - h + .4), (cx + wide * .8, cy - h + 4.4), (cx + wide, cy - h + 8), (cx + wide * .5, cy - h + 9), (cx, cy - h + 7.6)], colour, width=0.8)
        self.ellipse(cx, cy - h, 1.4, 1.4, '#f4cf6a', '#7a5520', 0.6)

    def crate(self, x, y, z=0, s=9, colour='#b98449'):
        self.box(x, y, z, s, s, s, colour, planks=3)
        self.line([(x, y + s, z), (x + s, y + s, z + s)], light(colour, 0.65), 1)
        self.line([(x + s, y, z), (x + s, y + s, z + s)], light(colour, 0.5), 1)

    def barrel(self, x, y, z=0, r=3.6, h=10, colour='#a06b3a'):
        self.tower(x, y, z, r, h, colour)
        cx, cy = self.at(x, y, z)
        for k in (0.25, 0.72):
            self.path(f'M{cx - r * 1.414:.1f} {cy - h * k:.1f} A{r * 1.414:.1f} {r * .707:.1f} 0 0 0 {cx + r * 1.414:.1f} {cy - h * k:.1f}', 'none', '#4b4b52', 1.3)

    def gold(self, x, y, z=0, n=6):
        for k in range(n):
            row = int((math.sqrt(8 * k + 1) - 1) / 2)
            cx, cy = self.at(x, y, z)
            px = cx + (k - row * (row + 1) / 2 - row / 2) * 6.4
            self.ellipse(px, cy - (math.sqrt(2 * n) - row) * 2.6 + 5, 4, 2.3, '#d9961f', '#7d5210', 0.7)
            self.ellipse(px, cy - (math.sqrt(2 * n) - row) * 2.6 + 3.8, 4, 2.3, '#ffd450', '#7d5210', 0.7)

    def coin(self, side, x, y, z, r=6):
        wall = self.on(side, x, y, z)
        ring = lambda q: [wall(q * math.cos(a), q * math.sin(a)) for a in [math.pi * k / 10 for k in range(20)]]
        self.shape(ring(r), '#f2b93a', line='#7d5210', width=1)
        self.shape(ring(r * .72), '#ffdd7a', line='#b57d1c', width=0.7)
        self.shape([wall(-r * .16, -r * .45), wall(r * .16, -r * .45), wall(r * .16, r * .45), wall(-r * .16, r * .45)], '#b57d1c', line='', width=0.3)

    def tree(self, x, y, s=1.0, colour='#4f9a3c'):
        cx, cy = self.at(x, y)
        self.ellipse(cx + 2, cy, 8 * s, 3.6 * s, '#0d1a08', opacity=0.25)
        self.flat([(cx - 1.6 * s, cy), (cx + 1.6 * s, cy), (cx + 1.2 * s, cy - 9 * s), (cx - 1.2 * s, cy - 9 * s)], '#7a5231', width=0.7)
        for px, py, r, l in ((4, -12, 6, .78), (-4, -12, 6, 1), (0, -17, 7, 1.08)):
            self.ellipse(cx + px * s, cy + py * s, r * s, r * s * .92, light(colour, l), light(colour, .5), 0.8)
        self.ellipse(cx - 2 * s, cy - 19 * s, 3 * s, 2.2 * s, light(colour, 1.3))

    def pine(self, x, y, s=1.0, colour='#3f7a4a'):
        cx, cy = self.at(x, y)
        self.ellipse(cx + 2, cy, 7 * s, 3 * s, '#0d1a08', opacity=0.25)
        self.flat([(cx - 1.2 * s, cy), (cx + 1.2 * s, cy), (cx + 1.2 * s, cy - 5 * s), (cx - 1.2 * s, cy - 5 * s)], '#6b4a2e', width=0.7)
        for up, w in ((4, 8), (11, 6.4), (18, 4.6)):
            self.flat([(cx - w * s, cy - up * s), (cx + w * s, cy - up * s), (cx, cy - (up + 12) * s)], self.gradient(light(colour, 1.15), light(colour, .7)), light(colour, .5), 0.8)

    def smoke(self, x, y, z):
        cx, cy = self.at(x, y, z)
        for px, py, r, o in ((1, -3, 3.4, .75), (4, -9, 4.6, .6), (9, -16, 6, .42)):
            self.ellipse(cx + px, cy + py, r, r * .85, '#f1f1f1', opacity=o)

    def ground(self, size, colour='#a8916a', edge='#7d9a4c', stones=True):
        """The lot: grass around a yard."""
        far = size * 1.03
        self.flat([(-far, size * .5 + 5), (0, size * .5 - far / 2 + 5), (far, size * .5 + 5), (0, size * .5 + far / 2 + 5)], '#10200c', '', opacity=0.2)
        self.box(0, 0, -3, size, size, 3, edge, top=light(edge, 1.08))
        m = 4
        self.shape([(m, m, 0), (size - m, m, 0), (size - m, size - m, 0), (m, size - m, 0)], colour, line=light(colour, 0.75), width=0.8)
        if stones:
            for _ in range(int(size / 3)):
                a, b, w = self.dice.uniform(m + 2, size - m - 8), self.dice.uniform(m + 2, size - m - 6), self.dice.uniform(3, 6)
                self.shape([(a, b, 0), (a + w, b, 0), (a + w, b + 3, 0), (a, b + 3, 0)], light(colour, self.dice.choice((.9, 1.08))), line='', width=0.3)

    def write(self, path):
        pad = 2
        x0, y0, x1, y1 = self.box_
        # The same room left and right of the lot's middle, so that every look of a kind stands on the same spot.
        half = max(-x0, x1) + pad
        width, height = math.ceil(half * 2), math.ceil(y1 - y0 + 2 * pad)
        defs = ''
        for colours, name in self.gradients.items():
            stops = ''.join(f'<stop offset="{round(100 * k / (len(colours) - 1))}%" stop-color="{c}"/>' for k, c in enumerate(colours))
            defs += f'<linearGradient id="{name}" x1="0%" y1="0%" x2="100%" y2="0%">{stops}</linearGradient>\n'
        body = '\n'.join(self.parts)
        path.write_text(f'<svg xmlns="http://www.w3.org/2000/svg" width="{round(width * .8)}" height="{round(height * .8)}" viewBox="0 0 {width} {height}">\n'
                        f'<defs>\n{defs}</defs>\n<g transform="translate({width / 2:.1f} {pad - y0:.1f})">\n{body}\n</g>\n</svg>\n')


STONE, SAND, BRICK, WOOD, MARBLE = '#b9b4ab', '#dcc79a', '#c47a56', '#b07c49', '#ece6d8'
RED, BLUE, SLATE, THATCH, GOLD, GREEN, PURPLE = '#c8483a', '#3d74c4', '#5f6f8c', '#d0a850', '#f0bb3c', '#3f9a77', '#6b4aa0'


def palace(d, n):
    size = 84 + 6 * n
    wall = [SAND, SAND, STONE, STONE, MARBLE, MARBLE][n - 1]
    roof = [THATCH, RED, RED, BLUE, BLUE, '#5b3fb0'][n - 1]
    d.ground(size, '#c2ac83')
    high, r = 20 + 3 * n, 6 + n * .5
    a, b = 12, size - 12
    def corner(x, y, grow=0):
        d.tower(x, y, 0, r, high + 8 + grow, wall, courses=6)
        if n == 1:
            d.crown(x, y, high + 8, r + .8, wall)
        else:
            d.crown(x, y, high + 8 + grow, r + 1, wall, 3)
            d.cone(x, y, high + 12 + grow, r + 1.4, 15 + n * 1.5, roof, GOLD)
    corner(a, a, 6)
    keep = size * .40
    k0 = (size - keep) / 2 - 5
    def wing(x, y, w, dd):
        d.box(x, y, 0, w, dd, high, wall, courses=5)
        d.battlements(x, y, high, w, dd, wall, 3.6)
    wing(a, a - 4, b - a, 9)
    corner(b, a)
    wing(a - 4, a, 9, b - a)
    top = high + 10 + n * 5
    d.box(k0, k0, 0, keep, keep, top, light(wall, 1.06), courses=8)
    for u in (.28, .72):
        d.window('L', k0 + keep * u, k0 + keep, top - 14, 5, 8)
        d.window('R', k0 + keep, k0 + keep - keep * u + 0, top - 14, 5, 8)
    if n < 4:
        d.battlements(k0, k0, top, keep, keep, wall, 4)
        if n > 1:
            d.hip(k0 + 5, k0 + 5, top + 2, keep - 10, keep - 10, 20 + 3 * n, roof, 1, 5, GOLD)
            d.flag(k0 + keep / 2, k0 + keep / 2, top + 20 + 3 * n, 16, RED)
        else:
            d.flag(k0 + keep / 2, k0 + keep / 2, top, 22, RED)
    else:
        d.hip(k0, k0, top, keep, keep, 16, roof, 3, 4)
        c = k0 + keep / 2
        d.tower(c, c, top + 6, keep * .22, 14, MARBLE, 3)
        d.dome(c, c, top + 20, keep * .25, 17 + n, GOLD, GOLD)
        d.flag(c, c, top + 37 + n, 15, RED if n < 6 else PURPLE)
    corner(a, b)
    front = b - 5
    wing(a + 6, front, b - a - 10, 9)
    wing(front, a + 6, 9, b - a - 10)
    if n >= 3:
        for side, p in (('L', (size * .32, front + 9)), ('R', (front + 9, size * .36))):
            d.banner(side, *p, high - 4, RED if n < 5 else '#5b3fb0')
            d.banner(side, *(p[0] + (size * .36 if side == 'L' else 0), p[1] + (size * .32 if side == 'R' else 0)), high - 4, RED if n < 5 else '#5b3fb0')
    d.door('L', size / 2, front + 9, 0, 13, 17, '#6e4222', light(wall, 1.1))
    corner(b, b, 2)


def bank(d, n):
    size = 72 + 4 * n
    d.ground(size, '#cfc3a5')
    wall, roof = [SAND, MARBLE, MARBLE, MARBLE][n - 1], [RED, BLUE, GREEN, GOLD][n - 1]
    m, h = 13, 24 + 3 * n
    w = size - 2 * m
    d.box(m - 4, m - 4, 0, w + 8, w + 8, 3, light(wall, .95))
    d.box(m - 1, m - 1, 3, w + 2, w + 2, 3, light(wall, 1.02))
    d.box(m + 5, m + 5, 6, w - 10, w - 10, h, light(wall, .82))
    d.arch('L', size / 2, size - m - 5, 6, 11, 18, '#5b3a20', '#f0d48a')
    d.window('R', size - m - 5, size / 2 + 3, 16, 6, 9)
    posts = 4
    for k in range(posts):
        d.tower(size - m - 2, m + 2 + (w - 4) * k / (posts - 1), 6, 2.1, h, light(wall, 1.05))
    for k in range(posts):
        d.tower(m + 2 + (w - 4) * k / (posts - 1), size - m - 2, 6, 2.1, h, light(wall, 1.05))
    d.box(m - 2, m - 2, h + 6, w + 4, w + 4, 5, light(wall, 1.02), courses=2)
    if n < 3:
        d.gable(m - 2, m - 2, h + 11, w + 4, w + 4, 20, roof, light(wall, 1.05), 'y', 2, 5)
        d.coin('L', size / 2, size - m + 2, h + 18, 6)
    else:
        d.hip(m - 2, m - 2, h + 11, w + 4, w + 4, 11, light(wall, .95), 1, 3)
        d.tower(size / 2, size / 2, h + 16, w * .24, 9, wall, 2)
        d.dome(size / 2, size / 2, h + 25, w * .27, 20, roof, GOLD)
        d.coin('L', size / 2, size - m + 2, h + 8.5, 6)
    for k in range(n):
        d.gold(size - 7, 14 + k * 15, 0, 3 + n)


def treasury(d, n):
    size = 70 + 4 * n
    d.ground(size, '#b8a98c')
    wall, roof = [STONE, STONE, '#9fa9b8', '#c9c2d6', MARBLE][n - 1], [SLATE, RED, BLUE, PURPLE, GOLD][n - 1]
    m, h = 14, 22 + 3 * n
    w = size - 2 * m
    d.box(m, m, 0, w, w, h, wall, courses=6)
    for x, y in ((m, m + w), (m + w, m), (m + w, m + w)):
        d.box(x - 4, y - 4, 0, 8, 8, h + 2, light(wall, .9), courses=6)
    c = size / 2
    wall_at = d.on('L', c, size - m, 0)
    ring = lambda r: [wall_at(r * math.cos(a), 13 + r * math.sin(a)) for a in [math.pi * k / 12 for k in range(24)]]
    d.shape(ring(11.5), '#6b5330', width=1)
    d.shape(ring(10), '#e3ad3c', width=.8)
    d.shape(ring(7.4), '#c98f26', width=.7)
    for k in range(6):
        a = math.pi * k / 3
        d.line([wall_at(0, 13), wall_at(7.4 * math.cos(a), 13 + 7.4 * math.sin(a))], '#7d5210', 1.3)
    d.shape(ring(2.6), '#ffe08a', width=.8)
    d.window('R', size - m, c, 9, 7, 9, '#6b7a95', '#474b57')
    d.hip(m - 3, m - 3, h + 1, w + 6, w + 6, 16 + 2 * n, roof, 2, 5, GOLD)
    if n >= 3:
        d.flag(c, c, h + 18 + 2 * n, 14, GOLD if n == 5 else RED)
    for k in range(n + 1):
        d.gold(size - 7, size - 12 - 12 * k, 0, min(10, 3 + 2 * n - (k % 2) * 2))


def factory(d, n):
    size = 74 + 3 * n
    d.ground(size, '#a39a8c')
    wall, roof = [WOOD, WOOD, BRICK, BRICK, '#b56a50', '#8f98a8'][n - 1], [THATCH, RED, SLATE, SLATE, GREEN, BLUE][n - 1]
    m, h = 11, 18 + 2 * n
    w = size - 2 * m
    chimneys = 1 + n // 2
    for k in range(chimneys):
        x = m + 8 + k * 15
        d.tower(x, m + 6, 0, 3.6, h + 26 + 3 * n - 4 * k, BRICK, 8)
        d.tower(x, m + 6, h + 26 + 3 * n - 4 * k, 4.4, 3, light(BRICK, .8))
        d.smoke(x, m + 6, h + 30 + 3 * n - 4 * k)
    d.box(m, m + 10, 0, w, w - 14, h, wall, courses=0 if n < 3 else 5, planks=8 if n < 3 else 0)
    if n < 3:
        d.gable(m, m + 10, h, w, w - 14, 16, roof, wall, 'x', 3)
    else:
        bays = 3
        for k in range(bays):
            x, part = m + w * k / bays, w / bays
            y0, y1 = m + 10, size - m - 4
            d.shape([(x, y1, h), (x + part, y1, h), (x + part, y1, h + 12)], light(wall, LEFT))
            d.shape([(x, y0, h), (x, y1, h), (x + part, y1, h + 12), (x + part, y0, h + 12)], light(roof, 1.1))
            d.shape([(x + part, y0, h), (x + part, y1, h), (x + part, y1, h + 12), (x + part, y0, h + 12)], '#9fd0e6')
            for q in (.25, .5, .75):
                d.line([(x + part, y0 + (y1 - y0) * q, h), (x + part, y0 + (y1 - y0) * q, h + 12)], '#4d5a6b', .8)
    front = size - m - 4
    d.shape([(m + w * .2, front, 0), (m + w * .5, front, 0), (m + w * .5, front, 14), (m + w * .2, front, 14)], '#5d4229')
    for q in (.3, .4):
        d.line([(m + w * q, front, 0), (m + w * q, front, 14)], '#3d2a19', .8)
    gear = d.on('L', m + w * .75, front, h * .55)
    teeth = [gear((6.6 if k % 2 else 5) * math.cos(a), (6.6 if k % 2 else 5) * math.sin(a)) for k, a in ((k, math.pi * (k + (.25 if j else -.25)) / 8) for k in range(16) for j in (0, 1))]
    d.shape(teeth, '#d8b04c', width=.9)
    d.shape([gear(2 * math.cos(a), 2 * math.sin(a)) for a in [math.pi * k / 6 for k in range(12)]], '#5d4229', width=.7)
    d.window('R', size - m, size - m - 14, 8, 7, 7)
    d.window('R', size - m, size - m - 30, 8, 7, 7)
    for k in range(1 + n):
        row, up = k % 4, k // 4
        d.box(size - 10, 12 + row * 13 + up * 6, up * 5, 6, 10, 5, '#9aa7ba')


def warehouse(d, n):
    size = 70 + 4 * n
    d.ground(size, '#b79f76')
    wall, roof = [WOOD, WOOD, '#c08a52', BRICK, BRICK, STONE][n - 1], [THATCH, RED, GREEN, SLATE, BLUE, '#8b5a34'][n - 1]
    m, h = 12, 19 + 2.4 * n
    w = size - 2 * m
    stone = n > 3
    d.box(m, m, 0, w, w - 4, h, wall, courses=5 if stone else 0, planks=0 if stone else 9)
    d.gable(m, m, h, w, w - 4, 20 + n, roof, wall, 'y', 3, 6)
    y = size - m - 4
    c = size / 2
    d.shape([(c - 11, y, 0), (c + 11, y, 0), (c + 11, y, 18), (c - 11, y, 18)], '#8b5a2f', line='#f0dcb0', width=1.4)
    for a, b in ((-11, 0), (0, 11)):
        d.line([(c + a, y, 0), (c + b, y, 18)], '#5f3b1c', 1.1)
        d.line([(c + a, y, 18), (c + b, y, 0)], '#5f3b1c', 1.1)
    d.line([(c, y, 0), (c, y, 18)], '#3d2512', 1)
    d.window('L', c, y, h + 4, 7, 6, '#4d3a28')
    for k in range(2):
        d.window('R', size - m, size - m - 14 - 18 * k, 9, 6, 7)
    if n >= 5:
        d.box(m + w * .5 - 4, m + 8, h + 16 + n, 8, 8, 12, light(wall, 1.05))
        d.hip(m + w * .5 - 4, m + 8, h + 28 + n, 8, 8, 9, roof, 2, 2, GOLD)
    for k in range(n):
        d.crate(size - 11, 8 + k * 10.5, 0, 8.5)
    for k in range(n // 2):
        d.crate(size - 11, 13 + k * 11, 8.5, 8)
    d.barrel(12, size - 7)
    if n > 2:
        d.barrel(20, size - 7)


def barrack(d, n):
    size = 78 + 4 * n
    d.ground(size, '#b99a6c')
    wall, roof = [WOOD, '#c08a52', STONE, STONE, '#c9b79a', '#a9b2c2'][n - 1], [THATCH, RED, RED, '#a3322b', '#a3322b', '#7c2430'][n - 1]
    m, h = 12, 18 + 2 * n
    w, deep = size - 2 * m, (size - 2 * m) * .56
    stone = n > 2
    if n >= 3:
        d.tower(m + 3, m + 3, 0, 7, h + 18 + n, wall, 7)
        d.crown(m + 3, m + 3, h + 18 + n, 8, wall, 4)
        d.flag(m + 3, m + 3, h + 20 + n, 17, RED)
    d.box(m, m, 0, w, deep, h, wall, courses=5 if stone else 0, planks=0 if stone else 9)
    y = m + deep
    for k in range(3):
        x = m + w * (.2 + .3 * k)
        if k == 1:
            d.door('L', x, y, 0, 11, 15)
        else:
            d.shield('L', x, y, h * .6, [RED, BLUE, RED][k], 8)
    d.gable(m, m, h, w, deep, 17 + n, roof, wall, 'x', 3, 5)
    d.window('R', size - m, m + deep / 2 + 0, h * .4, 6, 8)
    if n >= 5:
        d.tower(size - m - 2, m + 3, 0, 7, h + 16 + n, wall, 7)
        d.cone(size - m - 2, m + 3, h + 16 + n, 8.6, 18, roof, GOLD)
    # the yard: weapon racks and straw figures
    for k in range(1 + n // 2):
        x = m + 8 + k * 16
        d.line([(x, size - 16, 0), (x, size - 16, 17)], '#6b4a2e', 2)
        d.line([(x - 5, size - 16, 12), (x + 5, size - 16, 12)], '#6b4a2e', 2)
        cx, cy = d.at(x, size - 16, 11)
        d.ellipse(cx, cy, 4, 5.4, '#dcb765', '#80602a', .8)
        d.ellipse(cx, cy - 8, 2.9, 2.9, '#e9ca80', '#80602a', .8)
    for k in range(3):
        x = size - 16
        d.line([(x, m + deep + 8 + k * 5, 0), (x + 1, m + deep + 8 + k * 5, 20)], '#5d4630', 1.3)
        cx, cy = d.at(x + 1, m + deep + 8 + k * 5, 20)
        d.flat([(cx - 1.8, cy), (cx + 1.8, cy), (cx, cy - 6)], '#dfe6ee', '#4d5563', .7)


def camp(d, n):
    size = 76 + 4 * n
    d.ground(size, '#b3a06c', stones=False)
    cloth = [['#e6d7b0'], ['#e6d7b0', RED], [RED, '#f0e6cf'], [BLUE, '#f0e6cf'], ['#5b3fb0', GOLD]][n - 1]
    def stakes(points):
        for x, y in points:
            cx, cy = d.at(x, y)
            d.flat([(cx - 1.9, cy), (cx + 1.9, cy), (cx + 1.9, cy - 11), (cx, cy - 14.5), (cx - 1.9, cy - 11)], WOOD, width=.7)
    if n >= 2:
        stakes([(5, 5 + k * 3.4) for k in range(int((size - 10) / 3.4))][::-1])
        stakes([(5 + k * 3.4, 5) for k in range(int((size - 10) / 3.4))])
    def tent(x, y, r, h, k):
        main, other = cloth[k % len(cloth)], cloth[(k + 1) % len(cloth)]
        cx, cy = d.at(x, y)
        rx, ry = r * 1.414, r * .707
        d.ellipse(cx + 3, cy + 1, rx * 1.08, ry * 1.1, '#1c1a08', opacity=.25)
        edge = [(cx + rx * math.cos(a), cy + ry * math.sin(a)) for a in [math.pi * q / 6 for q in range(7)]]
        for q in range(6):
            colour = main if q % 2 else other
            d.flat([edge[q], edge[q + 1], (cx, cy - h)], light(colour, .66 + .08 * q), width=.8)
        d.flat([(cx - r * .5, cy + ry * .92), (cx + r * .05, cy + ry), (cx - r * .12, cy - h * .38)], '#3f2c1c', width=.7)
        d.flag(x, y, h, 10, RED if k % 2 else GOLD, 9)
    d_size = 14 + n
    spots = [(.3, .3), (.72, .3), (.3, .74), (.5, .2), (.18, .52)][:2 + n // 2 + (n > 3)]
    for k, (u, v) in sorted(enumerate(spots), key=lambda s: s[1][0] + s[1][1]):
        tent(size * u, size * v, d_size * (1.15 if k == 0 else .92), 30 + 2 * n, k)
    cx, cy = d.at(size * .68, size * .7)
    for a in range(8):
        d.ellipse(cx + 7.5 * math.cos(a * math.pi / 4), cy + 3.8 * math.sin(a * math.pi / 4), 2.2, 1.6, '#8d8a84', '#55524c', .7)
    d.flat([(cx - 5, cy + 1), (cx + 5, cy + 1), (cx + 3.4, cy - 6), (cx + 1.2, cy - 4), (cx, cy - 13), (cx - 1.8, cy - 5), (cx - 4, cy - 7)], '#f28a2c', '#a8430f', .8)
    d.flat([(cx - 2.6, cy + .6), (cx + 2.6, cy + .6), (cx + .6, cy - 7), (cx - 1, cy - 3)], '#ffdf6b', '', .4)
    if n >= 3:
        stakes([(5 + k * 3.4, size - 5) for k in range(int(size * .3 / 3.4))])
        stakes([(size - 5, 5 + k * 3.4) for k in range(int(size * .4 / 3.4))][::1])


def lab(d, n):
    size = 74 + 5 * n
    d.ground(size, '#b9b3a8')
    wall, roof = [SAND, MARBLE, MARBLE, '#d9e2ee'][n - 1], [GREEN, '#2f8f9c', BLUE, PURPLE][n - 1]
    c, r, h = size / 2, size * .25, 24 + 4 * n
    if n >= 2:
        d.box(10, c - 14, 0, 20, 26, h * .62, wall, courses=4)
        d.gable(10, c - 14, h * .62, 20, 26, 11, roof, wall, 'y', 2)
    if n >= 3:
        d.box(c - 12, 10, 0, 24, 20, h * .62, wall, courses=4)
        d.gable(c - 12, 10, h * .62, 24, 20, 11, roof, wall, 'x', 2)
    d.tower(c, c, 0, r + 3, 4, light(wall, .9))
    d.tower(c, c, 4, r, h, wall, 6)
    cx, cy = d.at(c, c, 0)
    for k in (-.62, 0, .62):
        x = cx + r * 1.414 * k
        y = cy + r * .707 * math.sqrt(1 - k * k)
        if k:
            d.flat([(x - 3, y - 13), (x + 3, y - 13), (x + 3, y - 23), (x, y - 27), (x - 3, y - 23)], '#8fe0e8', '#5b432e', 1)
        else:
            d.flat([(x - 6, y - 4), (x + 6, y - 4), (x + 6, y - 15), (x, y - 21), (x - 6, y - 15)], '#7a4a26', '#f0d48a', 1.3)
    d.tower(c, c, h + 4, r + 2, 3, light(wall, 1.05))
    d.dome(c, c, h + 7, r, r * 1.5, roof, None, 5)
    # the telescope looks out of the dome
    tx, ty = d.at(c, c, h + 7 + r * .9)
    d.flat([(tx - 2, ty - 4), (tx + 3, ty + 1), (tx + 21 + n, ty - 15 - n), (tx + 15 + n, ty - 21 - n)], d.gradient('#ffe6a0', '#c58a2a'), '#6b4514', 1)
    d.ellipse(tx + 18 + n, ty - 18 - n, 4.6, 2.6, '#bfefff', '#6b4514', 1)
    if n >= 2:
        fx, fy = d.at(size - 10, size * .55)
        d.flat([(fx - 6, fy), (fx + 6, fy), (fx + 2, fy - 9), (fx + 2, fy - 14), (fx - 2, fy - 14), (fx - 2, fy - 9)], '#7fe07a' if n < 4 else '#d08bf0', '#3d5a6b', 1)
    if n == 4:
        d.ball(c, c, h + 7 + r * 1.5 + 6, 5, '#8fe0ff')
    for k in range(n):
        d.box(10 + k * 8, size - 12, 0, 7, 6, 3 + k % 2 * 2, [RED, BLUE, GOLD, GREEN][k])


def suite(d, n):
    size = 68 + 5 * n
    d.ground(size, '#7f7a88', edge='#5f7f52')
    wall, roof = ['#7d7482', '#6d6a80', '#5b5f7c', '#4b4a68'][n - 1], ['#4a3a63', '#53397a', '#3d3357', '#2f2850'][n - 1]
    m, h = 15, 26 + 4 * n
    w = size - 2 * m
    if n >= 2:
        d.tower(m + 2, m + 2, 0, 7, h + 22 + 3 * n, wall, 9)
        d.cone(m + 2, m + 2, h + 22 + 3 * n, 9, 22, roof, '#b58cf0')
    d.box(m, m, 0, w, w - 3, h, wall, courses=7)
    y, c = size - m - 3, size / 2
    d.door('L', c, y, 0, 11, 16, '#2d2338', '#9a86b8')
    glow = '#c9ff7a'
    d.window('L', c - w * .32, y, h - 13, 5, 8, glow, '#2d2338')
    d.window('L', c + w * .32, y, h - 13, 5, 8, glow, '#2d2338')
    d.window('R', size - m, c + 4, h - 14, 5, 8, glow, '#2d2338')
    d.gable(m, m, h, w, w - 3, 24 + 2 * n, roof, wall, 'y', 4, 6)
    eye = d.on('L', c, y, h + 7)
    d.shape([eye(-6, 0), eye(-3, 2.6), eye(0, 3.5), eye(3, 2.6), eye(6, 0), eye(3, -2.6), eye(0, -3.5), eye(-3, -2.6)], '#f4ecd6', line='#1d1626', width=1)
    d.shape([eye(2 * math.cos(a), 2.2 * math.sin(a)) for a in [math.pi * k / 6 for k in range(12)]], '#8a3fd0', width=.7)
    if n >= 3:
        d.tower(size - m, size - m - 2, 0, 5.5, h + 6, wall, 6)
        d.cone(size - m, size - m - 2, h + 6, 7.4, 20, roof, '#b58cf0')
    if n >= 4:
        d.flag(m + 2, m + 2, h + 44 + 3 * n, 14, PURPLE)
    d.pine(8, size - 8, .8, '#3b5a4c')
    if n > 1:
        d.pine(size - 8, 9, .9, '#3b5a4c')


def cemetery(d, n):
    size = 72 + 4 * n
    d.ground(size, '#7f9a5e', edge='#6b8748', stones=False)
    stone = ['#a7a9a8', '#b4b6b8', '#bfc2c8', '#cfcfd6', '#e2dfe8'][n - 1]
    m = 10
    w = 24 + 4 * n
    d.pine(m - 2, size * .62, 1, '#3f6a50')
    h = 16 + 3 * n
    d.box(m, m, 0, w + 4, w + 4, 3, light(stone, .9))
    d.box(m + 2, m + 2, 3, w, w, h, stone, courses=5)
    c = m + 2 + w / 2
    d.arch('L', c, m + 2 + w, 3, 10, 15, '#2c2a33', light(stone, 1.1))
    if n < 3:
        d.gable(m + 2, m + 2, h + 3, w, w, 12 + n, SLATE, stone, 'y', 2.5)
        d.ball(c, m + 4 + w, h + 16 + n, 2.6, '#c9ccd4')
    else:
        d.box(m, m, h + 3, w + 4, w + 4, 3, light(stone, 1.05))
        d.dome(c, c, h + 6, w * .36, 18 + n, ['#5f7f8c', '#5f6f8c', PURPLE][n - 3], GOLD)
    if n >= 4:
        for x, y in ((m + 2, m + w + 2), (m + w + 2, m + 2), (m + w + 2, m + w + 2)):
            d.box(x - 3, y - 3, 3, 6, 6, h + 4, light(stone, .95))
            d.ball(x, y, h + 9, 2.6, GOLD)
    graves = [(w + 22, 14), (w + 22, 30), (18, w + 24), (34, w + 24), (w + 24, 46), (50, w + 24), (w + 22, w + 22)]
    for k, (x, y) in sorted(enumerate(graves[:2 + n]), key=lambda g: sum(g[1])):
        if x > size - 6 or y > size - 6:
            continue
        gx, gy = d.at(x, y)
        d.ellipse(gx + 1, gy + 1, 7, 3.2, '#5a7040')
        if k % 2:
            d.flat([(gx - 3.4, gy), (gx + 3.4, gy), (gx + 2.2, gy - 13), (gx, gy - 16), (gx - 2.2, gy - 13)], stone, '#55565c', .9)
        else:
            d.flat([(gx - 4, gy), (gx + 4, gy), (gx + 4, gy - 9), (gx + 2.6, gy - 12), (gx, gy - 13), (gx - 2.6, gy - 12), (gx - 4, gy - 9)], stone, '#55565c', .9)
            d.flat([(gx - 2, gy - 7), (gx + 2, gy - 7)], 'none', '#6b6c73', .9, closed=False)
    d.pine(size - 8, size - 12, .85, '#3f6a50')


def ministry(d, n):
    size = 78 + 6 * n
    d.ground(size, '#c9bfa4')
    wall, roof = [SAND, MARBLE, '#f4efe4'][n - 1], [RED, '#2f8f9c', BLUE][n - 1]
    m, h = 13, 26 + 5 * n
    w = size - 2 * m
    d.box(m - 3, m - 3, 0, w + 6, w, 3, light(wall, .92))
    d.box(m, m, 3, w, w - 8, h, wall, courses=2)
    y = size - m - 8
    for k in range(5):
        x = m + w * (.1 + .2 * k)
        if k != 2:
            d.window('L', x, y, 9, 5, 8, '#9fd8ee')
        d.window('L', x, y, h - 11, 5, 8, '#9fd8ee')
    for k in range(3):
        d.window('R', size - m, m + (w - 8) * (.2 + .3 * k), h - 11, 5, 8, '#7fb8d0')
        d.window('R', size - m, m + (w - 8) * (.2 + .3 * k), 9, 5, 8, '#7fb8d0')
    d.hip(m - 1, m - 1, h + 3, w + 2, w - 6, 15, roof, 2, 4)
    c = size / 2
    if n >= 2:
        d.tower(c, c - 4, h + 10, w * .15, 10, wall, 2)
        d.dome(c, c - 4, h + 20, w * .17, 15, roof, GOLD)
    # a porch with the flags of friends before it
    d.box(c - 11, y, 0, 22, 8, 3, light(wall, 1.02))
    d.arch('L', c, y, 3, 9, 14, '#6e4222', '#f0d48a')
    for x in (c - 9, c + 9):
        d.tower(x, y + 6, 3, 1.7, 16, '#ffffff')
    d.box(c - 12, y - 1, 19, 24, 10, 3, wall)
    d.gable(c - 12, y - 1, 22, 24, 10, 7, roof, wall, 'y', 1, 2)
    colours = [RED, BLUE, GOLD, GREEN, PURPLE, '#f0f0f0']
    for k in range(2 + 2 * n if n < 3 else 6):
        left = k % 2 == 0
        x = c - 17 - 6 * (k // 2) * 1.3 if left else c + 17 + 6 * (k // 2) * 1.3
        if 6 < x < size - 6:
            d.flag(x, size - 9, 0, 24, colours[k], 10)


def tower_house(d, n):
    size = 64 + 4 * n
    d.ground(size, '#a9a58f')
    wall = [WOOD, WOOD, STONE, STONE, '#9fa9b8', '#d9e2ee'][n - 1]
    roof = [THATCH, RED, RED, BLUE, SLATE, '#2f8f9c'][n - 1]
    c, h = size * .45, 40 + 6 * n
    side = 15 + n
    d.box(size * .55, 9, 0, size * .34, size * .5, 14, light(wall, .97), courses=4 if n > 2 else 0, planks=0 if n > 2 else 7)
    d.gable(size * .55, 9, 14, size * .34, size * .5, 11, roof, wall, 'y', 2)
    if n <= 2:
        for x, y in ((c - side / 2, c - side / 2), (c + side / 2, c - side / 2), (c - side / 2, c + side / 2), (c + side / 2, c + side / 2)):
            d.line([(x, y, 0), (x, y, h)], '#7a5431', 3)
        for up in range(0, int(h) - 8, 14):
            a, b = c - side / 2, c + side / 2
            d.line([(a, b, up), (b, b, up + 13)], '#93683e', 1.6)
            d.line([(b, b, up), (b, a, up + 13)], '#6b4a2e', 1.6)
    else:
        d.box(c - side / 2, c - side / 2, 0, side, side, h, wall, courses=9)
        d.door('L', c, c + side / 2, 0, 8, 13)
        d.window('L', c, c + side / 2, h * .55, 4, 7)
        d.window('R', c + side / 2, c, h * .55, 4, 7)
    d.box(c - side / 2 - 4, c - side / 2 - 4, h, side + 8, side + 8, 10, light(wall, 1.05), planks=5 if n < 3 else 0, courses=3 if n > 2 else 0)
    d.shape([(c - 6, c + side / 2 + 4, h + 3), (c + 6, c + side / 2 + 4, h + 3), (c + 6, c + side / 2 + 4, h + 8), (c - 6, c + side / 2 + 4, h + 8)], '#ffd36b', line='#5b432e')
    d.hip(c - side / 2 - 4, c - side / 2 - 4, h + 10, side + 8, side + 8, 17, roof, 3, 4, GOLD)
    tx, ty = d.at(c + side / 2 + 4, c, h + 6)
    d.flat([(tx, ty + 2), (tx - 1, ty - 3), (tx + 15, ty - 6), (tx + 17, ty + 1)], d.gradient('#ffe6a0', '#c58a2a'), '#6b4514', .9)
    px, py = d.at(c, c, h + 28)
    if n >= 5:
        d.flat([(px, py), (px, py - 20)], 'none', '#49505e', 1.6, closed=False)
        for k in range(1, n - 2):
            d.path(f'M{px - 4 * k:.1f} {py - 20 - 3 * k:.1f} Q{px:.1f} {py - 26 - 6 * k:.1f} {px + 4 * k:.1f} {py - 20 - 3 * k:.1f}', 'none', '#6fd0ff', 1.5)
        d.seen([(px - 12, py - 44)])
        d.ellipse(px, py - 20, 2.2, 2.2, '#ff6b5b', '#7a1f16', .8)
    else:
        d.flag(c, c, h + 26, 15, BLUE if n > 2 else RED)
    d.tree(size - 10, size - 12, .8)
    if n > 1:
        d.barrel(9, size - 12)


def village(d, n):
    size = 84
    d.ground(size, '#a8b06a', stones=False)
    d.line([(0, 46, 0), (46, 46, 0), (46, 84, 0)], '#cdb485', 7)
    for x, y, w, dd, roof in ((12, 12, 24, 20, RED), (56, 10, 18, 24, THATCH), (10, 56, 24, 18, BLUE), (58, 56, 18, 16, RED)):
        d.box(x, y, 0, w, dd, 13, SAND, planks=4)
        along = 'x' if w > dd else 'y'
        d.gable(x, y, 13, w, dd, 11, roof, SAND, along, 2.5, 3)
        d.door('L', x + w / 2, y + dd, 0, 6, 9)
        d.window('R', x + w, y + dd / 2, 4, 4, 5)
    d.tree(47, 20, .9)
    d.tree(40, 72, .8)


def mine(d, n):
    size = 84
    d.ground(size, '#9c8f7d')
    rock = '#8d8f96'
    for points, by in ((((4, 4, 0), (60, 4, 0), (40, 22, 48), (20, 14, 44)), .8), (((4, 4, 0), (4, 62, 0), (14, 40, 40), (20, 14, 44)), 1.15),
                       (((4, 62, 0), (52, 52, 0), (44, 40, 30), (14, 40, 40)), 1.0), (((52, 52, 0), (60, 4, 0), (40, 22, 48), (44, 40, 30)), .68), (((14, 40, 40), (44, 40, 30), (40, 22, 48), (20, 14, 44)), 1.3)):
        d.shape(points, light(rock, by))
    d.arch('L', 30, 58, 0, 18, 20, '#241c18', '#8b5a34')
    for y in (62, 70, 78):
        d.line([(24, y, 0), (36, y, 0)], '#5f452e', 2)
    d.line([(26, 57, 0), (26, 82, 0)], '#6b717d', 1.4)
    d.line([(34, 57, 0), (34, 82, 0)], '#6b717d', 1.4)
    d.box(24, 66, 2, 12, 12, 7, '#7d6a58')
    d.gold(31, 70, 10, 3)
    d.crate(64, 40, 0, 10)
    d.crate(66, 56, 0, 8)
    d.pine(74, 14, .9)


KINDS = {'palace': (palace, 6), 'evolutionLab': (lab, 4), 'bank': (bank, 4), 'treasury': (treasury, 5), 'factory': (factory, 6), 'warehouse': (warehouse, 6),
         'barrack': (barrack, 6), 'camp': (camp, 5), 'blackSuite': (suite, 4), 'cemetery': (cemetery, 5), 'foreignMinistry': (ministry, 3), 'intelligence': (tower_house, 6),
         'village': (village, 1), 'mine': (mine, 1)}

if __name__ == '__main__':
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    for kind, (draw, looks) in KINDS.items():
        for look in range(1, looks + 1):
            drawing = Drawing(f'{kind}{look}')
            draw(drawing, look)
            drawing.write(folder / f'{kind}{look}.svg')

#!/usr/bin/env python3
"""Draws the pictures of the ways to fight, what stands behind some screens, and the counsellors of the nations, as SVG files.
    tools/draw_scenes.py assets/sprites/scenes"""
import math, pathlib, random, sys

from draw_buildings import light
from draw_emblems import sized, wreath
from draw_signs import INK, battle, star
from draw_units import GOLD, STEEL, UNITS, Unit, belts, gun, mail, pole, soldier, sword


def scene(width, height):
    class Scene(sized(width, height)):
        def __init__(self):
            super().__init__()
            self.blends = []
            self.dice = random.Random(width + height)

        def blend(self, *stops, across=False):
            """Passes from one colour to the next; a stop is a colour, perhaps with its opacity."""
            name = f'b{len(self.blends)}'
            inner = ''.join(f'<stop offset="{100 * k / (len(stops) - 1):.0f}%" stop-color="{c[:7]}" stop-opacity="{int(c[7:] or "ff", 16) / 255:.2f}"/>' for k, c in enumerate(stops))
            self.blends.append(f'<linearGradient id="{name}" x1="0%" y1="0%" x2="{100 if across else 0}%" y2="{0 if across else 100}%">{inner}</linearGradient>\n')
            return f'url(#{name})'

        def fill(self, d, paint, opacity=None):
            more = f' opacity="{opacity}"' if opacity else ''
            self.parts.append(f'<path d="{d}" fill="{paint}"{more}/>')

        def back(self, *stops):
            self.fill(f'M0 0 L{width} 0 L{width} {height} L0 {height} Z', self.blend(*stops))

        def hills(self, y, wave, c, seed=1):
            """Soft hills from that height down."""
            steps, dice = 6, random.Random(seed)
            points = [(width * k / steps, y + dice.uniform(-wave, wave)) for k in range(steps + 1)]
            d = f'M0 {points[0][1]:.0f}'
            for (ax, ay), (bx, by) in zip(points, points[1:]):
                d += f' C{(ax + bx) / 2:.0f} {ay:.0f} {(ax + bx) / 2:.0f} {by:.0f} {bx:.0f} {by:.0f}'
            self.fill(d + f' L{width} {height} L0 {height} Z', self.blend(light(c, 1.15), light(c, .75)))

        def place(self, draw, x, y, size, flip=False, unit=True):
            """Somebody whose feet stand there; `size` times as large as drawn."""
            one = Unit(self.gradients) if unit else type(self)()
            one.gradients = self.gradients
            draw(one)
            foot = (48, 90) if unit else (32, 62)
            way = -size if flip else size
            self.parts.append(f'<g transform="translate({x - foot[0] * way:.1f} {y - foot[1] * size:.1f}) scale({way} {size})">' + '\n'.join(one.parts) + '</g>')

        def frame(self):
            for inset, wide, c in ((3, 6, '#5a390f'), (3, 3.4, '#e0b04c'), (6.4, 1.2, '#3a2410')):
                self.line(f'M{inset} {inset} L{width - inset} {inset} L{width - inset} {height - inset} L{inset} {height - inset} Z', c, wide)

        def write(self, path):
            super().write(path)
            path.write_text(path.read_text().replace('</defs>', ''.join(self.blends) + '</defs>'))
    return Scene


def castle(s, x, y, size, c):
    d = 'M0 0 L0 -26 L4 -26 L4 -22 L8 -22 L8 -26 L12 -26 L12 -16 L20 -16 L20 -44 L18 -44 L27 -58 L36 -44 L34 -44 L34 -16 L42 -16 L42 -34 L46 -34 L46 -30 L50 -30 L50 -34 L54 -34 L54 0 Z'
    s.parts.append(f'<g transform="translate({x} {y}) scale({size})"><path d="{d}" fill="{c}"/></g>')


def clouds(s, y, c, opacity=.5, many=5):
    width = s.size[0]
    for k in range(many):
        x, up, r = width * (k + s.dice.random()) / many, y + s.dice.uniform(-14, 14), s.dice.uniform(9, 16)
        for dx, k2 in ((-1.2, .7), (0, 1), (1.2, .75)):
            s.ellipse(x + dx * r, up, r * k2 * 1.3, r * k2 * .6, c, None, flat=True, opacity=opacity)


# The ways to fight: tall cards
def campaign(s):
    s.back('#e8955a', '#f7cf86', '#fdeec4')
    s.ellipse(104, 74, 26, 26, '#fff6d8', None, flat=True, opacity=.9)
    castle(s, 14, 132, 1.1, '#b98a62')
    s.hills(128, 8, '#b59a5a', 2)
    s.hills(156, 8, '#8f8a45', 3)
    s.place(UNITS['Horseman'], 76, 208, 1.35)
    s.hills(216, 4, '#6b6a34', 5)


def match(s):
    s.back('#3f86d0', '#8fc9f0', '#e4f4fb')
    clouds(s, 44, '#ffffff')
    s.hills(120, 9, '#7fb08a', 2)
    s.hills(146, 8, '#6fa552', 4)
    s.place(battle, 75, 118, 1.05, unit=False)
    s.place(UNITS['Spearman'], 42, 208, .98)
    s.place(UNITS['Swordsman'], 110, 212, .98, flip=True)
    s.hills(220, 4, '#4f8a3a', 5)


def world_war(s):
    s.back('#2b1a3a', '#8a2f3a', '#f08a4a')
    s.ellipse(75, 118, 58, 58, '#3d7fb8', None)
    for d in ('M36 84 Q52 66 72 70 Q80 82 66 92 Q60 108 48 106 Q34 100 36 84 Z', 'M82 96 Q104 84 120 98 Q126 116 112 128 Q100 142 92 128 Q80 112 82 96 Z', 'M44 122 Q60 120 62 136 Q56 152 46 144 Z'):
        s.path(d, '#6f9a4a', None)
    s.place(UNITS['AirForce'], 82, 84, .8)
    s.hills(168, 6, '#4a3a3a', 3)
    s.place(UNITS['Tank'], 76, 212, 1.2)
    s.hills(220, 4, '#33262a', 5)


def world_map(s):
    s.back('#7fa654', '#95bd5e', '#6f9a48')
    for x, y, w, c in ((30, 60, 44, '#a9c56c'), (118, 150, 52, '#a9c56c'), (40, 190, 50, '#5f8a3e')):
        s.ellipse(x, y, w, w * .6, c, None, flat=True, opacity=.6)
    for wide, c in ((21, '#e3d3a0'), (15, '#6fb7d0'), (5, '#9ad3e4')):
        s.line('M118 0 Q96 50 122 96 Q152 140 118 178 Q96 206 112 240', c, wide)
    s.ellipse(54, 86, 50, 25, '#ffffff', None, flat=True, opacity=.3)
    castle(s, 24, 92, 1.15, '#6b6f80')
    for k in range(6):
        s.ellipse(64 + 4 * k, 110 + 11 * k, 3.2 + k * .4, 3.2 + k * .4, '#7dff5e', width=1.6)
    s.place(UNITS['Horseman'], 88, 222, 1.15)


def arches(s, y, height, c, wide=30):
    width = s.size[0]
    s.rect(0, y, width, height, c, None)
    s.rect(0, y, width, 5, light(c, 1.2), None, flat=True)
    for k in range(int(width / wide) + 1):
        x = k * wide + wide * .22
        w = wide * .56
        s.fill(f'M{x} {y + height} L{x} {y + 22} Q{x} {y + 11} {x + w / 2} {y + 11} Q{x + w} {y + 11} {x + w} {y + 22} L{x + w} {y + height} Z', light(c, .45))


def arena(s):
    s.back('#54387a', '#d0696a', '#f9b56a')
    arches(s, 88, 34, '#b98058', 25)
    arches(s, 120, 44, '#a56c48', 30)
    s.hills(164, 3, '#e0b070', 2)
    wreath(s, 75, 66, 33, 17, GOLD, 7, 134)
    s.path(star(75, 64, 17), '#ffd766')
    s.place(UNITS['Spearman'], 76, 214, 1.3)


def expedition(s):
    s.back('#1f4a6b', '#5fa3b5', '#d9eee6')
    for x, y, w in ((20, 74, 56), (108, 58, 70), (66, 92, 48)):
        s.fill(f'M{x - w} 160 L{x} {y} L{x + w} 160 Z', s.blend('#6d8aa5', '#40607d'))
        s.fill(f'M{x - w * .22} {y + (160 - y) * .22} L{x} {y} L{x + w * .24} {y + (160 - y) * .24} L{x + w * .1} {y + (160 - y) * .2} L{x} {y + (160 - y) * .3} L{x - w * .1} {y + (160 - y) * .19} Z', '#f4fbff')
    s.hills(146, 6, '#5f8f6a', 2)
    s.fill('M92 146 Q60 160 84 174 Q120 190 70 204 Q30 216 40 240 L92 240 Q84 220 112 206 Q146 188 104 172 Q84 160 100 146 Z', '#e0c48c')
    s.place(UNITS['Archer'], 52, 206, 1.05)
    s.path('M104 196 L122 158 L142 196 Z', '#e9dcc0')
    s.path('M116 196 L122 170 L129 196 Z', '#6b4a2e', width=2)


def bro_war(s):
    s.back('#33406b', '#7f6b9c', '#f0b98a')
    castle(s, 44, 118, 1.2, '#4f4a70')
    s.hills(116, 5, '#6b6488', 2)
    s.hills(146, 6, '#6f8a4a', 4)
    for x, c, way in ((22, '#c8403a', 1), (128, '#3d74c4', -1)):
        s.line(f'M{x} 32 L{x} 200', INK, 6)
        s.line(f'M{x} 34 L{x} 198', '#a5713c', 2.8)
        s.path(f'M{x} 38 L{x + way * 42} 42 L{x + way * 38} 62 L{x + way * 44} 84 L{x} 82 Z', c)
        s.path(star(x + way * 20, 61, 10), '#fff3c4', width=1.8)
    s.place(UNITS['Pikeman'], 44, 206, .95)
    s.place(UNITS['Grenadier'], 110, 210, .95, flip=True)
    s.hills(220, 4, '#4f6f34', 5)


def framed(draw):
    def both(s):
        draw(s)
        s.frame()
    return both


# Backgrounds of screens
def dusk(s):
    s.back('#4a3270', '#b85a6b', '#f2a765')
    s.ellipse(440, 104, 46, 46, '#ffe2a0', None, flat=True, opacity=.85)
    arches(s, 96, 38, '#9c6450', 44)
    arches(s, 132, 44, '#8a5540', 55)
    s.hills(174, 4, '#d8a868', 3)


def night(s):
    s.back('#171033', '#3a2468', '#6d4596')
    for _ in range(46):
        s.ellipse(round(s.dice.uniform(0, 420)), round(s.dice.uniform(0, 170)), s.dice.choice((.8, 1.1, 1.6)), 1.1, '#fff6e0', None, flat=True, opacity=.8)
    s.ellipse(322, 62, 30, 30, '#fdf1c8', None, flat=True)
    s.ellipse(310, 55, 26, 26, '#2c1c56', None, flat=True)
    for x, y, size, c in ((20, 236, 1.6, '#2a1a50'), (270, 240, 1.9, '#2a1a50'), (140, 262, 2.2, '#1e1240')):
        castle(s, x, y, size, c)
    s.hills(240, 7, '#150d2c', 3)


def road(s):
    s.back('#2d5f86', '#8cc0c4', '#e6f0d8')
    for k in range(7):
        x, y = 70 + k * 130, 52 + (k * 37) % 40
        s.fill(f'M{x - 110} 150 L{x} {y} L{x + 110} 150 Z', s.blend('#8fa9ba', '#5d7f93'))
        s.fill(f'M{x - 24} {y + 22} L{x} {y} L{x + 24} {y + 22} L{x + 9} {y + 19} L{x} {y + 29} L{x - 10} {y + 18} Z', '#f6fbff')
    s.hills(132, 8, '#7faa62', 2)
    s.fill('M0 196 C150 150 240 220 400 184 C560 150 680 214 880 168 L880 194 C690 236 560 178 400 210 C240 246 150 178 0 222 Z', '#dcbf86')
    s.hills(226, 5, '#5f8f48', 4)


def march(s):
    """The way to a great battle; the screen lets an army stand on it."""
    s.back('#e8955a', '#f7cf86', '#fdeec4')
    s.ellipse(262, 44, 22, 22, '#fff6d8', None, flat=True, opacity=.9)
    castle(s, 296, 76, .9, '#b98a62')
    s.hills(72, 6, '#b59a5a', 2)
    s.hills(92, 5, '#8f8a45', 3)
    s.hills(115, 2, '#6b6a34', 5)


def foreign_land(s):
    """Where an opponent lives: a strip above the name."""
    s.back('#5d9fc9', '#b9dbdc', '#f0efd2')
    clouds(s, 11, '#ffffff', .6, 4)
    for x, y, half in ((40, 13, 52), (104, 19, 46), (196, 16, 50), (330, 11, 56), (270, 20, 42)):
        s.fill(f'M{x - half} 48 L{x} {y} L{x + half} 48 Z', s.blend('#9db4c6', '#86a59b'))
        s.fill(f'M{x - half * .2:.1f} {y + 7} L{x} {y} L{x + half * .2:.1f} {y + 7} L{x + half * .07:.1f} {y + 5.5} L{x} {y + 9} L{x - half * .08:.1f} {y + 5.5} Z', '#f8fcff')
    s.hills(33, 2, '#8fb56c', 2)
    castle(s, 262, 38, .56, '#5f5a72')
    for x in (266, 279, 284):
        s.rect(x, 30.5, 1.6, 2.6, '#ffe08a', None, flat=True)
    s.hills(38, 1.5, '#74a052', 4)
    s.fill('M0 48 C70 38 130 50 210 43 C250 39 262 40 280 38 L285 38 C270 43 262 43 226 47 C180 52 120 50 60 52 L0 52 Z', '#e3c98f')
    for x, y in ((18, 39), (30, 42), (92, 40), (104, 43), (118, 41), (168, 39), (332, 42), (346, 40), (320, 44)):
        s.path(f'M{x} {y - 11} L{x + 4.4} {y} L{x - 4.4} {y} Z', '#47814a', width=1)
    for inset, c in ((1, '#5a390f'), (2, '#e0b04c')):
        s.line(f'M{inset} {inset} L{368 - inset} {inset} L{368 - inset} {52 - inset} L{inset} {52 - inset} Z', c, 1.6)


def own_ground(s):
    """Below a building that is shown alone."""
    s.ellipse(140, 92, 134, 58, '#000000', None, flat=True, opacity=.22)
    s.path('M140 16 L268 80 L268 92 L140 156 L12 92 L12 80 Z', '#7a5534', width=3)
    s.path('M140 14 L268 78 L140 142 L12 78 Z', '#84bb5c', width=3)
    s.path('M140 34 L228 78 L140 122 L52 78 Z', '#9ccb70', None, opacity=.7)
    for x, y in ((60, 76), (92, 56), (196, 58), (222, 80), (180, 110), (96, 106)):
        s.line(f'M{x} {y} l-3 -6 M{x} {y} l0 -8 M{x} {y} l4 -6', '#4f8a3a', 1.8)


# The counsellors: one speaks for each language
def turban(u):
    u.path('M28 30 Q26 8 48 7 Q70 8 68 30 Q48 18 28 30 Z', '#f4efe2')
    u.line('M30 24 Q46 8 66 20 M30 29 Q48 14 67 27', '#c4b89a', 2)
    u.ellipse(48, 15, 4, 4.6, '#3fae7a', width=1.6)


def scholar(u):
    u.path('M32 26 Q32 10 48 9 Q64 10 64 26 Q48 19 32 26 Z', '#2d2a3a')
    u.path('M10 15 Q18 12 30 17 L30 21 Q18 19 10 20 Z M86 15 Q78 12 66 17 L66 21 Q78 19 86 20 Z', '#2d2a3a', width=1.6)
    u.ellipse(48, 15, 3.4, 3.4, '#d9483a', width=1.4)


def samurai(u):
    u.path('M27 32 Q24 10 48 9 Q72 10 69 32 L74 37 L64 34 Q48 22 32 34 L22 37 Z', '#3b3040')
    u.path('M40 15 Q30 4 26 -3 Q42 -1 48 12 Q54 -1 70 -3 Q66 4 56 15 Z', GOLD, width=1.6)


def fur_hat(u):
    u.path('M27 30 Q24 8 48 7 Q72 8 69 30 Q48 20 27 30 Z', '#6b4a34')
    u.line('M32 24 l3 4 M40 20 l2 5 M48 19 l0 5 M56 20 l-2 5 M64 24 l-3 4 M36 14 l3 4 M48 11 l0 5 M60 14 l-3 4', '#9c7452', 1.6)
    u.path(star(48, 15, 5), '#d9483a', width=1.3)


def morion(u):
    u.path('M22 28 Q34 20 48 24 Q62 20 74 28 Q66 33 48 29 Q30 33 22 28 Z', STEEL)
    u.path('M32 25 Q34 8 48 7 Q62 8 64 25 Q48 19 32 25 Z', STEEL)
    u.path('M38 13 Q48 -6 58 13 Q48 5 38 13 Z', '#d9483a', width=1.6)


def beret(u):
    u.path('M26 24 Q20 8 46 8 Q76 8 70 22 Q68 28 48 24 Q34 23 30 29 Z', '#2f4f9c')
    u.path('M60 12 Q74 -4 84 6 Q76 14 64 18 Z', '#fff6e4', width=1.6)


def bear_hat(u):
    u.path('M31 31 Q26 0 48 -1 Q70 0 65 31 Q48 23 31 31 Z', '#2d2a33')


def sash(c):
    return lambda u: (u.line('M37 52 L60 70', light(c, .5), 6), u.line('M37 52 L60 70', c, 3.6))


def scroll(u):
    u.rect(20, 58, 13, 22, '#f8edd0', r=2, width=1.8)
    u.line('M23 64 L30 64 M23 68 L30 68 M23 72 L28 72', '#a08a5c', 1.4)


FIGURES = {
    'EN': soldier('#c8403a', bear_hat, None, scroll, ((28, 70), (64, 70)), None, '#2f3550', belts),
    'FR': soldier('#3d5fae', beret, lambda u: sword(u, 74, 66), scroll, ((28, 70), (73, 66)), '#5b3a20', '#e9e2d0', sash('#ffffff')),
    'DE': soldier('#4a4f5c', lambda u: (u.path('M29 31 Q28 10 48 9 Q68 10 67 31 Q48 22 29 31 Z', STEEL), u.path('M44 10 L48 -5 L52 10 Z', GOLD, width=1.5), u.path('M28 28 Q48 18 68 28 L68 32 Q48 22 28 32 Z', GOLD, width=1.4)), None, scroll, ((28, 70), (64, 70)), '#c99a4a', '#3b3b44', sash(GOLD)),
    'RU': soldier('#3f7a5a', fur_hat, None, scroll, ((28, 70), (64, 70)), '#8a5a34', '#5b3a2a', sash('#d9483a')),
    'ES': soldier('#d0902c', morion, lambda u: pole(u, 76, 18), scroll, ((28, 70), (75, 64)), '#3d2a1c', '#8a2f2a', mail),
    'AR': soldier('#f0ead8', turban, None, scroll, ((28, 70), (64, 70)), '#2c1f18', '#d8cdb0', sash('#3fae7a')),
    'CN': soldier('#b5322e', scholar, None, scroll, ((28, 70), (64, 70)), None, '#3a2a3a', sash(GOLD)),
    'JP': soldier('#4a5a9c', samurai, lambda u: sword(u, 74, 66), scroll, ((28, 70), (73, 66)), None, '#2d2a3a', mail),
}


def figure(draw):
    return lambda s: s.place(draw, 110, 232, 2.35)


SCENES = {'campaign': (150, 240, framed(campaign)), 'match': (150, 240, framed(match)), 'worldWar': (150, 240, framed(world_war)),
          'arena': (150, 240, framed(arena)), 'expedition': (150, 240, framed(expedition)), 'broWar': (150, 240, framed(bro_war)),
          'worldMap': (150, 240, framed(world_map)),
          'dusk': (880, 200, dusk), 'night': (420, 280, night), 'road': (880, 240, road), 'march': (368, 122, framed(march)), 'foreignLand': (368, 52, foreign_land),
          'ownGround': (280, 170, own_ground)}
for nation, draw in FIGURES.items():
    SCENES[f'{nation}Figure'] = (220, 240, figure(draw))

if __name__ == '__main__':
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    for name, (width, height, draw) in SCENES.items():
        picture = scene(width, height)()
        draw(picture)
        picture.write(folder / f'{name}.svg')

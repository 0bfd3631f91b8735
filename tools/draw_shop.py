#!/usr/bin/env python3
"""Draws what shop, casino, payment and council lay out: heaps of goods, bets, seals and coins, as SVG files.
    tools/draw_shop.py assets/sprites/shop"""
import math, pathlib, sys

from draw_buildings import light
from draw_emblems import open_chest
from draw_scenes import scene
from draw_signs import INK, gem, hourglass, knowledge, material, money, star
from draw_units import GOLD


# Goods: the more there is, the higher the heap
def heap(sign, places, size):
    def draw(s):
        w, h = s.size
        s.ellipse(w / 2, h - 7, w * .44, 7, '#000000', None, flat=True, opacity=.28)
        for x, y in places:
            s.place(sign, w / 2 + x, h - 6 - y, size, unit=False)
    return draw


def gems(s, places, size):
    for x, y in places:
        s.place(gem, x, y, size, unit=False)


def sparks(s, places):
    for x, y, r in places:
        s.path(star(x, y, r, .22, 4), '#ffffff', None, flat=True)


def pouch(s):
    s.ellipse(70, 118, 46, 8, '#000000', None, flat=True, opacity=.28)
    gems(s, ((52, 60), (86, 60), (69, 52)), .56)
    s.path('M42 62 Q70 74 98 62 Q124 92 112 112 Q70 126 28 112 Q16 92 42 62 Z', '#a9693a', width=3)
    s.path('M38 58 Q70 70 102 58 L98 70 Q70 80 42 70 Z', '#7d4a26', width=2.4)
    s.path(star(70, 95, 13), GOLD, width=2)
    gems(s, ((24, 121), (114, 123)), .42)


def crate(s):
    s.ellipse(70, 120, 56, 8, '#000000', None, flat=True, opacity=.28)
    gems(s, ((38, 72), (102, 72), (56, 62), (86, 62), (70, 50), (70, 76)), .62)
    s.path('M16 68 L124 68 L116 118 L24 118 Z', '#c08a4c', width=3)
    s.line('M19 84 L121 84 M21 101 L119 101', '#7d5226', 2)
    for x in (34, 98):
        s.path(f'M{x} 66 L{x + 9} 66 L{x + 8} 120 L{x + 1} 120 Z', '#8d97a8', width=2)


def chest_of_gems(wood, metal, size, more):
    def draw(s):
        w, h = s.size
        s.place(open_chest(wood, metal), w / 2 - 4 * size, h - 8, size, unit=False)
        middle = w / 2
        gems(s, [(middle + x * size, h - 6 - y * size) for x, y in ((-17, 26), (17, 26), (-8, 31), (9, 32), (0, 25))], .36 * size)
        gems(s, more, .55)
        sparks(s, ((middle - 24 * size, h - 56 * size, 9), (middle + 26 * size, h - 46 * size, 7), (middle + 6 * size, h - 62 * size, 6)))
    return draw


# Bets: a card, and a fan of cards
def bet(back, edge_colour, sign, many):
    def draw(s):
        w, h = s.size
        foot, size = h - 20, 1.28
        s.ellipse(w / 2, h - 12, 92 if many else 68, 9, '#000000', None, flat=True, opacity=.3)
        for turn, dx, shade in ((-12, -17, .8), (12, 17, .8), (0, 0, 1)) if many else ((0, 0, 1),):
            s.parts.append(f'<g transform="translate({w / 2 + dx} {foot + abs(turn) * .7}) rotate({turn}) scale({size})">'
                f'<path d="M-46 -134 Q-46 -142 -38 -142 L38 -142 Q46 -142 46 -134 L46 -8 Q46 0 38 0 L-38 0 Q-46 0 -46 -8 Z" fill="{light("#fdf6e2", shade)}" stroke="{INK}" stroke-width="2.6"/>'
                f'<path d="M-39 -129 Q-39 -135 -33 -135 L33 -135 Q39 -135 39 -129 L39 -13 Q39 -7 33 -7 L-33 -7 Q-39 -7 -39 -13 Z" fill="{s.blend(light(back, 1.14 * shade), light(back, .8 * shade))}" stroke="{edge_colour}" stroke-width="1.8"/>'
                f'<path d="M0 -127 L33 -71 L0 -15 L-33 -71 Z" fill="#ffffff" fill-opacity="0.09" stroke="{edge_colour}" stroke-width="1.6"/></g>')
        for x, y in ((-31, -118), (31, -24)):
            s.path(star(w / 2 + x * size, foot + y * size, 6), edge_colour, None, flat=True)
        middle = foot - 71 * size
        if many:
            for x, y in ((-22, 12), (22, 12), (0, -18)):
                s.place(sign, w / 2 + x, middle + 22 + y, .78, unit=False)
        else:
            s.place(sign, w / 2, middle + 33, 1.1, unit=False)
    return draw


def seal(s):
    """White, for a bonus: it takes its colour."""
    corners = [(36 + (34 if k % 2 else 30) * math.cos(math.tau * k / 32), 36 + (34 if k % 2 else 30) * math.sin(math.tau * k / 32)) for k in range(32)]
    s.path('M' + ' L'.join(f'{x:.1f} {y:.1f}' for x, y in corners) + ' Z', '#e9e9e9', width=2.4)
    s.ellipse(36, 36, 25, 25, None, '#ffffff', 1.8, opacity=.7)


def step(rim, face):
    def draw(s):
        s.ellipse(36, 63, 29, 7, '#000000', None, flat=True, opacity=.3)
        s.ellipse(36, 38, 31, 30, light(rim, .6), width=2.6)
        s.ellipse(36, 33, 31, 30, rim, width=2.6)
        s.ellipse(36, 33, 24, 23, face, light(rim, .6), 1.8)
        s.shine('M14 27 Q17 11 33 8 Q21 15 19 29 Z', .5)
    return draw


def bank_card(s):
    """White, to be tinted; the number stands below its chip."""
    w, h = s.size
    s.parts.append(f'<rect x="2" y="5" width="{w - 4}" height="{h - 6}" rx="13" fill="#000000" opacity="0.3"/>')
    s.parts.append(f'<rect x="2" y="2" width="{w - 4}" height="{h - 7}" rx="13" fill="{s.blend("#ffffff", "#cfcfcf")}" stroke="{INK}" stroke-width="2.4"/>')
    s.fill(f'M4 {h * .72} Q{w * .4} {h * .34} {w - 4} {h * .52} L{w - 4} {h - 20} Q{w - 4} {h - 7} {w - 17} {h - 7} L17 {h - 7} Q4 {h - 7} 4 {h - 20} Z', '#000000', .1)
    s.fill(f'M{w * .5} 4 L{w * .74} 4 L{w * .5} {h - 8} L{w * .26} {h - 8} Z', '#ffffff', .2)
    s.rect(18, 34, 34, 25, '#f2cf73', r=5, width=2)
    s.line('M18 46 L30 46 M40 46 L52 46 M30 35 L30 58 M40 35 L40 58', '#8a6128', 1.6)


PILES = {1: ((0, 0),), 2: ((-23, 0), (23, 0), (0, 24)), 3: ((-42, 0), (42, 0), (0, 0), (-21, 22), (21, 22), (0, 44))}
GOODS = {'seal': (72, 72, seal), 'bankCard': (190, 118, bank_card),
         'stepActive': (72, 72, step('#f6bb34', '#ffe28a')), 'stepNext': (72, 72, step('#7fd35a', '#eaffd8')), 'stepLater': (72, 72, step('#aeb6c9', '#dfe4ee')),
         'gemHeap1': (140, 128, heap(gem, ((-27, 2), (27, 2), (0, 10)), .85)), 'gemHeap2': (140, 128, pouch), 'gemHeap3': (140, 128, crate),
         'gemHeap4': (140, 128, chest_of_gems('#4a78b5', '#dfe6f0', 1.7, ((18, 124), (124, 122)))),
         'gemHeap5': (200, 190, chest_of_gems('#8a4fc4', GOLD, 2.45, ((22, 186), (52, 190), (150, 190), (180, 184)))),
         'betGold1': (160, 222, bet('#b8342f', '#ffd98a', money, False)), 'betGold10': (264, 222, bet('#b8342f', '#ffd98a', money, True)),
         'betGem1': (160, 222, bet('#2f5fb5', '#a8e2ff', gem, False)), 'betGem10': (264, 222, bet('#2f5fb5', '#a8e2ff', gem, True))}
for name, sign in (('money', money), ('material', material), ('timeSand', hourglass('#b8783c', '#f5bd3d')), ('knowledge', knowledge)):
    for many, places in PILES.items():
        GOODS[f'{name}Heap{many}'] = (130, 92, heap(sign, places, (.98, .78, .66)[many - 1]))

if __name__ == '__main__':
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    for name, (width, height, draw) in GOODS.items():
        picture = scene(width, height)()
        draw(picture)
        picture.write(folder / f'{name}.svg')

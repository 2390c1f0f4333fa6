"""Coloured pictures of the interface, such as the logo, ranks, money, medals and collections."""
import math

import cairo

from icons import star
from ink import WHITE, Ink

METALS = {
    "Bronze": ("#F0B183", "#B06A3C", "#6E3A1C"), "Silver": ("#F4F8FA", "#A9B8C2", "#5D6B75"),
    "Gold": ("#FFEFA6", "#E5B130", "#8C5E10"), "Platinum": ("#E9FBFF", "#8FC9D6", "#3E7484"),
    "Brilliant": ("#FFE6FF", "#C078F0", "#5B2C96")
}
DARK = "#10151A"


def metal(i, name, top=0, bottom=100):
    light, middle, dark = METALS[name]
    return i.fade((20, top), (60, bottom), (0, light, 1), (0.45, middle, 1), (0.55, middle, 1), (1, dark, 1))


def wordmark():
    """The game's name, its letters cut by one slanting line as if sawn."""
    i = Ink(1536, 320, units=480)
    with i.moved(240, 50):
        i.pen.transform(cairo.Matrix(1, 0, -0.14, 1, 0, 0))
        i.text("TARNWICK", 0, 0, 92, spacing=7, outline=2.5)
        with i.cut():
            i.line((-260, 17), (260, -1), w=3.2)
        i.colour("#F2C14E").fill((-205, 42.5), (205, 36.5), (205, 40.5), (-205, 46.5))
    i.save("Pictures/Logo/Wordmark.png")


def mark():
    """The game's emblem: a peak with a sawn-off tip above water."""
    for name, size, ground in (("Mark", 512, False), ("Icon", 512, True)):
        i = Ink(size)
        if ground:
            i.fade((0, 0), (0, 100), (0, "#2B3A47", 1), (1, DARK, 1)).round(0, 0, 100, 100, 22)
        with i.moved(50, 50, scale=0.78 if ground else 1):
            i.colour(WHITE).fill((-42, 22), (-6, -32), (8, -36), (42, 22), w=4)
            with i.cut():
                i.line((-40, -4), (44, -22), w=5).fill((-4, 26), (6, -2), (22, 26))
            i.colour("#F2C14E").fill((-42, 32), (42, 26), (36, 34), (-34, 40), w=2)
        i.save(f"Pictures/Logo/{name}.png")


def rank(level):
    """The emblem of a level: ten ranks with one or two bars each, in ever more precious metals."""
    step, bars = divmod(level, 2)
    name = ("Bronze", "Bronze", "Silver", "Silver", "Gold", "Gold", "Platinum", "Platinum", "Brilliant",
            "Brilliant")[step]
    i = Ink(192)
    outline = [(50, 5), (88, 17), (88, 52), (88, 70, 70, 80, 50, 86), (30, 80, 12, 70, 12, 52), (12, 17)]
    i.colour(DARK, 0.95).fill(*outline, w=8)
    metal(i, name).line(*outline, w=5, close=True)
    if step % 2:
        i.line((50, 12), (81, 22), (81, 52), (81, 66, 66, 74, 50, 79), (34, 74, 19, 66, 19, 52), (19, 22), close=True,
               w=1.8)
    chevron = lambda y, w=8: i.line((30, y + 14), (50, y), (70, y + 14), w=w)
    if step == 0:
        chevron(38)
    elif step == 1:
        chevron(28), chevron(44)
    elif step == 2:
        i.fill(*star(50, 44, 20, 8), w=3)
    elif step == 3:
        i.fill(*star(50, 36, 15, 6), w=2), chevron(52, 7)
    elif step == 4:
        i.fill(*star(35, 50, 12, 5), w=2).fill(*star(65, 50, 12, 5), w=2).fill(*star(50, 30, 12, 5), w=2)
    elif step == 5:
        i.fill((50, 22), (68, 44), (50, 66), (32, 44), w=4)
    elif step == 6:
        for side in (-1, 1):
            for k in range(3):
                i.line((50 + side * 6, 58 - k * 6), (50 + side * (28 - k * 3), 34 + k * 5), w=5)
        i.fill(*star(50, 34, 11, 4.5), w=2)
    elif step == 7:
        i.fill(*star(50, 44, 23, 13, 8), w=2)
        with i.cut():
            i.disc(50, 44, 7)
        i.colour(DARK).disc(50, 44, 8)
        metal(i, name).disc(50, 44, 4.5)
    elif step == 8:
        i.fill((26, 32), (38, 44), (50, 26), (62, 44), (74, 32), (69, 60), (31, 60), w=4)
    else:
        i.fill((28, 26), (38, 35), (50, 20), (62, 35), (72, 26), (68, 46), (32, 46),
               w=3).fill(*star(50, 62, 11, 4.5), w=2)
    for k in range(bars + 1):
        metal(i, name).round(50 - 10 * (bars + 1) + 20 * k + 2, 90, 16, 8, 2)
    i.save(f"Pictures/Levels/Level{level + 1:02d}.png")


def coin(i, x, y, r, colours=METALS["Gold"], sign="T"):
    light, middle, dark = colours
    i.colour(dark).disc(x, y + r * 0.14, r)
    i.fade((x - r, y - r), (x + r, y + r), (0, light, 1), (0.5, middle, 1), (1, dark, 1)).disc(x, y, r)
    i.colour(middle).disc(x, y, r * 0.78)
    i.colour(dark, 0.55).arc(x, y, r * 0.78, w=r * 0.06)
    i.colour(light).text(sign, x, y, r * 1.05)


def money():
    silver = METALS["Silver"]
    i = Ink(128)
    coin(i, 50, 48, 42, silver)
    i.save("Pictures/Menu/Coins.png")
    i = Ink(128)
    i.fade((10, 20), (80, 90), (0, "#FFF3B8", 1), (0.5, "#EDBB3B", 1), (1, "#8C5E10", 1)).fill((24, 30), (76, 30),
                                                                                               (92, 74), (8, 74), w=8)
    i.colour("#FFF0AE").fill((28, 31), (72, 31), (77, 45), (23, 45), w=4).colour("#8C5E10", 0.7).text("T", 50, 62, 24)
    i.save("Pictures/Menu/Gold.png")
    for pack, places in enumerate([[(38, 60, 24),
                                    (62, 48, 26)], [(30, 66, 20), (70, 66, 20), (50, 56, 22), (42, 32, 19),
                                                    (62, 38, 20)],
                                   [(x, y, 16) for y, xs in ((20, (50, )), (36, (34, 66)), (52, (22, 50, 78)),
                                                             (68, (32, 66)), (80, (18, 50, 82))) for x in xs]], 1):
        i = Ink(192)
        for x, y, r in sorted(places, key=lambda p: p[1]):
            coin(i, x, y, r, silver)
        i.save(f"Pictures/Menu/CoinPack{pack}.png")


def case_buttons():
    """The buttons that open a case or a box. When they are stretched, their edges keep their width."""
    for name, colour in (("CaseButton", "#F2C14E"), ("BoxButton", "#8FBF6A")):
        i = Ink(96)
        i.colour(colour).round(0, 0, 100, 100, 16).fade((0, 0), (0, 100), (0, WHITE, 0.25), (0.5, WHITE, 0),
                                                        (1, "#000000", 0.18)).round(0, 0, 100, 100, 16)
        i.save(f"Pictures/Menu/{name}.png")


def medal(name, year=False):
    """A medal on its ribbon, and a badge with the medal alone."""
    ribbon = ("#3E6E94", "#E8ECEF") if not year else ("#8C3B2E", "#F2C14E")
    for kind in ("Preview", "Badge"):
        i = Ink(256 if kind == "Preview" else 96)
        centre, r = (62, 26) if kind == "Preview" else (49, 39)
        if kind == "Preview":
            for side in (-1, 1):
                i.colour(ribbon[0]).fill((50 + side * 4, 46), (50 + side * 26, 6), (50 + side * 8, 4),
                                         (50 - side * 10, 40))
                i.colour(ribbon[1]).fill((50 + side * 0, 45), (50 + side * 19.5, 5.5), (50 + side * 14.5, 5),
                                         (50 - side * 5, 42))
        light, middle, dark = METALS[name]
        if year:
            shape = [(50 + r * 1.12 * math.sin(a), centre - r * 1.12 * math.cos(a))
                     for a in (k * math.pi / 3 for k in range(6))]
        else:
            shape = star(50, centre, r * 1.14, r * 0.98, 12)
        i.colour(dark).fill(*[(x, y + r * 0.08) for x, y in shape], w=r * 0.1)
        metal(i, name, centre - r, centre + r).fill(*shape, w=r * 0.1)
        i.colour(DARK, 0.28).disc(50, centre, r * 0.76)
        metal(i, name, centre - r, centre + r).arc(50, centre, r * 0.76, w=r * 0.07)
        i.colour(light)
        if year:
            i.text("18", 50, centre, r * 0.95)
        else:
            i.fill((50 - r * 0.14, centre - r * 0.48), (50 + r * 0.14, centre - r * 0.48),
                   (50 + r * 0.14, centre + r * 0.48), (50 - r * 0.14, centre + r * 0.48), w=r * 0.08)
            i.fill((50 - r * 0.48, centre - r * 0.14), (50 + r * 0.48, centre - r * 0.14),
                   (50 + r * 0.48, centre + r * 0.14), (50 - r * 0.48, centre + r * 0.14), w=r * 0.08)
        i.save(
            f"Pictures/{'Items' if kind == 'Preview' else 'Badges'}/Medal{'Veteran2018' if year else 'Assistance'}{name}.png"
        )


def chest(name, tint, box):
    """What players open to get a skin: a steel case or a wooden box."""
    light, middle, dark = tint
    i = Ink(256)
    i.colour("#000000", 0.25)
    with i.moved(50, 84, scale=(1, 0.14)):
        i.disc(0, 0, 42)
    i.colour(dark).fill((14, 42), (86, 42), (82, 82), (18, 82), w=5)
    i.fade((0, 40), (0, 82), (0, middle, 1), (1, dark, 1)).fill((14, 44), (86, 44), (82, 80), (18, 80), w=4)
    i.fade((0, 18), (0, 42), (0, light, 1), (1, middle, 1)).fill((20, 22), (80, 22), (88, 42), (12, 42), w=5)
    if box:
        i.colour(dark, 0.6)
        for y in (54, 66):
            i.line((18, y), (82, y), w=1.6)
        for x in (28, 72):
            i.colour(dark).fill((x - 4, 22), (x + 4, 22), (x + 4, 80), (x - 4, 80), w=1)
    else:
        i.colour(DARK, 0.55).fill((26, 54), (74, 54), (72, 72), (28, 72), w=3)
        i.colour(light).text("T", 50, 63, 16)
        for x in (24, 76):
            i.colour(light).round(x - 4, 36, 8, 13, 2)
    i.colour(light).round(43, 36, 14, 14, 3).colour(dark).disc(50, 43, 3)
    i.save(f"Pictures/Items/{name}.png")


def collections():
    for name, colours, sign in (("Assistance", ("#6FB2E0", "#1E3B54"), "+"), ("Origin", ("#F2C14E", "#5A3B12"), "T"),
                                ("Veteran2018", ("#E5483B", "#4A1613"), "18")):
        i = Ink(256)
        i.fade((0, 0), (100, 100), (0, colours[0], 1), (1, colours[1], 1)).fill((50, 4), (92, 27), (92, 73), (50, 96),
                                                                                (8, 73), (8, 27), w=4)
        i.colour(DARK, 0.35).fill((50, 14), (83, 32), (83, 68), (50, 86), (17, 68), (17, 32), w=3)
        i.colour(WHITE).text(sign, 50, 50, 46)
        i.save(f"Pictures/Collections/{name}.png")


def empty_avatar():
    i = Ink(256)
    i.fade((0, 0), (0, 100), (0, "#39444E", 1), (1, "#232A31", 1))
    i.pen.rectangle(0, 0, 100, 100)
    i.pen.fill()
    i.colour("#7C868F").disc(50, 40, 18).fill((14, 104), (14, 74, 32, 66, 50, 66), (68, 66, 86, 74, 86, 104), w=4)
    i.save("Pictures/Avatars/Empty.png")


if __name__ == "__main__":
    wordmark()
    mark()
    for level in range(20):
        rank(level)
    money()
    case_buttons()
    for name in METALS:
        medal(name)
        if name != "Brilliant":
            medal(name, year=True)
    chest("OriginCase", ("#FFE08A", "#C98F2A", "#5A3B12"), False)
    chest("OriginBox", ("#D4E5A8", "#8FBF6A", "#3B5A2C"), True)
    collections()
    empty_avatar()

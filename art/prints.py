"""Flat details on the walls and the ground of levels, all in one texture: doors, signs, letters, stains.

`PRINTS` has the area of each in the texture and its usual width in metres. Level.print adds them to a level.
"""
import math

import numpy as np

import kit
from ink import Ink
from kit import Image, noise

WIDTH, HEIGHT = 2048, 1024
PRINTS, PAINTERS = {}, []
INKY, PAPER = "#1E262C", "#F1ECDF"


def printed(x, y, width, height, metres, worn=0.0):
    """Registers a drawing for that area of the texture. `worn` is how much of its paint has come off."""

    def register(draw):
        PRINTS[draw.__name__] = (x, y, width, height, metres)
        PAINTERS.append((draw, worn))
        return draw

    return register


@printed(0, 0, 256, 512, 1.15)
def Door(i):
    i.colour("#353D43").round(6, 4, 244, 508, 4)
    i.fade((0, 0), (0, 512), (0, "#6F8D99", 1), (1, "#4E6772", 1)).round(24, 22, 208, 490, 3)
    for y, h in ((46, 150), (330, 140)):
        i.colour("#3C5059").round(48, y, 160, h, 5)
        i.fade((0, y), (0, y + h), (0, "#5F7C88", 1), (1, "#6D8B97", 1)).round(53, y + 6, 152, h - 9, 4)
    for y in range(356, 450, 14):
        i.colour("#34454D").round(70, y, 116, 6, 2)
    i.colour("#E3B23C").round(84, 222, 88, 54, 4).colour(INKY).text("M2", 128, 249, 46)
    i.colour("#20272C").round(196, 258, 22, 66, 6).colour("#C3CCD1").round(184, 280, 34, 11, 5)
    i.colour("#A9B4BA", 0.7).round(26, 480, 204, 30, 2)


@printed(264, 0, 504, 512, 3.2)
def Shutter(i):
    i.colour("#2E353A").round(4, 4, 496, 508, 4)
    i.colour("#5E686F").round(4, 4, 496, 46, 4)
    for y in range(54, 500, 22):
        i.fade((0, y), (0, y + 22), (0, "#D9DEDF", 1), (0.55, "#AEB8BC", 1), (0.8, "#7C888E", 1),
               (1, "#59646A", 1)).round(24, y, 456, 22, 1)
    i.colour("#D0703A", 0.9).text("04", 252, 220, 190)
    for x in range(24, 480, 48):
        i.colour("#E9B93A").fill((x, 512), (x + 24, 512), (x + 48, 478), (x + 24, 478))
        i.colour("#22282C").fill((x + 24, 512), (x + 48, 512), (min(x + 72, 480), 478), (x + 48, 478))


@printed(776, 0, 248, 248, 1.6)
def Window(i):
    i.colour("#39434A").round(2, 2, 244, 244, 4)
    shade = np.random.RandomState(3)
    for column in range(3):
        for row in range(3):
            x, y, k = 12 + column * 76, 12 + row * 76, shade.rand()
            low, high = kit.mixed("#2C4452", "#42606F", k), kit.mixed("#5E8296", "#9BBAC8", k)
            i.fade((x, y), (x + 50, y + 70), (0, high, 1), (0.55, low, 1), (1, low, 1)).round(x, y, 70, 70, 2)


@printed(776, 256, 120, 120, 0.8)
def Vent(i):
    i.colour("#56616A").round(2, 2, 116, 116, 5)
    for y in range(14, 104, 15):
        i.fade((0, y), (0, y + 13), (0, "#A5B0B6", 1), (0.5, "#6C777E", 1), (1, "#252C31", 1)).round(12, y, 96, 13, 2)


@printed(904, 256, 120, 184, 0.7)
def Cabinet(i):
    i.colour("#4A555C").round(2, 2, 116, 180, 6)
    i.fade((0, 0), (0, 180), (0, "#B9C3C7", 1), (1, "#8B979D", 1)).round(8, 8, 104, 168, 4)
    i.colour("#5D686F").line((60, 10), (60, 174), w=2).round(50, 88, 8, 24, 3)
    i.colour("#E9B93A").fill((86, 34), (106, 68), (66, 68), w=4)
    i.colour(INKY).fill((88, 40), (78, 55), (85, 55), (82, 66), (94, 50), (87, 50))


@printed(776, 384, 120, 120, 0.7)
def Warning(i):
    i.colour("#E9B93A").fill((60, 12), (110, 100), (10, 100), w=14).colour(INKY)
    i.line((60, 22), (103, 98), (17, 98), w=6, close=True).line((60, 46), (60, 70), w=10).disc(60, 85, 6)


@printed(904, 448, 56, 56, 0.5)
def Helmet(i):
    i.colour("#2F74B5").disc(28, 28, 27).colour("#FFFFFF")
    i.fill((9, 34), (10, 14, 46, 14, 47, 34)).round(6, 34, 44, 5, 2)


@printed(968, 448, 56, 56, 0.5)
def NoEntry(i):
    i.colour("#C23B2E").disc(28, 28, 27).colour("#FFFFFF").round(9, 23, 38, 10, 2)


@printed(1032, 0, 184, 248, 0.7, worn=0.1)
def PosterSafety(i):
    i.colour(PAPER).round(2, 2, 180, 244, 2).colour("#D0703A").round(2, 2, 180, 64, 2)
    i.colour("#FFFFFF").text("WORK SAFE", 92, 34, 37)
    i.colour(INKY).fill((40, 150), (42, 96, 142, 96, 144, 150)).round(28, 150, 128, 12, 6)
    i.colour("#5C666C").round(30, 186, 124, 8, 2).round(44, 204, 96, 8, 2).round(58, 222, 68, 8, 2)


@printed(1224, 0, 184, 248, 0.7, worn=0.1)
def PosterShip(i):
    i.fade((0, 0), (0, 248), (0, "#F2C58A", 1), (0.6, "#E58A52", 1), (1, "#2B5876", 1)).round(2, 2, 180, 244, 2)
    i.colour("#FFF2D8").disc(92, 104, 36)
    i.colour("#1D3A50").fill((24, 132), (160, 132), (142, 172), (42, 172)).round(96, 96, 36, 38,
                                                                                 2).round(52, 112, 38, 22, 1)
    i.colour("#FFFFFF").text("TARNLINE", 92, 214, 36)


@printed(1416, 0, 296, 248, 2.6, worn=0.12)
def Graffiti(i):
    for shift, colour, outline in ((6, "#172129", 34), (0, "#F4F1E8", 26), (0, "#E2574B", 12), (0, "#F6B545", 0)):
        i.colour(colour).text("RAID", 148 + shift, 112 + shift, 118, "Roboto", outline=outline)
    i.colour("#F4F1E8").line((24, 190), (120, 172, 180, 206, 272, 178), w=9)
    i.colour("#F4F1E8", 0.8).disc(256, 44, 7).disc(274, 58, 4)


@printed(1720, 0, 120, 248, 0.9)
def Leak(i):
    """Stains where water has run down a wall."""
    drops = np.random.RandomState(5)
    for _ in range(26):
        x, length, w = drops.uniform(12, 108), drops.uniform(90, 240), drops.uniform(3, 11)
        i.fade((0, 0), (0, length), (0, "#2A241E", 0.2), (1, "#2A241E", 0)).round(x - w / 2, 2, w, length, w / 2)


@printed(1848, 0, 192, 248, 1.5)
def Tuft(i):
    """Dry grass, to be placed upright."""
    blades = np.random.RandomState(8)
    for k in range(70):
        x, lean, tall = 96 + blades.normal(0, 9), np.clip(blades.normal(0, 50), -80, 80), blades.uniform(90, 230)
        i.colour(kit.mixed("#A99A5C", "#F4E6A8", blades.rand()))
        i.fill((x - 4, 248), (x - 2, 248 - tall / 2, x + lean * 0.4, 248 - tall * 0.8, x + lean, 248 - tall),
               (x + lean * 0.4 + 5, 248 - tall * 0.7, x + 5, 248 - tall / 2, x + 5, 248))


def _logo(i, words, mark):
    i.colour("#FFFFFF")
    mark(i)
    i.text(words, 282, 62, 88, "Roboto", spacing=2)


@printed(1032, 256, 504, 120, 3.6, worn=0.16)
def Tarnline(i):
    _logo(i, "TARNLINE", lambda i: i.line((8, 46), (20, 30, 32, 30, 44, 46), w=11).line((8, 76),
                                                                                        (20, 60, 32, 60, 44, 76), w=11))


@printed(1032, 384, 504, 120, 3.6, worn=0.16)
def Keldor(i):
    _logo(i, "KELDOR", lambda i: i.fill((62, 12), (108, 60), (62, 108), (16, 60), w=4))


@printed(1544, 256, 248, 120, 1.3, worn=0.15)
def ContainerNumber(i):
    i.colour("#FFFFFF").text("TNLU 482071", 122, 32, 42, spacing=1).text("22G1", 46, 74, 38)
    i.round(4, 98, 150, 5, 2).round(4, 108, 110, 5, 2)


@printed(1544, 384, 248, 120, 1.3, worn=0.15)
def Notice(i):
    i.colour("#C23B2E").round(2, 2, 244, 116, 6).colour("#FFFFFF").text("KEEP CLEAR", 124, 40, 46)
    i.text("AT ALL TIMES", 124, 86, 34)


@printed(1800, 256, 240, 248, 3.0, worn=0.3)
def Arrow(i):
    """Points up or, on the ground, ahead."""
    i.colour("#FFFFFF").fill((120, 8), (214, 112), (154, 112), (154, 240), (86, 240), (86, 112), (26, 112))


def _site(i, letter):
    i.colour("#FFFFFF").arc(124, 124, 106, w=20)
    for turn in range(45, 360, 90):
        with i.cut():
            i.line((124 + 90 * math.cos(math.radians(turn)), 124 + 90 * math.sin(math.radians(turn))),
                   (124 + 124 * math.cos(math.radians(turn)), 124 + 124 * math.sin(math.radians(turn))), w=16)
    i.colour("#FFFFFF").text(letter, 124, 126, 150, "Roboto")


@printed(0, 520, 248, 248, 4.0, worn=0.18)
def SiteA(i):
    _site(i, "A")


@printed(256, 520, 248, 248, 4.0, worn=0.18)
def SiteB(i):
    _site(i, "B")


@printed(512, 520, 248, 248, 1.0)
def Manhole(i):
    i.colour("#2A2E31").disc(124, 124, 122).colour("#6E7579").disc(124, 124, 110).colour("#565D61").disc(124, 124, 100)
    for row in range(-4, 5):
        for column in range(-4, 5):
            if math.hypot(row, column) < 4.4:
                i.colour("#80888C").round(124 + column * 21 - 7, 124 + row * 21 - 7, 14, 14, 3)


@printed(768, 520, 248, 248, 2.6)
def Oil(i):
    spots = np.random.RandomState(2)
    for _ in range(26):
        x, y, r = 124 + spots.normal(0, 34), 124 + spots.normal(0, 34), spots.uniform(16, 56)
        i.halo(x, y, r, (0, "#15181A", 0.22), (0.7, "#15181A", 0.14), (1, "#15181A", 0)).disc(x, y, r)


@printed(1024, 520, 504, 248, 4.5)
def Cracks(i):
    """Cracks filled with tar."""
    way = np.random.RandomState(4)

    def run(x, y, turn, length, w):
        while length > 0 and 8 < x < 496 and 8 < y < 240:
            turn += way.normal(0, 0.32)
            step = way.uniform(12, 26)
            after = x + step * math.cos(turn), y + step * math.sin(turn)
            i.colour("#1B1E20", 0.62).line((x, y), after, w=w)
            if way.rand() < 0.12 and w > 2.5:
                run(*after, turn + way.choice((-1, 1)) * way.uniform(0.7, 1.3), length * 0.5, w * 0.7)
            (x, y), length = after, length - step

    run(14, 130, 0.05, 520, 4.6)
    run(200, 20, 1.4, 260, 3.4)


@printed(1536, 520, 504, 120, 8.0)
def Tyres(i):
    """Rubber marks, or tracks in sand."""
    for y in (26, 94):
        i.fade((0, 0), (504, 0), (0, "#17191B", 0), (0.2, "#17191B", 0.42), (0.7, "#17191B", 0.3),
               (1, "#17191B", 0)).round(2, y - 11, 500, 22, 4)
        with i.cut():
            for x in range(6, 500, 11):
                i.line((x, y - 9), (x + 5, y), (x, y + 9), w=2)


@printed(1536, 648, 504, 120, 3.0)
def Hazard(i):
    with i.moved():
        i.pen.rectangle(2, 20, 500, 80)
        i.pen.clip()
        i.colour("#E9B93A").round(0, 0, 504, 120, 0)
        for x in range(-60, 560, 84):
            i.colour("#22282C").fill((x, 104), (x + 42, 104), (x + 124, 16), (x + 82, 16))


@printed(0, 776, 504, 240, 4.0)
def Rubble(i):
    """Small stones on sand."""
    stones = np.random.RandomState(6)
    for _ in range(190):
        x, y = 252 + stones.normal(0, 105), 120 + stones.normal(0, 46)
        r = stones.uniform(2, 8) * (1.5 if stones.rand() < 0.1 else 1)
        if not (12 < x < 492 and 12 < y < 228):
            continue
        points = [(x + r * stones.uniform(0.7, 1.2) * math.cos(a), y + r * stones.uniform(0.6, 1) * math.sin(a))
                  for a in np.arange(0, 6.28, 1.05)]
        i.colour("#4A3D2C", 0.55).fill(*[(px + r * 0.35, py + r * 0.45) for px, py in points], w=1)
        i.colour(kit.mixed("#A98F68", "#E8D8B8", stones.rand())).fill(*points, w=1)


def _spread(picture):
    """Gives transparent texels the colours of their neighbours.

    These colours show at the edges when the texture is drawn smaller.
    """
    alpha = picture[..., 3:]
    colour, known = picture[..., :3] * alpha, alpha
    result, filled = np.where(alpha > 0, picture[..., :3], 0), alpha > 0
    for shrink in (2, 4, 8, 16, 32):
        small = [
            np.asarray(
                Image.fromarray(np.uint8(np.clip(a, 0, 1) * 255)).resize(
                    (WIDTH // shrink, HEIGHT // shrink), Image.BOX).resize(
                        (WIDTH, HEIGHT), Image.BILINEAR), np.float32) / 255 for a in (colour, np.repeat(known, 3, -1))
        ]
        now = ~filled & (small[1][..., :1] > 0.02)
        result = np.where(now, small[0] / np.maximum(small[1], 0.02), result)
        filled |= now
    return np.concatenate([np.clip(result, 0, 1), alpha], -1)


def build():
    ink = Ink(WIDTH, HEIGHT, WIDTH)
    for draw, _ in PAINTERS:
        x, y, width, height, _ = PRINTS[draw.__name__]
        with ink.moved(x, y):
            ink.pen.rectangle(0, 0, width, height)
            ink.pen.clip()
            draw(ink)
    data = np.ndarray((HEIGHT, WIDTH, 4), np.uint8, ink.surface.get_data()).astype(np.float32) / 255
    alpha = data[..., 3:]
    picture = np.concatenate([data[..., 2::-1] / np.maximum(alpha, 1e-3), alpha], -1)
    v, u = np.meshgrid(np.arange(HEIGHT), np.arange(WIDTH), indexing="ij")
    spots = np.stack([u, v, 0 * u], -1).astype(np.float32)
    picture[..., :3] *= (0.90 + 0.2 * noise(spots, 1 / 24, 3, 4))[..., None]
    flakes = noise(spots, 1 / 14, 9, 4)
    for draw, worn in PAINTERS:
        x, y, width, height, _ = PRINTS[draw.__name__]
        if worn:
            part = np.s_[y:y + height, x:x + width]
            picture[part][..., 3] *= 0.92 * (1 - kit.step(flakes[part], 0.76 - worn * 0.6, 0.07))
    kit.save_picture(_spread(picture), "Textures/Prints.png")


if __name__ == "__main__":
    build()

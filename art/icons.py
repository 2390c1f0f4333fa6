"""Flat pictures of the interface: most are white on a transparent background, and coloured by the game."""
import math

from ink import WHITE, Ink

ICONS = {}


def icon(group, size=128, variants=("", ), **options):
    """Registers a drawing. If it has a second variant, that is the filled form."""

    def register(draw):
        for variant in variants:
            ICONS[f"{group}/{draw.__name__}{variant}"] = draw, size, dict(
                options, **({"solid": bool(variant)} if len(variants) > 1 else {}))
        return draw

    return register


SIDEBAR = dict(group="Menu", variants=("", "Selected"))


@icon(**SIDEBAR)
def Play(i, solid):
    i.shape(solid, (30, 18), (80, 50), (30, 82), w=9)


@icon(**SIDEBAR)
def Profile(i, solid):
    i.disc(50, 32, 19) if solid else i.arc(50, 32, 17)
    i.shape(solid, (18, 84), (18, 62, 33, 58, 50, 58), (67, 58, 82, 62, 82, 84))


@icon(**SIDEBAR)
def Inventory(i, solid):
    i.line((36, 30), (36, 17), (64, 17), (64, 30))
    i.shape(solid, (16, 32), (84, 32), (84, 82), (16, 82))
    if solid:
        with i.cut():
            i.line((8, 55), (92, 55), w=6).round(42, 47, 16, 17, 3)
    i.line((16, 55), (40, 55)).line((60, 55), (84, 55)) if not solid else None
    i.round(43, 48, 14, 15, 3, 0 if solid else 6)


@icon(**SIDEBAR)
def Clan(i, solid):
    i.shape(solid, (50, 12), (82, 24), (82, 52), (82, 70, 68, 82, 50, 90), (32, 82, 18, 70, 18, 52), (18, 24))
    star = [(50 + r * math.sin(a), 50 - r * math.cos(a))
            for a, r in ((k * math.pi / 5, 17 if k % 2 == 0 else 7.5) for k in range(10))]
    with (i.cut() if solid else i.moved()):
        i.fill(*star, w=2)


@icon(**SIDEBAR)
def Friends(i, solid):
    i.disc(36, 34, 16) if solid else i.arc(36, 34, 14)
    i.shape(solid, (10, 80), (10, 62, 22, 58, 36, 58), (50, 58, 62, 62, 62, 80))
    i.arc(65, 34, 14, -95, 95)
    i.line((72, 59), (84, 62, 90, 68, 90, 80), (80, 80))


@icon(**SIDEBAR)
def Settings(i, solid):
    teeth = []
    for k in range(8):
        a = k * 45 - 90
        for d, r in ((-13, 31), (-8, 41), (8, 41), (13, 31)):
            teeth.append((50 + r * math.cos(math.radians(a + d)), 50 + r * math.sin(math.radians(a + d))))
    i.shape(solid, *teeth, w=6)
    if solid:
        with i.cut():
            i.disc(50, 50, 13)
    else:
        i.arc(50, 50, 12, w=6)


@icon(**SIDEBAR)
def Messages(i, solid):
    i.shape(solid, (14, 20), (86, 20), (86, 68), (52, 68), (34, 84), (34, 68), (14, 68))
    with (i.cut() if solid else i.moved()):
        for x in (34, 50, 66):
            i.disc(x, 44, 4.8)


@icon("Menu")
def ArrowLeft(i):
    i.line((62, 20), (32, 50), (62, 80), w=10)


@icon("Menu")
def ArrowRight(i):
    i.line((38, 20), (68, 50), (38, 80), w=10)


@icon("Menu")
def ArrowDown(i):
    i.line((20, 38), (50, 68), (80, 38), w=10)


@icon("Menu")
def Close(i):
    i.line((24, 24), (76, 76), w=10).line((76, 24), (24, 76), w=10)


@icon("Menu")
def Check(i):
    i.line((18, 52), (40, 74), (82, 28), w=11)


@icon("Menu")
def Search(i):
    i.arc(43, 43, 25, w=9).line((62, 62), (82, 82), w=11)


@icon("Menu")
def Plus(i):
    i.line((50, 20), (50, 80), w=10).line((20, 50), (80, 50), w=10)


@icon("Menu")
def Retry(i):
    i.arc(50, 52, 29, -50, 230, w=9)
    i.fill((66, 12), (73, 39), (46, 34), w=4)


@icon("Menu")
def Edit(i):
    i.line((24, 76), (28, 58), (66, 20), (80, 34), (42, 72), close=True).line((58, 28), (72, 42))


@icon("Menu")
def Lock(i):
    i.arc(50, 38, 18, 180, 360, w=9).line((32, 38), (32, 46), w=9).line((68, 38), (68, 46), w=9)
    i.round(20, 46, 60, 42, 8)
    with i.cut():
        i.disc(50, 64, 7).line((50, 66), (50, 76), w=6)


@icon("Menu")
def World(i):
    """For parties that anyone may join."""
    i.arc(50, 50, 36).line((14, 50), (86, 50), w=6)
    with i.moved(50, 50, scale=(0.45, 1)):
        i.arc(0, 0, 36, w=8)


@icon("Menu")
def Region(i):
    i.line((50, 90), (24, 62, 20, 50, 20, 40), (20, 22, 33, 10, 50, 10), (67, 10, 80, 22, 80, 40),
           (80, 50, 76, 62, 50, 90), close=True, w=8)
    i.disc(50, 40, 11)


@icon("Menu")
def Signal(i):
    for k in range(4):
        i.round(14 + k * 20, 70 - k * 17, 12, 16 + k * 17, 3)


@icon("Menu")
def Send(i):
    i.fill((14, 18), (88, 50), (14, 82), (24, 50), w=6)
    with i.cut():
        i.line((26, 50), (58, 50), w=6)


@icon("Menu")
def AddFriend(i):
    i.disc(40, 32, 17).fill((10, 84), (10, 62, 24, 58, 40, 58), (56, 58, 66, 62, 68, 72), (68, 84), w=6)
    with i.cut():
        i.disc(76, 66, 22)
    i.line((76, 50), (76, 82), w=8).line((60, 66), (92, 66), w=8)


@icon("Menu")
def Crown(i):
    i.fill((14, 30), (34, 48), (50, 20), (66, 48), (86, 30), (78, 74), (22, 74), w=6).round(20, 82, 60, 8, 3)


@icon("Menu")
def Medal(i):
    i.fill((28, 8), (44, 8), (56, 40), (42, 44), w=3).fill((72, 8), (56, 8), (44, 40), (58, 44), w=3)
    with i.cut():
        i.disc(50, 64, 30)
    i.arc(50, 64, 22, w=8)
    i.fill(*star(50, 64, 12, 5.5))


@icon("Menu")
def Craft(i):
    with i.moved(50, 50, 45):
        i.round(-5, -20, 10, 58, 4).round(-20, -38, 40, 20, 5)
    with i.cut():
        i.line((74, 26), (26, 74), w=22)
    with i.moved(50, 50, -45):
        i.round(-6, -18, 12, 56, 5).arc(0, -28, 13, -50, 230, w=9)


@icon("Menu")
def Key(i):
    i.arc(32, 50, 17, w=9).line((50, 50), (88, 50), (88, 66), w=9).line((72, 50), (72, 62), w=9)


@icon("Menu")
def Statistics(i):
    for x, h in ((16, 34), (42, 62), (68, 46)):
        i.round(x, 84 - h, 17, h, 4)


@icon("Menu")
def Progress(i):
    """Rotated by the game while something loads."""
    for k in range(12):
        a = math.radians(k * 30)
        i.colour(WHITE, 0.12 + 0.88 * k / 11)
        i.line((50 + 24 * math.cos(a), 50 + 24 * math.sin(a)), (50 + 38 * math.cos(a), 50 + 38 * math.sin(a)), w=7)


def star(x, y, outer, inner, points=5):
    return [(x + r * math.sin(a), y - r * math.cos(a))
            for a, r in ((k * math.pi / points, outer if k % 2 == 0 else inner) for k in range(2 * points))]


# Sights ---------------------------------------------------------------------------------------


def strokes(i, gap, length, w=6):
    for a in range(0, 360, 90):
        c, s = math.cos(math.radians(a)), math.sin(math.radians(a))
        i.line((50 + c * gap, 50 + s * gap), (50 + c * (gap + length), 50 + s * (gap + length)), w=w)


@icon("Menu")
def SightDefaultDynamic(i):
    strokes(i, 18, 18)
    i.disc(50, 50, 4)


@icon("Menu")
def SightClassicDynamic(i):
    strokes(i, 20, 22)


@icon("Menu")
def SightClassicStatic(i):
    strokes(i, 9, 22)


@icon("Menu")
def SightPoint(i):
    i.disc(50, 50, 8)


# Touch controls: more pixels, because they are shown larger ------------------------------------


@icon("Controls", 256)
def ShootGun(i):
    for x, y in ((28, 10), (50, 2), (72, 10)):
        with i.moved(x, y):
            i.fill((-8, 34), (-8, 16, -4, 8, 0, 4), (4, 8, 8, 16, 8, 34)).round(-8, 39, 16, 34,
                                                                                2).round(-10, 77, 20, 7, 2)


@icon("Controls", 256)
def ShootKnife(i):
    with i.moved(50, 50, 45):
        i.fill((-8, 8), (-8, -34), (-8, -42, 2, -48, 8, -52), (8, 8)).round(-15, 11, 30, 7, 3).round(-7, 21, 14, 30, 5)


@icon("Controls", 256)
def ShootBomb(i):
    bomb(i)


def bomb(i):
    i.round(16, 34, 68, 48, 7)
    with i.cut():
        i.round(26, 43, 30, 16, 3)
        for x in (30, 41, 52):
            for y in (67, 75):
                i.disc(x, y, 3.4)
        i.disc(70, 58, 8)
    i.disc(70, 58, 4)
    i.line((30, 32), (30, 20), (58, 20), (58, 32), w=5).line((58, 20), (70, 14), (78, 20), w=4)


@icon("Controls", 256)
def Defuse(i):
    """Pliers."""
    with i.moved(50, 50, 45):
        i.line((-5, 0), (-18, 14, -16, 34, -13, 46), w=9).line((5, 0), (18, 14, 16, 34, 13, 46), w=9)
        i.fill((-3, 2), (-16, -10), (-14, -34), (-3, -46), (-3, -20), w=5).fill((3, 2), (16, -10), (14, -34), (3, -46),
                                                                                (3, -20), w=5)
        i.disc(0, 0, 9)
        with i.cut():
            i.disc(0, 0, 3.5)


def man(i, head, *limbs):
    i.disc(*head, 9.5)
    for limb in limbs:
        i.line(*limb, w=10)


@icon("Controls", 256)
def Jump(i):
    man(i, (40, 20), ((40, 37), (40, 56)), ((40, 39), (24, 32), (18, 16)), ((40, 39), (56, 32), (62, 16)),
        ((40, 56), (25, 64), (33, 80)), ((40, 56), (55, 64), (47, 80)))
    i.line((22, 94), (58, 94), w=5)
    i.line((82, 90), (82, 34), w=8).line((70, 48), (82, 33), (94, 48), w=8)


@icon("Controls", 256)
def CrouchOff(i):
    """Shown while the player stands. Pressing it makes them crouch."""
    man(i, (50, 14), ((50, 31), (50, 56)), ((50, 33), (36, 42), (42, 56)), ((50, 33), (64, 42), (72, 36)),
        ((50, 56), (42, 74), (42, 92)), ((50, 56), (60, 74), (62, 92)))


@icon("Controls", 256)
def CrouchOn(i):
    man(i, (54, 30), ((50, 47), (42, 68)), ((51, 49), (60, 62), (74, 58)), ((42, 68), (64, 72), (62, 92)),
        ((42, 68), (38, 90), (22, 92)))


@icon("Controls", 256)
def Aim(i):
    i.arc(50, 50, 30, w=6)
    strokes(i, 18, 26, 6)
    i.disc(50, 50, 4)


@icon("Controls", 256)
def Drop(i):
    i.line((50, 12), (50, 54), w=10).fill((28, 46), (72, 46), (50, 70), w=6).line((18, 74), (18, 88), (82, 88),
                                                                                  (82, 74), w=8)


@icon("Controls", 256)
def Reload(i):
    i.arc(50, 50, 34, -60, 180, w=8).fill((4, 52), (28, 52), (16, 34), w=4)
    with i.moved(50, 50, scale=0.5):
        for x in (-16, 4):
            i.fill((x, -8), (x, -20, x + 3, -26, x + 6, -30),
                   (x + 9, -26, x + 12, -20, x + 12, -8)).round(x, -4, 12, 30, 2)


@icon("Controls", 512)
def JoystickBase(i):
    i.colour(WHITE, 0.10).disc(50, 50, 48).colour(WHITE, 0.45).arc(50, 50, 48, w=1.4)
    for a in range(0, 360, 90):
        with i.moved(50, 50, a):
            i.line((-4, -36), (0, -40), (4, -36), w=1.8)


@icon("Controls", 256)
def JoystickStick(i):
    i.halo(50, 50, 48, (0, WHITE, 0.55), (0.75, WHITE, 0.45), (1, WHITE, 0.75)).disc(50, 50, 47)


@icon("Controls", 256)
def ButtonRound(i):
    i.colour("#10151A", 0.45).disc(50, 50, 48).colour(WHITE, 0.5).arc(50, 50, 47.5, w=1.8)


# HUD ------------------------------------------------------------------------------------------


@icon("Hud")
def Health(i):
    i.round(38, 14, 24, 72, 5).round(14, 38, 72, 24, 5)


@icon("Hud")
def Armour(i):
    i.fill((50, 10), (84, 22), (84, 50), (84, 70, 68, 82, 50, 90), (32, 82, 16, 70, 16, 50), (16, 22), w=3)
    with i.cut():
        i.line((50, 22), (50, 78), w=5)


@icon("Hud", 256)
def HitDirection(i):
    """An arc above the middle of the screen. The game rotates it towards the attacker."""
    for k in range(24):
        i.colour(WHITE, math.sin(math.pi * (k + 0.5) / 24))
        i.pen.set_line_cap(0)
        i.arc(50, 62, 50, -118 + k * 56 / 24, -118 + (k + 1.06) * 56 / 24, w=7)


@icon("Hud", 64)
def MarkerStroke(i):
    i.line((50, 12), (50, 88), w=16)


@icon("Hud", 64)
def Line(i):
    i.pen.rectangle(0, 0, 100, 100)
    i.pen.fill()


@icon("Hud", 256)
def LineBlur(i):
    """Bright in the middle, fading to both sides."""
    i.fade((0, 0), (100, 0), (0, WHITE, 0), (0.5, WHITE, 0.8), (1, WHITE, 0))
    i.pen.rectangle(0, 0, 100, 100)
    i.pen.fill()


@icon("Hud", 512)
def ScopeMask(i):
    """Black around the round view of a scope."""
    i.colour("#000000")
    i.pen.rectangle(0, 0, 100, 100)
    i.pen.fill()
    for k in range(12):
        with i.cut():
            i.pen.set_source_rgba(0, 0, 0, 0.35)
            i.disc(50, 50, 49 - k * 0.25)


@icon("Hud", 512)
def CollimatorGlass(i):
    i.halo(50, 50, 50, (0, "#BFE6F2", 0.05), (0.8, "#9FD2E6", 0.14), (0.97, "#6FB2CC", 0.35),
           (1, "#1A2228", 0.9)).disc(50, 50, 50)


@icon("Hud")
def CollimatorPoint(i):
    i.halo(50, 50, 46, (0, "#FFFFFF", 1), (0.22, "#FF5A48", 1), (0.35, "#FF3B2E", 0.45),
           (1, "#FF3B2E", 0)).disc(50, 50, 46)


@icon("Hud")
def Dead(i):
    skull(i)


def skull(i):
    i.fill((50, 8), (76, 8, 90, 26, 88, 46), (86, 58, 80, 62, 74, 66), (74, 84), (26, 84), (26, 66),
           (20, 62, 14, 58, 12, 46), (10, 26, 24, 8, 50, 8))
    with i.cut():
        i.disc(33, 44, 10).disc(67, 44, 10).fill((50, 54), (56, 66), (44, 66), w=2)
        for x in (40, 50, 60):
            i.line((x, 76), (x, 90), w=4)


@icon("Hud")
def HeadShot(i):
    i.disc(44, 44, 30).round(28, 62, 32, 24, 6)
    with i.cut():
        i.line((44, 44), (98, 24), w=17).disc(44, 44, 9)
    i.line((50, 42), (94, 26), w=6).disc(44, 44, 5)


@icon("Hud")
def Penetrated(i):
    i.round(40, 8, 20, 84, 3)
    with i.cut():
        i.line((10, 50), (90, 50), w=20)
    i.line((8, 50), (74, 50), w=8).fill((72, 36), (94, 50), (72, 64), w=4)


@icon("Hud")
def BestPlayer(i):
    i.fill(*star(50, 52, 42, 18), w=5)


@icon("Hud")
def Leader(i):
    Crown(i)


def speaker(i):
    i.fill((14, 38), (30, 38), (50, 20), (50, 80), (30, 62), (14, 62), w=5)


@icon("Hud")
def Muted(i):
    speaker(i)
    i.line((64, 38), (88, 62), w=8).line((88, 38), (64, 62), w=8)


@icon("Hud")
def Speaking(i):
    speaker(i)
    i.arc(52, 50, 18, -45, 45, w=7).arc(52, 50, 34, -45, 45, w=7)


@icon("Hud")
def Microphone(i):
    i.round(36, 8, 28, 50, 14).arc(50, 46, 27, 0, 180, w=7).line((50, 74), (50, 90), w=7).line((34, 90), (66, 90), w=7)


@icon("Hud")
def Attention(i):
    i.fill((50, 12), (92, 86), (8, 86), w=8)
    with i.cut():
        i.line((50, 38), (50, 60), w=9).disc(50, 74, 5.5)


@icon("Hud")
def Pause(i):
    i.round(24, 18, 18, 64, 5).round(58, 18, 18, 64, 5)


@icon("Hud")
def Chat(i):
    Messages(i, True)


@icon("Hud")
def Letter(i):
    """A private message, as opposed to the match's chat."""
    i.round(10, 22, 80, 56, 7)
    with i.cut():
        i.line((16, 30), (50, 56), (84, 30), w=6)


@icon("Hud")
def Shop(i):
    i.line((8, 18), (24, 18), (36, 64), (78, 64), w=8).fill((28, 28), (90, 28), (80, 54), (35, 54),
                                                            w=4).disc(42, 80, 7).disc(72, 80, 7)


@icon("Hud")
def Map(i):
    i.line((12, 24), (36, 14), (64, 26), (88, 16), (88, 76), (64, 86), (36, 74), (12, 84), close=True).line(
        (36, 14), (36, 74), w=5).line((64, 26), (64, 86), w=5)


@icon("Hud")
def Bomb(i):
    bomb(i)


@icon("Hud")
def SiteA(i):
    i.round(10, 10, 80, 80, 12)
    with i.cut():
        i.text("A", 50, 50, 72)


@icon("Hud")
def SiteB(i):
    i.round(10, 10, 80, 80, 12)
    with i.cut():
        i.text("B", 50, 50, 72)


@icon("Hud", 256)
def EmblemCt(i):
    """Guards: a tower on a shield."""
    i.line((50, 6), (86, 18), (86, 50), (86, 72, 70, 86, 50, 94), (30, 86, 14, 72, 14, 50), (14, 18), close=True, w=6)
    i.fill((30, 28), (38, 28), (38, 35), (46, 35), (46, 28), (54, 28), (54, 35), (62, 35), (62, 28), (70, 28), (70, 44),
           (64, 48), (66, 70), (34, 70), (36, 48), (30, 44), w=1)
    with i.cut():
        i.round(45, 54, 10, 18, 5)


@icon("Hud", 256)
def EmblemTr(i):
    """Raiders: claw marks."""
    i.line((50, 5), (95, 50), (50, 95), (5, 50), close=True, w=6)
    for x, s in ((-17, 0.82), (0, 1), (17, 0.82)):
        with i.moved(50 + x, 50, 16, s):
            i.fill((-1, -30), (6, -18, 7, 8, 2, 32), (-7, 10, -8, -14, -1, -30), w=2)


# Radar: a dark edge makes most icons stand out from the map -------------------------------------


def edged(draw):
    """Draws an icon twice: first wider and dark, then in white. The game's colours leave the edge dark."""

    def both(i):
        i.colour("#0B1014", 0.85)
        draw(i, 9)
        i.colour(WHITE)
        draw(i, 0)

    both.__name__ = draw.__name__
    return both


@icon("Radar", 64)
@edged
def Balloon(i, edge):
    i.disc(50, 50, 33 + edge)


@icon("Radar", 64)
@edged
def EdgeArrow(i, edge):
    i.fill((50, 18), (80, 76), (50, 62), (20, 76), w=6 + 2 * edge)


@icon("Radar", 64)
@edged
def Died(i, edge):
    i.line((28, 28), (72, 72), w=13 + 2 * edge).line((72, 28), (28, 72), w=13 + 2 * edge)


@icon("Radar", 64)
@edged
def LastPosition(i, edge):
    i.arc(50, 50, 30, w=10 + 2 * edge).disc(50, 50, 9 + edge)


def plate(i):
    """Draws a light plate with a dark edge, for a dark symbol on top of it."""
    i.colour("#0B1014", 0.85).round(5, 5, 90, 90, 20).colour(WHITE).round(12, 12, 76, 76, 14).colour("#0B1014")


@icon("Radar", 64)
def Bomb(i):
    plate(i)
    with i.moved(17, 17, scale=0.66):
        bomb(i)


@icon("Radar", 64)
def SiteA(i):
    plate(i)
    i.text("A", 50, 50, 72)


@icon("Radar", 64)
def SiteB(i):
    plate(i)
    i.text("B", 50, 50, 72)


@icon("Radar", 192)
def Sight(i):
    """The area in front of the player."""
    i.halo(50, 50, 50, (0, WHITE, 0.75), (1, WHITE, 0))
    i.pen.move_to(50, 50)
    i.pen.arc(50, 50, 50, math.radians(-125), math.radians(-55))
    i.pen.fill()


# Backgrounds, frames and glows ----------------------------------------------------------------


@icon("Shapes", 96)
def Panel(i):
    i.round(0, 0, 100, 100, 16)


@icon("Shapes", 96)
def Frame(i):
    i.round(2, 2, 96, 96, 14, w=4)


@icon("Shapes", 96)
def Cut(i):
    """A panel with two clipped corners."""
    i.fill((26, 0), (100, 0), (100, 74), (74, 100), (0, 100), (0, 26))


@icon("Shapes", 256)
def Glow(i):
    i.halo(50, 50, 50, (0, WHITE, 1), (0.35, WHITE, 0.45), (0.7, WHITE, 0.1), (1, WHITE, 0)).disc(50, 50, 50)


@icon("Shapes", 256)
def Circle(i):
    i.disc(50, 50, 49.5)


@icon("Shapes", 256)
def Ring(i):
    i.arc(50, 50, 46, w=7)


@icon("Shapes", 128)
def FadeRight(i):
    i.fade((0, 0), (100, 0), (0, WHITE, 1), (1, WHITE, 0))
    i.pen.rectangle(0, 0, 100, 100)
    i.pen.fill()


@icon("Menu", 128)
def Rarity(i):
    """Shines up from the foot of an item's tile, in the colour of its rarity."""
    i.fade((0, 100), (0, 0), (0, WHITE, 0.5), (0.45, WHITE, 0.18), (1, WHITE, 0))
    i.pen.rectangle(0, 0, 100, 100)
    i.pen.fill()
    i.colour("#FFFFFF").pen.rectangle(0, 94, 100, 6)
    i.pen.fill()


@icon("Shapes", 96)
def RowOwn(i):
    """A row of the kill list that concerns the local player."""
    i.colour("#10151A", 0.75).round(1, 1, 98, 98, 14).colour("#E5483B").round(3, 3, 94, 94, 13, w=6)


@icon("Shapes", 96)
def RowOther(i):
    i.colour("#10151A", 0.6).round(0, 0, 100, 100, 14)


if __name__ == "__main__":
    for name, (draw, size, options) in ICONS.items():
        ink = Ink(size)
        draw(ink, **options)
        ink.save(f"Pictures/{name}.png")

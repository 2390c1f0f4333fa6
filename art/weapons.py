"""The weapons, made from cut-out, rounded side views. The barrel is along z, the grip at the origin.

Everything that moves and every optical sight is a separate part (Magazine1, Sight and so on); the rest is the Body.
"""
import os

import bmesh
import bpy
import numpy as np

import kit
from kit import Shape, mix, noise, rgb, step

GUNS = {}


class Gun(Shape):
    """A weapon being built. Points are (z, y): forward and up. Shapes with the same `part` move together.

    Players see a weapon from above and from the left, so that is where levers, screws and grooves matter.
    """

    muzzle = (0, 0.05)
    left = None  # where the left hand holds it: (z, y)

    def __init__(self):
        super().__init__()
        self.grooves = []  # painted on both sides: (z, y) of start and end, half the width

    def side(self, outline, width, material="Main", part="Body", bevel=0.0022, x=0.0):
        """Adds a plate of that width, cut to an outline."""
        count, w = len(outline), width / 2
        points = [(x - w, y, z) for z, y in outline] + [(x + w, y, z) for z, y in outline]
        faces = [tuple(range(count)), tuple(range(count, 2 * count))]
        faces += [(i, (i + 1) % count, count + (i + 1) % count, count + i) for i in range(count)]
        return self.part(points, faces, material, bones=part, bevel=bevel, steps=2 if bevel > 0.0025 else 1)

    def bar(self, z0, z1, y0, y1, width, material="Main", part="Body", bevel=0.0022, x=0.0):
        return self.box((x, (y0 + y1) / 2, (z0 + z1) / 2), (width, y1 - y0, z1 - z0), material, bevel, bones=part,
                        steps=2 if bevel > 0.0025 else 1)

    def rod(self, z0, z1, y, r, material="Detail", part="Body", sides=14, end=None, x=0.0):
        return self.tube((x, y, z0), (x, y, z1), r, material, sides, end_radius=end, bones=part)

    def turned(self, y, profile, material="Detail", part="Body", sides=14, x=0.0):
        """Adds a round part along the barrel. `profile` is (z, radius) from back to front."""
        return self.loft([((x, y, z), (r, 0, 0), (0, r, 0)) for z, r in profile], material, sides, bones=part)

    def barrel(self, z0, z1, y, r, material="Detail", end=None, part="Body"):
        """Adds a tube with a rim, dark inside."""
        end = end or r
        self.turned(y, [(z0, r), (z1 - 0.0012, end), (z1, end * 0.86)], material, part)
        self.rod(z1, z1 + 0.0003, y, end * 0.56, "Hole", part, 10)

    def hider(self, z0, z1, y, r):
        """Adds the slotted end of a barrel."""
        self.turned(y, [(z0, r * 0.82), (z0 + 0.003, r), (z1 - 0.002, r), (z1, r * 0.85)])
        self.rod(z1, z1 + 0.0003, y, r * 0.55, "Hole", sides=10)
        middle, half = (z0 + z1) / 2, (z1 - z0) * 0.3
        for x, height in ((r * 0.72, 0.0035), (-r * 0.72, 0.0035), (0, 0.0)):
            if height:
                self.bar(middle - half, middle + half, y - height / 2, y + height / 2, r * 0.62, "Hole", bevel=0, x=x)
            else:
                self.bar(middle - half, middle + half, y + r * 0.5, y + r + 0.0002, 0.0035, "Hole", bevel=0)

    def pins(self, half, *places, r=0.0032, material="Bolt"):
        """Adds screws or rivets that show on both sides of a body. `half` is half the body's width."""
        for z, y in places:
            self.tube((-half - 0.0007, y, z), (half + 0.0007, y, z), r, material, 8, bones="Body", smooth=False)
            self.groove((z - r * 0.5, y - r * 0.4), (z + r * 0.5, y + r * 0.4), half=0.0005)  # for the screwdriver

    def lever(self, z, y, half, length=0.018, lean=0.0, side=-1):
        """Adds a switch for the thumb: a knob with an arm, by default on the left."""
        x = side * half
        self.tube((x, y, z), (x + side * 0.0032, y, z), 0.0052, "Detail", 10, bones="Body", smooth=False)
        end = z + length * np.cos(np.radians(lean)), y + length * np.sin(np.radians(lean))
        n = np.array([-(end[1] - y), end[0] - z]) / length * 0.0024
        self.side([(z + n[0], y + n[1]), (end[0] + n[0], end[1] + n[1]), (end[0] - n[0], end[1] - n[1]),
                   (z - n[0], y - n[1])], 0.0034, "Detail", bevel=0.0006, x=x + side * 0.0017)

    def groove(self, *points, half=0.0007):
        """Adds a painted line on both sides, through these points (z, y)."""
        self.grooves += [(*a, *b, half) for a, b in zip(points, points[1:])]

    def number(self, z, y, digits, high=0.0055):
        """Adds a painted number on both sides. It is mirrored on one, so it may only contain 0, 1 and 8."""
        for i, digit in enumerate(digits):
            a, b, m = z + i * high * 0.95, z + i * high * 0.95 + high * 0.5, y + high / 2
            if digit == "1":
                self.groove(((a + b) / 2, y), ((a + b) / 2, y + high), half=0.00045)
            else:
                self.groove((a, y), (b, y), (b, y + high), (a, y + high), (a, y), half=0.00045)
            if digit == "8":
                self.groove((a, m), (b, m), half=0.00045)

    def loop(self, z, y, x=0.0):
        """Adds a ring for the sling."""
        self.strip([(z - 0.009, y), (z - 0.007, y - 0.012), (z + 0.007, y - 0.012), (z + 0.009, y)], 0.0026, 0.0035)

    def strip(self, points, thick, width, material="Detail", part="Body"):
        """Adds a bent band, such as a trigger guard."""
        for (z0, y0), (z1, y1) in zip(points, points[1:]):
            a = np.array([z1 - z0, y1 - y0])
            n = np.array([-a[1], a[0]]) / np.linalg.norm(a) * thick / 2
            e = a / np.linalg.norm(a) * thick * 0.3
            self.side([(z0 + n[0] - e[0], y0 + n[1] - e[1]), (z1 + n[0] + e[0], y1 + n[1] + e[1]),
                       (z1 - n[0] + e[0], y1 - n[1] + e[1]), (z0 - n[0] - e[0], y0 - n[1] - e[1])], width, material,
                      part, 0)

    def trigger(self, z=0.035, y=0.012, size=0.05):
        self.strip([(z - size / 2, y), (z - size / 2 + 0.002, y - 0.026), (z - size / 2 + 0.011, y - 0.035),
                    (z + size / 2 - 0.010, y - 0.035), (z + size / 2 - 0.001, y - 0.025), (z + size / 2, y)], 0.0038,
                   0.010)
        self.strip([(z + 0.002, y), (z + 0.005, y - 0.010), (z + 0.002, y - 0.019), (z + 0.004, y - 0.026)], 0.0046,
                   0.0065, "Bolt")

    def grip(self, height=0.10, depth=0.046, lean=0.028, top=0.016, width=0.032, material="Second"):
        """Adds a grip with hollows for the fingers, and grooves for a firm hold."""
        h, d = height, depth / 2
        front = [(d, top), (d - 0.004, top - h * 0.22), (d - lean * 0.30 - 0.001, top - h * 0.33),
                 (d - lean * 0.42 - 0.006, top - h * 0.46), (d - lean * 0.62 - 0.001, top - h * 0.60),
                 (d - lean * 0.75 - 0.006, top - h * 0.75), (d - lean - 0.001, top - h * 0.92),
                 (d - lean - 0.004, top - h)]
        back = [(-d - lean, top - h + 0.005), (-d - lean * 0.62, top - h * 0.55), (-d - 0.002, top - h * 0.25),
                (-d + 0.004, top)]
        self.side(front + back, width, material, bevel=0.006)
        for i in range(7):
            t = 0.30 + i * 0.085
            middle = -lean * t
            self.groove((middle - d * 0.62, top - h * t), (middle + d * 0.5, top - h * (t + 0.05)), half=0.0006)

    def rail(self, z0, z1, y, width=0.020, part="Body"):
        self.bar(z0, z1, y - 0.004, y, width * 0.8, "Detail", part, 0)
        for z in np.arange(z0 + 0.003, z1 - 0.004, 0.0105):
            self.side([(z, y), (z + 0.0058, y), (z + 0.0050, y + 0.0036), (z + 0.0008, y + 0.0036)], width, "Detail",
                      part, 0)

    def post(self, z, y, height=0.025, width=0.006):
        """Adds an iron sight."""
        self.side([(z - 0.008, y), (z + 0.008, y), (z + 0.004, y + height), (z - 0.004, y + height)], width, "Detail",
                  bevel=0.001)

    def notch(self, z, y, height):
        """Adds the rear sight: two thin posts to look between."""
        self.bar(z - 0.007, z + 0.007, y, y + 0.005, 0.018, "Detail", bevel=0)
        for x in (-0.0075, 0.0075):
            self.bar(z - 0.005, z + 0.005, y, y + height, 0.003, "Detail", bevel=0, x=x)

    def port(self, z0, z1, y0, y1, half):
        """Adds the bolt and its opening on the right side of a body. `half` is half the body's width."""
        self.bar(z0 - 0.003, z1 + 0.003, y0 - 0.002, y1 + 0.002, 0.0012, "Hole", bevel=0, x=half)
        middle = (y0 + y1) / 2
        self.bar(z0, z1 - 0.014, y0 + 0.001, y1 - 0.001, 0.016, "Bolt", "Gunlock1", 0.0015, x=half - 0.0066)
        self.rod(z1 - 0.014, z1, middle, (y1 - y0) * 0.36, "Bolt", "Gunlock1", 10, x=half - 0.0052)
        self.bar(z0 - 0.004, z1 + 0.004, y0 - 0.007, y0 - 0.003, 0.003, "Detail", bevel=0.0008, x=half + 0.0004)

    def curved_magazine(self, z, top, length, depth=0.034, bend=0.0, width=0.022, lean=0.0, material="Mag"):
        """Adds a magazine with pressed ribs. `bend` curves it forward, `lean` tilts it."""
        steps = 7
        front, back = [], []
        for i in range(steps + 1):
            t = i / steps
            shift = bend * t * t + lean * t
            front.append((z + depth / 2 + shift, top - length * t + bend * 0.35 * t))
            back.append((z - depth / 2 + shift, top - length * t))
        self.side(front + back[::-1], width, material, "Magazine1", 0.003)
        for part in (0.30, 0.70):
            self.groove(
                *[(b[0] + (f[0] - b[0]) * part, b[1] + (f[1] - b[1]) * part) for f, b in zip(front[1:-1], back[1:-1])],
                half=0.0011)
        (z0, y0), (z1, y1) = back[-1], front[-1]  # the floor plate
        self.side([(z0 - 0.003, y0 + 0.003), (z1 + 0.003, y1 + 0.003), (z1 + 0.003, y1 - 0.007),
                   (z0 - 0.003, y0 - 0.007)], width + 0.005, material, "Magazine1", 0.003)

    def collimator(self, z, y):
        """Adds a red-dot sight with glass. The eye looks through its centre, 0.032 above its base."""
        self.bar(z - 0.026, z + 0.026, y, y + 0.010, 0.030, "Detail", "CollimatorSight", 0.002)
        ring = [((0, y + 0.032, z + d), (r, 0, 0), (0, r, 0), 0.25)
                for d, r in ((-0.03, 0.0215), (-0.026, 0.0235), (0.026, 0.0235), (0.032, 0.0215))]
        inner = [((0, y + 0.032, z + d), (0.0185, 0, 0), (0, 0.0185, 0), 0.25) for d in (0.032, -0.03)]
        self.loft(ring + inner + ring[:1], "Detail", 16, closed=(False, False), bones="CollimatorSight")
        disc = [((0, y + 0.032, z + 0.020 + d), (0.0187, 0, 0), (0, 0.0187, 0), 0.25) for d in (0, 0.001)]
        self.loft(disc, "Glass", 16, smooth=False, bones="SightLense")
        self.loft([((0, y + 0.032, z + 0.0185 + d), (0.0012, 0, 0), (0, 0.0012, 0)) for d in (0, 0.0005)], "Point", 6,
                  smooth=False, bones="SightReticle")
        self.bar(z - 0.012, z + 0.012, y + 0.006, y + 0.030, 0.008, "Detail", "Sight", 0.002, x=0.026)
        self.tube((-0.022, y + 0.006, z), (-0.0215, y + 0.006, z), 0.006, "Bright", 10, bones="Sight", smooth=False)
        self.tube((0, y + 0.052, z - 0.006), (0, y + 0.0585, z - 0.006), 0.0055, "Detail", 10, bones="Sight",
                  smooth=False)

    def scope(self, z, y, length=0.30):
        """Adds a telescopic sight on two rings."""
        h, e = y + 0.034, length / 2
        for d in (-0.05, 0.05):
            self.bar(z + d - 0.010, z + d + 0.010, y, y + 0.022, 0.026, "Detail", "Sight", 0.002)
            self.turned(h, [(z + d - 0.009, 0.0175), (z + d + 0.009, 0.0175)], "Detail", "Sight")
            for x in (-1, 1):
                self.tube((x * 0.014, h + 0.008, z + d), (x * 0.0185, h + 0.008, z + d), 0.0032, "Bright", 8,
                          bones="Sight", smooth=False)
        profile = [(-e, 0.019), (-e + 0.003, 0.0215), (-e + 0.020, 0.0215), (-e + 0.024, 0.020), (-e + 0.042, 0.021),
                   (-e + 0.046, 0.0185), (-e + 0.065, 0.0145), (e - 0.10, 0.0145), (e - 0.062, 0.025),
                   (e - 0.004, 0.026), (e, 0.024)]
        self.loft([((0, h, z + d), (r, 0, 0), (0, r, 0)) for d, r in profile], "Detail", 16, bones="Sight")
        for d, r in ((-e - 0.0004, 0.016), (e + 0.0004, 0.021)):
            self.loft([((0, h, z + d - 0.001), (r, 0, 0), (0, r, 0)), ((0, h, z + d + 0.001), (r, 0, 0), (0, r, 0))],
                      "Glass", 14, smooth=False, bones="Sight")
        for turret in ((0, 1), (1, 0)):
            base, top = (np.array((turret[0] * d, h + turret[1] * d, z)) for d in (0.010, 0.029))
            self.tube(base, top, 0.0095, "Detail", 12, bones="Sight", smooth=False)
            self.tube(top, top + np.array((*turret, 0)) * 0.0006, 0.0032, "Bright", 8, bones="Sight", smooth=False)


def gun(draw):
    GUNS[draw.__name__] = draw
    return draw


def pistol(g, slide, frame, height=0.030, width=0.026, grip=0.098, top=0.052, ridge=0.70, barrel=0.0):
    """Builds a pistol with a slide from `slide[0]` to `slide[1]`.

    `ridge` is the share of the slide's width that is flat on top, `barrel` is how far the barrel protrudes.
    """
    z0, z1 = slide
    w, h = width / 2, top + height
    section = [(-w, top), (-w, h - 0.007), (-w * ridge, h), (w * ridge, h), (w, h - 0.007), (w, top)]
    count = len(section)
    ends = [(z0, 1.0), (z0 + 0.003, 1.0), (z1 - 0.006, 1.0), (z1, 0.93)]
    points = [(x * k, top + (y - top) * k, z) for z, k in ends for x, y in section]
    faces = [(r * count + i, r * count + (i + 1) % count, (r + 1) * count + (i + 1) % count, (r + 1) * count + i)
             for r in range(len(ends) - 1) for i in range(count)]
    faces += [tuple(range(count)), tuple((len(ends) - 1) * count + i for i in range(count))]
    g.part(points, faces, "Main", bones="Gunlock1", bevel=0.0009)
    for start, cuts in ((z0 + 0.009, 7), (z1 - 0.030, 4)):
        for i in range(cuts):
            z = start + i * 0.0048
            g.side([(z, top + 0.004), (z + 0.0022, top + 0.004), (z + 0.0042, h - 0.008), (z + 0.0020, h - 0.008)],
                   width + 0.0012, "Detail", "Gunlock1", 0)
    port = z0 + 0.070
    g.bar(port - 0.002, port + 0.036, h - 0.015, h + 0.0003, width * 0.72, "Hole", "Gunlock1", 0, x=0.0042)
    g.bar(port, port + 0.034, h - 0.0145, h + 0.0010, width * 0.62, "Bolt", "Gunlock1", 0.001, x=0.0036)
    g.barrel(z1 - 0.02, z1 + 0.003 + barrel, top + height * 0.56, 0.0070, "Bolt")
    g.barrel(z1 - 0.02, z1 + 0.0012, top + height * 0.14, 0.0038, "Detail")
    g.side([(z0 + 0.002, top - 0.010), (z0 + 0.012, top - 0.018), (frame - 0.006, top - 0.018), (frame, top - 0.013),
            (frame, top + 0.002), (z0 + 0.002, top + 0.002)], width - 0.001, "Second", bevel=0.0028)
    g.groove((z0 + 0.010, top - 0.003), (frame - 0.006, top - 0.003))
    g.number(z1 - 0.066, top + 0.009, "80108", 0.0048)
    g.pins(w - 0.0006, (0.012, top - 0.009), (0.058, top - 0.009), r=0.0022)
    g.lever(0.030, top - 0.002, w - 0.001, 0.022, 4)
    g.lever(0.072, top - 0.008, w - 0.001, 0.007, -90)
    g.tube((-0.0165, top - 0.026, 0.021), (-0.0135, top - 0.026, 0.021), 0.0042, "Detail", 10, bones="Body",
           smooth=False)
    g.post(z0 + 0.010, h, 0.007, 0.018), g.post(z1 - 0.010, h, 0.006, 0.0042)
    for x in (-0.006, 0.006):
        g.bar(z0 + 0.0018, z0 + 0.0028, h + 0.003, h + 0.0055, 0.0026, "White", "Gunlock1", 0, x=x)
    g.grip(grip, 0.050, 0.026, top=top - 0.008, width=0.029)
    g.trigger(0.046, top - 0.016, 0.058)
    g.side([(-0.017, top - 0.02), (0.015, top - 0.02), (-0.006, top - 0.010 - grip), (-0.038, top - 0.010 - grip)],
           0.020, "Mag", "Magazine1", 0.002)
    g.side([(-0.054, top - 0.018 - grip), (0.002, top - 0.020 - grip), (0.004, top - 0.008 - grip),
            (-0.050, top - 0.006 - grip)], 0.031, "Mag", "Magazine1", 0.003)
    g.muzzle = (z1 + 0.006 + barrel, top + height * 0.55)
    g.left = (0.004, -0.012)


def hammer(g, z, y):
    g.side([(z + 0.004, y - 0.008), (z + 0.002, y + 0.004), (z - 0.010, y + 0.012), (z - 0.013, y + 0.007),
            (z - 0.005, y - 0.002), (z - 0.004, y - 0.010)], 0.008, "Bolt", "Gunlock1", 0.001)


@gun
def G22(g):
    """Square and plain, with a lamp under the barrel."""
    pistol(g, (-0.040, 0.146), 0.134, ridge=0.86)
    g.rail(0.090, 0.130, 0.030, 0.016)
    g.side([(0.080, 0.006), (0.084, 0.000), (0.132, 0.000), (0.132, 0.028), (0.080, 0.028)], 0.024, "Detail",
           bevel=0.003)
    g.turned(0.014, [(0.130, 0.0125), (0.134, 0.0140), (0.148, 0.0140), (0.1485, 0.0120)])
    g.rod(0.1480, 0.1488, 0.014, 0.0112, "White", sides=12)
    g.pins(0.012, (0.095, 0.014), r=0.004, material="Detail")


@gun
def P350(g):
    """Round and bright, with a hammer, a long tail over the hand, and a protruding barrel."""
    pistol(g, (-0.044, 0.128), 0.108, height=0.034, width=0.027, grip=0.104, ridge=0.42, barrel=0.016)
    hammer(g, -0.046, 0.066)
    g.side([(-0.062, 0.044), (-0.058, 0.050), (-0.036, 0.050), (-0.020, 0.040), (-0.030, 0.026), (-0.044, 0.040)],
           0.022, "Second", bevel=0.003)
    g.strip([(0.075, 0.004), (0.083, 0.000)], 0.004, 0.010)


@gun
def Deagle(g):
    """A block of steel: heavy, long, its barrel in one piece with the slide."""
    pistol(g, (-0.046, 0.180), 0.160, height=0.040, width=0.032, grip=0.110, top=0.054, ridge=0.55)
    g.side([(0.050, 0.092), (0.188, 0.092), (0.188, 0.100), (0.180, 0.106), (0.062, 0.106)], 0.017, "Main", "Gunlock1",
           0.002)
    for z in np.arange(0.074, 0.176, 0.0125):
        g.bar(z, z + 0.006, 0.1055, 0.1068, 0.011, "Hole", "Gunlock1", 0)
    g.barrel(0.170, 0.1895, 0.080, 0.0095, "Main", part="Gunlock1")
    hammer(g, -0.050, 0.072)
    g.lever(-0.028, 0.066, 0.016, 0.016, 16)


@gun
def UMP45(g):
    g.side([(-0.12, 0.026), (-0.110, 0.020), (0.11, 0.014), (0.285, 0.028), (0.30, 0.040), (0.30, 0.080),
            (0.290, 0.088), (0.02, 0.092), (-0.112, 0.088), (-0.12, 0.080)], 0.042, "Main", bevel=0.006)
    g.rail(0.0, 0.27, 0.092)
    g.barrel(0.30, 0.392, 0.066, 0.0105)
    g.turned(0.066, [(0.345, 0.0105), (0.348, 0.0145), (0.378, 0.0145), (0.381, 0.0105)])
    g.grip(0.105)
    g.trigger(0.045, 0.016)
    g.side([(0.084, 0.026), (0.142, 0.020), (0.140, -0.018), (0.134, -0.024), (0.088, -0.024), (0.084, -0.018)], 0.036,
           "Main", bevel=0.004)
    g.curved_magazine(0.112, 0.005, 0.175, 0.036, lean=0.018)
    g.side([(-0.12, 0.082), (-0.14, 0.082), (-0.330, 0.064), (-0.345, 0.050), (-0.348, -0.046), (-0.340, -0.052),
            (-0.325, -0.050), (-0.305, 0.020), (-0.14, 0.052), (-0.12, 0.040)], 0.024, "Second", bevel=0.005)
    g.side([(-0.343, 0.054), (-0.352, 0.050), (-0.356, -0.046), (-0.346, -0.052)], 0.028, "Pad", bevel=0.003)
    g.tube((0, 0.030, -0.128), (0, 0.090, -0.128), 0.010, "Detail", 12, bones="Body")
    g.bar(0.19, 0.212, 0.064, 0.074, 0.052, "Detail", "Gunlock1", 0.002, x=-0.004)
    g.port(0.02, 0.085, 0.052, 0.076, 0.021)
    g.groove((-0.108, 0.050), (0.070, 0.050), (0.082, 0.040), (0.275, 0.046)), g.number(-0.075, 0.062, "180081")
    g.groove((0.150, 0.022), (0.150, 0.044))
    for z in np.arange(0.170, 0.280, 0.022):
        g.side([(z, 0.032), (z + 0.012, 0.033), (z + 0.015, 0.043), (z + 0.003, 0.042)], 0.0428, "Hole", bevel=0)
    g.bar(0.150, 0.280, 0.058, 0.0605, 0.0440, "Detail", bevel=0)
    g.pins(0.021, (-0.095, 0.034), (0.070, 0.030), (0.288, 0.058)), g.lever(-0.004, 0.040, 0.021, 0.020, 24)
    g.lever(0.118, 0.010, 0.018, 0.012, -80), g.loop(0.285, 0.030), g.loop(-0.100, 0.024)
    g.post(0.28, 0.092, 0.026), g.notch(0.01, 0.095, 0.020)
    g.muzzle, g.left = (0.393, 0.066), (0.235, 0.028)


@gun
def P90(g):
    g.side([(-0.235, 0.100), (-0.245, 0.088), (-0.248, -0.040), (-0.240, -0.056), (-0.215, -0.062), (-0.125, -0.056),
            (-0.108, -0.040), (-0.090, 0.005), (-0.070, 0.016), (-0.040, 0.018), (0.040, 0.018), (0.058, 0.006),
            (0.066, -0.012), (0.068, -0.054), (0.076, -0.066), (0.100, -0.070), (0.124, -0.060), (0.136, -0.040),
            (0.152, 0.030), (0.152, 0.074), (0.10, 0.094)], 0.050, "Main", bevel=0.010)
    g.side([(-0.240, 0.090), (-0.250, 0.086), (-0.254, -0.040), (-0.244, -0.054)], 0.044, "Pad", bevel=0.003)
    g.grip(0.085, 0.050, 0.014, top=0.030, width=0.040)
    g.trigger(0.040, 0.020, 0.040)
    g.side([(-0.225, 0.099), (0.085, 0.095), (0.090, 0.104), (0.085, 0.116), (-0.205, 0.122), (-0.222, 0.118)], 0.040,
           "Mag", "Magazine1", 0.005)
    for i in range(19):  # cartridges, as if the sides were transparent
        z = -0.200 + i * 0.0135
        g.side([(z, 0.1035), (z + 0.0085, 0.1035), (z + 0.0085, 0.1125), (z, 0.1125)], 0.0406, "Brass", "Magazine1", 0)
    g.barrel(0.145, 0.196, 0.062, 0.0095)
    g.hider(0.182, 0.217, 0.062, 0.0125)
    g.side([(0.0, 0.118), (0.112, 0.090), (0.124, 0.094), (0.130, 0.138), (0.112, 0.151), (0.020, 0.152),
            (0.004, 0.140)], 0.026, "Detail", bevel=0.004)
    g.side([(0.020, 0.124), (0.108, 0.104), (0.114, 0.138), (0.100, 0.143), (0.024, 0.143)], 0.0268, "Second", bevel=0)
    g.rail(0.015, 0.112, 0.152)
    g.bar(0.092, 0.116, 0.070, 0.081, 0.058, "Detail", "Gunlock1", 0.002)
    g.groove((-0.232, 0.070), (-0.100, 0.064), (0.030, 0.064), (0.140, 0.050))
    g.groove((-0.215, -0.035), (-0.130, -0.032), (-0.118, -0.010), (-0.150, 0.040), (-0.220, 0.045))
    g.pins(0.025, (-0.190, 0.058), (0.030, 0.050), (0.118, -0.030), r=0.004), g.number(-0.060, 0.046, "100810")
    g.lever(0.050, 0.034, 0.025, 0.014, -30), g.loop(-0.215, -0.058), g.loop(0.136, 0.030)
    g.muzzle, g.left = (0.218, 0.062), (0.098, -0.012)


def kalash(g, modern=False):
    """A rifle of wood and stamped steel or, if `modern`, of polymer with rails."""
    soft = "Second" if modern else "Wood"
    g.side([(-0.135, 0.022), (0.150, 0.014), (0.150, 0.062), (-0.135, 0.060)], 0.034, "Main")
    g.side([(-0.140, 0.058), (0.140, 0.060), (0.138, 0.078), (0.128, 0.086), (-0.122, 0.084), (-0.138, 0.074)], 0.032,
           "Main", bevel=0.007)
    for z in (-0.105, -0.080, -0.055) if not modern else ():  # ribs pressed into the cover
        g.side([(z, 0.060), (z + 0.010, 0.060), (z + 0.010, 0.0845), (z, 0.0845)], 0.0334, "Main", bevel=0.0012)
    g.rod(0.14, 0.50, 0.048, 0.0085)
    g.hider(0.490, 0.538, 0.048, 0.0125)
    g.rod(0.15, 0.475, 0.032, 0.0024, "Bolt", sides=8)
    g.rod(0.31, 0.395, 0.077, 0.0072), g.turned(0.077, [(0.318, 0.0072), (0.320, 0.0088), (0.326, 0.0088),
                                                        (0.328, 0.0072)])
    g.side([(0.374, 0.040), (0.412, 0.040), (0.406, 0.062), (0.400, 0.086), (0.386, 0.086), (0.380, 0.064)], 0.020,
           "Detail", bevel=0.003)
    g.side([(0.150, 0.018), (0.158, 0.014), (0.230, 0.018), (0.305, 0.026), (0.314, 0.032), (0.318, 0.058),
            (0.150, 0.062)], 0.043, soft, bevel=0.009)
    g.side([(0.156, 0.064), (0.312, 0.062), (0.308, 0.086), (0.300, 0.092), (0.168, 0.094), (0.158, 0.088)], 0.036,
           soft, bevel=0.009)
    g.bar(0.310, 0.322, 0.024, 0.096, 0.040, "Detail", bevel=0.003)
    for z in np.arange(0.185, 0.30, 0.028):
        g.side([(z, 0.071), (z + 0.016, 0.071), (z + 0.019, 0.079), (z + 0.003, 0.079)], 0.0368, "Hole", bevel=0)
    g.groove((0.162, 0.040), (0.306, 0.044), half=0.0014)
    g.side([(0.455, 0.050), (0.478, 0.050), (0.472, 0.090), (0.469, 0.105), (0.463, 0.105), (0.460, 0.090)], 0.008,
           "Detail", bevel=0.001)
    g.turned(0.048, [(0.450, 0.0085), (0.452, 0.0125), (0.480, 0.0125), (0.482, 0.0085)])
    g.side([(0.128, 0.086), (0.165, 0.090), (0.160, 0.104), (0.132, 0.098)], 0.020, "Detail")
    g.grip(0.100, 0.044, 0.034, top=0.024, material=soft)
    g.trigger(0.042, 0.017, 0.056)
    g.strip([(0.070, 0.012), (0.076, -0.008)], 0.0045, 0.010)
    g.curved_magazine(0.105, 0.012, 0.190, 0.046, bend=0.062, width=0.026)
    g.port(0.008, 0.092, 0.064, 0.076, 0.016)
    g.tube((0.012, 0.069, 0.094), (0.040, 0.069, 0.098), 0.0048, "Bolt", 10, bones="Gunlock1")
    g.side([(-0.020, 0.048), (0.070, 0.054), (0.072, 0.060), (-0.020, 0.058)], 0.0030, "Detail", bevel=0.0008, x=0.0182)
    g.groove((-0.126, 0.030), (0.060, 0.025), (0.070, 0.050), (0.140, 0.050))
    g.pins(0.017, (-0.122, 0.048), (-0.106, 0.030), (-0.012, 0.030), (0.020, 0.046), (0.134, 0.024), (0.138, 0.046))
    g.loop(0.330, 0.030), g.number(0.088, 0.034, "81018")
    if modern:
        g.side([(-0.135, 0.078), (-0.300, 0.072), (-0.315, 0.062), (-0.330, -0.044), (-0.322, -0.052), (-0.306, -0.050),
                (-0.268, 0.008), (-0.230, 0.026), (-0.135, 0.030)], 0.034, "Second", bevel=0.008)
        g.side([(-0.312, 0.070), (-0.324, 0.066), (-0.340, -0.044), (-0.326, -0.052)], 0.036, "Pad", bevel=0.003)
        g.side([(-0.170, 0.040), (-0.262, 0.030), (-0.284, 0.000), (-0.296, 0.052), (-0.180, 0.064)], 0.0348, "Hole",
               bevel=0)
        g.side([(-0.178, 0.044), (-0.256, 0.035), (-0.280, 0.012), (-0.289, 0.048), (-0.186, 0.060)], 0.0356, "Second",
               bevel=0)
        g.rail(-0.10, 0.125, 0.088)
        g.rail(0.17, 0.30, 0.096)
        for x in (-0.0215, 0.0215):
            g.bar(0.18, 0.296, 0.034, 0.044, 0.006, "Detail", bevel=0.0015, x=x)
    else:
        g.side([(-0.130, 0.074), (-0.150, 0.072), (-0.320, 0.032), (-0.334, 0.022), (-0.342, -0.074), (-0.334, -0.084),
                (-0.320, -0.080), (-0.190, 0.010), (-0.150, 0.022), (-0.130, 0.024)], 0.036, "Wood", bevel=0.010)
        g.side([(-0.334, 0.032), (-0.342, 0.026), (-0.350, -0.078), (-0.338, -0.086)], 0.034, "Detail", bevel=0.002)
        g.loop(-0.270, -0.048)
    g.muzzle, g.left = (0.540, 0.048), (0.235, 0.032)


@gun
def AKR(g):
    kalash(g)


@gun
def AKR12(g):
    kalash(g, modern=True)
    g.collimator(0.03, 0.090)


def carbine(g, barrel, stock):
    """A rifle with a straight receiver and the stock in line with the barrel."""
    g.side([(-0.098, 0.030), (-0.090, 0.026), (0.022, 0.020), (0.040, 0.012), (0.115, 0.012), (0.135, 0.034),
            (0.135, 0.058), (-0.098, 0.058)], 0.033, "Main", bevel=0.003)
    g.side([(-0.098, 0.057), (0.135, 0.057), (0.135, 0.084), (0.128, 0.089), (-0.090, 0.089), (-0.098, 0.082)], 0.035,
           "Main", bevel=0.005)
    g.side([(0.064, 0.020), (0.127, 0.016), (0.124, -0.018), (0.118, -0.024), (0.070, -0.020), (0.066, -0.014)], 0.032,
           "Main", bevel=0.003)
    g.grip(0.098, 0.044, 0.032, top=0.026)
    g.trigger(0.040, 0.021, 0.052)
    g.curved_magazine(0.095, 0.004, 0.160, 0.044, bend=0.026, width=0.023)
    g.port(0.010, 0.076, 0.061, 0.076, 0.0175)
    g.side([(-0.112, 0.079), (-0.100, 0.077), (-0.080, 0.080), (-0.080, 0.087), (-0.112, 0.087)], 0.040, "Detail",
           "Gunlock1", 0.0015)
    g.tube((0.016, 0.071, -0.030), (0.027, 0.071, -0.040), 0.0055, "Detail", 10, bones="Body")
    g.pins(0.0165, (-0.084, 0.042), (-0.012, 0.036), (0.028, 0.032), (0.122, 0.046))
    g.lever(-0.030, 0.044, 0.0165, 0.017, 12), g.lever(0.046, 0.046, 0.0165, 0.014, -70)
    g.tube((-0.0165, 0.030, 0.058), (-0.0195, 0.030, 0.058), 0.0046, "Detail", 10, bones="Body", smooth=False)
    g.number(0.076, 0.024, "180108", 0.0060)
    g.groove((-0.092, 0.0570), (0.130, 0.0570)), g.groove((0.060, 0.010), (0.060, 0.050))
    g.groove((0.076, 0.002), (0.112, 0.000), half=0.0012), g.groove((0.076, -0.006), (0.112, -0.008), half=0.0012)
    g.rod(0.13, barrel, 0.066, 0.008)
    g.hider(barrel - 0.004, barrel + 0.042, 0.066, 0.0118)
    if stock == "short":
        g.rod(-0.27, -0.095, 0.064, 0.0135)
        g.turned(0.064, [(-0.112, 0.0165), (-0.104, 0.0175), (-0.098, 0.0165)])
        g.side([(-0.175, 0.080), (-0.185, 0.084), (-0.296, 0.085), (-0.306, 0.076), (-0.318, -0.022), (-0.312, -0.032),
                (-0.300, -0.030), (-0.262, 0.022), (-0.185, 0.040), (-0.175, 0.046)], 0.036, "Second", bevel=0.007)
        g.side([(-0.302, 0.082), (-0.312, 0.078), (-0.326, -0.022), (-0.314, -0.032)], 0.038, "Pad", bevel=0.003)
        g.side([(-0.205, 0.046), (-0.268, 0.040), (-0.286, 0.014), (-0.292, 0.050), (-0.206, 0.056)], 0.0368, "Hole",
               bevel=0)
        g.groove((-0.182, 0.066), (-0.300, 0.068), half=0.0012), g.lever(-0.200, 0.040, 0.010, 0.030, 178)
    else:
        g.side([(-0.095, 0.084), (-0.330, 0.083), (-0.340, 0.074), (-0.348, -0.040), (-0.340, -0.050), (-0.326, -0.048),
                (-0.190, 0.020), (-0.095, 0.040)], 0.036, "Second", bevel=0.009)
        g.side([(-0.334, 0.082), (-0.346, 0.078), (-0.356, -0.042), (-0.342, -0.050)], 0.034, "Pad", bevel=0.003)
        g.groove((-0.110, 0.062), (-0.325, 0.050), half=0.0012), g.loop(-0.290, -0.030)
    g.muzzle, g.left = (barrel + 0.043, 0.066), (0.250, 0.040)


@gun
def M4(g):
    carbine(g, 0.46, "short")
    g.side([(0.135, 0.044), (0.140, 0.040), (0.340, 0.042), (0.347, 0.050), (0.347, 0.082), (0.340, 0.090),
            (0.135, 0.090)], 0.043, "Second", bevel=0.008)
    g.rail(-0.090, 0.345, 0.091)
    for y in (0.050, 0.070):
        for z in np.arange(0.154, 0.325, 0.030):
            g.side([(z, y), (z + 0.018, y), (z + 0.021, y + 0.004), (z + 0.018, y + 0.008), (z, y + 0.008),
                    (z - 0.003, y + 0.004)], 0.0438, "Hole", bevel=0)
    g.groove((0.139, 0.044), (0.139, 0.088), half=0.0011)
    g.side([(0.212, 0.042), (0.236, 0.042), (0.240, -0.006), (0.232, -0.012), (0.220, -0.012), (0.213, -0.006)], 0.026,
           "Detail", bevel=0.004)  # a short foregrip
    g.turned(0.066, [(0.372, 0.008), (0.374, 0.0135), (0.396, 0.0135), (0.398, 0.008)]), g.loop(0.386, 0.054)
    g.post(0.325, 0.094, 0.030), g.notch(-0.070, 0.094, 0.024)


@gun
def M16(g):
    carbine(g, 0.56, "long")
    g.loft([((0, 0.065, z), (r, 0, 0), (0, r, 0), 0.15)
            for z, r in ((0.135, 0.024), (0.15, 0.027), (0.37, 0.022), (0.38, 0.018))], "Second", 16, bones="Body")
    for z in np.arange(0.17, 0.36, 0.022):
        r = 0.0275 - (z - 0.15) * 0.022
        g.loft([((0, 0.065, z + d), (r * k, 0, 0), (0, r * k, 0), 0.15)
                for d, k in ((-0.002, 0.96), (0.001, 1.0), (0.008, 1.0), (0.011, 0.95))], "Second", 16, bones="Body")
    g.turned(0.065, [(0.133, 0.0265), (0.137, 0.0285), (0.144, 0.0285), (0.147, 0.0265)])
    g.side([(0.392, 0.058), (0.434, 0.058), (0.422, 0.090), (0.416, 0.126), (0.407, 0.126), (0.404, 0.090)], 0.010,
           "Detail", bevel=0.0015)
    g.turned(0.066, [(0.394, 0.008), (0.396, 0.0128), (0.432, 0.0128), (0.434, 0.008)]), g.loop(0.412, 0.055)
    g.rail(-0.090, 0.13, 0.091)
    g.collimator(0.02, 0.094)


@gun
def FAMAS(g):
    g.side([(-0.298, 0.088), (-0.308, 0.078), (-0.316, -0.040), (-0.308, -0.052), (-0.285, -0.054), (-0.185, -0.016),
            (-0.060, 0.012), (0.120, 0.012), (0.238, 0.030), (0.246, 0.040), (0.246, 0.070), (0.236, 0.077),
            (0.060, 0.086)], 0.044, "Main", bevel=0.008)
    g.side([(-0.300, 0.086), (-0.314, 0.080), (-0.324, -0.042), (-0.308, -0.054)], 0.040, "Pad", bevel=0.003)
    g.grip(0.098, 0.044, 0.026, top=0.020)
    g.trigger(0.042, 0.014, 0.056)
    g.curved_magazine(-0.145, 0.000, 0.150, 0.042, bend=0.018)
    g.side([(-0.120, 0.086), (-0.098, 0.086), (-0.086, 0.126), (-0.072, 0.138), (0.174, 0.138), (0.186, 0.130),
            (0.205, 0.076), (0.228, 0.074), (0.204, 0.144), (0.190, 0.154), (-0.088, 0.154), (-0.100, 0.144)], 0.022,
           "Second", bevel=0.005)
    for z in np.arange(-0.060, 0.170, 0.026):
        g.bar(z, z + 0.012, 0.1425, 0.1495, 0.0228, "Hole", bevel=0)
    g.barrel(0.24, 0.400, 0.056, 0.009)
    for z in np.arange(0.318, 0.384, 0.011):
        g.turned(0.056, [(z, 0.0095), (z + 0.001, 0.0122), (z + 0.005, 0.0122), (z + 0.006, 0.0095)])
    g.bar(0.052, 0.078, 0.086, 0.104, 0.012, "Bolt", "Gunlock1", 0.003)
    g.port(-0.20, -0.13, 0.045, 0.066, 0.022)
    for x in (-0.0245, 0.0245):  # the folded bipod
        g.tube((x, 0.066, 0.238), (x, 0.060, 0.020), 0.0036, "Detail", 8, bones="Body")
        g.tube((x, 0.0665, 0.244), (x * 0.7, 0.0665, 0.256), 0.0055, "Detail", 8, bones="Body")
    g.groove((-0.300, 0.030), (-0.100, 0.034), (0.010, 0.040), (0.235, 0.050), half=0.0010)
    g.groove((-0.086, 0.016), (-0.086, 0.080)), g.groove((0.115, 0.014), (0.115, 0.048))
    for z in np.arange(0.130, 0.225, 0.020):
        g.side([(z, 0.026), (z + 0.010, 0.0275), (z + 0.012, 0.040), (z + 0.002, 0.039)], 0.0448, "Hole", bevel=0)
    g.pins(0.022, (-0.250, 0.060), (-0.070, 0.024), (0.105, 0.026)), g.loop(-0.255, -0.042), g.loop(0.225, 0.030)
    g.muzzle, g.left = (0.401, 0.056), (0.185, 0.024)


def sniper(g, stock, barrel, thick):
    g.barrel(0.10, barrel, 0.066, thick, end=thick * 0.8)
    g.loft([((0, 0.066, z), (r, 0, 0), (0, r, 0), 0.2)
            for z, r in ((-0.092, 0.0155), (-0.088, 0.0178), (0.106, 0.0178), (0.112, 0.0150))], "Main", 16,
           bones="Body")
    g.side(stock, 0.040, "Second", bevel=0.010)
    g.trigger(0.038, 0.020, 0.056)
    g.curved_magazine(0.090, 0.020, 0.070, 0.060, width=0.028)
    g.turned(0.066, [(-0.112, 0.0090), (-0.108, 0.0122), (-0.094, 0.0122), (-0.020, 0.0115)], "Bolt", "Gunlock2")
    g.tube((0.010, 0.066, -0.045), (0.050, 0.040, -0.060), 0.0045, "Bolt", 10, bones="Gunlock2")
    g.loft([((0.050 + d * 0.80, 0.040 - d * 0.52, -0.060 - d * 0.3), (r, 0, 0), (0, 0, r))
            for d, r in ((0, 0.005), (0.004, 0.0095), (0.014, 0.0112), (0.022, 0.0090), (0.026, 0.003))], "Detail", 12,
           bones="Gunlock2")
    g.bar(0.010, 0.072, 0.0700, 0.0842, 0.022, "Hole", bevel=0, x=0.0035)
    g.rod(0.014, 0.068, 0.0715, 0.0118, "Bolt", "Gunlock1", x=0.0038)
    g.pins(0.020, (-0.010, 0.034), (0.064, 0.034), (0.150, 0.040), r=0.004)
    g.lever(-0.066, 0.070, 0.016, 0.014, 30, side=1)
    g.scope(0.035, 0.082)
    g.left = (0.200, 0.032)


@gun
def AWM(g):
    sniper(g, [(-0.340, 0.076), (-0.350, 0.066), (-0.354, -0.044), (-0.344, -0.056), (-0.325, -0.058), (-0.215, -0.042),
               (-0.165, -0.035), (-0.130, 0.012), (-0.055, 0.012), (-0.062, -0.070), (-0.052, -0.084), (-0.026, -0.086),
               (-0.014, -0.076), (0.010, 0.008), (0.055, 0.018), (0.262, 0.024), (0.280, 0.032), (0.286, 0.058),
               (-0.060, 0.058), (-0.110, 0.066), (-0.130, 0.082)], 0.70, 0.0125)
    g.side([(-0.344, 0.078), (-0.358, 0.070), (-0.364, -0.046), (-0.346, -0.058)], 0.040, "Pad", bevel=0.003)
    g.side([(-0.160, 0.078), (-0.170, 0.094), (-0.290, 0.094), (-0.302, 0.078)], 0.032, "Second", bevel=0.006)
    for z in (-0.196, -0.270):
        g.pins(0.0162, (z, 0.083), r=0.0045, material="Detail")
    g.turned(0.066, [(0.690, 0.0100), (0.694, 0.0165), (0.768, 0.0165), (0.774, 0.0140)])
    g.rod(0.774, 0.7743, 0.066, 0.007, "Hole", sides=10)
    for z in (0.706, 0.726, 0.746):
        g.bar(z, z + 0.010, 0.0605, 0.0715, 0.0334, "Hole", bevel=0)
    for angle in np.arange(0, 360, 60):  # flutes
        c, n = np.cos(np.radians(angle)), np.sin(np.radians(angle))
        g.tube((c * 0.0104, 0.066 + n * 0.0104, 0.30), (c * 0.0092, 0.066 + n * 0.0092, 0.64), 0.0022, "Hole", 6,
               bones="Body")
    g.groove((-0.330, 0.020), (-0.180, 0.014), half=0.0012), g.groove((0.020, 0.040), (0.270, 0.044), half=0.0012)
    for s in (-1, 1):  # the folded bipod
        g.tube((s * 0.014, 0.030, 0.268), (s * 0.023, 0.018, 0.250), 0.0070, "Detail", 10, bones="Body")
        g.tube((s * 0.023, 0.018, 0.262), (s * 0.025, 0.020, 0.110), 0.0052, "Detail", 10, bones="Body")
        g.tube((s * 0.025, 0.020, 0.112), (s * 0.025, 0.020, 0.090), 0.0070, "Pad", 10, bones="Body")
    g.muzzle = (0.775, 0.066)


@gun
def M40(g):
    sniper(g, [(-0.322, 0.050), (-0.332, 0.040), (-0.342, -0.060), (-0.334, -0.072), (-0.318, -0.074), (-0.180, -0.022),
               (-0.130, -0.040), (-0.095, -0.052), (-0.060, -0.050), (-0.034, -0.026), (-0.012, 0.010), (0.055, 0.016),
               (0.290, 0.030), (0.304, 0.040), (0.306, 0.056), (-0.060, 0.058), (-0.100, 0.050), (-0.130, 0.044),
               (-0.170, 0.062), (-0.290, 0.062)], 0.62, 0.0105)
    g.side([(-0.324, 0.054), (-0.338, 0.044), (-0.350, -0.062), (-0.332, -0.074)], 0.036, "Pad", bevel=0.003)
    g.post(0.600, 0.072, 0.010, 0.004), g.loop(0.240, 0.026), g.loop(-0.250, -0.046)
    g.groove((0.100, 0.036), (0.285, 0.042), half=0.0012)
    for i in range(5):  # crossed grooves for a firm hold
        g.groove((-0.104 + i * 0.011, -0.034), (-0.078 + i * 0.011, 0.004), half=0.0007)
        g.groove((-0.078 + i * 0.011, -0.034), (-0.104 + i * 0.011, 0.004), half=0.0007)
    g.muzzle = (0.623, 0.066)


@gun
def SM1014(g):
    g.side([(-0.118, 0.026), (-0.108, 0.022), (0.135, 0.018), (0.148, 0.030), (0.150, 0.074), (0.140, 0.082),
            (-0.092, 0.086), (-0.112, 0.080), (-0.124, 0.066)], 0.038, "Main", bevel=0.008)
    g.barrel(0.14, 0.557, 0.070, 0.0125)
    g.turned(0.040, [(0.14, 0.0135), (0.488, 0.0135), (0.490, 0.0152), (0.508, 0.0152), (0.516, 0.0110)])
    g.side([(0.160, 0.022), (0.168, 0.016), (0.345, 0.021), (0.358, 0.030), (0.362, 0.056), (0.352, 0.066),
            (0.160, 0.066)], 0.046, "Second", bevel=0.010)
    for z in np.arange(0.185, 0.34, 0.022):
        g.side([(z, 0.026), (z + 0.010, 0.026), (z + 0.014, 0.056), (z + 0.004, 0.056)], 0.0472, "Detail", bevel=0.0008)
    g.grip(0.100, 0.044, 0.030, top=0.026)
    g.trigger(0.042, 0.018, 0.056)
    g.rod(-0.270, -0.11, 0.058, 0.012)
    g.side([(-0.190, 0.072), (-0.200, 0.076), (-0.316, 0.071), (-0.326, 0.062), (-0.338, -0.040), (-0.330, -0.050),
            (-0.312, -0.048), (-0.270, 0.010), (-0.200, 0.030), (-0.190, 0.038)], 0.036, "Second", bevel=0.009)
    g.side([(-0.320, 0.070), (-0.332, 0.064), (-0.346, -0.042), (-0.330, -0.051)], 0.038, "Pad", bevel=0.003)
    g.port(0.02, 0.095, 0.052, 0.072, 0.019)
    g.tube((0.014, 0.062, 0.092), (0.042, 0.062, 0.094), 0.0050, "Bolt", 10, bones="Gunlock1")
    for i in range(5):  # spare shells on the left
        z = -0.088 + i * 0.0245
        g.tube((-0.0300, 0.032, z), (-0.0300, 0.066, z), 0.0098, "Shell", 12, bones="Body")
        g.tube((-0.0300, 0.066, z), (-0.0300, 0.078, z), 0.0103, "Brass", 12, bones="Body")
    g.bar(-0.102, 0.024, 0.042, 0.058, 0.0055, "Detail", bevel=0.0015, x=-0.0395)
    g.bar(-0.104, 0.026, 0.034, 0.074, 0.0030, "Detail", bevel=0.001, x=-0.0200)
    g.side([(0.462, 0.022), (0.484, 0.022), (0.486, 0.086), (0.460, 0.086)], 0.024, "Detail", bevel=0.004)
    g.pins(0.019, (-0.100, 0.034), (0.064, 0.032), (0.128, 0.030)), g.loop(0.472, 0.026)
    g.groove((0.040, 0.044), (0.140, 0.044))
    g.post(0.535, 0.082, 0.012, 0.005), g.notch(0.0, 0.084, 0.014)
    for x, part in ((0, "Cartridge1"), (0.0002, "Cartridge2")):  # slightly apart, or they would be merged
        g.rod(0.060, 0.115, 0.006, 0.0095, "Shell", part, x=x)
        g.rod(0.050, 0.062, 0.006, 0.0102, "Brass", part, x=x)
    g.muzzle, g.left = (0.558, 0.070), (0.255, 0.026)


@gun
def Knife(g):
    """Held like a hammer: the handle is upright in the fist, with the blade above it."""
    g.loft([((0, y, z), (0.0115, 0, 0), (0, 0, r), 0.3)
            for y, z, r in ((-0.062, 0.004, 0.016), (-0.045, 0.000, 0.0145), (0.0, 0.001, 0.017),
                            (0.040, 0.000, 0.0145), (0.055, 0.0, 0.017))], "Second", 10, bones="Body")
    g.bar(-0.026, 0.032, 0.055, 0.064, 0.022, "Detail", bevel=0.003)
    g.side([(-0.014, 0.062), (0.016, 0.062), (0.018, 0.130), (0.010, 0.185), (-0.004, 0.218), (-0.014, 0.170)], 0.0045,
           "Main", bevel=0.0018)
    for y in (0.075, 0.088, 0.101):
        g.bar(-0.0165, -0.012, y, y + 0.007, 0.0048, "Detail", bevel=0)


@gun
def KnifeKarambit(g):
    g.loft([((0, y, z), (0.0105, 0, 0), (0, 0, r), 0.3)
            for y, z, r in ((-0.045, 0.006, 0.0125), (-0.015, -0.002, 0.015), (0.018, -0.003, 0.0145),
                            (0.045, 0.004, 0.015))], "Second", 10, bones="Body")
    for k in range(12):
        a, b = (2 * np.pi * (k + d) / 12 for d in (0, 1.1))
        g.strip([(0.010 + 0.0165 * np.cos(a), -0.064 + 0.0165 * np.sin(a)),
                 (0.010 + 0.0165 * np.cos(b), -0.064 + 0.0165 * np.sin(b))], 0.006, 0.010)
    g.side([(-0.012, 0.043), (0.020, 0.043), (0.030, 0.075), (0.052, 0.105), (0.092, 0.122), (0.056, 0.124),
            (0.022, 0.112), (-0.004, 0.082)], 0.0045, "Main", bevel=0.0016)


@gun
def Bomb(g):
    """Carried by its handle, with the keypad facing up."""
    g.box((0, -0.075, 0.02), (0.20, 0.085, 0.30), "Main", 0.010, bones="Body")
    for x in (-0.062, 0, 0.062):
        g.rod(-0.10, 0.10, -0.028, 0.026, "Wood", x=x)
        for z in (-0.062, 0.062):
            g.rod(z - 0.006, z + 0.006, -0.028, 0.0275, "Detail", x=x)
    g.box((0, -0.018, 0.135), (0.16, 0.040, 0.060), "Second", 0.005, bones="Body")
    g.box((-0.028, 0.003, 0.142), (0.072, 0.003, 0.026), "Glass", bones="Body")
    for x in range(3):
        for z in range(3):
            g.box((0.034 + x * 0.016, 0.004, 0.122 + z * 0.013), (0.011, 0.006, 0.009), "Bright", 0.001, bones="Body")
    for x, colour in ((-0.03, "Shell"), (0.0, "Brass"), (0.03, "Shell")):
        points = [(x, 0.000, 0.11), (x * 1.4, 0.020, 0.07), (x * 1.9, 0.012, 0.00), (x * 1.7, 0.000, -0.08)]
        for a, b in zip(points, points[1:]):
            g.tube(a, b, 0.0035, colour, 6, bones="Body")
    g.strip([(-0.05, -0.03), (-0.045, 0.018), (0.045, 0.018), (0.05, -0.03)], 0.010, 0.018, "Detail")
    g.box((0.062, 0.010, 0.160), (0.012, 0.012, 0.012), "Point", 0.003, bones="Body")


@gun
def DefuseKit(g):
    g.box((0, -0.05, 0.02), (0.16, 0.07, 0.22), "Main", 0.010, bones="Body")
    g.box((0, -0.012, 0.02), (0.15, 0.010, 0.21), "Second", 0.004, bones="Body")
    g.strip([(-0.03, -0.01), (-0.026, 0.018), (0.066, 0.018), (0.07, -0.01)], 0.010, 0.018, "Detail")
    for x in (-0.045, 0.045):
        g.box((x, -0.028, 0.132), (0.018, 0.032, 0.008), "Bright", 0.002, bones="Body")
    g.box((0, -0.045, 0.1305), (0.040, 0.012, 0.004), "Point", bones="Body")
    g.box((0, -0.045, 0.1305), (0.012, 0.040, 0.004), "Point", bones="Body")


STEEL = {
    "Main": "#69737C", "Second": "#484F56", "Detail": "#434A51", "Bright": "#C3CBD0", "Mag": "#565E66",
    "Bolt": "#A3ADB4", "Hole": "#121416", "Pad": "#33363A", "White": "#F2F5F7", "Wood": "#B06A36", "Glass": "#2E6E8C",
    "Point": "#FF4A38", "Shell": "#D5483A", "Brass": "#E0A345"
}
COLOURS = {
    "G22": {"Main": "#74808A"}, "P350": {"Main": "#A4ADB4", "Second": "#4B5157"},
    "Deagle": {"Main": "#BCC3C8", "Second": "#544B45",
               "Mag": "#A3ABB1"}, "UMP45": {"Main": "#5D6770"}, "P90": {"Main": "#5C666F", "Mag": "#94A5AB"},
    "AKR": {"Main": "#666D73", "Mag": "#96552F"}, "AKR12": {"Main": "#6C747B", "Second": "#4A5158"},
    "M4": {"Main": "#6A747D",
           "Second": "#A08C66"}, "M16": {"Main": "#747E86",
                                         "Second": "#4C545B"}, "FAMAS": {"Main": "#76836A", "Second": "#4C534C"},
    "AWM": {"Main": "#5F6870",
            "Second": "#84966A"}, "M40": {"Main": "#5F676E",
                                          "Second": "#A9693A"}, "SM1014": {"Main": "#667079", "Second": "#4A5056"},
    "Knife": {"Main": "#D3DADF", "Second": "#59635A"}, "KnifeKarambit": {"Main": "#C4CCD2", "Second": "#4A4F55"},
    "Bomb": {"Main": "#66755A", "Wood": "#C9523A",
             "Second": "#434A43"}, "DefuseKit": {"Main": "#3F77A3", "Second": "#315F80", "Point": "#E8ECEF"}
}
GRAINED = {"M40": ("Wood", "Second"), "Bomb": ()}  # the parts with wood grain, if not just Wood


def engrave(maps, picture):
    """Paints the grooves: dark lines with light on their lower rims."""
    flat = (np.abs(maps.normal[..., 0]) > 0.7) & (maps.of("Hole", "Detail", "Glass", "Brass") == 0)
    spots = maps.point[flat][:, [2, 1]]
    dark, light = np.zeros(len(spots)), np.zeros(len(spots))
    for z0, y0, z1, y1, half in maps.grooves:
        a, along = np.array((z0, y0)), np.array((z1 - z0, y1 - y0))
        for level, shift in ((dark, 0.0), (light, half * 1.7)):
            part = np.clip((spots + (0, shift) - a) @ along / (along @ along), 0, 1)
            away = np.linalg.norm(spots + (0, shift) - a - part[:, None] * along, axis=1)
            np.maximum(level, step(half - away, 0, half * 0.8), out=level)
    cut = picture.copy()
    cut[flat] *= ((1 - 0.62 * dark) * (1 + 0.35 * light * (1 - dark)))[:, None]
    return cut


def finish(maps, picture):
    """Adds worn edges, the grain of each material and soft shadows to a picture."""
    steel, soft = maps.of("Main", "Detail", "Bright", "Bolt"), maps.of("Second", "Pad", "Mag")
    brushed = noise(maps.point * (1, 1, 0.10), 520, 3, 1) - 0.5  # along the barrel
    stipple = noise(maps.point, 620, 4, 1) - 0.5
    clouds = noise(maps.point, 45, 5, 2)
    picture = picture * (1 + 0.13 * steel * brushed + 0.16 * soft * stipple + 0.16 * (clouds - 0.5))[..., None]
    picture = engrave(maps, picture)
    worn = maps.edge * (1 - maps.of("Glass", "Point", "Hole", "White", "Shell"))
    bare = step(noise(maps.point, 120, 8, 2), 0.40, 0.3)  # down to the metal
    picture = mix(picture, np.minimum(picture * 1.35 + 0.05, 0.95), worn)
    picture = mix(picture, np.minimum(picture * 0.9 + 0.34, 0.97), worn * bare * (0.35 + 0.55 * steel))
    # Light from above on the upper faces, and a soft sheen along each side: low video settings have no gloss.
    up = maps.normal[..., 1]
    sheen = np.exp(-((up - 0.45) / 0.28)**2) * maps.of("Main", "Detail", "Bright", "Bolt", "Mag")
    shade = (0.46 + 0.56 * maps.shade**1.1) * (0.96 + 0.14 * up + 0.30 * sheen)
    return picture * shade[..., None]


def base(maps, name):
    colours = {**STEEL, **COLOURS.get(name, {})}
    picture = np.zeros(maps.point.shape, np.float32)
    for part in maps.names:
        picture = mix(picture, rgb(colours[part]), maps.of(part))
    wood = maps.of(*GRAINED.get(name, ("Wood", )))
    if wood.any():
        rings = noise(maps.point * (1, 1, 0.10), 130, 11, 3)
        grain = np.abs((rings * 7) % 1 - 0.5) * 2
        picture = mix(picture,
                      picture * (0.66 + 0.34 * grain + 0.3 * (rings - 0.5))[..., None] * (1.12, 1.0, 0.92), wood)
    return np.clip(picture, 0, 1)


def only(made, parts, name):
    """Returns a copy with only these parts."""
    groups = {made.vertex_groups[part].index for part in parts}
    mesh = bmesh.new()
    mesh.from_mesh(made.data)
    deform = mesh.verts.layers.deform.verify()
    bmesh.ops.delete(mesh, geom=[v for v in mesh.verts if groups.isdisjoint(v[deform].keys())], context='VERTS')
    data = made.data.copy()
    mesh.to_mesh(data)
    mesh.free()
    copy = bpy.data.objects.new(name, data)
    bpy.context.scene.collection.objects.link(copy)
    return copy


def write(name, g, levels):
    """Saves the parts as Lod0 and Lod1.

    Lod0Combined and Lod1Combined have them in one mesh, without loose cartridges.
    """
    file = kit.Glb()

    def look(material):
        if material == "Glass" and name not in ("Bomb", ):
            return None, {"name": "Glass", "colour": (0.45, 0.75, 0.9, 0.22), "alpha": "BLEND"}
        return name + "_Texture.jpg", {"name": "Look"}

    meshes = {}
    for level, made in enumerate(levels):
        names = sorted((group.name for group in made.vertex_groups), key=lambda n: (n != "Body", n))
        parts = {part: only(made, [part], part) for part in names}
        body = file.node(f"Lod{level}", mesh=file.mesh(parts.pop("Body"), look))
        for part, thing in parts.items():
            if thing.data.polygons:  # a small part may vanish when the weapon is simplified
                meshes[part] = file.mesh(thing, look)
            mesh = meshes[part]
            file.node(part, body, mesh=mesh)
            if part == "Magazine1":
                file.node("Magazine2", body, mesh=mesh)
        if g.left:
            file.node("MuzzlePoint", body, (0, g.muzzle[1], g.muzzle[0]))
        # Loose cartridges are only visible while the weapon is being loaded.
        whole = only(made, [part for part in names if not part.startswith("Cartridge")], "Whole")
        file.node(f"Lod{level}Combined", mesh=file.mesh(whole, look))
    file.save(f"Weapons/{name}/{name}_Mesh.glb")
    whole = kit.asset(f"Weapons/{name}/{name}_Model.yaml")
    if not os.path.exists(whole):
        kind = "Knife" if name.startswith("Knife") else "Gun"
        with open(whole, "w") as text:
            text.write(f"use: Weapons/{kind}Model\n/Model: Weapons/{name}/{name}_Mesh/Lod0\n")


def build(name):
    g = Gun()
    GUNS[name](g)
    return g


if __name__ == "__main__":
    chosen = kit.arguments() or list(GUNS)
    for name in chosen:
        kit.clear()
        g = build(name)
        made = g.object("Weapon", 42)
        kit.drop_hidden(made, 0.3)
        kit.unwrap(made, 0.004)
        maps = kit.Maps(made, 1024, distance=0.03, samples=16)
        maps.grooves = g.grooves
        kit.save_picture(finish(maps, base(maps, name)), f"Weapons/{name}/{name}_Texture.jpg")
        kit.save_maps(maps, name)
        far = kit.simplified(made, 900, "Far")
        write(name, g, [made, far])
        print(name, len(made.data.loop_triangles))

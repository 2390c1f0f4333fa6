"""The weapons: side views cut out and rounded. Barrel along z, grip at the origin.

Everything that moves is a part of its own (Magazine1, Gunlock1 and so on); the rest is the Body.
"""
import bmesh
import bpy
import numpy as np

import kit
from kit import Shape, mix, noise, rgb, step

GUNS = {}


class Gun(Shape):
    """Points are (z, y): forward and up. `part` says what moves with what."""

    muzzle = (0, 0.05)
    left = None  # where the left hand holds: (z, y)

    def side(self, outline, width, material="Main", part="Body", bevel=0.0022, x=0.0):
        """An outline cut out of a plate of that width."""
        count, w = len(outline), width / 2
        points = [(x - w, y, z) for z, y in outline] + [(x + w, y, z) for z, y in outline]
        faces = [tuple(range(count)), tuple(range(count, 2 * count))]
        faces += [(i, (i + 1) % count, count + (i + 1) % count, count + i) for i in range(count)]
        return self.part(points, faces, material, bones=part, bevel=bevel)

    def bar(self, z0, z1, y0, y1, width, material="Main", part="Body", bevel=0.0022, x=0.0):
        return self.box((x, (y0 + y1) / 2, (z0 + z1) / 2), (width, y1 - y0, z1 - z0), material, bevel, bones=part)

    def rod(self, z0, z1, y, r, material="Detail", part="Body", sides=12, end=None, x=0.0):
        return self.tube((x, y, z0), (x, y, z1), r, material, sides, end_radius=end, bones=part)

    def strip(self, points, thick, width, material="Detail", part="Body"):
        """A bent band: trigger guards and slings."""
        for (z0, y0), (z1, y1) in zip(points, points[1:]):
            a = np.array([z1 - z0, y1 - y0])
            n = np.array([-a[1], a[0]]) / np.linalg.norm(a) * thick / 2
            e = a / np.linalg.norm(a) * thick * 0.3
            self.side([(z0 + n[0] - e[0], y0 + n[1] - e[1]), (z1 + n[0] + e[0], y1 + n[1] + e[1]),
                       (z1 - n[0] + e[0], y1 - n[1] + e[1]), (z0 - n[0] - e[0], y0 - n[1] - e[1])], width, material,
                      part, 0)

    def trigger(self, z=0.035, y=0.012, size=0.05):
        self.strip([(z - size / 2, y), (z - size / 2 + 0.006, y - 0.034), (z + size / 2 - 0.006, y - 0.034),
                    (z + size / 2, y)], 0.004, 0.009)
        self.strip([(z, y), (z + 0.004, y - 0.012), (z + 0.001, y - 0.024)], 0.005, 0.006)

    def grip(self, height=0.10, depth=0.046, lean=0.028, top=0.016, width=0.032, material="Second"):
        h, d = height, depth / 2
        self.side([(-d + 0.004, top), (d, top), (d - 0.002, top - h * 0.35), (d - lean * 0.62, top - h * 0.6),
                   (d - lean - 0.002, top - h), (-d - lean, top - h + 0.006), (-d - lean * 0.62, top - h * 0.55),
                   (-d - 0.002, top - h * 0.25)], width, material, bevel=0.005)

    def rail(self, z0, z1, y, width=0.020, part="Body"):
        self.bar(z0, z1, y - 0.004, y, width * 0.8, "Detail", part, 0)
        for z in np.arange(z0 + 0.003, z1 - 0.004, 0.0105):
            self.bar(z, z + 0.0055, y, y + 0.0035, width, "Detail", part, 0)

    def post(self, z, y, height=0.025, width=0.006):
        """An iron sight."""
        self.side([(z - 0.008, y), (z + 0.008, y), (z + 0.004, y + height), (z - 0.004, y + height)], width, "Detail",
                  bevel=0.001)

    def notch(self, z, y, height):
        """The sight near the eye: two thin cheeks to look between."""
        self.bar(z - 0.007, z + 0.007, y, y + 0.005, 0.018, "Detail", bevel=0)
        for x in (-0.0075, 0.0075):
            self.bar(z - 0.005, z + 0.005, y, y + height, 0.003, "Detail", bevel=0, x=x)

    def port(self, z0, z1, y0, y1, half):
        """The bolt behind its opening, on the right side of a body that is `half` wide to each side."""
        self.bar(z0, z1, y0, y1, 0.016, "Bright", "Gunlock1", 0.001, x=half - 0.0074)

    def curved_magazine(self, z, top, length, depth=0.034, bend=0.0, width=0.022, lean=0.0, material="Mag"):
        """A magazine that curves forward."""
        steps = 5
        front, back = [], []
        for i in range(steps + 1):
            t = i / steps
            shift = bend * t * t + lean * t
            front.append((z + depth / 2 + shift, top - length * t + bend * 0.35 * t))
            back.append((z - depth / 2 + shift, top - length * t))
        self.side(front + back[::-1], width, material, "Magazine1", 0.003)
        zb, yb = (front[-1][0] + back[-1][0]) / 2, (front[-1][1] + back[-1][1]) / 2
        self.bar(zb - depth / 2 - 0.002, zb + depth / 2 + 0.002, yb - 0.006, yb + 0.004, width + 0.004, material,
                 "Magazine1", 0.002)

    def collimator(self, z, y):
        """A red-dot sight with glass; the eye looks through the middle, 0.032 above its foot."""
        self.bar(z - 0.026, z + 0.026, y, y + 0.010, 0.030, "Detail", "CollimatorSight", 0.002)
        ring = [((0, y + 0.032, z + d), (r, 0, 0), (0, r, 0), 0.25)
                for d, r in ((-0.03, 0.0215), (-0.026, 0.0235), (0.026, 0.0235), (0.032, 0.0215))]
        inner = [((0, y + 0.032, z + d), (0.0185, 0, 0), (0, 0.0185, 0), 0.25) for d in (0.032, -0.03)]
        self.loft(ring + inner + ring[:1], "Detail", 14, closed=(False, False), bones="CollimatorSight")
        disc = [((0, y + 0.032, z + 0.020 + d), (0.0187, 0, 0), (0, 0.0187, 0), 0.25) for d in (0, 0.001)]
        self.loft(disc, "Glass", 14, smooth=False, bones="SightLense")
        self.loft([((0, y + 0.032, z + 0.0185 + d), (0.0012, 0, 0), (0, 0.0012, 0)) for d in (0, 0.0005)], "Point", 6,
                  smooth=False, bones="SightReticle")
        self.bar(z - 0.012, z + 0.012, y + 0.006, y + 0.030, 0.008, "Detail", "Sight", 0.002, x=0.026)

    def scope(self, z, y, length=0.30):
        """A telescope on two rings."""
        for d in (-0.05, 0.05):
            self.bar(z + d - 0.010, z + d + 0.010, y, y + 0.036, 0.030, "Detail", "Sight", 0.003)
        h, e = y + 0.034, length / 2
        profile = [(-e, 0.020), (-e + 0.045, 0.021), (-e + 0.065, 0.0145), (e - 0.10, 0.0145), (e - 0.065, 0.025),
                   (e, 0.026)]
        self.loft([((0, h, z + d), (r, 0, 0), (0, r, 0)) for d, r in profile], "Detail", 14, bones="Sight")
        for d, r in ((-e - 0.0004, 0.016), (e + 0.0004, 0.021)):
            self.loft([((0, h, z + d - 0.001), (r, 0, 0), (0, r, 0)), ((0, h, z + d + 0.001), (r, 0, 0), (0, r, 0))],
                      "Glass", 12, smooth=False, bones="Sight")
        self.tube((0, h, z), (0, h + 0.028, z), 0.009, "Detail", 10, bones="Sight", smooth=False)
        self.tube((0, h, z), (0.027, h, z), 0.009, "Detail", 10, bones="Sight", smooth=False)


def gun(draw):
    GUNS[draw.__name__] = draw
    return draw


def pistol(g, slide, frame, height=0.030, width=0.026, grip=0.098, top=0.052):
    """A slide from `slide[0]` to `slide[1]` on a frame."""
    z0, z1 = slide
    g.bar(z0, z1, top, top + height, width, "Main", "Gunlock1", 0.003)
    for i in range(6):
        g.bar(z0 + 0.010 + i * 0.006, z0 + 0.0125 + i * 0.006, top + 0.004, top + height - 0.003, width + 0.0016,
              "Detail", "Gunlock1", 0)
    g.bar(z0 + 0.075, z0 + 0.108, top + height * 0.45, top + height + 0.0008, width * 0.7, "Bright", "Gunlock1", 0.001,
          x=0.003)
    g.rod(z1 - 0.02, z1 + 0.004, top + height * 0.55, 0.0068, "Detail")
    g.side([(z0 + 0.004, top - 0.016), (frame, top - 0.018), (frame, top + 0.002), (z0 + 0.004, top + 0.002)],
           width - 0.002, "Second")
    g.post(z0 + 0.010, top + height, 0.007, 0.016)
    g.post(z1 - 0.010, top + height, 0.006, 0.004)
    g.grip(grip, 0.050, 0.026, top=top - 0.008, width=0.029)
    g.trigger(0.046, top - 0.016, 0.055)
    g.side([(-0.017, top - 0.02), (0.015, top - 0.02), (-0.006, top - 0.010 - grip), (-0.038, top - 0.010 - grip)],
           0.020, "Mag", "Magazine1", 0.002)
    g.side([(-0.054, top - 0.018 - grip), (0.002, top - 0.020 - grip), (0.004, top - 0.008 - grip),
            (-0.050, top - 0.006 - grip)], 0.031, "Mag", "Magazine1", 0.003)
    g.muzzle = (z1 + 0.006, top + height * 0.55)
    g.left = (0.004, -0.012)


@gun
def G22(g):
    pistol(g, (-0.040, 0.146), 0.125)
    g.rail(0.088, 0.122, 0.029, 0.016)


@gun
def P350(g):
    pistol(g, (-0.044, 0.142), 0.112, height=0.034, width=0.028, grip=0.104)
    g.side([(-0.050, 0.060), (-0.038, 0.064), (-0.040, 0.080), (-0.054, 0.076)], 0.008, "Detail", "Gunlock1", 0.001)


@gun
def Deagle(g):
    pistol(g, (-0.046, 0.180), 0.150, height=0.040, width=0.032, grip=0.110, top=0.054)
    g.side([(0.055, 0.094), (0.186, 0.094), (0.186, 0.104), (0.062, 0.104)], 0.018, "Main", "Gunlock1")
    g.side([(-0.054, 0.070), (-0.040, 0.074), (-0.043, 0.094), (-0.060, 0.088)], 0.009, "Detail", "Gunlock1", 0.001)


@gun
def UMP45(g):
    g.side([(-0.12, 0.020), (0.11, 0.014), (0.30, 0.030), (0.30, 0.085), (0.02, 0.092), (-0.12, 0.086)], 0.042, "Main",
           bevel=0.006)
    g.rail(0.0, 0.27, 0.092)
    g.rod(0.30, 0.37, 0.066, 0.0105)
    g.rod(0.36, 0.385, 0.066, 0.014)
    g.grip(0.105)
    g.trigger(0.045, 0.016)
    g.side([(0.086, 0.026), (0.140, 0.020), (0.136, -0.020), (0.088, -0.020)], 0.036, "Main", bevel=0.003)
    g.curved_magazine(0.112, 0.005, 0.175, 0.036, lean=0.018)
    g.side([(-0.12, 0.082), (-0.14, 0.082), (-0.335, 0.062), (-0.345, -0.050), (-0.325, -0.050), (-0.305, 0.020),
            (-0.14, 0.052), (-0.12, 0.040)], 0.026, "Second", bevel=0.004)
    g.bar(0.19, 0.235, 0.062, 0.076, 0.058, "Detail", "Gunlock1", x=-0.008)
    g.port(0.02, 0.085, 0.052, 0.076, 0.021)
    g.post(0.28, 0.092, 0.026), g.notch(0.01, 0.095, 0.020)
    g.muzzle, g.left = (0.387, 0.066), (0.235, 0.028)


@gun
def P90(g):
    g.side([(-0.235, 0.100), (-0.245, -0.045), (-0.215, -0.060), (-0.115, -0.052), (-0.090, 0.005), (-0.040, 0.018),
            (0.045, 0.018), (0.066, -0.010), (0.070, -0.058), (0.100, -0.066), (0.132, -0.046), (0.150, 0.030),
            (0.150, 0.078), (0.10, 0.094)], 0.050, "Main", bevel=0.008)
    g.grip(0.085, 0.050, 0.014, top=0.030, width=0.040)
    g.trigger(0.040, 0.020, 0.040)
    g.side([(-0.225, 0.099), (0.085, 0.095), (0.085, 0.116), (-0.205, 0.122), (-0.225, 0.116)], 0.040, "Mag",
           "Magazine1", 0.005)
    g.rod(0.145, 0.205, 0.062, 0.0095)
    g.rod(0.185, 0.215, 0.062, 0.0125)
    g.side([(0.0, 0.118), (0.118, 0.090), (0.128, 0.140), (0.105, 0.152), (0.020, 0.152)], 0.026, "Detail", bevel=0.004)
    g.rail(0.015, 0.112, 0.152)
    g.bar(0.092, 0.120, 0.070, 0.082, 0.062, "Detail", "Gunlock1")
    g.muzzle, g.left = (0.217, 0.062), (0.098, -0.012)


def kalash(g, modern=False):
    """Wood and stamped steel, or polymer and rails."""
    soft = "Second" if modern else "Wood"
    g.side([(-0.135, 0.022), (0.150, 0.014), (0.150, 0.062), (-0.135, 0.060)], 0.034, "Main")
    g.side([(-0.140, 0.058), (0.140, 0.060), (0.134, 0.086), (-0.128, 0.084), (-0.142, 0.074)], 0.032, "Main",
           bevel=0.006)
    g.rod(0.14, 0.50, 0.048, 0.0085)
    g.rod(0.49, 0.535, 0.048, 0.0125, end=0.0105)
    g.rod(0.31, 0.40, 0.077, 0.007)
    g.side([(0.380, 0.040), (0.410, 0.040), (0.402, 0.085), (0.388, 0.085)], 0.020, "Detail")
    g.side([(0.150, 0.016), (0.312, 0.028), (0.318, 0.058), (0.150, 0.062)], 0.042, soft, bevel=0.007)
    g.side([(0.156, 0.064), (0.312, 0.062), (0.306, 0.092), (0.162, 0.094)], 0.036, soft, bevel=0.008)
    g.side([(0.455, 0.050), (0.478, 0.050), (0.472, 0.105), (0.460, 0.105)], 0.008, "Detail", bevel=0.001)
    g.side([(0.128, 0.086), (0.165, 0.090), (0.160, 0.104), (0.132, 0.098)], 0.020, "Detail")
    g.grip(0.100, 0.044, 0.034, top=0.024, material=soft)
    g.trigger(0.042, 0.017)
    g.curved_magazine(0.105, 0.012, 0.190, 0.046, bend=0.062, width=0.026)
    g.port(0.008, 0.100, 0.063, 0.075, 0.016)
    g.bar(0.088, 0.100, 0.063, 0.073, 0.030, "Bright", "Gunlock1", x=0.028)
    if modern:
        g.side([(-0.135, 0.078), (-0.315, 0.070), (-0.330, -0.048), (-0.306, -0.050), (-0.268, 0.008), (-0.135, 0.030)],
               0.034, "Second", bevel=0.006)
        g.rail(-0.10, 0.125, 0.088)
        g.rail(0.17, 0.30, 0.096)
    else:
        g.side([(-0.130, 0.074), (-0.330, 0.030), (-0.340, -0.078), (-0.322, -0.082), (-0.190, 0.010), (-0.130, 0.024)],
               0.036, "Wood", bevel=0.007)
        g.bar(-0.346, -0.334, -0.08, 0.03, 0.034, "Detail")
    g.muzzle, g.left = (0.537, 0.048), (0.235, 0.032)


@gun
def AKR(g):
    kalash(g)


@gun
def AKR12(g):
    kalash(g, modern=True)
    g.collimator(0.03, 0.090)


def carbine(g, barrel, carry, stock):
    """Straight receiver with the stock in line with the barrel."""
    g.side([(-0.098, 0.028), (0.022, 0.020), (0.040, 0.012), (0.115, 0.012), (0.135, 0.034), (0.135, 0.088),
            (-0.098, 0.088)], 0.034, "Main", bevel=0.003)
    g.side([(0.068, 0.018), (0.125, 0.014), (0.118, -0.020), (0.070, -0.016)], 0.031, "Main")
    g.grip(0.098, 0.044, 0.032, top=0.026)
    g.trigger(0.040, 0.021, 0.050)
    g.curved_magazine(0.095, 0.004, 0.160, 0.044, bend=0.026, width=0.023)
    g.port(0.010, 0.076, 0.052, 0.072, 0.017)
    g.bar(-0.108, -0.080, 0.078, 0.087, 0.040, "Detail", "Gunlock1")
    g.rod(0.13, barrel, 0.066, 0.008)
    g.rod(barrel - 0.005, barrel + 0.042, 0.066, 0.0115)
    if stock == "short":
        g.rod(-0.27, -0.095, 0.064, 0.0135)
        g.side([(-0.175, 0.082), (-0.300, 0.084), (-0.318, -0.028), (-0.300, -0.030), (-0.255, 0.024), (-0.175, 0.044)],
               0.036, "Second", bevel=0.005)
    else:
        g.side([(-0.095, 0.084), (-0.340, 0.082), (-0.348, -0.046), (-0.328, -0.048), (-0.180, 0.024), (-0.095, 0.040)],
               0.036, "Second", bevel=0.006)
    if carry:
        g.side([(-0.080, 0.088), (-0.066, 0.088), (-0.050, 0.116), (0.075, 0.116), (0.095, 0.088), (0.108, 0.088),
                (0.086, 0.130), (-0.072, 0.130)], 0.016, "Main", bevel=0.002)
    g.muzzle, g.left = (barrel + 0.043, 0.066), (0.250, 0.040)


@gun
def M4(g):
    carbine(g, 0.46, False, "short")
    g.side([(0.135, 0.040), (0.345, 0.042), (0.345, 0.090), (0.135, 0.090)], 0.044, "Second", bevel=0.008)
    g.rail(-0.090, 0.345, 0.091)
    for z in (0.17, 0.21, 0.25, 0.29):
        g.bar(z, z + 0.022, 0.060, 0.072, 0.0455, "Detail", bevel=0)
    g.post(0.325, 0.094, 0.030), g.notch(-0.070, 0.094, 0.024)


@gun
def M16(g):
    carbine(g, 0.56, False, "long")
    g.loft([((0, 0.065, z), (r, 0, 0), (0, r, 0), 0.15)
            for z, r in ((0.135, 0.024), (0.15, 0.027), (0.37, 0.022), (0.38, 0.018))], "Second", 12, bones="Body")
    for z in np.arange(0.17, 0.36, 0.022):
        r = 0.0275 - (z - 0.15) * 0.022
        g.loft([((0, 0.065, z + d), (r, 0, 0), (0, r, 0), 0.15) for d in (0, 0.008)], "Detail", 12, bones="Body",
               smooth=False)
    g.side([(0.395, 0.060), (0.430, 0.060), (0.416, 0.124), (0.406, 0.124)], 0.010, "Detail", bevel=0.001)
    g.rail(-0.090, 0.13, 0.091)
    g.collimator(0.02, 0.094)


@gun
def FAMAS(g):
    g.side([(-0.300, 0.088), (-0.310, -0.046), (-0.285, -0.052), (-0.180, -0.014), (-0.060, 0.012), (0.120, 0.012),
            (0.245, 0.032), (0.245, 0.074), (0.060, 0.086)], 0.044, "Main", bevel=0.006)
    g.grip(0.098, 0.044, 0.026, top=0.020)
    g.trigger(0.042, 0.014)
    g.curved_magazine(-0.145, 0.000, 0.150, 0.042, bend=0.018)
    g.side([(-0.120, 0.086), (-0.098, 0.086), (-0.080, 0.138), (0.180, 0.138), (0.205, 0.076), (0.228, 0.074),
            (0.198, 0.154), (-0.094, 0.154)], 0.022, "Second", bevel=0.004)
    g.rod(0.24, 0.375, 0.056, 0.009)
    g.rod(0.34, 0.395, 0.056, 0.0120)
    g.bar(0.055, 0.075, 0.088, 0.104, 0.012, "Bright", "Gunlock1")
    g.port(-0.20, -0.13, 0.045, 0.066, 0.022)
    for s in (-1, 1):
        g.strip([(0.235, 0.030), (0.100, 0.050)], 0.006, 0.006, "Detail")
    g.muzzle, g.left = (0.397, 0.056), (0.185, 0.024)


def sniper(g, stock, barrel, thick):
    g.rod(0.10, barrel, 0.066, thick, end=thick * 0.8)
    g.loft([((0, 0.066, z), (0.0175, 0, 0), (0, 0.0175, 0), 0.2) for z in (-0.090, 0.110)], "Main", 12, bones="Body")
    g.side(stock, 0.040, "Second", bevel=0.008)
    g.trigger(0.038, 0.020)
    g.curved_magazine(0.090, 0.020, 0.070, 0.060, width=0.028)
    g.rod(-0.10, -0.02, 0.066, 0.0115, "Bright", "Gunlock2")
    g.tube((0.010, 0.066, -0.045), (0.056, 0.036, -0.062), 0.0045, "Bright", 8, bones="Gunlock2")
    g.tube((0.052, 0.040, -0.060), (0.068, 0.028, -0.066), 0.0105, "Detail", 10, bones="Gunlock2")
    g.bar(0.012, 0.070, 0.062, 0.0838, 0.020, "Bright", "Gunlock1", 0.001, x=0.006)
    g.scope(0.035, 0.082)
    g.left = (0.200, 0.032)


@gun
def AWM(g):
    sniper(g, [(-0.345, 0.076), (-0.350, -0.050), (-0.325, -0.056), (-0.215, -0.040), (-0.165, -0.035), (-0.130, 0.012),
               (-0.055, 0.012), (-0.058, -0.080), (-0.018, -0.086), (0.010, 0.008), (0.055, 0.018), (0.270, 0.024),
               (0.286, 0.058), (-0.060, 0.058), (-0.110, 0.066), (-0.130, 0.082)], 0.70, 0.0125)
    g.bar(0.695, 0.770, 0.050, 0.082, 0.030, "Detail", bevel=0.004)
    for z in (0.708, 0.728, 0.748):
        g.bar(z, z + 0.009, 0.058, 0.074, 0.0315, "Bright", bevel=0)
    for s in (-1, 1):
        g.tube((s * 0.018, 0.030, 0.262), (s * 0.026, 0.020, 0.070), 0.0055, "Detail", 8, bones="Body")
    g.muzzle = (0.772, 0.066)


@gun
def M40(g):
    sniper(g, [(-0.330, 0.050), (-0.338, -0.066), (-0.318, -0.072), (-0.180, -0.020), (-0.090, -0.050),
               (-0.050, -0.046), (-0.012, 0.010), (0.055, 0.016), (0.300, 0.030), (0.306, 0.056), (-0.060, 0.058),
               (-0.130, 0.044), (-0.170, 0.062), (-0.290, 0.062)], 0.62, 0.0105)
    g.muzzle = (0.622, 0.066)


@gun
def SM1014(g):
    g.side([(-0.120, 0.024), (0.135, 0.018), (0.150, 0.078), (-0.100, 0.086), (-0.124, 0.070)], 0.038, "Main",
           bevel=0.006)
    g.rod(0.14, 0.555, 0.070, 0.0125)
    g.rod(0.14, 0.510, 0.040, 0.0135)
    g.side([(0.160, 0.018), (0.350, 0.022), (0.362, 0.064), (0.160, 0.066)], 0.046, "Second", bevel=0.009)
    for z in np.arange(0.185, 0.34, 0.022):
        g.bar(z, z + 0.008, 0.028, 0.056, 0.0475, "Detail", bevel=0)
    g.grip(0.100, 0.044, 0.030, top=0.026)
    g.trigger(0.042, 0.018)
    g.rod(-0.270, -0.11, 0.058, 0.012)
    g.side([(-0.190, 0.074), (-0.325, 0.070), (-0.336, -0.046), (-0.312, -0.048), (-0.270, 0.010), (-0.190, 0.034)],
           0.036, "Second", bevel=0.007)
    g.port(0.02, 0.095, 0.052, 0.072, 0.019)
    g.bar(0.080, 0.092, 0.054, 0.064, 0.030, "Bright", "Gunlock1", x=0.03)
    g.post(0.535, 0.082, 0.012, 0.005), g.notch(0.0, 0.084, 0.014)
    g.strip([(0.500, 0.055), (0.512, 0.055)], 0.050, 0.026)
    for x, part in ((0, "Cartridge1"), (0.0002, "Cartridge2")):  # apart, or they would become one
        g.rod(0.060, 0.115, 0.006, 0.0095, "Shell", part, x=x)
        g.rod(0.050, 0.062, 0.006, 0.0102, "Brass", part, x=x)
    g.muzzle, g.left = (0.557, 0.070), (0.255, 0.026)


@gun
def Knife(g):
    """Held like a hammer: the handle stands in the fist, the blade looks out of it."""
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
    """Carried by its handle; the keypad looks up."""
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
    "Main": "#3B4046", "Second": "#2A2D31", "Detail": "#1D1F22", "Bright": "#A4ABB0", "Mag": "#2B2E32",
    "Wood": "#8A5230", "Glass": "#2E6E8C", "Point": "#FF4A38", "Shell": "#C23A2E", "Brass": "#D9A441"
}
COLOURS = {
    "G22": {"Main": "#33373C"}, "P350": {"Main": "#8C949A", "Second": "#2C2F33"},
    "Deagle": {"Main": "#B9BFC4", "Second": "#33302D",
               "Mag": "#8C949A"}, "UMP45": {"Main": "#34383D"}, "P90": {"Main": "#3A3F45", "Mag": "#7D8B8F"},
    "AKR": {"Main": "#35383B", "Mag": "#4A3527"}, "AKR12": {"Main": "#3A3D40", "Second": "#25282B"},
    "M4": {"Main": "#3D4247"}, "M16": {"Main": "#464B50",
                                       "Second": "#2D3034"}, "FAMAS": {"Main": "#4A5148", "Second": "#2E322E"},
    "AWM": {"Main": "#33373B", "Second": "#5D6B4C"}, "M40": {"Second": "#7A5132"}, "SM1014": {"Main": "#33363A"},
    "Knife": {"Main": "#C3CACF", "Second": "#3A3F3A"}, "KnifeKarambit": {"Main": "#AEB6BC", "Second": "#2B2D30"},
    "Bomb": {"Main": "#4F5B45", "Wood": "#B5452F",
             "Second": "#2B2F2B"}, "DefuseKit": {"Main": "#2F5E82", "Second": "#244963", "Point": "#E8ECEF"}
}


def finish(maps, picture):
    """Worn edges, fine grain and soft shadows over any colours."""
    fine = noise(maps.point, 420, 3, 1) - 0.5
    picture = picture * (1 + 0.08 * fine + 0.10 * (noise(maps.point, 45, 5, 2) - 0.5))[..., None]
    worn = maps.edge * step(noise(maps.point, 120, 8, 2), 0.38, 0.3) * (1 - maps.of("Glass", "Wood", "Point"))
    picture = mix(picture, np.minimum(picture * 1.5 + 0.10, 0.92), worn * 0.75)
    shade = 0.50 + 0.52 * maps.shade**1.1
    return picture * (shade * (0.95 + 0.08 * maps.normal[..., 1]))[..., None]


def base(maps, name):
    colours = {**STEEL, **COLOURS.get(name, {})}
    picture = np.zeros(maps.point.shape, np.float32)
    for part in maps.names:
        picture = mix(picture, rgb(colours[part]), maps.of(part))
    grain = noise(maps.point * (1, 1, 0.12), 260, 11, 3)
    picture = mix(picture, picture * (0.55 + 0.9 * grain)[..., None], maps.of("Wood") if name != "Bomb" else 0 * grain)
    return np.clip(picture, 0, 1)**0.78  # steel that can still be seen in the shade


def parts_of(made):
    """The parts of a weapon as objects of their own; Body comes first."""
    names = sorted((g.name for g in made.vertex_groups), key=lambda n: (n != "Body", n))
    objects = {}
    for name in names:
        group = made.vertex_groups[name].index
        mesh = bmesh.new()
        mesh.from_mesh(made.data)
        deform = mesh.verts.layers.deform.verify()
        bmesh.ops.delete(mesh, geom=[v for v in mesh.verts if group not in v[deform]], context='VERTS')
        data = made.data.copy()
        mesh.to_mesh(data)
        mesh.free()
        objects[name] = bpy.data.objects.new(name, data)
        bpy.context.scene.collection.objects.link(objects[name])
    return objects


def write(name, g, levels):
    """Lod0 and Lod1 hold the parts; Lod0Combined and Lod1Combined the same in one mesh."""
    file = kit.Glb()

    def look(material):
        if material == "Glass" and name not in ("Bomb", ):
            return None, {"name": "Glass", "colour": (0.45, 0.75, 0.9, 0.22), "alpha": "BLEND"}
        return name + "_Texture.jpg", {"name": "Look"}

    meshes = {}
    for level, made in enumerate(levels):
        parts = parts_of(made)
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
        file.node(f"Lod{level}Combined", mesh=file.mesh(made, look))
    file.save(f"Weapons/{name}/{name}_Mesh.glb")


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
        kit.save_picture(finish(maps, base(maps, name)), f"Weapons/{name}/{name}_Texture.jpg")
        kit.keep(maps, name)
        far = kit.simplified(made, 900, "Far")
        write(name, g, [made, far])
        print(name, len(made.data.loop_triangles))

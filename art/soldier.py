"""The characters: Guards (blue-grey, helmet) and Raiders (sand, scarf), and their first-person arms."""
import numpy as np

import kit
import rig
from kit import Shape, mix, noise, rgb, step

SIDES = (("Left", -1), ("Right", 1))
TORSO = rig.chain(1, "Hip", ("Spine1", 1.08), ("Spine2", 1.27), ("Neck", 1.53), soft=0.06)


def ring(x, y, z, rx, rz, square=0.0):
    """Returns a horizontal ring."""
    return (x, y, z), (rx, 0, 0), (0, 0, rz), square


def hand(shape, side, sign):
    """A gloved hand closed around a grip. Written for the right hand: fingers to x, palm down, thumb to z."""
    shape.base = np.eye(4)
    shape.base[0, 0] = sign
    shape.base[:3, 3] = (sign * 0.71, 1.45, 0)
    bone = side + "Hand"

    def finger(points, radius, bones, material="Glove"):
        points = np.array(points)
        rings = []
        for i, point in enumerate(points):
            along = points[min(i + 1, len(points) - 1)] - points[max(i - 1, 0)]
            along /= np.linalg.norm(along)
            across = np.cross(along, (0, 0, 1) if abs(along[2]) < 0.7 else (0, 1, 0))
            across /= np.linalg.norm(across)
            r = radius * (1 - 0.09 * i)
            rings.append((point, across * r, np.cross(along, across) * r, 0.3))
        shape.loft(rings, material, 6, bones=bones)

    shape.loft([((-0.035, 0, 0), (0, 0.029, 0), (0, 0, 0.033), 0.2), ((0.0, 0, 0), (0, 0.025, 0), (0, 0, 0.031), 0.3),
                ((0.035, 0.001, 0.001), (0, 0.021, 0), (0, 0, 0.041), 0.5),
                ((0.075, 0.003, 0), (0, 0.018, 0), (0, 0, 0.043), 0.6),
                ((0.092, 0, 0), (0, 0.013, 0), (0, 0, 0.040), 0.6)], "Glove", 8,
               bones=rig.chain(0, side + "Forearm", (bone, 0.71), soft=0.02)
               if sign > 0 else lambda p: rig.chain(0, "LeftForearm",
                                                    ("LeftHand", 0.71), soft=0.02)((-p[0], p[1], p[2])))
    for i, z in enumerate((0.031, 0.0105, -0.0105, -0.031)):
        bend = ([(0.086, 0.003), (0.119, -0.006), (0.131, -0.033), (0.117, -0.052)] if i == 0 else [(0.086, 0.003),
                                                                                                    (0.116, -0.012),
                                                                                                    (0.113, -0.046),
                                                                                                    (0.085, -0.062),
                                                                                                    (0.068, -0.055)])
        finger([(x, y, z * (1 - 0.04 * n)) for n, (x, y) in enumerate(bend)], 0.0125 - (i == 3) * 0.0015, bone)
    finger([(0.02, -0.008, 0.03), (0.052, -0.026, 0.053), (0.083, -0.046, 0.05), (0.104, -0.056, 0.04)], 0.0145,
           side + "Thumb0")
    shape.box((0.06, 0.021, 0), (0.05, 0.012, 0.066), "Gear", 0.004, bones=bone)
    shape.base = np.eye(4)


def arm(shape, side, sign, sides=10, first=0.13):
    """A sleeve from the shoulder to the wrist, in the T-pose."""

    def weights(p):
        return rig.chain(0, "Spine2", (side + "Shoulder", 0.1), (side + "Upperarm", 0.19), (side + "Forearm", 0.46),
                         soft=0.035)((abs(p[0]), p[1], p[2]))

    profile = [(0.13, 0.076, 0.078, -0.006), (0.18, 0.076, 0.078, -0.002), (0.24, 0.067, 0.067, 0),
               (0.33, 0.060, 0.060, 0), (0.41, 0.053, 0.055, 0), (0.44, 0.057, 0.058, 0), (0.47, 0.054, 0.056, 0),
               (0.52, 0.056, 0.055, 0), (0.60, 0.047, 0.047, 0), (0.655, 0.041, 0.042, 0), (0.66, 0.046, 0.047, 0),
               (0.69, 0.044, 0.045, 0)]
    shape.loft([((x * sign, 1.45 + lift, 0), (0, ry, 0), (0, 0, rz), 0.15)
                for x, ry, rz, lift in profile if x >= first], "Cloth", sides, bones=weights)
    # Elbow guard, and an armband in the team's colour.
    shape.loft([((x * sign, 1.45, 0), (0, r, 0), (0, 0, r), 0.3)
                for x, r in ((0.425, 0.056), (0.435, 0.064), (0.495, 0.063), (0.505, 0.056))], "Gear", sides,
               bones=weights)
    shape.loft([((x * sign, 1.45, 0), (0, 0.067, 0), (0, 0, 0.067), 0.15) for x in (0.27, 0.33)], "Accent", sides,
               bones=side + "Upperarm")


def leg(shape, side, sign):
    weights = rig.chain(1, side + "Foot", (side + "Calf", 0.09), (side + "Thigh", 0.5), ("Hip", 0.95), soft=0.045)
    x = 0.1 * sign
    rings = [(0.245, 0.062, 0.066, -0.012), (0.28, 0.078, 0.084, -0.012), (0.35, 0.077, 0.086, -0.014),
             (0.45, 0.070, 0.078, -0.006), (0.50, 0.073, 0.080, 0.004), (0.55, 0.077, 0.083, 0.004),
             (0.66, 0.088, 0.096, 0.002), (0.78, 0.097, 0.107, 0), (0.88, 0.100, 0.115, -0.004),
             (0.94, 0.094, 0.112, -0.006)]
    shape.loft([ring(x * (1 - 0.05 * max(0, y - 0.8)), y, z, rx, rz, 0.15) for y, rx, rz, z in rings], "Cloth", 10,
               bones=weights)
    shape.box((x + 0.092 * sign, 0.72, 0), (0.035, 0.15, 0.13), "Pouch", 0.012, bones=side + "Thigh")
    shape.loft([
        ring(x, y, z, rx, rz, 0.35)
        for y, z, rx, rz in ((0.425, 0.014, 0.050, 0.064), (0.445, 0.022, 0.060, 0.072), (0.505, 0.026, 0.064, 0.072),
                             (0.560, 0.024, 0.062, 0.072), (0.580, 0.016, 0.052, 0.066))
    ], "Gear", 12, bones=weights)
    shape.loft([
        ring(x, 0.05, -0.012, 0.052, 0.070, 0.3),
        ring(x, 0.13, -0.014, 0.054, 0.066, 0.2),
        ring(x, 0.235, -0.014, 0.064, 0.070),
        ring(x, 0.265, -0.014, 0.060, 0.066)
    ], "Boot", 10, bones=weights)
    foot = [((x, 0.060, -0.085), 0.040, 0.044), ((x, 0.068, -0.03), 0.052, 0.060), ((x, 0.064, 0.04), 0.053, 0.056),
            ((x + 0.004 * sign, 0.050, 0.11), 0.058, 0.041), ((x + 0.006 * sign, 0.044, 0.170), 0.052, 0.033),
            ((x + 0.006 * sign, 0.038, 0.200), 0.034, 0.022)]
    shape.loft([(c, (rx, 0, 0), (0, ry, 0), 0.3) for c, rx, ry in foot], "Boot", 10, bones=side + "Foot")
    shape.loft([
        ring(x + 0.003 * sign, 0.0, 0.056, 0.058, 0.150, 0.45),
        ring(x + 0.003 * sign, 0.028, 0.056, 0.060, 0.152, 0.45)
    ], "Sole", 12, bones=side + "Foot", smooth=False)


def body(shape):
    """Hips, torso, neck and belt."""
    shape.loft([
        ring(0, 0.86, -0.004, 0.11, 0.095, 0.2),
        ring(0, 0.91, -0.004, 0.168, 0.116, 0.35),
        ring(0, 0.98, -0.002, 0.172, 0.120, 0.3),
        ring(0, 1.05, 0, 0.158, 0.112, 0.25)
    ], "Cloth", 14, bones=TORSO)
    shape.loft([
        ring(0, 1.02, 0, 0.160, 0.113, 0.2),
        ring(0, 1.10, 0.002, 0.158, 0.112, 0.2),
        ring(0, 1.20, 0.004, 0.172, 0.118, 0.2),
        ring(0, 1.31, 0.002, 0.192, 0.126, 0.25),
        ring(0, 1.41, -0.004, 0.186, 0.120, 0.25),
        ring(0, 1.475, -0.010, 0.140, 0.100, 0.1),
        ring(0, 1.525, -0.010, 0.088, 0.084)
    ], "Cloth", 14, bones=TORSO)
    shape.loft(
        [ring(0, 1.47, -0.006, 0.080, 0.076),
         ring(0, 1.54, -0.002, 0.069, 0.070),
         ring(0, 1.62, 0.004, 0.066, 0.070)], "Skin", 10, bones=rig.chain(1, "Spine2", ("Neck", 1.50), ("Head", 1.60),
                                                                          soft=0.04))
    shape.loft([ring(0, 0.985, -0.002, 0.180, 0.128, 0.3),
                ring(0, 1.03, -0.002, 0.174, 0.124, 0.3)], "Strap", 14, bones="Hip", smooth=False)


def big_head(shape):
    """Enlarges the parts that are added from here on: a slightly larger head is easier to see from afar."""
    shape.base = np.diag([1.2, 1.17, 1.16, 1])
    shape.base[1, 3] = 1.822 - 1.17 * 1.812


def head(shape):
    """A head without a face: masks, scarves and glasses cover it."""
    shape.loft([
        ring(0, 1.605, 0.032, 0.036, 0.046),
        ring(0, 1.620, 0.024, 0.057, 0.072, 0.15),
        ring(0, 1.655, 0.018, 0.070, 0.086, 0.1),
        ring(0, 1.695, 0.014, 0.076, 0.092),
        ring(0, 1.735, 0.010, 0.078, 0.094),
        ring(0, 1.775, 0.004, 0.074, 0.090),
        ring(0, 1.800, 0, 0.056, 0.068),
        ring(0, 1.812, -0.002, 0.028, 0.034)
    ], "Skin", 14, bones="Head")
    for _, sign in SIDES:
        shape.box((0.079 * sign, 1.695, 0.002), (0.014, 0.048, 0.030), "Skin", 0.005, bones="Head", smooth=True)


def guard():
    """Helmet, goggles, balaclava, plate carrier, radio."""
    shape = Shape()
    body(shape)
    for side, sign in SIDES:
        arm(shape, side, sign)
        hand(shape, side, sign)
        leg(shape, side, sign)
        shape.loft([((0.165 * sign, 1.462, 0), (0, 0.088, 0), (0, 0, 0.092), 0.3),
                    ((0.205 * sign, 1.462, 0), (0, 0.085, 0), (0, 0, 0.088), 0.3),
                    ((0.255 * sign, 1.455, 0), (0, 0.075, 0), (0, 0, 0.078), 0.3)], "Vest", 10, bones=side + "Upperarm")
        shape.box((0.105 * sign, 1.47, 0), (0.052, 0.028, 0.20), "Vest", 0.01, bones="Spine2")
        shape.box((0.178 * sign, 1.20, 0.0), (0.04, 0.13, 0.15), "Pouch", 0.014, bones="Spine1")
    shape.box((0, 1.008, 0.126), (0.055, 0.04, 0.016), "Metal", 0.004, bones="Hip")
    # Plate carrier.
    shape.loft([
        ring(0, 1.09, 0.004, 0.172, 0.134, 0.5),
        ring(0, 1.14, 0.006, 0.180, 0.142, 0.5),
        ring(0, 1.28, 0.006, 0.196, 0.150, 0.5),
        ring(0, 1.39, 0.0, 0.180, 0.142, 0.5),
        ring(0, 1.445, -0.004, 0.142, 0.122, 0.4)
    ], "Vest", 16, bones=TORSO)
    shape.box((0, 1.315, 0.152), (0.245, 0.17, 0.03), "Plate", 0.014, taper=(0.8, 1), bones="Spine2")
    shape.box((0, 1.295, -0.152), (0.27, 0.24, 0.045), "Plate", 0.018, taper=(0.85, 1), bones="Spine2")
    for x in (-0.084, 0, 0.084):
        shape.box((x, 1.165, 0.158), (0.072, 0.115, 0.04), "Pouch", 0.01, bones="Spine1")
        shape.box((x, 1.21, 0.162), (0.076, 0.035, 0.046), "Strap", 0.008, bones="Spine1")
    shape.box((0.105, 1.34, -0.185), (0.07, 0.15, 0.045), "Gear", 0.01, bones="Spine2")
    shape.tube((0.12, 1.41, -0.185), (0.135, 1.66, -0.2), 0.0045, "Gear", 5, bones="Spine2")
    shape.box((-0.05, 1.30, -0.192), (0.15, 0.16, 0.05), "Pouch", 0.016, bones="Spine2")
    shape.box((-0.07, 1.375, 0.172), (0.07, 0.028, 0.008), "Accent", 0.002, bones="Spine2")
    big_head(shape)
    head(shape)
    neck = rig.chain(1, "Neck", ("Head", 1.575), soft=0.03)
    shape.loft([
        ring(0, 1.560, -0.002, 0.072, 0.076),
        ring(0, 1.585, 0.008, 0.070, 0.080),
        ring(0, 1.606, 0.024, 0.060, 0.080, 0.1),
        ring(0, 1.625, 0.024, 0.068, 0.088, 0.15),
        ring(0, 1.665, 0.020, 0.078, 0.099, 0.1),
        ring(0, 1.715, 0.016, 0.081, 0.101)
    ], "Mask", 14, bones=neck)
    shape.loft([
        ring(0, 1.530, -0.004, 0.088, 0.090),
        ring(0, 1.548, -0.002, 0.096, 0.098),
        ring(0, 1.575, 0.002, 0.086, 0.090),
        ring(0, 1.588, 0.004, 0.070, 0.074)
    ], "Mask", 14, bones=neck)
    for _, sign in SIDES:
        shape.box((0.071 * sign, 1.655, 0.050), (0.012, 0.10, 0.012), "Strap", 0.003, taper=(1, 1),
                  lean=(0.012 * sign, -0.02), bones="Head")
    # Helmet with rails, ear cups and a mount in front.
    shape.loft([
        ring(0, 1.722, -0.012, 0.104, 0.119, 0.1),
        ring(0, 1.745, -0.010, 0.108, 0.124, 0.1),
        ring(0, 1.775, -0.006, 0.106, 0.122, 0.05),
        ring(0, 1.808, -0.004, 0.094, 0.108),
        ring(0, 1.834, -0.004, 0.070, 0.080),
        ring(0, 1.846, -0.004, 0.034, 0.040)
    ], "Helmet", 16, bones="Head")
    shape.loft([ring(0, 1.655, -0.050, 0.086, 0.070, 0.3),
                ring(0, 1.74, -0.030, 0.104, 0.098, 0.2)], "Helmet", 14, bones="Head")
    shape.box((0, 1.782, 0.118), (0.046, 0.042, 0.022), "Gear", 0.006, bones="Head")
    for _, sign in SIDES:
        shape.box((0.107 * sign, 1.752, 0.005), (0.014, 0.022, 0.13), "Gear", 0.004, bones="Head")
        shape.loft([((0.082 * sign, 1.685, 0.002), (0, 0.037, 0), (0, 0, 0.030), 0.3),
                    ((0.108 * sign, 1.685, 0.002), (0, 0.034, 0), (0, 0, 0.027), 0.3)], "Gear", 10, bones="Head")
    # Goggles.
    for z, rx, ry, front, name in ((0.055, 0.098, 0.037, 0.114, "Gear"), (0.110, 0.078, 0.028, 0.123, "Glass")):
        shape.loft([((0, 1.708, z), (rx, 0, 0), (0, ry, 0), 0.45),
                    ((0, 1.708, front - 0.006), (rx * 0.9, 0, 0), (0, ry, 0), 0.45),
                    ((0, 1.708, front), (rx * 0.8, 0, 0), (0, ry * 0.85, 0), 0.45)], name, 14, bones="Head")
    return shape


def raider():
    """Head wrap, scarf, sunglasses, chest rig, backpack."""
    shape = Shape()
    body(shape)
    for side, sign in SIDES:
        arm(shape, side, sign)
        hand(shape, side, sign)
        leg(shape, side, sign)
        shape.box((0.092 * sign, 1.415, 0.0), (0.042, 0.13, 0.262), "Strap", 0.01, taper=(0.9, 0.72), bones="Spine2")
    # Jacket with a flared hem.
    shape.loft([
        ring(0, 0.93, -0.002, 0.186, 0.134, 0.3),
        ring(0, 1.00, -0.002, 0.184, 0.134, 0.3),
        ring(0, 1.12, 0, 0.172, 0.126, 0.3),
        ring(0, 1.30, 0, 0.201, 0.136, 0.3),
        ring(0, 1.42, -0.006, 0.184, 0.128, 0.3),
        ring(0, 1.475, -0.010, 0.128, 0.104, 0.1)
    ], "Jacket", 16, bones=TORSO)
    shape.box((0, 1.20, 0.146), (0.30, 0.135, 0.022), "Vest", 0.008, bones=TORSO)
    for i, x in enumerate((-0.108, -0.036, 0.036, 0.108)):
        shape.box((x, 1.195, 0.168 - abs(x) * 0.1), (0.062, 0.13, 0.036), "Pouch", 0.009, bones="Spine1")
        shape.box((x, 1.275, 0.165 - abs(x) * 0.1), (0.034, 0.05, 0.018), "Metal", 0.004, bones="Spine1")
    shape.loft([((0, 1.20, -0.132), (0.135, 0, 0), (0, 0.125, 0), 0.6),
                ((0, 1.21, -0.19), (0.145, 0, 0), (0, 0.14, 0), 0.6),
                ((0, 1.20, -0.235), (0.118, 0, 0), (0, 0.115, 0), 0.6)], "Pouch", 12, bones="Spine2")
    shape.tube((-0.15, 1.37, -0.19), (0.15, 1.37, -0.19), 0.042, "Scarf", 10, bones="Spine2", smooth=True)
    for x in (-0.08, 0.08):
        shape.box((x, 1.25, -0.215), (0.022, 0.33, 0.055), "Strap", 0.006, bones="Spine2")
    big_head(shape)
    head(shape)
    # Scarf: rolls around the neck, cloth over mouth and nose, one end on the chest.
    shape.loft([
        ring(0, 1.490, 0.010, 0.105, 0.112, 0.1),
        ring(0, 1.520, 0.014, 0.124, 0.130),
        ring(0, 1.555, 0.014, 0.118, 0.126),
        ring(0, 1.580, 0.012, 0.088, 0.100)
    ], "Scarf", 14, bones=rig.chain(1, "Spine2", ("Neck", 1.51), soft=0.05))
    shape.loft([
        ring(0, 1.560, 0.014, 0.088, 0.098),
        ring(0, 1.585, 0.016, 0.090, 0.102),
        ring(0, 1.605, 0.020, 0.074, 0.094),
        ring(0, 1.650, 0.018, 0.080, 0.104, 0.1),
        ring(0, 1.688, 0.014, 0.083, 0.106)
    ], "Scarf", 14, bones=rig.chain(1, "Neck", ("Head", 1.585), soft=0.04))
    shape.box((0.035, 1.455, 0.122), (0.10, 0.14, 0.022), "Scarf", 0.008, taper=(1.2, 1.4), lean=(-0.02, -0.012),
              bones="Spine2")
    # Head wrap with a knot.
    shape.loft([
        ring(0, 1.728, -0.002, 0.089, 0.106),
        ring(0, 1.752, -0.002, 0.096, 0.112),
        ring(0, 1.785, -0.004, 0.092, 0.108),
        ring(0, 1.815, -0.008, 0.074, 0.086),
        ring(0, 1.832, -0.010, 0.038, 0.046)
    ], "Wrap", 14, bones="Head")
    shape.loft(
        [ring(0, 1.735, 0.0, 0.096, 0.113), ring(0, 1.757, 0.002, 0.099, 0.116)], "Scarf", 14, bones="Head",
        smooth=False)
    for x, lean in ((-0.02, -0.03), (0.018, 0.02)):
        shape.box((x, 1.685, -0.118), (0.032, 0.11, 0.014), "Scarf", 0.005, lean=(-lean, 0.014), taper=(0.6, 1),
                  bones="Head")
    # Sunglasses.
    for _, sign in SIDES:
        shape.box((0.035 * sign, 1.712, 0.109), (0.054, 0.034, 0.012), "Glass", 0.005, taper=(1.1, 1),
                  rotate=kit.turn(y=12 * sign), bones="Head")
        shape.box((0.078 * sign, 1.718, 0.055), (0.006, 0.010, 0.10), "Gear", bones="Head")
    shape.box((0, 1.718, 0.112), (0.03, 0.008, 0.008), "Gear", bones="Head")
    return shape


def arms():
    """What players see of themselves: sleeves with folds, hands with knuckles, finer than on a character."""
    shape = Shape()
    for side, sign in SIDES:
        sleeve(shape, side, sign)
        close_hand(shape, side, sign)
        wrist(shape, side, sign)
    return shape


def close_hand(shape, side, sign):
    """The same hand as `hand`, for close views: with thicker joints, nails, and a guard on the knuckles.

    The material "Finger" is bare skin or a lighter leather, depending on the look.
    """
    shape.base = np.eye(4)
    shape.base[0, 0] = sign
    shape.base[:3, 3] = (sign * 0.71, 1.45, 0)
    bone, thumb = side + "Hand", side + "Thumb0"

    def weights(p):
        return rig.chain(0, side + "Forearm", (bone, 0.71), soft=0.02)((abs(p[0]), p[1], p[2]))

    def finger(points, wide, high, bones, parts):
        """Rings along a bent line, with a nail. `parts` are its pieces: material, first and last point, thickness."""
        points = np.array(points)

        def at(t):
            i = min(int(t), len(points) - 2)
            a, b, f = points[i], points[i + 1], t - i
            before, after = points[max(i - 1, 0)], points[min(i + 2, len(points) - 1)]
            slope, next_slope = (b - before) / 2, (after - a) / 2
            return ((2 * f**3 - 3 * f**2 + 1) * a + (f**3 - 2 * f**2 + f) * slope + (3 * f**2 - 2 * f**3) * b +
                    (f**3 - f**2) * next_slope)

        def section(t, size):
            along = at(min(t + 0.05, len(points) - 1)) - at(max(t - 0.05, 0))
            along /= np.linalg.norm(along)
            high_way = np.cross(along, (0, 0, 1) if abs(along[2]) < 0.7 else (0, 1, 0))
            high_way /= np.linalg.norm(high_way)
            joint = 1 - 0.12 * abs(np.sin(np.pi * t)) - 0.04 * t  # thicker where it bends
            return (at(t), high_way * high * joint * size, np.cross(along, high_way) * wide * joint * size, 0.2)

        for material, first, last, size in parts:
            steps = max(2, round((last - first) * 2) + 1)
            rings = [section(t, size) for t in np.linspace(first, last, steps)]
            if last == len(points) - 1:  # a round tip
                end, u, v = rings[-1][:3]
                way = end - at(last - 0.1)
                way /= np.linalg.norm(way)
                rings += [(end + way * high * 0.42, u * 0.80, v * 0.80, 0.1),
                          (end + way * high * 0.66, u * 0.4, v * 0.4, 0)]
            elif size > 1:  # a hem
                rings.append(section(last + 0.02, size * 0.90))
            faces = shape.loft(rings, material, 8, bones=bones)
        for row in (steps - 2, steps - 1):  # on the back of the last joint
            faces[8 * row + 3].material_index = shape.material_index("Nail")

    # Wrist, palm, and the ball of the thumb.
    shape.loft([((-0.035, 0, 0), (0, 0.029, 0), (0, 0, 0.033), 0.2), ((0.0, 0, 0), (0, 0.025, 0), (0, 0, 0.031), 0.3),
                ((0.035, 0.001, 0.001), (0, 0.021, 0), (0, 0, 0.040), 0.4),
                ((0.070, 0.003, 0), (0, 0.018, 0), (0, 0, 0.0425), 0.5),
                ((0.090, 0.001, 0), (0, 0.013, 0), (0, 0, 0.0395), 0.5)], "Glove", 12, bones=weights)
    shape.loft([((0.004, -0.004, 0.016), (0, 0.012, 0), (0, 0, 0.010), 0),
                ((0.022, -0.010, 0.024), (0, 0.017, 0), (0, 0, 0.016), 0),
                ((0.048, -0.016, 0.030), (0, 0.014, 0), (0, 0, 0.014), 0)], "Glove", 8, bones=bone)
    for i, z in enumerate((0.0315, 0.0105, -0.0105, -0.0305)):
        bend = [(0.080, 0.003), (0.116, -0.011), (0.114, -0.046), (0.087, -0.062), (0.070, -0.056)]
        if side == "Left":  # around a wide handguard
            bend = [(0.080, 0.003), (0.117, -0.009), (0.121, -0.046), (0.107, -0.070)]
        elif i == 0:  # on the trigger
            bend = [(0.080, 0.003), (0.119, -0.006), (0.131, -0.033), (0.117, -0.052)]
        small = 0.88 if i == 3 else 1
        line = [(x, y, z * (1 - 0.03 * n)) for n, (x, y) in enumerate(bend)]
        finger(line, 0.0099 * small, 0.0122 * small, bone, [("Glove", 0, 1.35, 1.13),
                                                            ("Finger", 1.3, len(line) - 1, 1)])
        # The guard: a cap over each knuckle, and a pad behind the next joint.
        shape.box((0.082, 0.0150 - 0.0015 * (i == 3), z), (0.024, 0.013, 0.0172 * small), "Guard", 0.0042,
                  taper=(0.62, 0.78), rotate=kit.turn(z=-10), bones=bone, steps=1)
        shape.box((0.1075, 0.0062, z * 0.985), (0.017, 0.006, 0.0125 * small), "Guard", taper=(0.75, 0.8),
                  rotate=kit.turn(z=-20 if i else -14), bones=bone)
    finger([(0.020, -0.008, 0.030), (0.052, -0.026, 0.052), (0.083, -0.046, 0.050), (0.104, -0.056, 0.040)], 0.0130,
           0.0140, thumb, [("Glove", 0, 1.40, 1.13), ("Finger", 1.4, 3, 1)])
    shape.box((0.042, 0.0205, -0.001), (0.040, 0.007, 0.050), "Back", 0.0030, taper=(0.86, 0.86), bones=bone)
    shape.base = np.eye(4)


def sleeve(shape, side, sign, sides=13):
    """From the upper arm to the wrist. It bunches up where the elbow bends it, and above the cuff."""

    def weights(p):
        return rig.chain(0, side + "Upperarm", (side + "Forearm", 0.46), soft=0.035)((abs(p[0]), p[1], p[2]))

    chance = np.random.default_rng(7)
    rings = []
    for x in np.concatenate([np.arange(0.24, 0.40, 0.03), np.arange(0.40, 0.664, 0.0125)]):
        radius = np.interp(x, (0.24, 0.33, 0.42, 0.50, 0.58, 0.665), (0.066, 0.061, 0.056, 0.057, 0.049, 0.043))
        fold = 0.0042 * np.exp(-((x - 0.46) / 0.05)**2) + 0.0042 * np.exp(-((x - 0.63) / 0.04)**2) + 0.0014
        ry, rz = radius + fold * chance.uniform(-1, 1, 2)
        rings.append(((x * sign, 1.45 + fold * chance.uniform(-0.7, 0.7), fold * chance.uniform(-0.7, 0.7)),
                      (fold * chance.uniform(-1.6, 1.6), ry, 0), (fold * chance.uniform(-1.6, 1.6), 0, rz), 0.12))
    shape.loft(rings, "Cloth", sides, bones=weights)
    cuff = [(0.660, 0.041), (0.661, 0.0465), (0.668, 0.0480), (0.690, 0.0470), (0.696, 0.0455), (0.696, 0.038)]
    shape.loft([((x * sign, 1.45, 0), (0, r, 0), (0, 0, r), 0.15) for x, r in cuff], "Cuff", sides,
               bones=side + "Forearm")


def wrist(shape, side, sign):
    """The glove's strap, with a plate in the team's colour."""
    bone = side + "Hand"

    def band(first, last, radius, material):
        shape.loft([((x * sign, 1.45, 0), (0, r * 0.80, 0), (0, 0, r), 0.35)
                    for x, r in ((first, radius - 0.003), (first + 0.002, radius), (last - 0.002, radius),
                                 (last, radius - 0.003))], material, 14, bones=bone)

    band(0.704, 0.726, 0.0350, "Strap")
    shape.box((0.715 * sign, 1.4785, 0.004), (0.019, 0.005, 0.026), "Accent", 0.0015, bones=bone)


def camouflage(maps, colours, scale=9, seed=0, pixel=0.0):
    """Returns patches of four colours. With `pixel`, they are made of squares of that size."""
    points = maps.point if not pixel else np.floor(maps.point / pixel) * pixel
    a, b = noise(points, scale, seed, 2), noise(points * (1, 1.6, 1), scale * 1.3, seed + 7, 2)
    picture = np.broadcast_to(colours[0], points.shape)
    picture = mix(picture, colours[1], step(a, 0.54))
    picture = mix(picture, colours[2], step(b, 0.60))
    return mix(picture, colours[3], step(a * 0.5 + (1 - b) * 0.5, 0.62))


LOOKS = {
    "g1": {
        "Cloth": ["#748B9E", "#66798A", "#84999F",
                  "#566A7C"], "Vest": "#3F5163", "Plate": "#4B6074", "Pouch": "#4D6173", "Strap": "#303C47",
        "Gear": "#2B343D", "Boot": "#3A4047", "Sole": "#1D2125", "Helmet": "#56707F", "Mask": "#36434F",
        "Glove": "#3B454F", "Accent": "#4FA3E0", "Skin": "#C99474", "Metal": "#A3AFB9", "Glass": "#7FD0F4"
    },
    "g2": {
        "Cloth": ["#4E6580", "#3F5269", "#667F9C", "#324258"], "pixel": 0.014, "Vest": "#62717E", "Plate": "#70808E",
        "Pouch": "#55636F", "Strap": "#3A444E", "Gear": "#2E363E", "Boot": "#34393F", "Sole": "#1A1D20",
        "Helmet": "#3E5068", "Mask": "#2C3540", "Glove": "#343C45", "Accent": "#4FA3E0", "Skin": "#8F6148",
        "Metal": "#A3AFB9", "Glass": "#F2C14E"
    },
    "r1": {
        "Cloth": ["#8A7350", "#7B6544", "#98825D",
                  "#685539"], "Jacket": "#C9A468", "Vest": "#5B4A33", "Pouch": "#6E5A3D", "Strap": "#4A3B28",
        "Gear": "#2B2621", "Boot": "#5A4029", "Sole": "#241B13", "Scarf": "#DD7A2B", "Wrap": "#B98F55",
        "Glove": "#4C3A28", "Accent": "#E0A040", "Skin": "#B87F5C", "Metal": "#A8A08F", "Glass": "#1D1A18"
    },
    "r2": {
        "Cloth": ["#5E5B45", "#504D39", "#716D54",
                  "#403E2E"], "Jacket": "#8A5236", "Vest": "#3C3A2E", "Pouch": "#54503C", "Strap": "#33302A",
        "Gear": "#262420", "Boot": "#3B3129", "Sole": "#1C1814", "Scarf": "#E3B04B", "Wrap": "#4B3A2E",
        "Glove": "#37302A", "Accent": "#E0A040", "Skin": "#7D523B", "Metal": "#A8A08F", "Glass": "#3A1F12"
    },
    # The first-person arms are lighter than the characters': players mostly see the side that is in the shade.
    "CtArms": {
        "Cloth": ["#A3B8C7", "#66859F", "#DFE7EA", "#435F79"], "scale": 24, "Cuff": "#8CA4B7", "Glove": "#8A9FAF",
        "Palm": "#A9B9C4", "Finger": "#D3DBE0", "Nail": "#D3DBE0", "Guard": "#53677A", "Back": "#647C90",
        "Strap": "#647A8D", "Accent": "#4FB8FF"
    },
    "TrArms": {
        "Cloth": ["#CBAA78", "#9C7B4D", "#EFE0BD", "#6F5436"], "scale": 24, "Cuff": "#B8935E", "Glove": "#A87042",
        "Palm": "#C08A54", "Finger": "#E3AC86", "Nail": "#F0C6AC", "Guard": "#6E4527", "Back": "#85562F",
        "Strap": "#7A5334", "Accent": "#F7A440"
    },
}


def relief(maps, height, strength):
    """Returns how much a relief lightens or darkens the surface, with light from above and from the side.

    `height` is a function that returns the height at each point.
    """
    light = np.array([0.25, 0.80, -0.55])
    across = light - maps.normal * (maps.normal @ light)[..., None]
    return strength * (height(maps.point + across * 0.0015) - height(maps.point - across * 0.0015))


def paint_close(maps, look):
    """Like `paint`, for first-person arms: creases across the sleeves, weave, seams, palms, worn edges."""
    colours = LOOKS[look]
    glove, finger, hard = maps.of("Glove"), maps.of("Finger"), maps.of("Guard", "Back", "Strap")
    picture = paint(maps, look)
    palm = glove * step(-maps.normal[..., 1], 0.45, 0.10)
    picture = mix(picture, rgb(colours["Palm"]) * (0.45 + 0.55 * maps.shade)[..., None], palm)

    def creases(p):
        return (1 - np.abs(2 * noise(p * (2.4, 1, 1), 17, 11, 2) - 1))**2

    def threads(p):
        return np.sin(p[..., 0] * 2400) * np.sin((p[..., 1] + p[..., 2]) * 2400)

    cloth = maps.of("Cloth", "Cuff")
    light = 1 + cloth * (relief(maps, creases, 2.6) + 0.03 * threads(maps.point))
    light = light + (glove + 0.35 * finger) * relief(maps, lambda p: noise(p, 190, 4, 2), 0.35)
    along = np.abs(maps.point[..., 0])
    picture = mix(picture,
                  rgb(colours["Accent"]) * (0.5 + 0.5 * maps.shade)[..., None],
                  maps.of("Cuff") * step(-np.abs(along - 0.6745), -0.0035, 0.0006))
    seam = maps.of("Cuff") * step(-np.abs(along - 0.6865), -0.0007, 0.0006)
    light = light + 0.30 * hard * step(noise(maps.point, 90, 21, 2), 0.62, 0.15)  # worn
    picture = picture * (np.clip(light, 0.50, 1.6) * (1 - 0.35 * seam))[..., None]
    return mix(picture, np.minimum(picture * 1.5 + 0.14, 1), maps.edge * (0.8 * hard + 0.25 * glove))


def paint(maps, look, weave=170):
    """Returns the texture of a look: cloth with folds, worn edges, dust at the bottom."""
    colours = LOOKS[look]
    picture = np.zeros(maps.point.shape, np.float32)
    for name in maps.names:
        colour = colours[name]
        colour = camouflage(maps, [rgb(c) for c in colour], colours.get("scale", 9), pixel=colours.get(
            "pixel", 0)) if isinstance(colour, list) else rgb(colour)
        picture = mix(picture, colour, maps.of(name))
    soft = maps.of("Cloth", "Jacket", "Scarf", "Wrap", "Mask", "Vest", "Pouch", "Strap")
    picture = picture * (1 + soft * 0.16 * (noise(maps.point * (1, 2.2, 1), 22, 3) - 0.5) + 0.10 *
                         (noise(maps.point, weave, 5, 1) - 0.5))[..., None]
    if "Scarf" in maps.names:
        bars = step(np.abs(((maps.point * (1, 1, 0.6)).sum(-1) * 28) % 1 - 0.5), 0.40, 0.06)
        picture = mix(picture, rgb("#F3E3C4"), maps.of("Scarf") * bars * 0.45)
    hard = maps.of("Helmet", "Gear", "Plate", "Metal", "Boot")
    picture = mix(picture, picture * 1.35 + 0.06, maps.edge * (0.35 * hard + 0.18 * soft))
    if "Glass" in maps.names:
        light = step(maps.point[..., 1] + 0.35 * maps.point[..., 0], 1.705, 0.03)[..., None]
        picture = mix(picture, picture * 0.35 + 0.9 * light * rgb(colours["Glass"]) * 0.8, maps.of("Glass"))
    dust = np.clip(0.30 - maps.point[..., 1], 0, 0.3) * 1.2 * noise(maps.point, 14, 9)
    picture = mix(picture, rgb("#A08C6C"), dust * (1 - maps.of("Sole")))
    light = 0.52 + 0.50 * maps.shade**1.2
    return picture * (light * (0.93 + 0.09 * maps.normal[..., 1]))[..., None]


def write(path, levels, texture):
    """Saves a model with its skeleton and its levels of detail."""
    file = kit.Glb()
    root = file.node("Skeleton")
    nodes = {}
    for name, parent, at in rig.BONES:
        nodes[name] = file.node(name, nodes.get(parent, root), at)
    rest = rig.Pose().all()
    skin = file.skin([nodes[n] for n in rig.NAMES], [rest[n][1] for n in rig.NAMES])
    for level, made in enumerate(levels):
        mesh = file.mesh(made, lambda _: (texture, {"name": "Look"}), rig.NAMES)
        file.node(f"Lod{level}", skin=skin, mesh=mesh)
    file.save(path)


def make(shape, path, looks, fewer=(), painter=paint):
    made = shape.object("Lod0", 50)
    kit.drop_hidden(made)
    kit.unwrap(made)
    maps = kit.Maps(made, 1024, distance=0.12)
    folder = path.rsplit("/", 1)[0]
    for name, look in looks.items():
        kit.save_picture(painter(maps, look), f"{folder}/{name}_Texture.jpg")
    levels = [made] + [kit.simplified(made, count, f"Lod{i + 1}") for i, count in enumerate(fewer)]
    print(path,
          [len(m.data.loop_triangles) or m.data.calc_loop_triangles() or len(m.data.loop_triangles) for m in levels])
    write(path, levels, next(iter(looks)) + "_Texture.jpg")


if __name__ == "__main__":
    for build, path, looks, more in ((guard, "Player/Characters/Guard/Guard_Mesh.glb", {"g1": "g1", "g2": "g2"},
                                      {"fewer": (2500, 900)}), (raider, "Player/Characters/Raider/Raider_Mesh.glb",
                                                                {"r1": "r1", "r2": "r2"}, {"fewer": (2500, 900)}),
                                     (arms, "Player/Arms/CtArms/CtArms_Mesh.glb", {"CtArms": "CtArms"},
                                      {"painter": paint_close}), (arms, "Player/Arms/TrArms/TrArms_Mesh.glb",
                                                                  {"TrArms": "TrArms"}, {"painter": paint_close})):
        if kit.arguments() and build.__name__ not in kit.arguments():
            continue
        kit.clear()
        make(build(), path, looks, **more)

"""The level Quarry. Guards start in the south, Raiders in the north.

In the middle of the stone pit is a crusher hall, in the east site A among sawn blocks, and in the west site B
in an open shed.
"""
import numpy as np

import kit
from level import (Level, barrel, barrier, boulder, canopy, container, crate, excavator, flag, lamp_post, pallet, pipe,
                   pipes, ramp, rock, roof_of_sheets, sandbags, sign, silo, spool, stairs, start_wall, stone, truck,
                   tufts, tyres)

EDGE = 38


def rock_mass(level, x0, x1, z0, z1, height):
    """Rock that was left standing beside a lane."""
    rock(level, [(x0, z0), (x1, z0), (x1, z1), (x0, z1)], height, rough=0.18, benches=3)
    level.place("Occluder", ((x0 + x1) / 2, height * 0.38, (z0 + z1) / 2), (x1 - x0 - 2, height * 0.76, z1 - z0 - 2))


def surroundings(level):
    level.slab(-EDGE - 0.3, EDGE + 0.3, -1, 0, -EDGE - 0.3, EDGE + 0.3, "Ground", tint="#F2E3C6")
    rock(level, [(-EDGE, -EDGE), (-EDGE, EDGE), (EDGE, EDGE), (EDGE, -EDGE)], 10.5, inside=True, rough=0.9)
    level.enclose(-EDGE, EDGE, -EDGE, EDGE)


def crusher_hall(level):
    """The concrete hall that divides the middle, with a door on each side and windows to both sites."""
    wall = dict(material="Concrete", tint="#F3EFE6", coat=(1.3, "#83AEB4"))
    level.wall((-7, -6), (-7, 7), 5.2, thick=0.45, doors=[(3.0, 2.2, 0, 2.7), (9.5, 2.0, 1.1, 2.5)], **wall)
    level.wall((7, -6), (7, 7), 5.2, thick=0.45, doors=[(4.0, 2.0, 1.1, 2.5), (10.4, 2.2, 0, 2.7)], **wall)
    level.wall((-7.22, -6), (7.22, -6), 5.2, thick=0.45, doors=[(4.4, 2.4, 0, 2.8)], **wall)
    level.wall((-7.22, 7), (7.22, 7), 5.2, thick=0.45, doors=[(10.0, 2.4, 0, 2.8)], **wall)
    level.slab(-7.4, 7.4, 5.2, 5.45, -6.4, -1.5, "Concrete", tint="#E5E0D4")
    level.slab(-7.4, 7.4, 5.2, 5.45, 3.0, 7.4, "Concrete", tint="#E5E0D4")
    level.slab(-7.4, -3.4, 5.2, 5.45, -1.5, 3.0, "Concrete", tint="#E5E0D4")
    level.slab(3.4, 7.4, 5.2, 5.45, -1.5, 3.0, "Concrete", tint="#E5E0D4")
    level.slab(-7.0, 7.0, 0, 0.06, -6, 7, "Concrete", tint="#CFCBC2")
    for x in (-3.2, 3.2):
        for z in (-1.3, 2.8):
            level.box((x, 2.6, z), (0.5, 5.2, 0.5), "Concrete", 0.03, tint="#DAD4C6")
    # The crusher under the open roof: a hopper on a base.
    level.box((0, 0.55, 0.8), (3.4, 1.1, 2.6), "Heavy", 0.05, tint="#5E6B73")
    level.loft([((0, 1.1, 0.8), (0.9, 0, 0), (0, 0, 0.75), 0.9), ((0, 2.2, 0.8), (0.95, 0, 0), (0, 0, 0.8), 0.9),
                ((0, 3.6, 0.8), (2.1, 0, 0), (0, 0, 1.6), 0.9)], "Heavy", 8, smooth=False, tint="#E0A040")
    for z in (-0.3, 1.9):
        level.tube((1.72, 0.75, z), (1.95, 0.75, z), 0.62, "Heavy", 12, tint="#C8642E")
    with level.at(-5.4, 0.06, 5.3):
        crate(level)
    with level.at(5.2, 0.06, -4.4, 20):
        crate(level, 1.3)
    with level.at(5.6, 0.06, -2.9):
        barrel(level)


def hall_prints(level):
    """Doors, windows and notices printed on the hall. They cannot be used, but show what the building is."""
    for along in np.arange(-5.4, 5.5, 1.8):
        for x, z, yaw in ((along, -6.23, 180), (along, 7.23, 0), (-7.23, along + 0.5, -90), (7.23, along + 0.5, 90)):
            level.print("Window", x, 4.15, z, yaw)
    for name, x, y, z, yaw in (("Shutter", 2.7, 1.64, -6.24, 180), ("Cabinet", 5.4, 1.5, -6.24, 180),
                               ("Warning", -4.9, 1.9, -6.24, 180), ("Shutter", -3.0, 1.64, 7.24, 0),
                               ("Notice", -0.2, 1.9, 7.24, 0), ("Vent", 5.6, 2.0, 7.24, 0),
                               ("Graffiti", -7.24, 1.6, 0.6, -90), ("Door", 7.24, 1.15, 1.0, 90),
                               ("Cabinet", -6.76, 1.4, -0.6, 90), ("PosterSafety", -6.76, 1.8, 0.6, 90),
                               ("Notice", -0.6, 1.9, -5.76, 0), ("Door", 5.0, 1.21, -5.76,
                                                                 0), ("Warning", 6.76, 1.8, 0.4,
                                                                      -90), ("PosterShip", -1.2, 1.8, 6.76,
                                                                             180), ("Vent", -4.6, 2.2, 6.76, 180)):
        level.print(name, x, y, z, yaw)
    for z in (-1.0, 2.6):
        level.print("Hazard", 0, 0.06, z, width=3.6, lying=True)


def conveyor(level, start, end, width=1.0):
    """A conveyor belt on trestles, from one point to a higher one."""
    start, end = np.array(start, float), np.array(end, float)
    flat = end - start
    length = np.linalg.norm(flat)
    yaw, pitch = np.degrees(np.arctan2(flat[0], flat[2])), -np.degrees(np.arcsin(flat[1] / length))
    tilt = kit.turn(x=pitch)
    with level.at(*start, yaw):
        for x in (-width / 2, width / 2):
            level.box(tilt @ (x, 0, length / 2), (0.1, 0.34, length), "Heavy", rotate=tilt, tint="#E0A040")
        level.box(tilt @ (0, 0.08, length / 2), (width, 0.06, length), "Steel", rotate=tilt, tint="#3A3D41")
        for along in np.arange(2.0, length, 4.5):
            top = tilt @ (0, -0.1, along)
            for x in (-width / 2, width / 2):
                level.tube((x * 1.5, -start[1], top[2]), (x, top[1], top[2]), 0.07, "Steel", 6, tint="#5E6B73")


def site_a(level):
    """The bomb site in the east: sawn blocks on and around a raised floor, under a gantry crane."""
    x, z = 25, -6
    level.slab(x - 5, x + 5, 0, 0.9, z - 4, z + 4, "Block", tint="#FFF6E6")
    with level.at(x - 5, 0, z + 1, 90):
        with level.at(0, 0, -3.2):
            ramp(level, 3, 0.9, 3.2, "Block")
    with level.at(x + 1.5, 0, z + 7, 180):
        ramp(level, 3, 0.9, 3.0, "Block")
    with level.at(x + 2.5, 0, z - 6.0):
        stairs(level, 2.4, 0.9, 2.0, "Block")
    for px, pz, yaw, size in ((-3.2, -2.6, 0, (2.4, 1.3, 1.4)), (3.6, -2.6, 90, (2.2, 1.2, 1.5)),
                              (3.3, 2.6, 0, (2.6, 1.25, 1.4)), (-0.2, 0.4, 12, (2.2, 1.15, 1.2))):
        with level.at(x + px, 0.9, z + pz, yaw):
            stone(level, *size)
    with level.at(x + 3.5, 2.1, z - 2.5, 84):
        stone(level, 1.9, 1.1, 1.2, "#F6E8CF")
    for px, pz, yaw, size in ((-9.5, 6.5, 0, (2.6, 1.3, 1.5)), (-9.2, 8.1, 3, (2.4, 1.3, 1.4)),
                              (8.5, 9.5, 0, (2.4, 1.3, 1.5)), (8.4, 9.4, 0, (2.4, 2.5, 1.4)),
                              (10.2, -3, 90, (2.6, 1.3, 1.5)), (-7.5, -7.5, 30, (2.4, 1.3, 1.5))):
        with level.at(x + px, 0, z + pz, yaw):
            stone(level, *size)
    # Gantry.
    for gx in (-6.5, 6.5):
        for gz in (-1, 1):
            level.tube((x + gx, 0, z + gz * 2.2 - 1), (x + gx, 6.6, z + gz * 0.3 - 1), 0.16, "Heavy", 6, tint="#E0A040")
        level.box((x + gx, 1.6, z - 1), (0.12, 0.14, 3.4), "Heavy", tint="#E0A040", solid=False)
    level.box((x, 6.75, z - 1), (14.4, 0.5, 0.5), "Heavy", 0.02, tint="#E0A040")
    level.box((x + 1.2, 6.35, z - 1), (1.3, 0.5, 0.9), "Heavy", 0.04, tint="#3D464D")
    for dx in (-0.25, 0.25):
        level.tube((x + 1.2 + dx, 4.55, z - 1), (x + 1.2 + dx, 6.2, z - 1), 0.025, "Steel", 5, tint="#2B2F33",
                   solid=False)
    level.box((x + 1.2, 3.95, z - 1), (1.8, 1.1, 1.1), "Block", 0.04)
    with level.at(x - 6.6, 0, z + 3.4, 90):
        sign(level, "A", height=3.4)
        level.box((0, 1.4, 0), (0.12, 2.8, 0.12), "Steel", tint="#5B656D")
    level.print("SiteA", x - 0.4, 0.9, z - 2.1, width=3.0, lying=True)
    level.place("BombSiteA", (x, 2.4, z), (8, 3, 8))


def site_b(level):
    """The bomb site in the west: an open shed between containers."""
    x, z = -26, -6
    level.slab(x - 6, x + 6, 0, 0.08, z - 5, z + 5, "Concrete", tint="#D8D3C8")
    for px in (-5.8, 5.8):
        for pz in (-4.8, 0, 4.8):
            level.box((x + px, 1.9, z + pz), (0.26, 3.8, 0.26), "Steel", 0.02, tint="#2F6F7A")
    roof_of_sheets(level, x - 6.6, x + 6.6, z - 5.4, z + 5.4, 3.8, "#BFD3D2", 0.9)
    level.wall((x - 6, z + 5), (x - 0.5, z + 5), 3.8, "Sheet", 0.1, tint="#6FA5A8")
    level.wall((x - 6, z - 5), (x - 6, z + 5), 3.8, "Sheet", 0.1, doors=[(5, 1.6, 1.0, 2.2)], tint="#6FA5A8")
    with level.at(x + 8.2, 0, z - 7.2, 90):
        container(level, "#D0703A")
    with level.at(x + 1.0, 0, z + 9.2, 90):
        container(level, "#2F8F9B", open_end=True)
    with level.at(x - 7.4, 0, z + 9.4, 0):
        container(level, "#E4E0D6")
    for px, pz, yaw, size in ((-2.8, -2.8, 0, 1.3), (-1.5, -2.9, 8, 1.2), (2.6, 2.2, 0, 1.3), (2.7, 0.9, 15, 1.2)):
        with level.at(x + px, 0.08, z + pz, yaw):
            crate(level, size)
    with level.at(x - 2.2, 1.38, z - 2.8, 20):
        crate(level, 1.0)
    for px, pz in ((4.9, -3.6), (4.6, -2.8), (-4.9, 3.6)):
        with level.at(x + px, 0.08, z + pz):
            barrel(level, "#2F8F9B" if px > 4.7 else "#C8642E")
    with level.at(x + 4.2, 0.08, z + 3.7, 30):
        pallet(level)
    with level.at(x - 2.2, 0.08, z + 1.6):
        spool(level)
    with level.at(x + 6.1, 0, z - 1.6, 90):
        sign(level, "B", height=3.0)
    level.print("SiteB", x + 0.3, 0.08, z - 0.6, width=3.4, lying=True)
    level.place("BombSiteB", (x, 1.5, z), (8, 3, 8))


def lanes(level):
    rock_mass(level, 11, 20, 8, 20, 6.5)  # between the middle and the eastern lane
    rock_mass(level, -21, -11, 9, 21, 7)  # between the middle and the western lane
    rock_mass(level, 10, 17, -25, -16, 6)  # south-west of site A
    rock_mass(level, -19, -11, -26, -16, 6.5)  # south-east of site B
    # The eastern lane: a truck and blocks.
    with level.at(29.5, 0, 14, 8):
        truck(level)
    for x, z, yaw in ((34.5, 20, 0), (25, 8.5, 90), (35, 7, 20)):
        with level.at(x, 0, z, yaw):
            stone(level, 2.4, 1.25, 1.4)
    # The western lane runs through a gallery cut into the rock, held up by timber.
    for z in (10.5, 14.5, 18.5):
        for x in (-31.4, -25.6):
            level.box((x, 1.8, z), (0.35, 3.6, 0.35), "Timber", 0.02, tint="#C9A778")
        level.box((-28.5, 3.65, z), (6.4, 0.35, 0.4), "Beam", 0.02, tint="#C9A778")
    level.slab(-32, -21, 3.82, 6.2, 9, 20, "Rock", tint="#EBD2A8")
    level.slab(-25.2, -21, 0, 3.84, 9, 20, "Rock", tint="#F4E3C4")
    rock_mass(level, -38, -31.8, 9, 20, 6.5)
    with level.at(-30.6, 0, 12.4, 5):
        crate(level, 1.2)
    with level.at(-26.3, 0, 17.2):
        barrel(level, "#3E7B4F")
    # The middle, around the hall.
    with level.at(-4.5, 0, 14.5, 90):
        container(level, "#D0703A")
    with level.at(5.5, 0, 19, 0):
        stone(level, 3.0, 1.3, 1.6)
    with level.at(4.4, 0, -12.5, 0):
        container(level, "#4E7F9E")
    with level.at(-5.5, 0, -14, 0):
        sandbags(level, 3.2)
    with level.at(-7.5, 0, -19.5, 20):
        crate(level, 1.3)
    with level.at(7.4, 0, 13.2):
        tyres(level)
    conveyor(level, (7.4, 2.2, 2.2), (17.2, 5.4, 0.2))
    for x, z, yaw in ((0.5, -18.5, 12), (8.6, -9.0, 100), (0.2, 10.6, 0), (-1.5, 20.8, -8), (8.0, 8.8, 60)):
        with level.at(x, 0, z, yaw):
            barrier(level)


def outskirts(level):
    """Cover and landmarks on the open ground around the sites."""
    with level.at(-14.4, 0, 4.6):
        silo(level)
    with level.at(-29.5, 0, -19.5, 60):
        excavator(level)
    for x, z, yaw in ((24.0, -19.0, 70), (-13.2, -10.6, 15)):
        with level.at(x, 0, z, yaw):
            pipes(level)
    for x, z, yaw in ((31.5, -20.5, 20), (30.0, 22.2, 95)):
        with level.at(x, 0, z, yaw):
            pipe(level)
    for x, z, yaw, size in ((25.0, 19.5, 15, (2.4, 1.25, 1.4)), (17.0, -4.5, 80, (2.4, 1.3, 1.5)),
                            (15.5, 3.8, 10, (2.2, 1.2, 1.4)), (-35.0, -9.5, 90, (2.4, 1.3, 1.4))):
        with level.at(x, 0, z, yaw):
            stone(level, *size)
    for x, z, tint in ((-15.9, -1.8, "#2F8F9B"), (-15.2, -2.1, "#C8642E"), (-15.7, -2.6, "#C8642E")):
        with level.at(x, 0, z):
            barrel(level, tint)
    for x, z, yaw in ((-18.0, -13.0, 30), (-11.0, -2.5, 90), (-22.8, -15.6, 0)):
        with level.at(x, 0, z, yaw):
            sandbags(level, 3.2)
    for line in (((-24, -34), (-26, -20), (-16, -12), (-13, 0), (-16, 7)), ((0, -30), (-6, -22), (0, -10)),
                 ((22, -33), (27, -24), (22, -14), (14, -6), (9, 6), (0, 12), (-1, 24),
                  (0, 33)), ((27, 31), (29, 24), (27, 10), (16, 4)), ((-28, 33), (-28, 8), (-18, 2))):
        level.track(*line)


def yards(level):
    """The areas where the teams start, separated from the lanes by walls with gates."""
    wall = dict(material="Concrete", tint="#EDE3CF", thick=0.4, cap=True, coat=(1.0, "#6FA3C9"))
    level.wall((-38, -27), (-19, -27), 3.2, doors=[(12, 3.4, 0, 3.2)], **wall)
    level.wall((-11, -26.5), (10, -26.5), 3.2, doors=[(5.5, 3.4, 0, 3.2), (15.5, 3.4, 0, 3.2)], **wall)
    level.wall((17, -25.5), (38, -25.5), 3.2, doors=[(9, 3.6, 0, 3.2)], **wall)
    wall["coat"] = (1.0, "#D9924A")
    level.wall((-11, 25.5), (11, 25.5), 3.2, doors=[(4.5, 3.4, 0, 3.2), (17.5, 3.4, 0, 3.2)], **wall)
    level.wall((11, 25.5), (38, 25.5), 3.2, doors=[(19, 4.0, 0, 3.2)], **wall)
    level.wall((-38, 25.5), (-11, 25.5), 3.2, doors=[(9.5, 4.0, 0, 3.2)], **wall)
    # These rocks overlap with those beside the lanes, so that there is no gap.
    rock_mass(level, 11.1, 19.9, 18, 25.4, 5.5)
    rock_mass(level, -20.9, -11.1, 19, 25.4, 5.5)
    with level.at(-0.5, 0, -26.74, 180):
        start_wall(level, "B", "A", "#4FA3E0")
    with level.at(0, 0, 25.74):
        start_wall(level, "A", "B", "#E0A040")
    for x, z in ((-0.5, -27.4), (0, 26.4)):
        with level.at(x, 0, z):
            sandbags(level, 3.2, 3)
    for x, z, yaw, tint in ((-15.4, -33.6, 90, "#5F9CC8"), (15.4, -29.4, 90, "#5F9CC8"), (-15.6, 31.4, 90, "#D9924A")):
        with level.at(x, 0, z, yaw):
            canopy(level, tint)
            for dx, dz, size in ((-1.4, 0.8, 0.9), (-0.5, 1.0, 0.7), (1.5, -0.9, 0.9)):
                with level.at(dx, 0, dz, dx * 12):
                    crate(level, size)
    for x, z, tint in ((-7.7, -26.9, "#5F9CC8"), (6.7, -26.9, "#5F9CC8"), (-8.7, 25.9, "#D9924A"), (8.7, 25.9,
                                                                                                    "#D9924A")):
        with level.at(x, 0, z):
            flag(level, tint)
    # A brick site office for the Guards, and a camp under a roof for the Raiders.
    level.wall((-28, -37), (-28, -31), 3.0, "Brick", 0.3)
    level.wall((-20, -37), (-20, -31), 3.0, "Brick", 0.3)
    level.wall((-28.15, -31), (-19.85, -31), 3.0, "Brick", 0.3, doors=[(2.2, 1.4, 0, 2.3), (5.8, 2.2, 1.0, 2.2)])
    level.slab(-28.5, -19.5, 3.0, 3.25, -38, -30.5, "Concrete", tint="#D9D2C4")
    for x in (15, 23):
        for z in (30, 36):
            level.box((x, 1.5, z), (0.18, 3, 0.18), "Timber", tint="#B4946A")
    roof_of_sheets(level, 14.5, 23.5, 29.5, 36.5, 3.0, "#D9B07C", 0.5)
    for x, z, yaw in ((17, 34, 0), (18.3, 34.2, 10), (21, 31, 40)):
        with level.at(x, 0, z, yaw):
            crate(level, 1.2)
    with level.at(-21, 0, 33.5, 80):
        truck(level, "#7D8F5A")
    with level.at(21, 0, -32.5, 100):
        truck(level, "#4E7F9E")
    for x, z, yaw in ((-12, -34.8, 45), (12.5, -29.2, -45), (-12.5, 28.5, 160), (12.2, 35.4, 200), (-35, 3.5, 90),
                      (35.5, -12, 270)):
        with level.at(x, 0, z, yaw):
            lamp_post(level)
    with level.at(-14.5, 0, -29.5, 0):
        spool(level)
    with level.at(14, 0, -35.5, 12):
        container(level, "#C9C3B4")
    for x, z in ((-30, 28), (-31, 29.1), (31, -29), (32, -28.2)):
        with level.at(x, 0, z):
            barrel(level)
    for x in (-6, 6):
        level.place("SpawnZoneCt", (x, 0.5, -32.2), (8, 1, 8))
        level.place("SpawnZoneTr", (x, 0.5, 31.5), (8, 1, 8))
    level.place("WeaponBuyZoneCt", (0, 1.5, -32.2), (22, 3, 10.5))
    level.place("WeaponBuyZoneTr", (0, 1.5, 31.5), (22, 3, 11))


def scatter(level):
    """Boulders near the rock, and small stones everywhere.

    Boulders beside the middle lane are half inside the rock, so that players who run along the rock slide
    past them.
    """
    for i, (x, z, size) in enumerate(
        ((36.2, 0, 1.6), (35.8, -18, 1.3), (-36, -15, 1.5), (-36.3, 0.5, 1.2), (22, 21.5, 1.2), (-11.35, 22.8, 0.9),
         (10.4, -19, 1.0), (-19.8, -14.6, 1.1), (33, 33, 1.6), (-35, 35, 1.5), (36, 28, 1.2), (-11.3, 9.9, 0.8),
         (11.3, 8.3, 0.8), (18, -14.8, 0.9), (36.4, 12.5, 1.2))):
        with level.at(x, 0, z, i * 47):
            boulder(level, size, seed=i)
    for i in range(60):
        x, z = level.random.uniform(-36.5, 36.5, 2)
        with level.at(x, 0, z, i * 31):
            level.box((0, 0.05, 0), (0.28, 0.14, 0.22), "Rock", 0.03, tint="#EBDCBE", solid=False, taper=(0.7, 0.7))


def traces(level):
    """Tyre tracks, small stones and dry grass."""
    for x, z, yaw in ((24.5, -28.5, 68), (26.0, -20.5, -50), (13.5, -4.0, 40), (2.5, 12.6, 80), (-1.0, 21.6, 5),
                      (-25.5, -24.5, 80), (-15.0, -7.0, 60), (28.4, 18.2, 100), (-28.5, 6.0, 90), (4.0, -22.0, 60)):
        level.print("Tyres", x, 0, z, yaw, lying=True)
    for x, z, yaw in ((33.5, -2.0, 80), (33.2, 14.0, 70), (17.6, 2.4, 10), (10.0, 3.0, 60), (-9.6, 14.0, 90),
                      (-21.5, 4.6, 20), (-34.0, -18.0, 60), (-8.8, -20.6, 30), (18.6, -21.5, 80), (31.5, -26.0, 0),
                      (-33.0, 24.0, 0), (0.5, 17.0, 40), (22.0, 24.2, 0), (-10.2, 3.0, 90)):
        level.print("Rubble", x, 0, z, yaw, lying=True)
    tufts(level,
          ((37.0, -8.5), (36.6, 4.8), (37.2, 9.0), (20.6, 12.5), (20.5, 16.0), (10.6, 11.0), (10.5, 17.5),
           (-10.6, 12.0), (-10.5, 18.6), (-21.6, 8.4), (-19.6, -20.0), (-10.6, -22.5), (-10.5, -18.0), (9.6, -22.0),
           (17.4, -19.0), (17.5, -23.0), (-37.0, -4.0), (-37.2, -20.5), (-36.8, 4.6), (33.4, -24.6), (36.8, 21.5),
           (-36.8, 30.0), (36.6, 31.0), (-12.6, 24.8), (28.0, 37.0), (-6.0, 37.2), (7.0, -37.0), (-9.0, -37.2)))


def sounds(level):
    for name, at, size in (("Birds", (-30, 6, 25), (16, 12, 20)), ("Birds", (30, 6, -25), (16, 12, 20)),
                           ("Pigeon", (0, 4, 0), (14, 8, 13)), ("GarbageFlies", (32, 1.5, -29),
                                                                (6, 3, 6)), ("RoomRadio", (-24, 1.5, -34), (8, 3, 6)),
                           ("Clock", (-24, 1.5, -34), (8, 3, 6)), ("Building", (0, 2.6, 0.5), (14, 5.2, 13))):
        level.place(name, at, size)


def build():
    level = Level(7)
    for part in (surroundings, crusher_hall, hall_prints, site_a, site_b, lanes, outskirts, yards, scatter, traces,
                 sounds):
        part(level)
    return level


if __name__ == "__main__":
    kit.clear()
    build().save("Levels/Quarry/Quarry.glb")

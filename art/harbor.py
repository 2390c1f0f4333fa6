"""The level Harbor. Guards start in the south, Raiders in the north.

The warehouse with site B is in the west, a container yard in the middle, and the quay with site A and a
freighter in the east.
"""
import numpy as np

import kit
from level import (Level, barrel, barrier, bollard, canopy, container, crate, facade, fence, flag, forklift, lamp_post,
                   pallet, pipes, roof_of_sheets, sandbags, shelves, sign, silo, spool, stairs, start_wall, truck,
                   tufts, tyres)

WEST, EAST, SOUTH, NORTH = -42, 34, -42, 42
COLOURS = ("#D0703A", "#2F8F9B", "#E4E0D6", "#4E7F9E", "#B5452F", "#E0A040", "#5B7D53")


def stack(level, x, z, yaw=0, tints=("#2F8F9B", ), open_end=False):
    """Stacks containers on top of each other."""
    for floor, tint in enumerate(tints):
        with level.at(x, floor * 2.6, z, yaw):
            container(level, tint, open_end=open_end and floor == 0)


def surroundings(level):
    level.slab(WEST - 0.3, EAST + 2.5, -1, 0, SOUTH - 0.3, NORTH + 0.3, "Asphalt", tint="#E6ECF0")
    level.slab(EAST - 9, EAST + 2.5, 0, 0.04, SOUTH, NORTH, "Concrete", tint="#E6E4DE")
    for x in (EAST - 8.2, EAST - 1.0):  # the crane's rails
        level.slab(x - 0.06, x + 0.06, 0.04, 0.07, SOUTH, NORTH, "Steel", tint="#6B747B", solid=False)
    level.slab(EAST + 2.5, 130, -2.2, -2.0, -130, 130, "Water", solid=False)
    level.enclose(WEST, EAST + 2.1, SOUTH, NORTH)  # the eastern edge is the low wall along the quay
    facade(level, (WEST, SOUTH), (WEST, 4), 8.5, "Brick", "#F2DCD0", 2)
    facade(level, (WEST, 4), (WEST, NORTH), 10, "Plaster", "#E6D9C4", 2)
    facade(level, (WEST, NORTH), (-4, NORTH), 9, "Brick", "#E8CFC4", 2)
    facade(level, (-4, NORTH), (EAST + 2.4, NORTH), 7.5, "Concrete", "#E3E6E6", 2)
    facade(level, (EAST + 2.4, SOUTH), (2, SOUTH), 8, "Concrete", "#DCE2E6", 2)
    facade(level, (2, SOUTH), (WEST, SOUTH), 9.5, "Brick", "#F2DCD0", 2)


def freighter(level):
    """The ship that closes off the quay, and the quay's low wall and bollards."""
    x = EAST + 6.2
    hull = [(-40, 0.5, 7.4), (-34, 4.2, 6.2), (-24, 5.0, 5.2), (20, 5.0, 5.0), (32, 4.6, 5.4), (38, 3.0, 6.2)]
    level.loft([((x, y / 2 - 1, z), (w, 0, 0), (0, y / 2 + 1, 0), 0.92) for z, w, y in hull], "Heavy", 12, smooth=False,
               tint="#2B4A66")
    level.loft([((x, -1.1, z), (w + 0.05, 0, 0), (0, 1.1, 0), 0.92) for z, w, y in hull], "Heavy", 12, smooth=False,
               tint="#B5452F", solid=False)
    level.slab(EAST + 2.1, EAST + 2.5, 0, 1.1, SOUTH, NORTH, "Concrete", tint="#D8D6CF")
    level.box((x, 8.2, 27), (7.4, 6.6, 8), "Heavy", 0.15, tint="#F2F3F0")
    level.box((x, 12.6, 26), (8.6, 2.4, 5), "Heavy", 0.12, tint="#F2F3F0")
    level.box((x - 0.1, 12.9, 23.6), (8.0, 1.0, 0.4), "Steel", 0.03, tint="#2B3F4C", solid=False)
    level.tube((x, 13.8, 29), (x, 17.4, 29.6), 1.2, "Heavy", 12, tint="#E0A040")
    level.print("Tarnline", EAST + 1.2, 2.2, -12, -90, 14)
    level.print("Tarnline", EAST + 1.2, 2.2, 12, -90, 14)
    for i, z in enumerate((-26, -19, -12, -5, 2, 9, 16)):
        for floor in range(1 + (i * 7) % 3):
            with level.at(x - 1.3, 5 + floor * 2.6, z, 0):
                level.slab(-1.2, 1.2, 0, 2.5, -3, 3, "Sheet", tint=COLOURS[(i * 3 + floor) % 7])
            with level.at(x + 1.4, 5 + floor * 2.6, z, 0):
                level.slab(-1.2, 1.2, 0, 2.5, -3, 3, "Sheet", tint=COLOURS[(i * 5 + floor + 2) % 7])
    for z in np.arange(SOUTH + 4, NORTH, 8.5):
        with level.at(EAST + 1.2, 0.04, z):
            bollard(level)


def crane(level, z):
    """A gantry crane on the quay, with its arm above the ship."""
    x0, x1, tint = EAST - 8.2, EAST - 1.0, "#D0703A"
    for x in (x0, x1):
        for dz in (-3.2, 3.2):
            level.box((x, 5.6, z + dz), (0.6, 11.2, 0.6), "Heavy", 0.04, tint=tint)
            level.box((x, 0.35, z + dz), (0.8, 0.7, 1.8), "Heavy", 0.05, tint="#3D464D")
        level.box((x, 4.4, z), (0.4, 0.5, 6.4), "Heavy", tint=tint)
        level.box((x, 11.2, z), (0.7, 0.8, 7.2), "Heavy", 0.04, tint=tint)
    for dz in (-1.4, 1.4):
        level.box(((x0 + x1) / 2 + 3, 12.1, z + dz), (27, 0.8, 0.5), "Heavy", 0.04, tint=tint)
    for x in np.arange(x0 - 6, x1 + 14, 4):
        level.box((x, 12.1, z), (0.25, 0.25, 2.8), "Heavy", tint=tint, solid=False)
    level.box((x0 + 2.4, 11.2, z), (2.0, 1.4, 2.2), "Heavy", 0.08, tint="#F2F3F0")
    level.box((x0 - 3.2, 13.2, z), (3.4, 1.8, 3.6), "Heavy", 0.08, tint="#F2F3F0")
    for dx in (-0.9, 0.9):
        level.tube((x1 + 8 + dx, 9.2, z), (x1 + 8 + dx * 0.5, 12, z), 0.03, "Steel", 5, tint="#2B2F33", solid=False)


def site_a(level):
    """The bomb site on the quay: under the crane, between freshly unloaded containers."""
    x, z = 22, -6
    crane(level, z - 1)
    stack(level, x - 6.6, z + 4.6, 0, ("#D0703A", "#E4E0D6"))
    stack(level, x + 5.0, z + 7.2, 90, ("#2F8F9B", ))
    stack(level, x - 4.4, z - 8.6, 90, ("#4E7F9E", "#B5452F"))
    for dx, dz, yaw, size in ((-2.4, 1.6, 5, 1.3), (-1.0, 1.9, 0, 1.2), (2.6, -2.0, 20, 1.3), (0.4, -3.2, 0, 1.1)):
        with level.at(x + dx, 0.0, z + dz, yaw):
            crate(level, size)
    with level.at(x - 1.8, 1.3, z + 1.7, 12):
        crate(level, 1.0)
    with level.at(x + 3.4, 0.04, z + 2.2, 200):
        forklift(level)
    with level.at(x + 3.2, 0.04, z + 0.2, 200):
        pallet(level)
    with level.at(x - 6.6, 0, z - 0.6, 90):
        sign(level, "A", height=3.2)
        level.box((0, 1.3, 0), (0.12, 2.6, 0.12), "Steel", tint="#5B656D")
    level.print("SiteA", x - 1.0, 0, z - 0.8, width=4.2, lying=True)
    level.place("BombSiteA", (x, 1.5, z), (8, 3, 8))


def site_b(level):
    """The bomb site in the warehouse: a brick building with a gallery and rows of shelves."""
    x0, x1, z0, z1, high = -36, -13, -17, 7, 6.6
    brick = dict(material="Brick", thick=0.45, tint="#F6E0D6")
    level.wall((x0, z0), (x0, z1), high, doors=[(4.5, 2.4, 0, 2.8)], **brick)
    level.wall((x1, z0), (x1, z1), high, doors=[(7.0, 4.2, 0, 3.6), (17.5, 2.2, 1.1, 2.6)], **brick)
    level.wall((x0 - 0.22, z0), (x1 + 0.22, z0), high, doors=[(7, 2.4, 0, 2.8), (16.5, 3.6, 0, 3.4)], **brick)
    level.wall((x0 - 0.22, z1), (x1 + 0.22, z1), high, doors=[(9, 3.6, 0, 3.4), (18.5, 2.0, 1.1, 2.6)], **brick)
    level.slab(x0, x1, 0, 0.05, z0, z1, "Concrete", tint="#D9D6CE")
    for i, (a, b) in enumerate(((z0 - 0.4, -11), (-9, -1.5), (0.5, z1 + 0.4))):  # with gaps for light
        roof_of_sheets(level, x0 - 0.5, x1 + 0.5, a, b, high, "#A9B9C0")
    for z in (-10, -0.5):
        level.slab(x0 - 0.5, x1 + 0.5, high + 0.02, high + 0.08, z - 1, z + 1, "Glass", solid=False)
        for x in np.arange(x0 + 1, x1, 3.2):
            level.box((x, high + 0.05, z), (0.12, 0.16, 2.1), "Steel", tint="#5B656D", solid=False)
    for x in (-30, -19):
        for z in (-11, 0.6):
            level.box((x, high / 2, z), (0.4, high, 0.4), "Steel", 0.03, tint="#3E6E94")
    with level.at(-32.6, 0.05, -5.5, 0):
        shelves(level, 7.0)
    with level.at(-17.0, 0.05, -12.8, 90):
        shelves(level, 5.6, "#5B7D53")
    with level.at(-17.6, 0.05, 3.6, 90):
        shelves(level, 5.6)
    # A gallery with stairs along the northern wall.
    level.slab(x0 + 0.2, -26, 2.9, 3.05, 3.2, z1 - 0.2, "Grate", tint="#B9C4CB")
    level.slab(x0 + 0.2, -26, 2.75, 2.9, 3.2, 3.35, "Steel", tint="#3E6E94")
    level.slab(x0 + 0.2, -26, 3.9, 3.96, 3.2, 3.26, "Steel", tint="#E0A040")
    for x in np.arange(x0 + 0.4, -26, 1.9):
        level.slab(x, x + 0.06, 3.05, 3.9, 3.2, 3.26, "Steel", tint="#E0A040")
    with level.at(-26 + 3.4, 0.05, 5.2, 270):
        stairs(level, 1.6, 2.95, 3.4, "Steel", "#7C868F")
    for dx, dz, yaw, size in ((-24.5, -4.2, 0, 1.3), (-23.1, -4.3, 10, 1.2), (-27.2, -7.6, 30, 1.2), (-21.6, -8.0, 0,
                                                                                                      1.3)):
        with level.at(dx, 0.05, dz, yaw):
            crate(level, size)
    with level.at(-24.0, 1.35, -4.2, 25):
        crate(level, 1.0)
    with level.at(-28.4, 0.05, -3.2):
        spool(level)
    with level.at(-13.2 + 0.5, 0, -13.2, 90):
        sign(level, "B", height=4.6)
    level.print("SiteB", -26.2, 0.05, -5.4, width=3.6, lying=True)
    for name, px, y, pz, yaw, width in (("Shutter", x0 - 0.24, 1.66, -4.0, -90,
                                         None), ("Window", x0 - 0.24, 4.6, -8, -90,
                                                 None), ("Window", x0 - 0.24, 4.6, 0, -90,
                                                         None), ("PosterShip", x0 - 0.24, 1.8, 4.2, -90,
                                                                 None), ("Shutter", x1 + 0.24, 1.66, -4.4, 90, None),
                                        ("Cabinet", x1 + 0.24, 1.4, -13.2, 90,
                                         None), ("Window", x1 + 0.24, 4.9, -4.4, 90,
                                                 None), ("Window", x1 + 0.24, 4.9, -13, 90,
                                                         None), ("Keldor", x1 + 0.24, 5.2, 3.6, 90,
                                                                 4.6), ("Graffiti", -26.0, 1.5, z0 - 0.24, 180, 3.2),
                                        ("Door", -33.4, 1.15, z0 - 0.24, 180,
                                         None), ("Window", -31.5, 4.6, z0 - 0.24, 180,
                                                 None), ("Window", -25.5, 4.6, z0 - 0.24, 180,
                                                         None), ("Notice", -16.0, 2.0, z0 - 0.24, 180,
                                                                 None), ("Shutter", -22.0, 1.66, z1 + 0.24, 0, None),
                                        ("Door", -33.6, 1.15, z1 + 0.24, 0,
                                         None), ("Tarnline", -22.0, 5.2, z1 + 0.24, 0,
                                                 5.4), ("Warning", -24.4, 1.9, z1 + 0.24, 0,
                                                        None), ("PosterSafety", -28.0, 1.7, z0 + 0.24, 0,
                                                                None), ("Cabinet", -24.8, 1.4, z0 + 0.24, 0, None),
                                        ("Notice", x1 - 0.24, 2.0, -5.0, -90,
                                         None), ("Vent", x1 - 0.24, 4.4, -10.5, -90,
                                                 None), ("Door", x0 + 0.24, 1.2, -9.0, 90,
                                                         None), ("Hazard", -15.2, 0.05, -10.0, 90, 4.0)):
        level.print(name, px, y, pz, yaw, width, lying=name == "Hazard")
    level.place("BombSiteB", (-24.8, 1.55, -5.6), (8, 3, 8))


def yard(level):
    """Containers and other cover, most of it in the middle."""
    for x, z, yaw, tints, is_open in ((-4.5, 12, 0, ("#D0703A", "#E4E0D6"), False), (-1.8, 12, 0, ("#4E7F9E", ), False),
                                      (5, 16.5, 90, ("#2F8F9B", ), False), (5, 13.9, 90, ("#E0A040", "#B5452F"), False),
                                      (-6, -1.5, 90, ("#5B7D53", ), False), (3.6, 1.2, 0, ("#B5452F", "#2F8F9B"),
                                                                             False),
                                      (6.3, 1.2, 0, ("#E4E0D6", ), False), (-3.2, -9.2, 0, ("#E0A040", "#4E7F9E"),
                                                                            False), (4.4, -13, 90, ("#2F8F9B", ), True),
                                      (12.5, 12.6, 0, ("#5B7D53", "#D0703A"),
                                       False), (-9.5, 20.8, 90, ("#B5452F", ),
                                                False), (9.0, -21.5, 0, ("#D0703A", "#5B7D53"),
                                                         False), (-6.4, -21.5, 90, ("#E4E0D6", "#2F8F9B"),
                                                                  False), (24.5, 17, 0, ("#4E7F9E", "#E0A040"), False),
                                      (28.8, -22.0, 0, ("#B5452F", ), False), (16.6, 22.5, 90, ("#E4E0D6", ), False)):
        stack(level, x, z, yaw, tints, is_open)
    for x, z, yaw, size in ((0.6, 7.2, 0, 1.2), (9.6, 6.5, 15, 1.3), (-9.8, 7.2, 0, 1.3), (0.2, -5.0, 30, 1.2),
                            (12.4, -11.8, 0, 1.3), (28.6, 9.0, 0, 1.3), (30.0, 9.2, 9, 1.2)):
        with level.at(x, 0, z, yaw):
            crate(level, size)
    for x, z in ((-9.2, -12.4), (-8.6, -12.9), (13.8, 4.0), (30.6, 2.6), (-11.6, 15.4)):
        with level.at(x, 0, z):
            barrel(level, "#2F8F9B" if x > 0 else "#C8642E")
    with level.at(-27, 0, 17.5, 82):
        truck(level, "#4E7F9E")
    with level.at(-34, 0, 13, 0):
        sandbags(level, 3.2)
    with level.at(-19, 0, 12.4):
        tyres(level)
    with level.at(31, 0, 21, 0):
        spool(level)


def roads(level):
    """Markings on the asphalt, and more cover, most of it in the open west."""
    for x in (EAST - 9.5, EAST - 9.2):
        level.mark(x, x + 0.12, SOUTH + 1, NORTH - 1, "#E0B040")
    for z in np.arange(-12, -7.4, 0.9):  # in front of the warehouse's gate
        level.mark(-12.6, -9.6, z, z + 0.45)
    for z in np.arange(-25, 26, 3.0):
        if not -13 < z < -6:
            level.mark(-11.2, -11.05, z, z + 1.6)
    for x in np.arange(-34, -20, 3.4):  # parking spaces for trucks
        level.mark(x, x + 0.12, 21.0, 26.5)
        level.mark(x, x + 0.12, -26.5, -21.0)
    for name, x, z, yaw, width in (("Cracks", 0.5, -15.5, 20, None), ("Cracks", 15.0, -4.0, 100, None),
                                   ("Cracks", 9.0, 20.5, 60, None), ("Cracks", -9.0, 9.0, 160, None),
                                   ("Cracks", -30.0, 22.0, 10, None), ("Cracks", -36.0, -25.0, 80, None),
                                   ("Cracks", 4.0, -33.0, 40, None), ("Cracks", -4.0, 33.5, 120,
                                                                      None), ("Cracks", 20.0, 13.5, 30, None),
                                   ("Manhole", -8.4, -6.0, 0, None), ("Manhole", 15.2, 9.5, 0,
                                                                      None), ("Manhole", -26.0, -22.5, 0,
                                                                              None), ("Manhole", 2.0, 23.0, 0, None),
                                   ("Manhole", 7.0, -31.0, 0, None), ("Oil", 24.6, -3.6, 0,
                                                                      None), ("Oil", -27.0, 15.0, 70,
                                                                              3.4), ("Oil", 28.0, -32.0, 20, 3.2),
                                   ("Oil", 0.8, 4.6, 0, None), ("Oil", -29.0, -20.5, 0,
                                                                None), ("Oil", -9.0, -17.0, 0,
                                                                        None), ("Tyres", -8.8, -10.0, 90,
                                                                                None), ("Tyres", -8.6, 17.0, 80, None),
                                   ("Tyres", -24.0, 20.0, 5, None), ("Tyres", 17.0, 1.5, 60,
                                                                     None), ("Tyres", 14.0, -18.0, 100,
                                                                             None), ("Tyres", 22.0, -26.5, 92, None),
                                   ("Tyres", -28.8, -27.0, 88, None), ("Tyres", 23.7, 26.0, 88, None), ("Arrow", 14.5,
                                                                                                        -8.0, 90, None),
                                   ("Arrow", -8.6, -1.5, 180, None), ("Arrow", -14.6, 12.0, -90,
                                                                      None), ("Arrow", 21.5, -20.0, 0,
                                                                              None), ("Arrow", 21.8, 22.5, 180, None)):
        level.print(name, x, 0, z, yaw, width, lying=True)
    tufts(level,
          ((-41.2, -10.0), (-41.3, -14.6), (-41.2, 9.5), (-41.2, 20.0), (-36.6, 3.4), (-36.6, -13.0), (-40.8, 26.6),
           (-20.0, -27.0), (-30.6, 27.0), (-12.5, 6.6), (-41.0, -33.0), (12.8, 41.0), (-9.0, -41.2), (3.0, 41.2)))
    with level.at(-38.2, 0, -22.6):
        silo(level, "#E4E0D6", "#2F8F9B")
    with level.at(-37.5, 0, 23.0, 20):
        pipes(level)
    stack(level, -20.5, -22.3, 90, ("#5B7D53", ))
    stack(level, -31.5, -21.5, 15, ("#D0703A", "#2F8F9B"))
    stack(level, -17.5, 19.6, 0, ("#E0A040", ))
    for x, z, yaw in ((-25.5, -24.0, 80), (-25.0, 11.6, 10), (-36.0, 17.0, 95), (-13.5, 24.2, 0), (20.5, -16.5, 15),
                      (13.2, -2.0, 90), (22.0, 9.5, 100), (-1.6, 21.8, 10)):
        with level.at(x, 0, z, yaw):
            barrier(level, stripe="#2F8F9B" if x < 0 else "#D0703A")


def starts(level):
    wall = dict(material="Concrete", tint="#E6E9EA", thick=0.4, cap=True, coat=(1.0, "#6FA3C9"))
    level.wall((WEST, -27.5), (-14, -27.5), 3.2, doors=[(13, 4.0, 0, 3.2)], **wall)
    level.wall((-14, -27.5), (13, -27.5), 3.2, doors=[(6.5, 3.6, 0, 3.2), (20, 3.6, 0, 3.2)], **wall)
    level.wall((13, -27.5), (EAST + 2, -27.5), 3.2, doors=[(11.5, 4.0, 0, 3.2)], **wall)
    wall["coat"] = (1.0, "#D9924A")
    level.wall((WEST, 27.5), (-14, 27.5), 3.2, doors=[(14, 4.0, 0, 3.2)], **wall)
    level.wall((-14, 27.5), (13, 27.5), 3.2, doors=[(6, 3.6, 0, 3.2), (21, 3.6, 0, 3.2)], **wall)
    level.wall((13, 27.5), (EAST + 2, 27.5), 3.2, doors=[(12, 4.0, 0, 3.2)], **wall)
    with level.at(-0.75, 0, -27.74, 180):
        start_wall(level, "B", "A", "#4FA3E0", 7)
    with level.at(-0.5, 0, 27.74):
        start_wall(level, "A", "B", "#E0A040", 8)
    for x, z in ((-0.75, -28.6), (-0.5, 28.6)):
        with level.at(x, 0, z):
            barrier(level)
    for x, z, yaw, tints in ((-19, -36, 0, ("#D0703A", )), (18.5, -36.2, 0, ("#5B7D53", "#E4E0D6")),
                             (20, 36.2, 0, ("#2F8F9B", )), (-18.6, 36, 0, ("#B5452F", "#E0A040"))):
        stack(level, x, z, yaw, tints)
    for x, z, tint in ((12.6, -32.6, "#5F9CC8"), (-13.2, 32.8, "#D9924A")):
        with level.at(x, 0, z, 90):
            canopy(level, tint)
            for dx, dz, size in ((-1.4, 0.8, 0.9), (-0.5, 1.0, 0.7), (1.5, -0.9, 0.9)):
                with level.at(dx, 0, dz, dx * 12):
                    crate(level, size)
    for x, z, tint in ((-9.6, -27.9, "#5F9CC8"), (8.2, -27.9, "#5F9CC8"), (-10.1, 27.9, "#D9924A"), (9.1, 27.9,
                                                                                                     "#D9924A")):
        with level.at(x, 0, z):
            flag(level, tint)
    with level.at(28, 0, -35, 10):
        truck(level, "#E4E0D6")
    with level.at(-31, 0, -35, 150):
        forklift(level)
    with level.at(-30, 0, 35.5, 95):
        truck(level, "#B5452F")
    for x, z, yaw in ((-12.5, -30.2, 30), (13, -39, 300), (12.5, 30, 210), (-12.6, 39, 120), (-39.5, -22, 90),
                      (9.4, -4.5, 90), (-10.8, 3.4, 90), (29.5, 25, 270)):
        with level.at(x, 0, z, yaw):
            lamp_post(level, 6.2)
    with level.at(27, 0, 33.5, 0):
        fence(level, 8)
    for x in (-5, 5):
        level.place("SpawnZoneCt", (x, 0.5, -35), (8, 1, 8))
        level.place("SpawnZoneTr", (x, 0.5, 35), (8, 1, 8))
    level.place("WeaponBuyZoneCt", (0, 1.5, -34.8), (24, 3, 13))
    level.place("WeaponBuyZoneTr", (0, 1.5, 34.8), (24, 3, 13))
    for name, at, size in (("Birds", (28, 6, 20), (16, 12, 30)), ("Birds", (28, 6, -25), (16, 12, 26)),
                           ("Pigeon", (-24, 5, -5), (22, 6, 24)), ("GarbageFlies", (-35, 1.5, 20),
                                                                   (8, 3, 8)), ("RoomRadio", (-32, 1.5, 4), (6, 3, 5)),
                           ("Clock", (-16, 1.5, 4), (5, 3, 5)), ("Building", (-24.5, 3, -5), (22, 6, 23))):
        level.place(name, at, size)


def build():
    level = Level(11)
    for part in (surroundings, freighter, site_a, site_b, yard, roads, starts):
        part(level)
    return level


if __name__ == "__main__":
    kit.clear()
    build().save("Levels/Harbor/Harbor.glb", detail=6.0)

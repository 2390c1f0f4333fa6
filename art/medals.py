"""Models of the five medals: a notched disc with a cross, on a ribbon."""
import math

import numpy as np

import kit
from emblems import METALS
from kit import Shape, rgb


def build():
    """Returns an upright medal, 0.3 metres high, with its centre at the origin."""
    shape = Shape()
    outline = lambda r, depth, notch: [(r * (1 + notch * (k % 2)) * math.cos(k * math.pi / 12), r *
                                        (1 + notch * (k % 2)) * math.sin(k * math.pi / 12), depth) for k in range(24)]

    def plate(r, front, back, material, notch=0.0, bevel=0.002):
        points = outline(r, front, notch) + outline(r, back, notch)
        faces = [tuple(range(24)), tuple(range(24, 48))] + [(i, (i + 1) % 24, 24 + (i + 1) % 24, 24 + i)
                                                            for i in range(24)]
        shape.part([(x, y - 0.055, z) for x, y, z in points], faces, material, bevel=bevel)

    plate(0.085, -0.008, 0.008, "Metal", 0.09, 0.003)
    plate(0.062, -0.0105, 0.0105, "Dark", 0.0, 0.0015)
    for z in (-0.0105, 0.0105):
        ring = [((0, -0.055, z), (r, 0, 0), (0, r, 0)) for r in (0.062, 0.066)]
        shape.loft([(c, u, v) for c, u, v in ring] + [((0, -0.055, z * 1.25), (r, 0, 0), (0, r, 0))
                                                      for r in (0.066, 0.062)] + ring[:1], "Metal", 24,
                   closed=(False, False), smooth=False)
        for turned in range(0, 360, 15):  # rays that catch the light one after another
            turn = kit.turn(z=turned)
            shape.box(turn @ (0, 0.0435, 0) + (0, -0.055, z), (0.005, 0.028, 0.005), "Metal", taper=(2.2, 0.2),
                      rotate=turn)
        for size in ((0.024, 0.082, 0.006), (0.082, 0.024, 0.0066)):
            shape.box((0, -0.055, z), size, "Light", 0.002)
    shape.loft([((0, 0.045 + 0.012 * math.sin(a), 0.012 * math.cos(a)), (0.0035, 0, 0),
                 (0, 0.0035 * math.sin(a), 0.0035 * math.cos(a)))
                for a in np.linspace(0, 2 * math.pi, 13)], "Metal", 6, closed=(False, False))
    for side in (-1, 1):  # the two ends of the ribbon meet at the ring
        for x0, x1, material in ((-0.020, 0.020, "Ribbon"), (-0.006, 0.006, "Stripe")):
            depth = 0.002 if material == "Ribbon" else 0.003
            points = [(side * 0.004 + x * 0.8, 0.050, z) for x in (x0, x1)
                      for z in (-depth, depth)] + [(side * 0.050 + x, 0.150, z) for x in (x0, x1)
                                                   for z in (-depth, depth)]
            points = [(x, y, z - side * 0.0025) for x, y, z in points]
            shape.part(points, [(0, 1, 3, 2), (4, 6, 7, 5), (0, 4, 5, 1), (2, 3, 7, 6), (0, 2, 6, 4), (1, 5, 7, 3)],
                       material)
    return shape


if __name__ == "__main__":
    for name, (light, middle, dark) in METALS.items():
        kit.clear()
        made = build().object("Medal", 35)
        kit.occlude(made, 0.05, 40, 0.45)
        colours = {
            "Metal": kit.mixed(light, middle, 0.55), "Light": light, "Dark": dark, "Ribbon": "#3E6E94",
            "Stripe": "#E8ECEF"
        }
        file = kit.Glb()
        file.node(
            "Medal", mesh=file.mesh(
                made, lambda m: (None, {
                    "colour": (*(np.where(
                        rgb(colours[m]) <= 0.04045,
                        rgb(colours[m]) / 12.92, ((rgb(colours[m]) + 0.055) / 1.055)**2.4)), 1), "rough": 1
                    if m in ("Ribbon", "Stripe") else 0.3
                })))
        file.save(f"Medals/{name}_Mesh.glb")

"""Tiling textures of the levels. They are pale: the colour of a part multiplies them."""
import numpy as np

from kit import mix, noise, rgb, save_picture, step

SIZE = 1024
V, U = np.meshgrid((np.arange(SIZE) + 0.5) / SIZE, (np.arange(SIZE) + 0.5) / SIZE, indexing="ij")


def clouds(u, v, seed, octaves=4, bend=0.0):
    """Tiling noise with u by v cells; `bend` shifts it by other noise."""
    du, dv = (bend * (noise(np.stack([U * 4, V * 4, 0 * U], -1), 1, seed + s, 3, 4) - 0.5)
              for s in (50, 51)) if bend else (0, 0)
    n = max(u, v)
    points = np.stack([(U + du) * n, (V + dv) * n, 0 * U], -1)
    if u == v:
        return noise(points, 1, seed, octaves, n)
    total, weight = 0, 0
    for o in range(octaves):  # stretched noise repeats by its own counts
        a, b = u * 2**o, v * 2**o
        p = np.stack([(U + du) * a, (V + dv) * b, 0 * U], -1)
        total, weight = total + _grid(p, a, b, seed + o) * 0.5**o, weight + 0.5**o
    return total / weight


def _grid(p, a, b, seed):
    table = np.random.RandomState(seed).rand(b, a)
    x, y = np.floor(p[..., 0]).astype(int), np.floor(p[..., 1]).astype(int)
    fx, fy = p[..., 0] - x, p[..., 1] - y
    fx, fy = fx * fx * (3 - 2 * fx), fy * fy * (3 - 2 * fy)
    at = lambda i, j: table[(y + j) % b, (x + i) % a]
    return (at(0, 0) * (1 - fx) + at(1, 0) * fx) * (1 - fy) + (at(0, 1) * (1 - fx) + at(1, 1) * fx) * fy


def stones(count, seed, jitter=0.8):
    """Distance to the nearest and second nearest of scattered points, and a number for each stone."""
    rng = np.random.RandomState(seed)
    spots, value = 0.5 + jitter * (rng.rand(count, count, 2) - 0.5), rng.rand(count, count)
    x, y = np.floor(U * count).astype(int), np.floor(V * count).astype(int)
    near, next_, owner = np.full(U.shape, 9.0), np.full(U.shape, 9.0), np.zeros(U.shape)
    for dx in (-1, 0, 1):
        for dy in (-1, 0, 1):
            cell = (y + dy) % count, (x + dx) % count
            d = np.hypot(x + dx + spots[cell][..., 0] - U * count, y + dy + spots[cell][..., 1] - V * count)
            closer = d < near
            next_ = np.where(closer, near, np.minimum(next_, d))
            owner, near = np.where(closer, value[cell], owner), np.where(closer, d, near)
    return near, next_, owner


def rows(across, down, offset=0.5, gap=0.02, seed=0):
    """A bond of bricks, planks or tiles: how deep in the joint a texel lies, and a number for each piece."""
    row = np.floor(V * down)
    shift = (row * offset) % 1
    u = U * across + shift
    edge = np.minimum(np.minimum(u % 1, 1 - u % 1) / across, np.minimum(V * down % 1, 1 - V * down % 1) / down)
    value = np.random.RandomState(seed).rand(int(down), int(across) + 1)
    return 1 - step(edge, gap, gap), value[row.astype(int), np.floor(u).astype(int) % int(across)]


def grey(value):
    return np.repeat(np.asarray(value, float)[..., None], 3, -1)


def ground():
    base = mix(rgb("#D9C6A0"), rgb("#C2A97E"), clouds(4, 4, 1))
    near, _, tone = stones(34, 3)
    pebble = step(0.34 - near - 0.25 * clouds(60, 60, 4, 2) + 0.1, 0, 0.06) * (tone > 0.76)
    light = 1 + 0.5 * (clouds(50, 50, 9, 2) - np.roll(clouds(50, 50, 9, 2), (3, 3), (0, 1)))
    base = mix(base, (grey(0.55 + 0.35 * tone) * rgb("#E6D9BF")) * light[..., None], pebble * 0.75)
    return base * (0.80 + 0.22 * clouds(64, 64, 7, 2) + 0.18 * clouds(256, 256, 8, 1))[..., None]


def rock():
    bands = clouds(1, 9, 11, 4, 0.04)
    base = mix(rgb("#E6D6B8"), rgb("#CDB591"), step(bands, 0.5, 0.5))
    base = mix(base, rgb("#B9A283"), step(clouds(3, 3, 15, 4, 0.1), 0.62, 0.25) * 0.5)
    chips = clouds(22, 22, 13, 4) - clouds(22, 22, 13, 4)[np.roll(np.arange(SIZE), 2)][:, np.roll(np.arange(SIZE), 2)]
    return base * (0.93 + 0.9 * chips + 0.10 * clouds(40, 40, 19, 2) + 0.10 * clouds(220, 220, 20, 1))[..., None]


def block():
    joint, tone = rows(1, 2, 0.5, 0.006, 4)
    saw = clouds(2, 96, 21, 2)
    base = mix(rgb("#F0E5CF"), rgb("#DCCCAC"), clouds(6, 6, 5))
    return base * ((0.93 + 0.08 * tone) * (1 - 0.35 * joint) * (0.94 + 0.12 * saw))[..., None]


def concrete():
    base = mix(rgb("#D6D4CE"), rgb("#B7B5AF"), clouds(5, 5, 31))
    stain = step(clouds(12, 2, 33, 3), 0.62, 0.2) * 0.12
    near, _, tone = stones(18, 35)
    pit = step(0.10 - near, 0, 0.05) * (tone > 0.7)
    seam = 1 - step(np.minimum(V, 1 - V), 0.006, 0.006)
    return base * ((1 - stain) * (1 - 0.3 * pit) * (1 - 0.3 * seam) * (0.95 + 0.1 * clouds(90, 90, 37, 1)))[..., None]


def brick():
    joint, tone = rows(5, 14, 0.5, 0.006, 41)
    base = mix(rgb("#D08A63"), rgb("#A7603F"), tone * 0.8 + 0.3 * clouds(24, 24, 43, 2) - 0.1)
    return mix(base * (0.9 + 0.2 * clouds(70, 70, 44, 1))[..., None], rgb("#CDBFAB"), joint * 0.85)


def plaster():
    worn = step(clouds(4, 4, 51, 4, 0.05), 0.66, 0.05)
    base = mix(rgb("#EFE3CC"), rgb("#E0D0B2"), clouds(8, 8, 53))
    return mix(base, rgb("#C9A983"), worn * 0.6) * (0.95 + 0.1 * clouds(80, 80, 55, 1))[..., None]


def planks():
    joint, tone = rows(1, 6, 0.37, 0.005, 61)
    grain = clouds(3, 72, 63, 3, 0.03)
    base = mix(rgb("#E0BE8C"), rgb("#B58A58"), 0.45 * tone + 0.75 * grain - 0.1)
    nail = 0
    for u in (0.04, 0.96):
        nail = np.maximum(nail, step(0.010 - np.hypot(U - u, ((V * 6) % 1 - 0.5) / 6), 0, 0.004))
    return base * ((1 - 0.6 * joint) * (1 - 0.5 * nail))[..., None]


def sheet():
    """Corrugated metal, ribs upright."""
    wave = np.sin(U * 2 * np.pi * 10)
    rust = step(clouds(6, 3, 71, 4, 0.06), 0.66, 0.12)
    base = grey(0.80 + 0.15 * wave + 0.06 * np.sign(wave) * np.abs(wave)**0.3)
    streak = 0.93 + 0.12 * clouds(40, 2, 73, 2)
    return mix(base * streak[..., None], rgb("#9C6238") * (0.9 + 0.2 * wave)[..., None], rust * 0.55)


def steel():
    """Painted steel with worn spots."""
    worn = step(clouds(9, 9, 81, 4, 0.05), 0.745, 0.03)
    scratch = step(clouds(60, 4, 83, 2), 0.80, 0.04) * 0.12
    base = grey(0.92 + 0.08 * clouds(30, 30, 85, 2) - scratch)
    return mix(base, rgb("#7B5A42"), worn * 0.7)


def tile():
    joint, tone = rows(4, 4, 0, 0.008, 91)
    return mix(grey(0.86 + 0.1 * tone + 0.05 * clouds(30, 30, 93, 2)), grey(0.55 + 0 * U), joint)


def cardboard():
    return mix(rgb("#D9B384"), rgb("#C59C6B"), clouds(
        3, 60, 95, 2)) * (1 - 0.25 * step(np.abs(V - 0.5), 0.02, 0.01)[..., None] * 0)


def asphalt():
    near, _, tone = stones(40, 101)
    return grey(0.62 + 0.14 * clouds(5, 5, 103) + 0.16 * (tone - 0.5) * step(0.45 - near, 0, 0.1) + 0.12 *
                (clouds(256, 256, 104, 1) - 0.5)) * rgb("#F2F2F6")


def grate():
    """Mesh with holes: the only one that is not solid."""
    bars = np.minimum(np.abs((U * 12) % 1 - 0.5), np.abs((V * 12) % 1 - 0.5))
    return np.concatenate([grey(0.72 + 0.2 * clouds(12, 12, 105, 2)), (1 - step(bars, 0.10, 0.04))[..., None]], -1)


if __name__ == "__main__":
    for paint in (ground, rock, block, concrete, brick, plaster, planks, sheet, steel, tile, cardboard, asphalt):
        save_picture(paint(), f"Textures/{paint.__name__.capitalize()}.jpg", 88)
    save_picture(grate(), "Textures/Grate.png")

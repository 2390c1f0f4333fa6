"""Tiling textures of the levels. Most are pale, because they are multiplied by the colours of parts."""
import numpy as np

from kit import arguments, mix, rgb, save_picture, step

SIZE = 1024
V, U = np.meshgrid((np.arange(SIZE) + 0.5) / SIZE, (np.arange(SIZE) + 0.5) / SIZE, indexing="ij")


def clouds(u, v, seed, octaves=4, bend=0.0):
    """Returns tiling noise with u by v cells. `bend` distorts it with other noise."""
    total, weight = 0, 0
    for o in range(octaves):
        total, weight = total + _grid(u * 2**o, v * 2**o, seed + o) * 0.5**o, weight + 0.5**o
    total = total / weight
    if bend:
        x, y = np.meshgrid(np.arange(SIZE), np.arange(SIZE))
        dx, dy = ((bend * SIZE * (clouds(4, 4, seed + s, 3) - 0.5)).astype(int) for s in (50, 51))
        total = total[(y + dy) % SIZE, (x + dx) % SIZE]
    return total


def _grid(u, v, seed):
    """Returns smooth noise that repeats after u by v cells."""
    table = np.random.RandomState(seed).rand(v, u)
    for cells in (v, u):  # interpolates between rows, then between columns
        place = (np.arange(SIZE) + 0.5) / SIZE * cells
        low = place.astype(int)
        part = (place - low)[:, None]
        part = part * part * (3 - 2 * part)
        table = (table[low] * (1 - part) + table[(low + 1) % cells] * part).T
    return table


def stones(count, seed, jitter=0.8):
    """Returns the distances to the two nearest of scattered points, and a random number for each stone."""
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
    """Arranges bricks, planks or tiles in rows.

    Returns how deep in a joint each texel is, and a random number for each piece.
    """
    row = np.floor(V * down)
    shift = (row * offset) % 1
    u = U * across + shift
    edge = np.minimum(np.minimum(u % 1, 1 - u % 1) / across, np.minimum(V * down % 1, 1 - V * down % 1) / down)
    value = np.random.RandomState(seed).rand(int(down), int(across) + 1)
    return 1 - step(edge, gap, gap), value[row.astype(int), np.floor(u).astype(int) % int(across)]


def grey(value):
    return np.repeat(np.asarray(value, float)[..., None], 3, -1)


def ground():
    """Trodden sand with pebbles."""
    base = mix(rgb("#DFCBA3"), rgb("#BFA477"), clouds(4, 4, 1, 5, 0.05))
    light = 1
    for count, keep, seed in ((34, 0.80, 3), (70, 0.72, 5)):
        near, _, tone = stones(count, seed)
        near = near + 0.22 * (clouds(200, 200, seed + 4, 1) - 0.5)  # no pebble is round
        size = 0.14 + 0.22 * ((tone * 37) % 1)
        pebble = step(size - near, 0, 0.07) * (tone > keep)
        shade = np.roll(pebble, (3, 3), (0, 1)) * (1 - pebble)
        base = mix(base, grey(0.62 + 0.30 * tone) * rgb("#F0E2C6"), pebble * 0.55)
        light = light * (1 - 0.2 * shade) * (1 + 0.06 * (pebble - np.roll(pebble, (-2, -2), (0, 1))))
    ripple = clouds(9, 40, 8, 3, 0.08)
    return base * (light *
                   (0.84 + 0.10 * ripple + 0.10 * clouds(64, 64, 7, 2) + 0.16 * clouds(256, 256, 8, 1)))[..., None]


def rock():
    """Sandstone: rough, uneven layers with a few dark gaps between them and a few cracks across."""
    bed = V * 6 + 1.3 * (clouds(3, 3, 12, 4) - 0.5)
    index = np.floor(bed).astype(int) % 6
    tones, shifts = np.random.RandomState(5).rand(2, 6)
    tone = tones[index] + (tones[(index + 1) % 6] - tones[index]) * step(bed % 1, 0.94, 0.12)
    base = mix(rgb("#EAD9BA"), rgb("#C9AB82"), np.clip(0.6 * tone + 0.8 * (clouds(4, 6, 11, 4) - 0.4), 0, 1))
    gap = (1 - step(np.minimum(bed % 1, 1 - bed % 1), 0.035, 0.07)) * step(clouds(5, 5, 14, 3), 0.5, 0.2)
    across = U * 3 + shifts[index] + 0.35 * (clouds(6, 12, 15, 4) - 0.5)
    crack = (1 - step(np.minimum(across % 1, 1 - across % 1), 0.008, 0.02)) * step(clouds(4, 8, 16, 3), 0.55, 0.1)
    bumps = clouds(8, 14, 17, 6)
    relief = np.clip((np.roll(bumps, 3, 0) - np.roll(bumps, -3, 0)) * 1.5, -0.22, 0.14)
    return base * (0.90 + relief - 0.22 * gap - 0.22 * crack + 0.08 * clouds(120, 120, 20, 2))[..., None]


def block():
    joint, tone = rows(1, 2, 0.5, 0.006, 4)
    saw = clouds(2, 96, 21, 2)
    base = mix(rgb("#F0E5CF"), rgb("#DCCCAC"), clouds(6, 6, 5))
    return base * ((0.93 + 0.08 * tone) * (1 - 0.35 * joint) * (0.94 + 0.12 * saw))[..., None]


def concrete():
    """Concrete that was cast between boards of two metres, with seams and tie holes."""
    base = mix(rgb("#D8D5CD"), rgb("#BBB8B0"), clouds(5, 5, 31))
    stain = step(clouds(14, 2, 33, 4), 0.60, 0.3) * 0.16
    near, _, tone = stones(30, 35)
    pit = step(0.09 - near, 0, 0.06) * (tone > 0.8)
    seam = 1 - step(np.minimum(np.minimum(V * 2 % 1, 1 - V * 2 % 1), np.minimum(U * 2 % 1, 1 - U * 2 % 1)), 0.007,
                    0.008)
    tie = step(0.016 - np.hypot((U * 4 % 1 - 0.5), (V * 4 % 1 - 0.5)), 0, 0.01)
    light = 1 + 0.35 * (clouds(60, 60, 37, 2) - np.roll(clouds(60, 60, 37, 2), (2, 2), (0, 1)))
    return base * ((1 - stain) * (1 - 0.22 * pit) * (1 - 0.30 * seam) * (1 - 0.3 * tie) * light)[..., None]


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
    return _wood(joint, tone)


def boards():
    """Boards that are as long as the part they belong to."""
    return _wood(1 - step(np.minimum(V * 6 % 1, 1 - V * 6 % 1) / 6, 0.004, 0.005), rows(1, 6, 0, 0, 62)[1])


def _wood(joint, tone):
    grain = clouds(3, 72, 63, 3, 0.03)
    base = mix(rgb("#E6C796"), rgb("#B88F5E"), 0.6 * tone + 0.7 * grain - 0.15)
    knot = stones(7, 66)
    base = mix(base, rgb("#7E5C3A"), step(0.07 - knot[0], 0, 0.05) * (knot[2] > 0.7) * 0.7)
    nail = 0
    for u in (0.04, 0.96):
        nail = np.maximum(nail, step(0.007 - np.hypot(U - u, ((V * 6) % 1 - 0.5) / 6), 0, 0.004))
    return base * ((1 - 0.6 * joint) * (1 - 0.5 * nail))[..., None]


def sack():
    """Coarse cloth."""
    weave = 0.5 + 0.25 * np.sin(U * 2 * np.pi * 96) * np.sign(np.sin(V * 2 * np.pi * 48)) + 0.25 * np.sin(
        V * 2 * np.pi * 96)
    base = mix(rgb("#F1EEE6"), rgb("#D3CFC4"), clouds(6, 6, 111, 4, 0.05))
    return base * (0.84 + 0.2 * weave)[..., None]


def sheet():
    """Corrugated metal with vertical ribs: flat crests, steep flanks, rust only where paint came off."""
    wave = np.tanh(2.2 * np.sin(U * 2 * np.pi * 8))
    flank = np.cos(U * 2 * np.pi * 8) * (1 - wave**2)
    rust = step(clouds(26, 9, 71, 4, 0.06), 0.765, 0.05)
    base = grey(0.84 + 0.075 * wave + 0.20 * flank)
    streak = 0.90 + 0.16 * clouds(64, 2, 73, 3)
    return mix(base * streak[..., None], rgb("#8F5B38") * (0.9 + 0.1 * wave)[..., None], rust * 0.6)


def steel():
    """Painted steel with worn spots."""
    worn = step(clouds(14, 14, 81, 4, 0.05), 0.79, 0.03)
    scratch = step(clouds(60, 4, 83, 2), 0.80, 0.04) * 0.12
    base = grey(0.92 + 0.08 * clouds(30, 30, 85, 2) - scratch)
    return mix(base, rgb("#7B5A42"), worn * 0.7)


def tile():
    joint, tone = rows(4, 4, 0, 0.008, 91)
    return mix(grey(0.86 + 0.1 * tone + 0.05 * clouds(30, 30, 93, 2)), grey(0.55 + 0 * U), joint)


def cardboard():
    return mix(rgb("#D9B384"), rgb("#C59C6B"), clouds(3, 60, 95, 2))


def asphalt():
    """Fine grit with patches."""
    near, _, tone = stones(110, 101)
    grit = (tone - 0.5) * step(0.42 - near, 0, 0.2)
    patch = step(clouds(3, 3, 103, 4, 0.06), 0.55, 0.10)
    light = clouds(128, 128, 104, 2)
    return grey(0.64 - 0.055 * patch + 0.07 * clouds(7, 7, 106) + 0.13 * grit + 0.14 *
                (light - np.roll(light, (2, 2), (0, 1)))) * rgb("#F4F2F2")


def grate():
    """Mesh with holes: the only one of these textures that is partly transparent."""
    bars = np.minimum(np.abs((U * 12) % 1 - 0.5), np.abs((V * 12) % 1 - 0.5))
    return np.concatenate([grey(0.72 + 0.2 * clouds(12, 12, 105, 2)), (1 - step(bars, 0.10, 0.04))[..., None]], -1)


if __name__ == "__main__":
    chosen = arguments()
    for paint in (ground, rock, block, concrete, brick, plaster, planks, boards, sheet, steel, tile, cardboard, asphalt,
                  sack):
        if not chosen or paint.__name__ in chosen:
            save_picture(paint(), f"Textures/{paint.__name__.capitalize()}.jpg", 88)
    if not chosen or "grate" in chosen:
        save_picture(grate(), "Textures/Grate.png")

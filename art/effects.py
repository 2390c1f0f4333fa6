"""Textures for effects: marks on walls, smoke, sparks, flashes, flares, camera colour tables."""
import numpy as np

from kit import mix, noise, rgb, save_picture, step

RNG = np.random.RandomState(4)


def field(size):
    """Returns the coordinates of each texel, its distance from the centre (1 at the edge) and its angle."""
    v, u = np.meshgrid(np.linspace(-1, 1, size), np.linspace(-1, 1, size), indexing="ij")
    return u, v, np.hypot(u, v), np.arctan2(v, u)


def cloud(size, scale, seed, octaves=4):
    u, v, _, _ = field(size)
    return noise(np.stack([u + 5, v + 5, np.full_like(u, seed * 7.3)], -1), scale, seed, octaves)


def colours(code, alpha, light=None):
    body = np.broadcast_to(rgb(code), (*alpha.shape, 3)) * (1 if light is None else light[..., None])
    return np.concatenate([np.clip(body, 0, 1), np.clip(alpha, 0, 1)[..., None]], -1)


# Marks: a column for each of five surfaces, with three holes; the fourth row has two cuts ------


def hole(rim, chip, dark, ragged, cracks, seed, size=128):
    """A bullet hole: a dark centre with a broken rim and, in glass, cracks."""
    u, v, r, a = field(size)
    edge = cloud(size, 5, seed) - 0.5
    spikes = np.abs(np.sin(a * cracks / 2 + seed))**14 * cracks / 12 if cracks else 0
    core = 1 - step(r + ragged * 0.3 * edge, 0.20, 0.06)
    broken = 1 - step(r + ragged * edge - 0.25 * spikes, 0.52, 0.08)
    picture = mix(np.broadcast_to(rgb(rim), (size, size, 3)), rgb(chip), step(cloud(size, 9, seed + 3), 0.5, 0.2))
    picture = picture * (1 + 0.35 * np.clip(-(u + v) * 1.5, -1, 1) * (r > 0.2))[..., None]
    picture = mix(picture, rgb(dark), core)
    soot = np.clip(1 - r / 0.85, 0, 1)**2 * 0.35
    return np.concatenate(
        [mix(np.broadcast_to(rgb(dark), (size, size, 3)), picture, broken),
         np.maximum(broken * 0.95, soot)[..., None]], -1)


WALLS = {
    "Stone": ("#CFC6B4", "#A79C88", "#2B2722", 0.55, 0), "Metal": ("#D4DADF", "#8E979E", "#15181A", 0.12, 0),
    "Wood": ("#D9B27C", "#8C6238", "#2A1B10", 0.75, 0), "Glass": ("#EAF6FA", "#BFD9E2", "#3A4C55", 0.2, 16),
    "Ground": ("#9C8A68", "#7A6B4E", "#3A3021", 0.9, 0)
}


def cut(seed):
    """A long, thin slash, two cells wide."""
    v, u = np.meshgrid(np.linspace(-1, 1, 128), np.linspace(-1, 1, 256), indexing="ij")
    bend = v - 0.12 * np.sin(u * 2 + seed) + 0.03 * np.sin(u * 23 + seed * 5)
    width = 0.16 * np.clip(1 - np.abs(u)**2.2, 0, 1)
    core, rim = 1 - step(np.abs(bend), width * 0.45, 0.03), 1 - step(np.abs(bend), width, 0.05)
    return np.concatenate([
        mix(np.broadcast_to(rgb("#D8D2C4"), (128, 256, 3)), rgb("#1E1B18"), core),
        (rim * 0.95 * (width > 0.002))[..., None]
    ], -1)


def decals():
    # Powers of two: some drivers compile extra shader programs for other sizes.
    sheet = np.zeros((512, 1024, 4))
    for column, wall in enumerate(WALLS.values()):
        for row in range(3):
            sheet[row * 128:row * 128 + 128, column * 128:column * 128 + 128] = hole(*wall, seed=column * 3 + row + 1)
    for i in range(2):
        sheet[384:, i * 256:i * 256 + 256] = cut(i * 2.2 + 0.4)
    save_picture(sheet, "Effects/Marks.png")


# Particles: most are sheets of two by two variants, so that they do not all look alike ----------


def sheet(make, size=128, count=2):
    return np.concatenate(
        [np.concatenate([make(size, y * count + x + 1) for x in range(count)], 1) for y in range(count)], 0)


def smoke(size, seed):
    _, _, r, _ = field(size)
    body = cloud(size, 2.2, seed)
    return colours("#FFFFFF",
                   np.clip((1 - r) * 1.7, 0, 1) * np.clip(body * 2.2 - 0.55, 0, 1),
                   0.72 + 0.5 * (cloud(size, 3, seed + 9) - 0.25))


def fire(size, seed):
    _, _, r, _ = field(size)
    heat = np.clip((1 - r) * 1.5, 0, 1) * np.clip(cloud(size, 2.6, seed) * 2.4 - 0.5, 0, 1)
    picture = mix(mix(np.broadcast_to(rgb("#5A1206"), (size, size, 3)), rgb("#F2701C"), np.clip(heat * 2, 0, 1)),
                  rgb("#FFF3B8"), np.clip(heat * 2 - 1, 0, 1))
    return np.concatenate([picture, np.clip(heat * 2.4, 0, 1)[..., None]], -1)


def flash(size, seed):
    """A muzzle flash seen from the front: a star of flame."""
    _, _, r, a = field(size)
    rays = 0.45 + 0.55 * np.abs(np.cos(a * (2.5 if seed % 2 else 3) + seed))**5 * (0.7 + 0.6 * cloud(size, 3, seed))
    heat = np.clip(1 - r / rays, 0, 1)
    picture = mix(mix(np.broadcast_to(rgb("#F2701C"), (size, size, 3)), rgb("#FFD76A"), np.clip(heat * 2.5, 0, 1)),
                  rgb("#FFFFFF"), np.clip(heat * 2.5 - 1, 0, 1))
    return np.concatenate([picture, np.clip(heat * 2.2, 0, 1)[..., None]], -1)


def chip(size, seed):
    """A splinter of whatever was hit."""
    u, v, r, a = field(size)
    corners = 0.55 + 0.25 * np.abs(np.sin(a * 1.5 + seed * 2)) + 0.1 * np.sin(a * 5 + seed)
    return colours("#FFFFFF", 1 - step(r, corners, 0.06), 0.75 + 0.3 * (u * 0.6 - v > 0.1 * seed - 0.2))


def drops(size, seed):
    value, (_, _, r, _) = cloud(size, 4, seed, 3), field(size)
    return colours("#FFFFFF", step(value * np.clip(1.25 - r, 0, 1), 0.42, 0.08), 0.8 + 0.3 * cloud(size, 6, seed))


def spark(size):
    u, v, r, _ = field(size)
    return colours("#FFFFFF", np.clip(1 - r, 0, 1)**3 + np.exp(-(v / 0.05)**2) * np.clip(1 - np.abs(u), 0, 1)**2)


def tracer():
    v, u = np.meshgrid(np.linspace(-1, 1, 32), np.linspace(0, 1, 256), indexing="ij")
    return colours("#FFFFFF", np.exp(-(v / 0.35)**2) * u**1.5 * np.clip((1 - u) * 14, 0, 1))


def flare(size=256):
    u, v, r, a = field(size)
    glow = np.exp(-(r / 0.10)**2) + 0.45 * np.exp(-r / 0.16) + 0.5 * np.exp(-(v / 0.012)**2) * np.exp(
        -np.abs(u) / 0.35) + 0.22 * np.exp(-((r - 0.62) / 0.02)**2)
    return colours("#FFFFFF", glow * np.clip((1 - r) * 4, 0, 1))


# Camera colour tables: 32 slices; red rises to the right, green upwards, blue from slice to slice -


def look(change):
    r, g, b = np.meshgrid(*[np.linspace(0, 1, 32)] * 3, indexing="ij")
    table = change(np.stack([r, g, b], -1))
    return np.concatenate([table[:, ::-1, blue].transpose(1, 0, 2) for blue in range(32)], 1)


def grey(c):
    return np.repeat((c @ (0.3, 0.59, 0.11))[..., None], 3, -1)


LOOKS = {
    "Spawn": lambda c: np.clip(0.25 + 0.85 * (0.5 * c + 0.5 * grey(c)) * (0.85, 1.0, 1.15), 0, 1),
    "Explosion": lambda c: np.clip(0.18 + grey(c)**0.7 * (1.5, 1.0, 0.5) + 0.25 * c, 0, 1), "Death": lambda c: np.clip(
        (0.15 * c + 0.85 * grey(c))**1.25 * (0.95, 0.88, 0.88), 0, 1)
}

if __name__ == "__main__":
    decals()
    for paint in (smoke, fire, flash, chip, drops):
        save_picture(sheet(paint), f"Effects/{paint.__name__.capitalize()}.png")
    save_picture(spark(64), "Effects/Spark.png")
    save_picture(tracer(), "Effects/Tracer.png")
    save_picture(flare(), "Effects/Flare.png")
    for name, change in LOOKS.items():
        save_picture(look(change), f"Effects/Look{name}.png")

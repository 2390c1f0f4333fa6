"""The 28 weapon skins. They reuse the maps that weapons.py has saved."""
import numpy as np

import kit
import weapons
from kit import mix, noise, rgb, step


def cells(points, scale, seed=0):
    """Returns the distance to the border between scattered cells, and a random number for each cell."""
    p = points * scale
    base = np.floor(p).astype(np.int64)
    first, second, owner = np.full(p.shape[:-1], 9.0), np.full(p.shape[:-1], 9.0), np.zeros(p.shape[:-1])
    for offset in np.ndindex(3, 3, 3):
        cell = base + np.array(offset) - 1
        c = [cell[..., a] for a in range(3)]
        spot = cell + 0.15 + 0.7 * np.stack([kit._hash(*c, seed + a) for a in range(3)], -1)
        d = np.linalg.norm(spot - p, axis=-1)
        near = d < first
        second = np.where(near, first, np.minimum(second, d))
        owner, first = np.where(near, kit._hash(*c, seed + 9), owner), np.where(near, d, first)
    return second - first, owner


def ramp(value, *colours):
    """Maps values from 0 to 1 to evenly spaced colours, with blending between them."""
    picture = np.broadcast_to(rgb(colours[0]), (*value.shape, 3))
    for i, colour in enumerate(colours[1:], 1):
        picture = mix(picture, rgb(colour), np.clip(value * (len(colours) - 1) - i + 1, 0, 1))
    return picture


def bands(value, soft, *colours):
    """Maps values from 0 to 1 to evenly spaced colours, with hard borders between them."""
    picture = np.broadcast_to(rgb(colours[0]), (*value.shape, 3))
    for i, colour in enumerate(colours[1:], 1):
        picture = mix(picture, rgb(colour), step(value, i / len(colours), soft))
    return picture


def spread(value):
    """Stretches noise to the whole range from 0 to 1."""
    return np.clip((value - 0.25) * 2, 0, 1)


def pixels(p, size, *colours, seed=0):
    q = np.floor(p / size) * size + size / 2
    return bands(
        spread(noise(q * (1, 1.5, 1), 22, seed, 2)) * 0.6 + 0.4 * spread(noise(q, 60, seed + 5, 1)), 0.01, *colours)


def camouflage(p, *colours, seed=0, scale=20):
    return bands(spread(noise(p * (1, 1.6, 1), scale, seed, 3)), 0.02, *colours)


def stripes(p, front, back, width=0.5, scale=70, seed=0, bend=2.2):
    """Tiger stripes: thin, forked, across the barrel."""
    wave = np.sin(p[..., 2] * scale + bend * 3 * noise(p, 18, seed, 2) + 14 * np.abs(p[..., 1] - 0.05))
    return mix(front, back, step(wave + 0.5 * noise(p, 50, seed + 3, 2), width + 0.25, 0.12))


def circuit(p, ground, light, seed=0):
    """Dark plates with glowing lines between them."""
    q = p / 0.018
    block = np.floor(q + 0.5 * np.floor(noise(p, 9, seed, 1) * 4)[..., None])
    tone = kit._hash(*(block[..., a].astype(np.int64) for a in range(3)), seed)
    edge = np.minimum(np.abs((q[..., 1] + 0.5) % 1 - 0.5), np.abs((q[..., 2] + 0.5) % 1 - 0.5))
    picture = rgb(ground) * (0.75 + 0.5 * tone[..., None])
    return mix(picture, rgb(light), (1 - step(edge, 0.05, 0.03)) * (tone > 0.45) + 0.9 * (tone > 0.94))


def splatter(p, under, over, amount=0.42, seed=0):
    drops = noise(p, 26, seed, 4) * 0.7 + 0.3 * noise(p * (1, 0.4, 1), 90, seed + 2, 2)
    return mix(under, over, step(drops, 1 - amount, 0.02))


def length(p):
    """Returns the position along the weapon: 0 at the butt, 1 at the muzzle."""
    z = p[..., 2]
    low, high = np.percentile(z, 2), np.percentile(z, 98)
    return np.clip((z - low) / (high - low), 0, 1)


def solid(code, p):
    return np.broadcast_to(rgb(code), p.shape)


def universe(p, seed=1):
    clouds = spread(noise(p, 16, seed, 5))
    picture = ramp(clouds, "#0B0F2B", "#27206B", "#8A36B8", "#F07AB8")
    stars = kit._hash(*(np.floor(p / 0.0016)[..., a].astype(np.int64) for a in range(3)), seed)
    return np.where((stars > 0.992)[..., None], 1.0, picture)


def flames(p, cold, seed=2):
    heat = np.clip(length(p) * 1.3 - 0.45 + 0.55 * (noise(p * (1, 1, 0.45), 40, seed, 4) - 0.4), 0, 1)
    return ramp(heat, cold, "#7A1E12", "#E2501F", "#F9A825", "#FFF1A8")


def feathers(p, ground, edge):
    q = np.stack([p[..., 1] / 0.013, p[..., 2] / 0.030], -1)
    row = np.floor(q[..., 0])
    along = (q[..., 1] + row * 0.5) % 1
    across = np.abs(q[..., 0] % 1 - 0.5) * 2
    tip = step(along + 0.35 * across**2, 0.9, 0.05)
    return mix(
        solid(ground, p) * (0.7 + 0.45 * along)[..., None], rgb(edge),
        np.maximum(tip,
                   step(0.05 - across, 0, 0.05) * 0.5))


def sport(p, main, stripe, second):
    lean = p[..., 2] + 0.8 * p[..., 1]
    t = (lean - np.percentile(lean, 5)) / (np.percentile(lean, 95) - np.percentile(lean, 5))
    picture = mix(solid(main, p), rgb(second), step(t, 0.62, 0.003))
    for centre in (0.56, 0.60):
        picture = mix(picture, rgb(stripe), step(0.011 - np.abs(t - centre), 0, 0.002))
    return picture


def marble(p, ground, vein, seed=0):
    warp = noise(p, 24, seed, 4)
    lines = np.abs(np.sin((p.sum(-1) * 70) + warp * 16))
    return mix(solid(ground, p) * (0.9 + 0.15 * warp)[..., None], rgb(vein), (1 - step(lines, 0.12, 0.14)) * 0.85)


def scratched(p, ground, bare, seed=0):
    lines = noise(p * (1, 0.15, 1) @ kit.turn(x=35).T, 190, seed, 2)
    return mix(solid(ground, p), rgb(bare), step(lines, 0.66, 0.03))


def facets(p, *colours, seed=0, scale=34):
    edge, owner = cells(p, scale, seed)
    return mix(ramp(owner, *colours), rgb("#FFFFFF"), (1 - step(edge, 0.05, 0.04)) * 0.35)


def nest(p):
    edge, owner = cells(p, 75, 3)
    return mix(ramp(owner, "#5E4A33", "#8C7048"), rgb("#1E1812"), 1 - step(edge, 0.16, 0.05))


SKINS = {
    "G22Nest": nest,
    "G22PixelCamouflage": lambda p: pixels(p, 0.0045, "#2F3B2E", "#51633F", "#8A8F5C", "#C4BE8E", seed=1),
    "P350Cyber": lambda p: circuit(p, "#2A3440", "#35E0D0", 2),
    "P350Savannah": lambda p: camouflage(p, "#C79A52", "#E3C684", "#7C5A2C", "#EFE0B4", seed=4, scale=34),
    "DeagleBlood": lambda p: splatter(p, solid("#D7DBDD", p), rgb("#A3161C"), 0.46, 5),
    "DeagleCorsair": lambda p: mix(marble(p, "#1F2B3A", "#D9A441", 6), rgb("#D9A441"),
                                   step(0.004 - np.abs(p[..., 1] - 0.058), 0, 0.001)),
    "DeaglePredator": lambda p: stripes(p, solid("#3C5A34", p), rgb("#11190F"), 0.35, 150, 7),
    "UMP45Cyberpunk": lambda p: mix(circuit(p, "#2B1B46", "#FF3FA4", 8), rgb("#23D5F0"),
                                    step(length(p), 0.74, 0.004) * 0.85),
    "UMP45Pixel": lambda p: pixels(p, 0.008, "#22304A", "#3F6FA8", "#7FB6DE", "#E8F2F8", seed=9),
    "P90Ghoul": lambda p: mix(splatter(p, solid("#2C3330", p), rgb("#8FD36B"), 0.45, 10), rgb("#D9F7B0"),
                              step(noise(p, 26, 10, 4), 0.70, 0.02)),
    "P90Radiation": lambda p: mix(
        solid("#F2C230", p), rgb("#1B1B1B"),
        step(np.sin((p[..., 2] + p[..., 1]) * 130), 0.0, 0.08) * step(np.abs(length(p) - 0.5), 0.28, 0.004)),
    "AKRSport": lambda p: sport(p, "#E8ECEF", "#E5483B", "#1F2A36"),
    "AKRTreasureHunter": lambda p: mix(marble(p, "#7A4A22", "#F2C14E", 12), rgb("#F2D57A"),
                                       step(noise(p, 60, 12, 2), 0.70, 0.03)),
    "AKR12Cyber": lambda p: circuit(p, "#20262C", "#F2C14E", 13),
    "AKR12PixelCamouflage": lambda p: pixels(p, 0.008, "#39424A", "#5C6872", "#8A97A0", "#C9D2D8", seed=14),
    "M4Necromancer": lambda p: mix(marble(p, "#171221", "#7BEA8E", 15), rgb("#4C2F7A"), 0.45 * spread(
        noise(p, 12, 15, 3))),
    "M4Predator": lambda p: stripes(p, solid("#5B6B3A", p), rgb("#1A2014"), 0.3, 85, 16),
    "M4Tiger": lambda p: stripes(p, ramp(np.clip(p[..., 1] * 9 + 0.4, 0, 1), "#F6D9A0", "#F08A24", "#D8641A"),
                                 rgb("#17120E"), 0.28, 95, 17),
    "M16Camouflage": lambda p: camouflage(p, "#4B5B35", "#6E7B48", "#2B3322", "#94925E", seed=18, scale=17),
    "M16Winged": lambda p: feathers(p, "#C9D6E2", "#37506E"),
    "AWMPhoenix": lambda p: flames(p, "#241016"),
    "AWMSport": lambda p: sport(p, "#2F6FB8", "#FFFFFF", "#16283C"),
    "SM1014Facet": lambda p: facets(p, "#1C3A5E", "#2F86A8", "#7AD0C8", seed=21),
    "SM1014Pathfinder": lambda p: camouflage(p, "#8C7A55", "#5D5138", "#B8A878", "#3B3424", seed=22, scale=20),
    "KnifeBlueBlood": lambda p: splatter(p, solid("#D5DEE6", p), rgb("#1F4FBF"), 0.50, 23),
    "KnifeMramor": lambda p: marble(p, "#EDEAE4", "#5C5A58", 24),
    "KnifeScratch": lambda p: scratched(p, "#2A3036", "#B9C3CA", 25),
    "KnifeUniverse": universe,
}


def weapon_of(skin):
    return max((name for name in weapons.GUNS if skin.startswith(name)), key=len)


def paint(skin):
    name = weapon_of(skin)
    maps = kit.load_maps(name)
    plain = np.array(weapons.base(maps, name))
    over = maps.of("Main", "Second", "Mag", "Wood") if not name.startswith("Knife") else maps.of("Main", "Second")
    spots = over > 0
    plain[spots] = mix(plain[spots], SKINS[skin](maps.point[spots]), 0.96 * np.ones(spots.sum()))
    return weapons.finish(maps, plain)


if __name__ == "__main__":
    for skin in kit.arguments() or SKINS:
        kit.save_picture(paint(skin), f"Skins/{skin}/{skin}_Texture.jpg")

"""All sounds of the game, made of noise, tones and echoes. Mono, 16 bits.

A file is named after what is heard. The name may end in a surface or the number of a variation.
"""
import wave

import numpy as np

from kit import arguments, asset

RATE = 32000
SOUNDS = {}


def sound(name, *variations, rate=RATE, level=0.9, loop=False):
    """Registers a function that makes a sound.

    It is called with each variation, which becomes part of the file's name: in place of the *, or at its end.
    """

    def register(make):
        for variation in variations or (None, ):
            ending = "" if variation is None else str(variation)
            SOUNDS[name.replace("*", ending) if "*" in name else name + ending] = make, variation, rate, level, loop
        return make

    return register


# Building blocks ------------------------------------------------------------------------------


def times(seconds):
    return np.arange(int(seconds * RATE)) / RATE


def noise(seconds, low=20, high=15000, tilt=0.0, seed=None):
    """Returns noise within a band, which loops seamlessly. `tilt` is in decibels per octave."""
    rng = np.random.RandomState(RNG.randint(1 << 30) if seed is None else seed)
    count = int(seconds * RATE)
    f = np.fft.rfftfreq(count, 1 / RATE) + 1e-6
    shape = 1 / (1 + (low / f)**4) / (1 + (f / high)**4) * (f / 1000)**(tilt / 6.02)
    made = np.fft.irfft(np.fft.rfft(rng.randn(count)) * shape, count)
    return made / (made.std() + 1e-9) * 0.3


def band_pass(x, low=0, high=16000, steep=4):
    """Returns a frequency band of a sound."""
    pad = np.concatenate([x, np.zeros(RATE // 10)])
    f = np.fft.rfftfreq(len(pad), 1 / RATE) + 1e-6
    gain = 1 / (1 + (f / high)**steep) / (1 + (low / f)**steep if low else 1)
    return np.fft.irfft(np.fft.rfft(pad) * gain, len(pad))[:len(x)]


def decay(seconds, half, attack=0.001):
    """Returns an envelope: a quick rise, a decay by half every `half` seconds, and silence at the end."""
    t = times(seconds)
    return np.minimum(t / attack, 1) * 0.5**(t / half) * np.clip((seconds - t) / seconds * 4, 0, 1)


def sweep(seconds, start, end, bend=0.03):
    t = times(seconds)
    return np.sin(2 * np.pi * np.cumsum(end + (start - end) * np.exp(-t / bend)) / RATE)


def modes(seconds, *tones, wobble=0.0):
    """Returns the sound of a struck body, with tones of (frequency, loudness, half-life)."""
    t = times(seconds)
    return sum(a * np.sin(2 * np.pi * f * (1 + wobble * RNG.uniform(-1, 1)) * t + RNG.uniform(0, 6)) * 0.5**(t / h)
               for f, a, h in tones) * np.minimum(t / 0.0008, 1) * np.clip((seconds - t) / seconds * 4, 0, 1)


def mix(*layers):
    """Mixes sounds, given as (start in seconds, loudness, sound)."""
    length = max(int(at * RATE) + len(x) for at, _, x in layers)
    total = np.zeros(length)
    for at, gain, x in layers:
        start = int(at * RATE)
        total[start:start + len(x)] += gain * x
    return total


def echo(x, seconds, high=4000, wet=0.3, early=()):
    """Adds reverberation to a sound, and `early` reflections (delay in seconds, loudness)."""
    tail = noise(seconds, 60, high) * 0.5**(times(seconds) / (seconds / 7))
    size = len(x) + len(tail)
    made = np.fft.irfft(np.fft.rfft(x, size) * np.fft.rfft(tail, size), size)
    made *= wet * np.abs(x).max() / (np.abs(made).max() + 1e-9)
    made[:len(x)] += x
    for delay, gain in early:
        start = int(delay * RATE)
        made[start:start + len(x)] += gain * band_pass(x, 0, high)[:size - start]
    return made


def drive(x, amount):
    return np.tanh(x * amount) / np.tanh(amount)


def clank(seconds=0.08, pitch=1.0, body=1.0):
    """Steel on steel."""
    f = pitch * np.array([1370, 2210, 3180, 4720, 6400])
    return modes(seconds, *[(a, 0.35 / (i + 1)**0.5, 0.012 * body) for i, a in enumerate(f)],
                 wobble=0.03) + 0.5 * noise(seconds, 1500, 9000) * decay(seconds, 0.004)


RNG = np.random.RandomState(1)

# Interface ------------------------------------------------------------------------------------


@sound("Interface/Click", level=0.45)
def click(_):
    return mix((0, 1, modes(0.05, (1900, 0.6, 0.006), (950, 0.5, 0.008))),
               (0, 0.25, noise(0.02, 2000, 9000) * decay(0.02, 0.002)))


@sound("Interface/Tick", level=0.4)
def tick(_):
    return modes(0.05, (2600, 0.7, 0.005), (3900, 0.3, 0.003), (700, 0.4, 0.006))


def bell(note, seconds=0.9, soft=0.16):
    f = 440 * 2**(note / 12)
    return modes(seconds, (f, 0.6, soft), (2 * f, 0.28, soft * 0.6), (3.01 * f, 0.12, soft * 0.4),
                 (5.4 * f, 0.05, soft * 0.2))


@sound("Interface/Reward", level=0.6)
def reward(_):
    return echo(mix(*[(i * 0.075, 1, bell(n, 0.75 - i * 0.07)) for i, n in enumerate((3, 7, 10, 15))]), 0.35, 7000,
                0.25)[:RATE]


@sound("Interface/LevelUp", level=0.65)
def level_up(_):
    return echo(
        mix(*[(i * 0.09, 1, bell(n, 0.7, 0.2)) for i, n in enumerate((-2, 5, 10))],
            (0, 0.5, sweep(0.3, 300, 900, 0.2) * decay(0.3, 0.08, 0.05))), 0.3, 6000, 0.25)[:RATE]


@sound("Interface/Message", level=0.5)
def message(_):
    return mix((0, 1, bell(7, 0.3, 0.06)), (0.08, 1, bell(12, 0.4, 0.08)))


@sound("Interface/Error", level=0.5)
def error(_):
    return mix((0, 1, bell(-5, 0.25, 0.05)), (0.1, 1, bell(-9, 0.35, 0.07)))


# Match ----------------------------------------------------------------------------------------


def brass(notes, seconds, bright=6500, attack=0.03):
    t, total = times(seconds), 0
    for note in notes:
        for detune in (-0.06, 0.05):
            f = 440 * 2**((note + detune) / 12)
            total = total + sum(np.sin(2 * np.pi * f * k * t + k) / k / (1 + (f * k / bright)**2) for k in range(1, 14))
    return total / len(notes) * np.minimum(t / attack, 1) * np.clip((seconds - t) / (seconds * 0.4), 0, 1) * 0.4


def drum(seconds=0.5, low=55):
    return mix((0, 1, sweep(seconds, 190, low, 0.03) * decay(seconds, 0.09)),
               (0, 0.35, noise(0.08, 200, 3500) * decay(0.08, 0.012)))


def sting(beats, chords, low=55):
    """Mixes drums at the `beats` with `chords` of (start, notes, seconds)."""
    return echo(
        mix(
            *[(at, 0.9, drum(low=low)) for at in beats],
            *[(at, 1, brass(notes, seconds)) for at, notes, seconds in chords],
            # Two octaves higher, for speakers without bass.
            *[(at, 0.9, brass([n + 24 for n in notes], seconds)) for at, notes, seconds in chords]),
        0.9,
        3500,
        0.25)


@sound("Match/Kill", level=0.55)
def kill(_):
    return mix((0, 1, modes(0.22, (880, 0.6, 0.03), (1320, 0.4, 0.035), (2640, 0.15, 0.02))),
               (0, 0.7, sweep(0.12, 260, 90) * decay(0.12, 0.02)))


@sound("Match/CtWin", level=0.75)
def ct_win(_):
    return sting((0, 0.18, 0.36, 0.9), [(0, (-21, -14), 0.2), (0.18, (-16, -9), 0.2), (0.36, (-14, -7, -2), 0.55),
                                        (0.9, (-21, -9, -5, -2, 3), 1.3)])


@sound("Match/TrWin", level=0.75)
def tr_win(_):
    return sting((0, 0.12, 0.24, 0.6, 0.72, 0.9), [(0, (-24, -17), 0.5), (0.6, (-21, -14, -9), 0.3),
                                                   (0.9, (-24, -17, -12, -9, -5), 1.4)], 48)


@sound("Match/BombPlanted", level=0.7)
def planted(_):
    return sting((0, 0.5), [(0, (-26, -25), 0.5), (0.5, (-26, -20, -13), 1.0)], 42)


@sound("Match/BombDefused", level=0.7)
def defused_call(_):
    made = sting((0, 0.4), [(0, (-14, -9), 0.4), (0.4, (-14, -7, -2, 2), 1.4)])
    return np.concatenate([made, np.zeros(RATE * 3)])[:int(2.5 * RATE)]


@sound("Match/Planting", level=0.5)
def planting(_):
    return mix(*[(i * 0.16, 1, bell(-2, 0.12, 0.03)) for i in range(3)])


@sound("Match/Defusing", level=0.5)
def defusing(_):
    return mix(*[(i * 0.16, 1, bell(5 - i * 2, 0.12, 0.03)) for i in range(3)])


# Player ---------------------------------------------------------------------------------------


def grains(seconds, count, low, high, half=0.003):
    """Gravel and sand: many tiny clicks."""
    layers = [(RNG.uniform(0, seconds)**1.3, RNG.uniform(0.2, 1), noise(0.012, low, high) * decay(0.012, half))
              for _ in range(count)]
    return mix(*layers)


def tread(surface, weight=1.0):
    """A footstep on a surface: heel, then sole."""
    if surface == "Stone":
        return mix((0, 0.8 * weight, noise(0.06, 120, 2200) * decay(0.06, 0.009)),
                   (0.012, 0.5, sweep(0.08, 170, 75) * decay(0.08, 0.014)),
                   (0.055, 0.45, noise(0.07, 400, 4200) * decay(0.07, 0.012, 0.004)),
                   (0.02, 0.22, grains(0.09, 14, 1800, 8000)))
    if surface == "Soft":
        return mix((0, 0.7 * weight, noise(0.10, 90, 900) * decay(0.10, 0.022, 0.006)),
                   (0.01, 0.5, grains(0.13, 46, 900, 5200)),
                   (0.07, 0.4, noise(0.09, 300, 2600) * decay(0.09, 0.018, 0.01)))
    if surface == "Wood":
        return mix((0, 1.0 * weight,
                    modes(0.16, (108, 0.7, 0.028), (196, 0.55, 0.022), (342, 0.4, 0.014), (610, 0.5, 0.012),
                          (1180, 0.4, 0.008), wobble=0.05)), (0, 1.8, noise(0.03, 700, 3800) * decay(0.03, 0.006)),
                   (0.062, 0.35, modes(0.1, (230, 0.5, 0.015), (480, 0.3, 0.010), wobble=0.05)))
    assert surface == "Metal", f"unknown surface: {surface}"
    return mix((0, 0.8 * weight,
                modes(0.3, (188, 0.5, 0.05), (421, 0.45, 0.045), (873, 0.3, 0.04), (1530, 0.22, 0.03),
                      (2680, 0.12, 0.02), wobble=0.04)), (0, 0.35, noise(0.03, 500, 6000) * decay(0.03, 0.005)),
               (0.06, 0.25, modes(0.15, (640, 0.4, 0.03), (1210, 0.3, 0.02), wobble=0.05)))


SURFACES = ("Stone", "Soft", "Wood", "Metal")


@sound("Player/Step", *[s + n for s in SURFACES for n in "1234"], level=0.5)
def footstep(which):
    return tread(which[:-1], RNG.uniform(0.85, 1.1))


@sound("Player/Land", *SURFACES, level=0.75)
def land(surface):
    return mix((0, 1.1, tread(surface, 1.4)), (0.022, 0.8, tread(surface, 1.2)),
               (0, 0.8, sweep(0.16, 150, 48) * decay(0.16, 0.03)), (0.05, 0.15, cloth(0.15)))


def cloth(seconds, low=500, high=5000):
    t = times(seconds)
    return noise(seconds, low, high) * np.sin(np.pi * t / seconds)**2


@sound("Player/Jump", level=0.4)
def jump(_):
    return mix((0, 0.7, cloth(0.2)), (0, 0.5, tread("Stone", 0.7)), (0.03, 0.25, clank(0.05, 0.6)))


@sound("Player/HitBody", 1, 2, level=0.7)
def hit_body(_):
    return mix((0, 1, sweep(0.14, 230, 70, 0.02) * decay(0.14, 0.025)),
               (0, 0.7, noise(0.07, 200, 2600) * decay(0.07, 0.010)), (0.01, 0.3, cloth(0.1)))


@sound("Player/CutBody", level=0.65)
def cut_body(_):
    return mix((0, 0.8, noise(0.12, 1500, 9000) * decay(0.12, 0.02, 0.01)),
               (0.02, 0.9, noise(0.10, 150, 1500) * decay(0.10, 0.016)))


@sound("Player/HitHead", "Helmet", "Bare", level=0.8)
def hit_head(kind):
    if kind == "Helmet":
        return mix((0, 1, modes(0.35, (1480, 0.6, 0.05), (2950, 0.5, 0.04), (4410, 0.25, 0.02), (740, 0.3, 0.03))),
                   (0, 0.6, noise(0.03, 800, 9000) * decay(0.03, 0.004)))
    return mix((0, 1, noise(0.06, 300, 3500) * decay(0.06, 0.007)),
               (0, 1, sweep(0.12, 420, 110, 0.012) * decay(0.12, 0.018)), (0.004, 0.4, modes(0.05, (1900, 0.5, 0.005))))


@sound("Player/Death", level=0.7)
def death(_):
    return mix((0, 0.6, cloth(0.4, 200, 2500)), (0.28, 1, tread("Soft", 1.5)),
               (0.30, 1, sweep(0.25, 110, 42) * decay(0.25, 0.05)), (0.42, 0.6, tread("Soft")),
               (0.40, 0.3, clank(0.08, 0.5)))


# Guns -----------------------------------------------------------------------------------------

# Name: (loudness of the crack, brightness, half-life of the body, thump, lowest tone, bolt, voice, bite). The
# voice is the frequency that distinguishes a gun from similar ones and that a phone's speaker can reproduce;
# the bite is the loudness of the voice.
GUNS = {
    "G22": (0.8, 5200, 0.014, 0.6, 90, 1.3, 1500, 1.0), "P350": (0.85, 4800, 0.018, 0.7, 85, 1.2, 1050, 1.0),
    "Deagle": (1.0, 4200, 0.034, 1.2, 58, 0.9, 720, 1.6), "UMP45": (0.6, 3600, 0.018, 0.9, 78, 1.0, 820, 1.1),
    "P90": (0.8, 6000, 0.010, 0.55, 100, 1.5, 2300, 1.0), "AKR": (1.0, 4300, 0.028, 1.1, 62, 0.8, 780, 1.5),
    "AKR12": (1.0, 4700, 0.022, 1.0, 66, 0.9, 1000, 1.4), "M4": (0.95, 5400, 0.020, 0.85, 74, 1.1, 1350, 1.4),
    "M16": (1.1, 5600, 0.026, 0.9, 72, 1.1, 1750, 1.4), "FAMAS": (0.95, 6100, 0.016, 0.8, 80, 1.25, 2500, 1.3),
    "AWM": (1.5, 4600, 0.060, 1.5, 44, 0.7, 900, 2.4), "M40": (1.4, 5200, 0.042, 1.2, 52, 0.8, 1500, 2.2),
    "SM1014": (1.0, 3000, 0.045, 1.5, 50, 0.7, 650, 2.2)
}


def shot(name):
    crack, bright, body, thump, low, bolt, voice, bite = GUNS[name]
    length = 0.12 + body * 5
    made = mix((0, 1.3 * crack, noise(0.03, 1200, 14000) * decay(0.03, 0.0022, 0.0002)),
               (0.0004, 1.3, noise(length, 180, bright, -2) * decay(length, body, 0.0004)),
               (0.0008, bite, noise(length, voice * 0.8, voice * 1.3) * decay(length, body * 1.2, 0.0004)),
               (0, 1.0 * thump, sweep(length, low * 4.5, low, 0.014) * decay(length, body * 1.6, 0.0006)))
    made = drive(made, 2.6)
    return mix((0, 1, made), (0.035, 0.10, clank(0.06, bolt)), (0.060, 0.07, clank(0.05, bolt * 1.2)))


@sound("Guns/", *GUNS, level=0.95)
def own_shot(name):
    made = shot(name)
    return echo(made, 0.35 + 6 * GUNS[name][2], 2600, 0.20)


@sound("Guns/Tail", "Small", "Large", level=0.5)
def tail(size):
    """The echo when a burst ends."""
    seconds = 1.1 if size == "Small" else 1.8
    t = times(seconds)
    made = band_pass(noise(seconds, 70, 2200, -3) * 0.5**(t / (seconds / 6)) * np.minimum(t / 0.03, 1), 0, 2600)
    return mix((0, 1, made), (0.19, 0.45, made[:int(0.8 * len(made))]), (0.34, 0.25, made[:len(made) // 2]))


@sound("Guns/*Other", *GUNS, level=0.9)
def far_shot(name):
    made = band_pass(shot(name), 40, 3200, 2)
    return echo(made, 0.6 + 8 * GUNS[name][2], 1700, 0.34, early=((0.07, 0.22), (0.13, 0.14)))


@sound("Guns/Critical", level=0.4)
def critical(_):
    """The ring of a magazine that is running empty."""
    return modes(0.16, (3150, 0.5, 0.025), (4730, 0.35, 0.020), (6120, 0.2, 0.012))


@sound("Guns/*Shells", "Pistol", "Rifle", "Shotgun", level=0.3)
def shells(kind):
    pitch = {"Pistol": 1.25, "Rifle": 1.0, "Shotgun": 0.45}[kind]
    ring = lambda: modes(0.14, (3400 * pitch, 0.5, 0.016), (5100 * pitch, 0.4, 0.012),
                         (7300 * pitch, 0.2, 0.007), wobble=0.04)
    return mix((0, 0.8, ring()), (0.11, 0.5, ring()), (0.17, 0.3, ring()), (0.21, 0.2, ring()))


@sound("Guns/Scope", "Up", "Down", level=0.35)
def scope(way):
    return mix((0, 0.5, cloth(0.12, 800, 5000)), (0.06 if way == "Up" else 0.02, 0.8, clank(0.05, 1.3)))


# Handling -------------------------------------------------------------------------------------

HANDLING = {
    "MagazineOut": [(0, 0.5, "clank", 0.9), (0.05, 0.6, "slide", 0.10)], "MagazineThrow": [(0, 0.4, "cloth", 0.16),
                                                                                           (0.12, 0.4, "clank", 0.5)],
    "MagazineAttachHand": [(0, 0.6, "cloth", 0.14), (0.07, 0.3, "clank", 0.8)], "MagazineIn": [
        (0, 0.5, "slide", 0.07), (0.06, 1.0, "clank", 0.75), (0.065, 0.6, "knock", 0)
    ], "GunLock1": [(0, 0.7, "clank", 0.95), (0.035, 0.4, "slide", 0.05),
                    (0.085, 0.9, "clank", 0.8)], "GunLock2": [(0, 0.6, "slide", 0.07), (0.08, 1.0, "clank", 0.7),
                                                              (0.085, 0.5, "knock", 0)],
    "GunLock3": [(0, 0.9, "clank", 1.05), (0.03, 0.6, "slide", 0.12)], "GunLock4": [(0, 0.5, "slide", 0.11),
                                                                                    (0.11, 1.0, "clank", 0.8),
                                                                                    (0.14, 0.5, "clank", 1.2)],
    "ShellIn": [(0, 0.5, "slide", 0.05), (0.05, 0.9, "clank", 1.15),
                (0.05, 0.4, "knock", 0)], "Deploy": [(0, 0.6, "cloth", 0.2), (0.12, 0.6, "clank", 0.7),
                                                     (0.2, 0.4, "clank", 1.0)], "Take": [(0, 0.7, "cloth", 0.14),
                                                                                         (0.08, 0.6, "clank", 0.8)]
}


@sound("Weapons/", *HANDLING, level=0.55)
def handle(name):
    layers = []
    for at, gain, kind, value in HANDLING[name]:
        x = {
            "clank": lambda: clank(0.09, value), "slide": lambda: band_pass(cloth(value, 1200, 8000), 900),
            "cloth": lambda: cloth(value, 300, 4000), "knock": lambda: sweep(0.06, 260, 120) * decay(0.06, 0.010)
        }[kind]()
        layers.append((at, gain, x))
    return mix(*layers)


@sound("Weapons/Drop", *SURFACES, level=0.7)
def drop(surface):
    return mix((0, 1, tread(surface, 1.2)), (0.005, 0.9, clank(0.14, 0.55, 2)), (0.13, 0.5, clank(0.1, 0.7)),
               (0.14, 0.4, tread(surface, 0.6)))


@sound("Knives/Swing", 1, 2, level=0.45)
def swing(_):
    t = times(0.24)
    return sum(
        noise(0.24, f * 0.7, f * 1.4) * np.exp(-((t - 0.06 - i * 0.03) / 0.035)**2)
        for i, f in enumerate((700, 1300, 2200)))


@sound("Knives/Deploy", level=0.45)
def draw_knife(_):
    t = times(0.32)
    ring = modes(0.32, (4150, 0.4, 0.06), (6230, 0.25, 0.05), (8900, 0.12, 0.03))
    return mix((0, 0.8, noise(0.16, 2500, 11000) * np.sin(np.pi * times(0.16) / 0.16)),
               (0.11, 0.6, ring * np.minimum(t / 0.01, 1)))


# Bomb -----------------------------------------------------------------------------------------


@sound("Bomb/Plant", level=0.5)
def plant(_):
    keys = [(i * 0.21 + 0.15, 1, bell(n, 0.1, 0.03)) for i, n in enumerate((15, 15, 12, 17, 14, 19, 15, 22))]
    return mix((0, 0.7, clank(0.08, 0.6)), *keys, (2.0, 0.7, clank(0.08, 0.8)))


@sound("Bomb/Defuse", level=0.5)
def defuse(_):
    return mix((0, 0.7, cloth(0.2)), (0.2, 0.7, clank(0.07, 0.9)), (0.6, 0.6, clank(0.05, 1.4)),
               (0.9, 0.5, cloth(0.15)), (1.15, 0.8, clank(0.05, 1.6)))


@sound("Bomb/Beep", level=0.6)
def beep(_):
    t = times(0.11)
    return np.sin(2 * np.pi * 1960 * t) * np.clip(np.minimum(t / 0.003, (0.11 - t) / 0.01), 0, 1) * 0.8 + 0.2 * np.sin(
        2 * np.pi * 3920 * t) * decay(0.11, 0.02)


@sound("Bomb/Final", level=0.65)
def final(_):
    t = times(1.5)
    return np.sin(2 * np.pi * np.cumsum(1400 + 1100 * (t / 1.5)**2) /
                  RATE) * (0.6 + 0.4 * np.sign(np.sin(2 * np.pi * np.cumsum(10 + 30 * t) / RATE)))


@sound("Bomb/Defused", level=0.6)
def defused(_):
    return mix((0, 1, bell(10, 0.3, 0.06)), (0.12, 1, bell(5, 0.3, 0.06)), (0.24, 1, bell(-2, 0.6, 0.12)),
               (0, 0.6, clank(0.08, 0.8)))


@sound("Bomb/Detonated", level=0.98)
def detonated(_):
    t = times(2.2)
    made = mix((0, 2, noise(0.06, 800, 12000) * decay(0.06, 0.006, 0.0003)),
               (0, 2.2, noise(2.2, 30, 1400, -4) * decay(2.2, 0.20, 0.002)),
               (0, 3.4, noise(2.2, 600, 4000, -1) * decay(2.2, 0.16, 0.002)),
               (0, 2.2, sweep(2.2, 130, 30, 0.12) * decay(2.2, 0.26)), (0.2, 0.25, grains(1.6, 90, 700, 5000, 0.006)))
    return echo(drive(made, 2.2), 2.0, 1200, 0.35)


# Effects --------------------------------------------------------------------------------------


@sound("Effects/Whiz", 1, 2, 3, level=0.6)
def whiz(which):
    t = times(0.22)
    tone = np.sin(2 * np.pi * np.cumsum(
        (2600, 3100, 2200)[which - 1] * (1 - 0.5 / (1 + np.exp(-(t - 0.08) * 60)))) / RATE)
    return (0.35 * tone + noise(0.22, 1800, 9000)) * np.exp(-(
        (t - 0.08) / 0.035)**2) + 0.6 * noise(0.22, 2500, 12000) * decay(0.22, 0.003, 0.0003)


@sound("Effects/Focus", level=0.4)
def focus(_):
    t = times(0.5)
    return noise(0.5, 200, 2400) * np.sin(np.pi * t / 0.5)**2 + 0.2 * sweep(0.5, 500, 140, 0.2) * np.sin(
        np.pi * t / 0.5)


IMPACTS = {
    "Stone": lambda: mix((0, 1, noise(0.05, 500, 7000) * decay(0.05, 0.005)),
                         (0.01, 0.5, grains(0.16, 26, 1500, 7000))),
    "Soft": lambda: mix((0, 1, noise(0.08, 120, 1300) * decay(0.08, 0.013)), (0.01, 0.3, grains(0.1, 20, 900, 4000))),
    "Wood": lambda: mix((0, 1, modes(0.12, (260, 0.6, 0.014), (540, 0.5, 0.010),
                                     (980, 0.3, 0.006))), (0, 0.8, noise(0.04, 500, 6000) * decay(0.04, 0.004)),
                        (0.02, 0.25, grains(0.1, 12, 1200, 6000))), "ThinMetal": lambda: mix(
                            (0, 1, modes(0.3, (620, 0.4, 0.05), (1190, 0.4, 0.04), (2270, 0.3, 0.03),
                                         (3900, 0.2, 0.02))), (0, 0.8, noise(0.03, 900, 9000) * decay(0.03, 0.003))),
    "Metal": lambda: mix((0, 1, modes(0.45, (1650, 0.5, 0.07), (3020, 0.45, 0.06), (4980, 0.3, 0.04),
                                      (7100, 0.15, 0.02))),
                         (0, 0.9, noise(0.03, 1500, 12000) * decay(0.03, 0.002))), "Glass": lambda: mix(
                             (0, 1, noise(0.05, 2500, 13000) * decay(0.05, 0.006)), *[(RNG.uniform(
                                 0.01, 0.3), RNG.uniform(0.1, 0.5), modes(0.12, (RNG.uniform(3000, 8000), 0.6, 0.014)))
                                                                                      for _ in range(16)])
}


@sound("Effects/BulletImpact", *IMPACTS, level=0.6)
def bullet_impact(surface):
    return IMPACTS[surface]()


@sound("Effects/KnifeImpact", *[s for s in SURFACES if s in IMPACTS], level=0.5)
def knife_impact(surface):
    return mix((0, 0.7, IMPACTS[surface]()), (0, 0.5, modes(0.2, (3900, 0.5, 0.03), (5800, 0.3, 0.02))))


# Ambience: loops ------------------------------------------------------------------------------

LOOPS = (19, 23, 29)  # seconds: loops that play together rarely line up the same way


def waves(seconds, *turns):
    """Returns a slow swell that fits the loop."""
    t = times(seconds) / seconds
    return sum(a * np.sin(2 * np.pi * n * t + p) for n, a, p in turns)


@sound("Ambience/LevelSandstone", 0, 1, 2, level=0.35, loop=True, rate=16000)
def wind(which):
    seconds = LOOPS[which]
    swell = 0.6 + waves(seconds, (2, 0.2, 0), (5, 0.15, 1 + which), (11, 0.08, 2))
    high = (500, 750, 1100)[which]
    whistle = noise(seconds, high * 0.9, high * 1.2) * (0.5 + waves(seconds, (4, 0.3, 2), (7, 0.2, which)))**2 * 0.25
    return noise(seconds, 60, high, -3) * swell + whistle


@sound("Ambience/LevelDefault", 0, 1, 2, level=0.35, loop=True, rate=16000)
def sea(which):
    seconds = LOOPS[which]
    swell = np.clip(0.35 + waves(seconds, (4, 0.35, which), (7, 0.2, 2 * which)), 0.05, 2)**1.5
    return noise(seconds, 70, 1400 + 500 * which, -2) * swell + 0.35 * noise(seconds, 50, 220, -3)


def mix_loop(seconds, layers):
    """Mixes sounds into a loop. What extends beyond its end continues at its start."""
    total = np.zeros(int(seconds * RATE))
    for at, gain, x in layers:
        index = (int(at * RATE) + np.arange(len(x))) % len(total)
        np.add.at(total, index, gain * x)
    return total


def chirp():
    base, seconds = RNG.uniform(2400, 4600), RNG.uniform(0.05, 0.14)
    t = times(seconds)
    f = base * (1 + 0.25 * np.sin(2 * np.pi * RNG.uniform(6, 18) * t) * RNG.choice((-1, 1)))
    return np.sin(2 * np.pi * np.cumsum(f) / RATE) * np.sin(np.pi * t / seconds)**1.5


@sound("Ambience/Birds", level=0.35, loop=True, rate=16000)
def birds(_):
    layers = []
    for _ in range(30):
        start, gain = RNG.uniform(0, 31), RNG.uniform(0.15, 0.8)
        layers += [(start + i * RNG.uniform(0.09, 0.17), gain, chirp()) for i in range(RNG.randint(2, 7))]
    return mix_loop(31, layers)


@sound("Ambience/Pigeon", level=0.35, loop=True, rate=16000)
def pigeon(_):

    def coo(seconds, f):
        t = times(seconds)
        tone = np.sin(2 * np.pi * np.cumsum(f * (1 + 0.08 * np.sin(np.pi * t / seconds))) / RATE)
        return (tone + 0.2 * tone**3) * np.sin(np.pi * t / seconds) * (1 + 0.35 * np.sin(2 * np.pi * 24 * t))

    return mix_loop(8, [(b + a, g, coo(s, f)) for b in (0.5, 4.1)
                        for a, s, f, g in ((0, 0.3, 420, 0.6), (0.36, 0.6, 460, 1), (1.05, 0.35, 400, 0.6))])


@sound("Ambience/GarbageFlies", level=0.25, loop=True)
def flies(_):
    seconds = 6
    total = 0
    for i, f in enumerate((196, 221, 239)):
        pitch = f * (1 + 0.06 * waves(seconds, (2 + i, 0.6, i), (7, 0.4, 2 * i)))
        phase = np.cumsum(pitch) / RATE
        phase *= np.round(phase[-1]) / phase[-1]
        buzz = sum(np.sin(2 * np.pi * k * phase) / k for k in range(1, 9))
        total = total + buzz * np.clip(waves(seconds, (1 + i, 0.6, i * 2), (3, 0.4, i)), 0, 1)
    return total


@sound("Ambience/Clock", level=0.3, loop=True)
def wall_clock(_):
    return mix_loop(2, [(0.1, 1, modes(0.06, (1700, 0.5, 0.006), (3100, 0.3, 0.004))),
                        (1.1, 0.8, modes(0.06, (1450, 0.5, 0.006), (2700, 0.3, 0.004)))])


@sound("Ambience/RoomRadio", level=0.3, loop=True, rate=16000)
def radio(_):
    """An old tune through a small speaker."""
    beat, layers = 0.42, []
    for bar, chord in enumerate(((0, 4, 7), (-3, 0, 4), (-7, -3, 0), (-5, -1, 2)) * 2):
        for i in range(4):
            at = (bar * 4 + i) * beat
            layers.append((at, 0.5, bell(chord[0] - 24, 0.5, 0.1)))
            if i % 2:
                layers += [(at, 0.25, bell(n - 12, 0.3, 0.05)) for n in chord]
        for i, n in enumerate(RNG.choice(chord, 3)):
            layers.append(((bar * 4 + i * 1.33) * beat, 0.5, bell(n, 0.6, 0.1)))
    made = mix_loop(32 * beat, layers)
    twice = np.tile(drive(made, 1.5), 2)  # the second repetition has no seam
    return band_pass(twice, 350, 2800)[len(made):] + 0.02 * noise(32 * beat, 500, 4000)[:len(made)]


@sound("Ambience/Building", level=0.3, loop=True, rate=16000)
def building(_):
    seconds = 8
    t = times(seconds)
    return noise(seconds, 60, 420, -3) + 0.25 * np.sin(
        2 * np.pi * 100 * t) * (1 + 0.3 * waves(seconds, (3, 1, 0))) + 0.1 * np.sin(2 * np.pi * 150 * t)


def save(name, x, rate, level, loop):
    if rate != RATE:
        count = int(len(x) * rate / RATE)
        x = np.fft.irfft(np.fft.rfft(x)[:count // 2 + 1], count)
    x = x / np.abs(x).max() * level
    if not loop:
        loud = np.nonzero(np.abs(x) > 0.0012)[0]
        x = x[:loud[-1] + 1] if name != "Match/BombDefused" else x
        fade = min(len(x), rate // 100)
        x[-fade:] *= np.linspace(1, 0, fade)
    with wave.open(asset(f"Sounds/{name}.wav"), "wb") as file:
        file.setnchannels(1), file.setsampwidth(2), file.setframerate(rate)
        file.writeframes((x * 32767).astype("<i2").tobytes())


if __name__ == "__main__":
    chosen = arguments()
    for name, (make, variation, rate, level, loop) in SOUNDS.items():
        if chosen and not any(c in name for c in chosen):
            continue
        RNG.seed(sum(name.encode()))
        save(name, make(variation), rate, level, loop)
    print(len(SOUNDS), "sounds")

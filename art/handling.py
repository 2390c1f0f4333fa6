"""How weapons are held, fired and reloaded: clips of the arms, and of the weapons' moving parts.

The positions in PLACE are relative to Spine2. In the right hand, a weapon is at HOLD (the bomb at BOMB_HOLD),
rotated by (0, 90, 90) degrees.
"""
import numpy as np

import clips
import kit
import weapons
from rig import OFFSET, Pose, swing

HOLD = np.array([0.085, -0.035, 0.0])
BOMB_HOLD = np.array([0.06, -0.13, 0.07])
KEYS = np.array([-0.01, 0.075, 0.05])  # left wrist with its fingers on the bomb's keys, in the bomb's frame
FIST = np.array([[0, 1, 0], [0, 0, 1], [1, 0, 0]], float)  # the right hand's rotation in the weapon's frame
ARMS = [side + bone for side in ("Left", "Right") for bone in ("Shoulder", "Upperarm", "Forearm", "Hand", "Thumb0")]
KINDS = {
    "Pistol": ("G22", "P350"), "Heavy": ("Deagle", ), "Smg": ("UMP45", "P90"),
    "Rifle": ("AKR", "AKR12", "M4", "M16", "FAMAS"), "Sniper": ("AWM", "M40"), "Shotgun": ("SM1014", ),
    "Knife": ("Knife", "KnifeKarambit"), "Bomb": ("Bomb", )
}
PLACE = {
    "Pistol": (0.075, 0.170, 0.38), "Heavy": (0.075, 0.165, 0.38), "Knife": (0.15, 0.195, 0.34),
    "Bomb": (0.03, 0.225, 0.46)
}
LOWER = {"FAMAS": 0.035, "AWM": 0.025, "M40": 0.02, "P90": 0.015}  # tall weapons would block the view
DRAW_SECONDS = {
    "Pistol": 0.45, "Heavy": 0.6, "Smg": 0.6, "Rifle": 0.75, "Sniper": 1.0, "Shotgun": 0.8, "Knife": 0.4, "Bomb": 0.6
}
RELOAD_SECONDS = {
    "G22": 2.0, "P350": 2.1, "Deagle": 2.2, "UMP45": 2.6, "P90": 3.0, "AKR": 2.5, "AKR12": 2.5, "M4": 2.7, "M16": 2.8,
    "FAMAS": 2.9, "AWM": 3.3, "M40": 2.9, "SM1014": 0.4
}


class Grip:
    """How one weapon is held."""

    def __init__(self, name):
        self.name = name
        self.kind = next(kind for kind, names in KINDS.items() if name in names)
        gun = weapons.build(name)
        self.hold = BOMB_HOLD if self.kind == "Bomb" else HOLD
        self.rest = np.array(PLACE.get(self.kind, (0.095, 0.178, 0.29)))
        self.rest[1] -= LOWER.get(name, 0)
        self.bend = 110 if self.kind in ("Pistol", "Heavy") else 50  # one hand is wrapped around the other
        self.left = gun.left and np.array([0, gun.left[1], min(gun.left[0], 0.20)])
        self.magazine = self._magazine(gun)

    def _magazine(self, gun):
        if "Magazine1" not in gun.groups:
            return np.array([0, -0.02, 0.08])
        group = gun.groups.index("Magazine1")
        points = np.array([(-v.co.x, v.co.z, -v.co.y) for v in gun.mesh.verts if group in v[gun.deform]])
        return np.array([0, points[:, 1].min() + 0.05, points[:, 2].mean()])

    def pose(self, pose=None, move=(0, 0, 0), tilt=(0, 0, 0), left=None, left_turn=None, place=None, bend=None):
        """Returns a pose that holds the weapon.

        `move` and `tilt` are relative to the weapon's rest position. `left` puts the left hand elsewhere, in
        the weapon's frame; for the bomb, see `keys` in `_carry`. If the left wrist would bend by more than
        `bend` degrees, by default `self.bend`, the hand turns with the forearm.
        """
        pose = pose.copy() if pose else Pose()
        spine, chest = pose.world("Spine2")
        pose.set("LeftShoulder", 0, 22, 4).set("RightShoulder", 0, -8, 2)
        aim = spine @ kit.turn(*tilt) @ kit.turn(-24 if self.kind == "Bomb" else 0)
        weapon = chest + spine @ ((self.rest if place is None else np.asarray(place)) + np.asarray(move, float))
        if self.kind == "Bomb":
            return self._carry(pose, spine, aim, weapon, left)
        grip = aim @ FIST
        pose.reach("RightUpperarm", "RightForearm", "RightHand", weapon - grip @ self.hold, spine @ (0.55, -1, -0.25),
                   grip)
        if self.left is None and left is None:  # knives: the left hand is on guard
            guard = spine @ kit.turn(-60, 30, 60)
            return pose.reach("LeftUpperarm", "LeftForearm", "LeftHand", chest + spine @ (-0.10, 0.02, 0.30),
                              spine @ (-0.7, -1, 0), guard)
        spot = self.left if left is None else np.asarray(left, float)
        if self.kind in ("Pistol", "Heavy") and left is None:
            palm = aim @ kit.turn(0, -28, 0) @ np.array([[0, -1, 0], [0, 0, 1], [-1, 0, 0]],
                                                        float)  # wrapped around the other hand
            spot = spot + (-0.020, -0.02, 0.018)
        else:
            palm = aim @ kit.turn(0, 0, 180 - 35) @ kit.turn(0, 12, 0) if left_turn is None else aim @ left_turn
        axis = OFFSET["LeftHand"] / np.linalg.norm(OFFSET["LeftHand"])
        for _ in range(6):
            pose.reach("LeftUpperarm", "LeftForearm", "LeftHand", weapon + aim @ spot - palm @ (HOLD * (-1, 1, 1)),
                       spine @ (-0.6, -1, 0.05), palm)
            forearm, hand = pose.world("LeftForearm")[0] @ axis, palm @ axis
            palm = swing(hand, forearm, self.bend if bend is None else bend) @ palm
        return pose

    def _carry(self, pose, spine, aim, weapon, keys=None):
        """Puts a hand on each side of the bomb.

        `keys` moves the left hand from there (0) to the keypad (1), and slightly further to press a key.
        """
        right, left = aim @ FIST, np.array([[0, -1, 0], [0, 0, 1], [-1, 0, 0]], float)
        pose.reach("RightUpperarm", "RightForearm", "RightHand", weapon - right @ self.hold, spine @ (0.8, -1, -0.2),
                   right)
        wrist = -left @ (self.hold * (-1, 1, 1))
        if keys is not None:
            wrist = wrist + (KEYS - wrist) * min(keys, 1) + (0, 0.10 * np.sin(np.pi * min(keys, 1)) - max(keys - 1, 0),
                                                             0)
            left = kit.turn(35 * min(keys, 1), 25 * min(keys, 1), -75 * min(keys, 1)) @ left
        return pose.reach("LeftUpperarm", "LeftForearm", "LeftHand", weapon + aim @ wrist, spine @ (-0.8, -1, -0.2),
                          aim @ left)

    def weapon_frame(self, pose):
        """Returns the rotation and position of the weapon in a pose."""
        rotation, place = pose.world("RightHand")
        return rotation @ FIST.T, place + rotation @ self.hold


def keyed(keys, count=14):
    """Returns `count` samples of the keyframes (time, values), with easing between them."""
    times = [k[0] for k in keys]
    values = np.array([np.hstack([np.asarray(v, float).ravel() for v in k[1:]]) for k in keys])
    samples = []
    for t in np.linspace(0, 1, count):
        i = min(np.searchsorted(times, t, "right") - 1, len(keys) - 2)
        u = (t - times[i]) / (times[i + 1] - times[i])
        samples.append(values[i] + (values[i + 1] - values[i]) * u * u * (3 - 2 * u))
    return samples


def moves(grip, seconds, *keys, count=14):
    """Returns a clip from keyframes (time, move, tilt)."""
    return seconds, [grip.pose(move=v[:3], tilt=v[3:6]) for v in keyed(keys, count)]


def reload(grip):
    """Returns a clip that tilts the weapon, swaps its magazine at the belt, and works the bolt."""
    hold = np.asarray(grip.left)
    if grip.kind in ("Pistol", "Heavy"):
        hold = hold + (-0.03, -0.03, 0.02)
    belt, bolt = np.array([-0.14, -0.42, -0.10]), np.array([-0.02, 0.085, 0.0])
    aside = np.array([-0.13, 0.02, 0.04])  # around the weapon, not through it
    top = grip.magazine[1] > 0.05  # the magazine is on top of the weapon
    out = np.array([0, 0.04 if top else -0.08, 0])

    def near(move, tilt):
        """Holds the weapon close to the eyes, or lower and farther away if the arm would fill the view."""
        return ((move[0], move[1] - 0.13, move[2] + 0.10), (tilt[0] * 0.2, tilt[1], 8)) if top else (move, tilt)

    still, up_close = ((0, 0, 0), (0, 0, 0)), near((-0.03, 0.055, 0.02), (-20, -8, -24))
    keys = [(0, *still, hold, 0), (0.12, *up_close, hold, 0), (0.22, *up_close, grip.magazine, 1),
            (0.28, *up_close, grip.magazine + out, 1), (0.42, *near((-0.02, 0.04, 0.01), (-16, -6, -20)), belt, 1),
            (0.60, *up_close, grip.magazine + out, 1),
            (0.69, *near((-0.03, 0.065, 0.02), (-23, -8, -25)), grip.magazine, 1),
            (0.76, *near((-0.02, 0.04, 0.01), (-14, -4, -14)), grip.magazine, 1),
            (0.80, (-0.02, 0.025, 0), (-10, -2, 4), aside, 1), (0.85, (-0.02, 0.01, 0), (-6, 0, 18), bolt, 1),
            (0.89, (-0.02, 0.01, -0.02), (-5, 0, 18), bolt - (0, 0, 0.06), 1),
            (0.94, (-0.01, 0.005, -0.01), (-3, 0, 9), aside, 0.5), (1, *still, hold, 0)]
    # Turns the left hand from below the weapon (0) to a fist that grasps upwards or, if the magazine is on
    # top, to a hand on top of it (1).
    turned = lambda up: kit.turn(0, 0, 145 - 45 * up) @ kit.turn(0, 12 * (1 - up), 0)
    if top:
        turned = lambda up: kit.turn(0, 0, 145 * (1 - up)) @ kit.turn(0, 12 + 128 * up, 0)
    poses = [
        grip.pose(move=v[:3], tilt=v[3:6], left=v[6:9], left_turn=turned(v[9]),
                  bend=grip.bend + (55 - grip.bend) * v[9]) for v in keyed(keys, 40)
    ]
    poses[0] = poses[-1] = grip.pose()
    return RELOAD_SECONDS[grip.name], poses


def plant(grip):
    """Returns a clip that types the code, in sync with its sound, and puts the bomb down."""
    still, near = ((0, 0, 0), (0, 0, 0)), ((0.02, -0.09, 0.07), (-16, 0, 0))
    keys = [(0, *still, 0), (0.13, *near, 1)]
    for i in range(8):
        at = (0.1 * 3.2 + 0.15 + i * 0.21) / 3.2
        keys += [(at, *near, 1.03), (at + 0.03, *near, 1)]
    keys += [(0.76, *near, 0), (1, (0, -0.34, 0.02), (24, 0, 0), 0)]
    return 3.2, [grip.pose(move=v[:3], tilt=v[3:6], left=v[6]) for v in keyed(keys, 97)]


def arm_clips(name):
    """Returns {name of a state in the animator's second layer: clip}."""
    grip = Grip(name)
    still = (0, 0, 0), (0, 0, 0)
    kind, made = grip.kind, {}
    made["Idle"] = moves(grip, 2, (0, *still), (0.5, (0, -0.004, 0.001), (0.5, 0, 0)), (1, *still), count=9)
    made["Take"] = moves(grip, DRAW_SECONDS[kind], (0, (0.02, -0.34, -0.06), (48, -10, 10)),
                         (0.65, (0, 0.012, 0.005), (-3, 0, -2)), (1, *still))
    if kind == "Knife":
        made["Fire"] = moves(grip, 0.4, (0, *still), (0.2, (0.10, 0.10, 0.02), (-10, 40, -20)),
                             (0.45, (-0.24, 0.04, 0.22), (30, -45, 30)), (1, *still))
        made["Alt"] = moves(grip, 0.4, (0, *still), (0.22, (0.02, 0.06, -0.08), (-25, 0, 0)),
                            (0.48, (-0.10, 0.08, 0.32), (70, -10, 0)), (1, *still))
        made["Aim"] = moves(grip, 2.2, (0, *still), (0.25, (-0.08, 0.10, 0.04), (0, -50, 40)),
                            (0.6, (-0.08, 0.10, 0.04), (0, 60, -40)), (1, *still), count=20)
    elif kind == "Bomb":
        made["Alt"] = plant(grip)
    else:
        kick = {
            "Pistol": (0.022, 7), "Heavy": (0.045, 14), "Smg": (0.014, 2), "Rifle": (0.022, 2.5), "Sniper": (0.06, 6),
            "Shotgun": (0.055, 7)
        }[kind]
        length = 1.2 if kind == "Sniper" else 0.2
        made["Fire"] = moves(grip, length, (0, *still),
                             (0.16 if length < 1 else 0.05, (0, 0.004, -kick[0]), (-kick[1], 0, 0)),
                             (0.6 if length < 1 else 0.25, (0, 0, -kick[0] * 0.15), (0.5, 0, 0)), (1, *still),
                             count=16 if length > 1 else 9)
        eye = np.array([0, 0.33 - 0.122, 0.05 + 0.17]) - grip.rest
        made["AimIn"] = moves(grip, 0.22, (0, *still), (1, eye, (0, 0, 0)), count=7)
        made["Aim"] = moves(grip, 1, (0, eye, (0, 0, 0)), (1, eye, (0, 0, 0)), count=2)
        made["AimOut"] = moves(grip, 0.18, (0, eye, (0, 0, 0)), (1, *still), count=7)
        if kind == "Shotgun":
            port = (-0.03, 0.06, 0.0), (-18, -6, -28)
            made["Reload"] = moves(grip, 0.4, (0, *still), (1, *port), count=7)
            under, belt = np.array([0, -0.01, 0.08]), np.array([-0.12, -0.30, 0.0])
            up = kit.turn(0, 0, 180 - 80)
            made["Alt"] = 0.55, [
                grip.pose(move=port[0], tilt=port[1], left=v, left_turn=up, bend=55)
                for v in keyed([(0, under), (0.35, belt), (0.7, under -
                                                           (0, 0.02, 0.02)), (0.85, under +
                                                                              (0, 0, 0.03)), (1, under)], 14)
            ]
        else:
            made["Reload"] = reload(grip)
    return {f"{state}_{name}": clip for state, clip in made.items()}


def part_clips(kind, top=False):
    """Returns the clips of a weapon's moving parts: {state: (seconds, times, {part: positions})}.

    `top` means that its magazine is on top.
    """
    slide = {"Pistol": 0.034, "Heavy": 0.042, "Smg": 0.05, "Rifle": 0.055, "Sniper": 0.07, "Shotgun": 0.06}[kind]
    name = KINDS[kind][0]
    still = [(0, 0, 0)] * 2
    rest = {"Gunlock1": still, "Magazine1": still, "Magazine2": still}
    lock = "Gunlock2" if kind == "Sniper" else "Gunlock1"
    if kind == "Sniper":
        rest["Gunlock2"] = still
    made = {
        state: (seconds, [0, 1], rest)
        for state, seconds in (("Idle", 2), ("AimIn", 0.22), ("Aim", 1), ("AimOut", 0.18))
    }
    pull = [(0, 0, 0), (0, 0, 0), (0, 0, -slide), (0, 0, 0), (0, 0, 0)]
    made["Fire"] = (1.2, [0, 0.35, 0.55, 0.75, 1],
                    {**rest, lock: pull}) if kind == "Sniper" else (0.2, [0, 0.05, 0.3, 0.6, 1], {**rest, lock: pull})
    made["Take"] = DRAW_SECONDS[kind], [0, 0.55, 0.68, 0.78, 1], {**rest, lock: pull}
    drop = [(0, 0, 0), (0, 0, 0), (0, -0.12, -0.01), (0, -0.5, -0.05), (0, 0, 0), (0, 0, 0)]
    bring = [(-0.14, -0.35, -0.12), (-0.14, -0.35, -0.12), (0, -0.09, 0), (0, 0, 0), (0, 0, 0)]
    if top:
        drop = [(0, 0, 0), (0, 0, 0), (-0.02, 0.04, 0), (-0.25, -0.30, -0.08), (0, 0, 0), (0, 0, 0)]
        bring = [(-0.25, -0.30, -0.08), (-0.25, -0.30, -0.08), (-0.02, 0.04, 0), (0, 0, 0), (0, 0, 0)]
    times = [0, 0.22, 0.28, 0.42, 0.44, 0.6, 0.69, 0.84, 0.89, 0.93, 1]

    def at(keys, values):
        return [[np.interp(t, keys, [v[a] for v in values]) for a in range(3)] for t in times]

    made["Reload"] = (RELOAD_SECONDS[name], times, {
        **rest, lock: at([0, 0.84, 0.89, 0.93, 1], pull), "Magazine1": at([0, 0.22, 0.28, 0.42, 0.44, 1], drop),
        "Magazine2": at([0, 0.42, 0.6, 0.69, 1], bring)
    })
    made["Alt"] = 0.55, [0, 1], rest
    return made


def write_parts(kind, name=None):
    """Writes the clips of a class of weapons, or those of weapon `name`, whose magazine is on top."""
    file = kit.Glb()
    root = file.node("Lod0")
    nodes = {part: file.node(part, root) for part in ("Gunlock1", "Gunlock2", "Magazine1", "Magazine2")}
    for state, (seconds, times, tracks) in part_clips(kind, bool(name)).items():
        places = {
            nodes[part]: values if len(values) == len(times) else [values[0]] * len(times)
            for part, values in tracks.items()
        }
        file.animation(state, np.array(times) * seconds, {}, places)
    file.save(f"Weapons/Clips/{name or kind}.glb")


if __name__ == "__main__":
    every = {}
    for kind, names in KINDS.items():
        for name in names:
            every.update(arm_clips(name))
        if kind not in ("Knife", "Bomb"):
            write_parts(kind)
    write_parts("Smg", "P90")
    clips.write(every, "Player/WeaponClips.glb", ARMS)
    print(len(every), "clips")

"""The soldiers' animation clips: standing, running, crouching, jumping and turning."""
import numpy as np

import kit
import rig
from rig import Pose

FRAMES = 16  # steps of a moving clip; the engine interpolates between their poses
SPEED = 5.0  # metres per second at which the running clips play at their normal rate
SIDESTEP = 0.8  # length of a sideways step, relative to a forward one


def carry(pose, low=0.0):
    """Puts both hands in front of the body, as if holding a rifle."""
    spine, chest = pose.world("Spine2")
    place = chest + spine @ np.array([0.10, -0.02 - low, 0.30])
    aim = spine @ kit.turn(8, -22, 0)
    grip = aim @ np.array([[0, 1, 0], [0, 0, 1], [1, 0, 0]], float)
    pose.reach("RightUpperarm", "RightForearm", "RightHand", place - grip @ np.array([0.085, -0.035, 0]),
               spine @ (0.5, -1, -0.3), grip)
    under = aim @ kit.turn(0, 0, 180) @ kit.turn(0, 0, -25)
    front = place + aim @ np.array([0, 0.03, 0.30])
    pose.reach("LeftUpperarm", "LeftForearm", "LeftHand", front - under @ np.array([-0.08, -0.035, 0]),
               spine @ (-0.7, -1, 0), under)
    return pose


def feet(pose, left, right, pitch=(0, 0), apart=(-0.12, 0.12), yaw=(-12, 12)):
    """Puts the feet on both sides of the hip, at (forward, height of the lowest point of the sole)."""
    for side, (forward, up), x, tip, out in (("Left", left, apart[0], pitch[0], yaw[0]), ("Right", right, apart[1],
                                                                                          pitch[1], yaw[1])):
        flat, slope = kit.turn(tip, out, 0), np.radians(tip)
        up += 0.08 * np.cos(slope) + max(0.2 * np.sin(slope), -0.09 * np.sin(slope))
        pose.reach(side + "Thigh", side + "Calf", side + "Foot", (x, up, forward), (0.18 * np.sign(x), 0, 1), flat)
    return pose


def standing(breath=0.0, height=0.95, lean=6):
    pose = Pose(Spine1=(lean * 0.5, 8, 0), Spine2=(lean * 0.5 - breath, 6, 0), Hip=(0, -14, 0),
                Neck=(-lean * 0.4, 0, 0), Head=(-lean * 0.4, 0, 0))
    pose.hip = np.array([0, height, -0.01])
    feet(pose, (0.14, 0), (-0.14, 0))
    return carry(pose, breath * 0.002)


def crouching(breath=0.0):
    pose = Pose(Hip=(10, -18, 0), Spine1=(10, 8, 0), Spine2=(4 - breath, 10, 0), Neck=(-10, 0, 0), Head=(-10, 0, 0))
    pose.hip = np.array([0, 0.525, -0.06])
    feet(pose, (0.24, 0), (-0.30, 0), pitch=(0, 42), apart=(-0.15, 0.14))
    return carry(pose, breath * 0.002)


def reach(low):
    """Returns where a foot lands, where it lifts off, the share of time in between, and how high it goes."""
    return (0.26, -0.36, 0.42, 0.10) if low else (0.34, -0.53, 0.28, 0.24)


def stride(phase, direction, low=False):
    """Returns the pose at one moment of a run.

    `phase` goes from 0 to 1 over two steps. `direction` is (sideways, forward).
    """
    side, forward = direction
    ahead, behind, ground, lift = reach(low)
    height, bounce = (0.62, 0.012) if low else (0.90, 0.03)
    swing = np.sin(2 * np.pi * phase)
    lean = (16 if low else 10) * (1 if forward > 0 else 0.3 if forward == 0 else -0.2)
    pose = Pose(Hip=(lean * 0.5, -10 * swing * forward, -5 * side),
                Spine1=(lean * 0.5 + (12 if low else 0), 8 * swing * forward, 3 * side),
                Spine2=(0, 4 * swing * forward, 2 * side), Neck=(-lean * 0.5, 0, 0),
                Head=(-lean * 0.4 - (8 if low else 0), 0, 0))
    pose.hip = np.array(
        [0.015 * np.cos(2 * np.pi * phase), height - bounce * np.cos(4 * np.pi * (phase - ground / 2)), 0.0])
    places, pitches, across = [], [], []
    for offset, x in ((0, -0.1), (0.5, 0.1)):
        t = (phase + offset) % 1
        if t < ground:  # on the ground: moves opposite to the body, at the same speed
            u = t / ground
            along, up, pitch = ahead + (behind - ahead) * u, 0.0, 48 * max(0, u - 0.55) / 0.45
        else:  # in the air: swings to the front
            u = (t - ground) / (1 - ground)
            along = behind + (ahead - behind) * (0.5 - 0.5 * np.cos(np.pi * u)) - 0.12 * np.sin(np.pi * u) * (1 - u)
            up, pitch = lift * np.sin(np.pi * u)**0.9, 48 * (1 - u) + 30 * np.sin(np.pi * u) * (1 - u) - 12 * u**3
        places.append((along * forward, up))
        pitches.append(pitch if forward > 0 else pitch * 0.35 if forward == 0 else -pitch * 0.25)
        across.append(x * 1.1 + (along + 0.1) * side * SIDESTEP)
    feet(pose, places[0], places[1], pitches, across, (-4, 4))
    return carry(pose, 0.012 * np.cos(4 * np.pi * phase))


def airborne():
    pose = Pose(Hip=(6, -10, 0), Spine1=(8, 6, 0), Spine2=(2, 4, 0), Neck=(-6, 0, 0), Head=(-4, 0, 0))
    pose.hip = np.array([0, 1.0, 0])
    feet(pose, (0.16, 0.26), (-0.22, 0.18), pitch=(16, 48))
    return carry(pose, -0.03)


def pivoting(phase, sign):
    """Returns the pose at one moment of a turn in place: small steps under a turning body."""
    pose = standing(height=0.945)
    lift = np.sin(np.pi * phase)
    out = 24 * lift * sign
    feet(pose, (0.14, 0.06 * max(0, np.sin(2 * np.pi * phase))), (-0.14, 0.06 * max(0, -np.sin(2 * np.pi * phase))),
         yaw=(-12 + out, 12 + out))
    return pose


def breathing(build, seconds=2.4):
    return seconds, [build(1.2 * np.sin(2 * np.pi * i / FRAMES)) for i in range(FRAMES + 1)]


def running(direction, low=False):
    """Returns a running clip, timed so that the foot on the ground does not slide."""
    ahead, behind, ground, _ = reach(low)
    seconds = (ahead - behind) * (SIDESTEP if direction[0] else 1) / (ground * SPEED)
    return seconds, [stride(i / FRAMES, direction, low) for i in range(FRAMES + 1)]


DIRECTIONS = {"Forward": (0, 1), "Back": (0, -1), "Left": (-1, 0), "Right": (1, 0)}


def body_clips():
    """Returns {name: (seconds, poses at equal intervals)}."""
    clips = {
        "Stand": breathing(standing), "Crouch": breathing(crouching),
        "CrouchRest": breathing(lambda b: crouching(b * 1.5), 3.2), "Air": (0.5, [airborne(), airborne()])
    }
    for name, direction in DIRECTIONS.items():
        clips["Run" + name] = running(direction)
        clips["Sneak" + name] = running(direction, low=True)
    for name, sign in (("Left", -1), ("Right", 1)):
        clips["Turn" + name] = 0.5, [pivoting(i / FRAMES, sign) for i in range(FRAMES + 1)]
    return clips


def write(clips, path, bones=rig.NAMES):
    """Writes clips that rotate `bones`. The hip, if it is one of them, also moves."""
    file = kit.Glb()
    root, nodes = file.node("Skeleton"), {}
    for name, parent, at in rig.BONES:
        nodes[name] = file.node(name, nodes.get(parent, root), at)
    for name, (seconds, poses) in clips.items():
        turns = {}
        for bone in bones:
            track = [rig.quaternion(p.turns[bone]) for p in poses]
            for i in range(1, len(track)):
                if track[i] @ track[i - 1] < 0:
                    track[i] = -track[i]
            turns[nodes[bone]] = track
        file.animation(name, np.linspace(0, seconds, len(poses)), turns,
                       {nodes["Hip"]: [p.hip for p in poses]} if "Hip" in bones else {})
    file.save(path)


if __name__ == "__main__":
    write(body_clips(), "Player/Clips.glb")

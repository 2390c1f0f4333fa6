"""The skeleton that characters and arms share, its poses, and inverse kinematics for arms and legs."""
import numpy as np

from kit import turn

_CENTRE = [("Hip", None, (0, 0.98, 0)), ("Spine1", "Hip", (0, 0.12, 0)), ("Spine2", "Spine1", (0, 0.18, 0)),
           ("Neck", "Spine2", (0, 0.22, 0)), ("Head", "Neck", (0, 0.09, 0.01))]
_SIDE = [("Shoulder", "Spine2", (0.05, 0.17, 0)), ("Upperarm", "Shoulder", (0.13, 0, 0)),
         ("Forearm", "Upperarm", (0.28, 0, 0)), ("Hand", "Forearm", (0.25, 0, 0)), ("Thumb0", "Hand", (0.03, 0, 0.03)),
         ("Thigh", "Hip", (0.1, -0.04, 0)), ("Calf", "Thigh", (0, -0.44, 0)), ("Foot", "Calf", (0, -0.42, 0))]

# (name, parent, position in the parent's frame); parents come first.
BONES = _CENTRE + [(side + name, parent if parent in ("Hip", "Spine2") else side + parent, (x * sign, y, z))
                   for side, sign in (("Left", -1), ("Right", 1)) for name, parent, (x, y, z) in _SIDE]
NAMES = [bone[0] for bone in BONES]
PARENT = {name: parent for name, parent, _ in BONES}
OFFSET = {name: np.array(at, float) for name, _, at in BONES}


def chain(axis, *bones, soft=0.05):
    """Returns a function that computes a point's bone weights from its position along an axis.

    `bones` are in ascending order: a name, then (name, start) for each of the others.
    """

    def weights(point):
        result = {bones[0]: 1.0}
        for name, start in bones[1:]:
            t = min(1, max(0, (point[axis] - start) / soft / 2 + 0.5))
            t = t * t * (3 - 2 * t)
            result = {k: v * (1 - t) for k, v in result.items()}
            result[name] = result.get(name, 0) + t
        return result

    return weights


class Pose:
    """The rotation of every bone in its parent's frame, and the position of the hip."""

    def __init__(self, **turns):
        self.turns = {name: np.eye(3) for name in NAMES}
        self.hip = OFFSET["Hip"].copy()
        for name, angles in turns.items():
            self.turns[name] = turn(*angles)

    def copy(self):
        other = Pose()
        other.turns, other.hip = dict(self.turns), self.hip.copy()
        return other

    def set(self, name, *angles):
        self.turns[name] = turn(*angles)
        return self

    def world(self, name):
        """Returns the rotation and position of a bone in the model's frame."""
        parent = PARENT[name]
        if parent is None:
            return self.turns[name], self.hip
        rotation, place = self.world(parent)
        return rotation @ self.turns[name], place + rotation @ OFFSET[name]

    def all(self):
        return {name: self.world(name) for name in NAMES}

    def reach(self, upper, lower, end, target, towards, end_turn=None):
        """Bends a limb so that its end reaches `target` and its middle joint points in the direction
        `towards`.

        `end_turn` sets the rotation of the end in the model's frame; the limb takes on part of its twist.
        """
        frame, root = self.world(PARENT[upper])
        root = root + frame @ OFFSET[upper]
        a, b = np.linalg.norm(OFFSET[lower]), np.linalg.norm(OFFSET[end])
        line = np.asarray(target, float) - root
        far = np.clip(np.linalg.norm(line), abs(a - b) + 1e-3, (a + b) * 0.9995)
        line = line / np.linalg.norm(line)
        side = np.asarray(towards, float)
        side = side - line * (side @ line)
        side /= np.linalg.norm(side)
        along = (a * a + far * far - b * b) / (2 * far)
        joint = root + line * along + side * np.sqrt(max(0, a * a - along * along))
        tip = root + line * far
        rest = OFFSET[lower] / a
        first = swing(frame @ rest, joint - root) @ frame
        second = swing(first @ (OFFSET[end] / b), tip - joint) @ first
        if end_turn is not None:
            axis = OFFSET[end] / b
            twist = _twist(second.T @ end_turn, axis)
            second = second @ about(axis, twist * 0.75)
        self.turns[upper] = frame.T @ first
        self.turns[lower] = first.T @ second
        if end_turn is not None:
            self.turns[end] = second.T @ end_turn
        return self

    def skin(self, points, weights):
        """Returns the points of a skinned mesh in this pose. `weights` is a matrix of points by bones."""
        rest, now = Pose().all(), self.all()
        moved = np.zeros_like(points)
        for i, name in enumerate(NAMES):
            if weights[:, i].any():
                rotation, place = now[name]
                moved += weights[:, i:i + 1] * ((points - rest[name][1]) @ rotation.T + place)
        return moved


def about(axis, angle):
    """Returns the rotation about an axis by an angle in radians."""
    x, y, z = axis
    k = np.array([[0, -z, y], [z, 0, -x], [-y, x, 0]])
    return np.eye(3) + np.sin(angle) * k + (1 - np.cos(angle)) * k @ k


def swing(start, end, left=0):
    """Returns the shortest rotation from one direction to another, stopping `left` degrees before it."""
    start, end = start / np.linalg.norm(start), end / np.linalg.norm(end)
    axis = np.cross(start, end)
    length = np.linalg.norm(axis)
    if length < 1e-8:
        return np.eye(3)
    return about(axis / length, max(0, np.arctan2(length, start @ end) - np.radians(left)))


def _twist(rotation, axis):
    """Returns how far a rotation twists about an axis, in radians."""
    x, y, z, w = quaternion(rotation)
    angle = 2 * np.arctan2(np.dot((x, y, z), axis), w)
    return (angle + np.pi) % (2 * np.pi) - np.pi


def quaternion(m):
    """Returns the quaternion (x, y, z, w) of a rotation matrix."""
    w = np.sqrt(max(0, 1 + m[0, 0] + m[1, 1] + m[2, 2])) / 2
    x = np.copysign(np.sqrt(max(0, 1 + m[0, 0] - m[1, 1] - m[2, 2])) / 2, m[2, 1] - m[1, 2])
    y = np.copysign(np.sqrt(max(0, 1 - m[0, 0] + m[1, 1] - m[2, 2])) / 2, m[0, 2] - m[2, 0])
    z = np.copysign(np.sqrt(max(0, 1 - m[0, 0] - m[1, 1] + m[2, 2])) / 2, m[1, 0] - m[0, 1])
    return np.array([x, y, z, w])

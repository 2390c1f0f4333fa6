"""Pictures rendered from the game's own models: key art, backgrounds, modes, levels and faces."""
import re

import numpy as np

import clips
import handling
import kit
import render
from kit import rgb

GUARD, RAIDER = "Player/Characters/Guard/Guard_Mesh.glb", "Player/Characters/Raider/Raider_Mesh.glb"
LOOKS = {"g1": GUARD, "g2": GUARD, "r1": RAIDER, "r2": RAIDER}
BODY = clips.body_clips()
SCENES, LEVELS = {}, []


def soldier(look, at, yaw, weapon="M4", stance="Stand", frame=0, aim=(0, 0, 0), head=None, **hold):
    """Adds a soldier, who holds `weapon` unless it is None. `aim` turns the upper body."""
    pose = BODY[stance][1][frame].copy()
    pose.turns["Spine1"] = pose.turns["Spine1"] @ kit.turn(*(a * 0.5 for a in aim))
    pose.turns["Spine2"] = pose.turns["Spine2"] @ kit.turn(*(a * 0.5 for a in aim))
    if head:
        pose.turns["Head"] = pose.turns["Head"] @ kit.turn(*head)
    turn, at = kit.turn(y=yaw), np.array(at, float)
    if weapon:
        grip = handling.Grip(weapon)
        pose = grip.pose(pose, **hold)
        rotation, place = grip.weapon_frame(pose)
        render.model(f"Weapons/{weapon}/{weapon}_Mesh.glb", frame=(turn @ rotation, turn @ place + at), roughness=0.5)
    render.model(LOOKS[look], frame=(turn, at), texture=f"{LOOKS[look].rsplit('/', 1)[0]}/{look}_Texture.jpg",
                 pose=pose)


def picture(width, height, samples=20):

    def register(draw):
        SCENES[draw.__name__] = draw, width, height, samples
        return draw

    return register


def level_picture(draw):
    """Registers a function that draws a level's picture and is named after the level."""
    LEVELS.append(draw.__name__)
    return picture(1920, 1080)(draw)


@picture(2340, 1080, 28)
def Splash():
    """Both teams in front of the crane, the sun behind them; room for the game's name at the top."""
    yaw = -32

    def at(x, y, z):
        """Returns a point in the level: x to the right of the camera, y above the ground, z ahead."""
        return kit.turn(y=yaw) @ (x, y, z) + (33.5, 0, -19.0)

    render.scene("#86A6CE", 0.6, (13, yaw - 22), 5.5, "#FFB277")
    render.model("Levels/Quarry/Quarry.glb")
    soldier("g1", at(-1.25, 0, 4.3), yaw + 205, "M4", aim=(0, -12, 0), move=(0, -0.10, -0.02), tilt=(28, -30, 0),
            head=(0, 10, 0))
    soldier("r1", at(1.25, 0, 4.3), yaw + 158, "AKR", aim=(0, 10, 0), move=(0, -0.02, 0), tilt=(-30, -34, 0),
            head=(0, -14, 0))
    soldier("g2", at(-2.75, 0, 5.8), yaw + 215, "AWM", move=(0, -0.06, 0), tilt=(20, -30, 0))
    soldier("r2", at(2.75, 0, 5.8), yaw + 148, "SM1014", move=(0, -0.08, 0), tilt=(24, -30, 0))
    render.lamp("AREA", 420, "#B4D2FF", at(-5, 4.5, -0.7), to=at(-1, 1, 4.3), size=4)
    render.lamp("AREA", 320, "#FFE0BC", at(5, 3.5, -0.7), to=at(1, 1, 4.3), size=4)
    render.camera(at(0, 0.75, 0), at(0, 1.42, 5.3), 38)
    return dict(air=("#2278DC", "#FFC890", 140), exposure=1.1, vignette=0.2, colourful=1.25, title=0.62)


@picture(2340, 1080, 28)
def Menu():
    """A guard in the evening sun against the sky: quiet on the left, where the interface is."""
    render.scene("#7FAEEA", 0.75, (15, 268), 7.0, "#FFB070")
    render.model("Levels/Quarry/Quarry.glb")
    x, z = 31.2, -15.7
    soldier("g1", (x, 0, z), 133, "M4", aim=(0, -8, 0), move=(0, -0.10, -0.02), tilt=(30, -32, 0), head=(0, 8, 0))
    render.lamp("AREA", 44, "#DCE8FF", (x + 1.0, 2.4, z - 2.9), to=(x, 1.3, z), size=1.5)
    render.lamp("SPOT", 800, "#FFB866", (x - 2.1, 2.0, z - 1.1), to=(x, 1.5, z), size=0.3)
    render.lamp("SPOT", 1100, "#58B4FF", (x, 2.0, z + 2.3), to=(x, 1.45, z), size=0.3)
    render.camera((33.0, 1.2, -17.5), (28.35, 1.29, -14.75), 33)
    return dict(air=("#2278DC", "#FFD2A0", 170), exposure=1.1, vignette=0.15, colourful=1.35)


@picture(1000, 720)
def Deathmatch():
    render.scene("#A9C4E2", 0.75, (36, 150), 4.4, "#FFE9CC")
    render.model("Levels/Harbor/Harbor.glb")
    soldier("r1", (13.3, 0, -15.2), 203, "AKR", "RunForward", 3, aim=(-6, 4, 0))
    soldier("r2", (11.6, 0, -12.6), 190, "UMP45", "RunForward", 9, aim=(-4, 0, 0))
    soldier("g1", (11.3, 0, -19.4), 24, "M4", "Stand", 0)
    render.camera((11.9, 1.72, -21.8), (12.35, 1.2, -15), 38)
    return dict(air=("#2F78C4", "#DCE6EC", 300), exposure=0.85)


@picture(1000, 720)
def Defuse():
    render.scene("#7FAEEA", 0.8, (18, 80), 6.0, "#FFBC84")
    render.model("Levels/Quarry/Quarry.glb")
    render.model("Weapons/Bomb/Bomb_Mesh.glb", (24.55, 1.02, -8.45), 200)
    soldier("g2", (24.4, 0.9, -9.2), 15, None, "Crouch", 0, aim=(16, 0, 0), head=(14, 0, 0))
    soldier("g1", (22.7, 0.9, -9.0), 330, "M4", "Stand", 0)
    render.lamp("POINT", 4, "#FF4030", (24.6, 1.35, -8.3), size=0.05)
    render.lamp("AREA", 220, "#FFEEDC", (27.5, 3.8, -5.5), to=(24, 1.5, -9), size=2)
    render.camera((26.2, 1.75, -6.6), (23.7, 1.6, -9.0), 44)
    return dict(air=("#2278DC", "#FFD2A0", 170), exposure=1.0, colourful=1.3)


@picture(1000, 720)
def ArmsRace():
    """Ever better weapons, as in an arms race."""
    render.scene("#7FA3CC", 0.5, power=0)
    for i, name in enumerate(("G22", "UMP45", "AKR", "AWM")):
        render.model(f"Weapons/{name}/{name}_Mesh.glb",
                     frame=(kit.turn(-14, 74, 0), np.array([(-0.74, -0.42, -0.14, 0.02)[i], i * 0.31,
                                                            0.1 * i])), roughness=0.4)
    render.lamp("AREA", 60, "#FFE0BC", (1.6, 2.0, -1.6), to=(0, 0.5, 0), size=1.0)
    render.lamp("AREA", 60, "#D0E6FF", (-1.8, 1.2, -1.2), to=(0, 0.4, 0), size=1.0)
    render.camera((0.0, 0.53, -4.0), (0.0, 0.53, 0), 18.5)
    return dict(air=("#1A4478", "#4E84B8", 1000), exposure=1.1)


@level_picture
def Quarry():
    render.scene("#A9C7E6", 0.6, (38, 240), 4.6, "#FFE6C4")
    render.model("Levels/Quarry/Quarry.glb")
    render.camera((35.5, 12.0, -35.0), (6, 0, 0), 44)
    return dict(air=("#2278DC", "#DCE6EC", 420), exposure=0.85, vignette=0.2, colourful=1.3)


@level_picture
def Harbor():
    render.scene("#AFC9E4", 0.65, (34, 215), 4.4, "#FFE9CC")
    render.model("Levels/Harbor/Harbor.glb")
    render.camera((-3.5, 13.5, -40), (16, 1.5, 2), 46)
    return dict(air=("#2278DC", "#D8E6EE", 420), exposure=0.85, vignette=0.2, colourful=1.3)


def schema(name, pixels=1024):
    """Saves the radar's map of a level, north up: walls are light, low cover is darker."""
    with open(kit.asset(f"Levels/{name}.yaml")) as file:
        size = 2 * float(re.search(r"_cameraSize: ([0-9.]+)", file.read())[1])
    solids = render.solids(f"Levels/{name}/{name}.glb")
    height = np.full((pixels, pixels), -9.0)
    places = (np.arange(pixels) + 0.5) / pixels * size - size / 2
    down = kit.to_blender((0, -1, 0))
    sides = [kit.to_blender(d) for d in ((1, 0, 0), (-1, 0, 0), (0, 0, 1), (0, 0, -1))]

    def inside(point):
        """Whether a point is inside a solid: from there, rays hit faces from behind."""
        return sum(
            (hit := solids.ray_cast(point, side, 60))[1] is not None and hit[1].dot(side) > 0 for side in sides) > 1

    for row, z in enumerate(places[::-1]):
        for column, x in enumerate(places):
            point = kit.to_blender((x, 1.7, z))
            spot = solids.ray_cast(point, down, 4)[0]
            if spot is not None:
                height[row, column] = 5 if inside(point) else spot.z
    floor, low, wall = height > -1.5, height > 0.45, height > 1.5
    plan = np.where(floor[..., None], rgb("#33404A"), rgb("#12171C"))
    plan = np.where(low[..., None], rgb("#5A6C79"), plan)
    plan = np.where(wall[..., None], rgb("#9FB0BC"), plan)
    edge = np.maximum.reduce([np.abs(np.roll(height, s, a) - height) for a in (0, 1) for s in (1, -1)]) > 0.3
    plan = np.where((edge & low)[..., None], rgb("#DCE5EB"), plan)
    kit.save_picture(plan, f"Levels/{name}/Schema.png")


def portrait(path, look, colour, yaw, weapon, size=256):
    """Saves a player's avatar: a soldier on a coloured background."""
    render.scene(colour, 0.9, (35, 150 if yaw > 0 else 215), 3.2)
    soldier(look, (0, 0, 0), 180 + yaw, weapon, move=(0, 0.02, -0.04),
            tilt=(-38, -30, 0) if weapon not in ("Knife", ) else (0, 0, 0), head=(0, -yaw * 0.6, 0))
    render.lamp("AREA", 14, "#FFFFFF", (-1.6 if yaw > 0 else 1.6, 2.2, 1.2), to=(0, 1.6, 0), size=0.6)
    render.camera((0, 1.66, -2.0), (0, 1.62, 0), 19)
    shot = render.shoot(size, size, 48, transparent=True)
    v = np.linspace(0, 1, size)[:, None, None]
    back = rgb(colour) * (1.25 - 0.75 * v) * np.ones((size, size, 1))
    kit.save_picture(shot[..., :3] * shot[..., 3:] + back * (1 - shot[..., 3:]), path, 92)


def faces():
    """Saves the eight avatars that players can choose from."""
    people = [("g1", "#2B5F8C", 20, "M4"), ("r1", "#8C6426", -20, "AKR"), ("g2", "#3E5A46", -25, "AWM"),
              ("r2", "#7A3A2E", 25, "SM1014"), ("g1", "#55407E", -12, "P90"), ("r1", "#2F7F7A", 14, "Deagle"),
              ("g2", "#9C4A2C", 8, "G22"), ("r2", "#39424C", -10, "Knife")]
    for i, person in enumerate(people, 1):
        portrait(f"Pictures/Avatars/Avatar{i}.jpg", *person)


def friends():
    """Saves the avatars of Iris and Marek, who are built into the services."""
    portrait("Services/Iris.jpg", "g2", "#3F8FBF", -16, "UMP45", 128)
    portrait("Services/Marek.jpg", "r2", "#C07A2C", 18, "M16", 128)


def teams():
    """Saves a cut-out figure of each team."""
    for name, look, weapon, sun in (("Guards", "g1", "M4", 205), ("Raiders", "r1", "AKR", 155)):
        render.scene("#AFC3DA", 0.8, (38, sun), 3.6, "#FFE8CC")
        side = 1 if name == "Guards" else -1
        soldier(look, (0, 0, 0), 180 + 24 * side, weapon, move=(0, -0.06, -0.02), tilt=(24, -34, 0),
                head=(0, -10 * side, 0))
        render.lamp("AREA", 30, "#4FA3E0" if side > 0 else "#E0A040", (2.2 * side, 2.4, 1.6), to=(0, 1.2, 0), size=1)
        render.flat_camera((0, 0.94, 0), (0, 0, 1), 1.98)
        kit.save_picture(render.shoot(640, 1000, 64, transparent=True), f"Pictures/Teams/{name}.png")


if __name__ == "__main__":
    chosen = kit.arguments()
    for name in LEVELS:
        if not chosen or "plans" in chosen or name in chosen:
            schema(name)
    for name, (draw, width, height, samples) in SCENES.items():
        if chosen and name not in chosen:
            continue
        look = draw()
        shot = render.shoot(width, height, samples, air=look.pop("air"))
        shot = render.film(shot, **look)
        if name in LEVELS:
            kit.save_picture(shot, f"Levels/{name}/Full.jpg", 88)
            small = kit.Image.fromarray((np.clip(shot, 0, 1) * 255).astype(np.uint8)).resize((480, 270),
                                                                                             kit.Image.LANCZOS)
            kit.save_picture(np.asarray(small) / 255, f"Levels/{name}/Preview.jpg", 90)
        else:
            kit.save_picture(shot, f"Pictures/{'Modes' if width == 1000 else 'Backgrounds'}/{name}.jpg", 88)
        print(name)
    if not chosen or "faces" in chosen:
        faces()
    if not chosen or "friends" in chosen:
        friends()
    if not chosen or "teams" in chosen:
        teams()

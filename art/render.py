"""Pictures of the game's models: loads what the other scripts made, poses it, lights it, removes noise."""
import math
import os

import bpy
import numpy as np
from mathutils import Matrix
from mathutils.bvhtree import BVHTree
from PIL import Image, ImageFilter

import kit
import rig

np.bool = bool  # Blender's glTF importer still uses numpy.bool


def scene(sky="#9DB7CF", strength=0.9, sun=(50, -35), power=3.2, warmth="#FFF0DA"):
    """Creates an empty scene with a sky and a sun. `sun` is its elevation and direction in degrees."""
    kit.clear()
    stage = bpy.context.scene
    stage.render.engine = 'CYCLES'
    stage.cycles.use_denoising = False
    stage.cycles.max_bounces = 4
    stage.view_settings.view_transform = 'Standard'
    stage.world = bpy.data.worlds.new("Sky")
    stage.world.use_nodes = True
    light = stage.world.node_tree.nodes["Background"].inputs
    light[0].default_value, light[1].default_value = (*linear(sky), 1), strength
    if power:
        lamp("SUN", power, warmth, direction=sun)
    return stage


def linear(code):
    c = kit.rgb(code)
    return np.where(c <= 0.04045, c / 12.92, ((c + 0.055) / 1.055)**2.4)


def lamp(kind, power, colour, at=(0, 0, 0), direction=(45, 0), size=1.0, to=None):
    """Adds a light: a sun with a `direction` (elevation, yaw), or a lamp at `at` that faces `to`."""
    data = bpy.data.lights.new("Lamp", kind)
    data.energy, data.color = power, linear(colour)
    made = bpy.data.objects.new("Lamp", data)
    bpy.context.scene.collection.objects.link(made)
    if kind == 'SUN':
        data.angle = 0.03 * size
        height, yaw = (math.radians(a) for a in direction)
        ray = -kit.to_blender((math.sin(yaw) * math.cos(height), math.sin(height), math.cos(yaw) * math.cos(height)))
        made.rotation_euler = ray.to_track_quat('-Z', 'Y').to_euler()
    else:
        made.location = kit.to_blender(at)
        if kind == 'AREA':
            data.size = size
        else:
            data.shadow_soft_size = size
        if to is not None:
            made.rotation_euler = (kit.to_blender(to) - kit.to_blender(at)).to_track_quat('-Z', 'Y').to_euler()
    return made


def model(path, at=(0, 0, 0), yaw=0, texture=None, pose=None, level="Lod0", frame=None, roughness=0.85):
    """Adds a model to the scene.

    `frame`, its (rotation, position) in the game's coordinates, overrides `at` and `yaw`.
    """
    before = set(bpy.data.objects)
    bpy.ops.import_scene.gltf(filepath=os.path.join(kit.ASSETS, path))
    made = [o for o in bpy.data.objects if o not in before]
    meshes = []
    rotation, place = frame or (kit.turn(y=yaw), np.array(at, float))
    for one in made:
        family, parent = [], one
        while parent:
            family.append(parent.name.split(".")[0])
            parent = parent.parent
        if one.type != 'MESH' or family[0].startswith(
            ("Icosphere", "Collider", "Magazine2")) or any(f.startswith("Lod") and f != level for f in family):
            continue
        count = len(one.data.vertices)
        points = np.empty(count * 3, np.float32)
        one.data.vertices.foreach_get("co", points)
        world = np.array(one.matrix_world)
        points = points.reshape(-1, 3) @ world[:3, :3].T + world[:3, 3]
        points = np.stack([-points[:, 0], points[:, 2], -points[:, 1]], 1)
        if pose:
            weights = np.zeros((count, len(rig.NAMES)))
            order = [rig.NAMES.index(g.name) for g in one.vertex_groups]
            for v in one.data.vertices:
                for g in v.groups:
                    weights[v.index, order[g.group]] = g.weight
            points = pose.skin(points, weights)
        points = points @ rotation.T + place
        copy = one.data.copy()
        copy.vertices.foreach_set("co",
                                  np.stack([-points[:, 0], -points[:, 2], points[:, 1]], 1).astype(np.float32).ravel())
        if pose or frame or yaw:
            copy.free_normals_split()
            copy.use_auto_smooth, copy.auto_smooth_angle = True, math.radians(50)
        copy.update()
        kept = bpy.data.objects.new(one.name, copy)
        bpy.context.scene.collection.objects.link(kept)
        meshes.append(kept)
    for one in made:
        bpy.data.objects.remove(one)
    for mesh in meshes:
        for slot in range(len(mesh.data.materials)):
            material = mesh.data.materials[slot] = mesh.data.materials[slot].copy()
            for node in material.node_tree.nodes:
                if node.type == 'TEX_IMAGE' and texture:
                    node.image = bpy.data.images.load(os.path.join(kit.ASSETS, texture), check_existing=True)
                if node.type == 'BSDF_PRINCIPLED':
                    node.inputs["Roughness"].default_value = roughness
                    node.inputs["Specular"].default_value = 0.25
    return meshes


def camera(at, to, lens=60, roll=0):
    """Adds the camera. `lens` is its vertical field of view in degrees."""
    data = bpy.data.cameras.new("Camera")
    data.sensor_fit, data.angle = 'VERTICAL', math.radians(lens)
    made = bpy.data.objects.new("Camera", data)
    made.location = kit.to_blender(at)
    made.rotation_euler = ((kit.to_blender(to) - kit.to_blender(at)).to_track_quat('-Z', 'Y') @ Matrix.Rotation(
        math.radians(roll), 3, 'Z').to_quaternion()).to_euler()
    bpy.context.scene.collection.objects.link(made)
    bpy.context.scene.camera = made
    return made


def flat_camera(centre, direction, height):
    """Adds a camera without perspective that looks along `direction`. Its picture is `height` metres high."""
    made = camera(np.array(centre, float) - 100 * np.array(direction, float), centre)
    made.data.type, made.data.ortho_scale = 'ORTHO', height
    made.data.clip_end = 300
    return made


def shoot(width, height, samples=48, transparent=False, smooth=True, air=None):
    """Renders the picture. Returns an array, top row first, in which 1 is white and highlights are brighter.

    `air` adds a sky and haze: (colour above, colour at the horizon, metres at which haze reaches 50 %).
    """
    stage = bpy.context.scene
    stage.render.resolution_x, stage.render.resolution_y = width, height
    stage.cycles.samples = samples
    stage.render.film_transparent = transparent or air is not None
    layer = bpy.context.view_layer
    layer.use_pass_normal = layer.use_pass_diffuse_color = layer.use_pass_z = True
    stage.use_nodes = True
    tree = stage.node_tree
    tree.nodes.clear()
    source = tree.nodes.new('CompositorNodeRLayers')
    folder = os.path.join(bpy.app.tempdir, "pass")
    output = tree.nodes.new('CompositorNodeOutputFile')
    output.base_path = folder
    output.format.file_format, output.format.color_depth = 'OPEN_EXR', '32'
    output.file_slots.clear()
    for name in ("Image", "Normal", "DiffCol", "Depth"):
        output.file_slots.new(name)
        tree.links.new(source.outputs[name], output.inputs[name])
    tree.links.new(source.outputs["Image"], tree.nodes.new('CompositorNodeComposite').inputs[0])
    bpy.ops.render.render()

    def read(name):
        return _pass(name, width, height)

    picture = read("Image")
    colour = picture[..., :3]
    if smooth:
        colour = _smooth(colour, read("DiffCol")[..., :3], read("Normal")[..., :3], read("Depth")[..., 0])
    if air:
        colour = _air(colour, picture[..., 3:], read("Depth"), *air)
    colour = np.clip(colour, 0, None)
    colour = np.where(colour <= 0.0031308, colour * 12.92, 1.055 * colour**(1 / 2.4) - 0.055)
    return np.concatenate([colour, picture[..., 3:]], -1) if transparent else colour


def solids(path):
    """Returns what stops players and shots in a level, for casting rays."""
    kit.clear()
    bpy.ops.import_scene.gltf(filepath=os.path.join(kit.ASSETS, path))
    points, faces = [], []
    for one in bpy.data.objects:
        if one.type == 'MESH' and one.name.startswith("Collider"):
            faces += [[i + len(points) for i in p.vertices] for p in one.data.polygons]
            points += [one.matrix_world @ v.co for v in one.data.vertices]
    return BVHTree.FromPolygons(points, faces)


def _pass(name, width, height):
    stage = bpy.context.scene
    image = bpy.data.images.load(os.path.join(bpy.app.tempdir, "pass", f"{name}{stage.frame_current:04d}.exr"))
    image.colorspace_settings.name = 'Non-Color'
    pixels = np.empty(width * height * 4, np.float32)
    image.pixels.foreach_get(pixels)
    bpy.data.images.remove(image)
    return pixels.reshape(height, width, 4)[::-1]


def _air(colour, alpha, depth, above, horizon, half):
    """Adds haze to distant objects, and a sky behind them, in linear colours."""
    height, width = alpha.shape[:2]
    view = bpy.context.scene.camera
    ray = np.stack([
        *np.meshgrid(np.linspace(-1, 1, width) * width / height, np.linspace(1, -1, height)), -np.ones((height, width))
    ], -1)
    ray[..., :2] *= math.tan(view.data.angle / 2)
    up = (ray @ np.array(view.matrix_world)[:3, :3].T)[..., 2] / np.linalg.norm(ray, axis=-1)
    sky = kit.mix(linear(horizon), linear(above), np.clip(up * 2.2, 0, 1)**0.6)
    haze = 1 - 0.5**(np.minimum(depth[..., :1], 1e3) / half)
    return (colour * (1 - haze) + linear(horizon) * haze * alpha) + sky * (1 - alpha)


def film(picture, exposure=1.0, bloom=0.12, vignette=0.35, colourful=1.15, title=0.0):
    """Makes a picture look like a photograph: soft highlights, bloom, darker corners.

    `title` darkens the top, for text on it.
    """
    x = np.clip(picture, 0, None)**2.2 * exposure
    height, width = x.shape[:2]
    small = Image.fromarray((np.clip(x - 0.6, 0, 1) * 255).astype(np.uint8)).resize((width // 4, height // 4))
    for radius in (4, 14, 40):
        spill = np.asarray(
            small.filter(ImageFilter.GaussianBlur(radius * height / 1080)).resize((width, height), Image.BICUBIC)) / 255
        x = x + bloom * spill
    grey = x.mean(-1, keepdims=True)
    x = np.clip(grey + (x - grey) * colourful, 0, None)
    x = np.clip(x * (2.51 * x + 0.03) / (x * (2.43 * x + 0.59) + 0.14), 0, 1)**(1 / 2.2)
    v, u = np.meshgrid(np.linspace(-1, 1, height), np.linspace(-1, 1, width), indexing="ij")
    x = x * (1 - title * np.clip(-v * 1.6 - 0.25, 0, 1)**1.2)[..., None]
    return x * (1 - vignette * np.clip(u * u * 0.6 + v * v * 0.5, 0, 1)**1.5)[..., None]


def _smooth(colour, albedo, normal, depth):
    """Removes noise from the light, but keeps textures and edges sharp."""
    albedo = albedo + 0.02
    light = np.minimum(colour / albedo, 12)
    depth = np.minimum(depth, 1e4)
    kernel = (1 / 16, 1 / 4, 3 / 8, 1 / 4, 1 / 16)
    for level in range(4):
        step = 2**level
        total, weight = np.zeros_like(light), np.zeros(depth.shape, np.float32)
        grey = light.mean(-1)
        for y in range(-2, 3):
            for x in range(-2, 3):

                def near(a):
                    return np.roll(a, (y * step, x * step), (0, 1))

                w = kernel[y + 2] * kernel[x + 2] * np.clip((near(normal) * normal).sum(-1), 0, 1)**16
                w = w * np.exp(-np.abs(near(depth) - depth) / (0.02 * depth + 1e-3) / step)
                w = w * np.exp(-np.abs(near(grey) - grey) / ((0.6 / step) * (grey + 0.05)))
                if x == y == 0:
                    w = w + 1e-4
                total += near(light) * w[..., None]
                weight += w
        light = total / weight[..., None]
    return light * albedo

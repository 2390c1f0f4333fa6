"""Shared code of the art scripts: shapes, soft shadows, painted textures, glTF.

Scripts use the game's coordinates: x right, y up, z forward (left-handed), metres, degrees.
to_blender() converts them to Blender's coordinates, and Glb to glTF's.
"""
import json
import math
import os
import pickle
import struct
import sys

import bmesh
import bpy
import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree
from PIL import Image

ROOT = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
ASSETS = os.path.join(ROOT, "assets")


def asset(path):
    """Returns the path of an asset's file, and creates its folder."""
    full = os.path.join(ASSETS, path)
    os.makedirs(os.path.dirname(full), exist_ok=True)
    return full


def arguments():
    """Returns the arguments after "--" on Blender's command line."""
    return sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else []


def to_blender(point):
    """Converts a point from the game's coordinates to Blender's."""
    return Vector((-point[0], -point[2], point[1]))


def turn(x=0, y=0, z=0):
    """Returns the rotation matrix of Euler angles in the game's order: z, then x, then y."""
    x, y, z = (math.radians(a) for a in (x, y, z))
    rx = np.array([[1, 0, 0], [0, math.cos(x), -math.sin(x)], [0, math.sin(x), math.cos(x)]])
    ry = np.array([[math.cos(y), 0, math.sin(y)], [0, 1, 0], [-math.sin(y), 0, math.cos(y)]])
    rz = np.array([[math.cos(z), -math.sin(z), 0], [math.sin(z), math.cos(z), 0], [0, 0, 1]])
    return ry @ rx @ rz


def rgb(code):
    """Converts a colour such as "#4FA3E0" to three numbers from 0 to 1."""
    return np.array([int(code[i:i + 2], 16) / 255 for i in (1, 3, 5)])


def mixed(a, b, part):
    """Returns a colour between `a` (at 0) and `b` (at 1)."""
    return "#" + "".join(f"{round(c * 255):02X}" for c in rgb(a) * (1 - part) + rgb(b) * part)


# Shapes ---------------------------------------------------------------------------------------


class Shape:
    """A mesh under construction. Every part has a material name and may be bound to bones.

    `bones` is a bone's name, or a function that returns {name: weight} for a point.
    """

    def __init__(self):
        self.mesh = bmesh.new()
        self.materials = []
        self.groups = []
        self.deform = self.mesh.verts.layers.deform.verify()
        self.uv = self.mesh.loops.layers.uv.verify()
        self.base = np.eye(4)

    def material_index(self, name):
        if name not in self.materials:
            self.materials.append(name)
        return self.materials.index(name)

    def part(self, points, faces, material, bones=None, smooth=False, at=(0, 0, 0), rotate=None, bevel=0, steps=1):
        """Adds a part. If it is closed, its faces are turned outwards."""
        points = np.asarray(points, float)
        if rotate is not None:
            points = points @ rotate.T
        points = points + np.asarray(at, float)
        points = points @ self.base[:3, :3].T + self.base[:3, 3]
        verts = [self.mesh.verts.new(to_blender(p)) for p in points]
        made = []
        for face in faces:
            corners = [verts[i] for i in face]
            if len(set(corners)) > 2:
                made.append(self.mesh.faces.new(corners))
        index = self.material_index(material)
        for face in made:
            face.material_index = index
            face.smooth = smooth
        bmesh.ops.recalc_face_normals(self.mesh, faces=made)
        if bevel:
            edges = [e for e in {e for f in made for e in f.edges} if e.calc_face_angle(0) > 0.5]
            result = bmesh.ops.bevel(self.mesh, geom=edges, offset=bevel, segments=steps, profile=0.6, affect='EDGES',
                                     clamp_overlap=True)
            made = list({f for f in made if f.is_valid} | {f for v in result["verts"] for f in v.link_faces})
            for face in made:
                face.material_index = index
                face.smooth = smooth
        if bones:
            self._hang({v for f in made for v in f.verts}, bones)
        return made

    def _hang(self, verts, bones):
        for vert in verts:
            point = (-vert.co.x, vert.co.z, -vert.co.y)
            weights = {bones: 1.0} if isinstance(bones, str) else bones(point)
            for name, weight in weights.items():
                if weight > 0.001:
                    if name not in self.groups:
                        self.groups.append(name)
                    vert[self.deform][self.groups.index(name)] = weight

    def box(self, at, size, material, bevel=0.0, taper=(1, 1), lean=(0, 0), **more):
        """Adds a box around `at`. `taper` scales its top in x and z, `lean` shifts the top."""
        x, y, z = (s / 2 for s in size)
        tx, tz = taper
        lx, lz = lean
        points = [(-x, -y, -z), (x, -y, -z), (x, -y, z), (-x, -y, z), (-x * tx + lx, y, -z * tz + lz),
                  (x * tx + lx, y, -z * tz + lz), (x * tx + lx, y, z * tz + lz), (-x * tx + lx, y, z * tz + lz)]
        faces = [(0, 1, 2, 3), (4, 7, 6, 5), (0, 4, 5, 1), (1, 5, 6, 2), (2, 6, 7, 3), (3, 7, 4, 0)]
        return self.part(points, faces, material, at=at, bevel=bevel, **more)

    def loft(self, rings, material, sides=10, closed=(True, True), smooth=True, **more):
        """Adds a surface over rings (centre, u, v[, square]), which pass through centre ± u and centre ± v.

        `square` goes from 0 (ellipse) to 1 (almost a rectangle).
        """
        points, faces = [], []
        for ring in rings:
            centre, u, v = (np.asarray(r, float) for r in ring[:3])
            power = 1 - 0.75 * (ring[3] if len(ring) > 3 else 0)
            for i in range(sides):
                a = 2 * math.pi * (i + 0.5) / sides
                c, s = math.cos(a), math.sin(a)
                points.append(centre + u * math.copysign(abs(c)**power, c) + v * math.copysign(abs(s)**power, s))
        for r in range(len(rings) - 1):
            for i in range(sides):
                j = (i + 1) % sides
                faces.append((r * sides + i, r * sides + j, (r + 1) * sides + j, (r + 1) * sides + i))
        if closed[0]:
            faces.append(tuple(range(sides)))
        if closed[1]:
            faces.append(tuple((len(rings) - 1) * sides + i for i in range(sides)))
        return self.part(points, faces, material, smooth=smooth, **more)

    def tube(self, start, end, radius, material, sides=8, end_radius=None, **more):
        """Adds a round bar from one point to another."""
        start, end = np.asarray(start, float), np.asarray(end, float)
        along = (end - start) / np.linalg.norm(end - start)
        side = np.cross(along, (0, 1, 0) if abs(along[1]) < 0.9 else (1, 0, 0))
        side /= np.linalg.norm(side)
        other = np.cross(along, side)
        last = radius if end_radius is None else end_radius
        return self.loft([(start, side * radius, other * radius), (end, side * last, other * last)], material, sides,
                         **more)

    def object(self, name, smooth_angle=40):
        """Returns the finished Blender object."""
        data = bpy.data.meshes.new(name)
        bmesh.ops.remove_doubles(self.mesh, verts=self.mesh.verts, dist=1e-6)
        self.mesh.to_mesh(data)
        made = bpy.data.objects.new(name, data)
        bpy.context.scene.collection.objects.link(made)
        for group in self.groups:
            made.vertex_groups.new(name=group)
        for material in self.materials:
            data.materials.append(bpy.data.materials.get(material) or bpy.data.materials.new(material))
        data.use_auto_smooth = True
        data.auto_smooth_angle = math.radians(smooth_angle)
        return made


def clear():
    """Resets Blender to an empty scene."""
    bpy.ops.wm.read_factory_settings(use_empty=True)


def activate(made):
    bpy.ops.object.select_all(action='DESELECT')
    made.select_set(True)
    bpy.context.view_layer.objects.active = made


def simplified(made, triangles, name):
    """Returns a copy with about that many triangles."""
    copy = made.copy()
    copy.data = made.data.copy()
    copy.name = name
    bpy.context.scene.collection.objects.link(copy)
    copy.data.calc_loop_triangles()
    modifier = copy.modifiers.new("fewer", 'DECIMATE')
    modifier.ratio = min(1, triangles / len(copy.data.loop_triangles))
    activate(copy)
    bpy.ops.object.modifier_apply(modifier="fewer")
    return copy


def fan(rays):
    """Returns directions in the hemisphere around z, more of them near z: light from there counts most."""
    golden, directions = math.pi * (3 - math.sqrt(5)), []
    for i in range(rays):
        up = math.sqrt(1 - (i + 0.5) / rays)
        flat = math.sqrt(1 - up * up)
        directions.append(Vector((flat * math.cos(i * golden), flat * math.sin(i * golden), up)))
    return directions


def tree_of(made):
    made.data.calc_loop_triangles()
    return BVHTree.FromPolygons([v.co for v in made.data.vertices], [t.vertices for t in made.data.loop_triangles])


def drop_hidden(made, reach=0.6):
    """Removes the faces that are never visible because parts on the same bone enclose them."""
    # Split faces that are not flat: they would hide themselves and leave holes.
    mesh = bmesh.new()
    mesh.from_mesh(made.data)
    bmesh.ops.connect_verts_nonplanar(mesh, angle_limit=0.001, faces=mesh.faces)
    mesh.to_mesh(made.data)
    mesh.free()
    tree, directions = tree_of(made), fan(40)
    vertices, polygons = made.data.vertices, made.data.polygons
    bone = [max(((g.weight, g.group) for g in vertices[p.vertices[0]].groups), default=(0, 0))[1] for p in polygons]
    owner = [t.polygon_index for t in made.data.loop_triangles]

    def enclosed(polygon, point, direction):
        hit = tree.ray_cast(point + polygon.normal * 1e-4, direction, reach)[2]
        return hit is not None and bone[owner[hit]] == bone[polygon.index]

    hidden = []
    for polygon in polygons:
        frame = polygon.normal.to_track_quat('Z', 'Y').to_matrix()
        points = [vertices[v].co.lerp(polygon.center, t) for v in polygon.vertices for t in (0.08, 0.5)]
        points.append(polygon.center)
        if all(enclosed(polygon, p, frame @ d) for p in points for d in directions):
            hidden.append(polygon.index)
    mesh = bmesh.new()
    mesh.from_mesh(made.data)
    mesh.faces.ensure_lookup_table()
    bmesh.ops.delete(mesh, geom=[mesh.faces[i] for i in hidden], context='FACES')
    mesh.to_mesh(made.data)
    mesh.free()


# Soft shadows ---------------------------------------------------------------------------------


def occlude(made, distance=2.0, rays=40, floor=0.35, casters=None):
    """Adds soft shadows to a mesh's colours, with a fan of rays from every corner of every face.

    `casters` are the objects that block the light, by default the mesh itself.
    """
    trees, spread = [tree_of(one) for one in casters or [made]], fan(rays)
    data = made.data
    colours = data.color_attributes.get("Shade") or data.color_attributes.new("Shade", 'FLOAT_COLOR', 'CORNER')
    known = {}
    for polygon in data.polygons:
        normal = polygon.normal
        frame = normal.to_track_quat('Z', 'Y').to_matrix()
        directions = None
        for loop in polygon.loop_indices:
            vertex = data.loops[loop].vertex_index
            key = (vertex, round(normal.x, 1), round(normal.y, 1), round(normal.z, 1))
            light = known.get(key)
            if light is None:
                directions = directions or [frame @ d for d in spread]
                # A corner's light spreads across its face. In large faces, it is measured further inside.
                corner = data.vertices[vertex].co
                inwards = 0.04 + 0.26 * min(1, max(0, (corner - polygon.center).length - 0.8) / 2.2)
                point = corner.lerp(polygon.center, inwards) + normal * 0.004
                lost = 0.0
                for direction in directions:
                    near = distance
                    for tree in trees:
                        hit = tree.ray_cast(point, direction, near)
                        if hit[0] is not None:
                            near = hit[3]
                    lost += 1 - near / distance
                light = known[key] = max(floor, 1 - 1.15 * lost / rays)
            colours.data[loop].color = (light, light, light, 1)


# Painted textures -----------------------------------------------------------------------------


def unwrap(made, margin=0.006):
    """Gives every face its own area of the texture."""
    activate(made)
    bpy.ops.object.mode_set(mode='EDIT')
    bpy.ops.mesh.select_all(action='SELECT')
    bpy.ops.uv.smart_project(angle_limit=math.radians(60), island_margin=margin, area_weight=0.2)
    bpy.ops.object.mode_set(mode='OBJECT')


class Maps:
    """What painting functions know about every texel of an unwrapped model.

    `point` and `normal` are in the game's coordinates, `shade` is the light that reaches the texel (0 to 1),
    `edge` how sharply the surface bends there, and `part` the index of its material.
    """

    def __init__(self, made, size=1024, distance=0.15, samples=24):
        scene = bpy.context.scene
        scene.render.engine = 'CYCLES'
        scene.cycles.use_denoising = False
        if scene.world is None:
            scene.world = bpy.data.worlds.new("World")
        scene.world.light_settings.distance = distance
        image = bpy.data.images.new("maps", size, size, float_buffer=True, is_data=True)
        for index, material in enumerate(made.data.materials):
            material.use_nodes = True
            nodes, links = material.node_tree.nodes, material.node_tree.links
            nodes.clear()
            target = nodes.new('ShaderNodeTexImage')
            target.image = image
            nodes.active = target
            glow = nodes.new('ShaderNodeEmission')
            glow.inputs[0].default_value = (index / 64, 0, 0, 1)
            links.new(glow.outputs[0], nodes.new('ShaderNodeOutputMaterial').inputs[0])
        activate(made)

        def bake(kind, count):
            scene.cycles.samples = count
            bpy.ops.object.bake(type=kind, margin=6, use_clear=True, normal_space='OBJECT')
            pixels = np.empty(size * size * 4, np.float32)
            image.pixels.foreach_get(pixels)
            return pixels.reshape(size, size, 4)[::-1, :, :3].copy()

        def game(v):
            return np.stack([-v[..., 0], v[..., 2], -v[..., 1]], -1)

        self.names = [m.name for m in made.data.materials]
        self.part = np.rint(bake('EMIT', 1)[..., 0] * 64).astype(int)
        self.point = game(bake('POSITION', 1))
        self.normal = game(bake('NORMAL', 4) * 2 - 1)
        self.shade = np.clip(bake('AO', samples)[..., 0], 0, 1)
        self.edge = self._edges()
        self.size = size
        bpy.data.images.remove(image)

    def _edges(self):
        """Returns how much the surface bends within a few texels."""
        bend = np.zeros(self.part.shape, np.float32)
        for axis in (0, 1):
            for step in (1, 2):
                moved = np.roll(self.normal, step, axis)
                near = np.linalg.norm(np.roll(self.point, step, axis) - self.point, axis=-1) < 0.01
                bend += np.where(near, 1 - np.clip((moved * self.normal).sum(-1), 0, 1), 0)
        return np.clip(bend * 2, 0, 1)

    def of(self, *names):
        """Returns a mask: 1 on the parts with these materials, 0 elsewhere."""
        return np.isin(self.part, [self.names.index(n) for n in names if n in self.names]).astype(np.float32)


CACHE = os.environ.get("ART_CACHE", "/tmp/tarnwick-art")


def save_maps(maps, name):
    """Saves maps for scripts that paint the same model again."""
    os.makedirs(CACHE, exist_ok=True)
    with open(os.path.join(CACHE, name), "wb") as file:
        pickle.dump(maps, file)


def load_maps(name):
    with open(os.path.join(CACHE, name), "rb") as file:
        return pickle.load(file)


def _hash(x, y, z, seed):
    n = (x.astype(np.uint32) * np.uint32(374761393) + y.astype(np.uint32) * np.uint32(668265263) +
         z.astype(np.uint32) * np.uint32(2147483647) + np.uint32(seed * 144665 + 1013))
    n = (n ^ (n >> 13)) * np.uint32(1274126177)
    n = (n ^ (n >> 16)) * np.uint32(2246822519)
    return ((n ^ (n >> 15)) & np.uint32(0xffff)).astype(np.float32) / 65535


def noise(points, scale, seed=0, octaves=3, repeat=0):
    """Returns noise from 0 to 1 at the points. With `repeat`, it tiles after that many lattice cells."""
    total, weight = 0.0, 0.0
    for octave in range(octaves):
        p = points * (scale * 2**octave)
        cell = np.floor(p).astype(np.int64)
        f = (p - cell).astype(np.float32)
        f = f * f * (3 - 2 * f)
        value = 0.0
        for corner in range(8):
            d = (corner & 1, corner >> 1 & 1, corner >> 2)
            c = [cell[..., a] + d[a] for a in range(3)]
            if repeat:
                c = [a % (repeat * 2**octave) for a in c]
            w = 1.0
            for a in range(3):
                w = w * (f[..., a] if d[a] else 1 - f[..., a])
            value = value + w * _hash(*c, seed + octave)
        total, weight = total + value * 0.5**octave, weight + 0.5**octave
    return total / weight


def mix(a, b, amount):
    """Blends from colour or picture `a` to `b`, by an amount for every texel."""
    return a + (b - a) * np.asarray(amount)[..., None]


def step(value, edge, soft=0.02):
    """Returns 0 below the edge and 1 above it, with a soft transition."""
    return np.clip((value - edge) / soft + 0.5, 0, 1)


def save_picture(pixels, path, quality=90):
    """Saves an array of values from 0 to 1 as an asset. Transparent pictures must be PNG files."""
    data = (np.clip(pixels, 0, 1) * 255 + 0.5).astype(np.uint8)
    Image.fromarray(data).save(asset(path), quality=quality, optimize=True)


# glTF -----------------------------------------------------------------------------------------


class Glb:
    """A binary glTF file, from which the game reads models and clips."""

    FLOAT, BYTE, SHORT, INT = 5126, 5121, 5123, 5125

    def __init__(self):
        self.blob = bytearray()
        self.json = {
            "asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": []}], "nodes": [], "accessors": [],
            "bufferViews": []
        }

    def _list(self, name):
        return self.json.setdefault(name, [])

    def array(self, values, kind, component=FLOAT, target=None, normalized=False, bounds=False):
        """Adds an array of numbers. `kind` is "SCALAR", "VEC3" and so on."""
        dtype = {self.FLOAT: np.float32, self.BYTE: np.uint8, self.SHORT: np.uint16, self.INT: np.uint32}[component]
        values = np.ascontiguousarray(values, dtype)
        self.blob += b"\0" * (-len(self.blob) % 4)
        view = {"buffer": 0, "byteOffset": len(self.blob), "byteLength": values.nbytes}
        if target:
            view["target"] = target
        self.blob += values.tobytes()
        self._list("bufferViews").append(view)
        accessor = {
            "bufferView": len(self.json["bufferViews"]) - 1, "componentType": component, "count": len(values),
            "type": kind
        }
        if normalized:
            accessor["normalized"] = True
        if bounds:
            flat = values.reshape(len(values), -1)
            accessor["min"], accessor["max"] = flat.min(0).tolist(), flat.max(0).tolist()
        self._list("accessors").append(accessor)
        return len(self.json["accessors"]) - 1

    def node(self, name, parent=None, at=(0, 0, 0), **more):
        """Adds a node at a position in the game's coordinates."""
        entry = {"name": name, **more}
        if any(at):
            entry["translation"] = [float(-at[0]), float(at[1]), float(at[2])]
        self.json["nodes"].append(entry)
        index = len(self.json["nodes"]) - 1
        if parent is None:
            self.json["scenes"][0]["nodes"].append(index)
        else:
            self.json["nodes"][parent].setdefault("children", []).append(index)
        return index

    def material(self, name, texture=None, colour=(1, 1, 1, 1), alpha=None, double=False, rough=1):
        for index, known in enumerate(self._list("materials")):
            if known["name"] == name:
                return index
        surface = {"baseColorFactor": [float(c) for c in colour], "metallicFactor": 0, "roughnessFactor": rough}
        if texture:
            uris = [i["uri"] for i in self._list("images")]
            if texture not in uris:
                self._list("images").append({"uri": texture})
                self._list("samplers") or self._list("samplers").append({"wrapS": 10497, "wrapT": 10497})
                self._list("textures").append({"source": len(uris), "sampler": 0})
                uris.append(texture)
            surface["baseColorTexture"] = {"index": uris.index(texture)}
        entry = {"name": name, "pbrMetallicRoughness": surface}
        if alpha:
            entry["alphaMode"] = alpha
        if double:
            entry["doubleSided"] = True
        self.json["materials"].append(entry)
        return len(self.json["materials"]) - 1

    def mesh(self, made, materials, joints=None, origin=(0, 0, 0)):
        """Adds a Blender object's mesh.

        `materials` is a function that returns (texture or None, options) for a material's name.
        """
        data = made.evaluated_get(bpy.context.evaluated_depsgraph_get()).to_mesh()
        data.calc_normals_split()
        data.calc_loop_triangles()

        def read(source, name, width, dtype=np.float32):
            values = np.empty(len(source) * width, dtype)
            source.foreach_get(name, values)
            return values.reshape(-1, width) if width > 1 else values

        def gltf(v):
            return np.stack([v[:, 0], v[:, 2], -v[:, 1]], 1)

        corner = read(data.loops, "vertex_index", 1, np.int32)
        shift = np.array([-origin[0], origin[1], origin[2]], np.float32)
        columns = [gltf(read(data.vertices, "co", 3))[corner] - shift, gltf(read(data.loops, "normal", 3))]
        uv = read(data.uv_layers.active.data, "uv", 2) if data.uv_layers.active else np.zeros((len(corner), 2))
        columns.append(np.stack([uv[:, 0], 1 - uv[:, 1]], 1))
        shade = data.color_attributes.get("Shade")
        if shade:
            columns.append(read(shade.data, "color", 4))
        if joints:
            columns.extend(self._weights(made, data, joints, corner))
        triangles = read(data.loop_triangles, "loops", 3, np.int32)
        which = read(data.loop_triangles, "material_index", 1, np.int32)
        table = np.concatenate(columns, 1).astype(np.float32)
        widths = np.cumsum([c.shape[1] for c in columns])[:-1]
        primitives = []
        for index, material in enumerate(made.data.materials):
            chosen = triangles[which == index]
            if not len(chosen):
                continue
            _, first, back = np.unique(np.round(table[chosen.ravel()], 5), axis=0, return_index=True,
                                       return_inverse=True)
            parts = np.split(table[chosen.ravel()][first], widths, 1)
            attributes = {
                "POSITION": self.array(parts[0], "VEC3", target=34962,
                                       bounds=True), "NORMAL": self.array(parts[1], "VEC3", target=34962),
                "TEXCOORD_0": self.array(parts[2], "VEC2", target=34962)
            }
            rest = parts[3:]
            if shade:
                attributes["COLOR_0"] = self.array(np.rint(rest.pop(0) * 255), "VEC4", self.BYTE, 34962, True)
            if joints:
                attributes["JOINTS_0"] = self.array(rest[0], "VEC4", self.BYTE, 34962)
                attributes["WEIGHTS_0"] = self.array(rest[1], "VEC4", target=34962)
            size = self.SHORT if len(first) < 65536 else self.INT
            texture, options = materials(material.name)
            primitives.append({
                "attributes": attributes, "indices": self.array(back, "SCALAR", size, 34963),
                "material": self.material(options.pop("name", material.name), texture, **options)
            })
        self._list("meshes").append({"name": made.name, "primitives": primitives})
        return len(self.json["meshes"]) - 1

    @staticmethod
    def _weights(made, data, joints, corner):
        order = [joints.index(g.name) for g in made.vertex_groups]
        index, weight = np.zeros((len(data.vertices), 4)), np.zeros((len(data.vertices), 4))
        for v, vertex in enumerate(data.vertices):
            best = sorted(((g.weight, order[g.group]) for g in vertex.groups), reverse=True)[:4]
            total = sum(w for w, _ in best) or 1
            for i, (w, joint) in enumerate(best):
                index[v, i], weight[v, i] = joint, w / total
        return index[corner], weight[corner]

    def skin(self, nodes, places):
        """Adds a skin whose joints have no rotation in the bind pose.

        `places` are their positions in that pose, in the game's coordinates.
        """
        matrices = np.tile(np.eye(4, dtype=np.float32), (len(nodes), 1, 1))
        for i, place in enumerate(places):
            matrices[i, 3, :3] = place[0], -place[1], -place[2]
        self._list("skins").append(
            {"joints": nodes, "inverseBindMatrices": self.array(matrices.reshape(-1, 16), "MAT4")})
        return len(self.json["skins"]) - 1

    def animation(self, name, times, turns, moves):
        """Adds a clip in the game's coordinates.

        `turns` is {node: quaternions (x, y, z, w)}, `moves` is {node: positions}.
        """
        clock = self.array(np.asarray(times), "SCALAR", bounds=True)
        samplers, channels = [], []
        for path, tracks, kind, sign in (("rotation", turns, "VEC4", (1, -1, -1, 1)), ("translation", moves, "VEC3",
                                                                                       (-1, 1, 1))):
            for node, values in tracks.items():
                samplers.append({"input": clock, "output": self.array(np.asarray(values) * sign, kind)})
                channels.append({"sampler": len(samplers) - 1, "target": {"node": node, "path": path}})
        self._list("animations").append({"name": name, "samplers": samplers, "channels": channels})

    def save(self, path):
        self.blob += b"\0" * (-len(self.blob) % 4)
        self.json["buffers"] = [{"byteLength": len(self.blob)}]
        text = json.dumps({k: v for k, v in self.json.items() if v != []}, separators=(",", ":")).encode()
        text += b" " * (-len(text) % 4)
        with open(asset(path), "wb") as file:
            file.write(struct.pack("<III", 0x46546C67, 2, 28 + len(text) + len(self.blob)))
            file.write(struct.pack("<II", len(text), 0x4E4F534A) + text)
            file.write(struct.pack("<II", len(self.blob), 0x004E4942) + self.blob)

"""What levels are built from: walls, rock, shared props, and named places for the scene."""
import contextlib

import bmesh
import numpy as np

import kit
from kit import Shape, rgb, turn
from prints import HEIGHT, PRINTS, WIDTH

# Material: (metres covered by one texture, surface tag).
MATERIALS = {
    "Ground": (4.5, "Ground"), "Asphalt": (4, "Concrete"), "Rock": (6, "Concrete"), "Block": (2.4, "Concrete"),
    "Concrete": (4, "Concrete"), "Brick": (1.6, "Brick"), "Plaster": (4, "Plaster"), "Planks": (1.5, "Wood"),
    "Crate": (1.2, "ThinWood"), "Sheet": (2.0, "ThinMetal"), "Steel": (2.5, "Metal"), "Heavy": (5, "SolidMetal"),
    "Tile": (1.6, "Tile"), "Cardboard": (1, "Cardboard"), "Grate": (1.2, "MetalGrate"), "Glass": (2, "Glass"),
    "Water": (8, "Ground"), "Timber": (1.8, "Wood"), "Beam": (1.8, "Wood"), "Sack": (0.7, "Ground"),
    "Prints": (1, "Concrete")
}
TEXTURES = {"Crate": "Boards", "Timber": "Boards", "Beam": "Boards", "Heavy": "Steel", "Glass": None}
UPRIGHT = ("Timber", )  # posts: their grain is vertical


class Level(Shape):
    """A level under construction. Its `solid` parts stop players and shots where they are drawn."""

    def __init__(self, seed=1):
        super().__init__()
        self.tint = self.mesh.loops.layers.float_color.new("Tint")
        self.solids, self.places, self.tracks = {}, [], []
        self.random = np.random.RandomState(seed)

    @contextlib.contextmanager
    def at(self, x, y, z, yaw=0, scale=1.0):
        """Moves and rotates all parts that are added inside the `with` block."""
        outer = self.base
        inner = np.eye(4)
        inner[:3, :3], inner[:3, 3] = turn(y=yaw) * scale, (x, y, z)
        self.base = outer @ inner
        yield
        self.base = outer

    def part(self, points, faces, material, tint="#FFFFFF", solid=True, rotate=None, at=(0, 0, 0), bevel=0, **more):
        made = super().part(points, faces, material, rotate=rotate, at=at, bevel=bevel, **more)
        axes = self.base[:3, :3] @ (np.eye(3) if rotate is None else rotate)
        axes = axes / np.linalg.norm(axes, axis=0)
        size, colour = MATERIALS[material][0], (*rgb(tint), 1)
        for face in made:
            normal = np.array([-face.normal.x, face.normal.z, -face.normal.y])
            if abs(normal[1]) > 0.75:
                u, v = axes[:, 0], axes[:, 2]
            else:
                u = np.cross((0, 1, 0), normal)
                u, v = u / np.linalg.norm(u), np.array([0, 1, 0])
                if material in UPRIGHT:
                    u, v = v, u
            for loop in face.loops:
                p = np.array([-loop.vert.co.x, loop.vert.co.z, -loop.vert.co.y])
                loop[self.uv].uv = (p @ u / size, p @ v / size)
                loop[self.tint] = colour
        if solid:
            self.solid(material).part(points, faces, material, rotate=rotate, at=at)
        return made

    def solid(self, material):
        """Returns a shape whose parts stop players and shots without being drawn."""
        shape = self.solids.setdefault(MATERIALS[material][1], Shape())
        shape.base = self.base
        return shape

    def slab(self, x0, x1, y0, y1, z0, z1, material, **more):
        """Adds a box between these coordinates."""
        return self.box(((x0 + x1) / 2, (y0 + y1) / 2, (z0 + z1) / 2), (x1 - x0, y1 - y0, z1 - z0), material, **more)

    def print(self, name, x, y, z, yaw=0, width=None, lying=False, tint="#FFFFFF"):
        """Adds a print from prints.py, centred on a point.

        It is on a wall that faces `yaw` or, if `lying`, on the ground.
        """
        left, top, across, down, usual = PRINTS[name]
        w = (width or usual) / 2
        h = w * down / across
        corners = [(-w, 0.015, h), (w, 0.015, h), (w, 0.015, -h), (-w, 0.015, -h)] if lying else [(w, h, 0.015),
                                                                                                  (-w, h, 0.015),
                                                                                                  (-w, -h, 0.015),
                                                                                                  (w, -h, 0.015)]
        with self.at(x, y, z, yaw):
            face, = self.part(corners, [(0, 1, 2, 3)], "Prints", tint, solid=False)
            outward = kit.to_blender(self.base[:3, :3] @ ((0, 1, 0) if lying else (0, 0, 1)))
            places = [kit.to_blender((self.base @ (*corner, 1))[:3]) for corner in corners]
        if face.normal.dot(outward) < 0:
            face.normal_flip()
        for loop in face.loops:
            corner = min(range(4), key=lambda i: (places[i] - loop.vert.co).length)
            loop[self.uv].uv = ((left + across * (corner in (1, 2))) / WIDTH, 1 - (top + down * (corner > 1)) / HEIGHT)

    def wall(self, start, end, height, material, thick=0.4, doors=(), base=0.0, cap=False, coat=None, **more):
        """Adds a wall from one (x, z) to another.

        `doors` are (distance from `start` to the middle, width, bottom, top). `cap` adds posts and coping,
        and `coat` (height, colour) adds paint up to that height.
        """
        start, end = np.array(start, float), np.array(end, float)
        length = np.linalg.norm(end - start)
        yaw = np.degrees(np.arctan2(end[0] - start[0], end[1] - start[1]))
        with self.at(start[0], base, start[1], yaw):
            done = 0.0
            for along, width, low, high in [*sorted(doors), (length, 0, 0, height)]:
                for z0, z1, y0, y1 in ((done, along - width / 2, 0, height), (along - width / 2, along + width / 2, 0,
                                                                              low), (along - width / 2,
                                                                                     along + width / 2, high, height)):
                    if z1 - z0 > 0.01 and y1 - y0 > 0.01:
                        self.slab(-thick / 2, thick / 2, y0, y1, z0, z1, material, **more)
                    if coat and y0 == 0 and z1 - z0 > 0.01 and y1 > 0.01:
                        self.slab(-thick / 2 - 0.012, thick / 2 + 0.012, 0, min(y1, coat[0]), z0 - 0.012, z1 + 0.012,
                                  material, tint=coat[1], solid=False)
                if cap:
                    z0, z1 = done, along - width / 2
                    self.slab(-thick / 2 - 0.08, thick / 2 + 0.08, height, height + 0.14, z0 - 0.08, z1 + 0.08,
                              material, tint="#C9C2B4")
                    for z in (z0, z1):
                        self.slab(-thick / 2 - 0.07, thick / 2 + 0.07, 0, height, z - 0.2, z + 0.2, material,
                                  tint="#D6CFC0")
                done = along + width / 2
            if height >= 2.2 and thick >= 0.3:
                self._occluders(length, height, thick, doors)

    def _occluders(self, length, height, thick, doors):
        done = 0.0
        for along, width in [(d[0], d[1]) for d in sorted(doors)] + [(length, 0.0)]:
            if along - width / 2 - done > 1.5:
                self.hide((0, height / 2, (done + along - width / 2) / 2),
                          (thick * 0.6, height - 0.2, along - width / 2 - done - 0.2))
            done = along + width / 2

    def hide(self, at, size):
        """Adds a box, placed like a part, that hides players behind it from view and from the radar."""
        yaw = np.degrees(np.arctan2(self.base[0, 2], self.base[2, 2]))
        self.place("Occluder", (self.base @ (*at, 1))[:3], size, yaw)

    def place(self, name, at, size=(1, 1, 1), yaw=0):
        """Adds a named box for the scene: a zone, bomb site, occluder, barrier or sound."""
        self.places.append((name, at, size, yaw))

    def track(self, *line, width=1.6):
        """Makes the ground lighter along a line of (x, z), where wheels and boots have worn it."""
        self.tracks.append((np.array(line, float), width))

    def _worn(self, spots):
        """Returns how worn the ground is at each point, from 0 to 1."""
        most = np.zeros(len(spots))
        for line, width in self.tracks:
            for a, b in zip(line, line[1:]):
                part = np.clip(((spots - a) @ (b - a)) / ((b - a) @ (b - a)), 0, 1)
                away = np.linalg.norm(spots - a - part[:, None] * (b - a), axis=1)
                most = np.maximum(most, np.exp(-(away / width)**2))
        return most

    def mark(self, x0, x1, z0, z1, tint="#E9E4D8"):
        """Adds a painted rectangle on the ground."""
        self.slab(x0, x1, 0.0, 0.02, z0, z1, "Concrete", tint=tint, solid=False)

    def enclose(self, west, east, south, north, height=40):
        """Adds invisible walls that keep players and objects inside the level, whatever players climb."""
        x, z, width, depth = (west + east) / 2, (south + north) / 2, east - west, north - south
        for at, size in (((west - 1, z), (2, depth + 4)), ((east + 1, z), (2, depth + 4)), ((x, south - 1), (width, 2)),
                         ((x, north + 1), (width, 2))):
            self.place("Barrier", (at[0], height / 2 - 1, at[1]), (size[0], height, size[1]))

    def save(self, path, smooth_angle=30, detail=3.0):
        """Writes the drawn mesh, a collider for each surface, and the places."""
        made = self.object("Level")
        _refine(made, detail)
        _crease(made, smooth_angle)
        kit.drop_hidden(made, 0.8)
        solids = [shape.object("Collider" + surface, 0) for surface, shape in sorted(self.solids.items())]
        kit.occlude(made, 2.6, 36, 0.40, solids)
        tints, shades = made.data.attributes["Tint"].data, made.data.color_attributes["Shade"].data
        loops = made.data.loops
        ground = [i for i, m in enumerate(made.data.materials) if m.name in ("Ground", "Asphalt", "Rock")]
        soft = {l for p in made.data.polygons if p.material_index in ground for l in p.loop_indices}
        spots = np.array([v.co for v in made.data.vertices], np.float32)
        patches = 0.78 + 0.34 * kit.noise(spots, 0.13, 5, 3) + 0.16 * self._worn(spots[:, :2] * -1)
        for index, (tint, shade) in enumerate(zip(tints, shades)):
            light = shade.color[0]
            if index in soft:
                light *= patches[loops[index].vertex_index]
            cool = np.array((0.94, 0.97, 1.0))**(3 * (1 - light))
            colour = np.array(tint.color[:3])
            colour *= colour.mean()**-0.38  # lighter, but just as saturated
            shade.color = (*np.minimum(colour * light * cool, 1), 1)
        file = kit.Glb()
        folder = "../" * path.count("/") + "Textures/"

        def look(name):
            texture = TEXTURES.get(name, name)
            if name == "Glass":
                return None, {"colour": (0.55, 0.75, 0.85, 0.35), "alpha": "BLEND"}
            if name == "Prints":
                return folder + "Prints.png", {"alpha": "BLEND"}
            if name == "Water":
                return None, {"colour": (0.075, 0.20, 0.25, 1)}
            if name == "Grate":
                return folder + "Grate.png", {"alpha": "MASK", "double": True}
            return folder + texture + ".jpg", {"name": texture}

        file.node("Level", mesh=file.mesh(made, look))
        count = 0
        for solid in solids:
            file.node(solid.name, mesh=file.mesh(solid, lambda _: (None, {"name": "Collider"})))
            count += len(solid.data.loop_triangles)
        for name, at, size, yaw in self.places:
            half = np.radians(yaw) / 2
            file.node(name, at=at, scale=[float(s) for s in size],
                      rotation=[0, -float(np.sin(half)), 0, float(np.cos(half))])
        file.save(path)
        print(path, "triangles", len(made.data.loop_triangles), "colliders", count, "places", len(self.places))
        return made


def _refine(made, length):
    """Splits long edges, because soft shadows are only computed at corners."""
    mesh = bmesh.new()
    mesh.from_mesh(made.data)
    for _ in range(7):
        long = [e for e in mesh.edges if e.calc_length() > length and any(len(f.verts) <= 4 for f in e.link_faces)]
        if not long:
            break
        bmesh.ops.subdivide_edges(mesh, edges=long, cuts=1, use_grid_fill=True)
    mesh.to_mesh(made.data)
    mesh.free()


def _crease(made, angle):
    """Makes edges sharp from that angle on, except those of cloth."""
    soft = [i for i, material in enumerate(made.data.materials) if material.name == "Sack"]
    mesh = bmesh.new()
    mesh.from_mesh(made.data)
    for edge in mesh.edges:
        edge.smooth = edge.calc_face_angle(0) < np.radians(angle) or all(f.material_index in soft
                                                                         for f in edge.link_faces)
    mesh.to_mesh(made.data)
    mesh.free()
    made.data.auto_smooth_angle = np.pi


def rock(level, outline, height, material="Rock", tint="#F4E9D6", inside=False, benches=4, rough=0.45, seed=None):
    """Rock in rough benches on an outline of (x, z). With `inside`, the outline is a pit surrounded by rock.

    The foot of the rock follows the outline exactly, so that no player slips behind it.
    """
    rng = np.random.RandomState(level.random.randint(1 << 30) if seed is None else seed)
    corners, line = np.array(outline, float), []
    for a, b in zip(corners, np.roll(corners, -1, 0)):
        count = max(1, round(np.linalg.norm(b - a) / 2.9))
        line += [a + (b - a) * i / count for i in range(count)]
    line = np.array(line)
    centre = corners.mean(0)
    ahead, behind = np.roll(line, -1, 0), np.roll(line, 1, 0)
    along = (ahead - behind) / np.linalg.norm(ahead - behind, axis=1)[:, None]
    inward = np.stack([-along[:, 1], along[:, 0]], 1)
    inward *= np.sign(((centre - line) * inward).sum(1))[:, None] * (-1 if inside else 1)
    count, points, back = len(line), [], np.zeros(len(line))
    tops = height * (1 + 0.16 * np.sin(np.arange(count) * 0.55 + seed_of(rng)) + rng.uniform(-0.1, 0.1, count))
    for bench in range(benches):
        low = tops * bench / benches + (0 if bench == 0 else rng.uniform(-0.3, 0.3, count))
        high = tops * (bench + 1) / benches + rng.uniform(-0.3, 0.3, count)
        for y, lean in ((low, 0.0), (high, 0.12)):
            back = back + lean * rng.uniform(0.3, 1.6, count)
            shift = back if bench or lean else back * 0
            points += [(p[0], h, p[1]) for p, h in zip(line + inward * shift[:, None], y)]
        back = back + rough * rng.uniform(0.2, 1.7, count)
    faces = []
    for row in range(2 * benches - 1):
        for i in range(count):
            j = (i + 1) % count
            a, b, c, d = row * count + i, row * count + j, (row + 1) * count + j, (row + 1) * count + i
            faces += [(a, b, c), (a, c, d)] if (i + row) % 2 else [(a, b, d), (b, c, d)]
    last = (2 * benches - 1) * count
    if inside:
        points += [(p[0], h - 2.5, p[1])
                   for p, h in zip(line + inward * (back + 5)[:, None], tops)]  # slopes down behind the edge
        faces += [(last + i, last + (i + 1) % count, last + count + (i + 1) % count, last + count + i)
                  for i in range(count)]
    else:
        points.append((*centre[:1], tops.mean() * 1.04, centre[1]))
        faces += [(last + i, last + (i + 1) % count, len(points) - 1) for i in range(count)]
        faces.append(tuple(range(count)))
    made = level.part(points, faces, material, tint=tint)
    if inside and made[0].normal.dot(kit.to_blender((*(centre - line[0])[:1], 0, (centre - line[0])[1]))) < 0:
        bmesh.ops.reverse_faces(level.mesh, faces=made)
        shape = level.solids[MATERIALS[material][1]]
        shape.mesh.faces.ensure_lookup_table()
        bmesh.ops.reverse_faces(shape.mesh, faces=shape.mesh.faces[-len(faces):])


def seed_of(rng):
    return rng.uniform(0, 6)


# Props: most stand on the ground, at the position set by `level.at` ----------------------------


def crate(level, size=1.1, tint="#F0DDBB"):
    """Boards in a protruding frame, with a diagonal brace on two sides."""
    level.box((0, size / 2, 0), (size - 0.07, size - 0.07, size - 0.07), "Crate", tint=tint)
    t, h, frame = 0.11, size / 2, "#B98F5E"
    for x in (-1, 1):
        for z in (-1, 1):
            level.box((x * (h - t / 2), h, z * (h - t / 2)), (t, size, t), "Timber", tint=frame, solid=False)
        for y in (t / 2, size - t / 2):
            level.box((x * (h - t / 2), y, 0), (t, t, size - 2 * t), "Crate", tint=frame, solid=False)
            level.box((0, y, x * (h - t / 2)), (size - 2 * t, t, t), "Crate", tint=frame, solid=False)
        level.box((0, h, x * (h - 0.03)), (t, (size - 2 * t) * 1.36, 0.03), "Timber", tint=frame, solid=False,
                  rotate=turn(z=45))


def container(level, tint="#2F8F9B", length=6.0, open_end=False):
    """A steel container to stand on or, with an open end, to hide in."""
    w, h, t = 2.4, 2.6, 0.08
    if not open_end:
        level.slab(-w / 2 + 0.05, w / 2 - 0.05, 0.1, h - 0.05, -length / 2 + 0.05, length / 2 - 0.05, "Sheet",
                   tint=tint)
        level.hide((0, h / 2, 0), (w - 0.3, h - 0.3, length - 0.3))
    else:
        for x in (-1, 1):
            level.hide((x * (w - t) / 2, h / 2, 0), (t / 2, h - 0.3, length - 0.3))
            level.slab(x * w / 2 - t * (x > 0), x * w / 2 + t * (x < 0), 0.1, h, -length / 2, length / 2, "Sheet",
                       tint=tint)
        level.slab(-w / 2, w / 2, h - t, h, -length / 2, length / 2, "Sheet", tint=tint)
        level.slab(-w / 2, w / 2, 0.02, 0.12, -length / 2, length / 2, "Planks", tint="#A9977C")
        level.slab(-w / 2, w / 2, 0.1, h, -length / 2, -length / 2 + t, "Sheet", tint=tint)
        for x in (-1, 1):
            level.box((x * (w / 2 + 0.55), 1.32, length / 2 + 0.35), (1.15, 2.35, 0.06), "Steel", tint=tint,
                      rotate=turn(y=-x * 40))
    frame = "#" + "".join(f"{int(c * 200):02X}" for c in rgb(tint))
    for x in (-1, 1):
        for z in (-1, 1):
            level.box((x * (w / 2 - 0.05), h / 2, z * (length / 2 - 0.05)), (0.14, h, 0.14), "Steel", tint=frame,
                      solid=False)
        for y in (0.07, h - 0.05):
            level.box((x * (w / 2 - 0.05), y, 0), (0.12, 0.14, length), "Steel", tint=frame, solid=False)
    for z in (-1, 1) if not open_end else (-1, ):
        for y in (0.07, h - 0.05):
            level.box((0, y, z * (length / 2 - 0.05)), (w, 0.14, 0.12), "Steel", tint=frame, solid=False)
        for x in (-0.55, 0.55):
            level.tube((x, 0.2, z * (length / 2 + 0.03)), (x, h - 0.2, z * (length / 2 + 0.03)), 0.025, "Steel", 5,
                       tint="#B9BEC2", solid=False)
    paint = "#FFFFFF" if rgb(tint).mean() < 0.72 else "#2B4A66"
    logo = ("Tarnline", "Keldor")[level.random.randint(2)]
    for yaw in (-90, 90):
        side = np.sign(yaw) * (w / 2 + 0.005)
        level.print(logo, side, 1.42, -0.3, yaw, tint=paint)
        level.print("ContainerNumber", side, 2.1, np.sign(yaw) * (length / 2 - 0.95), yaw, 1.1, tint=paint)


def barrel(level, tint="#C8642E"):
    rings = [((0, y, 0), (r, 0, 0), (0, 0, r)) for y, r in ((0, 0.29), (0.29, 0.29), (0.31, 0.305), (0.33, 0.29),
                                                            (0.59, 0.29), (0.61, 0.305), (0.63, 0.29), (0.9, 0.29))]
    level.loft(rings, "Steel", 12, tint=tint, solid=False)
    level.tube((0, 0, 0), (0, 0.9, 0), 0.29, "Steel", 8, tint=tint)


def stone(level, x=2.2, y=1.2, z=1.4, tint="#FFFFFF"):
    """A block sawn out of the rock."""
    level.box((0, y / 2, 0), (x, y, z), "Block", 0.045, tint=tint)


def boulder(level, size=1.0, tint="#E9D6B4", seed=0):
    rng = np.random.RandomState(seed)
    rings = [((0.1 * rng.randn() * size, h * size, 0.1 * rng.randn() * size),
              (r * size * (0.85 + 0.3 * rng.rand()), 0, 0), (0, 0, r * size * (0.85 + 0.3 * rng.rand())), 0.3)
             for h, r in ((-0.1, 0.62), (0.22, 0.70), (0.55, 0.52), (0.78, 0.25))]
    level.loft(rings, "Rock", 7, smooth=False, tint=tint)


def sandbags(level, length=2.6, rows=4):
    """A low wall of sandbags, each row offset by half a bag."""
    count = int(length / 0.62)
    for row in range(rows):
        for i in range(count):
            x, y = (i - (count - 1) / 2) * 0.62 + 0.16 * (-1)**row, 0.1 + row * 0.18
            tint = ("#E0CCA0", "#CDB88A", "#EBD9B2")[level.random.randint(3)]
            level.loft([((x + dx, y, 0), (0, 0, r * 0.235), (0, r * 0.115, 0), 0.2)
                        for dx, r in ((-0.35, 0.55), (-0.23, 1.08), (0.23, 1.08), (0.35, 0.55))], "Sack", 6, tint=tint,
                       solid=False, rotate=turn(y=level.random.uniform(-5, 5)))
    level.solid("Sack").box((0, rows * 0.09 - 0.03, 0), (length - 0.1, rows * 0.18 - 0.06, 0.26), "Sack")


def barrier(level, length=2.4, tint="#E9E4D8", stripe="#D0703A"):
    """A road barrier along x, a little lower than a crouching player."""
    profile = ((-0.3, 0), (-0.3, 0.14), (-0.15, 0.42), (-0.1, 0.95), (0.1, 0.95), (0.15, 0.42), (0.3, 0.14), (0.3, 0))
    points = [(x, y, z) for x in (-length / 2, length / 2) for z, y in profile]
    faces = [(i, (i + 1) % 8, (i + 1) % 8 + 8, i + 8) for i in range(8)] + [tuple(range(8)), tuple(range(8, 16))]
    level.part(points, faces, "Concrete", tint=tint)
    for x in np.arange(-length / 2 + 0.3, length / 2 - 0.1, 0.6):
        for z in (-1, 1):
            level.box((x, 0.72, z * 0.125), (0.3, 0.16, 0.01), "Steel", tint=stripe, solid=False,
                      rotate=turn(x=-z * 5.4))


def pipe(level, length=2.6, radius=0.95, thick=0.13, sides=12, tint="#E3DFD4"):
    """A concrete pipe along z: cover on two sides, open on the others."""
    points, faces = [], []
    for r, z in ((radius, -1), (radius, 1), (radius - thick, 1), (radius - thick, -1)):
        for i in range(sides):
            a = 2 * np.pi * (i + 0.5) / sides
            points.append((r * np.sin(a), radius + r * np.cos(a), z * length / 2))
    for ring in range(4):
        for i in range(sides):
            j, after = (i + 1) % sides, (ring + 1) % 4 * sides
            faces.append((ring * sides + i, ring * sides + j, after + j, after + i))
    level.part(points, faces, "Concrete", tint=tint)


def pipes(level):
    """Two pipes side by side, and one on top."""
    for x, y, z in ((-0.97, 0, 0), (0.97, 0, 0.2), (0, 1.66, -0.1)):
        with level.at(x, y, z):
            pipe(level)


def excavator(level, tint="#E0A040"):
    """An excavator on tracks, its arm raised to be seen from afar."""
    for x in (-1, 1):
        level.loft([((x * 1.15 + dx, 0.42, 0), (0, 0, 1.95), (0, 0.42, 0), 0.45) for dx in (-0.28, 0.28)], "Steel", 10,
                   smooth=False, tint="#33373B")
    level.tube((0, 0.5, 0), (0, 0.95, 0), 0.8, "Heavy", 10, tint="#3D434A")
    level.box((0, 1.5, -0.55), (2.5, 1.1, 2.5), "Heavy", 0.06, tint=tint)
    level.box((0, 1.55, -1.9), (2.4, 0.95, 0.5), "Heavy", 0.1, tint="#3D434A")
    level.box((-0.75, 1.95, 1.05), (1.0, 2.0, 1.35), "Heavy", 0.05, taper=(0.9, 0.8), lean=(0, -0.1), tint=tint)
    level.box((-0.75, 2.2, 1.62), (0.8, 1.1, 0.06), "Steel", rotate=turn(x=-11), tint="#2B3F4C", solid=False)
    for x in (-1.26, -0.24):
        level.box((x, 2.25, 1.0), (0.05, 0.95, 0.85), "Steel", tint="#2B3F4C", solid=False)
    joints = [(0.35, 1.6, 0.7), (0.35, 4.9, 2.9), (0.35, 4.4, 5.0), (0.35, 2.3, 5.5)]
    for start, end, thick in zip(joints, joints[1:], (0.42, 0.36, 0.28)):
        (_, y0, z0), (_, y1, z1) = start, end
        length = np.hypot(y1 - y0, z1 - z0)
        level.box((0.35, (y0 + y1) / 2, (z0 + z1) / 2), (thick, thick, length + 0.3), "Heavy", 0.03, tint=tint,
                  rotate=turn(x=-np.degrees(np.arctan2(y1 - y0, z1 - z0))))
    level.tube((0.35, 2.2, 1.9), (0.35, 3.6, 2.1), 0.09, "Steel", 6, tint="#B9BEC2", solid=False)
    level.box((0.35, 1.85, 5.35), (1.1, 0.9, 0.8), "Heavy", 0.04, taper=(1, 0.55), tint="#3D434A")


def silo(level, tint="#E4E0D6", stripe="#B5452F"):
    """A tower on legs, high enough to be seen from afar. Players can walk under it."""
    for x in (-1, 1):
        for z in (-1, 1):
            level.box((x * 1.15, 1.7, z * 1.15), (0.24, 3.4, 0.24), "Steel", tint="#5E6B73")
        level.box((x * 1.15, 2.6, 0), (0.1, 0.12, 2.3), "Steel", tint="#5E6B73", solid=False)
        level.box((0, 2.6, x * 1.15), (2.3, 0.12, 0.1), "Steel", tint="#5E6B73", solid=False)
    rings = ((2.5, 0.35), (3.5, 1.75), (5.9, 1.75), (5.9, 1.78), (6.9, 1.78), (6.9, 1.75), (9.0, 1.75), (9.9, 0.3))
    for part, colour in ((rings[:3], tint), (rings[3:5], stripe), (rings[5:], tint)):
        level.loft([((0, y, 0), (r, 0, 0), (0, 0, r)) for y, r in part], "Steel", 14, tint=colour)
    for x in (-0.22, 0.22):
        level.box((x, 6.0, 1.83), (0.05, 6.6, 0.05), "Steel", tint="#5E6B73", solid=False)


def pallet(level, tint="#D9BE93"):
    for y, z, size in [(0.13, z, (1.2, 0.03, 0.14)) for z in (-0.42, -0.21, 0, 0.21, 0.42)]:
        level.box((0, y, z), size, "Crate", tint=tint, solid=False)
    for x in (-0.54, 0, 0.54):
        level.box((x, 0.06, 0), (0.1, 0.11, 1.0), "Crate", tint=tint, solid=False)
    level.box((0, 0.07, 0), (1.18, 0.13, 0.96), "Crate", tint=tint)


def spool(level, tint="#D9BE93"):
    """A cable drum on its side."""
    for y in (0.06, 0.94):
        level.tube((0, y - 0.05, 0), (0, y + 0.05, 0), 0.75, "Crate", 14, tint=tint, smooth=False)
    level.tube((0, 0.1, 0), (0, 0.9, 0), 0.42, "Steel", 12, tint="#3A3F45")


def tyres(level, count=3):
    for i in range(count):
        rings = [((0, i * 0.27 + y, 0), (r, 0, 0), (0, 0, r))
                 for y, r in ((0.0, 0.40), (0.05, 0.52), (0.2, 0.52), (0.25, 0.40))]
        level.loft(rings, "Steel", 12, tint="#33363A")


def lamp_post(level, height=5.5, arm=1.2):
    level.box((0, 0.15, 0), (0.5, 0.3, 0.5), "Concrete", 0.04)
    level.tube((0, 0.3, 0), (0, height, 0), 0.07, "Steel", 8, end_radius=0.05, tint="#5B656D")
    level.tube((0, height - 0.05, 0), (0, height + 0.15, arm), 0.04, "Steel", 6, tint="#5B656D", solid=False)
    level.box((0, height + 0.12, arm + 0.1), (0.26, 0.1, 0.6), "Steel", 0.03, tint="#3D464D", solid=False)
    level.box((0, height + 0.06, arm + 0.1), (0.2, 0.03, 0.5), "Steel", tint="#FFF3CF", solid=False)


def fence(level, length=6.0, height=2.2):
    for x in np.arange(-length / 2, length / 2 + 0.01, length / max(1, round(length / 2))):
        level.tube((x, 0, 0), (x, height + 0.05, 0), 0.04, "Steel", 6, tint="#7C868F")
    level.box((0, height / 2, 0), (length, height - 0.1, 0.02), "Grate", tint="#9AA5AD")
    level.tube((-length / 2, height, 0), (length / 2, height, 0), 0.03, "Steel", 6, tint="#7C868F", solid=False)


def canopy(level, tint, width=5.0, depth=3.6):
    """A team's camp: cloth on four poles, with its edges hanging down."""
    for x in (-1, 1):
        for z in (-1, 1):
            level.tube((x * width / 2, 0, z * depth / 2), (x * width / 2, 2.5, z * depth / 2), 0.05, "Steel", 6,
                       tint="#7C868F")
        level.box((x * width / 4, 2.72, 0), (width / 2 + 0.1, 0.05, depth + 0.2), "Sack", tint=tint,
                  rotate=turn(z=-x * np.degrees(np.arctan2(0.45, width / 2))))
    for z in (-1, 1):
        level.box((0, 2.4, z * (depth / 2 + 0.08)), (width + 0.1, 0.26, 0.03), "Sack", tint="#F1E6CE", solid=False)


def flag(level, tint, height=5.4):
    """A long banner on a pole, in a team's colour."""
    level.tube((0, 0, 0), (0, height, 0), 0.05, "Steel", 6, tint="#C3CACF")
    level.box((0.48, height - 1.25, 0), (0.86, 2.3, 0.02), "Sack", tint=tint, solid=False)
    level.box((0.48, height - 1.0, 0), (0.86, 0.22, 0.03), "Sack", tint="#F1E6CE", solid=False)


def tufts(level, spots):
    """Dry grass where nobody walks: two crossed pictures at each of the `spots` (x, z)."""
    for x, z in spots:
        size, yaw = level.random.uniform(0.45, 0.8), level.random.uniform(0, 90)
        for turned in (0, 90):
            level.print("Tuft", x, size * 0.62, z, yaw + turned, size)


def wedge(width, rise, run):
    """Returns the points and faces of a slope that rises along z."""
    w = width / 2
    points = [(-w, 0, 0), (w, 0, 0), (w, 0, run), (-w, 0, run), (-w, rise, run), (w, rise, run)]
    return points, [(0, 1, 2, 3), (0, 4, 5, 1), (3, 2, 5, 4), (0, 3, 4), (1, 5, 2)]


def stairs(level, width, rise, run, material="Concrete", tint="#FFFFFF"):
    """Steps that rise along z. Their collider is a slope, so that the view does not jolt."""
    count = max(1, round(rise / 0.24))
    for i in range(count):
        level.slab(-width / 2, width / 2, 0,
                   rise * (i + 1) / count, run * i / count,
                   run * (i + 1) / count, material, tint=tint, solid=False)
    level.solid(material).part(*wedge(width, rise, run), material)


def ramp(level, width, rise, run, material="Concrete", tint="#FFFFFF"):
    level.part(*wedge(width, rise, run), material, tint=tint)


# The letters and arrows on signs, as strokes: (centre, size, lean).
SIGNS = {
    "A": [((-0.2, 0), (0.13, 0.95), -14), ((0.2, 0), (0.13, 0.95), 14),
          ((0, -0.14), (0.34, 0.13), 0)], "B": [((-0.24, 0), (0.14, 0.9), 0), ((0, 0.385), (0.46, 0.13), 0),
                                                ((0, 0.0), (0.46, 0.13), 0), ((0, -0.385), (0.46, 0.13), 0),
                                                ((0.24, 0.2), (0.13, 0.3), 0), ((0.24, -0.2), (0.13, 0.3), 0)],
    "left": [((0.08, 0), (0.8, 0.14), 0), ((-0.2, 0.16), (0.5, 0.14), 45), ((-0.2, -0.16), (0.5, 0.14), -45)],
    "right": [((-0.08, 0), (0.8, 0.14), 0), ((0.2, 0.16), (0.5, 0.14), -45), ((0.2, -0.16), (0.5, 0.14), 45)]
}


def paint(level, what, at, face=1, tint="#20262B"):
    """A letter or an arrow around (x, y) on a board that is 6 cm thick.

    `face` is the side of the board: 1 for the one that faces z, -1 for its back.
    """
    for (x, y), (w, h), lean in SIGNS[what]:
        level.box((-(at[0] + x) * face, at[1] + y, 0.035 * face), (w, h, 0.02), "Steel", tint=tint,
                  rotate=turn(z=-lean * face), solid=False)


def sign(level, letter, tint="#F2C14E", height=2.6):
    """A board with the letter of a bomb site."""
    level.box((0, height, 0), (1.3, 1.3, 0.06), "Steel", 0.02, tint=tint)
    for face in (-1, 1):
        paint(level, letter, (0, height), face)


def start_wall(level, left, right, team, width=6.0):
    """Signs on the wall in front of a team at the start: the ways to the sites, above the team's colour."""
    level.box((0, 0.85, 0), (width, 0.3, 0.03), "Steel", tint=team, solid=False)
    for side, letter, way in ((-1, left, "left"), (1, right, "right")):
        level.box((-side * 1.35, 2.2, 0), (2.4, 1.25, 0.06), "Steel", 0.02, tint="#F2C14E", solid=False)
        paint(level, letter, (side * 0.75, 2.2))
        paint(level, way, (side * 1.8, 2.2))


def truck(level, tint="#E0A040"):
    """A heavy tipper."""
    for x in (-1, 1):
        for z in (-2.3, -0.9, 1.9):
            level.tube((x * 0.85, 0.62, z), (x * 1.35, 0.62, z), 0.62, "Steel", 12, tint="#2C2F33")
            level.tube((x * 1.3, 0.62, z), (x * 1.38, 0.62, z), 0.3, "Steel", 8, tint="#B9AE97", solid=False)
    level.slab(-0.8, 0.8, 0.62, 0.95, -3.2, 3.0, "Heavy", tint="#4A4F55")
    level.box((0, 1.75, 2.2), (2.3, 1.5, 1.7), "Heavy", 0.09, taper=(0.94, 0.86), lean=(0, -0.1), tint=tint)
    level.box((0, 1.15, 3.05), (2.1, 0.75, 0.3), "Heavy", 0.05, tint="#3D434A")
    level.box((0, 2.02, 3.0), (1.9, 0.62, 0.08), "Steel", 0.02, rotate=turn(x=-6), tint="#2B3F4C", solid=False)
    for x in (-1, 1):
        level.box((x * 1.11, 2.02, 2.25), (0.06, 0.55, 0.9), "Steel", 0.02, tint="#2B3F4C", solid=False)
        level.box((x * 0.8, 1.15, 3.22), (0.32, 0.2, 0.04), "Steel", 0.01, tint="#FFF3CF", solid=False)
    level.box((0, 1.0, -1.0), (2.5, 0.16, 4.4), "Heavy", 0.02, tint=tint)
    for x in (-1, 1):
        level.box((x * 1.25, 1.65, -1.0), (0.14, 1.25, 4.4), "Heavy", 0.03, tint=tint, rotate=turn(z=-x * 7))
        for z in (-2.9, -1.9, -0.9, 0.1, 0.9):
            level.box((x * 1.36, 1.62, z), (0.08, 1.1, 0.14), "Heavy", 0.015, tint="#B97F28", rotate=turn(z=-x * 7),
                      solid=False)
    level.box((0, 1.75, 1.2), (2.6, 1.5, 0.14), "Heavy", 0.03, tint=tint)
    level.box((0, 1.5, -3.2), (2.5, 1.0, 0.12), "Heavy", 0.03, tint=tint)


def facade(level, start, end, height, material="Brick", tint="#FFFFFF", floors=2, thick=0.6, doors=()):
    """The front of a building, with windows, sills and a cornice.

    It faces right when you look from `start` to `end`.
    """
    level.wall(start, end, height, material, thick, tint=tint, doors=doors)
    start, end = np.array(start, float), np.array(end, float)
    length = np.linalg.norm(end - start)
    yaw = np.degrees(np.arctan2(end[0] - start[0], end[1] - start[1]))
    with level.at(start[0], 0, start[1], yaw):
        out = thick / 2
        level.slab(-out - 0.12, out + 0.16, height, height + 0.3, -0.1, length + 0.1, "Concrete", tint="#D8D2C6")
        level.slab(out, out + 0.07, 0, 0.7, 0, length, "Concrete", tint="#BDB8AE", solid=False)
        count = max(1, int(length / 3.4))
        for floor in range(floors):
            y = 1.5 + floor * (height - 0.6) / floors
            for i in range(count):
                z = length * (i + 0.5) / count
                if any(abs(z - d[0]) < d[1] / 2 + 1.0 and y - 1 < d[3] for d in doors):
                    continue
                level.print("Window", out, y + 0.8, z, 90)
                level.box((out + 0.04, y - 0.05, z), (0.22, 0.12, 1.8), "Concrete", tint="#E2DDD2", solid=False)


def bollard(level):
    level.loft([((0, y, 0), (r, 0, 0), (0, 0, r)) for y, r in ((0, 0.24), (0.35, 0.16), (0.45, 0.26), (0.58, 0.24))],
               "Steel", 10, tint="#2B2F33")


def forklift(level, tint="#E0A040"):
    level.box((0, 0.62, -0.3), (1.1, 0.75, 1.7), "Heavy", 0.07, tint=tint)
    level.box((0, 0.95, -0.95), (1.08, 0.6, 0.5), "Heavy", 0.06, tint="#3D464D")
    for x in (-0.5, 0.5):
        for z in (-0.85, 0.35):
            level.tube((x - 0.1, 0.28, z), (x + 0.1, 0.28, z), 0.28, "Steel", 10, tint="#2B2D30")
        level.box((x * 0.95, 1.5, -0.75), (0.06, 1.2, 0.06), "Steel", tint="#3D464D")
        level.box((x * 0.95, 1.5, 0.35), (0.06, 1.2, 0.06), "Steel", tint="#3D464D")
        level.box((x * 0.6, 1.2, 0.68), (0.1, 2.3, 0.1), "Steel", tint="#4A525A")
        level.box((x * 0.6, 0.12, 1.25), (0.12, 0.05, 1.1), "Steel", tint="#4A525A")
    level.box((0, 2.1, -0.2), (1.1, 0.06, 1.25), "Steel", 0.02, tint="#3D464D")


def shelves(level, length=6.0, tint="#3E6E94"):
    """A pallet rack with goods on it. Shots can pass through the gaps."""
    for z in np.linspace(-length / 2, length / 2, max(2, round(length / 2.8) + 1)):
        for x in (-0.5, 0.5):
            level.box((x, 1.9, z), (0.1, 3.8, 0.1), "Steel", tint=tint)
    for y in (0.12, 1.5, 2.9):
        for x in (-0.5, 0.5):
            level.box((x, y, 0), (0.06, 0.14, length), "Steel", tint="#D0703A", solid=False)
        level.box((0, y + 0.07, 0), (1.0, 0.05, length), "Planks", tint="#D9C3A0")
        z = -length / 2 + 0.7
        while z < length / 2 - 0.5:
            size = level.random.uniform(0.6, 1.05)
            if level.random.rand() < 0.75:
                kind, colour = (("Crate", "#EAD4B0"), ("Cardboard", "#FFFFFF"), ("Cardboard",
                                                                                 "#E8DCCB"))[level.random.randint(3)]
                level.box((0, y + 0.1 + size * 0.45, z), (0.85, size * 0.9, size), kind, 0.015, tint=colour)
            z += size + level.random.uniform(0.12, 0.7)


def roof_of_sheets(level, x0, x1, z0, z1, y, tint="#B7A58B", slope=0.0):
    """A corrugated roof on beams, higher at x1 by `slope`."""
    w, l = x1 - x0, z1 - z0
    level.box(((x0 + x1) / 2, y + slope / 2 + 0.08, (z0 + z1) / 2), (np.hypot(w, slope), 0.08, l), "Sheet", tint=tint,
              rotate=turn(z=np.degrees(np.arctan2(slope, w))))
    for z in np.linspace(z0 + 0.2, z1 - 0.2, max(2, round(l / 2.5))):
        level.box(((x0 + x1) / 2, y + slope / 2 - 0.04, z), (np.hypot(w, slope), 0.16, 0.12), "Crate", tint="#9E7F58",
                  rotate=turn(z=np.degrees(np.arctan2(slope, w))), solid=False)

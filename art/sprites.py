"""Pictures of the weapons (in colour, as white shapes, as outlines, as a glow) and of every skin."""
import numpy as np
from PIL import Image, ImageFilter

import kit
import render
import skins
import weapons


def bounds(name):
    """Returns the centre and the size of a weapon, in metres."""
    g = weapons.build(name)
    points = np.array([(-v.co.x, v.co.z, -v.co.y) for v in g.mesh.verts])
    low, high = points.min(0), points.max(0)
    return (low + high) / 2, high - low


def shoot(name, texture=None, width=512, height=256, samples=24):
    """Renders a weapon from the side and slightly above, with the muzzle to the right."""
    render.scene("#D5E2F0", 1.9, (50, 120), 4.2, "#FFF4E4")
    middle, size = bounds(name)
    upright = name.startswith("Knife")
    turn = kit.turn(0, 0, 0) if not upright else kit.turn(x=62)  # tips the blade to the right
    made = render.model(f"Weapons/{name}/{name}_Mesh.glb", frame=(turn, -turn @ middle), texture=texture,
                        roughness=0.45)
    for mesh in made:
        if mesh.name.startswith("Cartridge"):
            mesh.hide_render = True
    if upright:
        size = np.array([size[0], size[2], size[1]]) * (1, 1.9, 1)
    render.lamp("AREA", 9, "#FFFFFF", (2, 1.2, -0.5), to=(0, 0, 0), size=0.8)
    view = np.array([-0.97, -0.16, 0.18]) if not name.startswith(("Bomb", "Defuse")) else np.array([-0.75, -0.42, -0.5])
    render.flat_camera((0, 0, 0), view / np.linalg.norm(view),
                       max(size[1] * (2.1 if name in ("Bomb", "DefuseKit") else 1.25), size[2] * 1.12 * height / width))
    return render.shoot(width, height, samples, transparent=True)


def flat(shot, path):
    """Makes the white shape, the outline and the glow, 256 by 96 pixels, from a picture of the weapon."""
    grey = Image.fromarray((np.clip(shot[..., 3], 0, 1) * 255).astype(np.uint8))
    box = grey.getbbox()
    light = Image.fromarray((np.clip(shot[..., :3].mean(-1)**0.5, 0, 1) * 255).astype(np.uint8))
    scale = min(244 / (box[2] - box[0]), 84 / (box[3] - box[1]))
    size = [max(1, round((box[i + 2] - box[i]) * scale)) for i in (0, 1)]
    alpha, tone = Image.new("L", (256, 96)), Image.new("L", (256, 96))
    spot = (256 - size[0]) // 2, (96 - size[1]) // 2
    alpha.paste(grey.crop(box).resize(size, Image.LANCZOS), spot)
    tone.paste(light.crop(box).resize(size, Image.LANCZOS), spot)
    alpha, tone = np.asarray(alpha) / 255, np.asarray(tone) / 255
    inner = np.asarray(Image.fromarray((alpha * 255).astype(np.uint8)).filter(ImageFilter.MinFilter(5))) / 255
    glow = np.asarray(Image.fromarray((alpha * 255).astype(np.uint8)).filter(ImageFilter.GaussianBlur(6))) / 255

    def save(form, opacity):
        kit.save_picture(np.concatenate([np.ones((96, 256, 3)), opacity[..., None]], -1), f"{path}_{form}.png")

    edges = np.clip(np.hypot(*np.gradient(tone)) * 5, 0, 1)
    save("Icon", alpha * (1 - 0.62 * edges))
    save("Line", np.clip(alpha - inner * 0.97, 0, 1))
    save("Glow", np.clip(glow * 1.3, 0, 1))


def banner():
    """Saves the banner that promotes the first collection: its case among some of its skins."""
    back = Image.open(kit.asset("Pictures/Backgrounds/Splash.jpg")).resize((1220, 563)).crop(
        (0, 30, 1220, 530)).filter(ImageFilter.GaussianBlur(9))
    back = Image.blend(back, Image.new("RGB", back.size, "#10151A"), 0.62).convert("RGBA")

    def lay(path, x, y, width, turn, halo):
        picture = Image.open(kit.asset(path)).convert("RGBA")
        picture = picture.crop(picture.getbbox())
        picture = picture.resize((width, round(picture.height * width / picture.width)),
                                 Image.LANCZOS).rotate(turn, Image.BICUBIC, expand=True)
        field = Image.new("RGBA", back.size)
        field.alpha_composite(picture, (x - picture.width // 2, y - picture.height // 2))
        glow = Image.new("RGBA", back.size, halo)
        glow.putalpha(field.getchannel("A").filter(ImageFilter.GaussianBlur(16)).point(lambda a: a * 0.8))
        back.alpha_composite(glow)
        back.alpha_composite(field)

    for skin, x, y, width, turn, halo in (("AWMPhoenix", 250, 96, 420, 10,
                                           "#F28A3C"), ("M4Tiger", 970, 92, 370, -9,
                                                        "#F2A03C"), ("DeagleCorsair", 150, 260, 190, 8, "#F2C14E"),
                                          ("P90Radiation", 1060, 258, 240, -6, "#F2D24E"), ("P350Cyber", 360, 270, 170,
                                                                                            -8, "#35E0D0"),
                                          ("KnifeUniverse", 250, 420, 250, -12, "#B05CE8"), ("AKR12Cyber", 950, 416,
                                                                                             370, 7, "#F2C14E")):
        lay(f"Pictures/Skins/{skin}.png", x, y, width, turn, halo)
    lay("Pictures/Items/OriginCase.png", 610, 258, 290, 0, "#FFD978")
    back.convert("RGB").save(kit.asset("Services/Banner.jpg"), quality=88, optimize=True)


if __name__ == "__main__":
    chosen = kit.arguments()
    for name in weapons.GUNS:
        if chosen and name not in chosen:
            continue
        shot = shoot(name)
        kit.save_picture(shot, f"Weapons/{name}/{name}_Preview.png")
        flat(shot, f"Weapons/{name}/{name}")
    for skin in skins.SKINS:
        if chosen and skin not in chosen:
            continue
        kit.save_picture(shoot(skins.weapon_of(skin), f"Skins/{skin}/{skin}_Texture.jpg", 440, 320),
                         f"Pictures/Skins/{skin}.png")
    if not chosen or "Banner" in chosen:
        banner()

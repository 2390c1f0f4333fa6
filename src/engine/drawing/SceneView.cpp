#include "engine/drawing/SceneView.h"

namespace Engine {

std::shared_ptr<Texture> MakeNeutralGradingTable(int size) {
    Picture picture(size * size, size);
    const auto level = [&](int step) {
        return static_cast<uint8_t>((step * 255 + (size - 1) / 2) / (size - 1));
    };
    for (int green = 0; green < size; green++) {
        for (int x = 0; x < size * size; x++) {
            uint8_t* pixel = picture.At(x, green);
            pixel[0] = level(x % size), pixel[1] = level(green), pixel[2] = level(x / size), pixel[3] = 255;
        }
    }
    return std::make_shared<Texture>(std::move(picture), TextureFormat::Rgb, false);
}

Matrix4 SceneView::WorldToView() const {
    const Quaternion back = rotation.Inverse();
    return Matrix4::Transform(back * -position, back, Vector3::One);
}

Matrix4 SceneView::WorldToClip() const {
    return Matrix4::Perspective(fieldOfView, aspect, nearest, farthest) * WorldToView();
}

}  // namespace Engine

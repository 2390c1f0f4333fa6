#pragma once

#include <cstdlib>

#include "engine/drawing/Mesh.h"
#include "engine/drawing/Picture.h"

namespace Engine {

/// Makes a square in the plane z = 0 that faces a viewer who looks along z.
inline AssetRef<Mesh> MakeSquare(float side) {
    const float r = side / 2;
    auto mesh = MakeAsset<Mesh>();
    mesh->SetVertices({{-r, -r, 0}, {-r, r, 0}, {r, r, 0}, {r, -r, 0}});
    mesh->SetNormals({4, Vector3::Back});
    mesh->SetUvs({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    mesh->SetTriangles({0, 1, 2, 0, 2, 3});
    return mesh;
}

/// Saves the picture in the folder named by the environment variable PICTURES, if that is set.
inline void KeepPicture(const Picture& picture, const std::string& name) {
    if (const char* folder = std::getenv("PICTURES")) WritePictureFile(folder + ("/" + name), picture);
}

}  // namespace Engine

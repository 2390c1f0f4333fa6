#pragma once

#include <unordered_map>
#include <vector>

#include "engine/drawing/SceneView.h"

namespace Engine {

/// How far the sun's light reaches, as seen from the sun.
///
/// A level hardly ever changes, so its shadows are drawn once and kept. In each frame only the small
/// rectangles around what moves are restored and drawn anew. What stands still and has never moved counts as
/// the level, whatever its layer. Where such a thing comes or goes, the level is drawn anew in its rectangle
/// alone: all of it would take longer than a frame has.
class ShadowMap {
  public:
    explicit ShadowMap(GraphicsDevice& device);

    /// Brings the map up to date. `viewPlanes` are those of the main camera: shadows that it cannot see of
    /// moving things are left out.
    void Update(std::span<const DrawItem> items, const Lighting& lighting, const Vector3& eye,
                const ViewPlanes& viewPlanes, Layers::Mask layers);

    /// Draws something without extent, so that the driver has done its part before the thing is seen.
    void Prepare(const DrawItem& item);

    /// From the world to the map: x and y as texture coordinates, z as depth.
    const Matrix4& WorldToMap() const { return _worldToMap; }
    unsigned Texture() const { return _live.DepthTexture(); }
    /// Metres that a pixel of the map covers.
    float PixelSize() const { return _pixelSize; }

    static constexpr int Size = 3072;

    struct Statistics {
        int levelRedraws = 0;  // of all of it, since the start
        int movingItems = 0;   // in the last frame
    };
    const Statistics& GetStatistics() const { return _statistics; }

  private:
    struct Area {
        int left, bottom, right, top;
        bool IsEmpty() const { return left >= right || bottom >= top; }
        bool Overlaps(const Area& other) const {
            return left < other.right && other.left < right && bottom < other.top && other.bottom < top;
        }
    };
    struct Known {
        size_t hash = 0;
        int stillFrames = 0;
        bool isLevel = false;   // part of what is kept
        Bounds place;           // where it is so
        bool hasMoved = false;  // never part of it again
        unsigned frame = 0;
    };

    /// Tells the level from what moves, and notes where it is another one than that which is kept.
    void SortItems(std::span<const DrawItem> items, Layers::Mask layers);
    /// The part of a wide level in which things stand, as the sun sees it; without extent when there is none
    /// that the map could cover.
    Bounds FindCore(const Matrix4& worldToView) const;
    /// True when the map covers another part of the world now.
    bool Aim(const Vector3& direction, const Vector3& eye, bool hasLevelChanged);
    void DrawLevel();
    /// The same only where it has changed.
    void RenewLevel();
    void DrawMoving(const ViewPlanes& viewPlanes);
    /// With an area, nothing outside of it changes.
    void Draw(const std::vector<const DrawItem*>& items, const Area* within = nullptr);
    void DrawCells(const DrawItem& item, const Area& within);
    Area AreaOf(const Bounds& bounds) const;
    void Restore(const Area& area);

    GraphicsDevice& _device;
    RenderTarget _kept, _live;  // the level alone, and everything
    GpuProgram _programs[3];    // plain, with holes, skinned
    int _worldUniforms[3], _poseUniforms[3];

    std::unordered_map<uint64_t, Known> _known;
    std::vector<const DrawItem*> _level, _moving;
    std::vector<Bounds> _changed;  // where something has joined or left the level in this frame
    std::vector<Area> _dirty;
    unsigned _frame = 0;

    Vector3 _direction;
    Quaternion _rotation;  // of the sun's view
    Bounds _covered;       // in that view
    Bounds _core;          // the same: see FindCore
    Matrix4 _worldToClip, _worldToMap;
    float _pixelSize = 1;
    Statistics _statistics;
};

}  // namespace Engine

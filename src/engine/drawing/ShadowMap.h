#pragma once

#include <unordered_map>
#include <vector>

#include "engine/drawing/SceneView.h"

namespace Engine {

/// The sun's shadow map.
///
/// A level rarely changes, so its shadows are drawn once and kept. Each frame only restores and redraws the
/// small rectangles around moving things. Things without bones soon become part of the level, unless they
/// have moved. When such a thing appears or disappears, usually only the rectangle around it is redrawn:
/// redrawing the whole level would take longer than a frame.
class ShadowMap {
  public:
    explicit ShadowMap(GraphicsDevice& device);

    /// Updates the map. `viewPlanes` are those of the main camera: moving things are left out if it can see
    /// neither them nor their shadows.
    void Update(std::span<const DrawItem> items, const Lighting& lighting, const Vector3& eye,
                const ViewPlanes& viewPlanes, Layers::Mask layers);

    /// Draws an item so that the driver is ready before it is seen. Its matrices must scale it to nothing.
    void Prepare(const DrawItem& item);

    /// Converts from the world to the map: x and y are texture coordinates, z is depth.
    const Matrix4& WorldToMap() const { return _worldToMap; }
    unsigned Texture() const { return _live.DepthTexture(); }
    /// The size in metres that a pixel of the map covers.
    float PixelSize() const { return _pixelSize; }

    static constexpr int Size = 3072;

    struct Statistics {
        int levelRedraws = 0;  // of the whole level, since the start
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
    struct TrackedItem {
        size_t hash = 0;
        int stillFrames = 0;
        bool isLevel = false;   // whether it is part of the kept level
        Bounds place;           // its bounds in the kept level
        bool hasMoved = false;  // joins the level again only after disappearing
        unsigned frame = 0;
    };

    /// Separates the level from moving items, and records where the level differs from the kept one.
    void SortItems(std::span<const DrawItem> items, Layers::Mask layers);
    /// Returns the part of a wide level that contains its objects, as seen from the sun. Its size is 0 if
    /// there is no such part that the map can cover.
    Bounds FindCore(const Matrix4& worldToView) const;
    /// Returns true if the covered part of the world or the sun's direction has changed.
    bool UpdateCoverage(const Vector3& direction, const Vector3& eye, bool hasLevelChanged);
    void DrawLevel();
    /// Redraws the level where it has changed, or completely if that is a large part of it.
    void RedrawChanges();
    void DrawMoving(const ViewPlanes& viewPlanes);
    /// If an area is given, nothing outside it changes.
    void Draw(const std::vector<const DrawItem*>& items, const Area* within = nullptr);
    void DrawCells(const DrawItem& item, const Area& within);
    Area AreaOf(const Bounds& bounds) const;
    void Restore(const Area& area);

    GraphicsDevice& _device;
    RenderTarget _keptLevel, _live;  // the level alone, and everything
    GpuProgram _programs[3];         // plain, with holes, skinned
    int _worldUniforms[3], _poseUniforms[3];

    std::unordered_map<uint64_t, TrackedItem> _trackedItems;
    std::vector<const DrawItem*> _level, _moving;
    std::vector<Bounds> _changed;  // where something has joined or left the level in this frame
    std::vector<Area> _dirty;
    unsigned _frame = 0;

    Vector3 _direction;
    Bounds _covered;  // as seen from the sun
    Bounds _core;     // as seen from the sun: see FindCore
    Matrix4 _worldToClip, _worldToMap;
    float _pixelSize = 1;
    Statistics _statistics;
};

}  // namespace Engine

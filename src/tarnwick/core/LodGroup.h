#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// One level of detail.
struct Lod {
    RECORD(Lod)
    /// The distance up to which it is used, in units of LodGroup::DistanceFactor.
    float _width = 0;

    float Width() const { return _width; }
    void SetWidth(float width) { _width = width; }
};

/// The levels of detail of one variant of a model, the finest first.
struct LodLayer {
    RECORD(LodLayer)
    std::vector<Lod> _lods;

    const std::vector<Lod>& Lods() const { return _lods; }
};

/// A model that is shown in one of several levels of detail. Level 0 is the finest. The player's video
/// settings limit how fine it may be.
class LodGroup : public Component {
    REFLECTED(LodGroup, Component)

  public:
    static constexpr float DistanceFactor = 50;  // metres

    int CurrentLevel() const { return _currentLevel; }
    /// A number beyond the last level selects the last one.
    void SetLevel(int level);
    /// Selects the finest allowed level that reaches this distance, in metres. Beyond the last one, nothing
    /// changes.
    void SelectLevelForDistance(float distance);
    /// Reduces the detail if the settings no longer allow it. Never increases it.
    void ApplyMaximumLodLevel();

    // --- Layers. Reading them throws Error, with the object's name, if there are none. ---

    bool HasLayers() const { return !_layers.empty(); }
    const std::vector<LodLayer>& Layers() const;
    int LayerCount() const { return int(Layers().size()); }
    void ValidateLayers() const;
    /// Ignores the numbers of layers that do not exist.
    void SetLayer(int layer);
    const std::vector<Lod>& CurrentLods() const;

  protected:
    /// Shows a level instead of the current one.
    virtual void SwitchToLevel(int level) = 0;
    /// Stores the level as the current one.
    virtual void StoreLevel(int level) { _currentLevel = level; }

    void WhenCreated() override;

  private:
    std::vector<LodLayer> _layers;
    int _currentLayer = 0;
    int _currentLevel = 0;
};

}  // namespace Vornhelm::Tarnwick

#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// One level of detail.
struct Lod {
    RECORD(Lod)
    /// How far away it is used, in units of LodGroup::DistanceFactor.
    float _width = 0;

    float Width() const { return _width; }
    void SetWidth(float width) { _width = width; }
};

/// The levels of detail of one form of a model, the finest first.
struct LodLayer {
    RECORD(LodLayer)
    std::vector<Lod> _lods;

    const std::vector<Lod>& Lods() const { return _lods; }
};

/// A model that is shown in one of several levels of detail. Level 0 is the finest; the player's video
/// settings say how fine it may be at most.
class LodGroup : public Component {
    REFLECTED(LodGroup, Component)

  public:
    static constexpr float DistanceFactor = 50;  // metres

    int CurrentLevel() const { return _currentLevel; }
    /// One that is too coarse becomes the coarsest that there is.
    void SetLevel(int level);
    /// The finest allowed one that reaches that far, in metres. Beyond them all nothing changes.
    void SelectLevelForDistance(float distance);
    /// Gives up detail that the settings no longer allow. It never adds any.
    void ApplyMaximumLodLevel();

    // --- Layers; Error, with the object's name, when there are none ---

    bool HasLayers() const { return !_layers.empty(); }
    const std::vector<LodLayer>& Layers() const;
    int LayerCount() const { return int(Layers().size()); }
    void ValidateLayers() const;
    /// Numbers of which there is no layer change nothing.
    void SetLayer(int layer);
    const std::vector<Lod>& CurrentLods() const;

  protected:
    /// Shows a level in place of the current one.
    virtual void SwitchToLevel(int level) = 0;
    /// Makes it the current one.
    virtual void StoreLevel(int level) { _currentLevel = level; }

    void WhenCreated() override;

  private:
    std::vector<LodLayer> _layers;
    int _currentLayer = 0;
    int _currentLevel = 0;
};

}  // namespace Vornhelm::Tarnwick

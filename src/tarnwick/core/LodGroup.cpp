#include "tarnwick/core/LodGroup.h"

#include <algorithm>

#include "engine/system/Quality.h"

namespace Vornhelm::Tarnwick {

FIELDS(Lod, _width)
FIELDS(LodLayer, _lods)
FIELDS(LodGroup, _layers, _currentLayer, _currentLevel)

void LodGroup::WhenCreated() {
    // Ensure that a coarser level reaches at least as far as the one before it.
    for (LodLayer& layer : _layers) {
        for (size_t i = 1; i < layer._lods.size(); i++) {
            layer._lods[i]._width = std::max(layer._lods[i]._width, layer._lods[i - 1]._width);
        }
    }
}

void LodGroup::SetLevel(int level) {
    level = std::min(level, int(CurrentLods().size()) - 1);
    SwitchToLevel(level);
    StoreLevel(level);
}

void LodGroup::SelectLevelForDistance(float distance) {
    const std::vector<Lod>& lods = CurrentLods();
    const int count = int(lods.size());
    for (int i = std::min(Quality::Current().maximumLevelOfDetail, count - 1); i < count; i++) {
        if (distance >= lods[size_t(i)].Width() * DistanceFactor) continue;
        if (i != _currentLevel) SetLevel(i);
        return;
    }
}

void LodGroup::ApplyMaximumLodLevel() {
    const int finest = Quality::Current().maximumLevelOfDetail;
    if (_currentLevel < finest) SetLevel(finest);
}

void LodGroup::ValidateLayers() const {
    if (_layers.empty()) throw Error("'" + Name() + "' has no layers of detail");
}
const std::vector<LodLayer>& LodGroup::Layers() const {
    ValidateLayers();
    return _layers;
}
void LodGroup::SetLayer(int layer) {
    if (layer < 0 || layer >= int(_layers.size())) return;
    _currentLayer = layer;
    SetLevel(_currentLevel);
}
const std::vector<Lod>& LodGroup::CurrentLods() const {
    const std::vector<Lod>& lods = Layers().at(size_t(_currentLayer)).Lods();
    if (lods.empty()) throw Error("'" + Name() + "' has no levels of detail");
    return lods;
}

}  // namespace Vornhelm::Tarnwick

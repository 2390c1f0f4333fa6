#include "engine/drawing/Material.h"

namespace Engine {

FIELDS(Material, _texture, _color, _gloss, _shading, _blending, _isDoubleSided, _showsThroughWalls)

void Material::WhenLoaded() {
    if (_texture) _texture->SetRepeats(true);  // surfaces are larger than their textures
}

std::shared_ptr<Material> Material::Copy() const {
    auto copy = std::make_shared<Material>(_texture, _shading, _blending);
    copy->SetName(Name());
    copy->_color = _color;
    copy->_gloss = _gloss;
    copy->_isDoubleSided = _isDoubleSided;
    copy->_showsThroughWalls = _showsThroughWalls;
    return copy;
}

}  // namespace Engine

#include "tarnwick/service/SkerrProfile.h"

#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"

namespace Vornhelm::Tarnwick {

void SkerrProfile::SetAll(const Engine::Json& data) {
    data.AsMap();
    _data = data;
    _isLoaded = true;
}

Engine::Json SkerrProfile::GetValue(std::string_view path) const {
    Engine::Json value = _data;
    for (const std::string& key : Engine::Split(path, "/")) {
        if (!value.IsMap()) {
            Engine::Journal::Error("the profile has nothing below a value: " + std::string(path));
            break;
        }
        if (const Engine::Json* const found = value.AsMap().Find(key)) value = Engine::Json(*found);
    }
    return value;
}

}  // namespace Vornhelm::Tarnwick

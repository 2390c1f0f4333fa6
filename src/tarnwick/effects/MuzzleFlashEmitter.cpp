#include "tarnwick/effects/MuzzleFlashEmitter.h"

#include "tarnwick/core/GameLayers.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/core/ResourceLoader.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(MuzzleFlashParam, _type, _particles)
FIELDS(MuzzleFlashParams, _effectDetails, _params)
FIELDS(MuzzleFlashEmitter)

static constexpr std::array Types{MuzzleFlashType::PistolType1, MuzzleFlashType::SniperType1};

Ref<ParticleSystem> MuzzleFlashParams::Find(MuzzleFlashType type) const {
    for (size_t i = _params.size(); i-- > 0;) {
        if (_params[i]._type == type) return _params[i]._particles;
    }
    return nullptr;
}

void MuzzleFlashEmitter::Setup() {
    _parameters = ResourceLoader::Load<MuzzleFlashParams>("Settings/MuzzleFlashParams");
    for (const MuzzleFlashType type : Types) {
        if (_parameters->Find(type)) continue;
        return Log::Of<MuzzleFlashEmitter>().Error("there is no muzzle flash " + EnumName(type) +
                                                   ": no flashes are shown");
    }
    MuzzleFlashEffects::Setup(_parameters->Details());
}

void MuzzleFlashEmitter::Emit(MuzzleFlashType type, const Vector3& position, const Vector3& direction,
                              bool isFps) {
    MuzzleFlashEffects::Emit({type, isFps}, position, direction, isFps);
}

std::vector<MuzzleFlashKey> MuzzleFlashEmitter::GetKeys() const {
    std::vector<MuzzleFlashKey> keys;
    for (const MuzzleFlashType type : Types) {
        for (const bool isFps : {false, true}) keys.push_back({type, isFps});
    }
    return keys;
}

Ref<ParticleSystem> MuzzleFlashEmitter::GetTemplate(const MuzzleFlashKey& key) const {
    return _parameters->Find(key.type);
}

void MuzzleFlashEmitter::OnInstanceCreated(const MuzzleFlashKey& key, const Ref<ParticleSystem>& particles) {
    particles->GetObject()->SetName(key.ToText());
    if (!key.isFps) return;
    for (const auto& part : particles->GetObject()->FindAllInDescendants<ParticleSystem>(true)) {
        part->GetObject()->SetLayer(GameLayers::FirstPerson);
    }
}

}  // namespace Vornhelm::Tarnwick::Effects

#include "tarnwick/game/bomb/BombManager.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

FIELDS(BombManager)

void BombManager::BindPlayer(const Ref<WeaponryController>& weaponry,
                             const Ref<Player::Hit::PlayerHitController>& hit) {
    throw NotImplementedError("BombManager::BindPlayer");
}
void BombManager::UnbindPlayer(const Ref<WeaponryController>& weaponry) {
    throw NotImplementedError("BombManager::UnbindPlayer");
}
void BombManager::Clear() {
    throw NotImplementedError("BombManager::Clear");
}
bool BombManager::HasBomb() const {
    throw NotImplementedError("BombManager::HasBomb");
}
bool BombManager::IsCarrier(const RoomPlayer& player) const {
    throw NotImplementedError("BombManager::IsCarrier");
}
bool BombManager::IsLocalCarrier() const {
    throw NotImplementedError("BombManager::IsLocalCarrier");
}
bool BombManager::IsBombView(const Ref<Tarnwick::NetworkView>& view) const {
    throw NotImplementedError("BombManager::IsBombView");
}
int32_t BombManager::CarrierActorNumber() const {
    throw NotImplementedError("BombManager::CarrierActorNumber");
}
Ref<WeaponryController> BombManager::GetCarrierWeaponry() const {
    throw NotImplementedError("BombManager::GetCarrierWeaponry");
}
void BombManager::CreateBombForLocalCarrier() {
    throw NotImplementedError("BombManager::CreateBombForLocalCarrier");
}
bool BombManager::IsInBombSite(const Ref<Transform>& transform) const {
    throw NotImplementedError("BombManager::IsInBombSite");
}
bool BombManager::CheckPlantSite(const Ref<BombController>& bomb) {
    throw NotImplementedError("BombManager::CheckPlantSite");
}
void BombManager::PlantBomb(const Vector3& position, float yRotation) {
    throw NotImplementedError("BombManager::PlantBomb");
}
bool BombManager::IsBombPlanted() const {
    throw NotImplementedError("BombManager::IsBombPlanted");
}
Ref<Transform> BombManager::GetPlantedBombTransform() const {
    throw NotImplementedError("BombManager::GetPlantedBombTransform");
}
Vector3 BombManager::GetPlantedBombPosition() const {
    throw NotImplementedError("BombManager::GetPlantedBombPosition");
}
Ref<BombSite> BombManager::GetPlantedSite() const {
    throw NotImplementedError("BombManager::GetPlantedSite");
}
bool BombManager::CanDefuse(float distance) const {
    throw NotImplementedError("BombManager::CanDefuse");
}
void BombManager::StartDefuse(float distance, float duration) {
    throw NotImplementedError("BombManager::StartDefuse");
}
void BombManager::BreakDefuse() {
    throw NotImplementedError("BombManager::BreakDefuse");
}
bool BombManager::IsLocalSapper() const {
    throw NotImplementedError("BombManager::IsLocalSapper");
}
double BombManager::ExplosionTime() const {
    throw NotImplementedError("BombManager::ExplosionTime");
}
double BombManager::DefusedTime() const {
    throw NotImplementedError("BombManager::DefusedTime");
}
const RemoteCalls& BombManager::GetRemoteCalls() const {
    static const auto& calls = *new RemoteCalls{
        {"SetInitBomberIsMeViaServer", &BombManager::SetInitBomberIsMeViaServer, CallableBy::OwnerOfArgument},
        {"FixInactiveBomberViaServer", &BombManager::FixInactiveBomberViaServer, CallableBy::Master},
        {"PlantBombViaServer", &BombManager::PlantBombViaServer, CallableBy::OwnerOfArgument},
        {"StartDefuseViaServer", &BombManager::StartDefuseViaServer, CallableBy::OwnerOfArgument},
        {"BreakDefuseViaServer", &BombManager::BreakDefuseViaServer, CallableBy::OwnerOfArgument},
        {"DoneViaServer", &BombManager::DoneViaServer, CallableBy::Anybody},
        {"ClearViaServer", &BombManager::ClearViaServer, CallableBy::Master}};
    return calls;
}
void BombManager::SetInitBomberIsMeViaServer(int32_t bomberViewId, const Vector3& position,
                                             const Vector3& forward) {
    throw NotImplementedError("BombManager::SetInitBomberIsMeViaServer");
}
void BombManager::FixInactiveBomberViaServer(int32_t bomberViewId, const Vector3& position,
                                             const Vector3& direction) {
    throw NotImplementedError("BombManager::FixInactiveBomberViaServer");
}
void BombManager::PlantBombViaServer(int32_t bomberViewId, const Vector3& position, float yRotation,
                                     const Realtime::MessageInfo& info) {
    throw NotImplementedError("BombManager::PlantBombViaServer");
}
void BombManager::StartDefuseViaServer(int32_t sapperViewId, int32_t currentSapperViewId,
                                       float defuseDuration, const Realtime::MessageInfo& info) {
    throw NotImplementedError("BombManager::StartDefuseViaServer");
}
void BombManager::BreakDefuseViaServer(int32_t sapperViewId, const Realtime::MessageInfo& info) {
    throw NotImplementedError("BombManager::BreakDefuseViaServer");
}
void BombManager::DoneViaServer(bool defused, int32_t finalSapperId, float time,
                                const Realtime::MessageInfo& info) {
    throw NotImplementedError("BombManager::DoneViaServer");
}
void BombManager::ClearViaServer() {
    throw NotImplementedError("BombManager::ClearViaServer");
}

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb

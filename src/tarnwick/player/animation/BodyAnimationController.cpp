#include "tarnwick/player/animation/BodyAnimationController.h"

#include "engine/animation/Animator.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerNames.h"
#include "tarnwick/player/PlayerOcclusionController.h"
#include "tarnwick/player/animation/AnimatorPassListener.h"

namespace Vornhelm::Tarnwick::Player::Animation {

FIELDS(BodyAnimationController, _config)

namespace {

using Names = AnimatorParameters;

// Computed in advance, because many of these are set in every step.
const int32_t moveX = AnimatorHash(Names::MoveX), moveY = AnimatorHash(Names::MoveY),
              moveSpeed = AnimatorHash(Names::MoveSpeed), air = AnimatorHash(Names::Air),
              stance = AnimatorHash(Names::Stance), moveExtra = AnimatorHash(Names::MoveExtra),
              crouchWeight = AnimatorHash(Names::CrouchWeight), view = AnimatorHash(Names::View),
              stepCycle = AnimatorHash(Names::StepCycle), recoil = AnimatorHash(Names::Recoil);
const int32_t actionIndex = AnimatorHash(Names::ActionIndex), action = AnimatorHash(Names::Action),
              shot = AnimatorHash(Names::Shot), reload = AnimatorHash(Names::Reload),
              finishReload = AnimatorHash(Names::FinishReload);

/// The hashes of a weapon's states. They are cached because weapons need them in every step.
struct WeaponStates {
    explicit WeaponStates(const std::string& weapon)
        : idle(AnimatorHash(AnimatorStates::Idle + weapon)),
          reload(AnimatorHash(AnimatorStates::Reload + weapon)),
          take(AnimatorHash(AnimatorStates::Take + weapon)),
          all{idle,
              reload,
              take,
              AnimatorHash(AnimatorStates::Fire + weapon),
              AnimatorHash(AnimatorStates::AimIn + weapon),
              AnimatorHash(AnimatorStates::Aim + weapon),
              AnimatorHash(AnimatorStates::AimOut + weapon),
              AnimatorHash(AnimatorStates::Alt + weapon)} {}

    static const WeaponStates& Of(const std::string& weapon) {
        static auto& byName = *new std::unordered_map<std::string, WeaponStates>;
        return byName.try_emplace(weapon, weapon).first->second;
    }
    bool Contain(int32_t state) const { return std::ranges::find(all, state) != all.end(); }

    int32_t idle, reload, take;
    std::array<int32_t, 8> all;
};

/// Copies the state of another animator with the same controller: a change of view must not change anything
/// else.
void CopyAnimatorState(Animator& animator, const Animator& former) {
    for (const auto& parameter : animator.Parameters()) {
        const int32_t hash = AnimatorHash(parameter._name);
        animator.SetFloat(hash, former.GetFloat(hash));
    }
    for (int i = 0; i < animator.LayerCount(); i++) {
        const Animator::StateInfo state =
            former.IsInTransition(i) ? former.NextState(i) : former.CurrentState(i);
        animator.Play(state.shortNameHash, i, state.normalizedTime);
    }
}

/// Resets the animator, so that nothing of the last life remains.
void Restart(Animator& animator) {
    for (const auto& parameter : animator.Parameters()) {
        animator.SetFloat(AnimatorHash(parameter._name), parameter._value);
    }
    const auto& layers = animator.Controller()->Layers();
    for (size_t i = 0; i < layers.size(); i++) animator.Play(layers[i].states.front().hash, int(i));
}

}  // namespace

// --- Set-up ---

void BodyAnimationController::OnReset() {
    Controller::OnReset();
    _player = GetComponent<PlayerController>();
    _occludee = GetComponent<Occlusion::PlayerOcclusionController>();
    _passListeners = GetComponents<AnimatorPassListener>();
    _sync.Setup(_config);
}

void BodyAnimationController::PrepareCharacterBipedMap(const Ref<Player::BipedMap>& map) {
    Controller::PrepareCharacterBipedMap(map);
    AddAnimator(map);
}
void BodyAnimationController::PrepareArmsBipedMap(const Ref<Player::BipedMap>& map) {
    Controller::PrepareArmsBipedMap(map);
    AddAnimator(map);
}
void BodyAnimationController::AddAnimator(const Ref<Player::BipedMap>& map) const {
    const auto animator = map->GetObject()->AddComponent<Animator>();
    animator->SetAvatar(_config->avatar);
    animator->SetController(_config->animatorController);
}

void BodyAnimationController::OnBipedMapChanged(const Ref<Player::BipedMap>& map) {
    Controller::OnBipedMapChanged(map);
    const Ref<Animator> former = std::exchange(_animator, map->GetComponent<Animator>());
    if (former) {
        CopyAnimatorState(*_animator, *former);
    } else {
        Restart(*_animator);
    }
    _animator->SetEnabled(true);
    _sync.Initialize(_animator);
}

float BodyAnimationController::ViewValue() const {
    return IsFps() ? 0 : 1;
}
void BodyAnimationController::SetViewMode(Player::ViewMode viewMode) {
    Controller::SetViewMode(viewMode);
    _sync.SetRemapEnabled(!IsFps());
    if (Approximately(_animator->GetFloat(view), ViewValue())) return;
    _animator->SetFloat(view, ViewValue());
    _animator->Advance(0);
}

void BodyAnimationController::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
    _syncMode = BodyAnimationSyncMode::NotStated;
}

void BodyAnimationController::OnReturnToPool() {
    Controller::OnReturnToPool();
    _animator = nullptr;
    _lateActions.clear();
    _isStepDue = false;
}

bool BodyAnimationController::IsVisible() const {
    return _occludee && _occludee->IsVisible();
}
void BodyAnimationController::OnOcclusionBecameVisible() {
    if (!_animator) return;
    _animator->SetEnabled(true);
    _animator->SetFloat(view, ViewValue());
}
void BodyAnimationController::OnOcclusionBecameInvisible() {
    if (_animator) _animator->SetEnabled(false);
}

// --- Each frame ---

void BodyAnimationController::ApplyInput(const BodyAnimationInput& input, float deltaTime, float time) {
    _stepTime = time;
    _isStepDue = true;
    _syncMode = BodyAnimationSyncMode::Driven;
}

std::shared_ptr<AnimationSnapshot> BodyAnimationController::CreateSnapshot() {
    _sync.Capture(_snapshot->State);
    return _snapshot;
}

void BodyAnimationController::SetSnapshot(const std::shared_ptr<AnimationSnapshot>& snapshot) {
    _syncMode = BodyAnimationSyncMode::Synchronized;
    _sync.Apply(snapshot->State, IsVisible());
    for (const auto& listener : _passListeners) listener->OnAnimatorStateApplied();
}

void BodyAnimationController::OnLateFrame() {
    Controller::OnLateFrame();
    if (std::exchange(_isStepDue, false) && _animator) _sync.Record(_stepTime);
    for (const Action<>& lateAction : std::exchange(_lateActions, {})) lateAction();
    if (!IsVisible()) return;
    for (const auto& listener : _passListeners) listener->OnAnimatorLateFrame();
    if (_syncMode != BodyAnimationSyncMode::Driven) return;
    for (const auto& listener : _passListeners) listener->OnAnimatorStateApplied();
}

void BodyAnimationController::AddLateAction(Action<> lateAction) {
    _lateActions.push_back(std::move(lateAction));
}

// --- The body. In the pool, there is no animator. ---

void BodyAnimationController::SetFloat(int32_t parameter, float value) {
    if (_animator) _animator->SetFloat(parameter, value);
}
void BodyAnimationController::SetInteger(int32_t parameter, int value) {
    if (_animator) _animator->SetInteger(parameter, value);
}
void BodyAnimationController::SetTrigger(int32_t parameter) {
    if (_animator) _animator->SetTrigger(parameter);
}

void BodyAnimationController::SetMoveDirection(const Vector2& direction) {
    SetFloat(moveX, direction.x);
    SetFloat(moveY, direction.y);
    SetFloat(moveSpeed, direction.Length());
}
void BodyAnimationController::SetCycle(float value) {
    SetFloat(air, value);
}
void BodyAnimationController::SetStance(float value) {
    SetFloat(stance, value);
}
void BodyAnimationController::SetAuxiliaryMovement(float value) {
    SetFloat(moveExtra, value);
}
void BodyAnimationController::SetAimValue(float value) {
    SetFloat(crouchWeight, value);
}
void BodyAnimationController::SetCrouchIdle(bool isAtRest) {
    SetInteger(AnimatorHash(Names::CrouchIdle), isAtRest);
}
void BodyAnimationController::TurnInPlace(float degrees) {
    SetFloat(AnimatorHash(Names::TurnAngle), degrees);
    SetTrigger(AnimatorHash(Names::Turn));
}

// --- The weapon ---

void BodyAnimationController::SetActionIndex(WeaponId weapon) {
    // Reset the triggers that were meant for the last weapon: the new one would act on them.
    static const std::array meant{shot,
                                  finishReload,
                                  reload,
                                  AnimatorHash(Names::InsertRound),
                                  AnimatorHash(Names::StartAiming),
                                  AnimatorHash(Names::CancelAiming),
                                  AnimatorHash(Names::KnifeAction),
                                  AnimatorHash(Names::PlantBomb)};
    for (const auto trigger : meant) SetInteger(trigger, 0);
    SetAiming(false);
    SetInteger(actionIndex, int(weapon));
    SetTrigger(action);
}
void BodyAnimationController::SetActionIndexWhenVisible(WeaponId weapon) {
    if (IsVisible()) SetInteger(actionIndex, int(weapon));
}
void BodyAnimationController::RestartActionTrigger() {
    if (!IsVisible()) return;
    // The shot may have interrupted a reload that the arms have not begun yet.
    SetInteger(reload, 0);
    SetInteger(finishReload, 0);
    SetTrigger(shot);
}
void BodyAnimationController::SetHitVariant(int variant) {
    SetInteger(AnimatorHash(Names::HitVariant), variant);
}
void BodyAnimationController::TriggerKnifeAction() {
    SetTrigger(AnimatorHash(Names::KnifeAction));
}
void BodyAnimationController::TriggerReload() {
    SetTrigger(reload);
}
void BodyAnimationController::InsertRound() {
    SetTrigger(AnimatorHash(Names::InsertRound));
}
void BodyAnimationController::FinishReload() {
    SetTrigger(finishReload);
}
void BodyAnimationController::SetAiming(bool isAiming) {
    SetInteger(AnimatorHash(Names::Aiming), isAiming);
}
void BodyAnimationController::StartAiming() {
    SetTrigger(AnimatorHash(Names::StartAiming));
}
void BodyAnimationController::CancelAiming() {
    SetTrigger(AnimatorHash(Names::CancelAiming));
}
void BodyAnimationController::SetWeaponAnimationValue(float value) {
    SetFloat(recoil, value);
}
void BodyAnimationController::PlantBomb() {
    SetTrigger(AnimatorHash(Names::PlantBomb));
}

// --- Queries ---

int32_t BodyAnimationController::WeaponState() const {
    constexpr int layer = AnimatorStates::WeaponLayer;
    if (!_animator) return 0;
    return (_animator->IsInTransition(layer) ? _animator->NextState(layer) : _animator->CurrentState(layer))
        .shortNameHash;
}

bool BodyAnimationController::IsInAnyLayerOneActionState(const std::string& weapon) const {
    return _animator && WeaponStates::Of(weapon).Contain(
                            _animator->CurrentState(AnimatorStates::WeaponLayer).shortNameHash);
}
bool BodyAnimationController::IsLayerOneLeavingActionState(const std::string& weapon) const {
    const bool isChanging = _animator && _animator->IsInTransition(AnimatorStates::WeaponLayer);
    return (isChanging && IsLayerOneState(weapon)) || !IsInAnyLayerOneActionState(weapon);
}
bool BodyAnimationController::IsLayerOneState(const std::string& weapon) const {
    return WeaponState() == WeaponStates::Of(weapon).take;
}
bool BodyAnimationController::IsLayerOneReloadState(const std::string& weapon) const {
    return WeaponState() == WeaponStates::Of(weapon).reload;
}
bool BodyAnimationController::IsInLayerOneBaseState(const std::string& weapon) const {
    return _animator && !_animator->IsInTransition(AnimatorStates::WeaponLayer) &&
           WeaponState() == WeaponStates::Of(weapon).idle;
}

const AnimatorLayerState* BodyAnimationController::GetCurrentLayerState(int layer) {
    if (!_animator) return nullptr;
    const Animator::StateInfo state = _animator->CurrentState(layer);
    _layerState = {};
    _layerState.Layer = layer;
    _layerState.StateHash = state.shortNameHash;
    _layerState.NormalizedTime = state.normalizedTime;
    return &_layerState;
}
const AnimatorLayerState* BodyAnimationController::GetLayerState(int layer) {
    if (_syncMode == BodyAnimationSyncMode::Synchronized) return _sync.AppliedLayerState(layer);
    return GetCurrentLayerState(layer);
}
float BodyAnimationController::GetArmsFloat() const {
    return _animator ? _animator->GetFloat(stepCycle) : 0;
}

}  // namespace Vornhelm::Tarnwick::Player::Animation

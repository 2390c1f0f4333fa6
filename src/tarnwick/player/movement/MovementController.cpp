#include "tarnwick/player/movement/MovementController.h"

#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/CharacterCapsule.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerOcclusionController.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/player/movement/CurveRegistry.h"
#include "tarnwick/player/movement/MovementEventsListener.h"
#include "tarnwick/player/movement/MovementStateMachine.h"
#include "tarnwick/player/movement/Trigger.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Player::Movement {

FIELDS(MovementController, _tuning)

namespace {

constexpr float FullMovementRate = 250;  // of a weapon that does not slow players down
constexpr size_t MaxEvents = 10;         // older ones are dropped
constexpr float LongestReplay = 0.5f;    // seconds

void ForgetOldest(MovementEvents& events) {
    if (events.size() > MaxEvents) events.erase(events.begin(), events.end() - MaxEvents);
}

bool IsFinite(const Vector3& vector) {
    return std::isfinite(vector.x) && std::isfinite(vector.y) && std::isfinite(vector.z);
}

}  // namespace

MovementController::MovementController() = default;
MovementController::~MovementController() = default;

// --- Set-up ---

void MovementController::OnReset() {
    Controller::OnReset();
    for (const CurveParameters* const curve :
         {&_tuning.crouch.stanceCurve, &_tuning.jump.takeoffAirCurve, &_tuning.jump.landingAirCurve,
          &_tuning.jump.airSpeedCurve, &_tuning.initialCurves.spareCurve, &_tuning.initialCurves.airCurve}) {
        CurveRegistry::Register(*curve);
    }
    _occlusion = GetComponent<Occlusion::PlayerOcclusionController>();
    _bodyAnimation = GetComponent<Animation::BodyAnimationController>();
    _capsule = GetComponent<CharacterCapsule>();
    MakeTrigger();
    _math.Reset(GetTransform()->Position());
    _states = std::make_unique<MovementStateMachine>(*this);

    _listeners = GetComponents<MovementEventsListener>();
    for (const auto& listener : _listeners) listener->OnMovementReady();
    for (const auto& listener : _listeners) listener->OnStoodUp();
}

void MovementController::MakeTrigger() {
    const auto object = SceneObject::Create("ContactSensor", GetTransform());
    object->SetLayer(GameLayers::ContactSensor);
    const auto shape = object->AddComponent<CapsuleCollider>();
    shape->SetRadius(_capsule->Radius());
    shape->SetHeight(_capsule->Height());
    shape->SetCenter(_capsule->Center() + Vector3{0, -0.2f, 0});
    shape->SetTrigger(true);
    _trigger = object->AddComponent<Trigger>();
}

void MovementController::OnBipedMapChanged(const Ref<Player::BipedMap>& map) {
    Controller::OnBipedMapChanged(map);
    _model = map->GetTransform();
}

void MovementController::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
    _lastSnapshotTime = 0;
    _lastEvents = nullptr;
    _pendingEvents.clear();
    _recordedEvents.clear();
    _math.Reset(GetTransform()->Position());
    _states = std::make_unique<MovementStateMachine>(*this);
    _states->ChangeState(MovementStateId::Walk);
}

void MovementController::PostInitialize() {
    Controller::PostInitialize();
    _trigger->GetObject()->SetActive(RoomPlayer()->IsLocal());
}

// --- The local player ---

void MovementController::ApplyInput(const MovementInput& input, float deltaTime, float time) {
    _input = input;
    _deltaTime = deltaTime;
    _time = time;
    _math.targetInput = Vector2{input.MoveX, input.MoveY}.ClampLength(1);
    _states->Tick();
    _capsule->Move(_math.stepDisplacement);

    _bodyAnimation->SetMoveDirection(_math.animVelocity);
    _bodyAnimation->SetCycle(_math.airWeight.Current);
    _bodyAnimation->SetStance(_math.stanceWeight.Current);

    _math.stepTime = deltaTime;
    _math.positionBefore = _math.positionAfter;
    _math.positionAfter = GetTransform()->Position();
    _states->PostStep();
    _math.hasOverrideVelocity = false;
}

std::shared_ptr<MovementSnapshot> MovementController::CreateSnapshot() {
    _snapshot->Position = _math.positionAfter;
    _snapshot->ModelEuler = _model->LocalEulerAngles();
    _snapshot->Velocity = _math.Velocity();
    _snapshot->State = _states->Current()->Id();
    _snapshot->StateTime = _states->Current()->EnterTime();
    _snapshot->Events = std::make_shared<MovementEvents>(std::exchange(_recordedEvents, {}));
    return _snapshot;
}

void MovementController::OnWeaponChanged(const Ref<Inventory::WeaponController>& weapon) {
    _math.weaponSpeedFactor = float(weapon->Parameters()->MovementRate()) / FullMovementRate;
}

// --- Other players ---

void MovementController::SetSnapshot(const std::shared_ptr<MovementSnapshot>& snapshot) {
    if (!IsFinite(snapshot->Position + snapshot->ModelEuler + snapshot->Velocity)) {
        return Log::Of<MovementController>().Error(Name() + " has a snapshot whose values are not finite");
    }
    _math.positionAfter = snapshot->Position;
    if (!_occlusion->IsTested() || _occlusion->IsVisible()) _model->SetLocalEulerAngles(snapshot->ModelEuler);
    GetTransform()->SetPosition(snapshot->Position);
    _math.overrideVelocity = snapshot->Velocity;
    _math.hasOverrideVelocity = true;
    _states->ChangeState(snapshot->State);
    _states->Current()->SetEnterTime(snapshot->StateTime);

    AddEvents(snapshot->Events);
    Replay(std::exchange(_lastSnapshotTime, snapshot->Time), snapshot->Time);
}

void MovementController::AddEvents(const std::shared_ptr<const MovementEvents>& events) {
    if (events == _lastEvents) return;
    _lastEvents = events;
    _pendingEvents.insert(_pendingEvents.end(), events->begin(), events->end());
    ForgetOldest(_pendingEvents);
}

void MovementController::Replay(float after, float until) {
    if (_pendingEvents.empty()) return;
    after = std::max(after, until - LongestReplay);
    for (const MovementEvent& event : _pendingEvents) {
        if (event.Time > after && event.Time <= until)
            NotifyListeners(MovementEventKind(event.Kind), event.Data.Value);
    }
    std::erase_if(_pendingEvents, [=](const MovementEvent& event) { return event.Time <= until; });
}

// --- Events ---

void MovementController::Report(MovementEventKind kind, float fallTime) {
    NotifyListeners(kind, fallTime);
    // Other players enter their state again with each snapshot, and their events are already known.
    if (_math.hasOverrideVelocity) return;
    MovementEvent event;
    event.Kind = uint8_t(kind);
    event.Time = _time;
    event.Data.Value = fallTime;
    _recordedEvents.push_back(event);
    ForgetOldest(_recordedEvents);
}

void MovementController::NotifyListeners(MovementEventKind kind, float fallTime) const {
    for (const auto& listener : _listeners) {
        switch (kind) {
            case MovementEventKind::Crouched:
                listener->OnCrouched();
                break;
            case MovementEventKind::Jumped:
                listener->OnJumped();
                break;
            case MovementEventKind::Landed:
                listener->OnLanded(fallTime);
                break;
            case MovementEventKind::StoodUp:
                listener->OnStoodUp();
                break;
        }
    }
}

// --- Queries ---

float MovementController::HorizontalSpeed() const {
    const float speed = _math.HorizontalSpeed();
    return std::isnan(speed) ? 0 : speed;
}

MovementStateId MovementController::GetCurrentState() const {
    return _states->Current()->Id();
}

}  // namespace Vornhelm::Tarnwick::Player::Movement

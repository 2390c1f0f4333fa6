#include "tarnwick/player/hit/HitCaster.h"

#include "engine/math/Numbers.h"
#include "engine/physics/Physics.h"
#include "tarnwick/core/Constants.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/player/hit/PlayerHitController.h"
#include "tarnwick/player/hit/PlayerHitbox.h"

namespace Vornhelm::Tarnwick::Player::Hit {
namespace {

constexpr float Step = 0.0001f;  // metres from one surface to where the search for the next one starts
constexpr float UnknownThickness = 0.01f;  // of walls without a far side
constexpr float MaxCapsuleDepth = 2.3f;    // longer than any path through a player's capsule
constexpr Layers::Mask Walls = Layers::Of(GameLayers::ShotSurface);
constexpr Layers::Mask HitMask = Walls | Layers::Of(GameLayers::Hitbox);

/// A shot in flight.
class Shot {
  public:
    Shot(const Vector3& start, const Vector3& direction, const DamageModel& model)
        : _start(start),
          _direction(direction.Normalized()),
          _model(model),
          _power(model.PenetrationPower()),
          _result(start, direction) {}
    Shot(const Shot&) = delete;
    Shot& operator=(const Shot&) = delete;
    ~Shot() {
        for (const Ref<PlayerHitController>& player : _playersWithEnabledBones) player->DisableBoneHit();
    }

    HitCastResult Fly(float distance) {
        EnableBonesAroundStart();
        Vector3 from = _start;
        while (const std::optional<RayHit> hit = FindNextHit(from, distance)) {
            const SurfaceType type = TypeOf(*hit);
            if (type == SurfaceType::Character) {
                HitBone(*hit);
            } else if (type != SurfaceType::Unknown) {
                AddSurfaceHit(*hit, type);
            }
            SpendPower(*hit, type);
            const Vector3 next = hit->point + _direction * Step;
            // Far from the world's origin, a step may be too small to change the position.
            if (_power <= 0 || next == from || next == hit->point) break;
            from = next;
            distance = HitCaster::MaxDistance - Vector3::Distance(_start, hit->point);
        }
        return std::move(_result);
    }

  private:
    static SurfaceType TypeOf(const RayHit& hit) {
        return SurfaceTypes::FromTag(hit.collider->GetObject()->Tag());
    }
    static Ref<PlayerHitController> PlayerOf(const Ref<Collider>& collider) {
        if (collider->GetObject()->Tag() != TriggerTags::PlayerTrigger) return nullptr;
        const Ref<Transform> parent = collider->GetTransform()->Parent();
        return parent ? parent->GetComponent<PlayerHitController>() : nullptr;
    }

    void EnableBones(const Ref<PlayerHitController>& player) {
        player->EnableBoneHit();
        _playersWithEnabledBones.push_back(player);
    }

    /// A ray does not report the capsules that it starts in. Looking back from farther ahead finds them.
    void EnableBonesAroundStart() {
        std::vector<Ref<PlayerHitController>> players;
        Vector3 from = _start + _direction * MaxCapsuleDepth;
        while (const auto hit = Physics::Linecast(from, _start, Layers::Of(GameLayers::Hitbox))) {
            const auto player = PlayerOf(hit->collider);
            const bool isOwn = player && player->RoomPlayer() && player->RoomPlayer()->IsLocal();
            if (player && !isOwn) players.push_back(player);
            if (std::exchange(from, hit->point - _direction * Step) == from) break;
        }
        std::ranges::for_each(players, [this](const auto& player) { EnableBones(player); });
    }

    /// Returns the next wall or bone.
    std::optional<RayHit> FindNextHit(Vector3 from, float distance) {
        while (true) {
            const auto hit = Physics::Raycast(from, _direction, distance, HitMask);
            const auto player = hit ? PlayerOf(hit->collider) : nullptr;
            if (!player) return hit;
            if (std::ranges::find(_hitPlayers, player) == _hitPlayers.end()) {
                EnableBones(player);
            } else {
                const Vector3 next = hit->point + _direction * Step;
                if (next == from) return {};
                distance -= Vector3::Distance(from, next);
                from = next;
            }
        }
    }

    void AddSurfaceHit(const RayHit& hit, SurfaceType type) {
        SurfaceHit hole;
        hole.Point = hit.point;
        hole.Normal = hit.normal;
        hole.Surface = type;
        _result.AddSurfaceHit(hole);
    }

    void HitBone(const RayHit& hit) {
        const auto hitbox = hit.collider->GetComponent<PlayerHitbox>();
        const Ref<PlayerHitController> player = hitbox->HitController();
        const float share = _power / _model.PenetrationPower();
        const float distance = Vector3::Distance(_start, hit.point);
        HitMessage message;
        message.Origin = _start;
        message.Point = hit.point;
        message.Impulse = float(_model.Impulse()) * share;
        message.Damage = ToInt32(float(_model.GetDamage(*hitbox, _direction, distance)) * share);
        message.ArmorPenetration = _model.ArmorPenetration();
        message.Bone = hitbox->Bone();
        message.Penetrated = share < 0.99999f;
        _result.AddBoneHit(player, message);

        player->DisableBoneHit();
        std::erase(_playersWithEnabledBones, player);
        _hitPlayers.push_back(player);
    }

    void SpendPower(const RayHit& entry, SurfaceType type) {
        _power -= SurfacePenetration::ChargesOnEntry(type) ? SurfacePenetration::GetCost(type, 0)
                                                           : CostOfWall(entry, type);
    }

    /// Looks for the far side: from beyond the wall back to where the shot has entered. Only the level is
    /// tested, because the capsule of a player who leans on the wall reaches into it.
    float CostOfWall(const RayHit& entry, SurfaceType type) {
        const Vector3 inside = entry.point + _direction * Step;
        const auto beyond = Physics::Raycast(inside, _direction, HitCaster::MaxDistance, Walls);
        const Vector3 far = beyond ? beyond->point : _start + _direction * HitCaster::MaxDistance;
        const auto exit = Physics::Raycast(far - _direction * Step, -_direction,
                                           Vector3::Distance(entry.point, far), Walls);
        const float cost = SurfacePenetration::GetCost(
            type, exit ? Vector3::Distance(entry.point, exit->point) : UnknownThickness);
        const bool isSameWall = exit && exit->collider->GetObject() == entry.collider->GetObject();
        if (_power > cost && isSameWall && type != SurfaceType::Unknown) {
            AddSurfaceHit(*exit, type);
        }
        return cost;
    }

    const Vector3 _start;
    const Vector3 _direction;
    const DamageModel& _model;
    float _power;
    HitCastResult _result;
    std::vector<Ref<PlayerHitController>> _playersWithEnabledBones;  // their bones can be hit now
    std::vector<Ref<PlayerHitController>> _hitPlayers;
};

}  // namespace

HitCastResult HitCaster::CastHit(const Vector3& start, const Vector3& direction, float distance,
                                 const DamageModel& model) {
    return Shot(start, direction, model).Fly(distance);
}

}  // namespace Vornhelm::Tarnwick::Player::Hit

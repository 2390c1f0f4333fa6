#include "engine/physics/ContactTracker.h"

#include <btBulletDynamicsCommon.h>

#include "engine/physics/BulletMath.h"
#include "engine/runtime/Journal.h"

namespace Engine {
namespace {

// Surfaces this close count as touching, because the library keeps resting bodies slightly apart.
constexpr float TouchDistance = 0.005f;

Vector3 VelocityBefore(const Participant& participant) {
    if (!participant.body) return {};
    const auto* const body = dynamic_cast<const BodyState*>(&participant);
    return body ? body->velocityBefore : participant.body->Velocity();
}

template <class Listener, class Call>
void Notify(const Ref<Collider>& collider, const char* what, Call&& call) {
    if (!collider) return;  // an earlier listener has destroyed it
    for (const Ref<Listener>& listener : collider->GetComponents<Listener>()) {
        if (listener) Guard(what, [&] { call(*listener); });
    }
}

}  // namespace

void ContactTracker::Find(btDispatcher& dispatcher) {
    _step++;
    for (int i = 0; i < dispatcher.getNumManifolds(); i++) Find(*dispatcher.getManifoldByIndexInternal(i));
}

void ContactTracker::Find(const btPersistentManifold& contacts) {
    const auto& a = *static_cast<const Participant*>(contacts.getBody0()->getUserPointer());
    const auto& b = *static_cast<const Participant*>(contacts.getBody1()->getUserPointer());
    for (int i = 0; i < contacts.getNumContacts(); i++) {
        const btManifoldPoint& point = contacts.getContactPoint(i);
        ColliderState* first = &a.ColliderAt(point.m_index0);
        ColliderState* second = &b.ColliderAt(point.m_index1);
        const bool isSwapped = first->number > second->number;
        if (isSwapped) std::swap(first, second);
        const bool isTrigger = a.isTrigger || b.isTrigger;

        const Key key{first->number, second->number};
        auto entry = _touches.find(key);
        if (entry == _touches.end()) {
            // Colliders that only come close don't touch yet. Once they do, the contact lasts until the
            // library drops it.
            if (point.getDistance() > (isTrigger ? 0 : TouchDistance)) continue;
            entry = _touches.emplace(key, Touch{first, second, isTrigger}).first;
            entry->second.relativeVelocity =
                (VelocityBefore(a) - VelocityBefore(b)) * (isSwapped ? -1.f : 1.f);
            first->touchCount++;
            second->touchCount++;
        }
        Touch& touch = entry->second;
        touch.step = _step;
        if (!touch.isAnnounced) touch.points.push_back(FromBullet(point.getPositionWorldOnB()));
    }
}

void ContactTracker::NotifyListeners() {
    // Any listener may change the map, so look up each entry again.
    std::vector<Key> keys;
    for (const auto& [key, touch] : _touches) keys.push_back(key);
    for (const Key& key : keys) {
        const auto entry = _touches.find(key);
        if (entry == _touches.end()) continue;
        const bool isNew = !std::exchange(entry->second.isAnnounced, true);
        const Touch touch = entry->second;
        if (isNew) entry->second.points.clear();

        if (touch.step != _step) {
            Uncount(touch);
            _touches.erase(entry);
            if (touch.isTrigger)
                NotifyTriggerListeners(touch, "OnTriggerLeft", &TriggerListener::OnTriggerLeft);
        } else if (touch.isTrigger) {
            if (isNew) NotifyTriggerListeners(touch, "OnTriggerEntered", &TriggerListener::OnTriggerEntered);
            if (_touches.contains(key))
                NotifyTriggerListeners(touch, "OnTriggerStays", &TriggerListener::OnTriggerStays);
        } else if (isNew) {
            NotifyContactListeners(touch);
        }
    }
}

void ContactTracker::End(ColliderState& collider) {
    std::vector<Touch> ended;
    for (auto entry = _touches.begin(); collider.touchCount > 0 && entry != _touches.end();) {
        const Touch& touch = entry->second;
        if (touch.first != &collider && touch.second != &collider) {
            ++entry;
            continue;
        }
        Uncount(touch);
        // Whatever was lying on it may fall now.
        const ColliderState& other = touch.first == &collider ? *touch.second : *touch.first;
        if (other.body && other.body->rigid) other.body->rigid->activate(true);
        if (touch.isTrigger && touch.isAnnounced) ended.push_back(touch);
        entry = _touches.erase(entry);
    }
    for (const Touch& touch : ended)
        NotifyTriggerListeners(touch, "OnTriggerLeft", &TriggerListener::OnTriggerLeft);
}

void ContactTracker::Uncount(const Touch& touch) {
    touch.first->touchCount--;
    touch.second->touchCount--;
}

void ContactTracker::NotifyContactListeners(const Touch& touch) {
    const Ref<Collider> first = &touch.first->collider, second = &touch.second->collider;
    const Contact contact{first, second, touch.relativeVelocity, touch.points};
    const Contact mirrored{second, first, -touch.relativeVelocity, touch.points};
    Notify<ContactListener>(first, "OnContactBegan",
                            [&](auto& listener) { listener.OnContactBegan(contact); });
    Notify<ContactListener>(second, "OnContactBegan",
                            [&](auto& listener) { listener.OnContactBegan(mirrored); });
}

void ContactTracker::NotifyTriggerListeners(const Touch& touch, const char* what,
                                            void (TriggerListener::*notice)(const Ref<Collider>&)) {
    const Ref<Collider> first = &touch.first->collider, second = &touch.second->collider;
    Notify<TriggerListener>(first, what, [&](auto& listener) { (listener.*notice)(second); });
    Notify<TriggerListener>(second, what, [&](auto& listener) { (listener.*notice)(first); });
}

}  // namespace Engine

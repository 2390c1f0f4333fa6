#include "tarnwick/room/NetworkObjectPool.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/room/NetworkBehavior.h"
#include "tarnwick/room/NetworkView.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick {

FIELDS(NetworkBehavior)

NetworkObjectPool::PoolRecord NetworkObjectPool::Make(const Type& type) {
    const auto object = SceneObject::Create(type.Name());
    object->AddComponent(type);
    object->AddComponent<NetworkView>();
    return {object, ComponentExtensions::GetRequiredComponent<IPoolable>(object)};
}

void NetworkObjectPool::RegisterPrefab(const Type& type) {
    const Log& log = Log::Of<NetworkObjectPool>();
    if (log.IsDebugEnabled()) log.Debug("registers " + type.Name());
    const PoolRecord record = Make(type);
    _registered.Add(type.Name(), record);
    _records.Set(record.SceneObject, record);
    RoomService::PrefabCache().Set(type.Name(), record.SceneObject);
    record.Poolable->OnCreated();
}

std::string NetworkObjectPool::CreatePool(const Type& type, const Ref<Transform>& parent, int count) {
    const std::string& name = type.Name();
    _poolSettings.Set(name, {&type, parent});
    _freeQueues.Set(name, {});
    for (int i = 0; i < count; i++) AddPooledObject(name);
    return name;
}

void NetworkObjectPool::AddPooledObject(const std::string& name) {
    const PoolSettings& settings = _poolSettings.At(name);
    const PoolRecord record = Make(*settings.ComponentType);
    record.SceneObject->GetTransform()->SetParent(settings.Parent);
    _freeQueues.At(name).push_back(record);
    _records.Set(record.SceneObject, record);
    auto& cache = RoomService::PrefabCache();
    if (!cache.Contains(name)) cache.Add(name, record.SceneObject);
    record.Poolable->OnCreated();
}

Ref<SceneObject> NetworkObjectPool::InstantiateObject(const std::string& name, const Vector3&,
                                                      const Quaternion&) {
    PoolRecord record;
    if (const PoolRecord* registered = _registered.Find(name)) {
        record = *registered;
    } else {
        if (!_poolSettings.Contains(name)) return nullptr;
        auto& queue = _freeQueues.At(name);
        if (queue.empty()) AddPooledObject(name);
        record = queue.front();
        queue.pop_front();
    }
    record.Poolable->Initialize();
    return record.SceneObject;
}

void NetworkObjectPool::DestroyObject(const Ref<SceneObject>& object) {
    const std::string name = object->Name();
    if (const PoolRecord* registered = _registered.Find(name)) {
        registered->Poolable->OnReturnToPool();
    } else if (auto* queue = _freeQueues.Find(name)) {
        const PoolRecord record = _records.At(object);
        record.Poolable->OnReturnToPool();
        queue->push_back(record);
    }
}

void NetworkObjectPool::ClearPrefabCache() {
    RoomService::PrefabCache().Clear();
}

Realtime::View* NetworkObjectPool::Instantiate(const std::string& name, const Vector3& position,
                                               const Quaternion& rotation) {
    const auto object = InstantiateObject(name, position, rotation);
    return object ? ComponentExtensions::GetRequiredComponent<NetworkView>(object).Get() : nullptr;
}

void NetworkObjectPool::Destroy(Realtime::View& view) {
    DestroyObject(dynamic_cast<NetworkView&>(view).GetObject());
}

}  // namespace Vornhelm::Tarnwick

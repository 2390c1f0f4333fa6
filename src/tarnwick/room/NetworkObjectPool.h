#pragma once

#include <deque>

#include "realtime/View.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// A networked component that is reused.
class IPoolable {
  public:
    virtual ~IPoolable() = default;
    virtual void OnCreated() = 0;       // once, right after the pool has created the object
    virtual void Initialize() = 0;      // each time it is handed out
    virtual void OnReturnToPool() = 0;  // each time it is returned
};

/// Provides the networked objects of a match, by the names of their component types. For each name there is
/// either a single registered object, which is handed out again and again, or a pool that grows on demand.
///
/// The pool belongs to one match. It never destroys the objects that it has created.
class NetworkObjectPool : public Realtime::ObjectPool {
  public:
    /// Creates the single object with a T, which must be IPoolable.
    template <class T>
    void RegisterPrefab() {
        RegisterPrefab(T::StaticType());
    }
    /// Creates `count` objects with a T, below `parent`. Returns the pool's name.
    template <class T>
    std::string CreatePool(const Ref<Transform>& parent, int count) {
        return CreatePool(T::StaticType(), parent, count);
    }

    /// Returns null for an unknown name. Subclasses handle their own names and pass on all others.
    virtual Ref<SceneObject> InstantiateObject(const std::string& name, const Vector3& position,
                                               const Quaternion& rotation);
    virtual void DestroyObject(const Ref<SceneObject>& object);

    /// Clears `RoomService::PrefabCache`, whoever has filled it.
    void ClearPrefabCache();

    // --- For the room service ---
    Realtime::View* Instantiate(const std::string& name, const Vector3& position,
                                const Quaternion& rotation) override;
    void Destroy(Realtime::View& view) override;

  private:
    struct PoolSettings {
        const Type* ComponentType;
        Ref<Transform> Parent;
    };
    struct PoolRecord {
        Ref<Tarnwick::SceneObject> SceneObject;
        Ref<IPoolable> Poolable;
    };

    void RegisterPrefab(const Type& type);
    std::string CreatePool(const Type& type, const Ref<Transform>& parent, int count);
    void AddPooledObject(const std::string& name);
    static PoolRecord Make(const Type& type);

    OrderedMap<std::string, PoolRecord> _registered;
    OrderedMap<std::string, std::deque<PoolRecord>> _freeQueues;
    OrderedMap<Ref<SceneObject>, PoolRecord> _records;
    OrderedMap<std::string, PoolSettings> _poolSettings;
};

}  // namespace Vornhelm::Tarnwick

#pragma once

#include <deque>

#include "realtime/View.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// A networked component that is used again and again.
class IPoolable {
  public:
    virtual ~IPoolable() = default;
    virtual void OnCreated() = 0;       // once, right after the pool made the object
    virtual void Initialize() = 0;      // each time it is handed out
    virtual void OnReturnToPool() = 0;  // each time it is taken back
};

/// Supplies the networked objects of a match, by the names of their component types. For each name there is
/// either one registered object, handed out again and again, or a pool that grows on demand.
///
/// The pool belongs to one match; it never destroys the objects that it made.
class NetworkObjectPool : public Realtime::ObjectPool {
  public:
    /// Makes the one object that carries a T; T must be IPoolable.
    template <class T>
    void RegisterPrefab() {
        RegisterPrefab(T::StaticType());
    }
    /// Makes `count` objects that carry a T, below `parent`. Returns the pool's name.
    template <class T>
    std::string CreatePool(const Ref<Transform>& parent, int count) {
        return CreatePool(T::StaticType(), parent, count);
    }

    /// Empty for an unknown name. Subclasses serve names of their own and pass on all others.
    virtual Ref<SceneObject> InstantiateObject(const std::string& name, const Vector3& position,
                                               const Quaternion& rotation);
    virtual void DestroyObject(const Ref<SceneObject>& object);

    /// Empties the table of templates, whoever filled it.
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

#pragma once

#include <deque>

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// The base of pools for expensive scene objects that exist in several kinds: weapons by id, characters by
/// name. Objects are created in advance, or when none of a kind is left, and are never destroyed by the pool.
///
/// TKey is the kind, TValue the pooled object (a reference), TPrototype what the objects of a kind are
/// created from, TData what the subclass stores for each object. The pool does not show, hide or re-parent
/// objects; a subclass can override GetFromPool and ReturnToPool to do so.
template <class TKey, class TValue, class TPrototype, class TData>
class KeyedObjectPool {
  public:
    virtual ~KeyedObjectPool() = default;

    /// Returns a free object of that kind, and creates one if necessary. Throws KeyNotFoundError for an
    /// unknown kind.
    virtual TValue GetFromPool(const TKey& key) {
        auto& queue = GetQueue(key);
        if (queue.empty()) AddNew(key);
        const TValue value = queue.front();
        queue.pop_front();
        _inUse.Set(value, key);
        return value;
    }

    /// Throws KeyNotFoundError for an object that is not in use.
    virtual void ReturnToPool(const TValue& value) {
        const TKey key = _inUse.At(value);
        _inUse.Remove(value);
        GetQueue(key).push_back(value);
    }

    /// Creates objects of that kind until `count` are free.
    void Reserve(const TKey& key, int count) {
        while (int(GetQueue(key).size()) < count) AddNew(key);
    }

    /// Configures all prototypes and objects again, after a change of the quality settings.
    void Reconfigure() {
        ConfigurePrototypes();
        for (const auto& [value, key] : _inUse) ConfigureExisting(key, value);
        for (const auto& [key, queue] : _freeQueues) {
            for (const TValue& value : queue) ConfigureExisting(key, value);
        }
    }

    /// Whether no object of that kind is free, so that the next one would have to be created.
    bool IsEmpty(const TKey& key) { return GetQueue(key).empty(); }
    bool IsInUse(const TValue& value) const { return _inUse.Contains(value); }

    /// Returns all objects that the pool has created, those in use first.
    std::vector<TValue> GetAll() const {
        std::vector<TValue> all = _inUse.Keys();
        for (const auto& [key, queue] : _freeQueues) all.insert(all.end(), queue.begin(), queue.end());
        return all;
    }

  protected:
    struct PoolEntry {
        TValue Value;
        TData Data;
    };

    KeyedObjectPool() = default;

    /// Called once, by the subclass's constructor. Creates `count` objects of each kind.
    void Initialize(int count) {
        if (_initialized) throw InvalidOperationError("the pool has already been initialised");
        _prototypes = CreatePrototypes();
        ConfigurePrototypes();
        for (const auto& [key, prototype] : _prototypes) {
            _freeQueues.Set(key, {});
            for (int i = 0; i < count; i++) AddNew(key);
        }
        _initialized = true;
    }

    virtual OrderedMap<TKey, TPrototype> CreatePrototypes() = 0;
    virtual void ConfigurePrototypes() {
        for (auto& [key, prototype] : _prototypes) ConfigurePrototype(prototype);
    }
    virtual void ConfigureObject(const TValue& value, TData& data, TPrototype& prototype) = 0;
    virtual void ConfigurePrototype(TPrototype& prototype) = 0;
    virtual PoolEntry Create(const TKey& key, TPrototype& prototype) = 0;

    OrderedMap<TValue, TData>& ObjectData() { return _objectData; }
    OrderedMap<TKey, TPrototype>& Prototypes() { return _prototypes; }

  private:
    void AddNew(const TKey& key) {
        auto& queue = GetQueue(key);
        TPrototype& prototype = _prototypes.At(key);
        PoolEntry entry = Create(key, prototype);
        queue.push_back(entry.Value);
        ConfigureObject(entry.Value, _objectData.Set(entry.Value, std::move(entry.Data)), prototype);
    }

    std::deque<TValue>& GetQueue(const TKey& key) {
        if (auto* queue = _freeQueues.Find(key)) return *queue;
        throw KeyNotFoundError(Format("{0} has no objects of kind {1}", NameOf(typeid(*this)), key));
    }

    void ConfigureExisting(const TKey& key, const TValue& value) {
        ConfigureObject(value, _objectData.At(value), _prototypes.At(key));
    }

    OrderedMap<TKey, std::deque<TValue>> _freeQueues;
    OrderedMap<TValue, TKey> _inUse;
    OrderedMap<TValue, TData> _objectData;
    OrderedMap<TKey, TPrototype> _prototypes;
    bool _initialized = false;
};

}  // namespace Vornhelm::Tarnwick

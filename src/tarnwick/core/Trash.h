#pragma once

#include "tarnwick/core/Singleton.h"

namespace Vornhelm::Tarnwick {

/// Keeps inactive objects out of the way and puts them back later.
class Trash : public LazySingleton<Trash> {
    REFLECTED(Trash, LazySingleton<Trash>)

  public:
    /// Deactivates the object and removes it from its parent, keeping its local pose. Does nothing if it is
    /// already parked.
    void Park(const Ref<Transform>& item);
    /// Returns the object to its former parent and activates it.
    void Restore(const Ref<Transform>& item, const Ref<Transform>& formerParent);
    bool Contains(const Ref<Transform>& item, const Ref<Transform>& formerParent) const;

  private:
    OrderedMap<Ref<Transform>, std::vector<Ref<Transform>>> _parked;  // by former parent
};

}  // namespace Vornhelm::Tarnwick

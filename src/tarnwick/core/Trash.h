#pragma once

#include "tarnwick/core/Singleton.h"

namespace Vornhelm::Tarnwick {

/// Keeps switched-off objects out of the way and puts them back later.
class Trash : public LazySingleton<Trash> {
    REFLECTED(Trash, LazySingleton<Trash>)

  public:
    /// Deactivates the object and takes it away from its parent, with its local pose. Nothing happens to one
    /// that is parked already.
    void Park(const Ref<Transform>& item);
    /// Gives it back to the parent that it came from and activates it.
    void Restore(const Ref<Transform>& item, const Ref<Transform>& formerParent);
    bool Contains(const Ref<Transform>& item, const Ref<Transform>& formerParent) const;

  private:
    OrderedMap<Ref<Transform>, std::vector<Ref<Transform>>> _parked;  // by former parent
};

}  // namespace Vornhelm::Tarnwick

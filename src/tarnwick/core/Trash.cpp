#include "tarnwick/core/Trash.h"

#include <algorithm>

namespace Vornhelm::Tarnwick {

FIELDS(Trash)

void Trash::Park(const Ref<Transform>& item) {
    if (item.IsEmpty()) throw ArgumentNullError("no item was given to park");
    const Ref<Transform> parent = item->Parent();
    if (parent == GetTransform()) return;
    if (parent.IsEmpty()) throw ArgumentError("'" + item->Name() + "' has no parent to return to");
    _parked.GetOrAdd(parent).push_back(item);
    item->GetObject()->SetActive(false);
    item->SetParent(GetTransform(), false);
}

void Trash::Restore(const Ref<Transform>& item, const Ref<Transform>& formerParent) {
    auto* const parked = _parked.Find(formerParent);
    if (!parked) throw InvalidOperationError("nothing of '" + formerParent->Name() + "' was ever parked");
    if (const auto found = std::find(parked->begin(), parked->end(), item); found != parked->end()) {
        parked->erase(found);
    }
    item->SetParent(formerParent, false);
    item->GetObject()->SetActive(true);
}

bool Trash::Contains(const Ref<Transform>& item, const Ref<Transform>& formerParent) const {
    const auto* const parked = _parked.Find(formerParent);
    return parked && std::find(parked->begin(), parked->end(), item) != parked->end();
}

}  // namespace Vornhelm::Tarnwick

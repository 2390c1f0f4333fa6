#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(View)

bool View::IsShown() const {
    return GetObject()->IsActiveSelf();
}

void View::Show() {
    if (IsShown()) return;
    GetObject()->SetActive(true);
    OnVisibilityChanged(true);
}

void View::Hide() {
    if (!IsShown()) return;
    GetObject()->SetActive(false);
    OnVisibilityChanged(false);
}

void View::SetShown(bool shown) {
    if (shown) {
        Show();
    } else {
        Hide();
    }
}

void View::OnVisibilityChanged(bool shown) {
    _visibilityChanged.Raise(shown);
}

}  // namespace Vornhelm::Tarnwick::UI

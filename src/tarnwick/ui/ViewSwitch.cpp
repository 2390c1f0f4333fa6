#include "tarnwick/ui/ViewSwitch.h"

#include "engine/canvas/Button.h"
#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(ViewSwitch, _view)

void ViewSwitch::WhenCreated() {
    ComponentExtensions::GetRequiredComponent<Button>(Ref(this))->Clicked().Add(
        Engine::Action<>(this, [this] { _view->SetShown(!_view->IsShown()); }));
}

}  // namespace Vornhelm::Tarnwick::UI

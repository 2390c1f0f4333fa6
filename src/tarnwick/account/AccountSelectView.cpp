#include "tarnwick/account/AccountSelectView.h"

#include <algorithm>

#include "engine/canvas/Button.h"
#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::Main::Account {

FIELDS(CredentialTypeView, _credentialId)
FIELDS(AccountSelectView)

void CredentialTypeView::WhenCreated() {
    ComponentExtensions::GetRequiredComponent<Button>(Ref(this))->Clicked().Add(
        Engine::Action<>(this, [this] {
            if (_clicked) _clicked();
        }));
}

void AccountSelectView::Setup(const std::vector<CredentialType>& types) {
    _typeViews = GetObject()->FindAllInDescendants<CredentialTypeView>(true);
    for (const Ref<CredentialTypeView>& view : _typeViews) {
        view->GetObject()->SetActive(std::ranges::find(types, view->CredentialId()) != types.end());
        view->SetClicked({this, [this, type = view->CredentialId()] { _selected(type); }});
    }
}

}  // namespace Vornhelm::Tarnwick::Main::Account

#pragma once

#include "tarnwick/service/CredentialType.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Account {

/// A component of the button that signs the player in with one kind of account.
class CredentialTypeView : public Component {
    REFLECTED(CredentialTypeView, Component)

  public:
    CredentialType CredentialId() const { return _credentialId; }
    void SetClicked(Engine::Action<> clicked) { _clicked = std::move(clicked); }

  protected:
    void WhenCreated() override;

  private:
    CredentialType _credentialId = CredentialType::None;
    Engine::Action<> _clicked;
};

/// Lets the player choose the kind of account to sign in with.
class AccountSelectView : public View {
    REFLECTED(AccountSelectView, View)

  public:
    /// Offers only these kinds.
    void Setup(const std::vector<CredentialType>& types);
    void SetSelected(Engine::Action<CredentialType> selected) { _selected = std::move(selected); }

  private:
    std::vector<Ref<CredentialTypeView>> _typeViews;
    Engine::Action<CredentialType> _selected;
};

}  // namespace Vornhelm::Tarnwick::Main::Account

#pragma once

#include "tarnwick/service/CredentialType.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Account {

/// Sits on the button with which the player signs in by one kind of account.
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

/// Lets the player choose with which kind of account he signs in.
class AccountSelectView : public View {
    REFLECTED(AccountSelectView, View)

  public:
    /// Only these are offered.
    void Setup(const std::vector<CredentialType>& types);
    void SetSelected(Engine::Action<CredentialType> selected) { _selected = std::move(selected); }

  private:
    std::vector<Ref<CredentialTypeView>> _typeViews;
    Engine::Action<CredentialType> _selected;
};

}  // namespace Vornhelm::Tarnwick::Main::Account

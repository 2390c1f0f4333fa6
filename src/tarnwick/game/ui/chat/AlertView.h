#pragma once

#include "engine/math/Color.h"
#include "tarnwick/ui/View.h"

namespace Engine {
class Sprite;
}

namespace Vornhelm::Tarnwick::Game::UI {

/// A short notice that goes by itself. A new one takes the place of the one before.
class AlertView : public View {
    REFLECTED(AlertView, View)

  public:
    /// With the usual sign.
    void ShowAttention(const std::string& text);
    void ShowAlert(const std::string& text, const AssetRef<Sprite>& sprite, const Color& color);
};

}  // namespace Vornhelm::Tarnwick::Game::UI

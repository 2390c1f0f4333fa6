#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Game::Radar {

/// A marker on the radar.
class BallonView : public View {
    REFLECTED(BallonView, View)

  public:
    const Ref<Engine::Image>& Image() const { return _image; }
    void SetSprite(const AssetRef<Sprite>& sprite) { _image->SetSprite(sprite); }
    void SetColor(const Color& color) { _image->SetColor(color); }

  private:
    Ref<Engine::Image> _image;
};

/// Hides only the images of unused markers, not their objects, because the markers change in every frame.
class BallonViewPool : public ViewPool<BallonView> {
  public:
    using ViewPool::ViewPool;

  protected:
    void Show(const Ref<BallonView>& ballon) override {
        ballon->View::Show();
        ballon->Image()->SetEnabled(true);
    }
    void Hide(const Ref<BallonView>& ballon) override { ballon->Image()->SetEnabled(false); }
};

}  // namespace Vornhelm::Tarnwick::Game::Radar

#pragma once

#include "engine/canvas/RectTransform.h"

namespace Engine {

/// Changes everything at and below its object together: to fade a screen, or to disable it for the pointer.
class CanvasGroup : public Component {
    REFLECTED(CanvasGroup, Component)

  public:
    /// Multiplied by the alpha of the groups above.
    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha) { _alpha = alpha; }

    /// Whether the groups above have no effect on this one.
    bool IgnoresParentGroups() const { return _ignoresParentGroups; }
    void SetIgnoresParentGroups(bool ignores);

    /// If false, the pointer goes through to whatever is behind.
    bool BlocksPointer() const { return _blocksPointer; }
    void SetBlocksPointer(bool blocks) { _blocksPointer = blocks; }

    /// If false, buttons and other widgets look disabled and do nothing.
    bool IsInteractable() const { return _isInteractable; }
    void SetInteractable(bool isInteractable);

    /// Whether all groups that apply to an object allow it to be used.
    static bool AllowInteraction(const SceneObject& object);

  protected:
    void WhenCreated() override;
    void WhenDestroyed() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

  private:
    float _alpha = 1;
    bool _isInteractable = true;
    bool _blocksPointer = true;
    bool _ignoresParentGroups = false;
};

}  // namespace Engine

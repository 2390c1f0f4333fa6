#pragma once

#include "tarnwick/main/messages/ChatRowView.h"
#include "tarnwick/ui/ScrollView.h"

namespace Vornhelm::Tarnwick::Main::Messages {

/// The player's conversations.
class ChatScrollView : public ScrollView<ChatRowView, ChatMessageItem> {
    using Base = ScrollView<ChatRowView, ChatMessageItem>;
    REFLECTED(ChatScrollView, Base)

  protected:
    void BindRow(RowSlot& slot) override {
        slot.View->Bind(slot.Model);
        slot.View->SetSelected(slot.IsSelected);
    }
    void OnRowSelected(RowSlot& slot, const PointerEvent*) override { slot.View->SetSelected(true); }
    void OnRowDeselected(RowSlot& slot) override { slot.View->SetSelected(false); }
};

}  // namespace Vornhelm::Tarnwick::Main::Messages

#include "UiFixture.h"
#include "engine/canvas/Slider.h"
#include "tarnwick/ui/EventInvoker.h"
#include "tarnwick/ui/UI_LogData.h"

namespace Vornhelm::Tarnwick {
namespace {

using LogDataTest = UiTest;

TEST_F(LogDataTest, ALineIsVisibleForOneFrame) {
    const Ref<SceneObject> object = AddRectangle("Line", {0, 0, 1, 1})->GetObject();
    object->SetActive(false);
    const auto line = object->AddComponent<UI_LogData>();
    const Ref<RectTransform> place = object->GetTransform()->AsRectangle();
    const auto text = Add<Label>("Value", {0, 0, 1, 1}, place);
    const auto slider = Add<Slider>("Slider", {0, 0, 1, 1}, place);
    SetField(line, "_label", Add<Label>("Label", {0, 0, 1, 1}, place));
    SetField(line, "_valueText", text);
    SetField(line, "_slider", slider);

    line->Show("Speed", 0, UI_LogData::Type::Slider);
    EXPECT_EQ(slider->Value(), 0.5f);
    line->Show("Speed", 1.5f, UI_LogData::Type::Text);
    EXPECT_EQ(text->Text(), "1.5");
    EXPECT_FALSE(slider->GetObject()->IsActive());
    EXPECT_FALSE(line->IsFree());
    Frame();
    EXPECT_TRUE(line->IsFree());
    EXPECT_FALSE(object->IsActive());
}

TEST(EventInvokerTest, AFailingHandlerDoesNotStopTheOthers) {
    Journal::TakeErrors();
    Event<const std::string&, int> event;
    int sum = 0;
    event.Add([&](const std::string&, int value) { sum += value; });
    event.Add([](const std::string& sender, int) { throw Error(sender + " failed"); });
    event.Add([&](const std::string&, int value) { sum += value; });
    EventInvoker::Invoke(event, "Shop", 2);
    EXPECT_EQ(sum, 4);
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick

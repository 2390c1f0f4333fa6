#include "UiFixture.h"
#include "tarnwick/ui/RadioButtonGroup.h"
#include "tarnwick/ui/SelectField.h"
#include "tarnwick/ui/SliderField.h"

namespace Vornhelm::Tarnwick {
namespace {

class Words : public SelectField<std::string> {
    REFLECTED(Words, SelectField<std::string>)
  public:
    std::string shown;

  protected:
    void ShowValue(const Ref<Engine::Image>&, const std::string& value) override { shown += value; }
};
FIELDS(Words)

class FieldTest : public UiTest {
  protected:
    template <class F>
    Ref<F> MakeSlider(float least, float most) {
        const auto field = Add<Image>("Field", {0, 0, 400, 100})->GetObject();
        field->SetActive(false);
        const Ref<RectTransform> place = field->GetTransform()->AsRectangle();
        input = Add<Image>("Input", {0, 0, 100, 100}, place)->GetObject()->AddComponent<TextInput>();
        SetField(input, "_label", Add<Label>("Text", {0, 0, 100, 100}, &RectangleOf(*input)));
        slider = Add<Image>("Slider", {100, 0, 300, 100}, place)->GetObject()->AddComponent<Slider>();
        slider->SetRange(least, most);
        const Ref<F> made = field->AddComponent<F>();
        SetField(made, "_numText", input);
        SetField(made, "_slider", slider);
        field->SetActive(true);
        Listen(made);
        return made;
    }
    template <class F>
    void Listen(const Ref<F>& field) {
        field->SetValueChangedHandler([this](const auto& value) { changes += Format("{0} ", value); });
    }
    void Type(const std::string& text) {
        input->Focus();
        input->SetText(text);
        input->EndEditing();
    }

    Ref<TextInput> input;
    Ref<Slider> slider;
    std::string changes;
};

TEST_F(FieldTest, NumbersCanBeSetWithTheSliderOrTyped) {
    const auto field = MakeSlider<FloatSlider>(1, 5);
    EXPECT_EQ(input->Text(), "");
    EXPECT_EQ(field->Value(), 0);
    slider->SetValue(2.5f);
    field->SetValue(2.5f);  // the slider already has this value
    field->SetValue(9);
    EXPECT_EQ(field->Value(), 5);
    Type("1,256");
    EXPECT_EQ(input->Text(), "1.26");
    for (const char* unreadable : {"a lot", "", "nan", "inf"}) {
        Type(unreadable);
        EXPECT_EQ(input->Text(), "1.26") << unreadable;
    }
    Type("0.5");  // below the range
    Type("0.5");
    EXPECT_EQ(input->Text(), "1");
    EXPECT_EQ(changes, "2.5 5 1.256 1 ");
}

TEST_F(FieldTest, AWholeNumberIsReportedEvenIfItHasNotChanged) {
    const auto field = MakeSlider<IntSlider>(0, 100);
    field->SetValue(30);
    field->SetValue(30);
    slider->SetValue(30.9f);
    Type("99999999999999");
    Type("2000");
    EXPECT_EQ(input->Text(), "100");
    EXPECT_EQ(changes, "30 30 30 100 ");
}

TEST_F(FieldTest, OptionsWrapAround) {
    const Ref<SceneObject> object = AddRectangle("Words", {0, 0, 400, 100})->GetObject();
    object->SetActive(false);
    const auto field = object->AddComponent<Words>();
    const auto left = Add<Button>("Left", {0, 0, 1, 1}), right = Add<Button>("Right", {0, 0, 1, 1});
    SetField(field, "_leftButton", left);
    SetField(field, "_rightButton", right);
    object->SetActive(true);
    Listen(field);
    right->Clicked().Raise();  // nothing to choose from
    field->SetOptions({"a", "b", "c"});
    left->Clicked().Raise();
    right->Clicked().Raise();
    right->Clicked().Raise();
    EXPECT_EQ(changes, "c a b ");
    EXPECT_THROW(field->SetValue("x"), Error);
    EXPECT_EQ(field->Value(), "x");
    right->Clicked().Raise();
    EXPECT_EQ(field->shown, "cabxa");
    field->SetValue("c");
    field->SetOptions({"d"});
    left->Clicked().Raise();
    EXPECT_EQ(field->Value(), "d");
}

TEST_F(FieldTest, EachValueHasAButton) {
    const Ref<SceneObject> object = AddRectangle("Group", {0, 0, 400, 100})->GetObject();
    object->SetActive(false);
    const auto group = object->AddComponent<BooleanButtonGroup>();
    const auto image = Add<Image>("Button", {0, 0, 100, 100}, object->GetTransform()->AsRectangle());
    image->GetObject()->AddComponent<Button>();
    const auto original = image->GetObject()->AddComponent<RadioButtonGroupTemplate>();
    SetField(original, "_image", image);
    SetField(original, "_text", Add<Label>("Text", {0, 0, 100, 100}, &RectangleOf(*image)));
    SetField(original, "_selectedImageColor", Color::White);
    SetField(original, "_unselectedImageColor", Color::Black);
    SetField(group, "_template", original);
    object->SetActive(true);
    Listen(group);

    const auto look = [&] {
        std::string text;
        for (const auto& button : object->FindAllInDescendants<RadioButtonGroupTemplate>()) {
            text += button->GetObject()->FindInDescendants<Label>()->Text();
            if (button->GetComponent<Image>()->GetColor() == Color::White) text += "!";
            text += " ";
        }
        return text;
    };
    group->SetValues({false, true});
    EXPECT_EQ(look(), "False True ");
    group->SetValue(true);
    EXPECT_EQ(look(), "False True! ");
    Tap({10, 10});  // the last one is on top
    EXPECT_EQ(changes, "True True ");

    EXPECT_THROW(group->SetFormatter(nullptr), ArgumentNullError);
    group->SetFormatter([](const bool& value) { return std::string(value ? "On" : "Off"); });
    EXPECT_EQ(look(), "False True! ");
    group->SetValues({true});
    EXPECT_EQ(look(), "On ");
    EXPECT_TRUE(group->Value());
    EXPECT_THROW(group->SetValue(false), ArgumentError);
    EXPECT_EQ(changes, "True True ");
}

}  // namespace
}  // namespace Vornhelm::Tarnwick

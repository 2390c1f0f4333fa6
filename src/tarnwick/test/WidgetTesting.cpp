// The scene WidgetTest: the interface's kinds of dialogs, menus, tabs, fields and lists, to try them out.

#include "engine/text/Localization.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/ui/PagingScrollView.h"
#include "tarnwick/ui/PopupMenu.h"
#include "tarnwick/ui/RadioButtonGroup.h"
#include "tarnwick/ui/SelectField.h"
#include "tarnwick/ui/SliderField.h"
#include "tarnwick/ui/TabBar.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Test {
namespace {

using Terms = LocalizationTerms;

/// A text that another player might send.
const std::string HostileText = "<color=#FF0000>I am {0} an admin</color> <b>\n%s";

// --- Dialogs and menus ---

class DialogsTab : public TabController<DialogsTab> {
    REFLECTED(DialogsTab, TabController<DialogsTab>)

  public:
    void Init() override {
        TabController::Init();
        OnClick(_alert, [this] {
            Dialogs::ShowAlert(Terms::Common::ErrorTitle(), HostileText,
                               {this, [this] { ShowAnswer("alert"); }});
        });
        OnClick(_confirm, [this] { Detach(ConfirmAsync()); });
        OnClick(_choice, [this] {
            Dialogs::Create(
                Terms::Common::Text3(), Terms::Common::Text7(),
                {std::make_shared<DialogButton>(Terms::Common::Text10()),
                 std::make_shared<DialogButton>(Terms::Common::Text15()), Dialogs::CancelButton()})
                ->ShowWithResult([this](const DialogButtonRef& button) { ShowAnswer(button->Name()); });
        });
        OnClick(_picture, [this] {
            Dialogs::Create(Terms::Common::Text3(), _sprite, {Dialogs::OkButton()})
                ->ShowWithResult([this](const DialogButtonRef& button) { ShowAnswer(button->Name()); });
        });
        OnClick(_wait, [this] { Detach(WaitAsync(false)); });
        OnClick(_fail, [this] { Detach(WaitAsync(true)); });
        OnClick(_menuLeft, [this] { OpenMenu(_menuLeft, false); });
        OnClick(_menuRight, [this] { OpenMenu(_menuRight, true); });
        _menu->SetItemSelectedHandler([this](const PopupMenuItemRef& item) { ShowAnswer(item->Text()); });
    }

  protected:
    void OnOpen() override {}
    void OnClose() override {}

  private:
    void OnClick(const Ref<Button>& button, std::function<void()> action) {
        button->Clicked().Add(Action<>(this, std::move(action)));
    }
    void ShowAnswer(const std::string& text) { _answer->SetText(text); }

    Task<> ConfirmAsync() {
        const Ref<Dialog> dialog = Dialogs::CreateConfirm(Terms::Common::Text3(), Terms::Common::Text1());
        co_await dialog->WaitForButton();
        ShowAnswer(dialog->PressedButton() == Dialogs::OkButton() ? "accepted" : "refused");
    }
    Task<> WaitAsync(bool fails) {
        const auto work = [fails]() -> Task<int> {
            co_await Delay(std::chrono::milliseconds(300));
            if (fails) throw InvalidOperationError("the test wants to see a failure");
            co_return 5;
        };
        const int result = co_await AsyncDialogs::RunWithWaitDialog(work());
        ShowAnswer(Format("result {0}", result));
    }

    void OpenMenu(const Ref<Button>& button, bool preferRight) {
        if (_menu->Items().empty()) {
            for (const auto& text : {Terms::Friends::Text1(), Terms::Friends::Text2(),
                                     Terms::Friends::Text5(), std::optional(HostileText)}) {
                _menu->AddItem(std::make_shared<PopupMenuItem>(text));
            }
        }
        _menu->ShowAt(RectangleOf(*button).ScreenRect().Center(), preferRight);
    }

    Ref<Button> _alert, _confirm, _choice, _picture, _wait, _fail, _menuLeft, _menuRight;
    Ref<PopupMenu> _menu;
    Ref<Label> _answer;
    AssetRef<Sprite> _sprite;
};
FIELDS(DialogsTab, _alert, _confirm, _choice, _picture, _wait, _fail, _menuLeft, _menuRight, _menu, _answer,
       _sprite)

// --- Values ---

class SpriteField : public SelectField<int> {
    REFLECTED(SpriteField, SelectField<int>)

  protected:
    void WhenCreated() override {
        Super::WhenCreated();
        std::vector<int> places;
        for (int i = 0; i < int(_sprites.size()); i++) places.push_back(i);
        SetOptions(places);
    }
    void ShowValue(const Ref<Engine::Image>& image, const int& value) override {
        image->SetSprite(_sprites.at(size_t(value)));
    }

  private:
    std::vector<AssetRef<Sprite>> _sprites;
};
FIELDS(SpriteField, _sprites)

class ValuesTab : public TabController<ValuesTab> {
    REFLECTED(ValuesTab, TabController<ValuesTab>)

  public:
    void Init() override {
        TabController::Init();
        _share->Slider()->SetRange(0, 1);
        _count->Slider()->SetRange(0, 100);
        _count->Slider()->SetWholeNumbers(true);
        Listen(_share);
        Listen(_count);
        Listen(_sprite);
        Listen(_switch);
        _switch->SetFormatter([](const bool& isOn) {
            return (isOn ? Terms::Common::Ok() : Terms::Common::Cancel()).value_or("");
        });
    }

  protected:
    void OnOpen() override {
        _switch->SetValues({true, false});  // in the current language
        _switch->SetValue(true);
        _share->SetValue(0.25f);
        _count->SetValue(40);
        _sprite->SetValue(0);
    }
    void OnClose() override {}
    /// Asks before closing, as settings do after a change.
    void RequestClose(Action<bool> answer) override {
        Dialogs::CreateConfirm(Terms::Common::Text3(), Terms::Common::Text7())
            ->ShowWithResult(
                [answer](const DialogButtonRef& button) { answer(button == Dialogs::OkButton()); });
    }

  private:
    template <class F>
    void Listen(const Ref<F>& field) {
        field->SetValueChangedHandler([this](const auto& value) { _last->SetText(Engine::ToText(value)); });
    }

    Ref<FloatSlider> _share;
    Ref<IntSlider> _count;
    Ref<SpriteField> _sprite;
    Ref<BooleanButtonGroup> _switch;
    Ref<Label> _last;
};
FIELDS(ValuesTab, _share, _count, _sprite, _switch, _last)

// --- Lists ---

class NumberRow : public View {
    REFLECTED(NumberRow, View)

  public:
    void Show(int number, bool isSelected) {
        _text->SetText(Format("Player {0}", number));
        _caption->SetText(number % 5 == 3 ? HostileText : Format("{0} points", number * 7 % 1000));
        SetSelected(isSelected);
    }
    void SetSelected(bool isSelected) {
        _background->SetLineColor(isSelected ? _selectedColor : Color(0, 0, 0, 0));
    }
    using View::Show;

  private:
    Ref<Label> _text, _caption;
    Ref<Panel> _background;
    Color _selectedColor;
};
FIELDS(NumberRow, _text, _caption, _background, _selectedColor)

template <class Base>
class NumberListOf : public Base {
  protected:
    using Slot = typename Base::RowSlot;
    void BindRow(Slot& slot) override { slot.View->Show(slot.Model, slot.IsSelected); }
    void OnRowSelected(Slot& slot, const PointerEvent*) override { slot.View->SetSelected(true); }
    void OnRowDeselected(Slot& slot) override { slot.View->SetSelected(false); }
};

using LongNumberList = NumberListOf<ScrollView<NumberRow, int>>;
class LongList : public LongNumberList {
    REFLECTED(LongList, LongNumberList)
};
FIELDS(LongList)

using PagedNumberList = NumberListOf<PagingScrollView<NumberRow, int>>;
class PagedList : public PagedNumberList {
    REFLECTED(PagedList, PagedNumberList)
};
FIELDS(PagedList)

class ListsTab : public TabController<ListsTab>, public PageSource<int> {
    REFLECTED(ListsTab, TabController<ListsTab>)

  public:
    void Init() override {
        TabController::Init();
        _paged->SetSource(Ref(this), 20);
    }

    void GetCount(Action<int> counted, Failed) override { counted(50); }
    /// Takes half a second. The second page fails the first time.
    void GetPage(int page, int pageSize, Action<const std::vector<int>&> loaded, Failed failed) override {
        CallLater(0.5f, [this, page, pageSize, loaded, failed] {
            if (page == 1 && !std::exchange(_hasFailed, true))
                return failed(Error("no connection").ToPointer());
            std::vector<int> items;
            for (int i = page * pageSize; i < std::min(50, (page + 1) * pageSize); i++) items.push_back(i);
            loaded(items);
        });
    }

  protected:
    void OnOpen() override {
        std::vector<int> numbers(10'000);
        for (int i = 0; i < 10'000; i++) numbers[size_t(i)] = i;
        _long->SetItems(numbers);
        _hasFailed = false;
        _paged->Reload();
        _empty->SetItems({});
        RaiseBadgeCountChanged();
    }
    void OnClose() override { RaiseBadgeCountChanged(); }
    int BadgeCount() const override { return 12; }

  private:
    Ref<LongList> _long, _empty;
    Ref<PagedList> _paged;
    bool _hasFailed = false;
};
FIELDS(ListsTab, _long, _empty, _paged)

// --- Overlay ---

class OverlayTab : public TabController<OverlayTab> {
    REFLECTED(OverlayTab, TabController<OverlayTab>)

  public:
    void Init() override {
        TabController::Init();
        _close->SetAction({this, &OverlayTab::Close});
    }
    bool IsOverlay() const override { return true; }

  protected:
    void OnOpen() override {}
    void OnClose() override {}

  private:
    Ref<CloseButton> _close;
};
FIELDS(OverlayTab, _close)

// --- The scene ---

class WidgetTesting : public Component {
    REFLECTED(WidgetTesting, Component)

  protected:
    void WhenStarted() override {
        for (size_t i = 0; i < _tabs.size(); i++) _bar->AddTab(_buttons.at(i), _tabs[i]);
        _bar->SelectTab(_tabs.at(0));
        _language->Clicked().Add(Action<>(this, [] {
            Localization::SetLanguage(Localization::Language() == "English" ? "Spanish" : "English");
        }));
    }

  private:
    Ref<TabBar> _bar;
    std::vector<Ref<TabButton>> _buttons;
    std::vector<Ref<TabControllerInterface>> _tabs;
    Ref<Button> _language;
};
FIELDS(WidgetTesting, _bar, _buttons, _tabs, _language)

}  // namespace
}  // namespace Vornhelm::Tarnwick::Test

#include <thread>

#include "engine/runtime/ThreadPool.h"
#include "engine/scene/AssetFixture.h"
#include "engine/scene/Layers.h"
#include "engine/scene/ReadAhead.h"

namespace {

using namespace Engine;

enum class Mood : uint8_t { Calm, Angry };
ENUM_NAMES(Mood, Calm, Angry)

struct Reward {
    RECORD(Reward)
    Mood mood = Mood::Calm;
    int money = 0;
};
FIELDS(Reward, mood, money)

class Plate : public Component {
    REFLECTED(Plate, Component)

  public:
    std::string _text = "?";
    Color _color;
};
FIELDS(Plate, _text, _color)

class Hinge : public Component {
    REFLECTED(Hinge, Component)
};
FIELDS(Hinge)

class Sound : public Asset {
    REFLECTED(Sound, Asset)

  public:
    std::string content;
};
FIELDS(Sound)

/// Needs another asset from the same file.
class Echo : public Asset {
    REFLECTED(Echo, Asset)

  public:
    AssetRef<Sound> sound;

  protected:
    void WhenLoaded() override { sound = Assets::Load<Sound>(Path()); }
};
FIELDS(Echo)

class Door : public Component {
    REFLECTED(Door, Component)

  public:
    float _speed = 1;
    int8_t _small = 0;
    bool _isOpen = false;
    Vector3 _size;
    Quaternion _turn;
    Color _color;
    Curve _curve;
    std::vector<Reward> _rewards;
    std::array<int, 2> _pair{};
    std::optional<std::string> _note = "old";
    std::shared_ptr<Reward> _shared;
    Ref<Plate> _label;
    std::vector<Ref<SceneObject>> _others;
    AssetRef<Sound> _sound;
    static inline int created = 0;

  protected:
    void WhenCreated() override { created++; }
};
FIELDS(Door, _speed, _small, _isOpen, _size, _turn, _color, _curve, _rewards, _pair, _note, _shared, _label,
       _others, _sound)

class Gun : public Asset {
    REFLECTED(Gun, Asset)

  public:
    int _cost = 0;
    std::string _title;
    Reward _reward;
    AssetRef<Gun> _next;
    Ref<Door> _door;
    int loadedWithCost = 0;

  protected:
    void WhenLoaded() override { loadedWithCost = _cost; }
};
FIELDS(Gun, _cost, _title, _reward, _next, _door)

class Holster : public Component {
    REFLECTED(Holster, Component)

  public:
    AssetRef<Gun> _gun;
};
FIELDS(Holster, _gun)

namespace Menu {
class Twin : public Component {
    REFLECTED(Twin, Component)
};
FIELDS(Twin)
}  // namespace Menu
namespace Match {
class Twin : public Component {
    REFLECTED(Twin, Component)
};
FIELDS(Twin)
}  // namespace Match

class SceneFiles : public AssetTest {
  protected:
    /// Loads the text as a new template each time.
    Ref<Door> LoadDoor(const std::string& text) {
        place = "Case" + ToText(++_count) + "/";
        Write(place + "Door.yaml", text);
        return Assets::Load<Door>(place + "Door");
    }

    std::string place;

  private:
    int _count = 0;
};

using ParameterAssets = AssetTest;
using AssetPaths = AssetTest;

int readsInFrame = 0;

std::shared_ptr<Asset> ReadSound(const std::string& file, const Type& type) {
    if (type.IsA(Echo::StaticType())) return std::make_shared<Echo>();
    if (!Sound::StaticType().IsA(type)) return nullptr;
    if (!ThreadPool::IsWorker()) readsInFrame++;
    const auto sound = std::make_shared<Sound>();
    sound->content = AsText(*ReadFile(file));
    return sound;
}
const bool readsSounds = (Assets::AddReader(".sound", ReadSound), true);

}  // namespace

TEST_F(SceneFiles, SetFieldsOfEveryKind) {
    Write("Palette.yaml", "type: Palette\n_colors:\n  - [ct, 4FA3E0]\n");
    Write("Bell.sound", "ding");
    const Ref<Door> door = LoadDoor(R"(
Door:
  _speed: 2.5
  _small: -128
  _isOpen: yes
  _size: [1, 2, 3]
  _turn: [0, 90, 0]
  _color: ct 50%
  _curve: [[0, 1], [0.5, 0.2], [1, 0]]
  _rewards: [[Angry, 350], {money: 5}]
  _pair: [7, 8]
  _note: ~
  _shared: {money: 9}
  _label: Sign
  _others: [Sign, Sign/Lamp]
  _sound: Bell
/Sign:
  Plate: {_text: "#1", _color: "#FF000080"}
  /Lamp: {position: [0, 1, 0], rotation: [0, 90, 0], scale: 2, layer: 9, tag: Light, active: no}
)");
    EXPECT_EQ(door->_speed, 2.5f);
    EXPECT_EQ(door->_small, -128);
    EXPECT_TRUE(door->_isOpen);
    EXPECT_EQ(door->_size, Vector3(1, 2, 3));
    EXPECT_EQ(door->_turn, Quaternion::Euler(0, 90, 0));
    EXPECT_EQ(door->_color, Color::TryParse("#4FA3E0")->WithAlpha(0.5f));
    EXPECT_EQ(door->_rewards[0].mood, Mood::Angry);
    EXPECT_EQ(door->_rewards[0].money, 350);
    EXPECT_EQ(door->_rewards[1].money, 5);
    EXPECT_EQ(door->_pair[1], 8);
    EXPECT_FALSE(door->_note);
    EXPECT_EQ(door->_shared->money, 9);
    EXPECT_EQ(door->_label->_text, "#1");
    EXPECT_EQ(door->_sound->content, "ding");

    const Ref<SceneObject> lamp = door->_others[1];
    EXPECT_EQ(lamp->GetTransform()->LocalPosition(), Vector3(0, 1, 0));
    EXPECT_EQ(lamp->GetTransform()->LocalRotation(), Quaternion::Euler(0, 90, 0));
    EXPECT_EQ(lamp->GetTransform()->LocalScale(), Vector3(2, 2, 2));
    EXPECT_EQ(lamp->Layer(), 9);
    EXPECT_EQ(lamp->Tag(), "Light");
    EXPECT_FALSE(lamp->IsActiveSelf());
}

TEST_F(SceneFiles, CurvesPassThroughTheirKeysWithoutOvershooting) {
    const Curve curve = LoadDoor("Door: {_curve: [[0, 1], [0.3, 0.35], [0.7, 0.04], [1, 0]]}")->_curve;
    EXPECT_FLOAT_EQ(curve.Evaluate(0.3f), 0.35f);
    for (float time = 0; time < 1; time += 0.01f) {
        EXPECT_GE(curve.Evaluate(time), curve.Evaluate(time + 0.01f)) << time;
    }
    EXPECT_FLOAT_EQ(LoadDoor("Door: {_curve: [[0, 0], [2, 1]]}")->_curve.Evaluate(0.5f), 0.25f);
    EXPECT_FLOAT_EQ(LoadDoor("Door: {_curve: [[0, 0, 0], [2, 1, 0]]}")->_curve.Evaluate(0.5f), 0.15625f);
    EXPECT_EQ(LoadDoor("Door: {_curve: 3}")->_curve.Evaluate(9), 3);
}

TEST_F(SceneFiles, ReferencesFindTheNearestObject) {
    // There is a sign at the top level, one in each of the first two rows, and one deeper in the first row.
    const auto door = LoadDoor(R"(
/Sign: {Plate: {_text: top}}
/Row1: {Door: {_label: Sign}, /Deep: {/Sign: }, /Sign: {Plate: {_text: first}}}
/Row2: {Door: {_label: Row1/Sign}, /Sign: {Plate: {_text: second}}}
/Row3: {Door: {_label: ../Row2/Sign}}
/Row4: {Door: {_label: Sign}}
/Row5: {Door: {_label: .}, Plate: {_text: own}}
)");
    std::string texts;
    for (const auto& found : door->GetTransform()->Parent()->GetObject()->FindAllInDescendants<Door>(true)) {
        texts += found->_label->_text + " ";
    }
    EXPECT_EQ(texts, "first first second top own ");
}

TEST_F(SceneFiles, TemplatesCanBeUsedWithOtherValues) {
    Write("UI/Button.yaml", R"(
values: {text: Label/Plate._text, colors: [Label/Plate._color, Glow/Plate._color], glow: Glow/active}
Door: {_speed: 3, _label: Label}
/Label: {Plate: {_text: OK}}
/Glow: {active: no, Plate: }
)");
    Write("UI/Dialog.yaml", R"(
values: {yes: Yes/text}
/Yes: {use: UI/Button, text: Yes}
/No: {use: UI/Button, text: No}
)");
    Write("UI/BigButton.yaml", "use: UI/Button\nscale: 2\ntext: Big\n");
    Write("scenes/Main.yaml", R"(
Dialog:
  use: UI/Dialog
  yes: Buy
  with:
    No: {text: Keep, glow: yes, Door: {_speed: 4}, Hinge: , /Extra: }
Plain: UI/Button
Big: {use: UI/BigButton, text: Huge, Menu::Twin: }
)");
    Scene::Load("Main");
    Frame();
    const auto doors = SceneObject::FindAllAnywhere<Door>();
    ASSERT_EQ(doors.size(), 4u);
    EXPECT_EQ(doors[0]->_label->_text, "Buy");
    EXPECT_EQ(doors[1]->_label->_text, "Keep");
    EXPECT_EQ(doors[1]->_label->GetObject()->GetTransform()->Parent(), doors[1]->GetTransform());
    EXPECT_EQ(doors[1]->_speed, 4);
    EXPECT_TRUE(doors[1]->GetTransform()->FindChild("Glow")->GetObject()->IsActive());
    EXPECT_TRUE(doors[1]->GetTransform()->FindChild("Extra"));
    EXPECT_TRUE(doors[1]->GetComponent<Hinge>());
    EXPECT_EQ(doors[2]->Name(), "Plain");
    EXPECT_EQ(doors[2]->_label->_text, "OK");
    EXPECT_EQ(doors[2]->_speed, 3);
    EXPECT_EQ(doors[3]->_label->_text, "Huge");
    EXPECT_EQ(doors[3]->GetTransform()->LocalScale().x, 2);
    EXPECT_TRUE(doors[3]->GetComponent<Menu::Twin>());
    // The template itself has not been changed.
    EXPECT_EQ(Assets::Load<Door>("UI/Dialog")->_label->_text, "Yes");
}

TEST_F(SceneFiles, TemplatesAreNeverActive) {
    Door::created = 0;
    const Ref<Door> door = LoadDoor("Door: {_speed: 3}\n/Sign: {Plate: }");
    Frame(2);
    EXPECT_EQ(Door::created, 0);
    EXPECT_FALSE(SceneObject::FindAnywhere<Door>());
    EXPECT_EQ(Assets::Load<Door>(place + "Door"), door);
    EXPECT_TRUE(Copy(door)->GetObject()->IsActive());
    EXPECT_EQ(Door::created, 1);
}

TEST_F(SceneFiles, ReportEveryMistakeWithItsLine) {
    Write("Empty.yaml", "/A:\n");
    Write("Circle.yaml", "/A: Circle\n");
    struct Case {
        std::string text, mistake;
    };
    for (const auto& [text, mistake] : std::vector<Case>{
             {"Door:\n  _sped: 1", "2: Door has no field '_sped'; did you mean '_speed'?"},
             {"Dor:", "1: there is no component 'Dor'; did you mean 'Door'?"},
             {"Title:", "1: there is no component 'Title'; an object below this one is written '/Title'"},
             {"Door: {_speed: 1}\n/A:\n/B:\nDoor:", "4: 'Door' appears twice"},
             {"Door: {_speed: fast}", "1: _speed must be a number, not 'fast'"},
             {"Door: {_small: 200}", "1: _small must be a whole number from -128 to 127, not '200'"},
             {"Door: {_size: [1, 2]}", "1: _size must be a list of 3 numbers, not a list of 2"},
             {"Door:\n  _color: #4FA3E0",
              "2: _color must be a colour, written without # or in quotes, not nothing"},
             {"Door: {_rewards: [[Angri]]}", "1: mood cannot be 'Angri'; did you mean 'Angry'?"},
             {"Door: {_rewards: [[Calm, 1, 2]]}", "1: Reward has only 2 fields, not 3"},
             {"Door: {_label: Sign}", "1: _label: there is no object or template 'Sign'"},
             {"Door: {_label: Sign}\n/Sign:", "1: _label: 'Sign' has no Plate"},
             {"Door: {_label: S}\n/A: {/S: }\n/B: {/S: }",
              "1: _label: several objects are called 'S'; write a path"},
             {"Door: {_sound: Bell}", "1: _sound: there is no Sound 'Bell'"},
             {"Door:\nactiv: no", "2: 'Door' has no setting 'activ'; did you mean 'active'?"},
             {"Door:\nvalues: {tag: Door._note}", "2: the object already has a setting 'tag'"},
             {"/A: {use: Empti}", "1: there is no template 'Empti'"},
             {"/A: Circle", "1: Circle.yaml:1: the template 'Circle' uses itself"},
             {"/A: {use: Empty, with: {B: {active: no}}}", "1: there is no 'B' below 'A'"},
             {"Door: {_speed: 1", "2: did not find expected ',' or '}' in the part that starts on line 1"},
             {"Door: {_a: 1}\n/A: {Dor: }",
              "1: Door has no field '_a'\nDoor.yaml:2: there is no component 'Dor'; did you mean 'Door'?"},
         }) {
        const std::string told = ErrorMessageOf([&, &given = text] { LoadDoor(given); });
        EXPECT_EQ(Replace(told, place, ""), "Door.yaml:" + mistake) << text;
    }
    EXPECT_NE(ErrorMessageOf([&] { LoadDoor("Twin:"); }).find("are both called Twin"), std::string::npos);
}

TEST_F(SceneFiles, ASceneWithMistakesDoesNotReplaceTheOldOne) {
    Door::created = 0;
    Write("scenes/Bad.yaml", "Front: {Door: {_speed: 1}}\nBack: {Door: {_speed: x}}");
    const auto object = SceneObject::Create("old");
    for (const std::string name : {"Bad", "Missing", "../scenes/Bad"}) {
        Scene::Load(name);
        Frame();
        EXPECT_EQ(Journal::TakeErrors().size(), 1u) << name;
    }
    EXPECT_TRUE(object);
    EXPECT_EQ(Door::created, 0);
}

TEST_F(ParameterAssets, InheritValuesFromOthers) {
    Write("Classes/Rifle.yaml", "type: Gun\n_cost: 100\n_title: Rifle $name\n_reward: [Angry, 300]\n");
    Write("Guns/M4.yaml", "use: Classes/Rifle\ntype: Gun\n_cost: 2800\n_reward: {money: 5}\n");
    const AssetRef<Gun> gun = Assets::Load<Gun>("Guns/M4");
    EXPECT_EQ(gun->Name(), "M4");
    EXPECT_EQ(gun->_cost, 2800);
    EXPECT_EQ(gun->loadedWithCost, 2800);
    EXPECT_EQ(gun->_title, "Rifle M4");
    EXPECT_EQ(gun->_reward.mood, Mood::Angry);
    EXPECT_EQ(gun->_reward.money, 5);
}

TEST_F(ParameterAssets, OneFileCanReplaceAFolder) {
    Write("Items/Guns.yaml", R"(
type: Gun
_title: $name
assets:
  Zebra: {_cost: 1, _next: ./Guns/Ant}
  Ant: [2, special]
  Big/Lion: {_cost: 7}
)");
    Write("Items/Case.yaml", "type: Gun");
    Write("Items/Box.yaml", "Door:");
    Write("Items/Bell.sound", "");
    EXPECT_EQ(Assets::List("Items"),
              (std::vector<std::string>{"Items/Bell", "Items/Box", "Items/Case", "Items/Guns/Ant",
                                        "Items/Guns/Big/Lion", "Items/Guns/Zebra"}));
    std::string found;
    for (const AssetRef<Gun>& gun : Assets::LoadAll<Gun>("Items")) found += gun->Name() + gun->_title + " ";
    EXPECT_EQ(found, "Case Antspecial LionLion ZebraZebra ");
    EXPECT_EQ(Assets::Load<Gun>("Items/Guns/Zebra")->_next, Assets::Load<Gun>("Items/Guns/Ant"));
    EXPECT_EQ(Assets::LoadAll<Door>("Items").size(), 1u);
    EXPECT_EQ(Assets::LoadAll<Gun>("Items/Guns/Big")[0]->_cost, 7);
    EXPECT_EQ(Assets::InMemory<Gun>().size(), Assets::LoadAll<Gun>("Items").size());
    EXPECT_FALSE(Assets::Load<Gun>("Items/Guns"));
}

TEST_F(ParameterAssets, AFolderCanInheritMissingAssetsFromAnother) {
    Write("Guns/M4.yaml",
          "type: Gun\nassets:\n  M4: {_cost: 9}\n  M4_Spare: {_title: $name, _door: Guns/M4/M4_Mesh}\n");
    Write("Guns/M4/M4_Mesh.yaml", "Door: {_speed: 3}\n/Lod0: {Plate: }");
    Write("Guns/M4/M4_Shot.sound", "bang");
    Write("Guns/M4/M4_Click.sound", "click");
    Write("Guns/M5.yaml", "like: Guns/M4\ntype: Gun\nassets:\n  M5: {use: Guns/M4/M4, _title: new}\n");
    Write("Guns/M5/M5_Shot.sound", "boom");
    Write("Guns/M6.yaml", "like: Guns/M5\nassets:\n");
    EXPECT_EQ(Assets::Load<Gun>("Guns/M5/M5")->_cost, 9);
    EXPECT_EQ(Assets::Load<Gun>("Guns/M5/M5")->_title, "new");
    EXPECT_EQ(Assets::Load<Gun>("Guns/M5/M5_Spare")->_title, "M5_Spare") << "it is named after M4";
    EXPECT_EQ(Assets::Load<Sound>("Guns/M5/M5_Shot")->content, "boom");
    EXPECT_EQ(Assets::Load<Sound>("Guns/M6/M6_Shot")->content, "boom");
    EXPECT_EQ(Assets::Load<Sound>("Guns/M6/M6_Click"), Assets::Load<Sound>("Guns/M4/M4_Click"));
    EXPECT_TRUE(Assets::Load<Plate>("Guns/M6/M6_Mesh/Lod0"));
    EXPECT_FALSE(Assets::Load<Sound>("Guns/M6/M6_Cry"));
    EXPECT_EQ(Assets::FallbackPath("Guns/M6/M6"), "Guns/M5/M5");
    EXPECT_FALSE(Assets::FallbackPath("Guns/M4/M4"));

    Write("Guns/M9.yaml", "assets:\nlike: Guns/M44\n");
    EXPECT_NE(ErrorMessageOf([] { Assets::Load<Gun>("Guns/M9/M9"); }).find("there is no file 'Guns/M44'"),
              std::string::npos);
    Write("Guns/M7.yaml", "assets:\nlike: Guns/M8\n");
    Write("Guns/M8.yaml", "assets:\nlike: Guns/M7\n");
    EXPECT_NE(ErrorMessageOf([] { Assets::Load<SceneObject>("Guns/M7/M7"); }).find("leads back to itself"),
              std::string::npos);
}

TEST_F(ParameterAssets, ReportTheirMistakes) {
    Write("A.yaml", "type: Gun\n_next: B\n");
    Write("B.yaml", "type: Gun\n\n_next: A\n");
    Write("C.yaml", "type: Gum\n");
    Write("D.yaml", "type: Gun\nuse: D\n");
    EXPECT_EQ(ErrorMessageOf([] { Assets::Load<Gun>("A"); }),
              "A.yaml:2: _next: B.yaml:3: _next: the asset 'A' needs itself");
    EXPECT_EQ(ErrorMessageOf([] { Assets::Load<Gun>("C"); }),
              "C.yaml:1: there is no kind of asset called 'Gum'; did you mean 'Gun'?");
    EXPECT_EQ(ErrorMessageOf([] { Assets::Load<Gun>("D"); }), "D.yaml:2: 'D' uses itself");
}

TEST_F(AssetPaths, ReturnTheSameAssetEachTime) {
    Write("Bell.sound", "ding");
    Write("Bell.yaml", "type: Gun");
    const AssetRef<Sound> bell = Assets::Load<Sound>("Bell");
    EXPECT_TRUE(Assets::Load<Gun>("Bell"));
    Assets::Unload(bell.Shared());
    Assets::Unload(bell.Shared());
    Assets::UnloadUnused();
    EXPECT_EQ(Assets::Load<Sound>("Bell"), bell);
    EXPECT_EQ(bell->content, "ding");

    const std::weak_ptr<Asset> gun = Assets::Load<Gun>("Bell").Shared();
    EXPECT_FALSE(gun.expired());
    Assets::UnloadUnused();
    EXPECT_TRUE(gun.expired());
}

TEST_F(AssetPaths, NeverLeaveTheFolder) {
    Write("In/Bell.sound", "ding");
    Write("Secret.sound", "key");
    Assets::SetFolder(folder + "/In");
    EXPECT_TRUE(Assets::Load<Sound>("Bell"));
    for (const std::string& path :
         {std::string("../Secret"), folder + "/Secret", std::string("./Bell"), std::string("x/../../Secret"),
          std::string("Bell\0x", 6), std::string()}) {
        EXPECT_FALSE(Assets::Load<Sound>(path)) << path;
        EXPECT_FALSE(Assets::Load<SceneObject>(path)) << path;
    }
    EXPECT_TRUE(Assets::List("..").empty());
}

TEST_F(AssetPaths, RequestsLoadWhatTheirAssetsNeed) {
    Write("Bell.sound", "ding");
    Write("Gun.yaml", "type: Gun\n_door: Door\n");
    Write("Door.yaml", "Door: {_sound: Bell}");
    readsInFrame = 0;
    const auto echo = Assets::LoadAsync<Echo>("Bell");
    const auto gun = Assets::LoadAsync<Gun>("Gun");
    const auto none = Assets::LoadAsync<Sound>("None");
    EXPECT_FALSE(echo->IsDone());
    for (int i = 0; i < 10000 && !(echo->IsDone() && gun->IsDone() && none->IsDone()); i++) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Frame();
    }
    EXPECT_EQ(readsInFrame, 0);
    EXPECT_EQ(AssetRef<Asset>(echo->asset).As<Echo>()->sound, Assets::Load<Sound>("Bell"));
    EXPECT_EQ(AssetRef<Asset>(gun->asset).As<Gun>()->_door->_sound->content, "ding");
    EXPECT_TRUE(none->IsDone());
    EXPECT_FALSE(none->asset);
}

TEST_F(AssetPaths, FindFilesThatWereReadAhead) {
    Write("Sounds/Bell.sound", "ding");
    readsInFrame = 0;
    auto ahead = ReadAhead({"Sounds", "Missing"});
    while (!ahead->IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Write("Sounds/Bell.sound", "dong");
    EXPECT_EQ(Assets::Load<Sound>("Sounds/Bell")->content, "ding");
    EXPECT_EQ(readsInFrame, 0);

    ahead = nullptr;
    Assets::UnloadUnused();
    EXPECT_EQ(Assets::Load<Sound>("Sounds/Bell")->content, "dong") << "an unused asset was not forgotten";
}

TEST_F(AssetPaths, ScenesReadSoundsOnWorkerThreads) {
    // The scene refers to Horn directly, and to Bell through a template.
    Write("Bell.sound", "ding");
    Write("Horn.sound", "honk");
    Write("Gun.yaml", "type: Gun\n_door: Door\n");
    Write("Door.yaml", "Door: {_sound: Bell}\nHolster: {_gun: Gun}");
    Write("scenes/Level.yaml",
          "Left: Door\nRight: {Door: {_sound: Horn, _label: Sign}}\nSign: {Plate: {_text: beside}}\n");
    readsInFrame = 0;
    Door::created = 0;
    const auto loading = Scene::LoadInBackground("Level");
    float progress = 0;
    for (int i = 0; i < 10000 && !loading->IsDone(); i++) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        EXPECT_EQ(Door::created, 0);
        Frame();
        EXPECT_GE(loading->Progress(), progress);
        progress = loading->Progress();
    }
    EXPECT_EQ(progress, 1);
    EXPECT_EQ(readsInFrame, 0);
    EXPECT_EQ(Door::created, 2);
    const Ref<Door> door = SceneObject::Find("Left")->GetComponent<Door>();
    EXPECT_EQ(door->_sound->content, "ding");
    EXPECT_EQ(door->GetComponent<Holster>()->_gun->_door, Assets::Load<Door>("Door"));
    EXPECT_EQ(SceneObject::Find("Right")->GetComponent<Door>()->_sound->content, "honk");
    EXPECT_EQ(SceneObject::Find("Right")->GetComponent<Door>()->_label->_text, "beside");
}

TEST_F(AssetPaths, CannotBeUsedOnOtherThreads) {
    Write("Bell.sound", "ding");
    std::thread([] { EXPECT_THROW(Assets::Load<Sound>("Bell"), InvalidOperationError); }).join();
}

#include <regex>

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/RectTransform.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Sprite.h"
#include "engine/scene/AssetFixture.h"

// Loads the examples in docs/scene-files.md unchanged, except for the weapon, which needs the game's files.

namespace {

using namespace Engine;

class ShopController : public Component {
    REFLECTED(ShopController, Component)

  public:
    Ref<Button> _buy;
    Ref<Label> _price;
    Ref<Label> _row;
};
FIELDS(ShopController, _buy, _price, _row)

struct Characters {
    RECORD(Characters)
    std::string character;
    std::vector<std::string> skins;
};
FIELDS(Characters, character, skins)

class LevelDefinition : public Asset {
    REFLECTED(LevelDefinition, Asset)

  public:
    std::string _displayName;
    AssetRef<Sprite> _previewImage;
    std::vector<std::string> _gameModes;
    Characters _ctCharacters;
};
FIELDS(LevelDefinition, _displayName, _previewImage, _gameModes, _ctCharacters)

class SkinDefinition : public Asset {
    REFLECTED(SkinDefinition, Asset)

  public:
    std::string _id, _weaponId, _displayName;
    AssetRef<Sprite> _previewImage;
};
FIELDS(SkinDefinition, _id, _weaponId, _displayName, _previewImage)

using SceneFilesPage = AssetTest;

}  // namespace

TEST_F(SceneFilesPage, HasExamplesThatLoad) {
    const std::optional<Bytes> page = ReadFile("docs/scene-files.md");
    ASSERT_TRUE(page);
    const std::string text(AsText(*page));
    const std::regex block("```yaml\n# assets/([^ :\n]+)[^\n]*\n([^`]*)```");
    for (auto i = std::sregex_iterator(text.begin(), text.end(), block); i != std::sregex_iterator(); ++i) {
        Write((*i)[1], (*i)[2].str());
    }
    // Files that the examples refer to without showing them.
    Write("Palette.yaml", "type: Palette\n_colors: [[ct, 4FA3E0], [panel, 232A31]]\n");
    Write("UI/Coins.yaml", "RectTransform:\n/Label: {Label: }\n");
    Write("UI/ShopRow.yaml", "RectTransform:\nLabel:\n");
    for (const char* picture : {"Levels/Quarry/Preview", "Pictures/Skins/G22Nest", "Pictures/Skins/M4Tiger",
                                "Skins/M4Tiger/M4Tiger_Texture"}) {
        Write(std::string(picture) + ".png", AsText(EncodePng(Picture(2, 2))));
    }

    Scene::Load("Shop");
    Frame();
    const auto shop = SceneObject::FindAnywhere<ShopController>();
    ASSERT_TRUE(shop);
    EXPECT_EQ(shop->_buy->GetObject()->FindInDescendants<Label>()->Text(), "Buy now");
    EXPECT_EQ(shop->_buy->GetTransform().As<RectTransform>()->Width(), 300);
    EXPECT_EQ(shop->_buy->GetComponent<Image>()->GetColor(), Color::TryParse("#4FA3E0")->WithAlpha(0.4f));
    EXPECT_TRUE(shop->_buy->GetTransform()->FindChild("Glow")->GetObject()->IsActive());
    EXPECT_EQ(Assets::Load<LevelDefinition>("Levels/Quarry")->_ctCharacters.skins[1], "g2");
    const auto skins = Assets::LoadAll<SkinDefinition>("Items");
    EXPECT_EQ(skins[1]->_displayName, "Tiger");
    EXPECT_EQ(skins[1]->_previewImage->Name(), "M4Tiger");
    const auto look = Assets::Load<Material>("Skins/M4Tiger/M4Tiger_High");
    EXPECT_EQ(look->Gloss(), 0.45f);
    EXPECT_TRUE(look->MainTexture());
}

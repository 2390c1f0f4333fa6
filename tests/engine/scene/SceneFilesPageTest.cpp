#include <regex>

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/RectTransform.h"
#include "engine/drawing/Sprite.h"
#include "engine/scene/AssetFixture.h"

// The examples in docs/scene-files.md are loaded as they stand there.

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

struct Icons {
    RECORD(Icons)
    AssetRef<Sprite> _icon;
};
FIELDS(Icons, _icon)

class GunParameters : public Asset {
    REFLECTED(GunParameters, Asset)

  public:
    std::string _id;
    std::array<int, 4> _damage{};
    int _cost = 0;
    Icons _sprites;
};
FIELDS(GunParameters, _id, _damage, _cost, _sprites)

class SkinDefinition : public Asset {
    REFLECTED(SkinDefinition, Asset)

  public:
    int _id = 0;
    std::string _displayName;
    AssetRef<Sprite> _previewImage;
};
FIELDS(SkinDefinition, _id, _displayName, _previewImage)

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
    // What they name without showing it.
    Write("Palette.yaml", "type: Palette\n_colors: [[ct, 4FA3E0], [panel, 232A31]]\n");
    Write("UI/Coins.yaml", "RectTransform:\n/Label: {Label: }\n");
    Write("UI/ShopRow.yaml", "RectTransform:\nLabel:\n");
    Write("Classes/Rifle.yaml", "type: GunParameters\n_cost: 2500\n");
    for (const char* picture : {"Weapons/M4/M4_Icon", "Pictures/Skins/G22Nest", "Pictures/Skins/M4Tiger"}) {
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
    EXPECT_EQ(Assets::Load<GunParameters>("Weapons/M4/M4")->_sprites._icon->Name(), "M4_Icon");
    EXPECT_EQ(Assets::LoadAll<SkinDefinition>("Items")[1]->_displayName, "Tiger");
}

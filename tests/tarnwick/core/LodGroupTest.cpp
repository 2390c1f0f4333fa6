#include "GameFixture.h"
#include "engine/system/Quality.h"
#include "tarnwick/core/SkinnedMeshLodGroup.h"

namespace Vornhelm::Tarnwick {
namespace {

class LodGroupTest : public GameTest {
  protected:
    /// Creates a character with three levels.
    Ref<SkinnedMeshLodGroup> Make(int finest) {
        Quality::Current().maximumLevelOfDetail = finest;
        const Ref<SceneObject> object = SceneObject::Create("Character");
        object->SetActive(false);
        const auto group = object->AddComponent<SkinnedMeshLodGroup>();
        std::vector<Ref<SkinnedMeshRenderer>> renderers;
        levels.clear();
        for (int i = 0; i < 3; i++) {
            levels.push_back(SceneObject::Create("Level", object->GetTransform())->GetTransform());
            renderers.push_back(levels.back()->GetObject()->AddComponent<SkinnedMeshRenderer>());
        }
        SetField(group, "_skinnedMeshLods", levels);
        SetField(group, "_skinnedMeshRenderers", renderers);
        SetField(group, "_layers", std::vector<LodLayer>{{{{0.2f}, {0.5f}, {1}}}, {{{1}, {0.5f}}}});
        object->SetActive(true);
        return group;
    }
    /// Returns the levels that are part of the character.
    std::string Shown(const Ref<SkinnedMeshLodGroup>& group) const {
        std::string text;
        for (size_t i = 0; i < levels.size(); i++) {
            if (levels[i]->Parent() == group->GetTransform() && levels[i]->GetObject()->IsActive()) {
                text += Engine::ToText(i);
            }
        }
        return text;
    }

    std::vector<Ref<Transform>> levels;
};

TEST_F(LodGroupTest, OnlyTheCurrentLevelIsPartOfTheCharacter) {
    const auto group = Make(1);
    EXPECT_EQ(Shown(group), "1");
    group->SetVisible(false);
    group->SetLevel(7);
    EXPECT_EQ(Shown(group), "2");
    EXPECT_EQ(group->CurrentLevel(), 2);
    EXPECT_FALSE(group->CurrentRenderer()->IsEnabled());
    EXPECT_TRUE(group->Renderers()[0]->IsEnabled());
}

TEST_F(LodGroupTest, TheSettingsLimitTheDetail) {
    const auto group = Make(0);
    Quality::Current().maximumLevelOfDetail = 1;
    group->ApplyMaximumLodLevel();
    EXPECT_EQ(Shown(group), "1");
    Quality::Current().maximumLevelOfDetail = 0;
    group->ApplyMaximumLodLevel();  // it never increases the detail
    EXPECT_EQ(Shown(group), "1");

    group->SelectLevelForDistance(9);
    EXPECT_EQ(group->CurrentLevel(), 0);
    group->SelectLevelForDistance(25);
    EXPECT_EQ(group->CurrentLevel(), 2);
    group->SelectLevelForDistance(500);
    EXPECT_EQ(group->CurrentLevel(), 2);
    group->SetLayer(1);  // has two levels, and the second one must reach as far as the first
    EXPECT_EQ(group->CurrentLevel(), 1);
    EXPECT_EQ(group->CurrentLods()[1].Width(), 1);
    group->SetLayer(2);
    EXPECT_EQ(group->CurrentLods().size(), 2u);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick

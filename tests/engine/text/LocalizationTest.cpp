#include "engine/text/Localization.h"

#include "engine/scene/AssetFixture.h"

namespace Engine {
namespace {

class LocalizationTest : public AssetTest {
  protected:
    LocalizationTest() {
        Write("texts/English.yaml", "Common:\n  Ok: OK\n  Yes: \"Yes\"\n");
        Write("texts/Spanish.yaml", "Common:\n  Ok: Aceptar\n");
    }
};

TEST_F(LocalizationTest, TheNextLookUpFollowsTheLanguage) {
    int changes = 0;
    Localization::LanguageChanged().Add([&] { changes++; });
    EXPECT_EQ(Localization::Find("Common.Ok"), "OK");
    Localization::SetLanguage("Spanish");
    EXPECT_EQ(Localization::Find("Common.Ok"), "Aceptar");
    EXPECT_EQ(Localization::Find("Common.Yes"), std::nullopt);
    EXPECT_EQ(Localization::Find("Common.Yes", true, 0, true, false, nullptr, "English"), "Yes");
    EXPECT_THROW(Localization::SetLanguage("Elvish"), ResourceNotFoundError);
    EXPECT_EQ(Localization::Language(), "Spanish");
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Localization::Languages(), (std::vector<std::string>{"English", "Spanish"}));
}

}  // namespace
}  // namespace Engine

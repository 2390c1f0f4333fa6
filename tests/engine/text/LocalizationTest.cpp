#include "engine/text/Localization.h"

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <vector>

#include "engine/scene/AssetFixture.h"
#include "engine/scene/TextFile.h"

namespace Engine {
namespace {

class LocalizationTest : public AssetTest {
  protected:
    LocalizationTest() {
        Write("texts/English.yaml", "Language: {Code: en}\nCommon:\n  Ok: OK\n  Yes: \"Yes\"\n");
        Write("texts/Spanish.yaml", "Language: {Code: es}\nCommon:\n  Ok: Aceptar\n");
    }
};

TEST_F(LocalizationTest, LookUpsUseTheCurrentLanguage) {
    int changes = 0;
    Localization::LanguageChanged().Add([&] { changes++; });
    EXPECT_EQ(Localization::Find("Common.Ok"), "OK");
    Localization::SetLanguage("Spanish");
    EXPECT_EQ(Localization::Find("Common.Ok"), "Aceptar");
    EXPECT_EQ(Localization::Find("Common.Yes"), "Yes");  // Spanish lacks it
    EXPECT_EQ(Localization::Find("Common.No"), std::nullopt);
    EXPECT_EQ(Localization::Find("Common.Ok", true, 0, true, false, nullptr, "English"), "OK");
    EXPECT_THROW(Localization::SetLanguage("Elvish"), ResourceNotFoundError);
    EXPECT_EQ(Localization::Language(), "Spanish");
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Localization::Languages(), (std::vector<std::string>{"English", "Spanish"}));
}

TEST_F(LocalizationTest, ThePlayersLanguagesAreTriedInOrder) {
    Localization::ChooseLanguage({"fr", "es", "en"});
    EXPECT_EQ(Localization::Language(), "Spanish");
    Localization::ChooseLanguage({"fr"});
    EXPECT_EQ(Localization::Language(), "Spanish");
    Write("texts/Danish.yaml", "");  // a translation that has just been started
    Localization::ChooseLanguage({"en"});
    EXPECT_EQ(Localization::Language(), "English");
}

/// Returns all terms of a table, each with the placeholders in its text: ".Defuse.Text1 {0}".
std::set<std::string> TermsOf(const TextValue& value, const std::string& name = "") {
    std::set<std::string> terms;
    if (value.kind == TextValue::Kind::Text) {
        std::string term = name;
        for (int place = 0; place < 9; place++) {
            const std::string mark = "{" + std::to_string(place) + "}";
            if (value.text.find(mark) != std::string::npos) term += " " + mark;
        }
        terms.insert(term);
    }
    for (const TextValue& item : value.items) terms.merge(TermsOf(item, name + "." + item.key));
    return terms;
}

TEST(GameTexts, EveryLanguageHasAllOfThem) {
    const std::set<std::string> english = TermsOf(TextFile("assets/texts/English.yaml").Root());
    EXPECT_GT(english.size(), 190u);
    std::map<std::string, std::string> byCode;
    for (const std::string& language : Localization::Languages()) {
        const TextFile file("assets/texts/" + language + ".yaml");
        const std::set<std::string> own = TermsOf(file.Root());
        for (const std::string& term : english)
            EXPECT_TRUE(own.contains(term)) << language << " lacks " << term.substr(1);
        for (const std::string& term : own)
            EXPECT_TRUE(english.contains(term)) << "only " << language << " has " << term.substr(1);
        const TextValue* const about = file.Root().Find("Language");
        ASSERT_TRUE(about && about->Find("Code")) << language;
        const std::string& other = byCode[about->Find("Code")->text];
        EXPECT_EQ(other, "") << language << " shares its code with another language";
        byCode[about->Find("Code")->text] = language;
    }
}

/// Most terms in the code are only numbered. A comment next to each contains the text, or its beginning and
/// "…".
TEST(GameTexts, MatchTheCommentsNextToTheirNumbers) {
    const TextFile english("assets/texts/English.yaml");
    std::ifstream terms("src/tarnwick/ui/LocalizationTerms.h");
    const std::regex numbered(R"x(Get\("(\w+)\.(Text\d+)"\); \}(?: +// (.*))?)x");
    int count = 0;
    for (std::string line; std::getline(terms, line);) {
        std::smatch found;
        if (!std::regex_search(line, found, numbered)) continue;
        count++;
        const TextValue* const category = english.Root().Find(found.str(1));
        const TextValue* const text = category ? category->Find(found.str(2)) : nullptr;
        ASSERT_TRUE(text) << line;
        std::string said = found.str(3);
        const bool isCut = said.ends_with("…") && said != text->text;
        if (isCut) said.resize(said.size() - std::string_view("…").size());
        EXPECT_EQ(said, isCut ? text->text.substr(0, said.size()) : text->text) << line;
    }
    EXPECT_GT(count, 100);
}

/// If a text is missing, players see its term, or nothing.
TEST(GameTexts, ExistForAllTermsThatScreensUse) {
    const TextFile english("assets/texts/English.yaml");
    std::vector<std::filesystem::path> files{"src/tarnwick/ui/LocalizationTerms.h"};
    for (const char* const folder : {"assets/UI", "assets/scenes", "assets/Settings"}) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            if (entry.path().extension() == ".yaml") files.push_back(entry.path());
        }
    }
    const std::regex term(R"x([ "\[](\w+)\.([A-Z]\w*))x");
    int count = 0;
    for (const auto& file : files) {
        std::ifstream lines(file);
        for (std::string line; std::getline(lines, line);) {
            for (std::sregex_iterator found(line.begin(), line.end(), term), end; found != end; ++found) {
                const TextValue* const category = english.Root().Find(found->str(1));
                if (!category) continue;
                count++;
                const std::string name = found->str(2);  // code adds a number to some
                EXPECT_TRUE(category->Find(name) || category->Find(name + "1"))
                    << file << ":" << found->str();
            }
        }
    }
    EXPECT_GT(count, 300);
}

}  // namespace
}  // namespace Engine

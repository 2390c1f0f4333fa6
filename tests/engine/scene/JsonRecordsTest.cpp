#include "engine/scene/JsonRecords.h"

#include <gtest/gtest.h>

namespace {

using namespace Engine;

enum class Stick { Fixed, Floating };
ENUM_NAMES(Stick, Fixed, Floating)

struct Place {
    RECORD(Place)
    float x = 7;
    std::string name = "new";
};
FIELDS(Place, x, name)

struct Layout {
    RECORD(Layout)
    float split = 0.5f;
    Place stick;
    std::vector<Place> buttons{1};
    std::array<int, 2> size{1, 2};
    Color color{1, 1, 1};
};
FIELDS(Layout, split, stick, buttons, size, color)

struct Settings {
    RECORD(Settings)
    float sensitivity = 1;
    uint8_t level = 3;
    bool isOn = true;
    Stick stick = Stick::Floating;
    std::optional<std::string> region;
    std::shared_ptr<Layout> layout;
};
FIELDS(Settings, sensitivity, level, isOn, stick, region, layout)

}  // namespace

TEST(JsonRecords, ContainEveryFieldInOrder) {
    Settings settings;
    settings.sensitivity = 0.1f;
    // The fields of a missing record are zero or empty: they don't have the defaults of a new one.
    EXPECT_EQ(
        ToJson(settings).Write(),
        R"({"sensitivity":0.1,"level":3,"isOn":true,"stick":1,"region":"","layout":{"split":0.0,)"
        R"("stick":{"x":0.0,"name":""},"buttons":[],"size":[0,0],"color":{"r":0.0,"g":0.0,"b":0.0,"a":0.0}}})");
}

TEST(JsonRecords, AreReadBackUnchanged) {
    Settings settings;
    settings.region = "eu";
    settings.layout = std::make_shared<Layout>();
    settings.layout->buttons = {{0.3f, "Jump"}, {2, "Shoot \"now\""}};
    settings.layout->color = {0.2f, 0.4f, 0.6f, 0.8f};
    const auto back = FromJson<Settings>(Json::Parse(ToJson(settings).Write()));
    EXPECT_EQ(ToJson(back).Write(), ToJson(settings).Write());
    EXPECT_EQ(back.layout->buttons[1].name, "Shoot \"now\"");
}

TEST(JsonRecords, KeepDefaultsWhereMembersAreMissing) {
    const auto read =
        FromJson<Settings>(Json::Parse(R"({"later":{"a":[1]},"isOn":false,"layout":{"stick":{"x":2}}})"));
    EXPECT_FALSE(read.isOn);
    EXPECT_EQ(read.level, 3);
    EXPECT_EQ(read.layout->split, 0.5f);
    EXPECT_EQ(read.layout->stick.x, 2);
    EXPECT_EQ(read.layout->stick.name, "new");
}

TEST(JsonRecords, ThrowForInvalidValues) {
    for (const char* text : {R"({"level":256})", R"({"level":"high"})", R"({"layout":[]})", R"([])", R"(3)",
                             R"({"layout":{"size":[1]}})"}) {
        EXPECT_THROW(FromJson<Settings>(Json::Parse(text)), Error) << text;
    }
}

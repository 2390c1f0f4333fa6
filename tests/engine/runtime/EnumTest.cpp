#include "engine/runtime/EnumMembers.h"

#include <gtest/gtest.h>

namespace Garage {

enum class Gate : std::uint8_t { Shut, Open, Ajar = 9 };
ENUM_NAMES(Gate, Shut, Open, Ajar)

struct Car {
    enum Gear : std::int32_t { Reverse = -1, Neutral, First };
};
ENUM_NAMES(Car::Gear, Reverse, Neutral, First)

enum class Fuel : std::uint8_t { Wood = 3, Coal = 255, None = 0 };
ENUM_MEMBERS(Fuel)

}  // namespace Garage

using namespace Engine;
using Garage::Car;
using Garage::Gate;

TEST(Enum, MembersHaveNames) {
    EXPECT_EQ(EnumName(Gate::Ajar), "Ajar");
    EXPECT_EQ(EnumName(static_cast<Gate>(200)), "200");
    EXPECT_EQ(EnumName(Car::Reverse), "Reverse");
    EXPECT_EQ(Format("{0} {1}", Gate::Open, Car::First), "Open First");
    EXPECT_EQ(EnumValues<Gate>(), (std::vector<Gate>{Gate::Shut, Gate::Open, Gate::Ajar}));
}

TEST(Enum, MembersOfOneByteEnumsCanBeListedAutomatically) {
    using Garage::Fuel;
    EXPECT_EQ(EnumValues<Fuel>(), (std::vector<Fuel>{Fuel::None, Fuel::Wood, Fuel::Coal}));
    EXPECT_EQ(EnumName(Fuel::Coal), "Coal");
    EXPECT_EQ(EnumName(static_cast<Fuel>(1)), "1");
    EXPECT_EQ(TryParseEnum<Fuel>("Wood"), Fuel::Wood);
}

TEST(Enum, NamesAndNumbersCanBeParsed) {
    EXPECT_EQ(TryParseEnum<Gate>("Ajar"), Gate::Ajar);
    EXPECT_EQ(TryParseEnum<Gate>("200"), static_cast<Gate>(200));
    EXPECT_EQ(TryParseEnum<Car::Gear>("-1"), Car::Reverse);
    EXPECT_EQ(TryParseEnum<Gate>("ajar", true), Gate::Ajar);
    for (const char* wrong : {"ajar", "", "300", "Open,Ajar"})
        EXPECT_FALSE(TryParseEnum<Gate>(wrong)) << wrong;
}

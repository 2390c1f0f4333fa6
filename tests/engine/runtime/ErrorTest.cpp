#include "engine/runtime/Error.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Error, KeepsItsTypeWhenThrownThroughItsBase) {
    const std::unique_ptr<Error> made = std::make_unique<ArgumentNullError>("name");
    EXPECT_EQ(made->TypeName(), "ArgumentNullError");
    EXPECT_EQ(made->FullTypeName(), "Engine::ArgumentNullError");
    EXPECT_THROW(made->Throw(), ArgumentNullError);
    EXPECT_THROW(std::rethrow_exception(made->ToPointer()), ArgumentError);
}

TEST(Error, IsDescribedWithItsCauses) {
    const auto cause = KeyNotFoundError("no key 'a'").ToPointer();
    const auto outer = InvalidOperationError("cannot open", cause).ToPointer();
    EXPECT_EQ(Describe(outer),
              "InvalidOperationError: cannot open\n  because of KeyNotFoundError: no key 'a'");
}

#include "engine/drawing/Mesh.h"

#include <gtest/gtest.h>

#include "engine/drawing/Shapes.h"
#include "engine/runtime/Error.h"

using namespace Engine;

TEST(Mesh, RejectsListsThatDoNotMatchItsVertices) {
    const auto mesh = MakeSquare(2);
    EXPECT_THROW(mesh->SetUvs({{0, 0}}), ArgumentError);
    EXPECT_THROW(mesh->SetTriangles({0, 1, 4}), IndexOutOfRangeError);
    EXPECT_THROW(mesh->SetTriangles({0, 1}), ArgumentError);
    EXPECT_THROW(mesh->SetParts({{3, 6}}), IndexOutOfRangeError);
    EXPECT_EQ(mesh->Triangles().size(), 6u) << "a rejected list changed the mesh";
    mesh->SetVertices({{0, 0, 0}});
    EXPECT_TRUE(mesh->Triangles().empty()) << "triangles refer to removed vertices";
    EXPECT_TRUE(mesh->Uvs().empty());
}

TEST(Mesh, ComputesItsBoundsUntilTheyAreSet) {
    const auto mesh = MakeSquare(2);
    EXPECT_EQ(mesh->GetBounds(), Bounds({0, 0, 0}, {1, 1, 0}));
    mesh->SetVertices({{0, 0, 0}, {4, 0, 0}, {0, 2, 0}, {0, 0, 6}});
    EXPECT_EQ(mesh->GetBounds(), Bounds({2, 1, 3}, {2, 1, 3}));
    const Bounds fixed{{0, 0, 0}, {250, 250, 250}};
    mesh->SetBounds(fixed);
    mesh->SetVertices({{9, 9, 9}});
    EXPECT_EQ(mesh->GetBounds(), fixed);
}

TEST(Mesh, ChangingACopyKeepsTheOriginal) {
    const auto mesh = MakeSquare(2);
    const auto copy = mesh->Copy();
    copy->SetUvs({4, {0.5f, 0.5f}});
    EXPECT_EQ(mesh->Uvs()[2], Vector2(1, 1));
    EXPECT_EQ(copy->Triangles(), mesh->Triangles());
}

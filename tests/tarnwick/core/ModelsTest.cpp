#include "engine/drawing/Model.h"
#include "engine/scene/Assets.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/gun/GunParameters.h"

using namespace Vornhelm::Tarnwick;

namespace {
class Models : public GameTest {};
}  // namespace

/// The art scripts recreate the models from time to time, and none may lose a part.
TEST_F(Models, HaveTrianglesAndMaterials) {
    for (const char* folder : {"Levels", "Medals", "Player", "Weapons"}) {
        int meshes = 0;
        for (const std::string& path : Assets::List(folder)) {
            const auto model = Assets::Load<Model>(path);
            if (!model) continue;
            for (const Model::Node& node : model->Nodes()) {
                if (!node.mesh) continue;
                meshes++;
                EXPECT_FALSE(node.mesh->Triangles().empty()) << path << ": " << node.name;
                EXPECT_EQ(node.materials.size(), node.mesh->Parts().size()) << path << ": " << node.name;
            }
        }
        EXPECT_GT(meshes, 0) << folder;
    }
}

TEST_F(Models, GunsHaveTheirMovingParts) {
    for (const auto& weapon : Inventory::WeaponResources::LoadAllParameters()) {
        const auto parameters = weapon.As<Inventory::Gun::GunParameters>();
        if (!parameters) continue;
        const std::string& gun = weapon->Name();
        const auto model = Assets::Load<Model>("Weapons/" + gun + "/" + gun + "_Mesh");
        ASSERT_TRUE(model) << gun;
        const bool takesRounds = parameters->GetReloadType() == Inventory::Gun::ReloadType::SingleRound;
        for (const char* part : {"Gunlock1", "MuzzlePoint", takesRounds ? "Cartridge1" : "Magazine1",
                                 takesRounds ? "Cartridge2" : "Magazine2"}) {
            EXPECT_TRUE(model->FindNode(part)) << gun << ": " << part;
        }
    }
}

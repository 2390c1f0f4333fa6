#include <array>
#include <cstdlib>
#include <filesystem>
#include <set>

#include "engine/audio/AudioSystem.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/drawing/Model.h"
#include "engine/math/Random.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CharacterCapsule.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Templates.h"
#include "engine/scene/WorldFixture.h"
#include "engine/system/Device.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/game/defuse/DefuseController.h"
#include "tarnwick/level/AmbientSoundZone.h"
#include "tarnwick/level/BombSite.h"
#include "tarnwick/level/SpawnPointChooser.h"
#include "tarnwick/level/SurfaceType.h"
#include "tarnwick/level/WeaponBuyZone.h"

namespace Vornhelm::Tarnwick::Game {
namespace {

using Defuse::WeaponBuyZone;
using Inventory::Bomb::BombSite;
using Player::Hit::SurfaceTypes;

class SpawnPointTest : public WorldTest {
  protected:
    static Ref<SpawnZone> AddZone(Team team, const Vector3& center, const Vector3& size) {
        const auto object = SceneObject::Create("Zone");
        object->GetTransform()->SetPosition(center);
        object->GetTransform()->SetLocalScale(size);
        const Ref<SpawnZone> zone = object->AddComponent<SpawnZone>();
        zone->SetTeam(team);
        return zone;
    }
    static void AddFloor(float top, int layer) {
        const Ref<BoxCollider> floor = SceneObject::CreateWith<BoxCollider>("Floor");
        floor->SetSize({100, 0.2f, 100});
        floor->GetTransform()->SetPosition({0, top - 0.1f, 0});
        floor->GetObject()->SetLayer(layer);
    }
};

TEST_F(SpawnPointTest, PlayersSpawnOnTheGroundInTheirZone) {
    const Ref<SpawnZone> zone = AddZone(Team::Tr, {10, 0, 10}, {4, 2, 6});
    EXPECT_FLOAT_EQ(zone->RandomPosition().y, 1) << "the position is not at the top of a zone without ground";
    AddFloor(0.5f, GameLayers::ShotSurface);
    AddFloor(0, GameLayers::Level);
    for (int i = 0; i < 50; i++) {
        const Vector3 point = zone->RandomPosition();
        EXPECT_NEAR(point.y, 0.03f, 1e-4f);
        EXPECT_TRUE(zone->Contains(point));
    }
    const Vector3 sight = zone->CreateSpawnPoint().Rotation() * Vector3::Forward;
    EXPECT_LT(sight.x + sight.z, -1.3f) << "the player looks away from the middle of the level";
}

TEST_F(SpawnPointTest, PlayersLookPastAWallWhenTheySpawn) {
    const Ref<SpawnZone> zone = AddZone(Team::Tr, {0, 0, -20}, {1, 1, 1});
    const Ref<BoxCollider> wall = SceneObject::CreateWith<BoxCollider>("Wall");
    wall->SetSize({4, 10, 1});
    wall->GetTransform()->SetPosition({0, 0, -16});
    wall->GetObject()->SetLayer(GameLayers::ShotSurface);
    const SpawnPoint point = zone->CreateSpawnPoint();
    const Vector3 sight = point.Rotation() * Vector3::Forward;
    EXPECT_FALSE(Physics::Raycast(point.Position(), sight, 8, Layers::Of(GameLayers::ShotSurface)));
    EXPECT_GT(sight.z, 0.7f) << "the player looks away from the middle of the level";
}

TEST_F(SpawnPointTest, EachTeamHasItsOwnZones) {
    AddZone(Team::Tr, {0, 0, 0}, {1, 1, 1});
    AddZone(Team::None, {500, 0, 0}, {1, 1, 1});
    EXPECT_THROW(SpawnPointChooser(), InvalidOperationError);
    AddZone(Team::Ct, {100, 0, 0}, {1, 1, 1});
    AddZone(Team::Ct, {200, 0, 0}, {50, 1, 50});
    const SpawnPointChooser chooser;
    EXPECT_THROW(chooser.Choose(Team::None), ArgumentError);
    int inSmallZone = 0;
    for (int i = 0; i < 400; i++) {
        EXPECT_LT(chooser.Choose(Team::Tr).Position().x, 1);
        const float x = chooser.Choose(Team::Ct).Position().x;
        EXPECT_TRUE(x > 99 && x < 226);
        inSmallZone += x < 101;
    }
    EXPECT_NEAR(inSmallZone, 200, 60) << "the two zones were not chosen equally often";
}

/// Checks what matches need from the levels that players can choose: those with a file in assets/Levels/.
class LevelsTest : public WorldTest, public testing::WithParamInterface<std::string> {
  public:
    static std::vector<std::string> AllNames() {
        std::vector<std::string> names;
        std::error_code none;
        for (const auto& entry : std::filesystem::directory_iterator("assets/Levels", none)) {
            if (entry.path().extension() == ".yaml") names.push_back(entry.path().stem().string());
        }
        std::ranges::sort(names);
        return names;
    }

  protected:
    LevelsTest() {
        world.SetSceneReader(ReadSceneFile);
        Random::Shared() = Random(1);
        level = Level::LevelCatalog::FindByName(GetParam());
        Scene::Load(level->GetSceneName());
        Frame(2);
    }

    static Ref<CharacterCapsule> AddSoldier() {
        const Ref<CharacterCapsule> soldier = SceneObject::CreateWith<CharacterCapsule>("Soldier");
        soldier->GetObject()->SetLayer(GameLayers::Player);
        soldier->SetRadius(0.3f);
        soldier->SetHeight(1.8f);
        soldier->SetCenter({0, 0.9f, 0});
        return soldier;
    }

    /// If PICTURES names a folder, saves two pictures there of what a player sees from a place: on an
    /// ordinary screen and on a wide one.
    void TakePicture(const std::string& name, const Vector3& eye, const Vector3& angles) {
        const char* const folder = std::getenv("PICTURES");
        if (!folder) return;
        const Ref<Camera> camera = SceneObject::CreateWith<Camera>("Eye");
        camera->GetTransform()->SetPosition(eye);
        camera->GetTransform()->SetEulerAngles(angles);
        for (const auto& [width, height] : {std::pair(1280, 720), {2340, 1080}}) {
            Device::Current().screen.SetResolution(width, height);
            GraphicsDevice device(width, height);
            Frame(2);
            WritePictureFile(Format("{0}/{1}-{2}-{3}.png", std::string(folder), GetParam(), name, width),
                             device.Screen().Read());
        }
        Destroy(camera->GetObject());
        Frame();
    }

    Level::LevelRef level;
};

TEST_P(LevelsTest, LevelsHaveTheirPicturesAndModes) {
    EXPECT_FALSE(level->GetDisplayName().empty());
    EXPECT_TRUE(level->GetPreviewImage());
    EXPECT_TRUE(level->GetFullScreenImage());
    EXPECT_TRUE(level->GetSchema().GetTexture());
    EXPECT_FALSE(level->GetGameModes().empty()) << "the level has no game modes";
    for (const std::string& mode : level->GetGameModes()) {
        EXPECT_TRUE(std::ranges::count(GameModes::Names(), mode)) << "there is no mode " << mode;
    }
    for (const Level::LevelRef& other : Level::LevelCatalog::LoadAll()) {
        EXPECT_TRUE(other->Name() == GetParam() || other->GetSceneName() != level->GetSceneName())
            << other->Name() << " would load the scene of this level: both have the same _sceneName";
    }
}

TEST_P(LevelsTest, SoldiersStandWhereTheySpawn) {
    const auto buyZones = SceneObject::FindAllAnywhere<WeaponBuyZone>();
    std::map<Team, int> zones;
    for (const Ref<SpawnZone>& zone : SceneObject::FindAllAnywhere<SpawnZone>()) {
        zones[zone->Team()]++;
        const Ref<CharacterCapsule> soldier = AddSoldier();
        for (int i = 0; i < 100; i++) {
            const Vector3 start = zone->RandomPosition();
            soldier->GetTransform()->SetPosition(start);
            soldier->Move({0, -0.1f, 0});
            const Vector3 place = soldier->GetTransform()->Position();
            EXPECT_TRUE(soldier->IsGrounded()) << ToText(start);
            EXPECT_LT((place - start).Length(), 0.06f) << "pushed away from " << ToText(start);
            EXPECT_TRUE(std::ranges::any_of(buyZones, [&](const Ref<WeaponBuyZone>& shop) {
                return shop->Team() == zone->Team() && shop->Contains(place);
            })) << ToText(place);
        }
        Destroy(soldier->GetObject());
        const Vector3 center = zone->Bounds().center;
        TakePicture(Format("Spawn{0}{1}", EnumName(zone->Team()), zones[zone->Team()]),
                    center + Vector3::Up * 1.15f, {0, center.z < 0 ? 20.0f : 160.0f, 0});
    }
    EXPECT_TRUE(zones[Team::Tr] && zones[Team::Ct])
        << "a team cannot spawn: a model needs SpawnZoneCt and SpawnZoneTr, and its scene a LevelModel";
}

TEST_P(LevelsTest, TheBombCanBePlantedOnBothSites) {
    if (std::ranges::none_of(level->GetGameModes(), [](const std::string& mode) {
            return bool(GameModes::Load(mode)->GetController().As<Defuse::DefuseController>());
        })) {
        GTEST_SKIP() << "the level has no mode with a bomb";
    }
    std::set<std::string> types;
    for (const Ref<BombSite>& site : SceneObject::FindAllAnywhere<BombSite>()) {
        types.insert(EnumName(site->Type()));
        const auto ground = Physics::Raycast(site->Bounds().center, Vector3::Down, 10);
        ASSERT_TRUE(ground);
        EXPECT_TRUE(site->Contains(ground->point + Vector3::Down * 0.01f))
            << "players who stand there are outside the site";
        TakePicture("Site" + EnumName(site->Type()), site->Bounds().center + Vector3(0, 1.2f, -7),
                    {8, 10, 0});
    }
    EXPECT_EQ(types, (std::set<std::string>{"A", "B"}));
}

// The last player to die has nobody left to spectate, and the bomb decides the round.
TEST_P(LevelsTest, TheLastPlayerToDieSeesTheBomb) {
    for (const Ref<BombSite>& site : SceneObject::FindAllAnywhere<BombSite>()) {
        const Vector3 min = site->Bounds().Min(), max = site->Bounds().Max();
        int places = 0, hidden = 0;
        for (float x = min.x; x <= max.x; x += 0.5f) {
            for (float z = min.z; z <= max.z; z += 0.5f) {
                const auto ground = Physics::Raycast({x, max.y, z}, Vector3::Down, max.y - min.y);
                if (!ground) continue;
                const Vector3 top = ground->point + Vector3::Up * 0.1f;  // of the bomb
                places++;
                hidden += Physics::Linecast(site->ChooseViewpoint(ground->point), top).has_value();
            }
        }
        EXPECT_LT(hidden, places / 10) << "site " << EnumName(site->Type());
    }
}

/// Bullets and feet must hit the same surfaces, and bullets must find every surface type of the model.
TEST_P(LevelsTest, BulletsHitEverySurfaceWhereFeetTouchTheGround) {
    std::set<std::string> expected, met;
    const std::string& name = GetParam();
    const auto model = Assets::Load<Model>("Levels/" + name + "/" + name);
    ASSERT_TRUE(model) << "assets/Levels/" << name << " has no model, and no `like` names another level";
    for (const Model::Node& node : model->Nodes()) {
        if (node.name.starts_with("Collider")) expected.insert("Surface/" + node.name.substr(8));
    }
    const auto look = [&](const Vector3& start, const Vector3& direction) {
        const auto target = Physics::Raycast(start, direction, 100, Layers::Of(GameLayers::ShotSurface));
        const auto ground = Physics::Raycast(start, direction, 100, Layers::Of(GameLayers::Level));
        ASSERT_EQ(target.has_value(), ground.has_value()) << ToText(start);
        if (!target) return;
        EXPECT_FLOAT_EQ(target->distance, ground->distance) << ToText(start);
        EXPECT_TRUE(SurfaceTypes::IsSurfaceTag(target->collider->GetObject()->Tag()));
        met.insert(target->collider->GetObject()->Tag());
    };
    for (float x = -40; x <= 40; x += 0.8f) {
        for (float z = -40; z <= 40; z += 0.8f) {
            for (const float y : {0.5f, 3.5f, 6.0f, 20.0f}) {  // including below roofs and above crates
                for (const Vector3& way : {Vector3::Down, Vector3::Left, Vector3::Right, Vector3::Forward})
                    look({x, y, z}, way);
            }
        }
    }
    EXPECT_EQ(met, expected);
    TakePicture("Middle", {0, 1.65f, -20}, {0, 0, 0});
    TakePicture("Above", {-38, 24, -38}, {28, 45, 0});
}

TEST_P(LevelsTest, CoverIsAFewStepsAwayWhereverPlayersFight) {
    constexpr float steps = 7, waist = 0.9f;  // metres
    for (float x = -40; x <= 40; x += 2) {
        for (float z = -24; z <= 24; z += 2) {  // the teams spawn outside this range
            const auto ground = Physics::Raycast({x, 30, z}, Vector3::Down, 40);
            if (!ground || std::abs(ground->point.y) > 0.1f) continue;
            float nearest = 100;
            for (float angle = 0; angle < 360; angle += 15) {
                const Vector3 way = Quaternion::Euler(0, angle, 0) * Vector3::Forward;
                if (const auto cover = Physics::Raycast({x, waist, z}, way, 100))
                    nearest = std::min(nearest, cover->distance);
            }
            EXPECT_LT(nearest, steps) << ToText(ground->point);
        }
    }
}

TEST_P(LevelsTest, OccludersHideMostPlayersWhoCannotBeSeen) {
    std::vector<Vector3> places;
    for (float x = -36; x <= 36; x += 7) {
        for (float z = -36; z <= 36; z += 7) {
            const auto ground = Physics::Raycast({x, 30, z}, Vector3::Down, 40);
            if (ground && std::abs(ground->point.y) < 0.1f) places.push_back(ground->point);
        }
    }
    int hidden = 0, shown = 0;  // hidden players, and how many of them the radar shows
    for (const Vector3& place : places) {
        for (const Vector3& other : places) {
            const auto isSeenPast = [&](int layer) {
                return std::ranges::any_of(std::array{0.1f, 1.0f, 1.8f}, [&](float height) {
                    return !Physics::Linecast(place + Vector3::Up * 1.6f, other + Vector3::Up * height,
                                              Layers::Of(layer));
                });
            };
            if (isSeenPast(GameLayers::ShotSurface)) {
                EXPECT_TRUE(isSeenPast(GameLayers::Occluder)) << ToText(place) << " to " << ToText(other);
            } else {
                hidden++;
                shown += isSeenPast(GameLayers::Occluder);
            }
        }
    }
    EXPECT_LT(shown, hidden / 5) << "the radar shows too many hidden players, out of " << hidden;
}

TEST_P(LevelsTest, EnteringAPlaceStartsItsSound) {
    AudioSystem& audio = AudioSystem::Current();
    const auto countOf = [&](const std::string& sound, AudioSystem::Record::Kind kind) {
        return std::ranges::count_if(audio.Records(), [&](const AudioSystem::Record& record) {
            return record.sound == sound && record.kind == kind;
        });
    };
    using enum AudioSystem::Record::Kind;

    Sound::AmbientSound::Play();
    EXPECT_EQ(audio.Records().size(), 1u) << "the level's own sound is not the only one";
    const auto walker = SceneObject::CreateWith<CharacterCapsule>("Walker");
    walker->GetTransform()->SetPosition({0, 200, 0});
    Sound::AmbientSoundTrigger::Create(walker);
    const Ref<Transform> ambience = SceneObject::Find("Ambience")->GetTransform();
    if (!ambience->FindChild("Pigeon") || !ambience->FindChild("RoomRadio")) GTEST_SKIP() << "no such sounds";
    for (const std::string name : {"Pigeon", "RoomRadio"}) {
        const std::string sound = "Ambience/" + name;
        for (int visit = 1; visit <= 3; visit++) {
            walker->GetTransform()->SetPosition(ambience->FindChild(name)->Position());
            Frame(5);
            EXPECT_EQ(countOf(sound, Started), visit) << name;
            walker->GetTransform()->SetPosition({0, 200, 0});
            Frame(5);
            if (name == "Pigeon") {
                EXPECT_EQ(countOf(sound, Stopped), visit) << "the sound did not end immediately";
            }
        }
    }
    // A character who disappears in a place leaves it, and all sounds end with the level.
    walker->GetTransform()->SetPosition(ambience->FindChild("Pigeon")->Position());
    Frame(5);
    const auto stopped = countOf("Ambience/Pigeon", Stopped);
    Destroy(walker->GetObject());
    Frame(5);
    EXPECT_EQ(countOf("Ambience/Pigeon", Stopped), stopped + 1);
    Destroy(ambience->GetObject());
    Frame(2);
    EXPECT_EQ(countOf(audio.Records().front().sound, Stopped), 1);
}

TEST_P(LevelsTest, TheRadarsPlanShowsAllZones) {
    const Level::LevelSchema& plan = level->GetSchema();
    for (const Ref<BaseZone>& zone : SceneObject::FindAllAnywhere<BaseZone>()) {
        for (const Vector3& corner : {zone->Bounds().Min(), zone->Bounds().Max()}) {
            const Vector3 way = corner - plan.GetCameraPosition();
            EXPECT_LT(std::max(std::abs(way.x), std::abs(way.z)), plan.GetCameraSize());
        }
    }
}

// Players who run along the rock cannot see low obstacles at its foot.
TEST_P(LevelsTest, NothingStopsPlayersWhoRunAlongTheRock) {
    if (GetParam() != "Quarry") GTEST_SKIP() << "the level has no rock";
    const Ref<CharacterCapsule> soldier = AddSoldier();
    const struct {
        Vector3 start, end, toRock;
    } ways[] = {{{9.3f, 0.1f, -22}, {9.3f, 0, -16.5f}, Vector3::Right},
                {{-10.3f, 0.1f, 25}, {-10.3f, 0, 20}, Vector3::Left},
                {{-10.3f, 0.1f, 13}, {-10.3f, 0, 8}, Vector3::Left},
                {{10.3f, 0.1f, 12}, {10.3f, 0, 7}, Vector3::Right}};
    for (const auto& way : ways) {
        soldier->GetTransform()->SetPosition(way.start);
        const float step = way.end.z > way.start.z ? 0.07f : -0.07f;  // metres per frame
        for (int i = 0; i < 120; i++) soldier->Move(Vector3{0, -0.05f, step} + way.toRock * 0.02f);
        const float rest = (way.end.z - soldier->GetTransform()->Position().z) / step;
        EXPECT_LE(rest, 0) << ToText(soldier->GetTransform()->Position());
    }
}

// A player who fell off the level would die.
TEST_P(LevelsTest, PlayersCannotJumpOffTheLevel) {
    const Ref<CharacterCapsule> soldier = AddSoldier();
    for (const Vector3& way : {Vector3::Left, Vector3::Right, Vector3::Forward, Vector3::Back}) {
        for (float along = -35; along <= 35; along++) {
            const Vector3 start = way * 33 + Vector3::Cross(way, Vector3::Up) * along;
            const auto ground = Physics::Raycast(start + Vector3::Up * 35, Vector3::Down, 50);
            ASSERT_TRUE(ground) << ToText(start);
            soldier->GetTransform()->SetPosition(ground->point + Vector3::Up);
            soldier->Move(way * 15);
            soldier->Move({0, -50, 0});
            EXPECT_GT(soldier->GetTransform()->Position().y, -0.1f) << ToText(start);
        }
    }
}

TEST_P(LevelsTest, ThrownWeaponsStayInTheLevel) {
    const Ref<CharacterCapsule> soldier = AddSoldier();
    const std::vector<Ref<SpawnZone>> zones = SceneObject::FindAllAnywhere<SpawnZone>();
    ASSERT_FALSE(zones.empty());
    Random& random = Random::Shared();
    std::vector<std::pair<Ref<RigidBody>, Vector3>> thrown;  // and from where
    while (thrown.size() < 300) {
        // A soldier runs through the level and throws a weapon every few steps.
        if (thrown.size() % 30 == 0)
            soldier->GetTransform()->SetPosition(
                zones[size_t(random.Int(0, int(zones.size())))]->RandomPosition());
        const Quaternion look = Quaternion::Euler(0, random.Float(0, 360), 0);
        for (int i = 0; i < 8; i++) soldier->Move(look * Vector3{0, -0.3f, 0.5f});
        const Vector3 chest = soldier->GetTransform()->Position() + Vector3::Up * 1.3f;
        Vector3 hand = chest + look * Vector3{0.2f, 0, 0.4f};
        if (const auto wall = Physics::Linecast(chest, hand)) hand = Vector3::Lerp(chest, wall->point, 0.9f);

        const Ref<BoxCollider> weapon = SceneObject::CreateWith<BoxCollider>("Weapon");
        weapon->GetObject()->SetLayer(GameLayers::DroppedWeapon);
        weapon->SetSize(thrown.size() % 2 ? Vector3{0.045f, 0.28f, 0.82f} : Vector3{0.031f, 0.155f, 0.2f});
        weapon->GetTransform()->SetPosition(hand);
        weapon->GetTransform()->SetRotation(look);
        const Ref<RigidBody> body = weapon->GetObject()->AddComponent<RigidBody>();
        body->SetContinuous(true);
        body->AddForce(look * Vector3{0, random.Float(-1, 1), 1}.Normalized() * 250);
        thrown.emplace_back(body, hand);
    }
    Frame(150, 0.02f);
    for (const auto& [body, hand] : thrown) {
        EXPECT_GT(body->GetTransform()->Position().y, 0) << "thrown from " << ToText(hand);
    }
}

INSTANTIATE_TEST_SUITE_P(All, LevelsTest, testing::ValuesIn(LevelsTest::AllNames()));

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game

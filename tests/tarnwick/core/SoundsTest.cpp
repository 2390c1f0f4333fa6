#include <cmath>
#include <set>

#include "engine/audio/AudioSystem.h"
#include "engine/scene/Assets.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/level/SurfaceSoundTable.h"
#include "tarnwick/weapons/WeaponSoundParameters.h"

using namespace Vornhelm::Tarnwick;

namespace {

class Sounds : public GameTest {};

/// A second-order filter with a0 = 1.
struct Biquad {
    double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    double operator()(double x) {
        const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
        x2 = x1, x1 = x, y2 = y1, y1 = y;
        return y;
    }
};

/// Returns the perceived loudness of the loudest tenth of a second, in decibels. A phone's speaker is weak
/// below 600 Hz.
double Loudness(const std::vector<float>& stereo, bool onPhone) {
    double most = 0;
    std::vector<double> energy(stereo.size() / 2);
    for (size_t channel = 0; channel < 2; channel++) {
        Biquad shelf{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241,
                     0.73248077421585};
        Biquad ear{1, -2, 1, -1.99004745483398, 0.99007225036621};
        Biquad speaker{0.94597, -1.89194, 0.94597, -1.88903, 0.89487};
        for (size_t i = 0; i < energy.size(); i++) {
            double value = stereo[2 * i + channel];
            if (onPhone) value = speaker(value);
            value = ear(shelf(value));
            energy[i] += value * value;
        }
    }
    constexpr size_t window = Mixer::Frequency / 10;
    for (size_t start = 0; start + window <= energy.size(); start += window / 4) {
        double sum = 0;
        for (size_t i = start; i < start + window; i++) sum += energy[i];
        most = std::max(most, sum / window);
    }
    return 10 * std::log10(most + 1e-12);
}

}  // namespace

/// Every sound event of the game can be loaded, has clips in all of its layers, and starts to play.
TEST_F(Sounds, AllEventsCanBePlayed) {
    AudioSystem& system = AudioSystem::Current();
    int count = 0;
    for (const std::string& path : Assets::List("Sounds")) {
        const auto event = Assets::Load<SoundEvent>(path);
        if (!event) continue;
        count++;
        for (const SoundLayer& layer : event->Layers()) EXPECT_FALSE(layer._clips.empty()) << path;
        const auto instance = system.CreateInstance(path.substr(std::string("Sounds/").size()));
        if (event->HasParameter("element")) instance->SetParameter("element", 1);
        instance->Start();
        EXPECT_GT(system.GetMixer().VoiceCount(), 0) << path;
        instance->Stop();
        EXPECT_EQ(system.GetMixer().VoiceCount(), 0) << path;
    }
    EXPECT_GE(count, 84);
}

/// A new surface needs footsteps of its own, or those of another one: see SurfaceSoundTable.
TEST_F(Sounds, FootstepsAndDroppedWeaponsAreAudibleOnEverySurface) {
    AudioSystem& system = AudioSystem::Current();
    for (const auto surface : EnumValues<Player::Hit::SurfaceType>()) {
        const int sound = Sound::SurfaceSoundTable::Lookup(surface);
        for (const char* event : {"Player/CtStep", "Player/TrStep", "Player/OtherStep", "Player/CtLand",
                                  "Player/TrLand", "Player/OtherLand", "Weapons/Drop"}) {
            const auto instance = system.CreateInstance(event);
            instance->SetParameter("surface", float(sound));
            instance->Start();
            EXPECT_EQ(system.GetMixer().VoiceCount(), 1)
                << event << " needs a layer for the surface " << sound << ", which is " << EnumName(surface);
            instance->Stop();
        }
    }
}

/// On headphones and on a phone, explosions must be louder than guns, guns louder than steps, and steps
/// louder than the ambience. Otherwise players would miss sounds of danger.
TEST_F(Sounds, SoundsOfDangerAreNotDrownedOut) {
    SceneObject::CreateWith<AudioListener>("ears");
    AudioSystem& system = AudioSystem::Current();
    struct Heard {
        double headphones, phone;
    };
    std::map<std::string, Heard> heard;
    const auto listen = [&](const std::string& path, float distance,
                            std::map<std::string, float> parameters = {}) {
        const auto instance = system.CreateInstance(path);
        for (const auto& [name, value] : parameters) instance->SetParameter(name, value);
        if (distance > 0) instance->SetPosition({0, 0, distance});
        instance->Start();
        std::vector<float> sound(size_t(Mixer::Frequency) * 2);
        system.GetMixer().Render(sound);
        instance->Stop();
        const Heard volume{Loudness(sound, false), Loudness(sound, true)};
        const std::string name = distance > 0 ? path + " " + std::to_string(int(distance)) : path;
        std::printf("%-28s %6.1f %6.1f dB\n", name.c_str(), volume.headphones, volume.phone);
        return heard[name] = volume;
    };
    const auto expectOrder = [&](const std::string& louder, const std::string& softer) {
        const std::string rule = louder + " must be louder than " + softer;
        EXPECT_GT(heard.at(louder).headphones, heard.at(softer).headphones) << rule;
        EXPECT_GT(heard.at(louder).phone, heard.at(softer).phone) << rule << " on a phone";
    };

    listen("Bomb/Detonated", 5);
    for (const auto& gun : Assets::LoadAll<Inventory::Gun::GunSoundParameters>("Weapons")) {
        const std::string &own = gun->FpsShotEvent(), &other = gun->TpsShotEvent();
        if (own.empty() || heard.contains(own)) continue;  // a weapon class, or another weapon's event
        listen(own, 0);
        for (const float distance : {10, 30, 60}) listen(other, distance);
        expectOrder("Bomb/Detonated 5", own);
        expectOrder(own, other + " 10");
        expectOrder(other + " 10", other + " 30");
    }
    listen("Match/BombPlanted", 0), listen("Match/CtWin", 0), listen("Match/TrWin", 0);
    listen("Bomb/Beep", 2, {{"element", 6}});
    listen("Ambience/LevelDefault", 0), listen("Ambience/LevelSandstone", 0), listen("Ambience/Birds", 3);
    std::set<int> surfaces;
    for (const auto surface : EnumValues<Player::Hit::SurfaceType>()) {
        surfaces.insert(Sound::SurfaceSoundTable::Lookup(surface));
    }
    for (const int surface : surfaces) {
        SCOPED_TRACE("surface=" + std::to_string(surface));
        for (const float distance : {10, 20}) {
            listen("Player/OtherStep", distance, {{"surface", float(surface)}, {"team_enemy", 1}});
        }
        expectOrder("Match/BombPlanted", "Player/OtherStep 10");
        expectOrder("Player/OtherStep 10", "Ambience/LevelDefault");
        expectOrder("Player/OtherStep 20", "Ambience/LevelSandstone");
    }
    for (const char* gun : {"G22", "AKR", "AWM"}) {
        const std::string path = std::string("Guns/") + gun;
        expectOrder(path + "Other 60", "Ambience/LevelDefault");
        expectOrder(path, "Bomb/Beep 2");
        expectOrder(path, "Match/BombPlanted");
    }
}

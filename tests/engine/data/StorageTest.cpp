#include <gtest/gtest.h>
#include <sys/stat.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "engine/data/Files.h"
#include "engine/data/Gzip.h"
#include "engine/data/PreferenceStore.h"
#include "engine/math/Random.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/RealTimeWork.h"
#include "engine/runtime/Text.h"

using namespace Engine;

namespace {

/// Gives each test its own folder.
class Storage : public testing::Test {
  protected:
    Storage() {
        std::string pattern = (std::filesystem::temp_directory_path() / "storage-XXXXXX").string();
        folder = mkdtemp(pattern.data());
    }
    ~Storage() override { std::filesystem::remove_all(folder); }

    std::size_t FileCount() const {
        return std::distance(std::filesystem::directory_iterator(folder),
                             std::filesystem::directory_iterator());
    }

    std::filesystem::path folder;
};

}  // namespace

TEST_F(Storage, FilesAreReplacedAsAWhole) {
    EXPECT_FALSE(ReadFile(folder / "a"));
    WriteFile(folder / "a", "first, and longer");
    std::ifstream reader(folder / "a");
    WriteFile(folder / "a", "second");
    EXPECT_EQ(std::string(std::istreambuf_iterator(reader), {}), "first, and longer");  // never a mix of both
    EXPECT_EQ(AsText(*ReadFile(folder / "a")), "second");
    EXPECT_EQ(FileCount(), 1);
    WriteFile(folder / "new" / "deep" / "b", "", FileAccess::OwnerOnly);
    EXPECT_TRUE(ReadFile(folder / "new" / "deep" / "b")->empty());
    EXPECT_EQ(std::filesystem::status(folder / "new" / "deep" / "b").permissions(),
              std::filesystem::perms(0600));
}

TEST_F(Storage, AFailedWriteThrowsAndLeavesNothingBehind) {
    std::filesystem::create_directories(folder / "taken" / "x");
    EXPECT_THROW(WriteFile(folder / "taken", "text"), FileError);
    EXPECT_THROW(ReadFile(folder / "taken"), FileError);
    WriteFile(folder / "plain", "text");
    EXPECT_THROW(WriteFile(folder / "plain" / "below", "text"), FileError);
    EXPECT_EQ(FileCount(), 2);
}

TEST_F(Storage, PreferencesAreRestoredAfterASave) {
    const auto path = folder / "preferences.json";
    PreferenceStore store(path);
    EXPECT_EQ(store.Get("name"), "");
    store.Set("name", "Ana \"ñ\"\n");
    store.Set("gone", "x");
    store.Save();
    store.Delete("gone");
    store.Save();
    store.Set("unsaved", "x");
    const PreferenceStore again(path);
    EXPECT_EQ(again.Get("name"), "Ana \"ñ\"\n");
    EXPECT_FALSE(again.Has("gone"));
    EXPECT_FALSE(again.Has("unsaved"));
}

TEST_F(Storage, BackgroundSavesNeverReplaceLaterPreferences) {
    const auto path = folder / "preferences.json";
    PreferenceStore store(path);
    const auto saved = [&] {
        while (RealTimeWork::Exists()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return PreferenceStore(path).Get("name");
    };
    for (int i = 0; i < 20; i++) {
        store.Set("name", std::to_string(i));
        store.SaveInBackground();
    }
    store.Set("name", "Ana");
    store.Save();
    EXPECT_EQ(PreferenceStore(path).Get("name"), "Ana") << "an earlier save replaced the last one";
    EXPECT_EQ(saved(), "Ana");
    store.Set("name", "Eva");
    store.SaveInBackground();
    EXPECT_EQ(saved(), "Eva");
}

TEST_F(Storage, OnlyTheLatestPreferencesOfAKindAreKept) {
    PreferenceStore store(folder / "preferences.json");
    for (const char* const key : {"a1", "b", "a2", "a3"}) store.Set(key, "x");
    store.KeepLatest(2, [](std::string_view key) { return key.starts_with('a'); });
    EXPECT_FALSE(store.Has("a1"));
    EXPECT_TRUE(store.Has("b") && store.Has("a2") && store.Has("a3"));
}

TEST_F(Storage, UnreadablePreferencesAreRenamed) {
    const auto path = folder / "preferences.json";
    WriteFile(path, "{\"name\":\"An");
    PreferenceStore store(path);
    EXPECT_EQ(Journal::TakeErrors().size(), 1);
    store.Set("name", "Eva");
    store.Save();
    EXPECT_EQ(PreferenceStore(path).Get("name"), "Eva");
    EXPECT_EQ(AsText(*ReadFile(path.string() + ".broken")), "{\"name\":\"An");

    const auto other = folder / "other.json";
    std::filesystem::create_directories(other / "inside");
    store = PreferenceStore(other);
    EXPECT_EQ(Journal::TakeErrors().size(), 1);
    store.Set("name", "Eva");
    store.Save();
    EXPECT_EQ(PreferenceStore(other).Get("name"), "Eva");
}

TEST(Gzip, UnpacksWhatItPacked) {
    Random random(11);
    for (const int size : {0, 1, 5000, 300000}) {
        Bytes bytes(size);
        for (std::uint8_t& byte : bytes) byte = static_cast<std::uint8_t>(random.Int(0, 8));
        Bytes packed = Gzip(bytes);
        EXPECT_EQ(Gunzip(packed), bytes);
        packed.pop_back();
        EXPECT_THROW(Gunzip(packed), ArgumentError);
    }
    EXPECT_EQ(AsText(Gunzip(*FromBase64("H4sIAAAAAAAAA8tIzcnJBwCGphA2BQAAAA=="))), "hello");
}

TEST(Gzip, RejectsInvalidAndTooLargeData) {
    const Bytes packed = Gzip(Bytes(100000));
    EXPECT_EQ(Gunzip(packed, 100000).size(), 100000);
    EXPECT_THROW(Gunzip(packed, 99999), ArgumentError);
    EXPECT_THROW(Gunzip({}), ArgumentError);
    EXPECT_THROW(Gunzip(AsBytes("no gzip file at all")), ArgumentError);
}

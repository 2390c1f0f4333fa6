#include "tarnwick/backend/client/services/StorageService.h"

#include "protocol/backend/GameSettings.pb.h"
#include "protocol/backend/Storage.pb.h"
#include "tarnwick/backend/client/ClientFixture.h"
#include "tarnwick/backend/client/core/ErrorCodes.h"
#include "tarnwick/backend/client/services/RemoteConfigService.h"

using namespace Vornhelm::Brannic;

namespace {

class StorageServiceTest : public ClientFixture {
  protected:
    static Engine::Bytes Data(const std::string& text) { return {text.begin(), text.end()}; }
    static Protobuf::StorageFile MakeFile(const std::string& name, const std::string& data) {
        Protobuf::StorageFile file;
        file.set_filename(name);
        file.set_filedata(data);
        return file;
    }
    std::string Cached(const std::string& name) const {
        const auto data = files->GetCachedFile(name);
        return data ? std::string(data->begin(), data->end()) : "(none)";
    }

    const std::shared_ptr<StorageService> files = StorageService::Instance();
};

}  // namespace

TEST_F(StorageServiceTest, KeepsWhatTheServerHasAccepted) {
    peer.Returns("readAllFiles", std::vector{MakeFile("a", "1"), MakeFile("empty", "")});
    SignIn();
    EXPECT_EQ(Cached("a"), "1");
    EXPECT_TRUE(files->IsFileCached("empty"));
    files->WriteFileAsync("a", Data("2")).Wait();
    EXPECT_EQ(Cached("a"), "2");
    peer.Fails("writeFile", 8001);
    EXPECT_THROW(files->WriteFileAsync("a", Data("3")).Wait(), ErrorCode8001Exception);
    EXPECT_EQ(Cached("a"), "2");

    peer.Returns("readFile", Data("4"));
    EXPECT_EQ(*files->ReadFileAsync("a").GetResult(), Data("4"));
    files->ReadFileAsync("b").Wait();
    EXPECT_EQ(Cached("a") + Cached("b"), "24");
    files->DeleteFileAsync("a").Wait();
    EXPECT_FALSE(files->IsFileCached("a"));
    client->LogoutAsync().Wait();
    EXPECT_FALSE(files->IsFileCached("b"));
}

TEST_F(StorageServiceTest, RefusesTwoFilesWithTheSameName) {
    peer.Returns("readAllFiles", std::vector{MakeFile("a", "1"), MakeFile("a", "2")});
    EXPECT_THROW(SignIn(), Engine::DuplicateKeyError);
}

TEST_F(StorageServiceTest, TheGamesSettingsAreAvailableDuringASession) {
    std::vector<Protobuf::StringPair> pairs;
    for (const auto& [key, value] : {std::pair("a", "1"), {"b", "2"}, {"a", "3"}}) {
        pairs.emplace_back().set_key(key);
        pairs.back().set_value(value);
    }
    peer.Returns("getGameSettings", pairs);
    SignIn();
    const auto config = RemoteConfigService::Instance();
    EXPECT_EQ(config->GetValue("a"), "3");
    EXPECT_EQ(config->GetValue("c"), std::nullopt);
    client->LogoutAsync().Wait();
    EXPECT_TRUE(config->Settings().empty());
}

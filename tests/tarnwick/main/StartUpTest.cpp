#include "tarnwick/main/StartUp.h"

#include <unistd.h>

#include "engine/data/PreferenceStore.h"
#include "engine/runtime/Guid.h"
#include "engine/runtime/Text.h"
#include "engine/system/CredentialStore.h"
#include "tarnwick/RemoveFolder.h"
#include "tarnwick/service/AccountCredential.h"
#include "tarnwick/ui/UiFixture.h"

namespace Vornhelm::Tarnwick::Main {
namespace {

/// A desktop's password store, in a state that the test chooses.
class TestDesktop : public DesktopPasswords {
  public:
    enum class State { Open, Locked, Refusing, Missing, Slow };
    TestDesktop(const std::filesystem::path& file, State state) : _store(file), _state(state) {}

    std::optional<std::string> Read(const std::string&, const std::string& name) override {
        Wait();
        if (_state != State::Open && _state != State::Refusing) return std::nullopt;
        return _store.Has(name) ? std::optional(_store.Get(name)) : std::nullopt;
    }
    bool Has(const std::string&, const std::string& name) override {
        Wait();
        return _state != State::Missing && _store.Has(name);
    }
    bool Write(const std::string&, const std::string& name, const std::string& text) override {
        Wait();
        if (_state != State::Open) return false;
        _store.Set(name, text);
        _store.Save();
        return true;
    }

  private:
    void Wait() const {
        if (_state == State::Slow) std::this_thread::sleep_for(std::chrono::seconds(60));
    }

    PreferenceStore _store;
    const State _state;
};

/// Runs each start of the game in a process of its own, because the game caches what it has read.
class StartUpTest : public UiTest {
  protected:
    StartUpTest() { Device::Current().dataFolder = folder; }
    ~StartUpTest() override { RemoveFolder(folder); }

    /// Runs a sequence of events, one for each letter:
    ///
    ///     o l r m s    a start with the password store open, locked, refusing changes, missing, slow
    ///     e            enters another account in the next start
    ///     p            the preferences are lost
    ///     d            all of the desktop's passwords are deleted
    void RunEvents(const std::string& events) {
        const std::map<char, TestDesktop::State> states{{'o', TestDesktop::State::Open},
                                                        {'l', TestDesktop::State::Locked},
                                                        {'r', TestDesktop::State::Refusing},
                                                        {'m', TestDesktop::State::Missing},
                                                        {'s', TestDesktop::State::Slow}};
        bool enters = false;
        for (const char letter : events) {
            if (letter == 'e') {
                enters = true;
            } else if (letter == 'p') {
                std::filesystem::remove(folder / "preferences.json");
            } else if (letter == 'd') {
                std::filesystem::remove(folder / "desktop");
            } else {
                Start(states.at(letter), [enters = std::exchange(enters, false)] {
                    if (enters) AccountCredential{"entered", "password"}.Save();
                });
            }
        }
    }
    template <class Play>
    void Start(TestDesktop::State state, Play play) {
        const auto run = [&] {
            CredentialStore::DesktopTimeout = std::chrono::milliseconds(20);
            if (state != TestDesktop::State::Slow) CredentialStore::DesktopTimeout = std::chrono::seconds(30);
            CredentialStore::SetDesktop(std::make_shared<TestDesktop>(folder / "desktop", state));
            StartUp::Run();
            play();
            _exit(0);
        };
        EXPECT_EXIT(run(), testing::ExitedWithCode(0), "");
    }
    /// Returns the accounts that the next start finds: the device's own, and the one that signs in.
    std::pair<std::string, std::string> FindAccounts(TestDesktop::State state = TestDesktop::State::Open) {
        PreferenceStore answer(folder / "answer");
        Start(state, [&] {
            const AccountCredential none{"none", ""};
            answer.Set("own", AccountCredential::LoadOwn().value_or(none).token);
            answer.Set("current", AccountCredential::Load().value_or(none).token);
            answer.Save();
        });
        answer = PreferenceStore(folder / "answer");
        return {answer.Get("own"), answer.Get("current")};
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
};

TEST_F(StartUpTest, KeepsTheDevicesOwnAccountIfThePasswordStoreFailsForAWhile) {
    using enum TestDesktop::State;
    // What happens after the first start, and whether the game then signs in with the entered account.
    const struct {
        TestDesktop::State first;
        const char* then;
        bool hasEntered;
    } cases[] = {
        {Open, "lll", false},
        {Open, "rlomsl", false},
        // The account is created while the desktop does not accept it.
        {Locked, "ol", false},
        {Refusing, "l", false},
        {Missing, "ol", false},
        {Slow, "o", false},
        // A different account is entered, before or while the password store is unavailable.
        {Open, "eoll", true},
        {Open, "lelmso", true},
        {Missing, "eom", true},
        // The preferences are lost.
        {Open, "pl", false},
        {Open, "elpl", true},
    };
    for (const auto& [first, then, hasEntered] : cases) {
        SCOPED_TRACE(testing::Message() << int(first) << " " << then);
        std::filesystem::remove_all(folder);
        const auto [own, current] = FindAccounts(first);
        EXPECT_EQ(own.size(), NewGuid().size());
        EXPECT_EQ(current, own);
        RunEvents(then);
        EXPECT_EQ(FindAccounts(), std::pair(own, hasEntered ? "entered" : own));
    }
}

TEST_F(StartUpTest, CreatesAnAccountIfTheFirstStartStoredOnlyHalfOfOne) {
    for (const char* const half : {"own-account-token", "account-token"}) {
        SCOPED_TRACE(half);
        std::filesystem::remove_all(folder);
        CredentialStore(folder, nullptr).Write(half, "half");
        const auto [own, current] = FindAccounts();
        EXPECT_EQ(own.size(), NewGuid().size());
        EXPECT_EQ(current, own);
    }
}

TEST_F(StartUpTest, DoesNotReplaceADeletedAccount) {
    RunEvents("odeo");
    EXPECT_EQ(FindAccounts(), std::pair(std::string("none"), std::string("entered")));
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main

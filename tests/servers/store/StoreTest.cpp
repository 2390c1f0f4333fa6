#include "servers/store/Store.h"

#include <gtest/gtest.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <set>
#include <thread>

#include "engine/runtime/Guid.h"
#include "engine/runtime/Journal.h"
#include "servers/store/ItemCatalogue.h"

using namespace Servers;

namespace {

class StoreTest : public testing::Test {
  protected:
    ~StoreTest() override { std::filesystem::remove_all(folder); }

    AccountId SignIn(const std::string& token) {
        return store.Accounts().SignIn(token + "\npassword").value();
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    const std::filesystem::path file = folder / "players.sqlite";
    Store store{file};
};

std::string ReadAll(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    return std::string(std::istreambuf_iterator<char>(stream), {});
}

/// Returns the content of a store's file after emptying the page of table rows that contains this text.
std::string WithoutPageOf(const std::string& text, std::string content) {
    constexpr size_t pageSize = 4096;
    constexpr char rowsOfATable = 13;  // the type of page
    size_t page = content.find(text) / pageSize * pageSize;
    while (content.at(page) != rowsOfATable) page = content.find(text, page + pageSize) / pageSize * pageSize;
    return content.replace(page, pageSize, pageSize, '\0');
}

}  // namespace

TEST_F(StoreTest, SignsInOnlyWithThePassword) {
    AccountTable& accounts = store.Accounts();
    const auto account = accounts.SignIn("token\npassword");
    ASSERT_TRUE(account);
    EXPECT_EQ(accounts.Find(*account)->name, "Player" + std::to_string(*account).substr(4));
    EXPECT_EQ(accounts.SignIn("token\npassword"), account);
    EXPECT_FALSE(accounts.SignIn("token\nother"));
    EXPECT_FALSE(accounts.SignIn("token"));
    EXPECT_FALSE(accounts.SignIn("\npassword"));
    EXPECT_FALSE(accounts.SignIn("🎯\npassword"));  // tokens also scramble messages, which this would break
    EXPECT_NE(accounts.SignIn("token2\npassword"), account);

    const std::string session = accounts.OpenSession(*account);
    EXPECT_EQ(Store(file).Accounts().FindSession(session), account);
    EXPECT_FALSE(accounts.FindSession("unknown"));
}

TEST_F(StoreTest, ChecksGeneratedPasswordsWithoutDelay) {
    const std::string device = "token\n0f8fad5b-d9cb-469f-a165-70867728950e";
    EXPECT_FALSE(store.Accounts().Recognise(device));
    const auto account = store.Accounts().SignIn(device);
    const AccountId typed = SignIn("typed");
    Store restarted(file);
    EXPECT_EQ(restarted.Accounts().Recognise(device), account);
    EXPECT_FALSE(restarted.Accounts().Recognise("token\n0f8fad5b-d9cb-469f-a165-70867728950f"));
    // Passwords that people have chosen can be guessed, so each try has to cost something.
    EXPECT_FALSE(restarted.Accounts().Recognise("typed\npassword"));
    EXPECT_EQ(store.Accounts().Recognise("typed\npassword"), typed);
}

TEST_F(StoreTest, TwoServicesCanSignInANewPlayerAtOnce) {
    for (const std::string login : {"device\n0f8fad5b-d9cb-469f-a165-70867728950e", "typed\npassword"}) {
        std::vector<std::optional<AccountId>> accounts(8);
        std::vector<std::thread> threads;
        for (auto& account : accounts)
            threads.emplace_back([&] { account = store.Accounts().SignIn(login); });
        for (std::thread& thread : threads) thread.join();
        EXPECT_EQ(accounts, std::vector(8, store.Accounts().Recognise(login))) << login;
        EXPECT_TRUE(accounts[0]);
    }
}

TEST_F(StoreTest, LimitsTokensByCharactersAndNotBytes) {
    std::string token;
    while (token.size() < 256) token += "é";
    EXPECT_TRUE(store.Accounts().SignIn(token + "\npassword"));
    EXPECT_FALSE(store.Accounts().SignIn(token + "e\npassword"));
}

TEST_F(StoreTest, ANetworkHasALimitForNewAccounts) {
    const auto signIn = [&](int number, const std::string& network) {
        const std::string password = "\n0f8fad5b-d9cb-469f-a165-70867728950e";
        return store.Accounts().SignIn(std::to_string(number) + password, network).has_value();
    };
    Transaction change(store);  // avoids a disk write for each account
    for (int i = 0; i < 500; ++i) ASSERT_TRUE(signIn(i, "a"));
    EXPECT_THROW(signIn(500, "a"), TooManyAccountsError);
    EXPECT_TRUE(signIn(499, "a"));
    EXPECT_TRUE(signIn(500, "b"));
}

TEST_F(StoreTest, ANetworkHasALimitForPasswordAttempts) {
    const AccountId owner = SignIn("typed");
    Store restarted(file);
    const auto signIn = [&](const std::string& password, const std::string& network) {
        return restarted.Accounts().SignIn("typed\n" + password, network);
    };
    for (int i = 0; i < 20; ++i) ASSERT_FALSE(signIn(std::to_string(i), "a"));
    EXPECT_THROW(signIn("password", "a"), TooManyPasswordsError);
    EXPECT_EQ(signIn("password", "b"), owner) << "another network has locked out the owner";
    EXPECT_EQ(signIn("password", "a"), owner) << "a login that had succeeded before was refused";
}

TEST_F(StoreTest, ManySignInsAtOnceTakeLimitedMemory) {
    std::vector<std::thread> threads;
    for (int i = 0; i < 16; ++i) threads.emplace_back([this, i] { SignIn(std::to_string(i)); });
    for (std::thread& thread : threads) thread.join();
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    EXPECT_LT(usage.ru_maxrss, 500'000) << "too many KB in use; each password that is checked takes 7 MB";
}

TEST_F(StoreTest, StoresNoSecretInPlainText) {
    store.Accounts().SignIn("secret-token\nsecret-password");
    const std::string session = store.Accounts().OpenSession(SignIn("other"));
    std::string content;
    for (const auto& part : std::filesystem::directory_iterator(folder)) {
        std::ifstream stream(part.path(), std::ios::binary);
        content.append(std::istreambuf_iterator<char>(stream), {});
        EXPECT_EQ(part.status().permissions() & std::filesystem::perms::others_all,
                  std::filesystem::perms::none)
            << part.path();
    }
    for (const std::string& secret : {std::string("secret-token"), std::string("secret-password"), session}) {
        EXPECT_EQ(content.find(secret), std::string::npos) << secret;
    }
}

TEST_F(StoreTest, ATransactionIsStoredAsAWholeOrNotAtAll) {
    const AccountId account = SignIn("a");
    std::vector<Change::Kind> changes;
    store.Changed.Add([&](const Change& change) { changes.push_back(change.kind); });
    const size_t items = store.Items().Of(account).size();
    {
        Transaction change(store);
        EXPECT_TRUE(store.Items().Pay(account, Currency::Coins, 300));
        store.Items().Add(account, 301);
    }
    EXPECT_EQ(store.Items().Balance(account, Currency::Coins), 1000);
    EXPECT_EQ(store.Items().Of(account).size(), items);
    EXPECT_TRUE(changes.empty());
    {
        Transaction change(store);
        { Transaction part(store); }
        EXPECT_THROW(change.Commit(), Engine::InvalidOperationError);
    }
    {
        Transaction change(store);
        EXPECT_FALSE(store.Items().Pay(account, Currency::Gold, 501));
        EXPECT_TRUE(store.Items().Pay(account, Currency::Gold, 500));
        store.Items().Add(account, 301);
        EXPECT_TRUE(changes.empty());
        change.Commit();
    }
    EXPECT_EQ(changes, (std::vector{Change::Kind::Balance, Change::Kind::Item}));
    EXPECT_EQ(store.Items().Balance(account, Currency::Gold), 0);
    EXPECT_EQ(store.Items().Of(account).size(), items + 1);
}

TEST_F(StoreTest, HidesItemsThatAreNoLongerInTheCatalogue) {
    const AccountId account = SignIn("a");
    const size_t items = store.Items().Of(account).size();
    store.Items().Add(account, 399);
    EXPECT_EQ(store.Items().Of(account).size(), items);
    EXPECT_EQ(store.Items().Count(account), int(items) + 1);
}

TEST_F(StoreTest, AKilledProcessLosesNothingThatItReported) {
    const AccountId account = SignIn("a");
    int report[2];
    ASSERT_EQ(pipe(report), 0);
    const pid_t child = fork();
    if (child == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);  // a failed test leaves no process behind
        Store mine(file);
        for (char count = 1;; ++count) {
            mine.Accounts().AddExperience(account, 1);
            if (write(report[1], &count, 1) != 1) _exit(1);
        }
    }
    close(report[1]);
    char reported = 0;
    while (reported < 50) ASSERT_EQ(read(report[0], &reported, 1), 1);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    EXPECT_GE(Store(file).Accounts().Find(account)->experience, 50);
}

TEST(Store, SetsADamagedFileAsideAndReportsIt) {
    const auto folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    std::filesystem::create_directories(folder);
    const auto file = folder / "players.sqlite";
    std::ofstream(file) << std::string(5000, 'x');
    Engine::Journal::TakeErrors();
    EXPECT_TRUE(Store(file).Accounts().SignIn("a\nb"));
    EXPECT_EQ(Engine::Journal::TakeErrors().size(), 1u);
    EXPECT_EQ(std::filesystem::file_size(file.string() + ".damaged1"), 5000u);
    std::filesystem::remove_all(folder);
}

TEST(Store, ATruncatedFileKeepsWhatIsLeft) {
    const auto folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    const auto file = folder / "players.sqlite";
    const std::string login = "a\n0f8fad5b-d9cb-469f-a165-70867728950e";
    ASSERT_TRUE(Store(file).Accounts().SignIn(login));
    std::filesystem::resize_file(file, std::filesystem::file_size(file) * 3 / 4);
    Engine::Journal::TakeErrors();
    EXPECT_TRUE(Store(file).Accounts().Recognise(login));
    EXPECT_EQ(Engine::Journal::TakeErrors().size(), 1u);
    std::filesystem::remove_all(folder);
}

TEST(Store, FinishesARescueThatTheEndOfTheProcessInterrupted) {
    const auto folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    const auto file = folder / "players.sqlite";
    const std::string login = "a\n0f8fad5b-d9cb-469f-a165-70867728950e";
    ASSERT_TRUE(Store(file).Accounts().SignIn(login));
    std::filesystem::rename(file, file.string() + ".rescued");
    Engine::Journal::TakeErrors();
    EXPECT_TRUE(Store(file).Accounts().Recognise(login));
    EXPECT_EQ(Engine::Journal::TakeErrors().size(), 1u);
    std::filesystem::remove_all(folder);
}

TEST(Store, ADamagedPageCostsOnlyItsOwnRows) {
    constexpr int players = 200;
    const auto login = [](int player) {
        return std::to_string(player) + "\n0f8fad5b-d9cb-469f-a165-70867728950e";
    };
    const auto folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    const auto file = folder / "players.sqlite";
    int items = 0;
    {
        Store store(file);
        Transaction change(store);  // one write for all
        for (int i = 0; i < players; ++i) ASSERT_TRUE(store.Accounts().SignIn(login(i)));
        change.Commit();
        items = store.Items().Count(store.Accounts().SignIn(login(0)).value());
    }
    const std::string sound = ReadAll(file);

    // The first, a middle and the last page of accounts.
    for (const char* const name : {"Iris", "Player0100", "Player0200"}) {
        std::ofstream(folder / name, std::ios::binary) << WithoutPageOf(name, sound);

        Engine::Journal::TakeErrors();
        Store store(folder / name);
        EXPECT_EQ(Engine::Journal::TakeErrors().size(), 1u) << name;
        EXPECT_TRUE(std::filesystem::exists(folder / (std::string(name) + ".damaged1")));
        int known = 0;
        for (int i = 0; i < players; ++i) {
            const auto account = store.Accounts().Recognise(login(i));
            if (!account) continue;
            ++known;
            EXPECT_EQ(store.Items().Count(*account), items) << name << ", player " << i;
            EXPECT_EQ(store.Relations().Of(*account, {Relation::Friend}).size(), 1u) << name;
        }
        EXPECT_GT(known, players * 3 / 4) << name;
        EXPECT_LT(known, players) << name;
        // A newcomer gets the usual items and friend, and nothing that belonged to lost players.
        const auto newcomer = store.Accounts().SignIn(login(players));
        ASSERT_TRUE(newcomer) << name;
        EXPECT_EQ(store.Items().Count(*newcomer), items) << name;
        EXPECT_EQ(store.Relations().Of(*newcomer, {Relation::Friend}).size(), 1u) << name;
    }
    std::filesystem::remove_all(folder);
}

TEST(Store, PlayersWhoLoseMessagesDoNotSeeThoseOfOthers) {
    const auto folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    const std::string text(200, 'a');
    std::vector<AccountId> players;
    {
        Store store(folder / "sound");
        Transaction change(store);  // one write for all
        for (const std::string token : {"ann", "ben", "cay", "dan"}) {
            players.push_back(
                store.Accounts().SignIn(token + "\n0f8fad5b-d9cb-469f-a165-70867728950e").value());
        }
        for (int i = 0; i < 100; ++i) store.Messages().Send(players[0], players[1], text);
        store.Messages().Send(players[0], players[1], "the last words");
        change.Commit();
    }
    std::ofstream(folder / "damaged", std::ios::binary)
        << WithoutPageOf("the last words", ReadAll(folder / "sound"));

    Engine::Journal::TakeErrors();
    Store store(folder / "damaged");
    EXPECT_EQ(Engine::Journal::TakeErrors().size(), 1u);
    // More messages than were lost, so that all of the lost IDs are reused.
    for (int i = 0; i < 50; ++i) store.Messages().Send(players[2], players[3], "a secret");
    for (const int reader : {0, 1}) {
        const auto conversations = store.Messages().Conversations(players[size_t(reader)]);
        ASSERT_FALSE(conversations.empty());
        EXPECT_EQ(conversations[0].partner, players[size_t(1 - reader)]);
        EXPECT_EQ(conversations[0].latest.text, text);
    }
    std::filesystem::remove_all(folder);
}

TEST_F(StoreTest, SearchListsExactMatchesFirst) {
    const AccountId zora = SignIn("zora"), seeker = SignIn("seeker");
    ASSERT_TRUE(store.Accounts().SetName(zora, "Zora"));
    for (int i = 0; i < 4; ++i) {
        const AccountId other = SignIn(std::to_string(i));
        ASSERT_TRUE(store.Accounts().SetName(other, Engine::Format("{0}Zora{1}", i, zora)));
    }
    for (const std::string& text : {std::string("zora"), std::to_string(zora)}) {
        std::vector<AccountId> found;
        for (int page = 0; page < 4; ++page) {
            for (const Account& account : store.Accounts().Search(text, seeker, 2 * page, 2)) {
                found.push_back(account.id);
            }
        }
        ASSERT_EQ(found.size(), 5u) << text;
        EXPECT_EQ(found[0], zora) << text;
        EXPECT_EQ(std::set(found.begin(), found.end()).size(), 5u) << text;
    }
}

TEST_F(StoreTest, NamesAreUniqueRegardlessOfCase) {
    AccountTable& accounts = store.Accounts();
    const AccountId a = SignIn("a");
    const AccountId b = SignIn("b");
    EXPECT_TRUE(accounts.SetName(a, "  Ångström "));
    EXPECT_EQ(accounts.Find(a)->name, "Ångström");
    EXPECT_FALSE(accounts.SetName(b, "Ång\u200Bström")) << "a name that looks like another one was accepted";
    EXPECT_FALSE(accounts.SetName(b, "ÅNGSTRÖM"));
    EXPECT_TRUE(accounts.SetName(a, "ångström"));
    for (const char* name : {"ab", "123456789012345678901", "a;b", "a%b", "<b>", "a\nb", "a#b", "a\u0085b",
                             "\xFF\xFE\xFD", "\U0001D173\U0001D173\U0001D173"}) {
        EXPECT_FALSE(accounts.SetName(b, name)) << name;
    }
    EXPECT_TRUE(accounts.SetName(b, "👩\u200D💻❤\uFE0F")) << "a name from an emoji keyboard was refused";
    EXPECT_TRUE(accounts.SetName(b, "山田\u3000太郎")) << "a name from a Japanese keyboard was refused";
    EXPECT_EQ(accounts.Search("山田\u3000太", a, 0, 10).size(), 1u);
    EXPECT_EQ(accounts.Search("GSTR", b, 0, 10).size(), 1u);
    EXPECT_EQ(accounts.Search("GSTR ", b, 0, 10).size(), 1u)
        << "the space that phone keyboards leave was searched for";
    EXPECT_EQ(accounts.Search("GSTR", a, 0, 10).size(), 0u);
    EXPECT_EQ(accounts.Search(std::to_string(a), b, 0, 10).size(), 1u);
}

// Other players may have taken the short names that contain the newcomer's number.
TEST_F(StoreTest, DefaultNamesAreValidEvenIfTheUsualOnesAreTaken) {
    AccountTable& accounts = store.Accounts();
    std::vector<AccountId> others;
    for (int i = 0; i < 11; ++i) others.push_back(SignIn(std::to_string(i)));
    std::string name = "Player" + std::to_string(others.back() + 1).substr(4);
    for (const AccountId other : others) {
        ASSERT_TRUE(accounts.SetName(other, name));
        name += name.back();
    }
    const AccountId late = SignIn("late");
    EXPECT_TRUE(accounts.SetName(late, accounts.Find(late)->name)) << accounts.Find(late)->name;
}

TEST_F(StoreTest, RelationsOfAPairAreConsistent) {
    RelationTable& relations = store.Relations();
    using enum Relation;
    using Act = Relation (RelationTable::*)(AccountId, AccountId);
    struct Step {
        bool isByFirst;
        Act act;
        Relation first;
        Relation second;
    };
    const std::vector<Step> flows[] = {
        {{true, &RelationTable::Ask, RequestSent, RequestReceived},
         {true, &RelationTable::Ask, RequestSent, RequestReceived},
         {true, &RelationTable::Ignore, RequestSent, RequestReceived},
         {false, &RelationTable::Ignore, RequestSent, Ignored},
         {false, &RelationTable::Ask, Friend, Friend},
         {true, &RelationTable::End, None, None}},
        {{true, &RelationTable::Ask, RequestSent, RequestReceived}, {true, &RelationTable::End, None, None}},
        {{false, &RelationTable::Block, None, Blocked},
         {true, &RelationTable::Ask, None, Blocked},
         {true, &RelationTable::Block, Blocked, Blocked},
         {true, &RelationTable::Unblock, None, Blocked},
         {false, &RelationTable::Unblock, None, None},
         {false, &RelationTable::Unblock, None, None}},
    };
    int number = 0;
    for (const auto& flow : flows) {
        const AccountId first = SignIn("first" + std::to_string(number));
        const AccountId second = SignIn("second" + std::to_string(number++));
        for (size_t i = 0; i < flow.size(); ++i) {
            const Step& step = flow[i];
            (relations.*step.act)(step.isByFirst ? first : second, step.isByFirst ? second : first);
            EXPECT_EQ(relations.Get(first, second), step.first) << "flow " << number << ", step " << i;
            EXPECT_EQ(relations.Get(second, first), step.second) << "flow " << number << ", step " << i;
        }
    }
    EXPECT_EQ(relations.Ask(SignIn("x"), 77), None);
}

TEST_F(StoreTest, KeepsTheLastMessagesOfEachConversation) {
    MessageTable& messages = store.Messages();
    const AccountId a = SignIn("a");
    const AccountId b = SignIn("b");
    const int others = messages.UnreadCount(a);
    Transaction change(store);
    for (int i = 0; i < 510; ++i) messages.Send(i % 2 ? a : b, i % 2 ? b : a, std::to_string(i));
    change.Commit();
    EXPECT_EQ(messages.History(a, b, 0, 1000).size(), 500u);
    EXPECT_EQ(messages.History(b, a, 1, 1).at(0).text, "508");
    EXPECT_EQ(messages.UnreadCount(a), others) << "messages were still unread after an answer";
    EXPECT_EQ(messages.Conversations(b).at(0).partner, a);
    EXPECT_EQ(messages.Conversations(b).at(0).unread, 1);
    messages.MarkRead(b, a);
    EXPECT_EQ(messages.Conversations(b).at(0).unread, 0);
}

TEST_F(StoreTest, StrangersDoNotHideOtherConversations) {
    const AccountId account = SignIn("a");
    const AccountId known = SignIn("known");
    Transaction change(store);
    store.Messages().Send(account, known, "hello");
    std::vector<AccountId> strangers;
    for (int i = 0; i < 150; ++i) {
        strangers.push_back(
            store.Accounts().SignIn(std::to_string(i) + "\n0f8fad5b-d9cb-469f-a165-70867728950e").value());
        store.Messages().Send(strangers.back(), account, "hello");
    }
    const auto conversations = store.Messages().Conversations(account);
    ASSERT_EQ(conversations.size(), 102u);
    EXPECT_EQ(conversations[0].partner, strangers.back());
    EXPECT_EQ(conversations[100].partner, known);
    EXPECT_EQ(conversations[101].latest.text, "Shall we play a round later?");
    EXPECT_EQ(store.Messages().UnreadCount(account), 101)
        << "messages were counted that the player could never read";
}

TEST_F(StoreTest, GivesEachMessageALaterTimeThanTheOneBefore) {
    const AccountId a = SignIn("a"), b = SignIn("b");
    std::int64_t latest = 0;
    for (int i = 0; i < 5; ++i) {
        const std::int64_t time = store.Messages().Send(a, b, "x").time;
        EXPECT_GT(time, std::exchange(latest, time));
    }
}

TEST_F(StoreTest, UpgradesConversationsOfTheFirstVersion) {
    const AccountId a = SignIn("a"), b = SignIn("b");
    store.Messages().Send(a, b, "one");
    store.Messages().Send(a, b, "two");
    Database(file).RunScript(R"(
        ALTER TABLE messages ADD COLUMN is_read INTEGER NOT NULL DEFAULT 0;
        CREATE INDEX messages_by_sender ON messages (sender);
        CREATE INDEX messages_by_receiver ON messages (receiver);
        DROP INDEX messages_by_pair; DROP INDEX relations_by_age; DROP INDEX sessions_by_age;
        DROP INDEX sessions_by_account; DROP TABLE conversations; ALTER TABLE accounts DROP COLUMN play_time;
        DROP TABLE matches;
        PRAGMA user_version = 1;)");
    Store later(file);
    EXPECT_EQ(later.Accounts().Find(a)->name, store.Accounts().Find(a)->name);
    const Conversation conversation = later.Messages().Conversations(b).at(0);
    EXPECT_EQ(conversation.partner, a);
    EXPECT_EQ(conversation.unread, 2);
    EXPECT_EQ(conversation.latest.text, "two");
}

TEST_F(StoreTest, ANewPlayerHasSomethingToDo) {
    const AccountId account = SignIn("a");
    int equipped = 0;
    for (const Item& item : store.Items().Of(account)) {
        ASSERT_TRUE(FindItemDefinition(item.definition));
        equipped += item.state == ItemState::Equipped;
    }
    EXPECT_EQ(equipped, 3);
    EXPECT_EQ(store.Items().Count(account), 3 + 2 * 5 + 2);
    EXPECT_EQ(store.Relations().Of(account, {Relation::Friend}).size(), 1u);
    EXPECT_EQ(store.Relations().Of(account, {Relation::RequestReceived}).size(), 1u);
    EXPECT_EQ(store.Messages().UnreadCount(account), 1);
}

#include "servers/store/Seed.h"

#include <chrono>

#include "engine/data/Files.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"
#include "servers/store/ItemCatalogue.h"
#include "servers/store/Store.h"

namespace Servers {

namespace {

constexpr AccountId Friend = 9'999'998;
constexpr AccountId Asking = 9'999'999;
constexpr AccountId Stranger = LastBuiltInPlayer;

constexpr int StartCoins = 1000;
constexpr int StartGold = 500;

}  // namespace

void AddBuiltInPlayers(Store& store, const std::filesystem::path& pictures) {
    const AccountTable& accounts = store.Accounts();
    for (const auto& [id, name] :
         {std::pair(Friend, "Iris"), std::pair(Asking, "Marek"), std::pair(Stranger, "Juno")}) {
        if (accounts.Find(id)) continue;  // was rescued from a damaged store
        accounts.Run("INSERT INTO accounts (id, name, name_key) VALUES (?, ?, ?)", id, name,
                     Engine::ToLower(name));
        if (id == Stranger) continue;
        const auto picture = Engine::ReadFile(pictures / (std::string(name) + ".jpg"));
        if (!picture || !store.Accounts().SetAvatar(id, *picture)) {
            Engine::Journal::Info("no picture of " + std::string(name) + " in " + pictures.string());
        }
    }
}

void FillNewAccount(Store& store, AccountId account) {
    ItemTable& items = store.Items();
    items.Earn(account, Currency::Coins, StartCoins);
    items.Earn(account, Currency::Gold, StartGold);
    for (const ItemDefinition& definition : ItemCatalogue()) {
        const std::string_view name = definition.name;
        if (name == "MedalAssistanceBronze" || name == "AKRSport" || name == "KnifeScratch") {
            items.Add(account, definition.id, ItemState::Equipped);
        } else if (definition.rarity == 1) {  // two of each: enough for the first crafting
            items.Add(account, definition.id, ItemState::Plain);
            items.Add(account, definition.id, ItemState::Plain);
        } else if (definition.IsCase() || definition.IsBox()) {
            items.Add(account, definition.id, ItemState::New);
        }
    }

    store.Relations().Ask(Friend, account);
    store.Relations().Ask(account, Friend);
    store.Relations().Ask(Asking, account);

    using namespace std::chrono;
    const auto now = duration_cast<milliseconds>(system_clock::now().time_since_epoch());
    store.Messages().Send(Friend, account, "Hey! Good to see you here.", (now - 20min).count());
    store.Messages().MarkRead(account, Friend);
    store.Messages().Send(Friend, account, "Shall we play a round later?", (now - 5min).count());
}

}  // namespace Servers

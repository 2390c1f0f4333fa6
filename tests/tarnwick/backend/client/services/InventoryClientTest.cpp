#include "tarnwick/backend/client/services/InventoryClient.h"

#include "protocol/backend/Inventory.pb.h"
#include "tarnwick/backend/client/ClientFixture.h"
#include "tarnwick/backend/client/core/ErrorCodes.h"

using namespace Vornhelm::Brannic;

namespace {

constexpr int Coins = 101, Gold = 102;

class InventoryClientTest : public ClientFixture {
  protected:
    /// Items of definition 7 cost 100 coins and sell for 40. The player has 500 coins, and the items 1 (three
    /// of them) and 2.
    InventoryClientTest() {
        Protobuf::ItemDefinition definition;
        definition.set_id(7);
        *definition.add_buyprice() = Amount(Coins, 100);
        *definition.add_sellprice() = Amount(Coins, 40);
        peer.Returns("getInventoryItemDefinitions", std::vector{definition});
        Protobuf::Inventory owned;
        *owned.add_items() = MakeItem(1, 3);
        *owned.add_items() = MakeItem(2, 1);
        *owned.add_currencies() = Amount(Coins, 500);
        peer.Returns("getPlayerInventory", owned);
        Record(inventory->ItemsChanged, "Items");
        Record(inventory->CurrenciesChanged, "Currencies");
        Record(inventory->AdRewarded, "Reward");
        SignIn();
    }

    static Protobuf::CurrencyAmount Amount(int currency, int amount) {
        Protobuf::CurrencyAmount message;
        message.set_currencyid(currency);
        message.set_amount(amount);
        return message;
    }
    static Protobuf::InventoryItem MakeItem(int id, int quantity, int definition = 7) {
        Protobuf::InventoryItem item;
        item.set_id(id);
        item.set_definitionid(definition);
        item.set_quantity(quantity);
        return item;
    }
    /// Returns the items with their quantities: "1x3 2x1".
    std::string Owned() const {
        std::string text;
        for (const auto& item : inventory->GetItems()) {
            text += (text.empty() ? "" : " ") + std::to_string(item->Id()) + "x" +
                    std::to_string(item->Quantity());
        }
        return text;
    }

    const std::shared_ptr<InventoryClient> inventory = InventoryClient::Instance();
};

}  // namespace

TEST_F(InventoryClientTest, KnowsWhatTheServerHas) {
    EXPECT_EQ(Owned(), "1x3 2x1");
    EXPECT_EQ(inventory->GetItems().front()->Definition(), inventory->GetItemDefinition(7));
    EXPECT_EQ(inventory->GetCurrencyAmount(Coins), 500);
    EXPECT_THROW(inventory->GetCurrencyAmount(Gold), InventoryException);
    EXPECT_THROW(inventory->GetItemDefinition(8), InventoryException);
}

TEST_F(InventoryClientTest, ConsumesAndSells) {
    peer.Returns("consumeInventoryItem", MakeItem(1, 2));
    inventory->ConsumeItemAsync(1, 1).Wait();
    EXPECT_EQ(Owned(), "1x2 2x1");
    peer.Returns("consumeInventoryItem", MakeItem(1, 0));
    inventory->ConsumeItemAsync(1, 2).Wait();
    EXPECT_EQ(Owned(), "2x1");
    ExpectRaised("Items Items");

    peer.Returns("sellInventoryItem", MakeItem(2, 0));
    inventory->SellItemAsync(2, 1, Coins).Wait();
    EXPECT_EQ(Owned(), "2x0");
    EXPECT_EQ(inventory->GetCurrencyAmount(Coins), 540);
    ExpectRaised("Items Currencies");
    peer.Fails("sellInventoryItem", 3402);
    EXPECT_THROW(inventory->SellItemAsync(2, 1, Coins).Wait(), ErrorCode3402Exception);
    EXPECT_EQ(inventory->GetCurrencyAmount(Coins), 540);
}

TEST_F(InventoryClientTest, BuysAndTransfers) {
    // The server may answer with an item that the player already has, with its new quantity.
    peer.Returns("buyInventoryItem", std::vector{MakeItem(2, 4), MakeItem(3, 1)});
    EXPECT_EQ(inventory->BuyItemAsync(7, 3, Coins, false).GetResult().size(), 2);
    EXPECT_EQ(Owned(), "1x3 2x4");
    EXPECT_EQ(inventory->GetCurrencyAmount(Coins), 200);
    inventory->BuyItemAsync(7, 1, Coins, true).Wait();
    EXPECT_EQ(Owned(), "1x3 2x4 3x1");
    ExpectRaised("Currencies Items Currencies Items");

    peer.Returns("transferInventoryItems", std::vector{MakeItem(2, 7)});
    inventory->TransferItemsAsync(1, 2, 3).Wait();
    EXPECT_EQ(Owned(), "2x7 3x1");
    ExpectRaised("Items");
}

TEST_F(InventoryClientTest, HandlesExchangesAndRewards) {
    Protobuf::InventoryChange gained;
    *gained.add_items() = MakeItem(4, 1);
    *gained.add_currencies() = Amount(Gold, 5);
    peer.Returns("exchangeInventoryItems", gained);
    CurrencyAmounts spent(Coins, 50);
    spent.SetAmount(Gold, 2);
    EXPECT_TRUE(inventory->ExchangeItemsAsync("veteran1", spent, {1, 99}).GetResult().HasItems());
    EXPECT_EQ(Owned(), "2x1 4x1");
    EXPECT_EQ(inventory->GetCurrencyAmount(Coins), 450);
    EXPECT_EQ(inventory->GetCurrencyAmount(Gold), 3);
    ExpectRaised("Items Currencies");

    peer.Push("AdsRemoteEventListener", "onAdRewarded", std::vector{Amount(Gold, 1), Amount(Gold, 1)},
              std::vector{MakeItem(5, 1)}, std::vector{MakeItem(4, 2)}, std::vector{Amount(Coins, 50)});
    ExpectRaised("Reward Currencies Items");
    EXPECT_EQ(Owned(), "2x1 4x2 5x1");
    EXPECT_EQ(inventory->GetCurrencyAmount(Coins), 500);
    EXPECT_EQ(inventory->GetCurrencyAmount(Gold), 5);
}

TEST_F(InventoryClientTest, ItemsKeepTheirNewFlagsEvenIfTheServerRefuses) {
    peer.Fails("setInventoryItemFlags", 3402);
    EXPECT_THROW(inventory->SetItemFlagsAsync(1, 2).Wait(), ErrorCode3402Exception);
    EXPECT_EQ(inventory->GetItems().front()->Flags(), 2);
    EXPECT_THROW(inventory->SetItemFlagsAsync(99, 2).Wait(), Engine::KeyNotFoundError);
    ExpectRaised("");
}

#pragma once

#include "protocol/backend/Chat.pb.h"
#include "protocol/backend/Inventory.pb.h"
#include "protocol/backend/Lobbies.pb.h"
#include "tarnwick/backend/client/models/ChatRecords.h"
#include "tarnwick/backend/client/models/InventoryRecords.h"
#include "tarnwick/backend/client/models/LobbyRecords.h"
#include "tarnwick/backend/client/models/ProtoConverter.h"

/// Converters between the backend's messages and the client's records. Only include this in .cpp files.
namespace Vornhelm::Brannic {

using RelationshipStatusMapper = EnumMapper<Protobuf::RelationshipStatus, RelationshipStatus>;
using OnlineStatusMapper = EnumMapper<Protobuf::OnlineStatus, OnlineStatus>;
using ComparisonMapper = EnumMapper<Protobuf::Comparison, Comparison>;
using LobbyTypeMapper = EnumMapper<Protobuf::LobbyType, LobbyType>;

// --- Players ---

class GameRoomConverter : public ProtoConverter<GameRoomConverter> {
  public:
    static std::shared_ptr<const GameRoomRecord> ToModel(const Protobuf::RoomGame& message);
    /// The properties are not copied.
    static Protobuf::RoomGame ToProto(const GameRoomRecord& room);
};

class PlayInGameConverter : public ProtoConverter<PlayInGameConverter> {
  public:
    static std::shared_ptr<const PlayInGame> ToModel(const Protobuf::PlayInGame& message);
};

class PlayerStatusConverter : public ProtoConverter<PlayerStatusConverter> {
  public:
    static std::shared_ptr<PlayerStatus> ToModel(const Protobuf::PlayerStatus& message);
};

class BackendPlayerConverter : public ProtoConverter<BackendPlayerConverter> {
  public:
    static std::shared_ptr<BackendPlayer> ToModel(const Protobuf::Player& message);
    static void Fill(BackendPlayer& player, const Protobuf::Player& message);
};

class BackendUserConverter : public ProtoConverter<BackendUserConverter> {
  public:
    /// Throws if the message has no player.
    static std::shared_ptr<BackendUser> ToModel(const Protobuf::RelatedPlayer& message);
};

// --- Lobbies ---

class GameServerConverter : public ProtoConverter<GameServerConverter> {
  public:
    static std::shared_ptr<const GameServerRecord> ToModel(const Protobuf::GameServer& message);
};

class LobbyInviteConverter : public ProtoConverter<LobbyInviteConverter> {
  public:
    static std::shared_ptr<const LobbyInvite> ToModel(const Protobuf::LobbyInvite& message);
};

class BackendLobbyConverter : public ProtoConverter<BackendLobbyConverter> {
  public:
    static std::shared_ptr<BackendLobby> ToModel(const Protobuf::Lobby& message);
};

class LobbyFilterConverter : public ProtoConverter<LobbyFilterConverter> {
  public:
    static LobbyFilter ToModel(const Protobuf::LobbyFilter& message);
    static Protobuf::LobbyFilter ToProto(const LobbyFilter& filter);
};

// --- Chat ---

class ChatMessageConverter : public ProtoConverter<ChatMessageConverter> {
  public:
    static std::shared_ptr<ChatMessage> ToModel(const Protobuf::ChatMessage& message,
                                                std::shared_ptr<BackendUser> sender = nullptr);
};

class ChatGroupConverter : public ProtoConverter<ChatGroupConverter> {
  public:
    static std::shared_ptr<const ChatGroup> ToModel(const Protobuf::Group& message);
};

class ConversationConverter : public ProtoConverter<ConversationConverter> {
  public:
    /// Reads either the group or the player of the message.
    static std::shared_ptr<Conversation> ToModel(const Protobuf::ChatUser& message, bool isGroup = false);
};

// --- Inventory. Throws DuplicateKeyError if a currency occurs twice in one list. ---

class CurrencyAmountsConverter {
  public:
    using Messages = std::vector<Protobuf::CurrencyAmount>;
    static CurrencyAmounts ToModel(const Messages& messages);
    static Messages ToProto(const CurrencyAmounts& amounts);
};

class ItemDefinitionConverter : public ProtoConverter<ItemDefinitionConverter> {
  public:
    static std::shared_ptr<const ItemDefinition> ToModel(const Protobuf::ItemDefinition& message);
};

/// Gives each item the definition of its kind.
class InventoryItemConverter {
  public:
    using Definitions = std::map<std::int32_t, std::shared_ptr<const ItemDefinition>>;
    explicit InventoryItemConverter(Definitions definitions) : _definitions(std::move(definitions)) {}

    const Definitions& KnownDefinitions() const { return _definitions; }

    std::shared_ptr<InventoryItem> ToModel(const Protobuf::InventoryItem& message) const;
    template <class Messages>
    std::vector<std::shared_ptr<InventoryItem>> ToModelList(const Messages& messages) const {
        std::vector<std::shared_ptr<InventoryItem>> items;
        for (const auto& message : messages) items.push_back(ToModel(message));
        return items;
    }
    InventoryChange ToModel(const Protobuf::InventoryChange& message) const;

  private:
    const Definitions _definitions;
};

}  // namespace Vornhelm::Brannic

#pragma once

/// Forward declarations of the backend's messages and enumerations, for headers. They are defined in the
/// generated headers, such as "protocol/backend/Players.pb.h". Those are heavy: keep them out of headers that
/// many files include.

namespace Vornhelm::Brannic::Protobuf {

class AchievementUpdate;
class Avatar;
class ChatMessage;
class ChatUser;
class Clan;
class ClanRole;
class CurrencyAmount;
class GameServer;
class GameServerDetails;
class Group;
class IntMap;
class Inventory;
class InventoryChange;
class InventoryItem;
class ItemDefinition;
class Lobby;
class LobbyFilter;
class LobbyInvite;
class RoomGame;
class Player;
class PlayerStats;
class PlayerStatus;
class PropertyMap;
class RelatedPlayer;
class Stat;
class StatUpdate;
class StorageFile;
class StringPair;
class UserEvent;

enum AccountType : int;
enum LobbyDistanceFilter : int;
enum LobbyType : int;
enum OnlineStatus : int;
enum Platform : int;
enum RelationshipStatus : int;

}  // namespace Vornhelm::Brannic::Protobuf

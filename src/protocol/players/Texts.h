#pragma once

/// The messages between the game and the player service: every text that both sides must spell alike.
///
/// A message is a JSON object. Its `kind` identifies it:
///
///     JsonMap{{Key::Kind, Request::Befriend}, {Key::Id, playerId}}          from the game
///     JsonMap{{Key::Kind, "friends_ask"}, {Key::Friend, playerRecord}}      pushed: group, '_', name
///
/// Players, chat messages and items are sent as short texts, which PlayerRecords.cpp writes and Skerrow
/// reads.
namespace Vornhelm::Tarnwick::ServiceProtocol {

/// The service encloses each scrambled message in these. The game does not.
inline constexpr const char* FrameMarkers[] = {"<", ">"};

/// What the game sends. The service answers each message that has the field `request` with one of kind
/// `reply`, which has the fields named after the arrow. The reply has the field `failed` instead if the
/// message is invalid, the player sends too many, or nothing can be stored.
namespace Request {

inline constexpr char Login[] = "login";  // login: token, line feed, password

// ---- Players and messages. `page` counts from 0, `size` is 1 to 100.

inline constexpr char Search[] = "search";  // query, page, size -> list of players
// page, size, relation: 2 for sent friend requests, 4 for received ones -> list of players
inline constexpr char Relations[] = "relations";
// -> conversations, latest first, and a list with the beginning of the last message of each
inline constexpr char Conversations[] = "conversations";
// id of the other player, page, size -> list, newest first; requesting page 0 marks the messages as read
inline constexpr char History[] = "history";
inline constexpr char Send[] = "send";            // id of the receiver, value: the text -> error if too many
inline constexpr char Befriend[] = "befriend";    // id; also accepts a request -> error, see BuyItem
inline constexpr char Unfriend[] = "unfriend";    // id; also withdraws the player's own request
inline constexpr char Avatar[] = "avatar";        // id of the picture -> value: Base64, absent if unknown
inline constexpr char SetName[] = "setName";      // value
inline constexpr char SetAvatar[] = "setAvatar";  // value: a JPEG as Base64

// ---- The party lobby.

inline constexpr char CreateLobby[] = "createLobby";
inline constexpr char LeaveLobby[] = "leaveLobby";
inline constexpr char JoinLobby[] = "joinLobby";        // id of the lobby -> error, see JoinError
inline constexpr char DeclineLobby[] = "declineLobby";  // id of the lobby
inline constexpr char InviteLobby[] = "inviteLobby";    // id of the player, as in the next two
inline constexpr char KickLobby[] = "kickLobby";
inline constexpr char RevokeLobby[] = "revokeLobby";

// ---- The party lobby's settings, chat and match.

inline constexpr char SetLobby[] = "setLobby";    // setting, see Setting; value: text, list, number or bool
inline constexpr char LobbyChat[] = "lobbyChat";  // value
inline constexpr char LobbyGame[] = "lobbyGame";  // game: region, '%', room

// ---- The match. MatchStats, MatchXp and MatchDrop also name its room, and are repeated if they fail.

inline constexpr char EnterMatch[] = "enterMatch";  // value: region, '%', room
inline constexpr char MatchChat[] = "matchChat";    // value, team: 1 for the player's team only
inline constexpr char MatchStats[] = "matchStats";  // totals: [assists, deaths], weapons, as in the profile
inline constexpr char MatchXp[] = "matchXp";        // xp
inline constexpr char MatchDrop[] = "matchDrop";    // number: which reward -> item record, coins or neither
inline constexpr char Admit[] = "admit";  // player, room, flag: 1 if player is an id, not a name -> result

// ---- Items. `item` is the id of the item itself, except for buying.

inline constexpr char ItemState[] = "itemState";  // item, state 0 or 1 -> error, see BuyItem
// item: id of its kind, count -> error if it was refused: the number of the notice that says why
inline constexpr char BuyItem[] = "buyItem";
inline constexpr char OpenItem[] = "openItem";      // item -> list of one map with a record; none if refused
inline constexpr char CraftItems[] = "craftItems";  // list of SkinsPerCraft item ids -> see OpenItem
inline constexpr char Exchange[] = "exchange";      // gold for coins -> error, see BuyItem

}  // namespace Request

/// How many skins of one rarity are crafted into one of the next.
inline constexpr int SkinsPerCraft = 10;
/// The price of an exchange in gold. The service decides how many coins it gives.
inline constexpr int GoldForCoins = 10;

/// The kinds of messages that the service sends besides the pushed ones.
namespace Kind {
inline constexpr char Reply[] = "reply";
inline constexpr char Batch[] = "batch";  // several messages in one, under "0", "1" and so on
}  // namespace Kind

/// Pushed messages: first the groups, then the names within them.
namespace Group {
inline constexpr char Main[] = "main";
inline constexpr char Inventory[] = "inventory";
inline constexpr char Profile[] = "profile";
inline constexpr char Lobby[] = "lobby";
inline constexpr char Friends[] = "friends";
inline constexpr char Game[] = "game";
inline constexpr char Notification[] = "notification";
}  // namespace Group

namespace Name {
inline constexpr char Update[] = "update";    // of inventory, profile, lobby and friends
inline constexpr char Chat[] = "chat";        // of lobby: sender, value; of game: id, value, team
inline constexpr char Profile[] = "profile";  // of main: first the whole profile, later parts of it
inline constexpr char Config[] = "config";    // of main
inline constexpr char Notice[] = "notice";    // of main: number, see Notice
inline constexpr char Ask[] = "ask";          // of friends: friend
inline constexpr char Game[] = "game";        // of lobby: game
inline constexpr char Invite[] = "invite";    // of lobby: id of the lobby, sender: a player
inline constexpr char Kick[] = "kick";        // of game: id
inline constexpr char Message[] = "message";  // of notification: message
}  // namespace Name

/// The fields of messages.
namespace Key {
inline constexpr char Kind[] = "kind";
inline constexpr char Request[] = "request";  // the ID that a reply shares with its request
inline constexpr char Id[] = "id";
inline constexpr char Value[] = "value";
inline constexpr char List[] = "list";
inline constexpr char Login[] = "login";
inline constexpr char Query[] = "query";
inline constexpr char Page[] = "page";
inline constexpr char Size[] = "size";
inline constexpr char Relation[] = "relation";
inline constexpr char Conversations[] = "conversations";
inline constexpr char Sender[] = "sender";
inline constexpr char Friend[] = "friend";
inline constexpr char Removed[] = "removed";
inline constexpr char Message[] = "message";
inline constexpr char Type[] = "type";
inline constexpr char Number[] = "number";
inline constexpr char Item[] = "item";
inline constexpr char State[] = "state";
inline constexpr char Count[] = "count";
inline constexpr char Record[] = "record";
inline constexpr char Coins[] = "coins";
inline constexpr char Error[] = "error";
inline constexpr char Failed[] = "failed";
inline constexpr char Player[] = "player";
inline constexpr char Room[] = "room";
inline constexpr char Flag[] = "flag";
inline constexpr char Result[] = "result";
inline constexpr char Totals[] = "totals";
inline constexpr char Weapons[] = "weapons";
inline constexpr char Experience[] = "xp";
inline constexpr char Setting[] = "setting";
inline constexpr char Game[] = "game";
inline constexpr char Team[] = "team";
inline constexpr char Lobby[] = "lobby";
}  // namespace Key

/// The entries of the player's profile. They are always present.
namespace Profile {
inline constexpr char Id[] = "id";
inline constexpr char Name[] = "name";
inline constexpr char Avatar[] = "avatar";      // id of the picture; empty if there is none
inline constexpr char Friends[] = "friends";    // list of players
inline constexpr char Lobby[] = "lobby";        // null, or a map: see Lobby
inline constexpr char Messages[] = "messages";  // how many are unread
inline constexpr char Requests[] = "requests";  // how many friend requests the player has not answered
inline constexpr char Inventory[] = "inventory";
inline constexpr char Experience[] = "xp";  // since the last veteran medal, if any
inline constexpr char Kills[] = "kills";
inline constexpr char Deaths[] = "deaths";
inline constexpr char Assists[] = "assists";
inline constexpr char Shots[] = "shots";
inline constexpr char Hits[] = "hits";
inline constexpr char Headshots[] = "headshots";
inline constexpr char Matches[] = "matches";
inline constexpr char PlayTime[] = "playTime";  // in matches, in seconds
inline constexpr char Weapons[] = "weapons";    // by weapon id: [shots, hits, kills, headshot kills]

// Inside the inventory.
inline constexpr char Items[] = "list";
inline constexpr char Currencies[] = "currencies";  // [coins, gold]
inline constexpr char InventoryItems[] = "inventory/list";
inline constexpr char InventoryCurrencies[] = "inventory/currencies";
}  // namespace Profile

/// The entries of a lobby.
namespace Lobby {
inline constexpr char Type[] = "type";
inline constexpr char Owner[] = "owner";      // player id
inline constexpr char Flag[] = "flag";        // 1 idle, 0 while its owner searches and during the match
inline constexpr char Members[] = "members";  // list of players
inline constexpr char Invited[] = "invited";  // list of players
inline constexpr char Data[] = "data";        // by key: options and badges

inline constexpr char Options[] = "options";  // JSON: a map of mode and levels
inline constexpr char Badge[] = "badge";      // followed by a player id: the badge that the player wears
}  // namespace Lobby

/// What the owner of a lobby can set. The first two are part of its options.
namespace Setting {
inline constexpr char Mode[] = "mode";
inline constexpr char Levels[] = "levels";
inline constexpr char Type[] = "setting";
inline constexpr char Flag[] = "flag";
}  // namespace Setting

/// The entries of the configuration. All but the first describe the promotion.
namespace Config {
inline constexpr char Definitions[] = "definitions";  // of all kinds of items
inline constexpr char Banner[] = "banner";            // address of a picture
inline constexpr char Title[] = "title";
inline constexpr char Description[] = "description";
inline constexpr char Skip[] = "skip";  // captions of the two buttons
inline constexpr char Go[] = "go";
inline constexpr char Countdown[] = "countdown";  // seconds until it can be skipped
inline constexpr char Link[] = "link";
/// By the name of a language, a map of the texts that differ in it.
inline constexpr char Languages[] = "languages";
}  // namespace Config

/// The keys of an item definition's properties.
namespace ItemProperty {
inline constexpr char Rarity[] = "rarity";
inline constexpr char Collection[] = "collection";
}  // namespace ItemProperty

/// Frames that consist of just one of these numbers.
enum class Alert {
    Maintenance = 0,
    LoginRefused = 1,
    UpdateNeeded = 2,
    SignedInElsewhere = 3,
    TooManyAccounts = 5,  // new ones, from the player's network
    TooManyPasswords = 6  // tried for the account from the player's network
};

/// The answer to a question about an account. A game asks it by sending a line feed and the login text as its
/// first frame, which neither signs in nor creates an account. The answer can also be the number of an alert.
enum class AccountAnswer { WrongPassword = 1, TooManyPasswords = 6, Unknown = 10, Right = 11 };

/// Why something was refused.
enum class Notice {
    TooLittleMoney = 1,
    ItemNotAvailable = 2,
    NameRefused = 3,
    PictureRefused = 4,
    LobbyRefused = 5,
    TooManyRequests = 6,
    TooManyFriends = 7,  // of the player, or of the other one
    TooManyAsked = 8,    // friend requests without an answer
    InventoryFull = 9,
    NotStored = 10,
    PlayerOffline = 11,
    LobbyTooLarge = 12  // for the type that its owner has chosen
};

enum class JoinError { Gone = 0, Full = 1, NotOpen = 2, Playing = 3 };

/// A change of an inventory. Its type determines what its value is.
enum class InventoryChangeType {
    Balance = 0,  // place in the currencies, '%', amount
    Item = 1,     // an item that is new or has changed its state
    ItemGone = 2
};

}  // namespace Vornhelm::Tarnwick::ServiceProtocol

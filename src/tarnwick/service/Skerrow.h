#pragma once

#include <chrono>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/runtime/OrderedMap.h"
#include "engine/system/WebSocketClient.h"
#include "protocol/players/Fudge.h"
#include "protocol/players/Texts.h"
#include "tarnwick/backend/client/core/ServiceEvent.h"
#include "tarnwick/backend/client/models/BackendLobby.h"
#include "tarnwick/backend/client/models/ChatRecords.h"
#include "tarnwick/backend/client/models/InventoryRecords.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/service/AccountCredential.h"
#include "tarnwick/service/HandlerGroups.h"
#include "tarnwick/service/SkerrProfile.h"

namespace Vornhelm::Tarnwick {

/// The game's connection to the player service, which stores the player's profile, friends, lobby, messages
/// and items. It is created in the welcome scene and lives until the game ends.
///
///     const Json answer = co_await Skerrow::Instance()->Request(
///         JsonMap{{Key::Kind, Request::JoinLobby}, {Key::Id, lobbyId}});
///     if (answer.IsNull()) …  // the request has failed
///
/// protocol/players/Texts.h lists all messages. Only use this class on the main thread.
class Skerrow : public Component {
    REFLECTED(Skerrow, Component)

  public:
    using User = Brannic::BackendUser;
    using UserRef = std::shared_ptr<User>;
    using Users = std::vector<UserRef>;

    /// How long the service may take. Tests use shorter limits.
    struct Limits {
        std::chrono::milliseconds login, answer;
    };
    static inline Limits Timeouts{.login = std::chrono::seconds(20),
                                  .answer = std::chrono::milliseconds(15'300)};

    /// Returns null if there is none.
    static Ref<Skerrow> Instance() { return _instance; }

    // ---- The connection.

    /// Connects and signs in. If this account's connection is still open, only signs in again. The profile of
    /// the same account can still be read, but does not count as loaded until it has arrived again: wait for
    /// `Profile().IsLoaded()`.
    void Connect();
    bool IsConnected() const;
    /// Whether the service has accepted the login on this connection, and the profile is loaded.
    bool IsSignedIn() const;
    /// Whether the service refuses to serve this game, and has said why. The next Connect asks again.
    bool IsRefused() const { return _session->isRefused; }
    void Close();
    /// Sends nothing if there is no connection, or if the service has not accepted the login yet.
    void Send(JsonMap message);
    /// Returns the answer. Returns null if the service could not do what was requested, if there is no
    /// connection, or if no answer arrives within 15 s (30 s for a message to another player).
    ///
    /// Requests to buy, open, craft or exchange something are different, because the service may still carry
    /// them out later. If one is not answered in time, the connection is dropped. If the connection is lost
    /// while one is pending, its task is cancelled, and the next profile shows the result.
    Task<Json> Request(JsonMap message);
    /// Like Request, but throws InvalidOperationError instead of returning null. The error's text is meant
    /// for the player.
    Task<Json> RequestOrFail(JsonMap message);

    // ---- What the service has sent.

    SkerrProfile& Profile() { return _session->profile; }
    SkerrProfile& ConfigProfile() { return _session->config; }

    /// Raised when the profile has changed, apart from friends, party, items, money and statistics.
    Brannic::ServiceAction& ProfileReceived() { return _profileReceived; }
    Brannic::ServiceAction& UnreadMessagesChanged() { return _unreadMessagesChanged; }
    /// Raised when a friend was added, removed or changed.
    Brannic::ServiceEvent<UserRef>& FriendChanged() { return _friendChanged; }
    Brannic::ServiceEvent<Brannic::ChatMessageEventArgs>& ChatMessageReceived() {
        return _chatMessageReceived;
    }

    // ---- The player, their friends and their party, read from the profile at each call.

    UserRef GetLocalPlayer() const;
    bool IsLocalPlayer(const User& user) const;
    Users GetFriends() const;
    bool IsFriend(const std::string& playerId) const;
    /// Returns null if no friend has this ID.
    UserRef FindFriend(const std::string& playerId) const;
    std::int32_t GetUnreadMessageCount() const;
    std::int32_t GetFriendRequestCount() const;

    bool IsInLobby() const;
    /// Throws if the player is in no lobby.
    std::shared_ptr<Brannic::BackendLobby> GetLobby() const;
    bool IsLobbyOwner() const;
    /// The members of a lobby include the player themselves.
    bool IsInOwnLobby(const std::string& playerId) const;
    /// Returns the room of the first other party member who is in a match, or null.
    std::shared_ptr<const Brannic::GameRoomRecord> FindPartyRoom() const;

    // ---- Requests. Those that wait for an answer throw if there is none, except for GetAvatarImage.

    Task<Users> SearchPlayers(std::string text, int page, int pageSize);
    /// Returns the players with an open friend request from or to the local player. Only the first status
    /// counts: RequestInitiator or RequestRecipient. Any other gives an empty list.
    Task<Users> GetRelationships(std::vector<Brannic::RelationshipStatus> statuses, int page, int pageSize);
    Task<std::vector<std::shared_ptr<Brannic::Conversation>>> GetConversations();
    /// Newest first. Requesting the first page marks the messages as read.
    Task<std::vector<std::shared_ptr<Brannic::ChatMessage>>> GetChatMessages(std::string playerId, int page,
                                                                             int pageSize);
    /// Marks all messages from that player as read, including those that have arrived since GetChatMessages.
    void MarkRead(std::string playerId);
    Task<> SendChatMessage(std::string playerId, std::string text);
    /// Sends a friend request, or accepts that of the other player. Returns false if the service has refused;
    /// the player is then told why.
    Task<bool> SendPlayerAction(std::string playerId);
    /// Returns null if there is none, or if the service does not answer. The latest 200 pictures are kept on
    /// this device.
    Task<Brannic::BackendPlayer::Picture> GetAvatarImage(std::string avatarId);

    /// Tells the party whether its owner is idle (true), or searching or playing (false).
    Task<> SetLobbyFlag(bool flag);

    // ---- Parsers for the service's short texts. They throw if a text is malformed.

    static UserRef ParsePlayerRecord(std::string_view text);
    static std::shared_ptr<Brannic::ChatMessage> ParseChatMessage(std::string_view text);
    static std::shared_ptr<const Brannic::GameRoomRecord> ParseGameRoom(std::string_view text);
    static std::shared_ptr<Brannic::InventoryItem> ParseInventoryItem(std::string_view text);

  protected:
    void WhenCreated() override;
    void EachFrame() override;
    void WhenDestroyed() override;

  private:
    using Clock = std::chrono::steady_clock;
    struct PendingRequest {
        TaskSource<Json> answer;
        Clock::time_point end;
        bool isTrade;
    };
    /// Replaced by each Connect. If the account is the same, the data of both profiles is kept.
    struct Session {
        SkerrProfile profile;
        SkerrProfile config;
        HandlerGroups handlerGroups;
        OrderedMap<std::string, PendingRequest> requests;                            // by id
        std::map<std::string, Task<Brannic::BackendPlayer::Picture>> avatarLoading;  // by avatar id
        /// When the service must have answered the login.
        std::optional<Clock::time_point> loginEnd;
        /// Whether the service has said why it does not serve this game. If it then closes the connection,
        /// the player is not told again.
        bool isRefused = false;

        void EndRequests();
    };
    using Socket = std::shared_ptr<WebSocketClient>;

    // The connection.
    Task<> Run(Socket socket);
    void Login();
    /// `why` is the reason to show to the player, if the loss is reported at all.
    void Reconnect(const std::optional<std::string>& why);
    void SendText(std::string text);

    // Incoming messages.
    void TakePiece(const std::string& text);
    Json Unscramble(const std::string& frame) const;
    void DispatchMessage(const Json& message);
    void RouteMessage(const Json& message);

    Task<Brannic::BackendPlayer::Picture> LoadAvatar(std::string avatarId);

    static inline Ref<Skerrow> _instance;
    // These survive a reconnect, because a running match stays subscribed.
    Brannic::ServiceAction _profileReceived;
    Brannic::ServiceAction _unreadMessagesChanged;
    Brannic::ServiceEvent<UserRef> _friendChanged;
    Brannic::ServiceEvent<Brannic::ChatMessageEventArgs> _chatMessageReceived;
    std::shared_ptr<Session> _session = std::make_shared<Session>();
    Socket _socket = std::make_shared<WebSocketClient>();
    AccountCredential _account;
    /// Whether the service has accepted a login: messages are scrambled from then on.
    bool _isScrambling = false;
    std::int64_t _keyTime = 0;  // when the latest message was sent, in seconds since 1970
    std::string _pieceBuffer;   // of a frame that is not complete
};

}  // namespace Vornhelm::Tarnwick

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

/// The game's line to its service, which keeps the player's profile, friends, lobby, messages and items. One
/// stands in the welcome scene and lives until the game ends.
///
///     const Json answer = co_await Skerrow::Instance()->Request(
///         JsonMap{{Key::Kind, Request::JoinLobby}, {Key::Id, lobbyId}});
///     if (answer.IsNull()) …  // the service has not answered
///
/// The texts of all messages stand in protocol/players/Texts.h. All of this is for the main thread.
class Skerrow : public Component {
    REFLECTED(Skerrow, Component)

  public:
    using User = Brannic::BackendUser;
    using UserRef = std::shared_ptr<User>;
    using Users = std::vector<UserRef>;

    /// How long the service may take. Tests have less patience.
    struct Limits {
        std::chrono::milliseconds login, answer;
    };
    static inline Limits Patience{.login = std::chrono::seconds(20),
                                  .answer = std::chrono::milliseconds(15'300)};

    /// Empty when there is none.
    static Ref<Skerrow> Instance() { return _instance; }

    // ---- The connection.

    /// Connects and logs in, or logs in again where a connection is open. The profile of the same account can
    /// still be read, but counts as not loaded until it has come anew: wait for `Profile().IsLoaded()`.
    void Connect();
    bool IsConnected() const;
    /// The service has taken the login on this connection, and answers.
    bool IsSignedIn() const;
    /// The service has said why it does not serve this game. The next Connect asks again.
    bool IsRefused() const { return _session->isRefused; }
    void Close();
    /// Without a connection, or before the service has taken the login, nothing is sent.
    void Send(JsonMap message);
    /// The answer, or null when the service could not do what was asked or has not answered within 15 s; for
    /// a message to another player within 30 s.
    ///
    /// What the player buys, opens, crafts or exchanges may still happen then. So the connection is given up
    /// in place of an answer, and with it what is on its way. Whenever such a request ends with its
    /// connection, the task is cancelled: the next profile tells what has come of it.
    Task<Json> Request(JsonMap message);
    /// The same, but fails with InvalidOperationError in place of null. Its message is for the player.
    Task<Json> RequestOrFail(JsonMap message);

    // ---- What the service has sent.

    SkerrProfile& Profile() { return _session->profile; }
    SkerrProfile& ConfigProfile() { return _session->config; }

    /// The profile has changed.
    Brannic::ServiceAction& ProfileReceived() { return _profileReceived; }
    Brannic::ServiceAction& UnreadMessagesChanged() { return _unreadMessagesChanged; }
    /// A friend is new, gone, or has changed.
    Brannic::ServiceEvent<UserRef>& FriendChanged() { return _friendChanged; }
    Brannic::ServiceEvent<Brannic::ChatMessageEventArgs>& ChatMessageReceived() {
        return _chatMessageReceived;
    }

    // ---- The player and his friends, read anew from the profile at each call.

    UserRef GetLocalPlayer() const;
    bool IsLocalPlayer(const User& user) const;
    Users GetFriends() const;
    bool IsFriend(const std::string& playerId) const;
    /// Null when no friend has that id.
    UserRef FindFriend(const std::string& playerId) const;
    std::int32_t GetUnreadMessageCount() const;
    std::int32_t GetFriendRequestCount() const;

    bool IsInLobby() const;
    /// Fails while the player is in none.
    std::shared_ptr<Brannic::BackendLobby> GetLobby() const;
    bool IsLobbyOwner() const;
    /// True also for the player himself.
    bool IsInOwnLobby(const std::string& playerId) const;

    // ---- Players, messages and pictures, asked from the service. They fail when it does not answer.

    Task<Users> SearchPlayers(std::string text, int page, int pageSize);
    /// Only open requests can be asked for, and only the first status counts: others give an empty list.
    Task<Users> GetRelationships(std::vector<Brannic::RelationshipStatus> statuses, int page, int pageSize);
    Task<std::vector<std::shared_ptr<Brannic::Conversation>>> GetConversations();
    /// The newest first. Who asks for the first page has read them.
    Task<std::vector<std::shared_ptr<Brannic::ChatMessage>>> GetChatMessages(std::string playerId, int page,
                                                                             int pageSize);
    /// He has also read what that player has written since.
    void MarkRead(std::string playerId);
    Task<> SendChatMessage(std::string playerId, std::string text);
    /// Asks for friendship, or accepts when the player has asked. False when the service has refused: it has
    /// said why.
    Task<bool> SendPlayerAction(std::string playerId);
    /// Null when there is none. Each picture is loaded once and then kept on this device.
    Task<Brannic::BackendPlayer::Picture> GetAvatarImage(std::string avatarId);

    /// Tells the party that its owner searches and plays (false) or is idle again (true).
    Task<> SetLobbyFlag(bool flag);

    // ---- The service's short texts. Malformed ones raise an error.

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
    /// What begins anew with each Connect.
    struct Session {
        SkerrProfile profile;
        SkerrProfile config;
        HandlerGroups handlerGroups;
        OrderedMap<std::string, PendingRequest> requests;  // by id; the first one ends first
        std::map<std::string, Task<Brannic::BackendPlayer::Picture>> avatarLoading;  // by avatar id
        /// When the service must have answered the login.
        std::optional<Clock::time_point> loginEnd;
        /// The service has said why it does not serve this game: it may close the connection without another
        /// word to the player.
        bool isRefused = false;

        void EndRequests();
    };
    using Socket = std::shared_ptr<WebSocketClient>;

    // The connection.
    Task<> Run(Socket socket);
    void Login();
    /// `why` is for the player.
    void Reconnect(const std::optional<std::string>& why);
    void SendText(std::string text);

    // What comes in.
    void TakePiece(const std::string& text);
    Json Unscramble(const std::string& frame) const;
    void DispatchMessage(const Json& message);
    void RouteMessage(const Json& message);

    Task<Brannic::BackendPlayer::Picture> LoadAvatar(std::string avatarId);

    static inline Ref<Skerrow> _instance;
    // A match listens on after it has connected anew.
    Brannic::ServiceAction _profileReceived;
    Brannic::ServiceAction _unreadMessagesChanged;
    Brannic::ServiceEvent<UserRef> _friendChanged;
    Brannic::ServiceEvent<Brannic::ChatMessageEventArgs> _chatMessageReceived;
    std::shared_ptr<Session> _session = std::make_shared<Session>();
    Socket _socket = std::make_shared<WebSocketClient>();
    AccountCredential _account;
    /// The service has accepted a login: messages are scrambled from then on.
    bool _isScrambling = false;
    std::int64_t _keyTime = 0;  // when the latest message was sent, in seconds since 1970
    std::string _pieceBuffer;   // of a frame that is not complete
};

}  // namespace Vornhelm::Tarnwick

#pragma once

#include <map>
#include <optional>

#include "realtime/LobbyFilter.h"
#include "realtime/codec/Messages.h"
#include "realtime/server/Member.h"
#include "realtime/server/RoomPast.h"
#include "realtime/sharing/Networks.h"

namespace Realtime {

/// Who comes into a room: for whom there is a place, whom searches lead here, and how fast newcomers follow
/// each other.
class Admissions {
  public:
    /// Looks at the room's players, properties and past, which have to outlive it.
    Admissions(const Wire::EnterRoom& creation, const Members& members, const EncodedTable& properties,
               const RoomPast& past);
    Admissions(const Admissions&) = delete;

    // --- Places ---

    bool IsOpen() const { return _isOpen; }
    /// Who has one already.
    const Member* FindUser(const std::string& userId) const;
    /// One place for the joiner and one for everybody whom he expects.
    bool HasPlacesFor(const std::string& userId, const Texts& expectedUsers, Milliseconds now) const;
    /// Whose place they need for that. To be asked again when he has gone: none when there are enough.
    std::optional<std::int32_t> WhoMustGoFor(const std::string& userId, const Texts& expectedUsers,
                                             Milliseconds now) const;
    /// The players of that network who went away again at once, before that time, and whose places are not
    /// loose.
    std::vector<Member*> FindBriefVisitors(const std::string& network, Milliseconds before) const;
    /// Whether a further one from that network may come in now. A newcomer can say much at once, and
    /// everybody tells him the past of the room: who comes again and again must not take up all the others'
    /// time.
    bool LetsInNow(const std::string& network, Milliseconds now) { return _newcomers.Take(network, now); }

    // --- Those for whom places are kept. True: there are fewer than before. ---

    Texts ExpectedNames() const;
    void Expect(const Member& by, const Texts& users, bool isCreator, Milliseconds now);
    bool ExpectNoMore(const std::string& userId);
    bool ExpectNobody();
    /// He leaves for good. When he has only looked in, those whom he expected do not come either.
    bool ForgetVisitor(Member& visitor, Milliseconds now);
    /// Those who have never come.
    bool Expire(Milliseconds now);

    // --- Searches ---

    bool Suits(const Wire::EnterRandomRoom& request, const std::optional<LobbyFilter>& filter,
               const std::string& userId, Milliseconds now) const;
    /// Whether searches still bring anybody here.
    bool CanBeFound(Milliseconds now) const { return _isOpen && _isVisible && HasPlacesFor({}, {}, now); }
    /// A random join that looks for rooms of the same lobby and size.
    Wire::EnterRandomRoom SearchForItsLike() const;
    /// They may ask for this property.
    bool IsListed(const char* key) const;
    /// How far the match has come; 0 before it begins.
    std::uint8_t Progress() const;
    /// The master has made objects of the match, and says that it goes on, if he has told its state at all.
    bool HasBegun() const;

    void SetVisible(bool isVisible) { _isVisible = isVisible; }
    /// As the room was made.
    void ResetVisibility() { _isVisible = _isMadeVisible; }
    /// Searches do not lead him here any more, until the match has got further, or very many others have said
    /// the same.
    void HideFrom(const std::string& userId, Milliseconds now);
    void ShowTo(const std::string& userId) { _hiddenFor.erase(userId); }
    bool IsHiddenFor(const std::string& userId) const;

  private:
    struct Expected {
        std::string userId;
        std::int32_t by;     // who has named him
        Milliseconds until;  // 0: for as long as the room lasts
    };

    size_t MissingPlaces(const std::string& userId, const Texts& expectedUsers) const;
    /// Who has a place only until others need it. A handful of connections could fill all matches otherwise.
    /// - Who came and went away again at once, and whose machine seems to have taken another place since.
    /// - Who is silent.
    ///
    /// Whoever is expected keeps his: without him, a place would be kept for him all the same.
    std::vector<std::int32_t> LoosePlaces(const Texts& expectedUsers, Milliseconds now) const;
    Value Listed(const char* key) const;

    const std::uint8_t _maxPlayers;
    const std::string _lobby;
    const Texts _lobbyKeys;
    const bool _isOpen, _isMadeVisible;
    bool _isVisible;
    struct Hiding {
        Milliseconds since;
        std::uint8_t progress;  // of the match, at that time
    };
    std::map<std::string, Hiding> _hiddenFor;  // by user id
    std::vector<Expected> _expected;
    static constexpr int NewcomersAtOnce = 10;
    Paces _newcomers{1, NewcomersAtOnce};
    Paces _expectations{1.0 / 30, 10};  // places that newcomers have kept for others

    const Members& _members;
    const EncodedTable& _properties;
    const RoomPast& _past;
};

}  // namespace Realtime

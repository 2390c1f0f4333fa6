#pragma once

#include <gtest/gtest.h>

#include "realtime/server/Hall.h"

namespace Realtime::Testing {

using namespace Wire;

/// Clients that send whatever they like: the server must refuse everything that the client layer would
/// refuse.
class HallFixture : public testing::Test, Outlet {
  protected:
    /// The master, two players, a disconnected one who may return, and an observer.
    enum Actor { Master = 1, Owner, Other, Absent, Watcher };
    static constexpr std::int32_t RoomView = 5, OwnerView = 2001, AbsentView = 4001;

    Hall hall{{.clients = 12, .rooms = 3}, *this};
    Milliseconds now = 1000;
    std::map<ConnectionId, std::vector<Engine::Bytes>> received;
    std::map<ConnectionId, DisconnectCause> closed;
    std::map<ConnectionId, std::uint32_t> numbers;
    bool packsStreams = false;  // for clients that connect from now on

    void Send(std::span<const ConnectionId> receivers, Engine::ByteView message, Channel) override {
        for (const ConnectionId receiver : receivers)
            received[receiver].emplace_back(message.begin(), message.end());
    }
    void Close(ConnectionId connection, DisconnectCause cause) override { closed[connection] = cause; }

    template <class Message>
    void SendRequest(ConnectionId client, const Message& message) {
        hall.Receive(client, Encode(message), Channel::Ordered, now);
    }
    template <class Message>
    void SendRoomMessage(ConnectionId client, const Message& message, std::uint32_t expiresAt = 0) {
        const MessageHeader header{++numbers[client], expiresAt};
        hall.Receive(client, Encode(header, message), Channel::Ordered, now);
    }
    /// Waits until everybody's allowance is full, or almost full.
    void RefillAllowances() { hall.Tick(now += 24'000); }
    void Stream(ConnectionId client, std::int32_t view, const List& values = {1}, std::uint8_t group = 0) {
        Writer writer;
        writer(MessageId::Stream, StreamHeader{.view = view, .sequence = 1, .group = group});
        writer.WriteList(values);
        hall.Receive(client, writer.Take(), Channel::Unreliable, now);
    }
    void Login(ConnectionId client, const std::string& version = "1", const std::string& network = "home") {
        hall.Open(client, network, now, packsStreams);
        SendRequest(client, Wire::Login{.gameVersion = version, .userId = "user " + std::to_string(client)});
    }
    static EnterRoom Request(EnterRoom::Way way, const std::string& name = "room") {
        EnterRoom request;
        request.way = way;
        request.name = name;
        request.playerTimeToLive = 25000;
        request.properties = Encode(Table{{"round", 1}});
        return request;
    }

    /// Creates a room in which the player waits for others, with the match loaded.
    void OpenMatch(ConnectionId client, const std::string& name, const std::string& mode = "Defuse",
                   std::uint8_t places = 0) {
        auto request = Request(EnterRoom::Way::Create, name);
        request.maxPlayers = places;
        request.properties = Encode(Table{{"mode", mode}, {"state", std::uint8_t(10)}});
        request.lobbyKeys = {"mode", "state"};
        SendRequest(client, request);
        SendRoomMessage(client, Groups());
    }
    /// Returns how many messages of a kind a client has received.
    int Count(ConnectionId client, MessageId id) {
        return int(std::ranges::count_if(
            received[client], [&](const Engine::Bytes& message) { return MessageId(message[0]) == id; }));
    }
    /// Returns the last message of a kind.
    template <class Message>
    Message Last(ConnectionId client) {
        const auto& messages = received[client];
        for (size_t i = messages.size(); i-- > 0;) {
            if (MessageId(messages[i][0]) != Message::Id) continue;
            Reader reader(Engine::ByteView(messages[i]).subspan(1));
            EventHeader header;
            if (Message::Id >= MessageId::Properties) reader(header);
            return ReadMessage<Message>(reader);
        }
        throw Engine::InvalidOperationError("there was no such message");
    }
    std::int16_t Failure(ConnectionId client) { return Last<RequestFailed>(client).code; }

    void Gather() {
        for (const ConnectionId client : {Master, Owner, Other, Absent, Watcher}) {
            Login(client);
            auto request = Request(client == Master ? EnterRoom::Way::Create : EnterRoom::Way::Join);
            if (client == Master) request.expectedUsers = {"later"};
            SendRequest(client, request);
            ASSERT_EQ(Count(client, MessageId::RoomEntered), 1);
        }
        const Engine::Bytes nothing = Encode(List());
        SendRoomMessage(Master, Instantiation{.view = RoomView, .name = "Manager", .data = nothing});
        SendRoomMessage(Owner, Instantiation{.view = OwnerView, .name = "Body", .data = nothing});
        SendRoomMessage(Absent, Instantiation{.view = AbsentView, .name = "Body", .data = nothing});
        for (const std::int32_t view : {RoomView, OwnerView, AbsentView}) {
            SendRoomMessage(Other, Call{view, true, "Call", nothing});
        }
        hall.Close(Absent, now);
        received.clear();
    }
    /// Gathers everybody again in a new room.
    void GatherInNewRoom() {
        for (ConnectionId old = 1; old <= 10; ++old) hall.Close(old, now);
        hall.Tick(now += 30000);
        ASSERT_EQ(hall.RoomCount(), 0);
        received.clear(), numbers.clear(), closed.clear();
        Gather();
    }
    /// Returns what a player who joins now is told about the room.
    RoomEntered Newcomer() {
        Login(10);
        SendRequest(10, Request(EnterRoom::Way::Join));
        return Last<RoomEntered>(10);
    }
};

}  // namespace Realtime::Testing

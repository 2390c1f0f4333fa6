#include "realtime/Client.h"

#include <gtest/gtest.h>

#include "TestPlayer.h"

using namespace Realtime;
using namespace Realtime::Testing;
using Kind = RoomCallbackKind;

namespace {

TEST(Client, RequestsEndWithTheirCallbacksAndAreRefusedInTheWrongState) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben");
    EXPECT_FALSE(ann->JoinRoom("room"));
    EXPECT_FALSE(ann->ReconnectAndRejoin());
    EXPECT_FALSE(ann->LeaveRoom());
    EXPECT_TRUE(ann->Connect("127.0.0.1", 5055, "", "1"));
    EXPECT_FALSE(ann->Connect("127.0.0.1", 5055, "", "1"));
    EXPECT_EQ(LastServer::Kind, ServerKind::MasterServer);
    Play(simulation, {&ann}, 50);
    EXPECT_EQ(ann.callbacks.size(), 1u);
    EXPECT_TRUE(ann.Has(Kind::MasterServerConnected));
    EXPECT_EQ(ann->PeerState(), PeerState::Connected);

    EXPECT_TRUE(ann->JoinLobby());
    EXPECT_FALSE(ann->JoinLobby()) << "two requests are in progress at the same time";
    Play(simulation, {&ann}, 50);
    EXPECT_TRUE(ann.Has(Kind::LobbyJoined));

    RoomOptions options;
    options.maxPlayers = 2;
    options.properties = MakeTable({{"mode", "Defuse"}});
    EXPECT_TRUE(ann->CreateRoom("Defuse-1", options, {}, {}));
    Play(simulation, {&ann}, 50);
    ASSERT_EQ(ann.callbacks.size(), 4u);
    EXPECT_EQ(ann.callbacks[2].first, Kind::RoomCreated);
    EXPECT_EQ(ann.callbacks[3].first, Kind::RoomJoined);
    EXPECT_EQ(LastServer::Kind, ServerKind::GameServer);
    EXPECT_TRUE(ann->IsMaster());
    EXPECT_FALSE(ann->JoinRoom("Defuse-1"));

    Connect(simulation, ben);
    EXPECT_TRUE(ben->JoinRoom("Defuse-1"));
    Play(simulation, {&ann, &ben}, 50);
    ASSERT_TRUE(ben->InRoom());
    EXPECT_FALSE(ben->IsMaster());
    EXPECT_EQ(ben->CurrentRoom()->properties->Get<std::string>("mode", ""), "Defuse");
    EXPECT_EQ(ann.Last(Kind::PlayerEntered)[0].As<PlayerRef>()->Name(), "Player ben");

    EXPECT_TRUE(ben->LeaveRoom());
    Play(simulation, {&ann, &ben}, 50);
    EXPECT_TRUE(ben.Has(Kind::RoomLeft));
    EXPECT_EQ(ben.callbacks.back().first, Kind::MasterServerConnected);
    EXPECT_TRUE(ann.Has(Kind::PlayerLeft));

    ben->Disconnect();
    ben.onCallback = [&](Kind) {
        EXPECT_EQ(ben->PeerState(), PeerState::Disconnected) << "the state changes only after the callback";
    };
    Play(simulation, {&ann, &ben}, 50);
    EXPECT_EQ(ben.callbacks.back().first, Kind::Disconnected);
    EXPECT_FALSE(ben.Has(Kind::ConnectionFailed));
}

TEST(Client, AConnectionAttemptWithoutAnAnswerFails) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann");
    ann.line->Unplug();
    EXPECT_TRUE(ann->ConnectUsingSettings("1"));
    Play(simulation, {&ann}, AnswerTimeout - 100);
    EXPECT_TRUE(ann.callbacks.empty());
    Play(simulation, {&ann}, 200);
    ASSERT_EQ(ann.callbacks.size(), 1u);
    EXPECT_EQ(ann.Last(Kind::ConnectFailed)[0].As<DisconnectCause>(),
              DisconnectCause::DisconnectByClientTimeout);
    EXPECT_EQ(ann->ConnectionState(), ConnectionState::Disconnected);
}

// Writes take effect for the writer at once, and for everybody else later, in the server's order.
TEST(Client, PropertiesAgreeAfterSimultaneousWrites) {
    Simulation simulation({.delay = 50, .jitter = 20});
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben");
    Gather(simulation, {&ann, &ben});
    const PlayerRef benAtAnn = ann->FindPlayer(2);
    const TableRef table = ben->LocalPlayer()->Properties();

    ben->SetPlayerProperties(ben->LocalPlayer(), {{"mvpCount", 1}, {"team", std::uint8_t(1)}});
    EXPECT_EQ(table->Get("mvpCount", 0), 1);
    ann->SetPlayerProperties(benAtAnn, {{"mvpCount", 2}});
    ben->SetPlayerProperties(ben->LocalPlayer(), {{"mvpCount", 3}, {"team", nullptr}});
    table->Set("health", 100);  // a direct change is not sent
    Play(simulation, {&ann, &ben}, 500);

    EXPECT_EQ(table, ben->LocalPlayer()->Properties());
    EXPECT_EQ(benAtAnn->Properties()->Get("mvpCount", 0), table->Get("mvpCount", 0));
    EXPECT_FALSE(benAtAnn->Properties()->Has("team"));
    EXPECT_FALSE(benAtAnn->Properties()->Has("health"));
    EXPECT_EQ(table->Get("health", 0), 100);
    EXPECT_GE(ben.Count(Kind::PlayerPropertiesChanged), 2) << "the writer gets no callback";
}

TEST(Client, CallsRunEverywhereInTheSameOrderAndBufferedOnesReachLateJoiners) {
    Simulation simulation({.delay = 50, .jitter = 30});
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben"), cid(simulation, "cid");
    Gather(simulation, {&ann, &ben});
    TestPlayer::Object* bomb = ann.MakeForRoom("BombManager", {5});
    ASSERT_TRUE(bomb);
    EXPECT_EQ(ann.Make("unknown"), nullptr);
    Play(simulation, {&ann, &ben}, 300);
    for (int i = 0; i < 20; ++i) {
        ann->Call(*bomb, "Plant", {i}, true);
        ben->Call(*ben.Find(bomb->ViewId()), "Defuse", {i, ben->LocalPlayer()}, i % 2 == 0);
        EXPECT_TRUE(i > 0 || bomb->calls.empty()) << "the call ran before the server put it in order";
        Play(simulation, {&ann, &ben}, 10);
    }
    Play(simulation, {&ann, &ben}, 300);
    const std::vector<std::string> calls = bomb->calls;
    ASSERT_EQ(calls.size(), 40u);
    EXPECT_EQ(ben.Find(bomb->ViewId())->calls, calls);
    EXPECT_EQ(bomb->infos[0].isReplayed, false);

    ben->LeaveRoom();
    Play(simulation, {&ann, &ben}, 300);
    Gather(simulation, {&cid});
    Play(simulation, {&ann, &cid}, 300);
    TestPlayer::Object* copy = cid.Find(bomb->ViewId());
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->InstantiationData()->at(0).As<std::int32_t>(), 5);
    std::vector<std::string> buffered;
    for (const std::string& call : calls) {
        if (call.starts_with("Plant") || std::stoi(call.substr(call.find('[') + 1)) % 2 == 0)
            buffered.push_back(Engine::Replace(call, "player 2", "null"));  // Ben has left
    }
    EXPECT_EQ(copy->calls, buffered);
    for (const MessageInfo& info : copy->infos) {
        EXPECT_TRUE(info.isReplayed && info.isFromBeforeJoin);
        EXPECT_EQ(info.sender != nullptr, info.senderActorNumber == 1);
    }

    ann->RemoveBufferedCalls(*bomb);
    ann->Destroy(*bomb);
    EXPECT_EQ(bomb->ViewId(), 0);
    EXPECT_EQ(bomb->InstantiationData(), nullptr);
    Play(simulation, {&ann, &cid}, 300);
    EXPECT_EQ(cid.objectsInUse, 0);
}

// The match loads its scene while the queue is off.
TEST(Client, AStoppedMessageQueueHoldsBackEventsButNotAnswers) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben"), cid(simulation, "cid");
    Gather(simulation, {&ann});
    TestPlayer::Object* radar = ann.MakeForRoom("RadarManager");
    ann->Call(*radar, "Report", {1}, true);
    TestPlayer::Object* body = ann.Make("Tr_desert");
    body->SetStreaming(true);
    Play(simulation, {&ann}, 100);

    ben.onCallback = [&](Kind kind) {
        if (kind == Kind::RoomJoined) ben->SetMessageQueueRunning(false);
    };
    Gather(simulation, {&ben});
    ann->SetRoomProperties({{"state", std::uint8_t(4)}});
    Play(simulation, {&ann, &ben}, 1100);
    Gather(simulation, {&cid});
    Play(simulation, {&ann, &ben, &cid}, 1100);
    EXPECT_EQ(ben.callbacks.back().first, Kind::RoomJoined);
    EXPECT_EQ(ben.objectsInUse, 0);
    EXPECT_TRUE(ben->HasWaitingEvents());
    EXPECT_EQ(ben->CurrentRoom()->players.size(), 2u);
    EXPECT_EQ(ben->PlayerCount(), 3) << "the player count has stopped";

    ben->SetMessageQueueRunning(true);
    ben->Update();
    EXPECT_FALSE(ben->HasWaitingEvents());
    EXPECT_EQ(ben.Find(radar->ViewId())->calls, radar->calls);
    EXPECT_EQ(ben.Find(body->ViewId())->items, std::vector{body->written})
        << "more than the newest item was kept";
    EXPECT_EQ(ben.State(), ann.State());
}

// The player who created the room may need much longer to load the match.
TEST(Client, PlayersWhoHaveLoadedTheMatchDoNotWaitForASlowMaster) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben");
    Gather(simulation, {&ann, &ben});
    for (TestPlayer* player : {&ann, &ben}) player->client.SetMessageQueueRunning(false);
    Play(simulation, {&ann, &ben}, 10'000);
    EXPECT_TRUE(ann->IsMaster());
    ben->SetMessageQueueRunning(true);
    Play(simulation, {&ann, &ben}, 1500);
    EXPECT_TRUE(ben->IsMaster());
    ann->SetMessageQueueRunning(true);
    Play(simulation, {&ann, &ben}, 50);
    EXPECT_FALSE(ann->IsMaster());
}

// Players who were in the room have refused the call themselves. Late joiners cannot judge it.
TEST(Client, LateJoinersGetNoRefusedCalls) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben"), cid(simulation, "cid"), dan(simulation, "dan");
    Gather(simulation, {&ann, &ben});
    TestPlayer::Object* bomb = ann.MakeForRoom("BombManager");
    for (int i = 0; i < 3; ++i) ann->Call(*bomb, "Plant", {i}, true);
    Play(simulation, {&ann, &ben}, 300);

    cid.onCallback = [&](Kind kind) {
        if (kind == Kind::RoomJoined) cid->SetMessageQueueRunning(false);
    };
    Gather(simulation, {&cid});
    ann->RemoveBufferedCall(bomb->infos[1]);
    ben->RemoveBufferedCall(ben.Find(bomb->ViewId())->infos[0]);  // Ben is not the master
    Play(simulation, {&ann, &ben, &cid}, 300);
    Gather(simulation, {&dan});
    cid->SetMessageQueueRunning(true);
    Play(simulation, {&ann, &ben, &cid, &dan}, 300);
    const std::vector<std::string> others{bomb->calls[0], bomb->calls[2]};
    EXPECT_EQ(dan.Find(bomb->ViewId())->calls, others);
    EXPECT_EQ(cid.Find(bomb->ViewId())->calls, others)
        << "a player who was still loading got the refused call";
}

// Players who reconnect while loading cannot judge calls from before they joined.
TEST(Client, PlayersWhoLoseTheConnectionWhileLoadingGetNoRefusedCalls) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben");
    Gather(simulation, {&ann});
    TestPlayer::Object* bomb = ann.MakeForRoom("BombManager");
    for (int i = 0; i < 2; ++i) ann->Call(*bomb, "Plant", {i}, true);
    Play(simulation, {&ann}, 300);
    ben.onCallback = [&](Kind kind) {
        if (kind == Kind::RoomJoined) ben->SetMessageQueueRunning(false);
    };
    Gather(simulation, {&ben});
    ben.line->Unplug();
    ann->RemoveBufferedCall(bomb->infos[0]);
    Play(simulation, {&ann, &ben}, SilenceLimit + 100);
    ben.line->Plug();
    ASSERT_TRUE(ben->ReconnectAndRejoin());
    Play(simulation, {&ann, &ben}, 300);
    ben->SetMessageQueueRunning(true);
    Play(simulation, {&ann, &ben}, 300);
    EXPECT_EQ(ben.Find(bomb->ViewId())->calls, std::vector{bomb->calls[1]});
}

TEST(Client, TheNextMasterRemovesRefusedCalls) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben"), cid(simulation, "cid"), dan(simulation, "dan");
    Gather(simulation, {&ann, &ben, &cid});
    TestPlayer::Object* body = ben.Make("Tr_desert");
    Play(simulation, {&ann, &ben, &cid}, 300);
    constexpr int count = 300;
    for (int i = 0; i < count; ++i) cid->Call(*cid.Find(body->ViewId()), "Hit", {i}, true);
    PlayUntil(simulation, {&ann, &ben, &cid}, [&] { return body->infos.size() == count; });
    for (const MessageInfo& info : body->infos) ben->RemoveBufferedCall(info);
    ann->LeaveRoom();
    Play(simulation, {&ann, &ben, &cid}, 1000);
    Gather(simulation, {&dan});
    Play(simulation, {&ben, &cid, &dan}, 300);
    EXPECT_EQ(dan.Find(body->ViewId())->calls, std::vector<std::string>());
}

TEST(Client, StreamsReachTheirGroupInOrder) {
    Simulation simulation({.delay = 60, .jitter = 50, .loss = 0.05});
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben"), cid(simulation, "cid");
    Gather(simulation, {&ann, &ben, &cid});
    TestPlayer::Object* voice = ann.Make("VoiceAvatar", {}, 46);
    TestPlayer::Object* body = ann.Make("Ct_city");
    Play(simulation, {&ann, &ben, &cid}, 500);
    EXPECT_TRUE(voice->SetGroup(45));
    EXPECT_FALSE(ben.Find(voice->ViewId())->SetGroup(46))
        << "a player changed the group of somebody else's object";
    EXPECT_FALSE(body->SetGroup(45)) << "an object for everybody was moved to a group";
    voice->SetStreaming(true);
    body->SetStreaming(true);
    ben->ChangeGroups({}, {45});
    cid->ChangeGroups({45, 46}, {});
    Play(simulation, {&ann, &ben, &cid}, 10000);

    EXPECT_NEAR(voice->written, 150, 2) << "not 15 items a second";
    const std::vector<std::int32_t>& heard = ben.Find(voice->ViewId())->items;
    EXPECT_GT(heard.size(), 90u);
    EXPECT_TRUE(std::ranges::is_sorted(heard));
    EXPECT_TRUE(cid.Find(voice->ViewId())->items.empty());
    EXPECT_GT(cid.Find(body->ViewId())->items.size(), 90u);
    EXPECT_TRUE(body->items.empty()) << "the owner received its own stream";
}

// The room's properties drive the match: a player who missed a change could miss a round.
TEST(Client, AFormerMasterGetsAllChangesOfTheNextOne) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben");
    Gather(simulation, {&ann, &ben});
    ann.line->Unplug();
    ann->SetRoomProperties({{"state", 1}});  // arrives too late
    Play(simulation, {&ann, &ben}, SilenceLimit + 100);
    for (const int state : {1, 2, 3}) ben->SetRoomProperties({{"state", state}});
    Play(simulation, {&ann, &ben}, 100);

    std::string heard;
    ann.onCallback = [&](Kind kind) {
        if (kind == Kind::RoomPropertiesChanged)
            heard += std::to_string(ann->CurrentRoom()->properties->Get("state", 0));
    };
    ann.line->Plug();
    EXPECT_TRUE(ann->ReconnectAndRejoin());
    Play(simulation, {&ann, &ben}, 1000);
    EXPECT_TRUE(heard.starts_with("123")) << heard;
}

// A lost connection is only noticed after a few seconds. Until then, the client must not consider the
// others silent.
TEST(Client, NoticesASilentServerBeforeTheConnectionIsLost) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben");
    Gather(simulation, {&ann, &ben});
    Play(simulation, {&ann, &ben}, 5000);
    EXPECT_TRUE(ann->IsServerResponding());
    ann.line->Unplug();
    Play(simulation, {&ann, &ben}, 3000);
    EXPECT_TRUE(ann->InRoom());
    EXPECT_FALSE(ann->IsServerResponding());
    EXPECT_TRUE(ben->IsServerResponding());
}

// The master loses the connection. The others continue with a new master, and the former one returns to the
// same room as an ordinary player, whatever that player did before noticing the loss.
TEST(Client, AReturningPlayerSeesTheRoomAsItIsNow) {
    Simulation simulation({.delay = 50, .jitter = 20, .loss = 0.05});
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben");
    Gather(simulation, {&ann, &ben});
    TestPlayer::Object* drops = ann.MakeForRoom("WeaponDropManager");
    TestPlayer::Object* radar = ann.MakeForRoom("RadarManager");
    TestPlayer::Object* body = ann.Make("Tr_desert");
    ann->SetRoomProperties({{"round", 1}, {"state", 3}});
    Play(simulation, {&ann, &ben}, 500);
    TestPlayer::Object* benBody = ben.Make("Ct_desert");
    Play(simulation, {&ann, &ben}, 500);

    ann.line->Unplug();
    // Ann does not know yet that she has lost the connection.
    ann->SetRoomProperties({{"round", 2}, {"extra", true}});
    ann->Destroy(*radar);
    ann.MakeForRoom("BombManager");
    ann->Call(*drops, "Drop", {1}, true);
    ann->Call(*ann.Find(benBody->ViewId()), "Hit", {99}, true);
    ann->SetPlayerProperties(ann->LocalPlayer(), {{"kills", 5}});
    Play(simulation, {&ann, &ben}, SilenceLimit + 100);
    EXPECT_EQ(ann.callbacks.back().first, Kind::Disconnected);
    EXPECT_EQ(ann.callbacks[ann.callbacks.size() - 2].first, Kind::ConnectionFailed);
    EXPECT_EQ(ann.Last(Kind::ConnectionFailed)[0].As<DisconnectCause>(),
              DisconnectCause::InternalReceiveException);
    EXPECT_FALSE(ann->IsMaster());
    EXPECT_EQ(ben.Last(Kind::MasterClientSwitched)[0].As<PlayerRef>(), ben->LocalPlayer());
    EXPECT_TRUE(ben.Last(Kind::PlayerActivityChanged)[0].As<PlayerRef>()->IsInactive());
    EXPECT_TRUE(ben.Find(body->ViewId())->IsMine())
        << "the master does not control the objects of a disconnected player";
    ben->SetRoomProperties({{"round", 7}});
    ben->Call(*ben.Find(drops->ViewId()), "Take", {1}, true);
    ann->Call(*body, "Die", {}, false);
    Play(simulation, {&ann, &ben}, 1000);

    ann.line->Plug();
    EXPECT_TRUE(ann->ReconnectAndRejoin());
    Play(simulation, {&ann, &ben}, 3000);
    ASSERT_TRUE(ann->InRoom());
    EXPECT_FALSE(ann->IsMaster());
    EXPECT_FALSE(ben.Has(Kind::PlayerLeft));
    EXPECT_EQ(ann.State(), ben.State());
    EXPECT_EQ(ann.Find(body->ViewId()), body) << "the object was instantiated a second time";
    EXPECT_EQ(ann->CurrentRoom()->properties->Get("round", 0), 7);
    EXPECT_TRUE(ann.Find(radar->ViewId()) || ben.State().find("RadarManager") != std::string::npos);
    EXPECT_EQ(ann.callLog, ben.callLog);
    ASSERT_EQ(drops->calls.size(), 2u);
    EXPECT_TRUE(drops->infos[0].isReplayed && !drops->infos[0].isFromBeforeJoin)
        << "a missed call was taken for one from before the join";
    EXPECT_EQ(ben.Find(body->ViewId())->calls.size(), 1u) << "a call on the player's own object was lost";
    EXPECT_TRUE(benBody->calls.empty()) << "a hit landed long after the shot";
}

TEST(Client, WhenAPlayerLeavesTheMasterChangesFirstAndTheObjectsDisappearLast) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben");
    Gather(simulation, {&ann, &ben});
    const std::int32_t body = ann.Make("Tr_desert")->ViewId();
    Play(simulation, {&ann, &ben}, 50);
    ben.callbacks.clear();
    ben.onCallback = [&](Kind) {
        EXPECT_TRUE(ben.Find(body));
        EXPECT_TRUE(ben->IsMaster());
        EXPECT_EQ(ben->CurrentRoom()->players.size(), 1u);
    };
    ann->LeaveRoom();
    Play(simulation, {&ann, &ben}, 50);
    ASSERT_EQ(ben.callbacks.size(), 2u);
    EXPECT_EQ(ben.callbacks[0].first, Kind::MasterClientSwitched);
    EXPECT_EQ(ben.callbacks[1].first, Kind::PlayerLeft);
    EXPECT_EQ(ben.objectsInUse, 0);
}

TEST(Client, KickedPlayersCannotReturn) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben");
    Gather(simulation, {&ann, &ben});
    EXPECT_FALSE(ben->CloseConnection(ben->FindPlayer(1)));
    EXPECT_TRUE(ann->CloseConnection(ann->FindPlayer(2)));
    Play(simulation, {&ann, &ben}, 50);
    EXPECT_EQ(ben.Last(Kind::ConnectionFailed)[0].As<DisconnectCause>(),
              DisconnectCause::DisconnectByServerLogic);
    EXPECT_EQ(ben.callbacks.back().first, Kind::Disconnected);
    EXPECT_TRUE(ben->WasKicked());
    EXPECT_TRUE(ann.Has(Kind::PlayerLeft));

    EXPECT_TRUE(ben->ReconnectAndRejoin());
    Play(simulation, {&ann, &ben}, 50);
    EXPECT_EQ(ben.Last(Kind::JoinRoomFailed)[0].As<std::int16_t>(), 32748);
    EXPECT_TRUE(ben->IsConnected());
    EXPECT_FALSE(ben->InRoom());
    ben->Disconnect();
    Play(simulation, {&ben}, 50);
    EXPECT_FALSE(ben->ReconnectAndRejoin()) << "there is still a room to return to";

    ben.callbacks.clear();
    Connect(simulation, ben);
    EXPECT_TRUE(ben->CreateRoom("another", {}, {}));
    Play(simulation, {&ben}, 50);
    EXPECT_TRUE(ben->LeaveRoom());
    Play(simulation, {&ben}, 50);
    EXPECT_FALSE(ben->WasKicked()) << "the kick is still reported after joining another room";

    EXPECT_TRUE(ann->CloseConnection(ann->LocalPlayer())) << "the master could not kick itself";
    Play(simulation, {&ann}, 50);
    EXPECT_TRUE(ann->ReconnectAndRejoin());
    Play(simulation, {&ann}, 50);
    EXPECT_TRUE(ann.Has(Kind::JoinRoomFailed));
}

// A player who keeps playing against frozen opponents must not hit them once the network is back.
TEST(Client, HitsThatArriveLateAreDropped) {
    Simulation simulation({.delay = 100});
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben");
    Gather(simulation, {&ann, &ben});
    TestPlayer::Object* benBody = ben.Make("Ct_desert");
    TestPlayer::Object* annBody = ann.Make("Tr_desert");
    Play(simulation, {&ann, &ben}, 300);
    const auto shoot = [&](int delay) {
        simulation.network.delay = delay;
        ann->Call(*ann.Find(benBody->ViewId()), "Hit", {delay}, true);
        ann->Call(*annBody, "Reload", {delay});
        simulation.network.delay = 100;
        Play(simulation, {&ann, &ben}, 3000);
    };
    shoot(900);
    shoot(2000);
    EXPECT_EQ(benBody->calls.size(), 1u);
    EXPECT_EQ(annBody->calls.size(), 2u) << "a call on the player's own object was dropped";
}

// The last match's scene still exists when the next room is entered; its objects are destroyed with it.
TEST(Client, TheNextRoomStartsEmpty) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann");
    Gather(simulation, {&ann});
    TestPlayer::Object* body = ann.Make("Tr_desert", {1});
    ann->SetPlayerProperties(ann->LocalPlayer(), {{"kills", 3}});
    const TableRef table = ann->LocalPlayer()->Properties();
    ann->LeaveRoom();
    Play(simulation, {&ann}, 50);
    EXPECT_EQ(table->Get("kills", 0), 3);
    EXPECT_NE(body->ViewId(), 0);
    EXPECT_EQ(ann->CurrentRoom(), nullptr);

    ASSERT_TRUE(ann->CreateRoom("next", {}, {}));
    Play(simulation, {&ann}, 50);
    EXPECT_EQ(ann->LocalPlayer()->Properties(), table);
    EXPECT_TRUE(table->IsEmpty());
    EXPECT_EQ(body->ViewId(), 0);
    EXPECT_EQ(ann.objectsInUse, 1) << "the pool was asked to take the object back";
}

// Otherwise, the client would take an empty room for one with players, and consider its messages there
// delivered.
TEST(Client, ALateAnswerAboutTheLastRoomDoesNotAffectTheNext) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben");
    Gather(simulation, {&ann, &ben});
    simulation.network.delay = 900;
    Play(simulation, {&ann, &ben}, 2500);
    const int roundTrip = ann->RoundTripTime();
    PlayUntil(simulation, {&ann, &ben}, [&] { return ann->RoundTripTime() != roundTrip; });
    Play(simulation, {&ann, &ben}, 150);  // one answer has arrived, and the next one is in transit
    simulation.network.delay = 0;
    ann->LeaveRoom();
    PlayUntil(simulation, {&ann}, [&] { return ann->CreateRoom("next", {}, {}); });
    PlayUntil(simulation, {&ann}, [&] { return ann->InRoom(); });
    simulation.Run(1500, [&] {
        ann->Update();
        ASSERT_EQ(ann->PlayerCount(), 1);
    });
}

TEST(Client, AGeneratedUserIdLastsAsLongAsThePlace) {
    Simulation simulation;
    TestPlayer ann(simulation, "");
    Gather(simulation, {&ann});
    const std::string id = ann->LocalPlayer()->UserId();
    EXPECT_EQ(id.size(), 36u);
    ann->Disconnect();
    Play(simulation, {&ann}, 50);
    ann->ReconnectAndRejoin();
    Play(simulation, {&ann}, 50);
    ASSERT_TRUE(ann->InRoom());
    EXPECT_EQ(ann->LocalPlayer()->UserId(), id);
}

// The end of a match shows everybody who played, including players who have left.
TEST(Client, PlayersCanBeRestoredFromATable) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann");
    Gather(simulation, {&ann});
    ann->SetPlayerProperties(ann->LocalPlayer(), {{"kills", 3}});
    const Player kept(7, false, ann->LocalPlayer()->AllProperties());
    EXPECT_EQ(kept.Name(), "Player ann");
    EXPECT_EQ(kept.UserId(), "ann");
    EXPECT_EQ(kept.Properties()->Get("kills", 0), 3);
}

// A player's body never has the same id in two successive lives.
TEST(Client, ViewIdsAreNotReusedAtOnce) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann");
    Gather(simulation, {&ann});
    std::int32_t last = 0;
    for (int life = 0; life < 1005; ++life) {
        TestPlayer::Object* body = ann.Make("Tr_desert");
        ASSERT_TRUE(body);
        ASSERT_NE(body->ViewId(), last);
        ASSERT_EQ(body->ViewId() / MaxViewIds, 1);
        last = body->ViewId();
        ann->Destroy(*body);
        Play(simulation, {&ann}, 20);
    }
    EXPECT_EQ(last, 1000 + 1005 - 999);
}

TEST(Client, TheServerClockNeverRunsBackwards) {
    Simulation simulation({.delay = 100, .jitter = 80});
    TestPlayer ann(simulation, "ann");
    Gather(simulation, {&ann});
    std::uint64_t last = ann->ServerTimestamp();
    simulation.Run(30000, [&] {
        ann->Update();
        ASSERT_GE(ann->ServerTimestamp(), last);
        last = ann->ServerTimestamp();
    });
    EXPECT_NEAR(double(last), double(simulation.now), 60);
    EXPECT_NEAR(ann->RoundTripTime(), 200, 80);
}

// Room events contain only the lower half of the time. With that alone, a bomb planted before the overflow
// would never go off.
TEST(Client, TheServerClockSurvivesAnOverflowOfItsLowerHalf) {
    constexpr Milliseconds full = Milliseconds(1) << 32;
    Simulation simulation({.delay = 20});
    simulation.now = full - 1000;
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben");
    Gather(simulation, {&ann});
    const std::int32_t object = ann.MakeForRoom("bomb")->ViewId();
    ann->Call(*ann.Find(object), "Plant", {}, true);
    Play(simulation, {&ann}, 2000);
    EXPECT_NEAR(double(ann->ServerTimestamp()), double(simulation.now), 20);
    Gather(simulation, {&ben});
    ann->Call(*ann.Find(object), "Explode", {});
    Play(simulation, {&ann, &ben}, 100);
    for (TestPlayer* const player : {&ann, &ben}) {
        const auto& calls = player->Find(object)->infos;
        ASSERT_EQ(calls.size(), 2u);
        EXPECT_LT(calls[0].timestamp, full);
        EXPECT_NEAR(double(calls[1].timestamp), double(simulation.now), 100);
    }
}

// Otherwise the server would drop the player's hits as too late until the clock has caught up, after almost a
// minute.
TEST(Client, TheServerClockIsCorrectRightAfterTheDeviceHasSlept) {
    ServerClock clock;
    std::uint32_t now = 0;  // on a device whose clock stops during sleep
    const auto ask = [&](std::uint32_t serverTime, std::uint32_t travel) {
        clock.AddAnswer(now, serverTime + travel, now + 2 * travel);
        now += 1000;
        clock.Adjust(now, true);
        return clock.Time(now) - serverTime;
    };
    for (std::uint32_t time = 0; time < 10'000; time += 1000) EXPECT_EQ(ask(50'000 + time, 20), 1000u);
    EXPECT_EQ(ask(65'000, 150), 1000u) << "the clock is wrong after 5 s of sleep";
    EXPECT_NEAR(ask(66'000, 20), 1000, 20);
}

// Rounds and fuses are timed with this clock: it must not jump when a player reconnects.
TEST(Client, TheServerClockContinuesDuringAReconnect) {
    Simulation simulation({.delay = 100, .loss = 0.3});
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben");
    Gather(simulation, {&ann, &ben});
    Play(simulation, {&ann, &ben}, 5000);
    std::uint64_t last = ann->ServerTimestamp();
    int returns = 0;
    const auto play = [&](int ms) {
        simulation.Run(ms, [&] {
            ann->Update(), ben->Update();
            if (ann->ReconnectAndRejoin()) ++returns;
            ASSERT_GE(ann->ServerTimestamp(), last);
            last = ann->ServerTimestamp();
            ASSERT_NEAR(double(last), double(simulation.now), 20);
        });
    };
    for (int i = 0; i < 20; ++i) {
        ann.line->Unplug();
        ann.line->Plug();
        play(SilenceLimit + 5000);
        ASSERT_TRUE(ann->InRoom());
    }
    EXPECT_GE(returns, 20);
}

TEST(Client, SendingTooMuchOrInvalidDataThrowsAndChangesNothing) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann");
    Gather(simulation, {&ann});
    TestPlayer::Object* body = ann.Make("Tr_desert");
    const Engine::Bytes much(MaxMessageSize);
    EXPECT_THROW(ann->SetRoomProperties({{"much", much}}), Engine::ArgumentError);
    EXPECT_FALSE(ann->CurrentRoom()->properties->Has("much"));
    EXPECT_THROW(ann->Call(*body, "Hit", {much}), Engine::ArgumentError);
    EXPECT_THROW(ann.Make("Tr_desert", {much}), Engine::ArgumentError);
    EXPECT_THROW(ann->Instantiate("Tr_desert", {0, std::nanf(""), 0}, {}), Engine::ArgumentError);
    Play(simulation, {&ann}, 50);
    EXPECT_TRUE(ann->InRoom());
    EXPECT_EQ(ann.objectsInUse, 1);
}

// Otherwise the others would have an object that nobody moves or destroys.
TEST(Client, AnObjectThatCannotBeCreatedHereExistsNowhere) {
    struct BrokenPool : ObjectPool {
        View* Instantiate(const std::string&, const Engine::Vector3&, const Engine::Quaternion&) override {
            throw Engine::InvalidOperationError("a part of the object is missing");
        }
        void Destroy(View&) override {}
    } pool;
    Simulation simulation;
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben");
    Gather(simulation, {&ann, &ben});
    ann->SetObjectPool(&pool);
    EXPECT_EQ(ann.Make("Tr_desert"), nullptr);
    Play(simulation, {&ann, &ben}, 50);
    EXPECT_EQ(ben.objectsInUse, 0);
}

TEST(Client, AnErrorInACallbackDoesNotStopTheNextOnes) {
    Simulation simulation;
    TestPlayer ann(simulation, "ann");
    Gather(simulation, {&ann});
    ann.onCallback = [](Kind) { throw Engine::InvalidOperationError("a bug in the game"); };
    ann->SetPlayerProperties(ann->LocalPlayer(), {{"a", 1}});
    ann->SetPlayerProperties(ann->LocalPlayer(), {{"a", 2}});
    Play(simulation, {&ann}, 50);
    EXPECT_EQ(ann.Count(Kind::PlayerPropertiesChanged), 2);
}

}  // namespace

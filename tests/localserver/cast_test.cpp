/*
 * Drives a test server through its own request paths and a clock that the tests move forward, then
 * checks what the neighbours, users with ids above 900'000, have done in the meantime. A test
 * first sets with `SetBeginning` what new players start with, then creates them, acts for them and
 * lets time pass. It reads the outcome through `Saved`, which looks at user 1 unless given another
 * id, or through `WithState`. The tests in the second half share a fixture whose player counts as
 * playing only during `Play`, so they can tell hours away from minutes of play.
 */
#include "localserver/cast/deeds.h"
#include "localserver/core/world.h"
#include "localserver/equipment/furniture.h"
#include "localserver/groups/crews.h"
#include "localserver/heroes/heroes.h"
#include "localserver/players/profiles.h"
#include "localserver/realm/attacks.h"
#include "localserver/realm/consolation.h"
#include "localserver/realm/fights.h"
#include "localserver/realm/marches.h"
#include "localserver/realm/shields.h"
#include "localserver/story/conversations.h"
#include "localserver/timers/timer_help.h"
#include "runtime/clock.h"
#include "runtime/format.h"
#include "runtime/json.h"
#include "tests/localserver/test_server.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

// User ids of the neighbours that several tests act for or expect. Some tests also spell these ids
// out, in saved paths such as "followed.900001.is_follower" and in plain numbers such as 900008,
// so a changed id has to be changed there too.
constexpr int hazel = 900'001, basil = 900'005, aspen = 900'008, bramble = 900'011;

TEST(LocalServerCast, TwelveNeighboursAndThreeCrewsExistFromTheFirstStart) {
    TestServer server;
    server.WithState([](State& state) {
        EXPECT_EQ(state.Ids("players").size(), 12);
        int housed = 0;
        for (const int crewId : {1, 2, 3}) {
            const Value& card = state.Document("crews", crewId)["group"];
            const int memberCount = static_cast<int>(MembersOf(state, crewId).size());
            EXPECT_EQ(card.Get("member_count"), memberCount);
            // An empty `Value` stands for a field that isn't there. Crews 1 and 2 must therefore
            // have no limit on their card, while the limit of crew 3 must equal its present number
            // of members.
            EXPECT_EQ(card.Get("member_limit"), crewId == 3 ? Value(memberCount) : Value()) << "only the third is full";
            housed += memberCount;
        }
        // As long as nobody is counted in two crews, this leaves two of the twelve without one.
        // Other tests need such neighbours, for example to apply to a crew that a player founds.
        EXPECT_EQ(housed, 10);
        for (const Player& neighbour : AllNeighbours(state)) {
            EXPECT_NO_THROW(World::RequireRow("items", neighbour["user"].Get("avatar_id").As<int>()));
            for (const auto& [type, hero] : neighbour.Rows("user_heroes")) {
                // Only an active hero needs a post that is one of the neighbour's own lands. The
                // post of an inactive hero isn't looked at.
                if (hero.Get("active") == Value(true))
                    EXPECT_FALSE(neighbour.Row("user_lands", hero.Get("post_id").As<int>()).IsNull()) << neighbour.Id();
            }
        }
    });
}

TEST(LocalServerCast, ACrewmateAnswersARequestForHelpUnlessTheWorldIsQuiet) {
    // The quiet world is the control: the same steps must lead to no help there. Each round has
    // its own clock and server, so nothing carries over from the first to the second.
    for (const bool isQuiet : {false, true}) {
        const ManualClock clock;
        TestServer server({.isQuiet = isQuiet});
        const TestPlayer player = server.CreatePlayer();
        server.WithState([&](State& state) { JoinCrewAs(Player(state, player.userId), 1, CrewRole::Member); });
        server.Perform(player.userId, "game/city/start_building_construction/",
                       {{"land_id", 1}, {"building_id", 1}, {"building_level", 2}});
        server.Post("game/timer/request_timer_helps/", {{"timer_type", 1}, {"scope_id", 1}}, player.accessToken);
        const auto helpers = [&] {
            const Value requests =
                Json::Parse(server.Post("game/timer/get_timer_help_requests/", {}, player.accessToken).body);
            return requests.Get("timer_help_requests").Get("1_1_1").Get("helper_user_ids");
        };
        // The request exists from the start with an empty list of helpers. This tells it apart
        // from a request that is gone, for which the lookup gives an empty `Value`.
        EXPECT_EQ(helpers(), ListRef());
        server.AdvanceClock(TimeSpan::FromSeconds(5));
        // The lively world isn't expected to show a list with one helper. One help completes the
        // timer, and the whole request disappears with it. In the quiet world the empty list is
        // still there.
        EXPECT_EQ(helpers(), isQuiet ? Value(ListRef()) : Value()) << "a single help finishes it";
    }
}

TEST(LocalServerCast, NeighboursBefriendAnswerAdmitAndApply) {
    const ManualClock clock;
    TestServer server({.isQuiet = false});
    server.SetBeginning({.livingRoom = 2});
    const TestPlayer player = server.CreatePlayer();
    const auto call = [&](std::string_view path, const DictionaryRef& parameters) {
        server.Post(path, parameters, player.accessToken);
        // The neighbours answer after a delay, not within the request. Six seconds after each call
        // let the answer arrive before the next line checks it.
        server.AdvanceClock(TimeSpan::FromSeconds(6));
    };
    call("game/relationship/add_relationship/", {{"other_user_id", hazel}});
    EXPECT_EQ(server.Saved("followed.900001.is_follower"), true);
    call("game/private_message/send_private_message/", {{"to_user_id", hazel}, {"message", "Hello!"}});
    EXPECT_EQ(server.Saved("private_message_unread_count"), 1);
    call("game/group/request_join/", {{"group_id", 2}});
    EXPECT_EQ(server.Saved("group_info.role"), 3);
    // Admission and the welcome are separate steps, so the crew gets six more seconds to write.
    // The player has written nothing there, so the one message in the chat is from a neighbour.
    server.AdvanceClock(TimeSpan::FromSeconds(6));
    server.WithState(
        [](State& state) { EXPECT_EQ(state.Document("chats", "crew-2")["group_chat"].AsList().Count(), 1); });
    call("game/group/leave_group/", {{"group_id", 2}});
    server.FoundCrew(player);
    server.AdvanceClock(TimeSpan::FromSeconds(6));
    // Nobody has been invited yet, so the one crewmate has applied unasked. It is Bramble, who is
    // made to leave again below so that the invitation has somebody without a crew to go to.
    server.WithState([&](State& state) { EXPECT_EQ(CrewmatesOf({state, player.userId}).size(), 1); });
    const Value crewId = server.Saved("group_info.group_id");
    server.Perform(bramble, "game/group/leave_group/", {{"group_id", crewId}});
    for (const int invited : {bramble, hazel})
        call("game/group/send_invite/", {{"group_id", crewId}, {"to_user_id", invited}});
    // Bramble has no crew and accepts. Hazel belongs to one, so her invitation has to be gone
    // without her having joined. The unread messages rise from 1 to 2, so exactly one has come
    // since her first reply.
    EXPECT_EQ(server.Saved("group_info.group_id", bramble), crewId);
    EXPECT_EQ(server.Saved("group_invite_count", hazel), 0);
    EXPECT_EQ(server.Saved("private_message_unread_count"), 2);
}

TEST(LocalServerCast, EveryPlayerHasTheParcelAndTheHireThatTheyHearOf) {
    const ManualClock clock;
    TestServer server({.isQuiet = false});
    server.SetBeginning({.livingRoom = 3});
    // All three players share one server and one Basil. What the first of them gets must not use
    // up the parcel or the hire for the other two.
    for (int players = 0; players < 3; ++players) {
        const TestPlayer player = server.CreatePlayer();
        for (const int conversation : {918, 919}) {
            server.WithState([&](State& state) { OfferConversation({state, player.userId}, conversation); });
            server.Post("game/conversation/complete_conversation/", {{"conversation_id", conversation}},
                        player.accessToken);
        }
        // Handles what is already due without moving the clock, so the parcel and the hire have to
        // follow the conversations at once.
        server.RunDueEvents();
        EXPECT_EQ(server.Saved("num_pending_gifts", player.userId), 1);
        EXPECT_EQ(server.Saved("ally_deals.1.owner_id", player.userId), basil);
    }
}

TEST(LocalServerCast, SomebodyNewToCrewsIsWelcomedWithATreatOnce) {
    const ManualClock clock;
    TestServer server({.isQuiet = false});
    server.SetBeginning({.livingRoom = 2});
    const TestPlayer player = server.CreatePlayer();
    // The second round is the real check: the player joins the same crew again, and the count has
    // to stay at 1 instead of rising to 2.
    for (int time = 0; time < 2; ++time) {
        server.Post("game/group/request_join/", {{"group_id", 1}}, player.accessToken);
        server.AdvanceClock(TimeSpan::FromSeconds(10));
        EXPECT_EQ(server.Saved("user_clan_chests").AsDictionary().Count(), 1);
        server.Post("game/group/leave_group/", {{"group_id", 1}}, player.accessToken);
    }
}

TEST(LocalServerCast, ACrewIsTreatedOnceHoweverManyOfItPlay) {
    const ManualClock clock;
    TestServer server({.isQuiet = false});
    server.SetBeginning({.livingRoom = 2, .crew = 1});
    server.CreatePlayer();
    server.CreatePlayer();
    // Replaces the server's idea of who is playing. The two players just created have the ids 1
    // and 2, and both belong to crew 1. If the treat were handed out once for each playing member,
    // user 1 would end up with two chests.
    server.WithState([](State& state) { state.playingUsers = [] { return std::set{1, 2}; }; });
    server.AdvanceClock(TimeSpan::FromSeconds(220));
    EXPECT_EQ(server.Saved("user_clan_chests").AsDictionary().Count(), 1);
}

TEST(LocalServerCast, HoweverManyOfACrewPlayEachIsHelpedInTurn) {
    const ManualClock clock;
    TestServer server({.isQuiet = false});
    server.SetBeginning({.livingRoom = 4, .crew = 1});
    std::set<int> players;
    while (players.size() < 8)
        players.insert(server.CreatePlayer().userId);
    // The function reads `players` anew at each call. `waiting` below is a separate copy, so
    // crossing somebody off there doesn't stop them from playing.
    server.WithState([&](State& state) { state.playingUsers = [&] { return players; }; });
    std::set<int> waiting = players;
    // Looks once a minute, so a defending march counts only if it is still there at one of the 24
    // looks. For eight players this leaves three minutes each on average.
    for (int minutes = 0; minutes < 24; ++minutes) {
        server.AdvanceClock(TimeSpan::FromSeconds(60));
        server.WithState([&](State& state) {
            for (const DictionaryRef& march : AllObjects(state, marchesKind)) {
                // The id of the destination is compared with user ids directly. This relies on the
                // site of a player's home having the same id as the player.
                if (IntentOf(march) == Intent::Defend)
                    waiting.erase(march.At("destination_site_object_id").As<int>());
            }
        });
    }
    EXPECT_TRUE(waiting.empty());
}

TEST(LocalServerCast, NobodySaysHelloInVainButOneAnswerIsEnoughFromThoseWhoHearIt) {
    const ManualClock clock;
    TestServer server({.isQuiet = false});
    const TestPlayer player = server.CreatePlayer();
    // Says three lines wherever the player lives now, waits for answers, and returns how many
    // messages the named city has in total. The city that is counted needn't be the one that is
    // spoken in.
    const auto linesIn = [&](const char* city) {
        for (int lines = 0; lines < 3; ++lines)
            server.Post("game/message/v2/send_global_message/", {{"message", "Good evening!"}}, player.accessToken);
        server.AdvanceClock(TimeSpan::FromSeconds(5));
        int count = 0;
        server.WithState(
            [&](State& state) { count = ListAt(state.Document("chats", city), "global_messages").Count(); });
        return count;
    };
    // Three lines and one answer make 4, and the second round adds another 4. An answer to each
    // line would give 6 and then 12.
    EXPECT_EQ(linesIn("city-1"), 4);
    EXPECT_EQ(linesIn("city-1"), 8);
    // From here on the player speaks in the second city. The next call counts the first city,
    // which stays at 8, while its three lines go to the second. The last call adds three more, and
    // 6 means that none of them was answered.
    server.WithState([](State& state) { MoveToWorld(state, sitesKind, HomeOf({state, 1}), 2); });
    EXPECT_EQ(linesIn("city-1"), 8);
    EXPECT_EQ(linesIn("city-2"), 6) << "where nobody else lives";
}

TEST(LocalServerCast, CrewmatesComeAlongToAPlayersRally) {
    const ManualClock clock;
    TestServer server({.isQuiet = false});
    server.SetBeginning({.livingRoom = 3, .crew = 1});
    const TestPlayer player = server.CreatePlayer();
    // Merges these rows into what is saved for the player. It has to happen before the march is
    // sent, as the order is given under these conditions.
    server.ChangePlayer(R"({"user_requirements": {"101": {"requirement_id": 101, "level": 1},
                                                  "105": {"requirement_id": 105, "level": 1}}})");
    // Site 3 is a rival that only a rally can fight.
    server.Post("game/world/send_user_reusable_march",
                {{"target_type", 101},
                 {"target_id", 3},
                 {"target_x", 38},
                 {"target_y", 38},
                 {"target_z", 0},
                 {"intent", Intent::RallyPve},
                 {"rally_duration", 60},
                 {"heroes", "[1]"}},
                player.accessToken);
    // Stops one second before the 60 seconds of the rally are over. The crewmates must have
    // arrived by then, but the rally hasn't set out yet, so they are still waiting at its meeting
    // place.
    server.AdvanceClock(TimeSpan::FromSeconds(59));
    server.WithState([](State& state) {
        const auto isWaiting = [](const DictionaryRef& march) {
            // Both conditions are needed: a crewmate who is still on the way to the rally has the
            // same intent but isn't stationed.
            return IntentOf(march) == Intent::JoinPveRally && IsStationed(march);
        };
        EXPECT_EQ(std::ranges::count_if(AllObjects(state, marchesKind), isWaiting), 2);
    });
}

TEST(LocalServerCast, NeighboursLeaveAJobToAPlayerWhoIsOnTheWayThere) {
    const ManualClock clock;
    TestServer server({.isQuiet = false});
    server.SetBeginning({.livingRoom = 2});
    const TestPlayer player = server.CreatePlayer();
    constexpr int olive = 900'006;
    // Site 4 is a job.
    const DictionaryRef order{{"target_type", 102}, {"target_id", 4}, {"target_x", 32},
                              {"target_y", 35},     {"target_z", 0},  {"intent", Intent::Gathering},
                              {"heroes", "[1]"}};
    // The neighbour gets the order first, so it is the player's later order for the same job that
    // makes her turn round. The clock doesn't move in between, so neither of them can have
    // finished it.
    server.Perform(olive, "game/world/send_user_reusable_march", order);
    server.Post("game/world/send_user_reusable_march", order, player.accessToken);
    server.RunDueEvents();
    // This holds for an empty list too, so a march that is already over counts the same as one on
    // its way home.
    server.WithState([](State& state) { EXPECT_TRUE(std::ranges::all_of(MarchesOf({state, olive}), IsReturning)); });
}

TEST(LocalServerCast, ANeighbourPutsUpWhatAPlayerGivesAndThanksWhoeverWillHearIt) {
    const ManualClock clock;
    TestServer server({.isQuiet = false});
    server.SetBeginning({.livingRoom = 3, .crew = 1});
    const TestPlayer player = server.CreatePlayer();
    constexpr int poppy = 900'004, sofa = 1002;
    int64_t pieceId = 0;
    // A piece of furniture is given away as one particular piece, so its instance id has to be
    // known before the gift can name it.
    server.WithState(
        [&](State& state) { pieceId = AddFurniture({state, player.userId}, sofa).At("instance_id").As<int64_t>(); });
    const auto give = [&](const DictionaryRef& gift) {
        // `With` joins the fields that both gifts share with the ones that tell them apart. The
        // second gift has no instance id.
        server.Post("game/gift/send_gift_request/", With({{"to_user_id", poppy}, {"amount", 1}, {"message", ""}}, gift),
                    player.accessToken);
    };
    give({{"reward_type", 4}, {"reward_id", sofa}, {"reward_instance_id", pieceId}});
    server.AdvanceClock(TimeSpan::FromSeconds(15));
    server.WithState([&](State& state) {
        const DictionaryRef pieces = Player(state, poppy).Rows(piecesKey);
        EXPECT_TRUE(std::ranges::any_of(pieces, [](const auto& piece) {
            // Owning the sofa isn't enough: it has to be in a slot, which shows that she has put
            // it up and not merely accepted it.
            return piece.value.Get("equipment_id") == Value(sofa) && IsInSlot(piece.value.AsDictionary());
        }));
    });
    EXPECT_EQ(server.Saved("private_message_unread_count"), 1);

    give({{"reward_type", 3}, {"reward_id", 101}});
    EXPECT_EQ(server.Saved("num_pending_gifts", poppy), 1);
    // The block has to come after the gift and before the clock moves on, or she would have sent
    // her thanks already. She still takes the gift, so nothing is pending, but the unread count
    // stays at 1.
    server.Perform(player.userId, "game/message/v2/set_blocked_user/", {{"blocked_user_id", poppy}, {"blocked", true}});
    server.AdvanceClock(TimeSpan::FromSeconds(15));
    EXPECT_EQ(server.Saved("num_pending_gifts", poppy), 0);
    EXPECT_EQ(server.Saved("private_message_unread_count"), 1);
}

/// Tests how neighbours treat a player with a crew. The player only counts as active while `Play` runs.
class LocalServerCastForDays : public testing::Test {
protected:
    // The created player gets id 1, which is why the tests below use that number. The function for
    // the playing users reads `isPlaying` at each call, so `Play` only has to switch the flag.
    LocalServerCastForDays() {
        server.SetBeginning({.livingRoom = 4, .crew = 1});
        server.CreatePlayer();
        server.WithState(
            [&](State& state) { state.playingUsers = [&] { return isPlaying ? std::set{1} : std::set<int>(); }; });
    }

    /// Plays for this long, and calls `look` every 30 seconds.
    void Play(int minutes, const std::function<void(State&)>& look) {
        isPlaying = true;
        // Two looks make a minute, so `Play(17, look)` looks 34 times over 1020 seconds. What
        // begins and ends between two looks goes unseen.
        for (int looks = 0; looks < 2 * minutes; ++looks) {
            server.AdvanceClock(TimeSpan::FromSeconds(30));
            // Counted before `look` runs, so that `look` sees a time that includes the step just
            // taken.
            secondsPlayed += 30;
            server.WithState(look);
        }
        isPlaying = false;
    }

    // Declared before the server, so it exists before the server starts and outlives it.
    const ManualClock clock;
    TestServer server{{.isQuiet = false}};
    bool isPlaying = false;
    // Grows only within `Play`. Time that a test skips with `AdvanceClock` isn't part of it, which
    // lets a test measure gaps in time played.
    int secondsPlayed = 0;
};

TEST_F(LocalServerCastForDays, CrewmatesAskForHelpAgainAndAgain) {
    HashSet<std::string> requests;
    Play(17, [&](State& state) {
        // Helps with everything open at each look, so that a crewmate's finished request makes
        // room for a new one. The set keeps each key once, so a request that stays open for
        // several looks isn't counted again.
        Perform({state, 1}, "game/timer/send_timer_helps/", {});
        for (const auto& [key, request] : HelpRequestsInCrewOf({state, 1})) {
            if (!request.IsNull())
                requests.Add(key);
        }
    });
    EXPECT_GE(requests.Count(), 4);
}

TEST_F(LocalServerCastForDays, NeighboursStandByTheirCrews) {
    server.ChangePlayer(R"({"user_requirements": {"105": {"requirement_id": 105, "level": 1},
                                                 "923": {"requirement_id": 923, "level": 1}}})");
    HashSet<Intent> seen;
    Play(17, [&](State& state) {
        for (const DictionaryRef& march : AllObjects(state, marchesKind))
            seen.Add(IntentOf(march));
    });
    for (const Intent intent :
         {Intent::Defend, Intent::RallyPve, Intent::JoinPveRally, Intent::RallyPvp, Intent::JoinPvpRally})
        EXPECT_TRUE(seen.Contains(intent)) << static_cast<int>(intent);
}

TEST_F(LocalServerCastForDays, APlayerWhomNobodyCanBeatIsVisitedToo) {
    server.ChangePlayer(R"({"intrusions": 1, "user_requirements": {"923": {"requirement_id": 923, "level": 1}}})");
    server.WithState([](State& state) {
        const Player player(state, 1);
        for (const int hero : {1, 2})
            SetHeroLevel(player, hero, 10);
        // Puts these four neighbours far below the player and checks that none of their heroes
        // would win. Without this the test could pass through an ordinary visit by somebody strong
        // enough.
        for (const int id : {900008, 900009, 900010, 900011}) {
            for (const auto& [type, hero] : Player(state, id).Rows("user_heroes")) {
                SetHeroLevel({state, id}, std::stoi(type), 1);
                ASSERT_FALSE(WouldWin({state, id}, std::stoi(type), player));
            }
        }
    });
    // Stays 0 if nobody comes, so the final check fails for a missing visit as well as for one
    // with too short a march.
    int64_t notice = 0;
    Play(31, [&](State& state) {
        for (const DictionaryRef& march : AllObjects(state, marchesKind)) {
            if (IntentOf(march) == Intent::SoloPvp && DetailOf(march, Detail::TargetUserId) == 1)
                notice = march.At("arrival_time").As<int64_t>() - march.At("departure_time").As<int64_t>();
        }
    });
    EXPECT_GE(notice, 120) << "enough to call everybody home and heal them";
}

TEST_F(LocalServerCastForDays, WhoeverHasTheNextIntruderInTheirCrewIsVisitedByAnother) {
    server.ChangePlayer(R"({"user_requirements": {"923": {"requirement_id": 923, "level": 1}}})");
    server.WithState([](State& state) {
        JoinCrewAs({state, bramble}, 1, CrewRole::Member);
        for (const auto& [type, hero] : Player(state, bramble).Rows("user_heroes"))
            SetHeroLevel({state, bramble}, std::stoi(type), 1);
        // The server tries the possible attackers in a fixed order: first Aspen, then Bramble, then others. Aspen can't
        // attack without active heroes, and Bramble doesn't attack members of the same crew. So another neighbour must
        // come.
        for (const auto& [type, hero] : Player(state, aspen).Rows("user_heroes"))
            hero.AsDictionary()["active"] = false;
        SetHeroLevel({state, 1}, 1, 10);
    });
    // Once true it stays true, so it is enough that a march against user 1 shows up at one of the
    // ten looks.
    bool hasCome = false;
    Play(5, [&](State& state) {
        for (const DictionaryRef& march : AllObjects(state, marchesKind))
            hasCome |= IntentOf(march) == Intent::SoloPvp && DetailOf(march, Detail::TargetUserId) == 1;
    });
    EXPECT_TRUE(hasCome);
}

TEST_F(LocalServerCastForDays, AfterTheFirstVisitTheTalkIsOfHowItWent) {
    // Clears what the last visit and the last talk have left behind, so both calls start alike.
    // With the list of conversations emptied, the first entry read afterwards is one that has come
    // during this minute.
    const auto hear = [&] {
        server.ChangePlayer(R"({"seconds_of_peace": 0, "has_kept_the_door": null, "conversations": [],
                                "user_requirements": {"923": {"requirement_id": 923, "level": 1}}})");
        Play(1, [](State&) {});
        return server.Saved("conversations").AsList()[0].Get("conversation").Get("stages").AsList()[0].ToString();
    };
    server.WithState([](State& state) { SetShield({state, 1}, state.Now() + 3600); });
    EXPECT_THAT(hear(), testing::HasSubstr("Nobody gets past our door!")) << "nor past a sign";
    // Only about a minute of the shield's hour has passed, so the talk changes because of the
    // defeat recorded here and not because the shield has run out.
    server.WithState([](State& state) {
        GiveConsolationTo({state, 1}, DictionaryRef{{"attacker_id", 900008},
                                                    {"attacker_name", "Aspen"},
                                                    {"encounter_loot", ListRef()},
                                                    {"encounter_participants", DictionaryRef()}});
    });
    EXPECT_THAT(hear(), testing::HasSubstr("We lost this time"));
}

TEST_F(LocalServerCastForDays, WhatIsNewWaitsForTheFirstVisitorButNotForOneWhoCannotCome) {
    constexpr const char* drip = "922";
    server.ChangePlayer(R"({"user_requirements": {"923": {"requirement_id": 923, "level": 1}}})");
    // The shield lasts an hour and outlives both spans of play, so no visitor can come. Removing
    // the row makes its conversation one that the player hasn't had yet.
    server.WithState([](State& state) {
        const Player player(state, 1);
        SetShield(player, state.Now() + 3600);
        player.Rows("user_requirements").Remove(drip);
    });
    // After four minutes the news is still held back for the visitor. After eight it has stopped
    // waiting and is told. A missing list counts as empty in both checks.
    Play(4, [](State&) {});
    EXPECT_TRUE(server.Saved("conversations").AsOrDefault<ListRef>().IsEmpty());
    Play(4, [](State&) {});
    EXPECT_EQ(server.Saved("conversations").AsOrDefault<ListRef>().Get(0).Get("conversation").Get("id").ToString(),
              drip);
}

TEST_F(LocalServerCastForDays, EveryFourthIntruderBringsACrew) {
    // Three intrusions are already counted, so the next is the fourth. It has to be a rally
    // against the player, and a visitor who comes alone doesn't satisfy the check.
    server.ChangePlayer(R"({"intrusions": 3, "user_requirements": {"923": {"requirement_id": 923, "level": 1}}})");
    bool hasCome = false;
    Play(31, [&](State& state) {
        for (const DictionaryRef& march : AllObjects(state, marchesKind))
            hasCome |= IntentOf(march) == Intent::RallyPvp && DetailOf(march, Detail::TargetUserId) == 1;
    });
    EXPECT_TRUE(hasCome);
}

TEST_F(LocalServerCastForDays, WhoeverIsTheFirstInTheCityIsOvertakenUnlessFarAhead) {
    const auto leads = [&](int status) {
        // The doubled braces are literal ones for `Format`, and only `{0}` is filled in. For 240
        // the text is {"resources": {"4": {"amount": 240}}}.
        server.ChangePlayer(Format(R"({{"resources": {{"4": {{"amount": {0}}}}}}})", status));
        Play(11, [](State&) {});
        bool isAhead = false;
        server.WithState([&](State& state) { isAhead = StatusOf({state, 1}) > StatusOf({state, 900008}); });
        return isAhead;
    };
    server.ChangePlayer(R"({"user_requirements": {"935": {"requirement_id": 935, "level": 1}}})");
    // Eleven minutes are enough for Aspen to draw level with or pass 240, as a tie doesn't count
    // as being ahead. The second call starts from the status Aspen has reached by then, and 1000
    // is still out of reach.
    EXPECT_FALSE(leads(240));
    EXPECT_TRUE(leads(1000));
}

TEST_F(LocalServerCastForDays, WhoeverComesBackFindsTheWorldTalkingOfSomethingElse) {
    HashSet<std::string> latest;
    for (int visit = 0; visit < 2; ++visit) {
        server.AdvanceClock(TimeSpan::FromHours(12));
        server.WithState([&](State& state) {
            const ListRef remarks = ListAt(state.Document("chats", "cross_global_messages"), "cross_global_messages");
            // `Add` returns false for a text that is already in the set. The first visit can't
            // fail, and the second fails if the newest remark is the same as twelve hours before.
            EXPECT_TRUE(latest.Add(remarks[remarks.Count() - 1].Get("message").AsText()));
        });
    }
}

TEST_F(LocalServerCastForDays, AWeekAroundAPlayerWhoComesTwiceADayIsLivelyAndPeaceful) {
    constexpr int64_t safe = 3'000;
    // Fills up the coins and heals both heroes, as a returning player would. It returns the amount
    // so that the caller's count of coins stays in step with the saved one.
    const auto comeHome = [&] {
        server.ChangePlayer(R"({"resources": {"1": {"amount": 20000}},
                                "user_heroes": {"1": {"health": 200}, "2": {"health": 200}}})");
        return int64_t{20'000};
    };
    HashSet<int> outToday;
    HashSet<int64_t> attacks;
    int64_t coins = comeHome();
    // Starts 1800 seconds in the past so that an attack right at the beginning passes the check of
    // the gap.
    int lastAttack = -1800, defeats = 0;
    bool wasHelped = false;
    const auto look = [&](State& state) {
        for (const DictionaryRef& march : AllObjects(state, marchesKind)) {
            outToday.Add(march.At("owner_user_id").As<int>());
            wasHelped |= IntentOf(march) == Intent::Defend;
            // An attack is seen at several looks while it is under way. Its object id goes into
            // the set once, so the gap and the count apply to attacks and not to looks.
            if (DetailOf(march, Detail::TargetUserId) != 1 || !IsAttack(IntentOf(march)) ||
                !attacks.Add(march.At("object_id").As<int64_t>()))
                continue;
            EXPECT_GE(secondsPlayed - lastAttack, 1800);
            lastAttack = secondsPlayed;
        }
        const auto left = Player(state, 1).Row("resources", 1).Get("amount").As<int64_t>();
        // At most a quarter of what lies above the safe amount may go between two looks: from
        // 20'000 coins that is (20'000 - 3'000) / 4 = 4'250. Income makes the left side negative
        // and passes.
        EXPECT_LE(coins - left, (coins - safe) / 4);
        defeats += left < coins;
        coins = left;
    };
    for (int day = 0; day < 7; ++day) {
        outToday.Clear();
        for (int visit = 0; visit < 2; ++visit) {
            server.AdvanceClock(TimeSpan::FromHours(12));
            // Looks before the coins are filled up, so that a loss during the twelve hours away is
            // measured against the amount the player left with.
            server.WithState(look);
            // The new amount has to be stored. With an old count of 15'750, a fall from 20'000 to
            // 16'000 would look like a gain and the defeat would be missed.
            coins = comeHome();
            Play(3, look);
        }
        EXPECT_GE(outToday.Count(), 8) << "of eleven whose Living Room is large enough";
    }
    EXPECT_TRUE(wasHelped);
    // The week has 7 * 2 * 3 = 42 minutes of play, or 2520 seconds. With 1800 seconds between
    // attacks two fit in, but a third would need at least 3600.
    EXPECT_EQ(attacks.Count(), 2);
    EXPECT_EQ(defeats, 1) << "the first can be beaten";
    server.WithState([](State& state) {
        const ListRef remarks = ListAt(state.Document("chats", "city-1"), "global_messages");
        EXPECT_GE(remarks.Count(), 100);
        Dictionary<std::string, Value> speakers;
        for (const Value& remark : remarks) {
            const std::string text = remark.Get("message").AsText();
            // The first to say a text is remembered as its speaker, and whoever says it later must
            // be the same. Repeating one's own words is allowed, but two neighbours must not share
            // a line.
            if (!speakers.Contains(text))
                speakers.Set(text, remark.Get("user_id"));
            EXPECT_EQ(speakers.At(text), remark.Get("user_id")) << text;
        }
    });
}

} // namespace
} // namespace LocalServer

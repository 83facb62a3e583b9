/*
 * Plays through the order in which a lively world introduces its novelties, each by a conversation
 * that opens something once it was heard. The tests move the clock in small steps, ask
 * OfferedConversation who is speaking, and go on with CompleteConversation. Between two ordinary
 * novelties lies a pause of about three minutes, which the waits of 179 to 210 seconds close in
 * on. Story quests, fights and what players find out by themselves change this order.
 */
#include "localserver/cast/outings.h"
#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/world.h"
#include "localserver/home/rooms.h"
#include "localserver/story/quest_run.h"
#include "runtime/clock.h"
#include "runtime/format.h"
#include "runtime/json.h"
#include "tests/localserver/test_server.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace LocalServer {
namespace {

// Most of these ids serve twice, as the id of a conversation and as that of the requirement it
// grants. The last one is an item.
constexpr int friendship = 911, research = 912, city = 913, crews = 914, errands = 915, camera = 916, music = 927,
              feast = 931, firstPlace = 935, greatStreams = 802;

/// A world that isn't quiet, in which one novelty after the other is introduced to the player.
class LocalServerNovelties : public testing::Test {
protected:
    void SetUp() override {
        // No client is connected here, so the state is told that user 1 is playing.
        server.WithState([](State& state) { state.playingUsers = [] { return std::set{1}; }; });
    }

    void Wait(int seconds) { server.AdvanceClock(TimeSpan::FromSeconds(seconds)); }
    void RaiseLivingRoom(int level) {
        server.WithState([&](State& state) { SetRoomLevel({state, player.userId}, 1, level); });
    }
    /// Starts a quest of the story at this stage.
    void StartQuestAt(int questId, int stageId) {
        server.WithState([&](State& state) {
            // Works on a clone, because the stage is overwritten below and the world's own row
            // must stay as it is for other tests.
            const DictionaryRef quest = World::RequireRow("story_quests", questId).AsDictionary().Clone();
            quest["starting_stage_id"] = stageId;
            QuestRun::Start({state, player.userId}, quest);
        });
    }
    /// Returns the id of the conversation that is offered to the player, or 0 if there is none.
    int OfferedConversation() {
        return server.Saved("conversations").AsOrDefault<ListRef>().Get(0).Get("conversation").Get("id").AsOr(0);
    }
    /// Completes the offered conversation, and returns the server's answer.
    Value CompleteConversation() {
        // If nothing is offered, this sends the id 0.
        const DictionaryRef heard{{"conversation_id", OfferedConversation()}};
        return Json::Parse(server.Post("game/conversation/complete_conversation/", heard, player.accessToken).body);
    }
    bool Check(bool (*condition)(const Player&, std::string_view), std::string_view key) {
        bool answer = false;
        server.WithState([&](State& state) { answer = condition({state, player.userId}, key); });
        return answer;
    }

    // Declared before the server, so that the clock is already in place when the server starts and
    // still there when it stops.
    const ManualClock clock;
    TestServer server{{.isQuiet = false}};
    const TestPlayer player = server.CreatePlayer();
};

TEST_F(LocalServerNovelties, EachComesAloneWithSomeMinutesInBetweenAndOpensOnceItWasHeard) {
    Wait(30);
    EXPECT_EQ(OfferedConversation(), friendship);
    EXPECT_TRUE(server.Saved("followers.900002").IsNull());
    CompleteConversation();
    Wait(30);
    EXPECT_EQ(server.Saved("followers.900002.is_follower"), true) << "the invitation comes with it";
    EXPECT_EQ(OfferedConversation(), 0);

    RaiseLivingRoom(2);
    Wait(30);
    // The feast comes within 30 seconds, although another novelty has just been heard. Research
    // below has to wait for its turn.
    EXPECT_EQ(OfferedConversation(), feast) << "it waits for nothing";
    CompleteConversation();

    Wait(179);
    EXPECT_EQ(OfferedConversation(), 0);
    // 179 + 31 = 210 seconds after the feast, the pause is over.
    Wait(31);
    EXPECT_EQ(OfferedConversation(), research);
    // An unheard conversation holds back the next one, however long it waits. What it introduces
    // stays closed until then, too.
    Wait(200);
    EXPECT_EQ(server.Saved("conversations").AsList().Count(), 1) << "the player has been busy";
    EXPECT_FALSE(Check(IsUnfolded, "RESEARCH"));
    const Value answer = CompleteConversation();
    EXPECT_TRUE(Check(IsUnfolded, "RESEARCH"));
    EXPECT_EQ(answer.Get("user_requirements").Get("912").Get("level"), 1) << "the client opens it, too";
    EXPECT_FALSE(Check(IsUnfolded, "REALM"));
}

TEST_F(LocalServerNovelties, TheFirstPlaceOfAllIsCelebratedOnceAspenHasAnsweredAndIsOvertakenAgain) {
    // Sets the player's status directly and gives the server 30 seconds to notice.
    const auto rise = [&](int status) {
        server.WithState([&](State& state) {
            Player(state, player.userId)
                .Patch({{"resources", DictionaryRef{{"4", DictionaryRef{{"amount", status}}}}}});
        });
        Wait(30);
    };
    Wait(30);
    CompleteConversation();
    rise(400);
    EXPECT_EQ(OfferedConversation(), 0) << "before the story asks for it";
    // With the status still at 400, it is the story's stage that brings the music up. Like the
    // first place later, it comes only a minute after the conversation before it, without the
    // usual pause.
    StartQuestAt(40, 4007);
    Wait(30);
    EXPECT_EQ(OfferedConversation(), music);
    CompleteConversation();
    Wait(30);
    EXPECT_EQ(OfferedConversation(), 0);
    rise(9999);
    EXPECT_EQ(OfferedConversation(), firstPlace);
    CompleteConversation();
    Wait(30);
    EXPECT_EQ(OfferedConversation(), 0);
}

TEST_F(LocalServerNovelties, NobodySpeaksWhileTheirPlayersFightIsToBeSeen) {
    Wait(30);
    CompleteConversation();
    RaiseLivingRoom(2);
    Wait(30);
    CompleteConversation();
    // Stops shortly before research is due, so that the fight begins first.
    Wait(175);
    server.WithState([&](State& state) {
        const auto sites = AllObjects(state, sitesKind);
        const auto isEasy = [](const DictionaryRef& site) {
            return site.At("object_type") == Value(SiteType::Rival) && site.At("level") == Value(1);
        };
        const Player sender(state, player.userId);
        // Opens the city directly instead of through its conversation, which would take a turn of
        // its own.
        Grant(sender, {RewardType::Requirement, city, 1});
        // Relies on the realm having a rival of level 1, as the result of the search is used
        // without a check.
        SendHero(sender, 1, *std::ranges::find_if(sites, isEasy), Intent::SoloPve);
    });
    // 185 seconds after the feast the fight still keeps everybody quiet. Two minutes later
    // research catches up.
    Wait(10);
    EXPECT_EQ(OfferedConversation(), 0);
    Wait(120);
    EXPECT_EQ(OfferedConversation(), research);
}

TEST_F(LocalServerNovelties, AStoryThatIsFasterBringsAlongWhatItNeeds) {
    Wait(30);
    CompleteConversation();
    RaiseLivingRoom(2);
    Wait(30);
    CompleteConversation();
    // `run` counts the quests in the order they were started, whatever their own ids are. Below,
    // quest 1 is run 1 and, started again, run 3.
    const auto hearOut = [&](int run) {
        server.Post("game/quests/complete_story_quest_stage/", {{"quest_instance_id", run}}, player.accessToken);
    };
    StartQuestAt(1, 107);
    hearOut(1);
    EXPECT_TRUE(Check(IsUnfolded, "REALM")) << "its next task leads there";
    EXPECT_EQ(OfferedConversation(), 0) << "there are only four minutes";

    StartQuestAt(3, 304);
    StartQuestAt(1, 107);
    hearOut(3);
    // Both open at once, without being introduced first. Their conversations still follow, one
    // after the other, each after a pause of its own.
    EXPECT_TRUE(Check(IsUnfolded, "GROUP") && Check(IsUnfolded, "DURATION_QUEST"));
    EXPECT_EQ(OfferedConversation(), 0) << "the story has only just spoken";
    Wait(210);
    EXPECT_EQ(OfferedConversation(), crews);
    CompleteConversation();
    // 150 seconds are too few, but with the 60 below the pause of 210 is full again.
    Wait(150);
    EXPECT_EQ(OfferedConversation(), 0);
    Wait(60);
    EXPECT_EQ(OfferedConversation(), errands) << "one thing at a time";
}

TEST_F(LocalServerNovelties, TheHandToACrewOrTheCameraIsDoneWithWhoeverHasBeenThere) {
    const auto post = [&](const char* path, const DictionaryRef& parameters) {
        server.Post(path, parameters, player.accessToken);
    };
    const auto isDone = [&](int track) {
        return !server.Saved(Format("tutorial.{0}.1.completion_date", track)).IsNull();
    };
    // Clears both tracks, so that a completion date found later can only come from this test.
    server.ChangePlayer(R"({"tutorial": {"5": null, "7": null}})");
    for (const auto [novelty, track] : {std::pair(crews, 5), std::pair(camera, 7)}) {
        server.WithState([&](State& state) { Grant({state, player.userId}, {RewardType::Requirement, novelty, 1}); });
        post("game/tutorial/on_tutorial_stage_starts/", {{"tutorial_track", track}, {"tutorial_stage", 1}});
    }
    // Something unrelated to the crew must not complete its track.
    post("game/check_in/collect_user_check_in_reward", {});
    EXPECT_FALSE(isDone(5));
    server.JoinCrew(1);
    EXPECT_TRUE(isDone(5)) << "another hand would wake it again";
    EXPECT_FALSE(isDone(7));
    // Buying this item counts as having been at the camera, just as joining counts for the crew.
    post("game/item/purchase_items_with_points/", {{"item_id", greatStreams}, {"amount", 1}});
    EXPECT_TRUE(isDone(7));
}

TEST_F(LocalServerNovelties, WhatThePlayerHasFoundOutTakesNoTurn) {
    Wait(30);
    CompleteConversation();
    RaiseLivingRoom(2);
    Wait(30);
    CompleteConversation();
    StartQuestAt(3, 304);
    StartQuestAt(1, 107);
    // Quest 3 was started first here, so quest 1 is run 2.
    server.Post("game/quests/complete_story_quest_stage/", {{"quest_instance_id", 2}}, player.accessToken);
    // Joining before anybody has spoken of crews makes that conversation needless. After the usual
    // 210 seconds errands take the turn that crews have in the test about the faster story.
    server.JoinCrew(1);
    Wait(210);
    EXPECT_EQ(OfferedConversation(), errands);
}

} // namespace
} // namespace LocalServer

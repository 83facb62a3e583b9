#include "localserver/common/prerequisites.h"
#include "localserver/core/world.h"
#include "localserver/home/rooms.h"
#include "localserver/research/requirements.h"
#include "localserver/story/quest_run.h"
#include "runtime/clock.h"
#include "runtime/json.h"
#include "tests/localserver/test_server.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

constexpr int friendship = 911, research = 912, feast = 931;

/// A lively world, in which a player hears of one thing after the other.
class LocalServerNovelties : public testing::Test {
protected:
    void SetUp() override {
        server.WithState([](State& state) { state.isConnected = [](int userId) { return userId == 1; }; });
    }

    void Wait(int seconds) { server.AdvanceClock(TimeSpan::FromSeconds(seconds)); }
    void RaiseLivingRoom(int level) {
        server.WithState([&](State& state) { SetRoomLevel({state, player.userId}, 1, level); });
    }
    /// What the player is about to be told; 0 for nothing.
    int Offered() {
        return server.Saved("conversations").AsOr<ValueList>().Get(0).Get("conversation").Get("id").AsOr(0);
    }
    /// Hears it, and returns what the client is answered.
    Value Listen() {
        const ValueDictionary heard{{"conversation_id", Offered()}};
        return Json::Parse(server.Post("game/conversation/complete_conversation/", heard, player.accessToken).body);
    }
    bool Is(bool (*question)(const Player&, std::string_view), std::string_view key) {
        bool answer = false;
        server.WithState([&](State& state) { answer = question({state, player.userId}, key); });
        return answer;
    }

    const ManualClock clock;
    TestServer server{{.isQuiet = false}};
    const TestPlayer player = server.CreatePlayer();
};

TEST_F(LocalServerNovelties, EachComesAloneWithSomeMinutesInBetweenAndOpensOnceItWasHeard) {
    Wait(30);
    EXPECT_EQ(Offered(), friendship);
    EXPECT_TRUE(server.Saved("followers.900002").IsNull());
    Listen();
    Wait(30);
    EXPECT_EQ(server.Saved("followers.900002.is_follower"), true) << "the invitation comes with it";
    EXPECT_EQ(Offered(), 0);

    RaiseLivingRoom(2);
    const int64_t gems = server.Saved("bank_account.points").As<int64_t>();
    Wait(30);
    EXPECT_EQ(Offered(), feast) << "it waits for nothing";
    EXPECT_EQ(Listen().Get("collected_rewards").AsList().Count(), 2);
    EXPECT_EQ(server.Saved("bank_account.points"), gems + 10);

    Wait(179);
    EXPECT_EQ(Offered(), 0);
    Wait(31);
    EXPECT_EQ(Offered(), research);
    Wait(200);
    EXPECT_EQ(server.Saved("conversations").AsList().Count(), 1) << "the player has been busy";
    EXPECT_FALSE(Is(IsUnfolded, "RESEARCH"));
    const Value answer = Listen();
    EXPECT_TRUE(Is(IsUnfolded, "RESEARCH"));
    EXPECT_EQ(answer.Get("user_requirements").Get("912").Get("level"), 1) << "the client opens it, too";
    EXPECT_FALSE(Is(IsUnfolded, "REALM"));
}

TEST_F(LocalServerNovelties, AStoryThatIsFasterBringsAlongWhatItNeeds) {
    RaiseLivingRoom(2);
    server.WithState([&](State& state) {
        const ValueDictionary quest = World::Row("story_quests", 1).AsDictionary().Clone();
        quest["starting_stage_id"] = 107;
        QuestRun::Start({state, player.userId}, quest);
    });
    server.Post("game/quests/complete_story_quest_stage/", {{"quest_instance_id", 1}, {"stage_instance_id", 1}},
                player.accessToken);
    EXPECT_TRUE(Is(IsUnfolded, "REALM")) << "its next task leads there";
    EXPECT_EQ(Offered(), 0) << "there are only four minutes";
}

} // namespace
} // namespace LocalServer

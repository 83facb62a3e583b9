/*
 * Plays quests by request and by direct calls into the server's state, while the tests move the
 * clock themselves. A started quest has an instance, which points to a stage instance; completing
 * a stage, choosing or running out of time moves it on to the next one, and counted deeds fill the
 * progressions of its tasks. Where a deadline has to take effect, a test first waits and then runs
 * the due events. One test plays nothing and checks that the tables and the counted deeds fit
 * together.
 */
#include "localserver/core/world.h"
#include "localserver/events/gauntlet.h"
#include "localserver/research/action_records.h"
#include "localserver/story/quest_run.h"
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::HasSubstr;

class LocalServerQuests : public LocalServerGame {
protected:
    // Clears the result of quest 2 before each test, so that the daily test starts it without an
    // earlier run on record.
    LocalServerQuests() { server.ChangePlayer(R"({"story_quests": {"results": {"2": null}}})"); }

    Value Start(int questId) {
        return Post("quests/start_story_quest/",
                    {{"entity_type", "USER"}, {"entity_id", player.userId}, {"quest_id", questId}});
    }
    // Takes the ids as JSON text, such as "[2]", and parses them so that the request carries a
    // list and not a string.
    Value StartAll(const char* questIds) {
        return Post("quests/start_story_quests/",
                    {{"entity_type", "USER"}, {"entity_id", player.userId}, {"quest_ids", Json::Parse(questIds)}});
    }
    // With complete_stage set, one request both records the choice and moves the story on, so no
    // Complete is needed afterwards.
    Value Choose(int choiceId) {
        return Post("quests/choose_choice/",
                    {{"quest_instance_id", run}, {"choice_id", choiceId}, {"complete_stage", true}});
    }
    Value Complete() { return Post("quests/complete_story_quest_stage/", {{"quest_instance_id", run}}); }
    // The clock moves before each collection, so that two calls in a row both find something that
    // was produced in the meantime.
    void CollectProduce() {
        Wait(30);
        Post("resource/collect_produced_resources/", {{"resource_type", 1}});
    }

    // Takes two lookups, because the quest instance holds the number of a stage instance and only
    // that one names the stage. After stage 108 has failed, for example, stage instance 1 still
    // has its result, while the quest points to another one with stage 110.
    Value CurrentStage() {
        const Value stage = server.Saved("story_quests.instances.1.stage_instance_id");
        return server.Saved(Format("story_quests.stage_instances.{0}.stage_id", stage));
    }
    /// Starts the story at this stage.
    void StartAt(int stageId) {
        // Goes straight to QuestRun::Start, so a test can begin in the middle of the story without
        // playing the stages before it.
        server.WithState([&](State& state) {
            // The row is cloned because the next line writes to it. Without the clone, the new
            // starting stage would end up in the table that the other tests read.
            const DictionaryRef quest = World::RequireRow("story_quests", 1).AsDictionary().Clone();
            quest["starting_stage_id"] = stageId;
            QuestRun::Start({state, player.userId}, quest);
        });
    }

    // Returns a reference into the answer. If the answer is a temporary, as in
    // QuestRowsIn(Complete(), "stage_instances"), the result must be used within the same
    // statement.
    const Value& QuestRowsIn(const Value& answer, const char* kind) { return answer.Get("story_quests").Get(kind); }

    // The instance that Choose and Complete act on. Each test starts its first quest as number 1.
    // Later runs of the daily quest get other numbers, so these two functions don't reach them.
    int run = 1;
};

TEST_F(LocalServerQuests, AStoryLeadsFromStageToStageAndJudgesWhatThePlayerSends) {
    const Value started = Start(1);
    EXPECT_EQ(QuestRowsIn(started, "instances").Get("1").Get("row_version"), 1);
    EXPECT_EQ(QuestRowsIn(started, "results").Get("1").Get("started_count"), 1);
    EXPECT_THAT(Start(1).ToString(), HasSubstr("already"));
    EXPECT_THAT(Choose(1031).ToString(), HasSubstr("can't choose this"));
    const TestPlayer stranger = server.CreatePlayer();
    // Instance 1 belongs to the player who started it. Anyone else gets the same answer as for a
    // quest that is over.
    EXPECT_THAT(Post("quests/complete_story_quest_stage/", {{"quest_instance_id", run}}, stranger).ToString(),
                HasSubstr("This quest has already ended"));

    EXPECT_EQ(QuestRowsIn(Complete(), "stage_instances").Get("2").Get("stage_id"), 102);
    EXPECT_THAT(Complete().ToString(), HasSubstr("all the tasks"));
    server.SetLivingRoom(2);
    EXPECT_EQ(Complete().Get("collected_rewards").AsList().Count(), 3);

    EXPECT_THAT(Complete().ToString(), HasSubstr("all the tasks")) << "nothing has been chosen";
    // The choice costs 100 of resource 2: 99 are refused, and 100 leave exactly 0.
    server.ChangePlayer(R"({"resources": {"2": {"amount": 99}}})");
    EXPECT_THAT(Choose(1032).ToString(), HasSubstr("don't have enough"));
    server.ChangePlayer(R"({"resources": {"2": {"amount": 100}}})");
    const Value chosen = Choose(1032);
    EXPECT_EQ(chosen.Get("resources").Get("2").Get("amount"), 0);
    EXPECT_EQ(QuestRowsIn(chosen, "stage_choice_results").Get("1032").Get("count"), 1);
    EXPECT_EQ(CurrentStage(), 105);
    // A repeated choice brings no second reward and does not move the story beyond stage 105.
    EXPECT_TRUE(Choose(1032).Get("collected_rewards").AsList().IsEmpty()) << "sent again";
    EXPECT_EQ(CurrentStage(), 105);
}

TEST_F(LocalServerQuests, ATaskGroupNeedsOneOfItsOptionalTasks) {
    StartAt(106);
    CollectProduce();
    // Collecting is done, but none of the optional tasks is. Choosing a hero is one of them, and
    // it is enough.
    EXPECT_THAT(Complete().ToString(), HasSubstr("all the tasks"));
    Post("hero/choose_starting_hero", {{"starting_hero_type", 3}});
    Complete();
    EXPECT_EQ(CurrentStage(), 107);
}

TEST_F(LocalServerQuests, WhatHappensOnceCountsAlsoBeforeItsTaskHasCome) {
    // The same deeds as in the test before, but the hero is chosen before stage 106 begins. The
    // choice can't be made a second time for the task, so it has to count from the past.
    Post("hero/choose_starting_hero", {{"starting_hero_type", 3}});
    StartAt(106);
    CollectProduce();
    Complete();
    EXPECT_EQ(CurrentStage(), 107);
}

TEST_F(LocalServerQuests, ATimedStageFailsAndTheStoryGoesOn) {
    StartAt(108);
    Wait(240);
    // Waiting alone only moves the clock. The stage fails when the due events run, and the story
    // then takes the way to 110, not to 109 as after a success.
    server.RunDueEvents();
    EXPECT_EQ(server.Saved("story_quests.stage_instances.1.result"), 3);
    EXPECT_EQ(CurrentStage(), 110);
    Complete();
    // The quest itself ends with 2, like one that was played without a failure, although a stage
    // in it has 3.
    EXPECT_EQ(server.Saved("story_quests.instances.1.result"), 2);
    EXPECT_EQ(server.Saved("conversations").AsList().Count(), 1);
    Wait(60);
    EXPECT_THAT(Start(1).ToString(), HasSubstr("only do it once"));
}

TEST_F(LocalServerQuests, TasksThatWereDoneInTimeCanBeCollectedLater) {
    StartAt(108);
    Post("item/purchase_items_with_points/", {{"item_id", 801}, {"amount", 1}});
    EXPECT_THAT(Complete().ToString(), HasSubstr("haven't finished")) << "this only counts a stream";
    Post("item/purchase_items_with_points/", {{"item_id", 701}, {"amount", 1}});
    // The task was done before the time ran out. The same wait that fails the stage in the test
    // before leaves this one to be collected, and it leads to 109.
    Wait(240);
    server.RunDueEvents();
    Complete();
    EXPECT_EQ(CurrentStage(), 109);
}

TEST_F(LocalServerQuests, AStageThatTheTablesHaveLostStandsInNobodysWay) {
    StartAt(404);
    CollectProduce();
    // Deeds must still work while the quest stands at such a stage, and completing it then ends
    // the quest with the usual result 2.
    EXPECT_GT(server.Saved("resources.1.amount").As<int>(), 2000);
    Complete();
    EXPECT_EQ(server.Saved("story_quests.instances.1.result"), 2);
}

TEST_F(LocalServerQuests, EveryStageLeadsOnAndEveryTaskCanBeDone) {
    HashSet<int> counted;
    // Tasks to collect resources need no link to a screen, because players see at home what they can collect.
    const ListRef collected = World::Setting("counted_tasks").Get("game/resource/collect_produced_resources/").AsList();
    for (const auto& [deed, tasks] : World::Setting("counted_tasks").AsDictionary()) {
        // A deed is either a row of action_records or the path of a request. The empty post may
        // well be refused; only a 404 shows that no such path exists.
        EXPECT_TRUE(World::Table("action_records").AsDictionary().Contains(deed) ||
                    server.Post(deed, {}, player.accessToken).status != 404)
            << deed;
        for (const Value& task : tasks.AsList())
            counted.Add(task.As<int>());
    }
    const DictionaryRef stages = World::Table("story_quest_stages").AsDictionary();
    HashSet<std::string> reached;
    // A null id is allowed, since a story may end here. Every id goes into the set, which the last
    // loop reads once all stages have been visited.
    const auto expectStage = [&](const Value& id, const std::string& from) {
        EXPECT_TRUE(id.IsNull() || stages.Contains(id.ToString())) << from << " leads to " << id.ToString();
        reached.Add(id.ToString());
    };
    for (const auto& [id, quest] : World::Table("story_quests").AsDictionary())
        expectStage(quest.Get("starting_stage_id"), id);
    for (const auto& [id, stage] : stages) {
        expectStage(stage.Get("success_next_stage_id"), id);
        expectStage(stage.Get("failure_next_stage_id"), id);
        for (const Value& task : stage.Get("tasks").AsOrDefault<ListRef>()) {
            const int taskId = task.Get("task_id").As<int>();
            // The stages of quest 10 are the medals of the Lane Games. They count points instead of deeds.
            const bool isCounted = counted.Contains(taskId) || stage.Get("quest_id") == Value(10);
            // A task has either an amount, if deeds or points are counted for it, or requirements,
            // if the player's state decides. Both or neither fails one of these two checks.
            EXPECT_EQ(isCounted, !task.Get("amount").IsNull()) << taskId;
            EXPECT_EQ(isCounted, task.Get("requirements").IsNull()) << taskId;
            // Tasks with requirements pass at once, so this concerns the counted ones: they need a
            // link to a screen unless they are about collecting.
            EXPECT_TRUE(!task.Get("requirements").IsNull() || !task.Get("navigation_hook").IsNull() ||
                        std::ranges::count(collected.Items(), Value(taskId)) > 0)
                << taskId << " leads nowhere";
        }
    }
    // Stages of other views may be in the table without anything leading to them.
    for (const auto& [id, stage] : stages)
        EXPECT_TRUE(reached.Contains(id) || stage.Get("ui_view") != Value("GAUNTLET")) << id << " is only listed";
}

TEST_F(LocalServerQuests, TheLivingRoomGrowsOnlyOnceTheStoryAsksForIt) {
    server.SetLivingRoom(2);
    server.ChangePlayer(R"({"user_lands": {"2": {"building_level": 2}}})");
    const auto build = [&] {
        return Post("city/start_building_construction/", {{"land_id", 1}, {"building_id", 1}, {"building_level", 3}});
    };
    EXPECT_THAT(build().ToString(), HasSubstr("have to do something else"));
    // Quest 1 is completed here, but stage 303 only started. That it has begun is enough to allow
    // the building.
    server.ChangePlayer(R"({"story_quests": {"results": {"1": {"completed_count": 1}},
                                             "stage_results": {"303": {"stage_id": 303, "started_count": 1}}}})");
    EXPECT_FALSE(build().AsDictionary().Contains("exception"));
}

TEST_F(LocalServerQuests, ADailyQuestCountsDeedsAndReturnsTheNextDay) {
    constexpr int day = 86'400;
    EXPECT_THAT(StartAll("[2]").ToString(), HasSubstr("have to do something else"));
    server.SetLivingRoom(2);
    StartAll("[2]");
    EXPECT_THAT(StartAll("[2]").ToString(), HasSubstr("already"));
    // The first stage needs two collections, and the two after it one deed each. These are counted
    // directly, without running an errand or fighting.
    CollectProduce();
    CollectProduce();
    Complete();
    for (const char* deed : {"run_errand", "defeat_pve"}) {
        server.WithState([&](State& state) { CountAction({state, player.userId}, deed); });
        Complete();
    }
    EXPECT_EQ(server.Saved("story_quests.instances.1.result"), 2);

    EXPECT_THAT(StartAll("[2]").ToString(), HasSubstr("do it again later"));
    Wait(day);
    const Value again = StartAll("[2]");
    // The finished instance is sent as null, so the client learns that it is gone, and the new run
    // gets number 2.
    EXPECT_TRUE(QuestRowsIn(again, "instances").AsDictionary().At("1").IsNull());
    EXPECT_EQ(QuestRowsIn(again, "instances").Get("2").Get("result"), 0);
    const Value resumed = Post("auth/resume_connection/", {{"client_secret", server.ClientSecret()}});
    EXPECT_TRUE(QuestRowsIn(resumed.Get("game_state"), "instances").AsDictionary().At("1").IsNull())
        << "the client may have missed it";
    CollectProduce();
    // The first run used stage instances 1 to 3, so this run has number 4 and the next one number
    // 5.
    EXPECT_EQ(server.Saved("story_quests.stage_instance_progressions.4.2011.amount"), 1);
    Wait(day);
    server.RunDueEvents();
    EXPECT_EQ(server.Saved("story_quests.instances.2.result"), 3) << "the day is over";

    // This time both collections are done but nobody completes the stage, so the end of the day
    // has to hand out its reward, by mail.
    StartAll("[2]");
    CollectProduce();
    CollectProduce();
    const int before = server.Saved("user_items.102.count").As<int>();
    Wait(day);
    server.RunDueEvents();
    EXPECT_EQ(server.Saved("user_items.102.count").As<int>(), before + 2) << "what was earned is not lost with the day";
    EXPECT_EQ(server.Saved("story_quests.stage_instances.5.rewards_collected"), true) << "and its log lists it";
    EXPECT_THAT(server.Saved("mails").AsList().Items().back().ToString(), HasSubstr("5 Minute Speedup ×2"));
}

TEST_F(LocalServerQuests, TasksOfAGauntletCountTowardsItsMilestonesAlsoWhenNobodyCollectsThem) {
    const int before = server.Saved("user_items.101.count").As<int>(),
              gems = server.Saved("bank_account.points").As<int>();
    // No request collects anything in this test. The two items and the 15 points must come from
    // the counting and the due events alone.
    server.WithState([&](State& state) { BeginGauntlet({state, player.userId}); });
    for (int day = 1; day <= 3; ++day) {
        server.WithState([&](State& state) {
            // The deeds are counted before the clock moves, so they belong to the round that the
            // due events then close.
            for (int time = 0; time < 4; ++time) {
                for (const char* deed :
                     {"game/resource/collect_produced_resources/", "run_errand", "bring_something_home"})
                    CountForQuests({state, player.userId}, deed);
            }
        });
        Wait(301);
        server.RunDueEvents();
    }
    EXPECT_EQ(server.Saved("user_items.101.count").As<int>(), before + 2) << "which the first one brings";
    EXPECT_EQ(server.Saved("bank_account.points").As<int>(), gems + 15) << "and the second";
}

} // namespace
} // namespace LocalServer

/*
 * Checks which quests start by themselves and when, what the quest badge counts and what the stage
 * cheat lists, with the test in the server's place. ReceiveQuests fills the tables, ReceiveRows
 * brings the player's progress, RunSeconds moves the clock, and the calls that result are taken
 * and answered by hand. The controller that starts quests exists once Launch has run. It sends the
 * ids of the quests that are due in one call, and what the answer brings, or fails to bring,
 * decides when it asks again.
 */
#include "engine/scene/scene_node.h"
#include "game/common/cheats/chat_cheat.h"
#include "game/story/model/quests/story_quest_badges.h"
#include "game/story/ui/quests/auto_start_story_quest_controller.h"
#include "game/story/ui/quests/story_quest_cheat_provider.h"
#include "tests/game/harness/writable.h"
#include "tests/game/story/story_quest_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* startCall = "game/quests/start_story_quests/";

class StoryQuestAutoStart : public StoryQuestScreenTest {
protected:
    void SetUp() override {
        StoryQuestScreenTest::SetUp();
        // Quests that are already in the tables would otherwise turn up in the start calls and the
        // badge. The entries are normally just read, so Writable is needed to change them.
        for (const auto& [id, quest] : TechTreeStore::Tables().storyQuests)
            Writable(*quest).active = false;
    }

    /// Returns a quest that starts by itself.
    static std::string QuestJson(int id, const std::string& more = "") {
        // The addition follows the last member directly, so it must begin with a comma of its own.
        return Format(R"("{0}": {{"quest_id": {0}, "active": true, "auto_start": true, "entity_type": "USER"{1}}})", id,
                      more);
    }

    /// Returns the answer with which the server starts a quest.
    static std::string Started(int id) {
        // The answer holds both the quest's result and its running instance. They share the
        // quest's id and the present time as their start.
        return Format(R"({{"story_quests": {{"results": {{"{0}": {{"quest_id": {0}, "last_started_date": {1}}}}},
                          "instances": {{"{0}": {{"instance_id": {0}, "quest_id": {0}, "start_date": {1}}}}}}}}})",
                      id, Now());
    }

    /// Refuses the call that starts quests. The client then polls for the quests that it may have missed.
    void Refuse() {
        TakeCall(startCall).Refuse("Not now");
        TakeCall("game/poll/story_quests/").Answer();
    }

    void Launch() {
        SceneNode::Create("Quest Start")->AddComponent<AutoStartStoryQuestController>();
        RunFrames();
    }
};

TEST_F(StoryQuestAutoStart, ItWaitsLongerAfterEachFailureAndThenRestsUntilSomethingChanges) {
    // 902 depends on 903, which has not been started, so it stays out of the calls until the end
    // of the test.
    ReceiveQuests(QuestJson(901) + "," +
                      QuestJson(902, R"(, "starting_prerequisites": {"story_quests_started": {"ge": ["903", 1]}})"),
                  "");
    Launch();
    Refuse();
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    // The waits double: about one second after the first failure, then two, then four. Each run
    // goes slightly beyond the wait. An answer that starts nothing counts as a failure too, which
    // is why four seconds follow the empty one.
    RunSeconds(1.1);
    Refuse();
    log.TakeErrors();
    RunSeconds(2.1);
    TakeCall(startCall).Answer(); // The server has started no quest.
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    RunSeconds(4.1);
    TakeCall(startCall).Answer(Started(901));
    // Nothing is due any more, so a minute and a half passes without a call.
    RunSeconds(90);
    EXPECT_THAT(UntakenCalls(), IsEmpty());

    // With 903 started once, 902 meets its condition. The call goes out without any time having to
    // pass.
    ReceiveRows(R"("results": {"903": {"quest_id": 903, "started_count": 1}})");
    EXPECT_EQ(TakeCall(startCall).Field("quest_ids"), "902");
}

TEST_F(StoryQuestAutoStart, AQuestThatTheServerLeavesUnstartedHoldsUpNoOther) {
    ReceiveQuests(QuestJson(901) + "," + QuestJson(902) + "," +
                      QuestJson(903, R"(, "starting_prerequisites": {"story_quests_started": {"ge": ["904", 1]}})"),
                  "");
    Launch();
    // The server starts 902 but passes over 901, so 901 alone is asked for from here on.
    TakeCall(startCall).Answer(Started(902));
    for (int attempt = 0; attempt < 9; ++attempt) {
        // The wait grows with each attempt, so the loop runs until a call is there and doesn't
        // count on a certain time.
        while (UntakenCalls().empty())
            RunSeconds(1);
        const SentCall call = TakeCall(startCall);
        EXPECT_EQ(call.Field("quest_ids"), "901");
        call.Answer();
    }
    ReceiveRows(R"("results": {"904": {"quest_id": 904, "started_count": 1}})");
    // However long the wait for 901 has become by now, a quest that is newly due is asked for
    // within about a second. 901 goes along in the same call.
    RunSeconds(1.1);
    EXPECT_EQ(TakeCall(startCall).Field("quest_ids"), "901,903");
}

TEST_F(StoryQuestAutoStart, AQuestStartsOnceItsCooldownOrTheAgeOfAnotherIsReached) {
    ReceiveQuests(QuestJson(901, R"(, "duration": 10, "cooldown_duration": 20)") + "," +
                      QuestJson(902, R"(, "starting_prerequisites": {"story_quest_ages": {"ge": ["901", 60]}})"),
                  "");
    // 901 began five seconds ago and ended one second ago. Its cooldown of 20 is over in 19
    // seconds if counted from that end, or in 25 if counted from the end of its full duration (10
    // + 20 - 5).
    ReceiveRows(Format(R"("results": {{"901": {{"quest_id": 901, "last_started_date": {0}, "last_ended_date": {1}}}}},
                          "instances": {{"901": {{"instance_id": 901, "quest_id": 901, "start_date": {0}}}}})",
                       Now() - 5, Now() - 1));
    Launch();
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    // After 27 seconds the cooldown is over by either count. 901 is then 32 seconds old, short of
    // the 60 that 902 asks for, so 901 goes alone.
    RunSeconds(27);
    EXPECT_EQ(TakeCall(startCall).Field("quest_ids"), "901");
}

TEST_F(StoryQuestAutoStart, AnAgeThatIsReachedIsTriedAgainWithoutHaste) {
    ReceiveQuests(R"("901": {"quest_id": 901}, )" +
                      QuestJson(902, R"(, "starting_prerequisites": {"story_quest_ages": {"ge": ["901", 60]}})"),
                  "");
    ReceiveRows(Format(R"("results": {{"901": {{"quest_id": 901, "last_started_date": {0}}}}},
                          "instances": {{"901": {{"instance_id": 901, "quest_id": 901, "start_date": {0}}}}})",
                       Now()));
    Launch();
    // At 58 seconds the age of 60 is not reached. Four more seconds leave the controller about two
    // to notice that it has been.
    RunSeconds(58);
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    RunSeconds(4);
    EXPECT_EQ(TakeCall(startCall).Field("quest_ids"), "902");
}

TEST_F(StoryQuestAutoStart, TheBadgeCountsWhatWaitsByTab) {
    ReceiveQuests(
        R"("901": {"quest_id": 901, "starting_stage_id": 911, "tab_id": 7, "active": true, "entity_type": "USER"},
                     "902": {"quest_id": 902, "starting_stage_id": 912, "tab_id": 7}, "903": {"quest_id": 903, "starting_stage_id": 911}, )" +
            QuestJson(904, R"(, "starting_stage_id": 911)"),
        R"("911": {"stage_id": 911, "stage_type": "TASK", "ui_view": "DAILY", "tasks": [{"task_id": 1, "required": true, "amount": 1}]},
                     "912": {"stage_id": 912, "stage_type": "DIALOGUE", "ui_view": "DAILY"})");
    const Handle<StoryQuestBadgeDataSource> badge =
        SceneNode::Create("Badge")->AddComponent<StoryQuestBadgeDataSource>();
    badge->StartObserving();
    // 901 is the one that counts. 904 starts by itself and asks nothing of the player, and 902 and
    // 903 are neither active nor running.
    EXPECT_EQ(badge->GetCount(), 1); // The player can start one quest.
    ReceiveRun(5, 902, 912);
    ReceiveRun(6, 903, 911);
    // Tab 7 has 901, which can be started, and the dialogue of 902, which waits to be heard. The
    // task of 903 isn't done yet, and that quest has no tab.
    EXPECT_EQ(badge->GetTypedCount(7), 2);
    // A task waits for the player when its stage has a result, or when its progress reaches the
    // required amount, here 1 of 1. The run is received anew before each case, so that the first
    // can't help the second.
    for (const char* ready : {R"("stage_instances": {"6": {"quest_instance_id": 6, "stage_id": 911, "result": 1}})",
                              R"("stage_instance_progressions": {"6": {"1": {"amount": 1}}})"}) {
        ReceiveRun(6, 903, 911);
        EXPECT_EQ(badge->GetCount(), 2);
        ReceiveRows(ready);
        EXPECT_EQ(badge->GetCount(), 3) << ready;
    }
    // 903 raised the total to three, but without a tab it doesn't change the count of tab 7.
    EXPECT_EQ(badge->GetTypedCount(7), 2);
}

// Records what a cheat wants to show, so that a test can do the picking itself. A new selection
// overwrites the options and the callback of the one before.
struct Picker : Object, ICheatDebugUIManager {
    void ShowTextEntry(const std::string&, const std::string&, const std::string&,
                       Completion<void(const std::optional<std::string>&)>, const std::string&) override {}
    void ShowStringListSelection(const std::string&, const std::vector<std::string>& listed,
                                 Completion<void(const std::string&)> onPicked, bool, bool) override {
        options = listed;
        pick = onPicked;
    }
    void AddArgumentHandlers(const CheatArgumentHandlers& added) override { handlers = added; }
    void AddChatCheats(const std::vector<ChatCheatListEntry>&) override {}

    std::vector<std::string> options;
    Completion<void(const std::string&)> pick;
    CheatArgumentHandlers handlers;
};

TEST_F(StoryQuestAutoStart, ACheatPicksAStageEvenOfAQuestThatGoesInCircles) {
    // A null removes a quest from the tables. They must be empty here, because the whole list of
    // options is compared below.
    for (const int id : TechTreeStore::Tables().storyQuests.Entries().Keys())
        ReceiveTables(Format(R"({{"story_quests": {{"{0}": null}}}})", id));
    // 911 leads to 912 and 912 back to 911. The list must end at a stage that it already has.
    ReceiveQuests(R"("901": {"quest_id": 901, "title": "Round", "starting_stage_id": 911, "active": true},
                     "902": {"quest_id": 902, "title": "Shut"})",
                  R"("911": {"stage_id": 911, "stage_type": "TASK", "title": "And", "success_next_stage_id": 912},
                     "912": {"stage_id": 912, "stage_type": "TASK", "title": "About", "success_next_stage_id": 911})");
    const Ref<Picker> tester = New<Picker>();
    const Ref<StoryQuestCheatProvider> provider = New<StoryQuestCheatProvider>();
    provider->SetUIManager(tester);
    std::vector<std::string> commands;
    // "X" marks the place in "go X" that the choice fills: quest 901 at stage 911 becomes "go 901
    // 911".
    tester->handlers.At("ChooseStoryQuestAndStage")("go X", "X",
                                                    [&](const std::string& command) { commands.push_back(command); });
    // Both the callback and the options are copied, since a pick that shows another selection
    // would replace them during the loop.
    const auto pick = tester->pick;
    for (const std::string& option : std::vector(tester->options))
        pick(option);
    EXPECT_THAT(tester->options,
                ElementsAre("Round (UNSTARTED) ---- 901/And (TASK) ---- 911",
                            "Round (UNSTARTED) ---- 901/About (TASK) ---- 912",
                            "Round (UNSTARTED) ---- 901/Finish Completely ---- NONE", "Shut (CANT START) ---- 902"));
    // Finishing completely names no stage, so its command has just the quest's id. So has the
    // command for 902, which has no stages.
    EXPECT_THAT(commands, ElementsAre("go 901 911", "go 901 912", "go 901", "go 902"));
}

TEST_F(StoryQuestAutoStart, TheClockBringsQuestsAndTakesThemAway) {
    const auto badge = SceneNode::Create("Badge")->AddComponent<StoryQuestBadgeDataSource>();
    badge->StartObserving();
    Launch();
    int id = 901;
    // Both sets of dates are worked out once, before the first pass. The second is open for 10
    // seconds and closed for 30, starting 10 seconds ago, so it opens again 30 seconds from now.
    // The first pass uses up a little more than 20 of these, and the second therefore still begins
    // while its quests are closed.
    for (const std::string& dates :
         {Format(R"(, "available_start_date": {0}, "available_end_date": {1})", Now() + 10, Now() + 20),
          Format(R"(, "cycle_mode": "FIXED", "available_start_date": {0}, "available_end_date": {1},
                    "available_duration": 10, "cooldown_duration": 30)",
                 Now() - 10, Now() + 9000)}) {
        SCOPED_TRACE(dates);
        // The first pass takes 901 for the quest that the player can start and 902 for the one
        // that starts by itself. From here to the end of the pass, id - 1 is the number of the
        // latter.
        const std::string stage = R"(, "starting_stage_id": 911)", offered = std::to_string(id++),
                          started = std::to_string(id++);
        ReceiveQuests(Format(R"("{0}": {{"quest_id": {0}, "active": true, "entity_type": "USER"{1}}}, {2})", offered,
                             stage + dates, QuestJson(id - 1, dates)),
                      R"("911": {"stage_id": 911, "stage_type": "TASK", "ui_view": "DAILY"})");
        RunSeconds(5);
        EXPECT_EQ(badge->GetCount(), 0);
        EXPECT_THAT(UntakenCalls(), IsEmpty());
        // The same dates open both quests. When the badge counts the one, the call for the other
        // must already be there.
        while (badge->GetCount() == 0)
            RunSeconds(1);
        const SentCall start = TakeCall(startCall);
        EXPECT_EQ(start.Field("quest_ids"), started);
        start.Answer(Started(id - 1));
        // Eleven seconds outlast the ten for which the quests are open.
        RunSeconds(11);
        EXPECT_EQ(badge->GetCount(), 0);
    }
}

} // namespace
} // namespace Pellory

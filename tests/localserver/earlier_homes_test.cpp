/*
 * Checks that saved data from earlier versions still works with today's story and server. Most
 * tests write old data into a TestServer, then create a new one over the same folder, which loads
 * the data and brings it up to date as it starts. The story tests then play on: DoTask meets the
 * conditions of a stage, CompleteStage moves the run forward, and the tests watch where it leads.
 * The helpers change the state directly, except for the Living Room, which is upgraded through the
 * same calls that a client uses.
 */
#include "localserver/cast/deeds.h"
#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/home/rooms.h"
#include "localserver/research/action_records.h"
#include "localserver/story/quest_run.h"
#include "runtime/clock.h"
#include "runtime/format.h"
#include "runtime/json.h"
#include "runtime/text.h"
#include "tests/localserver/test_server.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

/// Saved data of players from earlier versions of the server. They were at different stages of the story, which has
/// changed since.
constexpr const char* homes[] = {
    // This player has chosen a housemate, but the earlier server didn't count such choices.
    R"({"starting_hero": 3, "user_lands": {"1": {"building_level": 2}}, "story_quests": {
        "instances": {"1": {"instance_id": 1, "quest_id": 1, "stage_instance_id": 5}},
        "stage_instances": {"5": {"instance_id": 5, "quest_instance_id": 1, "stage_id": 106, "result": 0}},
        "results": {"1": {"quest_id": 1, "last_started_date": 1798461020}}}})",
    // This player is at a stage to which the story no longer leads.
    R"({"user_lands": {"1": {"building_level": 2}, "2": {"building_level": 2}}, "story_quests": {
        "instances": {"8": {"instance_id": 8, "quest_id": 3, "stage_instance_id": 52}},
        "stage_instances": {"52": {"instance_id": 52, "quest_instance_id": 8, "stage_id": 305, "result": 0}},
        "results": {"1": {"completed_count": 1}, "3": {"quest_id": 3, "last_started_date": 1798460216}}}})",
    // The next two players have come to the stage that asks them to upgrade the Living Room. Since then, the story has
    // got new tasks before this stage, which these players haven't done.
    R"({"user_lands": {"1": {"building_level": 3}, "2": {"building_level": 2}, "3": {"building_level": 1}},
        "story_quests": {
        "instances": {"15": {"instance_id": 15, "quest_id": 8, "stage_instance_id": 108}},
        "stage_instances": {"108": {"instance_id": 108, "quest_instance_id": 15, "stage_id": 804, "result": 0}},
        "stage_results": {"803": {"completed_count": 1}, "804": {"started_count": 1}},
        "results": {"3": {"completed_count": 1}, "8": {"quest_id": 8, "last_started_date": 1798460218}}}})",
    R"({"user_lands": {"1": {"building_level": 4}, "2": {"building_level": 3}, "4": {"building_level": 2}},
        "story_quests": {
        "instances": {"20": {"instance_id": 20, "quest_id": 9, "stage_instance_id": 118}},
        "stage_instances": {"118": {"instance_id": 118, "quest_instance_id": 20, "stage_id": 904, "result": 0}},
        "stage_results": {"903": {"completed_count": 1}, "904": {"started_count": 1}},
        "results": {"8": {"completed_count": 1}, "9": {"quest_id": 9, "last_started_date": 1798460220}}}})",
    // In an earlier version of the story, the upgrade of the Living Room was the last stage of this chapter. Now it
    // comes earlier, so this player is already past it without having done the upgrade.
    R"({"user_lands": {"1": {"building_level": 3}, "2": {"building_level": 2}, "3": {"building_level": 2}},
        "story_quests": {
        "instances": {"20": {"instance_id": 20, "quest_id": 8, "stage_instance_id": 118}},
        "stage_instances": {"118": {"instance_id": 118, "quest_instance_id": 20, "stage_id": 809, "result": 0}},
        "stage_results": {"803": {"completed_count": 1}, "809": {"started_count": 1}},
        "results": {"3": {"completed_count": 1}, "8": {"quest_id": 8, "last_started_date": 1798460220}}}})"};

constexpr int livingRoom = 1;

int LevelOfLivingRoom(const Player& player) {
    return player.Row("user_lands", livingRoom).Get("building_level").As<int>();
}

// Upgrades one level at a time, since each construction leads to the next level: from 2 to 4 it
// builds level 3, then level 4. Each one is started and then finished at once by the speedup. This
// goes through the regular calls, so the player needs the means to pay.
void RaiseLivingRoom(const Player& player, int level) {
    while (LevelOfLivingRoom(player) < level) {
        for (const char* call : {"game/city/start_building_construction/", "game/city/speedup_building_construction/"})
            Perform(player, call,
                    {{"land_id", livingRoom}, {"building_id", 1}, {"building_level", LevelOfLivingRoom(player) + 1}});
    }
}

/// Makes the player meet one condition of a task, for example by upgrading a room. Does nothing if the condition
/// belongs to another prerequisite group than those below.
void MeetCondition(const Player& player, const std::string& group, const std::string& name, int operand) {
    // Names aren't numeric in all groups: action records have names such as “complete_research”.
    // These give an id of 0, which that branch doesn't use.
    const int id = TryParse<int>(name).value_or(0);
    if (group == "land_states" && id == livingRoom)
        RaiseLivingRoom(player, operand % 100);
    else if (group == "land_states")
        SetRoomLevel(player, id, operand % 100);
    else if (group == "requirements")
        Grant(player, {RewardType::Requirement, id, operand});
    else if (group == "items_owned")
        Grant(player, {RewardType::Item, id, operand});
    else if (group == "hero_levels")
        SetHeroLevel(player, id, operand);
    else if (group == "entity_action_records")
        CountAction(player, name);
}

// A task either has an amount, which is simply set as its progress, or requirements, which have to
// be met in the player's data.
void DoTask(const QuestRun& run, const Player& player, const Value& task) {
    if (const auto amount = task.Get("amount").TryAs<int>())
        return run.SetProgress(task, *amount);
    for (const auto& [group, rule] : task.Get("requirements").AsDictionary()) {
        // A rule has the form {"ge": [name, number]}. Rules without “ge”, or with something other
        // than a whole number in second place, are passed over.
        const ListRef operands = rule.Get("ge").AsOrDefault<ListRef>();
        // The whole set is tested again before each rule, because meeting one condition may
        // already be enough. The remaining ones are then left as they are.
        if (!AreMet(player, task.Get("requirements")) && !operands.IsEmpty() && operands[1].TryAs<int>())
            MeetCondition(player, group, operands[0].AsText(), operands[1].As<int>());
    }
}

// Moves each running quest on by one stage. Callers repeat it to get further.
void CompleteCurrentStages(const Player& player) {
    for (const int chapter : {3, 8, 9}) {
        const Value& quest = World::RequireRow("story_quests", chapter);
        // A row in the results means that the chapter was started or completed before, so it isn't
        // started a second time. The others begin as soon as the player meets their prerequisites,
        // as chapter 8 may after chapter 3.
        if (QuestRows(player, "results").Get(ToText(chapter)).IsNull() &&
            AreMet(player, quest.Get("viewing_prerequisites")))
            QuestRun::Start(player, quest);
    }
    for (const QuestRun& run : QuestRun::RunningOf(player)) {
        for (const Value& task : run.Stage().Get("tasks").AsOrDefault<ListRef>())
            DoTask(run, player, task);
        run.CompleteStage();
    }
}

TEST(LocalServerEarlierHomes, GoOnWithTheStoryUntilTheLivingRoomGrows) {
    const TempFolder folder;
    const ServerOptions options{.folder = folder.Path(), .isQuiet = true};
    // An optional lets `emplace` end the first server and start another with the same folder, like
    // a restart.
    std::optional<TestServer> server(std::in_place, options);
    for (const char* home : homes) {
        const int id = server->CreatePlayer().userId;
        server->ChangePlayer(home, id);
        // Pays for the upgrades that RaiseLivingRoom carries out. These values come in a second
        // change, so that the homes above hold just what matters for the story.
        server->ChangePlayer(R"({"bank_account": {"points": 1000}, "resources": {"1": {"amount": 9000}},
            "user_items": {"701": {"count": 2}}})",
                             id);
    }
    // The old server is destroyed before the new one is constructed, so the new one finds the
    // homes as saved data.
    server.emplace(options);
    server->WithState([&](State& state) {
        // Relies on the players having got the ids 1, 2, 3 and so on, in the order of `homes`. The
        // id in the messages therefore tells which home has failed.
        for (int id = 1; id <= static_cast<int>(std::size(homes)); ++id) {
            const Player player(state, id);
            const int level = LevelOfLivingRoom(player);
            // The room grows only when a task asks for it, so a higher level proves that the story
            // still leads to the upgrade. The limit of 20 steps ends the loop for a player who is
            // stuck.
            for (int step = 0; step < 20 && LevelOfLivingRoom(player) == level; ++step)
                EXPECT_NO_THROW(CompleteCurrentStages(player)) << id;
            EXPECT_GT(LevelOfLivingRoom(player), level) << id;
        }
    });
}

/// The order of a chapter's stages in an earlier version of the story. In this order, a player has reached the stage
/// `current`. In today's version, they must still go through the stages in `ahead`.
struct EarlierOrder {
    const char* stages;
    int current;
    std::vector<int> ahead;
};

TEST(LocalServerEarlierHomes, GoThroughEachStepOfTheStoryOnceWhateverItsOrderWas) {
    // In the third order, the player is at 807 and has done 801, 802, 803, 805 and 808. Stage 804
    // came last in that order, so it still lies ahead and is now played next, before 809 and 806.
    // Stages 306 and 906 are missing from the old orders but belong to today's story, so they have
    // to turn up in `ahead`.
    const EarlierOrder orders[] = {
        {"801 802 803 804 805 808 807 809 806", 804, {805, 808, 807, 809, 806}},
        {"801 802 803 805 808 807 809 806 804", 804, {}},
        {"801 802 803 805 808 807 809 806 804", 807, {804, 809, 806}},
        {"801 802 803 805 804", 804, {808, 807, 809, 806}},
        {"301 305 302 304 303", 305, {302, 306, 304, 303}},
        {"901 902 903 904 905", 904, {906, 905}},
    };
    TestServer server;
    const int id = server.CreatePlayer().userId;
    // The player gets no extra means here, unlike in the test above, so the room is raised
    // beforehand instead of being paid for on the way.
    server.SetLivingRoom(5);
    server.WithState([&](State& state) {
        const Player player(state, id);
        for (const auto& [stages, current, ahead] : orders) {
            // The chapter is the stage id without its last two digits: 804 / 100 is 8.
            const Value& chapter = World::RequireRow("story_quests", current / 100);
            // The row belongs to the world's data, which all players share. Changing the first
            // stage on a copy keeps the change out of the following rounds.
            const DictionaryRef quest = chapter.AsDictionary().Clone();
            quest["starting_stage_id"] = current;
            QuestRun::Start(player, quest);
            const QuestRun run = QuestRun::RunningOf(player).back();
            // Writes a finished stage for each one that precedes `current` in the old order. For
            // “301 305 302 304 303” at 305, this is just 301. The rows carry the id of this run
            // and have to exist before the first stage is completed, because the way onward
            // depends on them.
            for (const std::string& stage : Split(stages, " ")) {
                if (stage == ToText(current))
                    break;
                QuestRows(player, "stage_instances")[stage] =
                    DictionaryRef{{"quest_instance_id", run.StageRun().At("quest_instance_id")},
                                  {"stage_id", std::stoi(stage)},
                                  {"end_date", 1}};
            }
            std::vector<int> seen;
            const auto complete = [&] {
                for (const Value& task : run.Stage().Get("tasks").AsOrDefault<ListRef>())
                    DoTask(run, player, task);
                run.CompleteStage();
            };
            // The first call completes `current` itself, which is why it isn't in `seen`. Each
            // further stage is noted before it is completed, until no quest is running. If nothing
            // lies ahead, as in the second order, the body never runs and `seen` stays empty.
            for (complete(); !QuestRun::RunningOf(player).empty(); complete())
                seen.push_back(run.StageRun().At("stage_id").As<int>());
            EXPECT_EQ(seen, ahead) << stages << " at " << current;
        }
    });
}

TEST(LocalServerEarlierHomes, HaveWhatWrenNeedsWhenTheyAreAskedForHer) {
    const TempFolder folder;
    const ServerOptions options{.folder = folder.Path(), .isQuiet = true};
    std::optional<TestServer> server(std::in_place, options);
    server->CreatePlayer();
    // The player is already in the middle of quest 40, at stage 4005, and has been given nothing
    // for it. The shards checked below can therefore only come from the start of the second
    // server.
    server->ChangePlayer(R"({"story_quests": {
        "instances": {"40": {"instance_id": 40, "quest_id": 40, "stage_instance_id": 200}},
        "stage_instances": {"200": {"instance_id": 200, "quest_instance_id": 40, "stage_id": 4005, "result": 0}}}})");
    server.emplace(options);
    EXPECT_EQ(server->Saved("user_heroes.4.shards"), 10);
}

TEST(LocalServerEarlierHomes, HaveTheParcelAndTheHireThatTheyWereToldOfInVain) {
    const TempFolder folder;
    const ManualClock clock;
    const ServerOptions options{.folder = folder.Path(), .isQuiet = false};
    std::optional<TestServer> server(std::in_place, options);
    server->CreatePlayer();
    server->SetLivingRoom(3);
    // The first restart makes up for what is missing. The second must find it there and add
    // nothing, so the number of gifts is still 1.
    for (int starts = 0; starts < 2; ++starts) {
        server.emplace(options);
        server->RunDueEvents();
        EXPECT_EQ(server->Saved("num_pending_gifts"), 1);
        EXPECT_EQ(server->Saved("ally_deals.1.owner_id"), 900'005);
    }
}

TEST(LocalServerEarlierHomes, KeepTheirCitysChatAndCanAskForHelpAgainWithWhatIsStillUnderWay) {
    const TempFolder folder;
    const ServerOptions options{.folder = folder.Path(), .isQuiet = true};
    std::optional<TestServer> server(std::in_place, options);
    const TestPlayer player = server->CreatePlayer();
    server->JoinCrew(1);
    server->Perform(1, "game/message/v2/send_global_message/", {{"message", "today"}});
    server->Perform(1, "game/city/start_building_construction/",
                    {{"land_id", livingRoom}, {"building_id", 1}, {"building_level", 2}});
    // The construction is under way and marked as if help had been requested, with old requests to
    // go with it. One entry is null and another belongs to a room where nothing is being built, so
    // the new server has to cope with both.
    server->ChangePlayer(R"({"constructions": {"1": {"help_requested": true}},
        "timer_help_requests": {"1_1_1": {"user_id": 1, "timer_type": 1, "scope_id": 1}, "1_2_301": null,
                                "1_1_2": {"user_id": 1, "timer_type": 1, "scope_id": 2}}})");
    server->WithState([](State& state) {
        // Puts a message into the separate document for chats, with an id that doesn't fit the
        // sequence of the message sent above.
        ListAt(state.Document("chats", "global_messages"), "global_messages")
            .Add(DictionaryRef{{"id", 5}, {"message", "yesterday"}});
    });
    server.emplace(options);

    // Asks for the chat from id 0, which means from its beginning, and gives each message as its
    // id and text.
    const auto said = [&] {
        const Value answer = Json::Parse(server
                                             ->Post("game/poll/chat/",
                                                    {{"global_messages_last_id", 0},
                                                     {"cross_global_messages_last_id", 0},
                                                     {"group_chat_last_id", 0},
                                                     {"group_announcements_last_ids", "{}"}},
                                                    player.accessToken)
                                             .body);
        std::vector<std::string> messages;
        for (const Value& message : answer.Get("global_messages").AsList())
            messages.push_back(Format("{0} {1}", message.Get("id"), message.Get("message")));
        return messages;
    };
    server->Perform(1, "game/message/v2/send_global_message/", {{"message", "now"}});
    // Both sources have become one list with the older message first, numbered anew from 1: the
    // former id 5 is gone. The message sent after the restart continues with 3.
    EXPECT_THAT(said(), testing::ElementsAre("1 yesterday", "2 today", "3 now"));
    // Perform throws if a call is refused. It would be here if the old request or the mark on the
    // construction still counted.
    EXPECT_NO_THROW(
        server->Perform(1, "game/timer/request_timer_helps/", {{"timer_type", 1}, {"scope_id", livingRoom}}));
}

} // namespace
} // namespace LocalServer

#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/story/quest_run.h"

#include <algorithm>

namespace LocalServer {
namespace {

/// How many seconds early a quest can be started again. The client knows the time only to a second.
constexpr int secondsClientMayBeEarly = 2;

/// Refuses the call if the player is already doing the quest, or has done it and can't repeat it yet. A quest without a
/// "cooldown_duration" can't be repeated at all. If the quest has a time limit, the cooldown begins this long after its
/// "last_started_date", no matter when the player finished.
void RequireMayStartAgain(const Player& player, const Value& quest) {
    const Value& result = QuestRows(player, "results").Get(quest.Get("quest_id").ToString());
    const auto started = result.Get("last_started_date").TryAs<int64_t>();
    const auto ended = result.Get("last_ended_date").AsOrDefault<int64_t>();
    if (!started)
        return;
    if (ended <= *started)
        throw Refusal("You've already started this quest.");
    const auto cooldown = quest.Get("cooldown_duration").TryAs<int>();
    if (!cooldown)
        throw Refusal("You've already finished this quest, and you can only do it once.");
    const auto timeLimit = quest.Get("duration").TryAs<int>();
    const int64_t cooldownStart = timeLimit ? *started + *timeLimit : ended;
    if (player.Now() + secondsClientMayBeEarly < cooldownStart + *cooldown)
        throw Refusal("You've already finished this quest. You can do it again later.");
}

void StartQuest(const Call& call, const Player& player, int questId) {
    const Value& quest = World::RequireRow("story_quests", questId);
    if (call.Text("entity_type") != quest.Get("entity_type").AsText() || call.Int("entity_id") != player.Id())
        throw Refusal("This quest belongs to another player.");
    // Fixed cycles begin at the same time for all players.
    if (quest.Get("cycle_mode") == Value("FIXED"))
        throw Error("The local server knows no fixed cycles");
    if (!quest.Get("active").AsOr(false) || player.Now() < quest.Get("available_start_date").AsOrDefault<int64_t>() ||
        player.Now() >= quest.Get("available_end_date").AsOr(INT64_MAX))
        throw Refusal("This quest has ended, or hasn't started yet.");
    RequireMet(player, quest.Get("viewing_prerequisites"));
    RequireMet(player, quest.Get("starting_prerequisites"));
    RequireMayStartAgain(player, quest);
    QuestRun::Start(player, quest);
}

QuestRun RequireRun(const Call& call, const Player& player) {
    return {player, call.Int("quest_instance_id")};
}

/// Whether the player has already made this choice in this run of the quest.
bool HasChosen(const Player& player, const Call& call) {
    return std::ranges::any_of(QuestRows(player, "stage_instances"), [&](const auto& stage) {
        return stage.value.Get("quest_instance_id") == Value(call.Int("quest_instance_id")) &&
               stage.value.Get("choice_id_chosen") == Value(call.Int("choice_id"));
    });
}

void AnswerWithQuests(Call& call, const Player& player) {
    call.answer["story_quests"] = player.Rows("story_quests");
}

void ChooseChoice(Call& call, const Player& player) {
    call.answer["collected_rewards"] = ListRef();
    // Answers a repeated call without refusing it, because the client may have lost the first answer. By itself, the
    // server only adds the quests to an answer if the call has changed them.
    if (HasChosen(player, call))
        return AnswerWithQuests(call, player);
    const QuestRun run = RequireRun(call, player);
    run.Choose(call.Int("choice_id"));
    if (call.Bool("complete_stage"))
        call.answer["collected_rewards"] = run.CompleteStage();
}

void CompleteStage(Call& call, const Player& player) {
    call.answer["collected_rewards"] = RequireRun(call, player).CompleteStage();
}

/// Gives the player enough shards to hire the hero Wren, if the story asks for this now. An earlier version of the
/// story didn't give them these shards.
void GiveMissingShards(const Player& player) {
    constexpr int stageThatNeedsWren = 4005, wrenId = 4, shardsToHire = 10;
    for (const QuestRun& run : QuestRun::RunningOf(player)) {
        if (run.StageRun().At("stage_id") != Value(stageThatNeedsWren))
            continue;
        Value& shards = FindOrAddHero(player, wrenId)["shards"];
        shards = std::max(shards.As<int>(), shardsToHire);
    }
}

PrerequisiteFunction CountInStatistics(const char* kind, const char* count) {
    return [=](const Player& player, const std::string& id) { return QuestRows(player, kind).Get(id).Get(count); };
}

Value SecondsSinceQuestStart(const Player& player, const std::string& id) {
    const Value& result = QuestRows(player, "results").Get(id);
    return result.IsNull() ? 0 : player.Now() - result.Get("last_started_date").As<int64_t>();
}

const Feature feature([](Game& game) {
    game.OnStart(GiveMissingShards);
    game.AddMember({.key = "story_quests", .isSentByRow = true});
    game.AddCall("game/quests/start_story_quest/",
                 [](Call& call, const Player& player) { StartQuest(call, player, call.Int("quest_id")); });
    game.AddCall("game/quests/start_story_quests/", [](Call& call, const Player& player) {
        for (const int64_t questId : call.Longs("quest_ids"))
            StartQuest(call, player, static_cast<int>(questId));
    });
    game.AddCall("game/quests/choose_choice/", ChooseChoice);
    game.AddCall("game/quests/complete_story_quest_stage/", CompleteStage);
    game.AddCall("game/poll/story_quests/",
                 [](Call& call, const Player& player) { call.answer["story_quests"] = player.Rows("story_quests"); });

    game.AddPrerequisite("story_quests_started", CountInStatistics("results", "started_count"));
    game.AddPrerequisite("story_quests_completed", CountInStatistics("results", "completed_count"));
    game.AddPrerequisite("story_quests_failed", CountInStatistics("results", "failed_count"));
    game.AddPrerequisite("story_quest_ages", SecondsSinceQuestStart);
    game.AddPrerequisite("story_quest_choices", CountInStatistics("stage_choice_results", "count"));
    game.AddPrerequisite("story_quest_stages_started", CountInStatistics("stage_results", "started_count"));
    game.AddPrerequisite("story_quest_stages_completed", CountInStatistics("stage_results", "completed_count"));
    game.AddPrerequisite("story_quest_stages_failed", CountInStatistics("stage_results", "failed_count"));
});

} // namespace
} // namespace LocalServer

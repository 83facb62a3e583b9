#include "localserver/events/gauntlet.h"

#include "localserver/chat/mail.h"
#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/story/quest_run.h"
#include "localserver/story/tutorial.h"

#include <algorithm>

// The gauntlet consists of the quests whose "ui_view" is "GAUNTLET". The server starts them. One of them is the bar
// quest, whose stages are milestones. Each of the others belongs to a day of the gauntlet, and its stages earn points
// for the milestones. Some time after the end, the gauntlet starts again.

namespace LocalServer {
namespace {

/// How often the server checks whether it must start the gauntlet for a player. The interval is short, because players
/// look for the gauntlet as soon as they have heard of it.
constexpr int secondsBetweenChecks = 5;
constexpr int secondsBetweenGauntlets = 600;
constexpr int pointsPerStage = 10;
constexpr int barViewId = 100;
constexpr const char* dayEvent = "gauntlet_day";

bool IsBarQuest(const Value& quest) {
    return quest.Get("ui_view_id") == Value(barViewId);
}

/// Returns the day of the gauntlet on which a quest starts. For the bar quest, this is 0.
int DayOf(const Value& quest) {
    // The views for the quests of day 2, for example, have the ids 21, 22 and so on.
    return IsBarQuest(quest) ? 0 : quest.Get("ui_view_id").As<int>() / 10;
}

bool IsOfGauntlet(const Value& quest) {
    return quest.Get("ui_view") == Value("GAUNTLET");
}

std::vector<Value> GauntletQuests() {
    std::vector<Value> quests;
    for (const auto& [id, quest] : World::Table("story_quests").AsDictionary()) {
        if (IsOfGauntlet(quest))
            quests.push_back(quest);
    }
    return quests;
}

void StartDay(const Player& player, int day) {
    for (const Value& quest : GauntletQuests()) {
        if (DayOf(quest) == day)
            QuestRun::Start(player, quest);
    }
}

bool IsDue(const Player& player, const Value& barQuest) {
    const Value& result = QuestRows(player, "results").Get(barQuest.Get("quest_id").ToString());
    const auto started = result.Get("last_started_date").AsOrDefault<int64_t>();
    const auto ended = result.Get("last_ended_date").AsOrDefault<int64_t>();
    const bool hasNeverStarted = started == 0;
    const bool hasRested = ended > started && ended + secondsBetweenGauntlets <= player.Now();
    return (hasNeverStarted || hasRested) && HasCompletedTutorial(player) &&
           AreMet(player, barQuest.Get("starting_prerequisites"));
}

/// Starts the gauntlet for all active players for whom it is due. For players who are away, it starts when they are
/// back, so that they don't miss it.
void BeginDueGauntlets(State& state) {
    if (state.isQuiet)
        return;
    for (const Player& player : Player::Playing(state)) {
        if (std::ranges::any_of(GauntletQuests(),
                                [&](const Value& quest) { return IsBarQuest(quest) && IsDue(player, quest); }))
            BeginGauntlet(player);
    }
}

/// Returns the milestone's task that asks for points. This is always its first task.
const Value& PointsTaskOf(const Value& milestone) {
    return milestone.Get("tasks").AsList().Get(0);
}

/// Returns the points earned in this gauntlet, minus those spent on completed milestones. `BeginGauntlet` has removed
/// the stages of earlier gauntlets.
int UnspentPointsOf(const Player& player) {
    int points = 0;
    for (const auto& [id, run] : QuestRows(player, "stage_instances")) {
        if (run.Get("result") != Value(QuestResult::Completed))
            continue;
        const Value& stage = World::Table("story_quest_stages").Get(run.Get("stage_id").ToString());
        const Value& quest = World::Table("story_quests").Get(stage.Get("quest_id").ToString());
        if (!IsOfGauntlet(quest))
            continue;
        if (IsBarQuest(quest))
            points -= PointsTaskOf(stage).Get("amount").As<int>();
        else
            points += pointsPerStage;
    }
    return points;
}

void UpdateProgressBar(const Player& player) {
    for (const QuestRun& run : QuestRun::RunningOf(player)) {
        if (IsOfGauntlet(run.Quest()) && IsBarQuest(run.Quest()))
            run.SetProgress(PointsTaskOf(run.Stage()), UnspentPointsOf(player));
    }
}

/// Returns the run of the bar quest, if the player has reached its next milestone.
std::optional<QuestRun> FindReachedMilestone(const Player& player) {
    for (const QuestRun& run : QuestRun::RunningOf(player)) {
        if (IsOfGauntlet(run.Quest()) && IsBarQuest(run.Quest()) && run.IsStageReady())
            return run;
    }
    return std::nullopt;
}

/// Completes all milestones that the player has reached, and sends a letter about their rewards. This happens one
/// second before the gauntlet ends, because the player can't collect the rewards after the end.
void ConcludeGauntlet(const Player& player) {
    const ListRef rewards;
    std::string title;
    while (const std::optional<QuestRun> run = FindReachedMilestone(player)) {
        title = run->Quest().Get("title").AsText();
        std::ranges::copy(run->CompleteStage(), std::back_inserter(rewards.Items()));
        // The remaining points count towards the next milestone.
        UpdateProgressBar(player);
    }
    if (!rewards.IsEmpty())
        SendRewardMail(player, title, "The Lane Games are over, and we did well!", rewards);
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("gauntlets", secondsBetweenChecks, BeginDueGauntlets);
    game.AddEvent(dayEvent, [](const Player& player, const DictionaryRef& arguments) {
        const int day = arguments.At("day").As<int>();
        StartDay(player, day);
        UpdateProgressBar(player);
        // The last event has a day without quests, and concludes the gauntlet.
        const bool hasQuests = std::ranges::count(GauntletQuests(), day, DayOf) > 0;
        if (!hasQuests)
            ConcludeGauntlet(player);
    });
    game.OnTimeJump([](const Player& player, int64_t seconds) {
        if (seconds > 0)
            player.Postpone(dayEvent, seconds);
    });
    game.AddReaction("game/quests/complete_story_quest_stage/",
                     [](Call&, const Player& player) { UpdateProgressBar(player); });
});

} // namespace

void BeginGauntlet(const Player& player) {
    int duration = 0, dayCount = 0;
    for (const Value& quest : GauntletQuests()) {
        QuestRun::RemoveRuns(player, quest.Get("quest_id"));
        dayCount = std::max(dayCount, DayOf(quest));
        if (IsBarQuest(quest))
            duration = quest.Get("duration").As<int>();
    }
    // Starts the bar quest, which counts as day 0.
    StartDay(player, 0);
    StartDay(player, 1);
    for (int day = 2; day <= dayCount; ++day) {
        const int secondsPerDay = duration / dayCount;
        player.Schedule(player.Now() + secondsPerDay * (day - 1), dayEvent, {{"day", day}});
    }
    // The event for this day starts no quests, but concludes the gauntlet one second before the bar quest ends. By
    // then, the other quests have ended, so all their points count.
    const int dayAfterLast = dayCount + 1;
    player.Schedule(player.Now() + duration - 1, dayEvent, {{"day", dayAfterLast}});
}

} // namespace LocalServer

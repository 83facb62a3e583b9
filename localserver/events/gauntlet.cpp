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
constexpr int secondsBetweenLooks = 5;
constexpr int secondsOfRest = 600;
constexpr int pointsForTask = 10;
constexpr int barViewId = 100;
constexpr const char* dayEvent = "gauntlet_day";

bool IsBar(const Value& quest) {
    return quest.Get("ui_view_id") == Value(barViewId);
}

/// Returns the day of the gauntlet on which a quest starts. For the bar quest, this is 0.
int DayOf(const Value& quest) {
    return IsBar(quest) ? 0 : quest.Get("ui_view_id").As<int>() / 10;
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
    const auto started = result.Get("last_started_date").AsOr<int64_t>();
    const auto ended = result.Get("last_ended_date").AsOr<int64_t>();
    return (started == 0 || (ended > started && ended + secondsOfRest <= player.Now())) &&
           HasCompletedTutorial(player) && AreMet(player, barQuest.Get("starting_prerequisites"));
}

/// Starts the gauntlet for all active players for whom it is due. For players who are away, it starts when they are
/// back, so that they don't miss it.
void BeginWhatIsDue(State& state) {
    if (state.isQuiet)
        return;
    for (const Player& player : Player::Playing(state)) {
        if (std::ranges::any_of(GauntletQuests(),
                                [&](const Value& quest) { return IsBar(quest) && IsDue(player, quest); }))
            BeginGauntlet(player);
    }
}

/// Returns the milestone's task that asks for points. This is always its first task.
const Value& CountOf(const Value& milestone) {
    return milestone.Get("tasks").AsList().Get(0);
}

/// Returns the points earned in this gauntlet, minus those spent on completed milestones.
int PointsOf(const Player& player) {
    int points = 0;
    for (const auto& [id, run] : QuestRows(player, "stage_instances")) {
        if (run.Get("result") != Value(QuestResult::Completed))
            continue;
        const Value& stage = World::Table("story_quest_stages").Get(run.Get("stage_id").ToString());
        const Value& quest = World::Table("story_quests").Get(stage.Get("quest_id").ToString());
        if (IsOfGauntlet(quest))
            points += IsBar(quest) ? -CountOf(stage).Get("amount").As<int>() : pointsForTask;
    }
    return points;
}

void CountPoints(const Player& player) {
    for (const QuestRun& run : QuestRun::AllOf(player)) {
        if (IsOfGauntlet(run.Quest()) && IsBar(run.Quest()))
            run.SetProgress(CountOf(run.Stage()), PointsOf(player));
    }
}

/// Completes all milestones that the player has reached, and sends a letter about their rewards. This happens one
/// second before the gauntlet ends, because the player can't collect the rewards after the end.
void ConcludeGauntlet(const Player& player) {
    const ValueList rewards;
    std::string title;
    const auto giveNext = [&](const QuestRun& run) {
        if (!IsOfGauntlet(run.Quest()) || !IsBar(run.Quest()) || !run.IsStageReady())
            return false;
        title = run.Quest().Get("title").AsText();
        std::ranges::copy(run.CompleteStage(), std::back_inserter(rewards.Items()));
        return true;
    };
    while (std::ranges::any_of(QuestRun::AllOf(player), giveNext))
        CountPoints(player);
    if (!rewards.IsEmpty())
        SendRewardMail(player, title, "The Lane Games are over, and we did well!", rewards);
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("gauntlets", secondsBetweenLooks, BeginWhatIsDue);
    game.AddEvent(dayEvent, [](const Player& player, const ValueDictionary& arguments) {
        const int day = arguments.At("day").As<int>();
        StartDay(player, day);
        CountPoints(player);
        if (std::ranges::count(GauntletQuests(), day, DayOf) == 0)
            ConcludeGauntlet(player);
    });
    game.OnLeap([](const Player& player, int64_t seconds) {
        if (seconds > 0)
            player.PutOff(dayEvent, seconds);
    });
    game.AddReaction("game/quests/complete_story_quest_stage/",
                     [](Call&, const Player& player) { CountPoints(player); });
});

} // namespace

void BeginGauntlet(const Player& player) {
    int seconds = 0, days = 0;
    for (const Value& quest : GauntletQuests()) {
        QuestRun::Forget(player, quest.Get("quest_id"));
        days = std::max(days, DayOf(quest));
        if (IsBar(quest))
            seconds = quest.Get("duration").As<int>();
    }
    // Starts the bar quest, which counts as day 0.
    StartDay(player, 0);
    StartDay(player, 1);
    for (int day = 2; day <= days; ++day)
        player.Schedule(player.Now() + seconds / days * (day - 1), dayEvent, {{"day", day}});
    // Concludes the gauntlet one second before the bar quest ends. By then, the quests of the days have ended, so all
    // their points count.
    player.Schedule(player.Now() + seconds - 1, dayEvent, {{"day", days + 1}});
}

} // namespace LocalServer

#include "localserver/events/gauntlet.h"

#include "localserver/chat/mail.h"
#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/story/quest_run.h"
#include "localserver/story/tutorial.h"

#include <algorithm>

// The gauntlet: the quests of the view "GAUNTLET", which nobody but the server starts. One is the bar quest, whose
// stages are milestones. The others each belong to a day, and whatever is done in them counts towards the milestones.
// It comes again after a while.

namespace LocalServer {
namespace {

/// Whoever has just heard of it looks for it.
constexpr int secondsBetweenLooks = 5;
constexpr int secondsOfRest = 600;
constexpr int pointsForTask = 10;
constexpr int barViewId = 100;
constexpr const char* dayEvent = "gauntlet_day";

bool IsBar(const Value& quest) {
    return quest.Get("ui_view_id") == Value(barViewId);
}

/// 0 for the bar quest.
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

/// For those who play, lest they miss it.
void BeginWhatIsDue(State& state) {
    if (state.isQuiet)
        return;
    for (const Player& player : Player::Playing(state)) {
        if (std::ranges::any_of(GauntletQuests(),
                                [&](const Value& quest) { return IsBar(quest) && IsDue(player, quest); }))
            BeginGauntlet(player);
    }
}

/// The first task of a milestone counts points.
const Value& CountOf(const Value& milestone) {
    return milestone.Get("tasks").AsList().Get(0);
}

/// What was done in this gauntlet, less what the milestones that were passed have taken.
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

/// A letter brings all milestones that have been reached, since nobody could collect them in the second that is left.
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
        SendRewardMail(player, title, "The games are over, and we did well!", rewards);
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
    // The bar quest counts as day 0.
    StartDay(player, 0);
    StartDay(player, 1);
    for (int day = 2; day <= days; ++day)
        player.Schedule(player.Now() + seconds / days * (day - 1), dayEvent, {{"day", day}});
    // The bar quest outlasts the others, whose tasks count also when a letter brought their rewards.
    player.Schedule(player.Now() + seconds - 1, dayEvent, {{"day", days + 1}});
}

} // namespace LocalServer

/*
 * Builds the state of one gauntlet run from static quest data and turns it into the values that
 * its dialog shows. The constructor sorts the day quests into `days`, drops days that can't be
 * shown and selects the first one left. It takes only the bar run's id and quest, so progress
 * arrives later through `Update`, which passes each run to the matching quest models. The setters
 * change the selection and `ToWidgetData` reads it together with the quest models. Observers are
 * notified only when one of these calls changes something.
 */
#include "game/events/model/gauntlet/gauntlet_quest_model.h"

#include "foundation/logging/logging.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Pellory {
namespace {

using Self = GauntletQuestModel;

bool HasReadyToCollectTasks(const Ref<StoryQuestModel>& quest) {
    return quest->HasReadyToCollectTasks();
}

bool IsQuestStarted(const Ref<StoryQuestModel>& quest) {
    return quest->IsStarted();
}

/// The stage to collect from, or else the one that is under way; nothing when there is neither.
std::optional<ValueList> CurrentStageParams(const StoryQuestModel& quest) {
    // The test is settled once for the whole quest, so a stage under way can't hide a collectable
    // one behind it. With stage 1 under way and stage 2 collectable, the result is stage 2.
    const bool isReady = quest.HasReadyToCollectTasks();
    for (const auto& [id, task] : quest.Tasks()) {
        if (isReady ? task->CanCollect() : task->IsStarted() && !task->IsCompleted())
            return ValueList{task};
    }
    return std::nullopt;
}

} // namespace

// `FindMilestoneHero` reads `barQuest` during initialization, so the class must keep declaring
// `barQuest` before `heroId`.
Self::GauntletQuestModel(const StoryQuestInstance& barInstance, const std::vector<Ref<StoryQuest>>& dayQuests)
    : questInstanceId(barInstance.instanceId),
      barQuest(New<StoryQuestModel>(StoryQuestInstanceExtension::GetStoryQuest(barInstance),
                                    StoryQuestModel::INVALID_INDEX)),
      heroId(FindMilestoneHero()) {
    for (const Ref<StoryQuest>& quest : dayQuests)
        AddDayQuest(quest);
    CheckDays();
}

void Self::AddDayQuest(const Ref<StoryQuest>& quest) {
    // The tens give the day and the last digit gives the group, so 23 is day 2, group 3. A quest
    // without a view id counts as 0, which is day 0 and therefore rejected, as is 20 with its
    // group 0.
    const int viewId = quest->uiViewId.value_or(0);
    const int day = QuestViewIdToDay(viewId), index = UiViewIdToIndex(viewId);
    if (day >= 1 && index >= FIRST_TRIALS_GROUP)
        days[day].push_back(New<StoryQuestModel>(quest, index));
    else
        Logging::LogError("The gauntlet's quest {0} has no place in a day", quest->questId);
}

void Self::CheckDays() {
    int expected = 1;
    for (auto& [number, quests] : days) {
        // A gap is logged once, with its first day only: days 1 and 4 report day 2, and the check
        // goes on from 5. Nothing is renumbered.
        if (number != expected)
            Logging::LogError("The gauntlet's day {0} is missing", expected);
        expected = number + 1;
        SortBy(quests, [](const Ref<StoryQuestModel>& quest) { return quest->Index(); });
    }
    // `SetDay` selects the first group, so a day must have one to stay. Sorting has put the lowest
    // index in front, and no day is empty, because `AddDayQuest` creates a day only by adding a
    // quest to it. This runs after the gap check, so a day removed here isn't also logged as
    // missing.
    std::erase_if(days, [](const auto& day) {
        const bool isIncomplete = day.second.front()->Index() != FIRST_TRIALS_GROUP;
        if (isIncomplete)
            Logging::LogError("The gauntlet's day {0} lacks its first trials group", day.first);
        return isIncomplete;
    });
    if (!days.empty())
        selectedDay = days.begin()->first;
}

int Self::FindMilestoneHero() const {
    const std::vector<Ref<StoryQuestStageModel>> milestones = barQuest->Tasks().Values();
    // Of equally big milestones the first wins: with 10, 30 and 30 required tasks, it is the
    // second one. Without milestones, or without hero shards among its rewards, the result is -1.
    const auto biggest = std::ranges::max_element(milestones, {}, &StoryQuestStageModel::RequiredTasks);
    if (biggest == milestones.end())
        return -1;
    const auto& rewards = (*biggest)->Rewards();
    const auto shards = std::ranges::find(rewards, RewardType::HERO_SHARD, &StoryQuestStageReward::rewardType);
    return shards == rewards.end() ? -1 : (*shards)->rewardId;
}

// The bar quest is matched by the id of its run, but day quests by quest id, since the model
// stores no run ids for them. `|=` still calls `Update` on the right when something has changed
// already, so no quest is skipped, and observers hear of the changes once per call.
void Self::Update(const StoryQuestInstance& instance) {
    bool hasChanged = false;
    if (instance.instanceId == questInstanceId)
        hasChanged = barQuest->Update(instance);
    for (const auto& [number, quests] : days) {
        for (const Ref<StoryQuestModel>& quest : quests) {
            if (quest->Quest().questId == instance.questId)
                hasChanged |= quest->Update(instance);
        }
    }
    if (hasChanged)
        NotifyObserversSafe();
}

// Selecting the current day again returns early and so keeps the chosen group. The number isn't
// checked against `days`; for an unknown day `FillSelectedDay` produces empty lists.
void Self::SetDay(int number) {
    if (number == selectedDay)
        return;
    selectedDay = number;
    selectedTrialsGroup = FIRST_TRIALS_GROUP;
    NotifyObserversSafe();
}

void Self::SetTrialsGroup(int index) {
    if (index == selectedTrialsGroup)
        return;
    selectedTrialsGroup = index;
    NotifyObserversSafe();
}

void Self::ToWidgetData(const ValueDictionary& data) const {
    FillTopBar(data);
    FillProgress(data);
    FillDays(data);
    FillSelectedDay(data);
}

void Self::FillTopBar(const ValueDictionary& data) const {
    const StoryQuest& quest = barQuest->Quest();
    data["quest_title"] = quest.title;
    data["description"] = quest.description;
    data["character_icon"] = quest.style.Get("icon");
    data["background_image_address"] = quest.style.Get("background_image_address");
    data["has_hero_id"] = TechTreeStore::Tables().heroes.Contains(heroId);
    data["timer"] = TimerWidgetPopulator::PopulateWidgetData(TimeTracker());
    data["is_ready_to_collect"] = barQuest->HasReadyToCollectTasks();
    data["quest_detail_params"] = CurrentStageParams(*barQuest);
}

void Self::FillProgress(const ValueDictionary& data) const {
    int total = 0, progress = 0;
    for (const auto& [id, milestone] : barQuest->Tasks()) {
        total += milestone->RequiredTasks();
        progress += milestone->CompletedTasks();
    }
    // A bar quest without required tasks has a total of 0, and the share is then 0 instead of a
    // division by zero.
    const auto shareOf = [total](int points) {
        return total > 0 ? static_cast<float>(points) / static_cast<float>(total) : 0;
    };
    const std::string text = Format("{0}/{1}", progress, total);
    data["quest_progress"] = shareOf(progress);
    data["text_progress"] = text;

    const ValueList thresholds;
    int points = 0;
    for (const auto& [id, milestone] : barQuest->Tasks()) {
        // Positions are cumulative. Milestones that require 10, 20 and 30 tasks have a total of 60
        // and stand at 10, 30 and 60 points, which is 1/6, 1/2 and 1 of the bar.
        points += milestone->RequiredTasks();
        const ValueDictionary cell = milestone->ToWidgetData({});
        cell["position"] = shareOf(points);
        cell["task_progress_required_number"] = points;
        thresholds.Add(cell);
    }
    // The last milestone shows the overall progress, such as "25/60", in place of its bare number.
    // An empty list has no last cell to change.
    if (!thresholds.IsEmpty())
        thresholds[thresholds.Count() - 1].AsDictionary()["task_progress_required_number"] = text;
    data["progress_thresholds"] = thresholds;
}

void Self::FillDays(const ValueDictionary& data) const {
    const ValueList cells;
    for (const auto& [number, quests] : days) {
        const bool isStarted = std::ranges::any_of(quests, &IsQuestStarted);
        cells.Add(ValueDictionary{{"number", number},
                                  {"selected", number == selectedDay},
                                  {"tab_index", ValueList{number}},
                                  {"day_args", ValueList{number, isStarted}},
                                  {"is_started", isStarted},
                                  {"has_ready_to_collect", std::ranges::any_of(quests, &HasReadyToCollectTasks)}});
    }
    data["days_tabs"] = cells;
}

void Self::FillSelectedDay(const ValueDictionary& data) const {
    const ValueList groupCells, taskCells;
    const auto day = days.find(selectedDay);
    // The conditional yields a temporary copy of the day, which the loop keeps alive until it
    // ends. Every group gets a tab, but only the selected one adds its tasks.
    for (const Ref<StoryQuestModel>& quest : day == days.end() ? Day() : day->second) {
        const bool isSelected = quest->Index() == selectedTrialsGroup;
        groupCells.Add(quest->ToWidgetData({}, isSelected));
        if (!isSelected)
            continue;
        for (const auto& [id, task] : quest->Tasks())
            taskCells.Add(task->ToWidgetData({}));
    }
    data["trials_tabs"] = groupCells;
    data["task_list"] = taskCells;
}

} // namespace Pellory

#include "game/events/ui/gauntlet/gauntlet_quest_model.h"

#include "foundation/logging/logging.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_instance_extension.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Returns a list with one stage: the first one with rewards to collect, or else the one that is running. Returns
/// nothing if there is neither.
std::optional<ListRef> CurrentStageParams(const StoryQuestModel& quest) {
    // `Tasks` returns the stages of the quest.
    const bool hasRewardsToCollect = quest.HasReadyToCollectTasks();
    for (const auto& [id, stage] : quest.Tasks()) {
        const bool isRunning = stage->IsStarted() && !stage->IsCompleted();
        if (hasRewardsToCollect ? stage->CanCollect() : isRunning)
            return ListRef{stage};
    }
    return std::nullopt;
}

} // namespace

GauntletQuestModel::GauntletQuestModel(const StoryQuestInstance& barInstance,
                                       const std::vector<Ref<StoryQuest>>& dayQuests)
    : questInstanceId(barInstance.instanceId),
      // The index is the number of a quest on its day, and the bar quest belongs to no day.
      barQuest(New<StoryQuestModel>(StoryQuestInstanceExtension::GetStoryQuest(barInstance),
                                    StoryQuestModel::INVALID_INDEX)),
      heroId(FindMilestoneHero()) {
    barQuest->Observe({this, &GauntletQuestModel::NotifyObserversSafe});
    for (const Ref<StoryQuest>& quest : dayQuests)
        AddDayQuest(quest);
    // Each day needs its first trials group, because `SetDay` selects it.
    RemoveDaysWithoutFirstTrialsGroup();
    SetDay(days.empty() ? 1 : days.begin()->first);
}

void GauntletQuestModel::AddDayQuest(const Ref<StoryQuest>& quest) {
    // The id consists of the day and the quest's number on this day, so 21 is the first quest of day 2.
    const int viewId = quest->uiViewId.value_or(0);
    const int dayNumber = QuestViewIdToDay(viewId);
    const int indexInDay = GauntletQuestDayModel::UiViewIdToIndex(viewId);
    if (dayNumber < 1 || indexInDay < GauntletQuestDayModel::FIRST_TRIALS_GROUP_INDEX)
        return Logging::LogError("The gauntlet's quest {0} has no place in a day", quest->questId);
    Ref<GauntletQuestDayModel>& day = days[dayNumber];
    if (!day) {
        day = New<GauntletQuestDayModel>(dayNumber);
        day->Observe({this, &GauntletQuestModel::NotifyObserversSafe});
    }
    day->AddQuest(quest);
}

void GauntletQuestModel::RemoveDaysWithoutFirstTrialsGroup() {
    int expectedNumber = 1;
    for (const auto& [number, day] : days) {
        if (number != expectedNumber)
            Logging::LogError("The gauntlet's day {0} is missing", expectedNumber);
        expectedNumber = number + 1;
    }
    std::erase_if(days, [](const auto& day) {
        const bool lacksFirstGroup =
            day.second->TrialsGroups().front()->Index() != GauntletQuestDayModel::FIRST_TRIALS_GROUP_INDEX;
        if (lacksFirstGroup)
            Logging::LogError("The gauntlet's day {0} lacks its first trials group", day.first);
        return lacksFirstGroup;
    });
}

/// Returns the hero whose shards the player gets for the biggest milestone, or -1 if there are no such shards.
int GauntletQuestModel::FindMilestoneHero() const {
    // `Tasks` returns the stages of the quest. Here, these are the milestones, and `RequiredTasks` is the number of
    // points.
    const std::vector<Ref<StoryQuestStageModel>> milestones = barQuest->Tasks().Values();
    const auto biggestMilestone = std::ranges::max_element(milestones, {}, &StoryQuestStageModel::RequiredTasks);
    if (biggestMilestone == milestones.end())
        return -1;
    const auto& rewards = (*biggestMilestone)->Rewards();
    const auto shards = std::ranges::find(rewards, RewardType::HERO_SHARD, &StoryQuestStageReward::rewardType);
    return shards == rewards.end() ? -1 : (*shards)->rewardId;
}

void GauntletQuestModel::Update(const std::vector<Ref<StoryQuestInstance>>& dayInstances) {
    const TransactionScope transaction(*this);
    for (const Ref<StoryQuestInstance>& instance : dayInstances) {
        for (const auto& [number, day] : days)
            day->UpdateQuest(*instance);
    }
}

void GauntletQuestModel::SetDay(int number) {
    if (number == selectedDay)
        return;
    selectedDay = number;
    for (const auto& [dayNumber, day] : days)
        day->selected = dayNumber == number;
    // Otherwise `SetTrialsGroup` would do nothing if the first group of another day was selected before.
    selectedTrialsGroup = StoryQuestModel::INVALID_INDEX;
    SetTrialsGroup(GauntletQuestDayModel::FIRST_TRIALS_GROUP_INDEX);
}

void GauntletQuestModel::SetTrialsGroup(int number) {
    if (number == selectedTrialsGroup)
        return;
    selectedTrialsGroup = number;
    if (const auto day = days.find(selectedDay); day != days.end())
        day->second->SetTrialsGroup(number);
    NotifyObserversSafe();
}

DictionaryRef GauntletQuestModel::ToWidgetData(const DictionaryRef& dataTarget) {
    FillTopBar(dataTarget);
    FillProgress(dataTarget);
    FillDays(dataTarget);
    return dataTarget;
}

void GauntletQuestModel::FillTopBar(const DictionaryRef& dataTarget) const {
    const StoryQuest& quest = barQuest->Quest();
    dataTarget["quest_title"] = quest.title;
    dataTarget["description"] = quest.description;
    dataTarget["character_icon"] = barQuest->IconName();
    dataTarget["background_image_address"] = quest.style.Get("background_image_address");
    dataTarget["has_hero_id"] = TechTreeStore::Tables().heroes.Contains(heroId);
    dataTarget["timer"] = TimerWidgetPopulator::PopulateWidgetData(TimeTracker());
    dataTarget["is_ready_to_collect"] = barQuest->HasReadyToCollectTasks();
    dataTarget["quest_detail_params"] = CurrentStageParams(*barQuest);
}

void GauntletQuestModel::FillProgress(const DictionaryRef& dataTarget) const {
    // Here, `Tasks` returns the milestones, and the "tasks" of a milestone are points.
    int totalPoints = 0;
    int reachedPoints = 0;
    for (const auto& [id, milestone] : barQuest->Tasks()) {
        totalPoints += milestone->RequiredTasks();
        reachedPoints += milestone->CompletedTasks();
    }
    const auto shareOfBar = [totalPoints](int points) {
        return totalPoints > 0 ? static_cast<float>(points) / static_cast<float>(totalPoints) : 0;
    };
    const std::string progressText = Format("{0}/{1}", reachedPoints, totalPoints);
    dataTarget["quest_progress"] = shareOfBar(reachedPoints);
    dataTarget["text_progress"] = progressText;

    const ListRef thresholds;
    int pointsUpToMilestone = 0;
    for (const auto& [id, milestone] : barQuest->Tasks()) {
        pointsUpToMilestone += milestone->RequiredTasks();
        const DictionaryRef cell = milestone->ToWidgetData(/*dataTarget=*/{});
        cell["position"] = shareOfBar(pointsUpToMilestone);
        cell["task_progress_required_number"] = pointsUpToMilestone;
        thresholds.Add(cell);
    }
    // The last milestone, at the end of the bar, shows the whole progress.
    if (!thresholds.IsEmpty())
        thresholds[thresholds.Count() - 1].AsDictionary()["task_progress_required_number"] = progressText;
    dataTarget["progress_thresholds"] = thresholds;
}

void GauntletQuestModel::FillDays(const DictionaryRef& dataTarget) const {
    const ListRef dayTabs, trialsTabs, tasks;
    for (const auto& [number, day] : days) {
        dayTabs.Add(day->ToWidgetData(/*dataTarget=*/{}));
        if (!day->selected)
            continue;
        for (const Ref<StoryQuestModel>& quest : day->TrialsGroups()) {
            trialsTabs.Add(quest->ToWidgetData(/*dataTarget=*/{}));
            if (!quest->selected)
                continue;
            for (const auto& [id, task] : quest->Tasks())
                tasks.Add(task->ToWidgetData(/*dataTarget=*/{}));
        }
    }
    dataTarget["days_tabs"] = dayTabs;
    dataTarget["trials_tabs"] = trialsTabs;
    dataTarget["task_list"] = tasks;
}

} // namespace Pellory

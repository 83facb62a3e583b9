#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store_utils.h"
#include "game/story/model/quests/story_quest_utils.h"
#include "game/story/ui/quests/story_quest_widget_data_populator.h"

namespace Pellory {
namespace {

/// Returns the quest's first running instance, or null.
Ref<StoryQuestInstance> RunningInstanceOf(const StoryQuest& quest) {
    if (!StoryQuestExtension::IsAlreadyStarted(quest))
        return nullptr;
    for (const Ref<StoryQuestInstance>& instance : StoryQuestStoreUtils::GetStoryQuestInstances()) {
        if (instance->questId == quest.questId && !StoryQuestInstanceExtension::IsEnded(*instance))
            return instance;
    }
    return nullptr;
}

/// Collects the widget data for the stages of a daily quest, which the player sees as reward tiers. The stages must
/// be added in their order. If the quest isn't running, all tiers are shown as achieved.
class RewardTiers {
public:
    explicit RewardTiers(Ref<StoryQuestInstance> instance)
        : instance(std::move(instance)),
          currentStage(this->instance ? StoryQuestInstanceExtension::GetStageInstance(*this->instance) : nullptr) {}

    void AddTier(const StoryQuestTaskStage& stage) {
        const bool isCurrent = currentStage && currentStage->stageId == stage.stageId;
        isBeforeCurrent = isBeforeCurrent && !isCurrent;
        const bool isCompleted = isCurrent && StoryQuestStageInstanceExtension::IsCompleted(*currentStage);
        const bool isCollectable = isCurrent && StoryQuestStageInstanceExtension::IsReadyForCompletion(*currentStage);
        if (isBeforeCurrent || isCompleted || isCollectable)
            ++achievedCount;

        const DictionaryRef tier{{"is_achieved", isBeforeCurrent || isCompleted},
                                 {"is_collectable", isCollectable},
                                 {"on_collect_args", ListRef{instance}},
                                 {"on_view_rewards_args", ListRef{currentStage}}};
        if (!stage.tasks.empty())
            tier["required_amount"] = AddRequiredAmountOf(*stage.tasks.front(), isCurrent);
        tierCells.Add(tier);
    }

    ListRef tierCells;
    int achievedCount = 0;
    /// The player's progress in the running quest, summed up over its stages.
    int totalProgress = 0;

private:
    /// Adds the amount that this stage's task requires to the amounts of all earlier stages. Returns the sum, which is
    /// the total progress that the player needs for the tier of this stage.
    int AddRequiredAmountOf(const StoryQuestStageTask& task, bool isCurrent) {
        const Ref<StoryQuestStageInstanceProgression> progression =
            isCurrent ? StoryQuestStageInstanceExtension::GetProgressions(*currentStage).Get(task.taskId) : nullptr;
        if (isCurrent)
            totalProgress = requiredSoFar + (progression ? progression->amount : 0);
        requiredSoFar += StoryQuestStageTaskExtension::GetTaskRequiredAndCompletedCounts(task, progression).required;
        return requiredSoFar;
    }

    Ref<StoryQuestInstance> instance;
    Ref<StoryQuestStageInstance> currentStage;
    bool isBeforeCurrent = true;
    int requiredSoFar = 0;
};

/// Returns the timer of the running quest instance, or else the timer of the quest's cooldown. Null if there is
/// neither.
Ref<AbstractTimerTracker> ExpiryOf(const StoryQuest& quest, const Ref<StoryQuestInstance>& instance) {
    if (instance)
        return StoryQuestInstanceExtension::GetTimerTracker(*instance);
    return StoryQuestExtension::IsCurrentCycleInCooldown(quest) ? StoryQuestExtension::GetCooldownTimerTracker(quest)
                                                                : nullptr;
}

} // namespace

std::optional<DictionaryRef> StoryQuestWidgetDataPopulator::GetCumulativeDailyWidgetData() {
    return GetCumulativeDailyWidgetData(StoryQuestUtils::GetCumulativeDailyStoryQuest());
}

std::optional<DictionaryRef> StoryQuestWidgetDataPopulator::GetCumulativeDailyWidgetData(const Ref<StoryQuest>& quest) {
    if (!quest)
        return std::nullopt;
    const Ref<StoryQuestInstance> instance = RunningInstanceOf(*quest);
    // This quest adds up the progress in all of its stages.
    RewardTiers rewardTiers(instance);
    const std::vector<int> stageIds = StoryQuestExtension::GetOrderedStoryQuestStageIdsForQuest(*quest);
    for (const int stageId : stageIds) {
        if (const auto stage = TechTreeStore::Tables().storyQuestStages[stageId].As<StoryQuestTaskStage>())
            rewardTiers.AddTier(*stage);
    }
    return DictionaryRef{
        {"tier_list", rewardTiers.tierCells},
        {"reward_tier_progress", static_cast<float>(rewardTiers.achievedCount) / static_cast<float>(stageIds.size())},
        {"collective_progression", rewardTiers.totalProgress},
        {"cell_identifier", "mileage_reward_group"},
        {"quest_expiry_timer", TimerWidgetPopulator::PopulateWidgetData(ExpiryOf(*quest, instance))},
        // This quest normally starts by itself. So if it isn't running, it counts as completed for today.
        {"cumulative_daily_quest_complete", !instance}};
}

} // namespace Pellory

#include "game/story/model/quests/story_quest_badges.h"

#include "engine/data/type_registry.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_stage_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/quests/story_quest_utils.h"
#include "runtime/fields.h"

namespace Pellory {

bool AbstractQuestBadgeDataSource::CanObserve() const {
    return StoryQuestStore::TryInstance() != nullptr;
}

void AbstractQuestBadgeDataSource::Observe() {
    // An available quest is listed in the view of its first stage.
    StoryQuestStoreUtils::ObserveAvailableStoryQuests(
        /*questUIViews=*/StoryQuestStoreUtils::anyView, /*firstStageUIViews=*/GetUiViews(), RecountCallback());
    for (const Ref<StoryQuestStage>& stage : StoryQuestStoreUtils::GetStoryQuestStages(GetUiViews())) {
        // Some tasks are done as soon as their prerequisites are met. The stage may then be ready for completion.
        if (const auto taskStage = stage.As<StoryQuestTaskStage>())
            StoryQuestTaskStageExtension::ObserveTaskRequirements(*taskStage, RecountCallback());
    }
    StoryQuestStore& store = StoryQuestStore::Instance();
    Watch(store.storyQuestInstances, store.storyQuestStageInstances, store.storyQuestStageInstanceProgressions,
          store.viewedStoryQuestIds, store.viewedStoryQuestStageInstanceIds);
}

void AbstractQuestBadgeDataSource::UpdateBadgeCount() {
    for (auto& [tabId, tabCount] : tabCounts)
        tabCount = 0;
    int total = 0;
    HashSet<int> runningQuestIds;
    for (const Ref<StoryQuestInstance>& instance : StoryQuestStoreUtils::GetStoryQuestInstances(GetUiViews())) {
        const Ref<StoryQuest> quest = StoryQuestInstanceExtension::GetStoryQuest(*instance);
        // Null if the current stage is missing in the store or in the tables.
        const Ref<StoryQuestStageInstance> stageInstance =
            StoryQuestUtils::GetCurrentStage(quest, instance).stageInstance;
        if (!quest || !stageInstance || StoryQuestInstanceExtension::IsEnded(*instance))
            continue;
        runningQuestIds.Add(quest->questId);
        if (StoryQuestStageInstanceExtension::IsReadyForCompletion(*stageInstance)) {
            ++total;
            IncrementTabCount(quest->tabId);
        }
    }
    for (const Ref<StoryQuest>& quest : StoryQuestStoreUtils::GetAvailableStoryQuests(
             /*excludedQuestIds=*/runningQuestIds, /*questUIViews=*/StoryQuestStoreUtils::anyView,
             /*firstStageUIViews=*/GetUiViews())) {
        ++total;
        IncrementTabCount(quest->tabId);
    }
    SetCount(total);
    // The type of a count is the id of its tab.
    SetTypedCounts(tabCounts);
}

void AbstractQuestBadgeDataSource::IncrementTabCount(std::optional<int> tabId) {
    if (tabId)
        ++tabCounts[*tabId];
}

void StoryQuestBadgeDataSource::Describe(Fields<StoryQuestBadgeDataSource>& fields) {
    fields.Inherit<AbstractBadgeDataSource>().Add("overrideUIViews", &StoryQuestBadgeDataSource::overrideUIViews);
}

const Registration storyQuestBadges([](TypeRegistry& types) { types.Add<StoryQuestBadgeDataSource>(); });

} // namespace Pellory

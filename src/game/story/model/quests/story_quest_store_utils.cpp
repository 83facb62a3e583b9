/*
 * Filters the quest tables and the player's quest instances by the views they belong to. Most
 * queries pair one of the dictionary getters with a condition and return both as a `Selection`.
 * `GetAvailableStoryQuests` goes through such a selection and collects the quests that also pass
 * the checks for the player, while `ObserveAvailableStoryQuests` uses the same view filters to
 * watch prerequisites. The running quests are the exception: they are kept in a cache for the
 * whole file, which follows the transaction count of the store's instances.
 */
#include "game/story/model/quests/story_quest_store_utils.h"

#include "foundation/collections/versioned_lazy.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "observation/prerequisites/prerequisite_service.h"

namespace Pellory {
namespace {

using InstancesByQuestId = StoryQuestStoreUtils::InstancesByQuestId;

const auto& Quests() {
    return TechTreeStore::Tables().storyQuests.Entries();
}

const auto& Stages() {
    return TechTreeStore::Tables().storyQuestStages.Entries();
}

const auto& Instances() {
    return StoryQuestStore::Instance().storyQuestInstances.BackingDictionary();
}

const auto& StageInstances() {
    return StoryQuestStore::Instance().storyQuestStageInstances.BackingDictionary();
}

bool AcceptsView(const StoryQuestStoreUtils::UIViews& views, const std::string& view) {
    return views.IsEmpty() || views.Contains(view);
}

// The view must match in either mode, and `excludeViewId` only reverses the test of the id. For
// `viewId` 3, a quest with id 3 passes if the flag is false, and a quest with id 4 passes if it is
// true.
bool IsPlacedIn(const StoryQuest& quest, const std::string& view, int viewId, bool excludeViewId) {
    const bool hasViewId = quest.uiViewId == viewId;
    return quest.uiView == view && hasViewId != excludeViewId;
}

InstancesByQuestId PopulateInProgressStoryQuestInstancesByQuestId(InstancesByQuestId byQuestId) {
    // `VersionedLazy` passes the outdated dictionary, but nothing in it is needed.
    byQuestId.Clear();
    // The instances can be dereferenced without a check, because the store removes a row when its
    // update is null instead of storing the null.
    for (const auto& [id, instance] : Instances()) {
        // There is one entry per quest. If a quest had two running instances, the one visited last
        // would stay.
        if (!StoryQuestInstanceExtension::IsEnded(*instance))
            byQuestId.Set(instance->questId, instance);
    }
    return byQuestId;
}

// Rebuilt when the transaction count differs from that of the cached result. `IsEnded` is
// therefore evaluated only during a rebuild, and a change that bypasses `storyQuestInstances`
// isn't noticed.
VersionedLazy<InstancesByQuestId>
    inProgressInstances([] { return StoryQuestStore::Instance().storyQuestInstances.TransactionCount(); },
                        &PopulateInProgressStoryQuestInstancesByQuestId);
// A count can't tell one session from another. Without this, an equal count after a restart could
// bring back instances from before it.
const ResetOnRestart resetInProgress([] { inProgressInstances.Clear(); });

} // namespace

Selection<int, StoryQuest> StoryQuestStoreUtils::GetStoryQuests(UIViews questUIViews, UIViews firstStageUIViews) {
    // The condition captures the filters by value, so the selection doesn't depend on the caller's
    // arguments staying alive. A quest without a starting stage passes only if no view is asked
    // for its first stage.
    return {&Quests, [=](const StoryQuest& quest) {
                const Ref<StoryQuestStage> firstStage = StoryQuestExtension::GetStartingStage(quest);
                return AcceptsView(questUIViews, quest.uiView) &&
                       (firstStage ? AcceptsView(firstStageUIViews, firstStage->uiView) : firstStageUIViews.IsEmpty());
            }};
}

Selection<int, StoryQuest> StoryQuestStoreUtils::GetStoryQuests(std::string questUIView, int viewId,
                                                                bool excludeViewId) {
    return {&Quests, [=](const StoryQuest& quest) { return IsPlacedIn(quest, questUIView, viewId, excludeViewId); }};
}

Selection<int, StoryQuestStage> StoryQuestStoreUtils::GetStoryQuestStages(UIViews uiViews) {
    return {&Stages, [=](const StoryQuestStage& stage) { return AcceptsView(uiViews, stage.uiView); }};
}

// Filters by the view of the instance's current stage, so the same instance can move to another
// view as the quest advances. The overload below goes by the quest's own view instead.
Selection<int64_t, StoryQuestInstance> StoryQuestStoreUtils::GetStoryQuestInstances(UIViews uiViews) {
    return {&Instances, [=](const StoryQuestInstance& instance) {
                return AcceptsView(uiViews, StoryQuestInstanceExtension::GetCurrentStageUIView(instance));
            }};
}

Selection<int64_t, StoryQuestInstance> StoryQuestStoreUtils::GetStoryQuestInstances(std::string uiView, int uiViewId,
                                                                                    bool excludeViewId) {
    return {&Instances, [=](const StoryQuestInstance& instance) {
                const Ref<StoryQuest> quest = StoryQuestInstanceExtension::GetStoryQuest(instance);
                // An instance whose quest isn't found is left out, even if `excludeViewId` is
                // true.
                return quest && IsPlacedIn(*quest, uiView, uiViewId, excludeViewId);
            }};
}

Selection<int64_t, StoryQuestStageInstance> StoryQuestStoreUtils::GetStoryQuestStageInstances(std::string uiView) {
    return {&StageInstances, [=](const StoryQuestStageInstance& stageInstance) {
                const Ref<StoryQuestStage> stage = StoryQuestStageInstanceExtension::GetStoryQuestStage(stageInstance);
                // Without a view, even instances whose stage isn't found are accepted. With one,
                // they are left out.
                return uiView.empty() || (stage && stage->uiView == uiView);
            }};
}

std::vector<Ref<StoryQuest>> StoryQuestStoreUtils::GetAvailableStoryQuests(const HashSet<int>& excludedQuestIds,
                                                                           const UIViews& questUIViews,
                                                                           const UIViews& firstStageUIViews,
                                                                           std::optional<int> tabId) {
    // A `uiView` names the group of screens that shows a quest or stage. Both filters must match, and an empty one
    // accepts all.
    std::vector<Ref<StoryQuest>> available;
    // The result keeps the order of the selection and isn't sorted, so a caller that needs a
    // certain order must sort it.
    for (const Ref<StoryQuest>& quest : GetStoryQuests(questUIViews, firstStageUIViews)) {
        if (!excludedQuestIds.Contains(quest->questId) && quest->entityType == StoryQuest::EntityType::USER &&
            StoryQuestExtension::IsAvailable(*quest) && StoryQuestExtension::CanView(*quest) &&
            (!tabId || quest->tabId == tabId))
            available.push_back(quest);
    }
    return available;
}

// Only the view filters apply here, not the excluded ids, the entity type or the tab. The callback
// can therefore run for a quest that `GetAvailableStoryQuests` leaves out, and it doesn't say
// which quest it was. Callers should query the list again.
void StoryQuestStoreUtils::ObserveAvailableStoryQuests(const UIViews& questUIViews, const UIViews& firstStageUIViews,
                                                       const ObserverCallback<>& callback) {
    for (const Ref<StoryQuest>& quest : GetStoryQuests(questUIViews, firstStageUIViews)) {
        // Both sets matter, because a quest is listed only if it is available and can be viewed.
        // Either of them can be null.
        for (const Ref<PrerequisiteSet>& prerequisites : {quest->startingPrerequisites, quest->viewingPrerequisites}) {
            if (prerequisites)
                PrerequisiteService::ObserveWithPrerequisiteSet(*prerequisites, callback);
        }
    }
}

// The reference points into the cache, and a later call can rebuild that. Copy what must outlast a
// change to the instances.
const InstancesByQuestId& StoryQuestStoreUtils::InProgressStoryQuestInstancesByQuestId() {
    return inProgressInstances.GetValue();
}

} // namespace Pellory

#include "game/story/ui/quests/abstract_story_quest_stage_populator.h"

#include "game/common/player_facing_errors.h"
#include "game/core/stores/user_store.h"
#include "game/story/model/quests/story_quest_api.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_stage_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/quests/story_quest_utils.h"
#include "game/story/ui/quests/story_quest_display_setting.h"
#include "game/story/ui/quests/story_quest_service.h"
#include "game/story/ui/quests/story_quest_stage_rewards.h"
#include "game/story/ui/quests/ui_story_quest_service.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Returns a source that notifies its observers when the requirements of the stage's tasks change.
ObservationSource RequirementsOf(const Ref<StoryQuestTaskStage>& stage) {
    return [stage](const ObserverCallback<>& callback) -> Callback<> {
        StoryQuestTaskStageExtension::ObserveTaskRequirements(*stage, callback);
        return [callback] { PrerequisiteService::RemoveObservation(callback); };
    };
}

} // namespace

void AbstractStoryQuestStagePopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, quest, questInstance);
    SwitchToCurrentStage();
}

void AbstractStoryQuestStagePopulator::SwitchToCurrentStage() {
    const StoryQuestUtils::CurrentStage current = StoryQuestUtils::GetCurrentStage(quest, questInstance);
    stage = current.stage;
    stageInstance = current.stageInstance;
}

void AbstractStoryQuestStagePopulator::RuntimeInitialize() {
    AddCallback("on_start_quest", [this] { OnStartQuest(); });
    AddCallback("on_complete_stage", &AbstractStoryQuestStagePopulator::OnCompleteStage);
}

void AbstractStoryQuestStagePopulator::StartRuntimePopulating() {
    // The HUD switches to the quest with this id. If the quest has been started, the subclass sets the id when it shows
    // the quest. Clear it first, so that the HUD is notified even if the player looks at the same quest again.
    StoryQuestStore::Instance().lastViewedStoryQuestId.SetVal({});
    if (questInstance)
        FollowQuestInstance();
    else
        PopulateUnstartedQuest();
    MarkAsViewed();
}

void AbstractStoryQuestStagePopulator::MarkAsViewed() const {
    StoryQuestStore& store = StoryQuestStore::Instance();
    // In spite of its name, `ViewStoryQuest` opens nothing, but only marks the quest as viewed.
    if (quest)
        store.ViewStoryQuest(quest->questId);
    if (questInstance) {
        store.MarkStoryQuestInstanceAsViewed(questInstance->instanceId);
        store.MarkStoryQuestStageInstanceAsViewed(questInstance->stageInstanceId);
    }
}

void AbstractStoryQuestStagePopulator::FollowQuestInstance() {
    auto& instances = StoryQuestStore::Instance().storyQuestInstances;
    const int64_t id = questInstance->instanceId;
    observations.ObserveKey(instances, id, {this, &AbstractStoryQuestStagePopulator::OnQuestInstanceUpdate});
    OnQuestInstanceUpdate(/*previous=*/nullptr, instances.Get(id));
}

void AbstractStoryQuestStagePopulator::OnQuestInstanceUpdate(const Ref<StoryQuestInstance>& previous,
                                                             const Ref<StoryQuestInstance>& current) {
    if (!current)
        return DismissView();
    if (previous && previous->stageInstanceId != current->stageInstanceId) {
        // `stage` is still the finished stage. Shows its final state, which stays visible if this view can't show the
        // next stage.
        stageInstance = StoryQuestInstanceExtension::GetStageInstance(*previous);
        if (CanShow(stage))
            PopulateCurrentStage();
        stageObservations.Clear();
    }
    questInstance = current;
    SwitchToCurrentStage();
    if (!CanShow(stage))
        return;
    ReplaceStageObservers();
    PopulateCurrentStage();
    PopulateStartedQuest();
}

void AbstractStoryQuestStagePopulator::ReplaceStageObservers() {
    StoryQuestStore& store = StoryQuestStore::Instance();
    const ObserverCallback<> refresh{this, &AbstractStoryQuestStagePopulator::OnStageInstanceUpdate};
    const int64_t id = stageInstance->instanceId;
    stageObservations.Clear();
    stageObservations.Observe(KeyIn(store.storyQuestStageInstances, id), refresh);
    stageObservations.Observe(KeyIn(store.storyQuestStageInstanceProgressions, id), refresh);
    if (const auto taskStage = stage.As<StoryQuestTaskStage>())
        stageObservations.Observe(RequirementsOf(taskStage), refresh);
}

void AbstractStoryQuestStagePopulator::OnStageInstanceUpdate() {
    // Takes the new stage instance from the store, because each change replaces the object. If the instance was
    // removed, the view doesn't change.
    if (const auto current = StoryQuestStore::Instance().storyQuestStageInstances.Get(stageInstance->instanceId)) {
        stageInstance = current;
        PopulateCurrentStage();
        MarkAsViewed();
    }
}

void AbstractStoryQuestStagePopulator::OnStartQuest() {
    const auto onStarted =
        [self = Handle<AbstractStoryQuestStagePopulator>(this)](const Ref<StoryQuestGameStatePacket>& answer) {
            if (self)
                self->OnQuestStarted(answer);
        };
    StoryQuestAPI::StartStoryQuest(quest->entityType, /*entityId=*/UserStore::Instance().UserId(), quest->questId,
                                   onStarted, GetPlayerFacingFailureCallback(), /*retry=*/true);
}

void AbstractStoryQuestStagePopulator::OnQuestStarted(const Ref<StoryQuestGameStatePacket>& answer) {
    questInstance = StoryQuestService::FindInstance(answer, quest->questId);
    if (!questInstance)
        return;
    FollowQuestInstance();
    MarkAsViewed();
}

void AbstractStoryQuestStagePopulator::OnCompleteStage(const ListRef& args) {
    if (!CanShow(stage) || !questInstance)
        return;
    const auto onRevealed = [this, quest = quest, instanceId = questInstance->instanceId,
                             thisView = GetViewController()->viewHash] {
        const Ref<StoryQuestInstance> currentInstance = StoryQuestStore::Instance().storyQuestInstances.Get(instanceId);
        // Keep this view open if it can show the current stage, unless the quest has ended. After the end, the last
        // stage is still the current one.
        if (currentInstance && !StoryQuestInstanceExtension::IsEnded(*currentInstance) &&
            CanShow(StoryQuestUtils::GetCurrentStage(quest, currentInstance).stage))
            return;
        ViewManager& views = ViewManager::Instance();
        if (const std::optional<std::string> layer = views.GetLayerFromView(thisView)) {
            views.DismissAllViewsAboveLayer(*layer);
            views.DismissView(thisView);
        }
        // Shows the next stage if there is one, unless its style prevents this. In spite of the function's name, growth
        // quests can open, too, but their tasks only do so if their style asks for it.
        UIStoryQuestService::PresentQuestExcludingGrowthUiView(quest, currentInstance);
    };
    const auto tappedButton = args.Get(0).AsOrDefault<Handle<SceneNode>>();
    StoryQuestStageRewards::Collect(*questInstance, /*burstOrigin=*/tappedButton, {this, onRevealed});
}

bool AbstractStoryQuestStagePopulator::CanShow(const Ref<StoryQuestStage>& candidate) const {
    return candidate && supportedStageTypes.Contains(candidate->stageType);
}

void AbstractStoryQuestStagePopulator::Describe(Fields<AbstractStoryQuestStagePopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("displaySetting", &AbstractStoryQuestStagePopulator::displaySetting);
}

} // namespace Pellory

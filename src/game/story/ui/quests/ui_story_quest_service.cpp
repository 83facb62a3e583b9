/*
 * Chooses how a quest appears on screen from the type of its current stage. The two functions that
 * first filter by stage hand over to `PresentStoryQuest`, which looks up the stage again and
 * either opens a dialog or injects a conversation. Past quests bypass this path and go straight to
 * their own dialog. The lookup for links uses the same task test and the same choice of dialog,
 * but returns view parameters and opens nothing.
 */
#include "game/story/ui/quests/ui_story_quest_service.h"

#include "game/common/pellory_view_constants.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store_utils.h"
#include "game/story/model/quests/story_quest_utils.h"
#include "game/story/ui/quests/abstract_story_quest_stage_populator.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

// A null stage counts as no task, so callers can pass the result of `GetCurrentStage` unchecked.
bool IsTask(const Ref<StoryQuestStage>& stage) {
    return stage && stage->stageType == StoryQuestStage::StageType::TASK;
}

bool ShowsDetailOnStart(const StoryQuestStage& stage) {
    // This reads the `uiView` of the stage, while `GetTaskStageViewLayerPair` reads that of the
    // quest. The two are separate fields.
    const bool isGrowthTask = stage.stageType == StoryQuestStage::StageType::TASK && stage.uiView == UIView::GROWTH;
    return stage.style.Get("show_detail_view_on_start").AsOr(!isGrowthTask);
}

} // namespace

void UIStoryQuestService::PresentStoryQuest(const Ref<StoryQuest>& quest,
                                            const Ref<StoryQuestInstance>& questInstance) {
    if (!quest || !questInstance || StoryQuestInstanceExtension::IsCompleted(*questInstance))
        return;
    const auto [stage, stageInstance] = StoryQuestUtils::GetCurrentStage(quest, questInstance);
    // A task stage opens its dialog even if it has ended. Only the conversation branch requires a
    // stage instance that hasn't ended.
    if (IsTask(stage)) {
        ViewManager::Instance().PresentView(GetTaskStageViewLayerPair(*quest),
                                            AbstractStoryQuestStagePopulator::BuildArgs(quest, questInstance));
    } else if (stageInstance && !StoryQuestStageInstanceExtension::IsEnded(*stageInstance)) {
        ConversationStore::Instance().InjectStoryQuestConversation(stage, stageInstance);
    }
}

void UIStoryQuestService::PresentNonTaskStoryQuestStage(const Ref<StoryQuest>& quest,
                                                        const Ref<StoryQuestInstance>& questInstance,
                                                        const Ref<StoryQuestStage>& stage) {
    // `stage` serves only as a filter and isn't passed on, so it must be the quest's current
    // stage. With an older one, a task dialog could still open.
    if (stage && !IsTask(stage))
        PresentStoryQuest(quest, questInstance);
}

void UIStoryQuestService::PresentQuestExcludingGrowthUiView(const Ref<StoryQuest>& quest,
                                                            const Ref<StoryQuestInstance>& questInstance) {
    const Ref<StoryQuestStage> stage = StoryQuestUtils::GetCurrentStage(quest, questInstance).stage;
    if (stage && ShowsDetailOnStart(*stage))
        PresentStoryQuest(quest, questInstance);
}

void UIStoryQuestService::PresentPastStoryQuest(const Ref<StoryQuestInstance>& questInstance) {
    ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewPastStoryQuestDialog,
                                        ListRef{questInstance});
}

const ViewLayerPair& UIStoryQuestService::GetTaskStageViewLayerPair(const StoryQuest& quest) {
    const PelloryViewConstants& views = PelloryViewConstants::Instance();
    if (quest.uiView == UIView::STORE)
        return views.viewStoreQuestTaskStageDialog;
    if (quest.uiView == UIView::CRISIS)
        return views.viewCrisisQuestTaskStageDialog;
    if (quest.uiView == UIView::GAUNTLET)
        return views.viewGauntletQuestDialog;
    // Every other `uiView` ends here, for example `UIView::DAILY` or `UIView::GROWTH`.
    return views.viewStoryQuestTaskStageDialog;
}

std::optional<ListRef> UIStoryQuestService::GetViewParamsForStoryQuest(int questId) {
    const Ref<StoryQuest> quest = TechTreeStore::Tables().storyQuests[questId];
    if (!quest)
        return std::nullopt;
    const Ref<StoryQuestInstance> runningInstance =
        StoryQuestStoreUtils::InProgressStoryQuestInstancesByQuestId().Get(questId);
    // A running quest at a conversation stage has no dialog of its own, so it goes on to the check
    // for the quest list, like a quest without a running instance.
    if (runningInstance && IsTask(StoryQuestUtils::GetCurrentStage(quest, runningInstance).stage))
        return ViewLayerPairExtension::ToViewParams(
            GetTaskStageViewLayerPair(*quest), AbstractStoryQuestStagePopulator::BuildArgs(quest, runningInstance));
    // The list dialog gets no arguments, so the link doesn't tell it which quest was meant.
    if (StoryQuestExtension::CanView(*quest))
        return ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewStoryQuestListDialog);
    return std::nullopt;
}

} // namespace Pellory

/*
 * Adds the quest, conversation and tutorial types to the type registry that the caller passes in,
 * so that data can refer to them by name. The one public function hands the same registry to three
 * local helpers, one per area. They keep no state of their own, so the registry holds the whole
 * result.
 */
#include "game/story/story_registration.h"

#include "engine/data/type_registry.h"
#include "game/story/model/quests/story_quest_badges.h"
#include "game/story/scene/conversation_bubble_actor.h"
#include "game/story/scene/conversation_overlay_controller.h"
#include "game/story/scene/conversation_review_controller.h"
#include "game/story/ui/quests/auto_start_story_quest_controller.h"
#include "game/story/ui/quests/story_quest_cheat_provider.h"
#include "game/story/ui/quests/story_quest_display_setting.h"
#include "game/story/ui/quests/story_quest_hud_populator.h"
#include "game/story/ui/quests/story_quest_list_populator.h"
#include "game/story/ui/quests/story_quest_log_populator.h"
#include "game/story/ui/quests/story_quest_reward_populator.h"
#include "game/story/ui/quests/story_quest_task_stage_populators.h"
#include "game/story/ui/quests/task_view_populator.h"
#include "game/story/ui/tutorial/tutorial_controller.h"
#include "game/story/ui/tutorial/tutorial_ui_item.h"
#include "game/story/ui/tutorial/tutorial_ui_trigger.h"

namespace Pellory {
namespace {

void RegisterQuestTypes(TypeRegistry& registry) {
    registry.Add<StoryQuestDisplaySetting>().Add<StoryQuestCheatProvider>();
    // `AutoStartStoryQuestController` and `StoryQuestCheatProvider` are also added by a
    // `Registration` object in their own source files, so a change to how either is registered
    // concerns both places.
    registry.Add<AutoStartStoryQuestController>().Add<StoryQuestBadgeDataSource>();
    registry.Add<StoryQuestHudPopulator>().Add<TaskViewPopulator>().Add<StoryQuestListPopulator>();
    // These are two different types, whose names differ only in "Story" and "Store".
    registry.Add<StoryQuestTaskStagePopulator>().Add<StoreQuestTaskStagePopulator>();
    registry.Add<StoryQuestLogPopulator>().Add<StoryQuestRewardPopulator>().Add<StoryQuestTaskDetailPopulator>();
}

void RegisterConversationTypes(TypeRegistry& registry) {
    registry.Add<ConversationBubbleActor>().Add<ConversationElementController>().Add<ConversationReviewController>();
    // The string is separate from the C++ identifier, so renaming the function leaves the name
    // that data uses unchanged.
    registry.Add<ConversationOverlayController>().Method("OnConversationClicked",
                                                         &ConversationOverlayController::OnConversationClicked);
}

void RegisterTutorialTypes(TypeRegistry& registry) {
    registry.Add<TutorialController>();
    // `Wire` takes a function of the widget added just before it, so keep the two calls together.
    registry.Add<TutorialUIItem>().Add<TutorialUIItemWidget>().Wire(&TutorialUIItemWidget::Wire);
    registry.Add<TutorialUITrigger>().Add<TutorialUITriggerWidget>().Wire(&TutorialUITriggerWidget::Wire);
}

} // namespace

void RegisterStoryTypes(TypeRegistry& registry) {
    RegisterQuestTypes(registry);
    RegisterConversationTypes(registry);
    RegisterTutorialTypes(registry);
}

} // namespace Pellory

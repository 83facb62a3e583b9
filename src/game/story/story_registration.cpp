#include "game/story/story_registration.h"

#include "engine/data/type_registry.h"
#include "game/story/scene/conversation_bubble_actor.h"
#include "game/story/scene/conversation_overlay_controller.h"
#include "game/story/scene/conversation_review_controller.h"
#include "game/story/ui/quests/story_quest_display_setting.h"

namespace Pellory {
namespace {

void RegisterQuestTypes(TypeRegistry& registry) {
    registry.Add<StoryQuestDisplaySetting>();
}

void RegisterConversationTypes(TypeRegistry& registry) {
    registry.Add<ConversationBubbleActor>().Add<ConversationElementController>().Add<ConversationReviewController>();
    registry.Add<ConversationOverlayController>().Method("OnConversationClicked",
                                                         &ConversationOverlayController::OnConversationClicked);
}

} // namespace

void RegisterStoryTypes(TypeRegistry& registry) {
    RegisterQuestTypes(registry);
    RegisterConversationTypes(registry);
}

} // namespace Pellory

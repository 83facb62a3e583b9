/*
 * Records a tutorial conversation as shown once it has been played, and then takes it off the
 * store's list.
 */
#include "game/story/model/tutorial/tutorial_conversation_adapter.h"

#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/tutorial/tutorial_service.h"

namespace Pellory {

void TutorialConversationAdapter::PostComplete(const Handle<Component>&) {
    // Comes before the removal, so that the conversation is never both unlisted and unrecorded,
    // which would make it look due again.
    TutorialService::MarkTutorialConversationDisplayed(*GetTutorialConversation());
    ConversationStore::Instance().RemoveTutorialConversation(this);
}

bool TutorialConversationAdapter::Equals(const Object& other) const {
    const auto* that = dynamic_cast<const TutorialConversationAdapter*>(&other);
    return that && AreEqual(conversation, that->conversation);
}

} // namespace Pellory

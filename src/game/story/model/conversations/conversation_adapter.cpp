/*
 * Provides the parts of the conversation adapters that depend on the source: building the stages,
 * deciding whether a conversation may start, and cleaning up after it was played. The cleanup
 * either reports to the server or takes the adapter out of the store.
 */
#include "game/story/model/conversations/conversation_adapter.h"

#include "game/story/model/conversations/conversation_api.h"
#include "game/story/model/conversations/conversation_store.h"
#include "net/remote_client_utility.h"

namespace Pellory {

void AbstractConversationInstanceAdapter::PreComplete(const Handle<Component>&, const ListRef&, Completion<> complete,
                                                      Completion<>) {
    complete();
}

const DefinedConversationAdapter::Stages& DefinedConversationAdapter::GetStageAdapters() {
    // The adapters are created on the first call and then reused, so each stage keeps one adapter
    // for as long as this object lives.
    if (stages.empty()) {
        for (const Ref<ConversationStage>& stage : conversation->stages)
            stages.push_back(New<ConversationStageAdapter>(stage));
    }
    return stages;
}

bool DefinedConversationAdapter::CanStart(const Categories& activeCategories) const {
    const Ref<Conversation> triggeredConversation = conversation.As<Conversation>();
    // Only a `Conversation` in manual mode is held back. All other definitions may start at once.
    if (!triggeredConversation || triggeredConversation->triggerMode != Conversation::TriggerMode::MANUAL)
        return true;
    // A manual conversation without a category never starts, whatever is active.
    return triggeredConversation->triggerCategory && activeCategories.Contains(*triggeredConversation->triggerCategory);
}

void UserConversationAdapter::PostComplete(const Handle<Component>& caller) {
    // This marks the conversation as played, so `CanStart` returns false while the adapter is
    // still in the store's list.
    BaseConversationInstanceAdapter::PostComplete(caller);
    ConversationAPI::CompleteConversation(conversation.Cast<Conversation>()->id,
                                          RemoteClientUtility::GetDefaultSuccessCallback(),
                                          RemoteClientUtility::GetDefaultFailureCallback(), /*retry=*/true);
}

void UserTransientConversationAdapter::PostComplete(const Handle<Component>&) {
    ConversationStore::Instance().RemoveTransientConversation(this);
}

} // namespace Pellory

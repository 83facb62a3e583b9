#include "game/story/model/tutorial/tutorial_conversation_extension.h"

#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/tutorial/tutorial_conversation_adapter.h"
#include "game/story/model/tutorial/tutorial_store.h"

#include <algorithm>

namespace Pellory {
namespace {

bool WasShown(const TutorialConversation& conversation, bool inThisSitting) {
    const TutorialStore& store = TutorialStore::Instance();
    const auto shown = inThisSitting ? store.sessionTutorialConversations
                                     : store.storedTutorialConversations.value_or(TutorialStore::ShownConversations());
    const std::vector<int> subSteps = shown.Get(conversation.tutorialTrack).Get(conversation.tutorialStage);
    return std::ranges::find(subSteps, conversation.tutorialSubStep) != subSteps.end();
}

} // namespace

bool TutorialConversationExtension::ShouldDisplay(const TutorialConversation& conversation, int previousIndex,
                                                  int index) {
    return (conversation.resetOnTrigger && previousIndex < index) ||
           (conversation.resetOnLogin && !WasShown(conversation, /*inThisSitting=*/true)) ||
           !WasShown(conversation, /*inThisSitting=*/false);
}

bool TutorialConversationExtension::IsOver(const TutorialConversation& conversation) {
    const auto isListed = [&](const ConversationStore::Adapter& adapter) {
        const auto listed = adapter.As<TutorialConversationAdapter>();
        return listed && listed->GetTutorialConversation()->Equals(conversation);
    };
    return WasShown(conversation, conversation.resetOnLogin || conversation.resetOnTrigger) &&
           std::ranges::none_of(ConversationStore::Instance().tutorialConversations, isListed);
}

} // namespace Pellory

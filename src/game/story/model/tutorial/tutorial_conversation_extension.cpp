/*
 * Decides whether a tutorial conversation is due or over, by looking for its sub-step in the lists
 * that `TutorialService::MarkTutorialConversationDisplayed` fills. One list covers this session,
 * and the other is also stored.
 */
#include "game/story/model/tutorial/tutorial_conversation_extension.h"

#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/tutorial/tutorial_conversation_adapter.h"
#include "game/story/model/tutorial/tutorial_store.h"

#include <algorithm>

namespace Pellory {
namespace {

bool WasShown(const TutorialConversation& conversation, bool inThisSession) {
    const TutorialStore& store = TutorialStore::Instance();
    // Until the stored list has been loaded, it counts as empty, so no conversation passes as
    // shown in an earlier session.
    const auto shownConversations =
        inThisSession ? store.sessionTutorialConversations
                      : store.storedTutorialConversations.value_or(TutorialStore::ShownConversations());
    const std::vector<int> subSteps =
        shownConversations.Get(conversation.tutorialTrack).Get(conversation.tutorialStage);
    return std::ranges::find(subSteps, conversation.tutorialSubStep) != subSteps.end();
}

} // namespace

bool TutorialConversationExtension::ShouldDisplay(const TutorialConversation& conversation, int previousIndex,
                                                  int index) {
    // Moving from sub-step 1 to 2 triggers a `resetOnTrigger` conversation again. Staying at 2 or
    // going back to 1 doesn't.
    const bool hasAdvanced = previousIndex < index;
    return (conversation.resetOnTrigger && hasAdvanced) ||
           (conversation.resetOnLogin && !WasShown(conversation, /*inThisSession=*/true)) ||
           !WasShown(conversation, /*inThisSession=*/false);
}

bool TutorialConversationExtension::IsOver(const TutorialConversation& conversation) {
    const auto isStillListed = [&](const ConversationStore::Adapter& adapter) {
        const auto tutorialAdapter = adapter.As<TutorialConversationAdapter>();
        return tutorialAdapter && tutorialAdapter->GetTutorialConversation()->Equals(conversation);
    };
    // A conversation that can be shown again is only over if it was shown in this session. The store lists a
    // conversation until it has been played.
    const bool canRepeat = conversation.resetOnLogin || conversation.resetOnTrigger;
    // A `resetOnLogin` conversation that was shown only in an earlier session isn't over, because
    // just the session's list counts for it.
    return WasShown(conversation, /*inThisSession=*/canRepeat) &&
           std::ranges::none_of(ConversationStore::Instance().tutorialConversations, isStillListed);
}

} // namespace Pellory

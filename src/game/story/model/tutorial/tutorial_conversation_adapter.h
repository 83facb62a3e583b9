#pragma once

#include "game/story/model/conversations/conversation_adapter.h"
#include "game/story/records/tutorial_stage.h"

namespace Pellory {

/// Plays the conversation of a tutorial's sub-step, and records that it was shown. Two adapters are equal if their
/// conversations are equal.
class TutorialConversationAdapter : public DefinedConversationAdapter {
public:
    explicit TutorialConversationAdapter(const Ref<TutorialConversation>& conversation)
        : DefinedConversationAdapter(conversation) {}

    Ref<TutorialConversation> GetTutorialConversation() const { return conversation.Cast<TutorialConversation>(); }

    void PostComplete(const Handle<Component>& caller) override;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override { return conversation->GetHashCode(); }
};

} // namespace Pellory

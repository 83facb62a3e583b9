#pragma once

#include "foundation/localization/localized_string.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "game/story/model/conversations/conversation_stage_adapter.h"

namespace Pellory {

NAMED_ENUM(ReviewStoryType, Intro, Store, Help);

/// Has a character ask the player whether to go on, before the app store's own question for a rating.
class ConversationReviewController final : public SingletonBehaviour<ConversationReviewController> {
public:
    struct ReviewStory {
        ReviewStoryType type = ReviewStoryType::Intro;
        LocalizedString message;
        LocalizedString confirmText;
        LocalizedString cancelText;
        std::string characterName;
        std::string characterPrefabAddress;
        std::string bubblePrefabAddress;
        ConversationPosition bubblePosition = ConversationPosition::Left;
        std::string mood;

        static void Describe(Fields<ReviewStory>& fields);
    };

    /// One of the actions runs when the player has answered, and neither when there is no such story.
    void ShowReviewStory(ReviewStoryType type, Completion<> onContinue, Completion<> onCancel) const;

    static void Describe(Fields<ConversationReviewController>& fields);

private:
    /// Of each type, the first one counts.
    std::vector<ReviewStory> reviewStories;
};

} // namespace Pellory

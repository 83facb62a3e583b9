#pragma once

#include "foundation/localization/localized_string.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "game/story/model/conversations/conversation_stage_adapter.h"

namespace Pellory {

NAMED_ENUM(ReviewStoryType, Intro, Store, Help);

/// Lets a character ask the player about the game, for example whether they like it and want to rate it.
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

    /// Shows the question of this type, such as whether the player likes the game. Runs `onContinue` if they agree, and
    /// `onCancel` if they don't. If there is no question of this type, neither runs.
    void ShowReviewStory(ReviewStoryType type, Completion<> onContinue, Completion<> onCancel) const;

    static void Describe(Fields<ConversationReviewController>& fields);

private:
    /// The questions that characters can ask, normally one for each `ReviewStoryType`. If there are several for one
    /// type, the first one is used.
    std::vector<ReviewStory> reviewStories;
};

} // namespace Pellory

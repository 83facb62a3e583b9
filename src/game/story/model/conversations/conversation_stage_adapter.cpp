/*
 * Turns the style dictionary and the fields of a stage into the values that the overlay needs,
 * with a default where the style says nothing.
 */
#include "game/story/model/conversations/conversation_stage_adapter.h"

namespace Pellory {

ConversationBubbleAlignment StyledConversationStageAdapter::GetBubbleAlignment() const {
    using enum ConversationBubbleAlignment;
    // Built once, on the first call, and shared by all messages.
    static const Dictionary<std::string, ConversationBubbleAlignment> alignments{
        {Keys::STYLE_VALUE_BUBBLE_ALIGNMENT_TOP_LEFT, TopLeft},
        {Keys::STYLE_VALUE_BUBBLE_ALIGNMENT_TOP_MIDDLE, TopMiddle},
        {Keys::STYLE_VALUE_BUBBLE_ALIGNMENT_TOP_RIGHT, TopRight},
        {Keys::STYLE_VALUE_BUBBLE_ALIGNMENT_CENTER_LEFT, CenterLeft},
        {Keys::STYLE_VALUE_BUBBLE_ALIGNMENT_CENTER_MIDDLE, CenterMiddle},
        {Keys::STYLE_VALUE_BUBBLE_ALIGNMENT_CENTER_RIGHT, CenterRight},
        {Keys::STYLE_VALUE_BUBBLE_ALIGNMENT_BOTTOM_LEFT, BottomLeft},
        {Keys::STYLE_VALUE_BUBBLE_ALIGNMENT_BOTTOM_MIDDLE, BottomMiddle},
        {Keys::STYLE_VALUE_BUBBLE_ALIGNMENT_BOTTOM_RIGHT, BottomRight},
    };
    // A missing or unknown text leads to the default. `GetBubblePosition` is virtual, so the side
    // comes from the subclass: a `ConversationStage` with `onRight` set and no alignment in its
    // style gets `BottomRight`.
    return alignments.Get(StyleText(Keys::STYLE_KEY_BUBBLE_ALIGNMENT),
                          GetBubblePosition() == Position::Right ? BottomRight : BottomLeft);
}

float StyledConversationStageAdapter::GetBackgroundFade() const {
    return style.Get(Keys::STYLE_KEY_BACKGROUND_FADE).AsOr(DEFAULT_BACKGROUND_FADE);
}

std::vector<ConversationStageAdapter::Character> ConversationStageAdapter::GetCharacters() const {
    // The character stands on the bubble's side, which makes it the speaker.
    return {{conversationStage->characterAsset, conversationStage->characterName, StyleText(Keys::STYLE_KEY_MOOD_DATA),
             GetBubblePosition()}};
}

} // namespace Pellory

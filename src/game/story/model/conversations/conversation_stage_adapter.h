#pragma once

#include "game/story/records/conversation.h"

namespace Pellory {

NAMED_ENUM(ConversationPosition, Left, Right);
NAMED_ENUM(ConversationBubbleAlignment, TopLeft, TopMiddle, TopRight, CenterLeft, CenterMiddle, CenterRight, BottomLeft, BottomMiddle, BottomRight);

/// One message as the conversation player sees it. An empty address means the default, or none.
class AbstractConversationStageAdapter : public Object {
public:
    using Position = ConversationPosition;
    using BubbleAlignment = ConversationBubbleAlignment;

    struct Character {
        /// The close-up actor.
        std::string characterAsset;
        std::string characterName;
        /// Mood triggers, as JSON.
        std::string characterMood;
        Position position = Position::Left;
    };

    /// The one on the bubble's side speaks.
    virtual std::vector<Character> GetCharacters() const = 0;
    /// The voice's sound event.
    virtual std::string GetAudioAsset() const = 0;
    virtual std::string GetBubbleMessage() const = 0;
    virtual std::string GetBubblePrefabAddress() const = 0;
    virtual Position GetBubblePosition() const = 0;
    virtual BubbleAlignment GetBubbleAlignment() const = 0;
    virtual std::string GetBackgroundImageAddress() const = 0;
    virtual void PopulateWidgetData(const ValueDictionary& widgetData) const = 0;
    /// Despite the name, the voice chatters only for a stage that answers true.
    virtual bool IsAudioDisabled() const = 0;
    virtual bool IsTextAnimationDisabled() const = 0;
    virtual bool IsHeaderDisabled() const = 0;
    /// The speaker leaves when the next stage begins.
    virtual bool ShouldHideCharacterOnCompletion() const = 0;
    /// The alpha of the shade behind the bubble.
    virtual float GetBackgroundFade() const = 0;
};

/// A stage whose look comes from a style, in which a value of the wrong type counts as absent.
/// A subclass says who speaks, and what.
class StyledConversationStageAdapter : public AbstractConversationStageAdapter {
public:
    static constexpr float DEFAULT_BACKGROUND_FADE = 0.75f;

    static Position ConvertToPosition(std::string_view text) {
        return text == "right" ? Position::Right : Position::Left;
    }

    explicit StyledConversationStageAdapter(const ValueDictionary& style) : style(style) {}

    std::vector<Character> GetCharacters() const override { return {}; }
    std::string GetAudioAsset() const override { return Text(Keys::STYLE_KEY_AUDIO_ASSET); }
    std::string GetBubbleMessage() const override { return {}; }
    std::string GetBubblePrefabAddress() const override { return Text(Keys::STYLE_KEY_BUBBLE_ADDRESS); }
    Position GetBubblePosition() const override { return ConvertToPosition(Text(Keys::STYLE_KEY_BUBBLE_POSITION)); }
    /// By default at the bottom, on the speaker's side.
    BubbleAlignment GetBubbleAlignment() const override;
    std::string GetBackgroundImageAddress() const override { return Text(Keys::STYLE_KEY_BACKGROUND_IMAGE_ADDRESS); }
    void PopulateWidgetData(const ValueDictionary&) const override {}
    bool IsAudioDisabled() const override { return Flag(Keys::STYLE_KEY_AUDIO_DISABLED); }
    bool IsTextAnimationDisabled() const override { return Flag(Keys::STYLE_KEY_TEXT_ANIMATION_DISABLED); }
    bool IsHeaderDisabled() const override { return Flag(Keys::STYLE_KEY_HEADER_DISABLED); }
    bool ShouldHideCharacterOnCompletion() const override { return Flag(Keys::STYLE_KEY_HIDE_CHARACTER_ON_COMPLETION); }
    float GetBackgroundFade() const override;

protected:
    using Keys = ConversationStage;

    std::string Text(std::string_view key) const { return style.Get(key).AsOr<std::string>(); }
    bool Flag(std::string_view key) const { return style.Get(key).AsOr(false); }

    ValueDictionary style;
};

/// A stage as the server defines it, with one character.
class ConversationStageAdapter : public StyledConversationStageAdapter {
public:
    explicit ConversationStageAdapter(const Ref<ConversationStage>& stage)
        : StyledConversationStageAdapter(stage->style), conversationStage(stage) {}

    std::vector<Character> GetCharacters() const override;
    std::string GetAudioAsset() const override { return conversationStage->audioAsset; }
    std::string GetBubbleMessage() const override { return conversationStage->stageMessage; }
    std::string GetBubblePrefabAddress() const override { return conversationStage->styleAsset; }
    Position GetBubblePosition() const override {
        return conversationStage->onRight ? Position::Right : Position::Left;
    }

private:
    Ref<ConversationStage> conversationStage;
};

} // namespace Pellory

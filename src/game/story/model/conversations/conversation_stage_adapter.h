#pragma once

#include "game/story/records/conversation.h"

namespace Pellory {

NAMED_ENUM(ConversationPosition, Left, Right);
NAMED_ENUM(ConversationBubbleAlignment, TopLeft, TopMiddle, TopRight, CenterLeft, CenterMiddle, CenterRight, BottomLeft, BottomMiddle, BottomRight);

/// Gives `ConversationOverlayController` access to one message of a conversation. If a function returns an empty
/// address, the default asset is used, or none if there is no default.
class AbstractConversationStageAdapter : public Object {
public:
    using Position = ConversationPosition;
    using BubbleAlignment = ConversationBubbleAlignment;

    struct Character {
        /// The address of the character's `ConversationCloseupActor`.
        std::string characterAsset;
        std::string characterName;
        /// The animations and expressions during the message, as JSON for `ConversationTracker`.
        std::string characterMood;
        Position position = Position::Left;
    };

    /// The characters on the screen. The one on the same side as the bubble is the speaker.
    virtual std::vector<Character> GetCharacters() const = 0;
    /// The sound event of the speaker's voice.
    virtual std::string GetAudioAsset() const = 0;
    virtual std::string GetBubbleMessage() const = 0;
    virtual std::string GetBubblePrefabAddress() const = 0;
    virtual Position GetBubblePosition() const = 0;
    virtual BubbleAlignment GetBubbleAlignment() const = 0;
    virtual std::string GetBackgroundImageAddress() const = 0;
    virtual void PopulateWidgetData(const DictionaryRef& widgetData) const = 0;
    /// In spite of the name, the speaker's voice is heard only if this returns true.
    virtual bool IsAudioDisabled() const = 0;
    virtual bool IsTextAnimationDisabled() const = 0;
    virtual bool IsHeaderDisabled() const = 0;
    /// Whether the speaker leaves the screen when the next message begins.
    virtual bool ShouldHideCharacterOnCompletion() const = 0;
    /// The opacity of the shade behind the bubble, from 0 to 1.
    virtual float GetBackgroundFade() const = 0;
};

/// A message whose look is defined by a style dictionary. Subclasses provide the characters and the text.
class StyledConversationStageAdapter : public AbstractConversationStageAdapter {
public:
    static constexpr float DEFAULT_BACKGROUND_FADE = 0.75f;

    static Position ConvertToPosition(std::string_view text) {
        return text == "right" ? Position::Right : Position::Left;
    }

    explicit StyledConversationStageAdapter(const SharedDictionary& style) : style(style) {}

    std::vector<Character> GetCharacters() const override { return {}; }
    std::string GetAudioAsset() const override { return StyleText(Keys::STYLE_KEY_AUDIO_ASSET); }
    std::string GetBubbleMessage() const override { return {}; }
    std::string GetBubblePrefabAddress() const override { return StyleText(Keys::STYLE_KEY_BUBBLE_ADDRESS); }
    Position GetBubblePosition() const override {
        return ConvertToPosition(StyleText(Keys::STYLE_KEY_BUBBLE_POSITION));
    }
    /// Returns the alignment that the style asks for. By default, the bubble is at the bottom, on the speaker's side.
    BubbleAlignment GetBubbleAlignment() const override;
    std::string GetBackgroundImageAddress() const override {
        return StyleText(Keys::STYLE_KEY_BACKGROUND_IMAGE_ADDRESS);
    }
    void PopulateWidgetData(const DictionaryRef&) const override {}
    bool IsAudioDisabled() const override { return StyleFlag(Keys::STYLE_KEY_AUDIO_DISABLED); }
    bool IsTextAnimationDisabled() const override { return StyleFlag(Keys::STYLE_KEY_TEXT_ANIMATION_DISABLED); }
    bool IsHeaderDisabled() const override { return StyleFlag(Keys::STYLE_KEY_HEADER_DISABLED); }
    bool ShouldHideCharacterOnCompletion() const override {
        return StyleFlag(Keys::STYLE_KEY_HIDE_CHARACTER_ON_COMPLETION);
    }
    float GetBackgroundFade() const override;

protected:
    using Keys = ConversationStage;

    std::string StyleText(std::string_view key) const { return style.Get(key).AsOrDefault<std::string>(); }
    bool StyleFlag(std::string_view key) const { return style.Get(key).AsOr(false); }

    SharedDictionary style;
};

/// A message that the server has defined. The only character in its definition is the speaker.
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

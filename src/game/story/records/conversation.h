#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>
#include <vector>

namespace Pellory {

/// One message of a conversation.
struct ConversationStage : SharedRecord {
    static constexpr const char* STYLE_KEY_MOOD_DATA = "mood_data";
    static constexpr const char* STYLE_KEY_BACKGROUND_IMAGE_ADDRESS = "background_image_address";
    static constexpr const char* STYLE_KEY_BUBBLE_ALIGNMENT = "bubble_alignment";
    static constexpr const char* STYLE_KEY_AUDIO_DISABLED = "audio_disabled";
    static constexpr const char* STYLE_KEY_TEXT_ANIMATION_DISABLED = "text_animation_disabled";
    static constexpr const char* STYLE_KEY_HEADER_DISABLED = "header_disabled";
    static constexpr const char* STYLE_KEY_HIDE_CHARACTER_ON_COMPLETION = "hide_character_on_completion";
    static constexpr const char* STYLE_KEY_BACKGROUND_FADE = "background_fade";
    static constexpr const char* STYLE_KEY_AUDIO_ASSET = "audio_asset";
    static constexpr const char* STYLE_KEY_BUBBLE_ADDRESS = "bubble_address";
    static constexpr const char* STYLE_KEY_BUBBLE_POSITION = "bubble_position";
    static constexpr const char* STYLE_KEY_QUEST_GIVERS = "quest_givers";

    static constexpr const char* STYLE_CHARACTER_KEY_3D_ADDRESS = "3d_address";
    static constexpr const char* STYLE_CHARACTER_KEY_NAME_TEXT = "name_text";
    static constexpr const char* STYLE_CHARACTER_KEY_POSITION = "position";

    static constexpr const char* STYLE_VALUE_BUBBLE_ALIGNMENT_TOP_LEFT = "top_left";
    static constexpr const char* STYLE_VALUE_BUBBLE_ALIGNMENT_TOP_MIDDLE = "top_middle";
    static constexpr const char* STYLE_VALUE_BUBBLE_ALIGNMENT_TOP_RIGHT = "top_right";
    static constexpr const char* STYLE_VALUE_BUBBLE_ALIGNMENT_CENTER_LEFT = "center_left";
    static constexpr const char* STYLE_VALUE_BUBBLE_ALIGNMENT_CENTER_MIDDLE = "center_middle";
    static constexpr const char* STYLE_VALUE_BUBBLE_ALIGNMENT_CENTER_RIGHT = "center_right";
    static constexpr const char* STYLE_VALUE_BUBBLE_ALIGNMENT_BOTTOM_LEFT = "bottom_left";
    static constexpr const char* STYLE_VALUE_BUBBLE_ALIGNMENT_BOTTOM_MIDDLE = "bottom_middle";
    static constexpr const char* STYLE_VALUE_BUBBLE_ALIGNMENT_BOTTOM_RIGHT = "bottom_right";

    int conversationStage = 0;
    std::string characterAsset;
    std::string characterName;
    /// The text of the message. It may contain a placeholder for the player's name.
    std::string stageMessage;
    bool onRight = false;
    std::string audioAsset;
    /// The address of the speech bubble.
    std::string styleAsset;
    SharedDictionary style;

    static void Describe(Fields<ConversationStage>& fields);
};

/// A conversation that is shown over the current scene.
struct BaseConversation : SharedRecord {
    std::string conversationName;
    /// Conversations with a lower rank are played first.
    int sortRank = 0;
    std::vector<Ref<ConversationStage>> stages;

    static void Describe(Fields<BaseConversation>& fields);
};

/// When a conversation can begin. An `AUTOMATIC` one can begin at any time. A `MANUAL` one can only begin while its
/// `triggerCategory` is active. The category "NONE" becomes active when no screen is open and the player is idle.
NAMED_ENUM(ConversationTriggerMode, AUTOMATIC, MANUAL);
NAMED_ENUM(ConversationTriggerCategory, NONE, STORE, PVE, NODE);

/// A conversation that the server has defined. Two conversations are equal if they have the same id.
struct Conversation : BaseConversation {
    using TriggerMode = ConversationTriggerMode;
    using TriggerCategory = ConversationTriggerCategory;

    int id = 0;
    TriggerMode triggerMode = TriggerMode::AUTOMATIC;
    std::optional<TriggerCategory> triggerCategory;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override { return id; }

    static void Describe(Fields<Conversation>& fields);
};

struct RaidConversation : Conversation {};

} // namespace Pellory

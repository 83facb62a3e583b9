#pragma once

#include "engine/assets/asset.h"
#include "engine/scene/component.h"
#include "foundation/localization/localized_string.h"
#include "game/minigame/model/item_type.h"

namespace Engine {
class Image;
class RectTransform;
class Sprite;
class Text;
} // namespace Engine

namespace Pellory {

class StreamerPopulator;

enum class FakeChatMessageType { FIRST_COMMENTS, RANDOM, SCORE_ACCOMPLISHED, TEN_SECONDS_LEFT_MIX, FAIL, SUCCESS };

/// Who seems to watch the stream, and what they write.
struct FakeChatSettings : Asset {
    struct PlayerInfo {
        static void Describe(Fields<PlayerInfo>& fields);

        Ref<Sprite> imageProfile;
        LocalizedString userName;
    };

    // Neither gives the last one again if there are others. Null without any.

    const PlayerInfo* GetRandomUser(const std::string& lastName) const;
    const LocalizedString* GetRandomComment(FakeChatMessageType type, const std::string& lastComment) const;

    static void Describe(Fields<FakeChatSettings>& fields);

    std::vector<PlayerInfo> users;
    std::vector<LocalizedString> firstComments;
    std::vector<LocalizedString> randomMessages;
    std::vector<LocalizedString> scoreAccomplishedMessages;
    std::vector<LocalizedString> tenSecondsLeftMessages;
    std::vector<LocalizedString> failMessages;
    std::vector<LocalizedString> successMessages;

private:
    const std::vector<LocalizedString>& Comments(FakeChatMessageType type) const;
};

/// A line of the chat.
class StreamerChatMessage final : public Component {
public:
    void Setup(const FakeChatSettings::PlayerInfo& user, const LocalizedString& message);

    static void Describe(Fields<StreamerChatMessage>& fields);

private:
    Handle<Image> profilePicture;
    Handle<Text> nameText;
    Handle<Text> messageText;
};

/// A chat that scrolls by itself. What its viewers write follows the run.
class StreamerFakeChat final : public Component {
public:
    using MessageType = FakeChatMessageType;

    MessageType CurrentMessageType() const { return currentMessageType; }

    static void Describe(Fields<StreamerFakeChat>& fields);

protected:
    void OnStart() override;

private:
    void ScheduleScroll();
    void MoveContainer();
    void SetNextMessage();
    void Fill(StreamerChatMessage& line);
    void OnTimerUpdated(int secondsLeft);
    void OnExit();

    Handle<StreamerPopulator> streamerPopulator;
    Ref<FakeChatSettings> fakeChatSettings;
    /// How many scrolls fill the window; from then on the top line comes back at the bottom.
    int maxMessagesOnScreen = 2;
    std::vector<Handle<StreamerChatMessage>> messages;
    Handle<RectTransform> containerRectTransform;
    float messageContainerHeight = 100;
    float containerMoveDuration = 0.5f;
    float messageMinIntervalTime = 1;
    float messageMaxIntervalTime = 3;

    int messagesCounter = 0;
    std::string lastUser;
    std::string lastMessage;
    MessageType currentMessageType = MessageType::FIRST_COMMENTS;
};

} // namespace Pellory

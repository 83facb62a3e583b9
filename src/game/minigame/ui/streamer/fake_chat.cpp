#include "engine/assets/asset.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/scene/component.h"
#include "engine/text/text.h"
#include "engine/tween/tweens.h"
#include "foundation/collections/list_extension.h"
#include "foundation/localization/localized_string.h"
#include "game/minigame/model/item_type.h"
#include "game/minigame/ui/streamer/streamer_populator.h"
#include "runtime/fields.h"
#include "runtime/random.h"

namespace Pellory {
namespace {

enum class FakeChatMessageType { FIRST_COMMENTS, RANDOM, SCORE_ACCOMPLISHED, TEN_SECONDS_LEFT_MIX, FAIL, SUCCESS };

/// The invented viewers of the stream, and the comments that they write in its chat.
struct FakeChatSettings : Asset {
    struct PlayerInfo {
        static void Describe(Fields<PlayerInfo>& fields);

        Ref<Sprite> imageProfile;
        LocalizedString userName;
    };

    // This and the next function return a random entry that differs from the previous one, if possible. They return
    // null if the list is empty.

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

/// One message in the chat.
class StreamerChatMessage final : public Component {
public:
    void Setup(const FakeChatSettings::PlayerInfo& user, const LocalizedString& message);

    static void Describe(Fields<StreamerChatMessage>& fields);

private:
    Handle<Image> profilePicture;
    Handle<Text> nameText;
    Handle<Text> messageText;
};

/// A simulated chat, which scrolls by itself. Its comments match what happens in the run.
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
    /// The number of scrolls at the start that reuse no message. After each later one, the first message is reused as
    /// the last one.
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

/// Returns a random choice whose text differs from `last`. If no text differs, returns the first choice. Null if
/// `choices` is empty.
template <class T, class ToString>
const T* RandomOther(const std::vector<T>& choices, const std::string& last, ToString toString) {
    std::vector<const T*> others;
    for (const T& choice : choices) {
        if (toString(choice) != last)
            others.push_back(&choice);
    }
    if (others.empty())
        return choices.empty() ? nullptr : &choices.front();
    return ListExtension::GetRandomElement(others);
}

} // namespace

void FakeChatSettings::PlayerInfo::Describe(Fields<PlayerInfo>& fields) {
    fields.Add("picture", &PlayerInfo::imageProfile).Add("name", &PlayerInfo::userName);
}

void FakeChatSettings::Describe(Fields<FakeChatSettings>& fields) {
    fields.Add("users", &FakeChatSettings::users)
        .Add("firstComments", &FakeChatSettings::firstComments)
        .Add("randomMessages", &FakeChatSettings::randomMessages)
        .Add("scoreAccomplishedMessages", &FakeChatSettings::scoreAccomplishedMessages)
        .Add("tenSecondsLeftMessages", &FakeChatSettings::tenSecondsLeftMessages)
        .Add("failMessages", &FakeChatSettings::failMessages)
        .Add("successMessages", &FakeChatSettings::successMessages);
}

const FakeChatSettings::PlayerInfo* FakeChatSettings::GetRandomUser(const std::string& lastName) const {
    return RandomOther(users, lastName, [](const PlayerInfo& user) { return user.userName.ToString(); });
}

const LocalizedString* FakeChatSettings::GetRandomComment(FakeChatMessageType type,
                                                          const std::string& lastComment) const {
    return RandomOther(Comments(type), lastComment, [](const LocalizedString& comment) { return comment.ToString(); });
}

const std::vector<LocalizedString>& FakeChatSettings::Comments(FakeChatMessageType type) const {
    switch (type) {
    case FakeChatMessageType::RANDOM: return randomMessages;
    case FakeChatMessageType::SCORE_ACCOMPLISHED: return scoreAccomplishedMessages;
    case FakeChatMessageType::TEN_SECONDS_LEFT_MIX: return tenSecondsLeftMessages;
    case FakeChatMessageType::FAIL: return failMessages;
    case FakeChatMessageType::SUCCESS: return successMessages;
    default: return firstComments;
    }
}

void StreamerChatMessage::Describe(Fields<StreamerChatMessage>& fields) {
    fields.Add("picture", &StreamerChatMessage::profilePicture)
        .Add("name", &StreamerChatMessage::nameText)
        .Add("message", &StreamerChatMessage::messageText);
}

void StreamerChatMessage::Setup(const FakeChatSettings::PlayerInfo& user, const LocalizedString& message) {
    profilePicture->SetSprite(user.imageProfile);
    nameText->SetText(user.userName);
    messageText->SetText(message);
}

void StreamerFakeChat::Describe(Fields<StreamerFakeChat>& fields) {
    using Self = StreamerFakeChat;
    fields.Add("game", &Self::streamerPopulator)
        .Add("settings", &Self::fakeChatSettings)
        .Add("maxMessagesOnScreen", &Self::maxMessagesOnScreen)
        .Add("messages", &Self::messages)
        .Add("container", &Self::containerRectTransform)
        .Add("messageHeight", &Self::messageContainerHeight)
        .Add("minInterval", &Self::messageMinIntervalTime)
        .Add("maxInterval", &Self::messageMaxIntervalTime);
}

void StreamerFakeChat::OnStart() {
    if (AbstractWidgetPopulator::useDesignerData)
        return;
    streamerPopulator->OnCountdownStarted.Add({this, [this] { currentMessageType = MessageType::RANDOM; }});
    streamerPopulator->OnCollectedTargetPoints.Add(
        {this, [this] { currentMessageType = MessageType::SCORE_ACCOMPLISHED; }});
    streamerPopulator->OnTimerUpdated.Add({this, &StreamerFakeChat::OnTimerUpdated});
    streamerPopulator->OnExitStarted.Add({this, &StreamerFakeChat::OnExit});
    for (const Handle<StreamerChatMessage>& line : messages)
        Fill(*line);
    ScheduleScroll();
}

void StreamerFakeChat::OnTimerUpdated(int secondsLeft) {
    if (secondsLeft <= 10 && !streamerPopulator->State()->LevelWon())
        currentMessageType = MessageType::TEN_SECONDS_LEFT_MIX;
}

void StreamerFakeChat::OnExit() {
    currentMessageType = streamerPopulator->State()->LevelWon() ? MessageType::SUCCESS : MessageType::FAIL;
}

void StreamerFakeChat::ScheduleScroll() {
    Tweens::After(Random::Shared().Range(messageMinIntervalTime, messageMaxIntervalTime),
                  {this, &StreamerFakeChat::MoveContainer});
}

void StreamerFakeChat::MoveContainer() {
    const float targetY = containerRectTransform->AnchoredPosition().y + messageContainerHeight;
    const Tween move = Tweens::MoveAnchoredY(*containerRectTransform, targetY, containerMoveDuration);
    // `messagesCounter` counts the first scrolls, which only move the chat. After each later one, `SetNextMessage`
    // reuses the first message as the last one, and schedules the next scroll.
    if (messagesCounter < maxMessagesOnScreen) {
        ++messagesCounter;
        ScheduleScroll();
    } else {
        move.OnComplete({this, &StreamerFakeChat::SetNextMessage});
    }
}

void StreamerFakeChat::SetNextMessage() {
    // Reuse the first message, which has left the screen, as the last one. Then move the chat back down by one message,
    // because the others have moved up by one place.
    std::ranges::rotate(messages, messages.begin() + 1);
    Fill(*messages.back());
    messages.back()->Node().SetAsLastSibling();
    containerRectTransform->SetAnchoredPosition(containerRectTransform->AnchoredPosition() -
                                                Vector2(0, messageContainerHeight));
    ScheduleScroll();
}

void StreamerFakeChat::Fill(StreamerChatMessage& line) {
    // If possible, avoids the user and the comment of the previous message.
    const FakeChatSettings::PlayerInfo* user = fakeChatSettings->GetRandomUser(lastUser);
    const LocalizedString* comment = fakeChatSettings->GetRandomComment(currentMessageType, lastMessage);
    if (!user || !comment)
        return;
    lastUser = user->userName.ToString();
    lastMessage = comment->ToString();
    line.Setup(*user, *comment);
}

const Registration fakeChat([](TypeRegistry& types) {
    types.Add<FakeChatSettings>().Add<StreamerChatMessage>().Add<StreamerFakeChat>();
});

} // namespace Pellory

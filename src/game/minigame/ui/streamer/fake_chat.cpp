#include "game/minigame/ui/streamer/fake_chat.h"

#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/text/text.h"
#include "engine/tween/tweens.h"
#include "game/minigame/ui/streamer/streamer_populator.h"
#include "runtime/fields.h"
#include "runtime/random.h"

namespace Pellory {

using Self = StreamerFakeChat;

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

void Self::Describe(Fields<Self>& fields) {
    fields.Add("game", &Self::streamerPopulator)
        .Add("settings", &Self::fakeChatSettings)
        .Add("maxMessagesOnScreen", &Self::maxMessagesOnScreen)
        .Add("messages", &Self::messages)
        .Add("container", &Self::containerRectTransform)
        .Add("messageHeight", &Self::messageContainerHeight)
        .Add("minInterval", &Self::messageMinIntervalTime)
        .Add("maxInterval", &Self::messageMaxIntervalTime);
}

void Self::OnStart() {
    if (AbstractWidgetPopulator::useDesignerData)
        return;
    streamerPopulator->OnCountdownStarted.Add({this, [this] { currentMessageType = MessageType::RANDOM; }});
    streamerPopulator->OnCollectedTargetPoints.Add(
        {this, [this] { currentMessageType = MessageType::SCORE_ACCOMPLISHED; }});
    streamerPopulator->OnTimerUpdated.Add({this, &Self::OnTimerUpdated});
    streamerPopulator->OnExitStarted.Add({this, &Self::OnExit});
    for (const Handle<StreamerChatMessage>& line : messages)
        Fill(*line);
    ScheduleScroll();
}

void Self::OnTimerUpdated(int secondsLeft) {
    if (secondsLeft <= 10 && !streamerPopulator->State()->LevelWon())
        currentMessageType = MessageType::TEN_SECONDS_LEFT_MIX;
}

void Self::OnExit() {
    currentMessageType = streamerPopulator->State()->LevelWon() ? MessageType::SUCCESS : MessageType::FAIL;
}

void Self::ScheduleScroll() {
    Tweens::After(Random::Shared().Range(messageMinIntervalTime, messageMaxIntervalTime), {this, &Self::MoveContainer});
}

void Self::MoveContainer() {
    const float place = containerRectTransform->AnchoredPosition().y + messageContainerHeight;
    const Tween move = Tweens::MoveAnchoredY(*containerRectTransform, place, containerMoveDuration);
    if (messagesCounter < maxMessagesOnScreen) {
        ++messagesCounter;
        ScheduleScroll();
    } else {
        move.OnComplete({this, &Self::SetNextMessage});
    }
}

void Self::SetNextMessage() {
    std::ranges::rotate(messages, messages.begin() + 1);
    Fill(*messages.back());
    messages.back()->Node().SetAsLastSibling();
    containerRectTransform->SetAnchoredPosition(containerRectTransform->AnchoredPosition() -
                                                Vector2(0, messageContainerHeight));
    ScheduleScroll();
}

void Self::Fill(StreamerChatMessage& line) {
    const std::vector<LocalizedString>& texts = Messages();
    if (fakeChatSettings->users.empty() || texts.empty())
        return;
    const auto draw = [](size_t count) {
        return static_cast<size_t>(Random::Shared().Range(0, static_cast<int>(count)));
    };
    size_t user = draw(fakeChatSettings->users.size());
    if (user == lastUser)
        user = (user + 1) % fakeChatSettings->users.size();
    size_t text = draw(texts.size());
    if (texts[text].ToString() == lastMessage)
        text = (text + 1) % texts.size();
    lastUser = user;
    lastMessage = texts[text].ToString();
    line.Setup(fakeChatSettings->users[user], texts[text]);
}

const std::vector<LocalizedString>& Self::Messages() const {
    switch (currentMessageType) {
    case MessageType::RANDOM: return fakeChatSettings->randomMessages;
    case MessageType::SCORE_ACCOMPLISHED: return fakeChatSettings->scoreAccomplishedMessages;
    case MessageType::TEN_SECONDS_LEFT_MIX: return fakeChatSettings->tenSecondsLeftMessages;
    case MessageType::FAIL: return fakeChatSettings->failMessages;
    case MessageType::SUCCESS: return fakeChatSettings->successMessages;
    default: return fakeChatSettings->firstComments;
    }
}

} // namespace Pellory

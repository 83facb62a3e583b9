#include "game/chat/ui/channels/channel_sender.h"

#include "app/achievements/achievement_controller.h"
#include "foundation/localization/localized_string.h"
#include "game/chat/model/chat_api.h"
#include "game/chat/records/chat_message.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/groups/model/group_store.h"
#include "runtime/regex.h"
#include "runtime/unicode.h"
#include "ui/text/native_input_field.h"

namespace Pellory {
namespace {

/// Whether the text contains a cheat code, which is a command to the server. In the city's chat, such a text may exceed
/// the length limit.
bool HasCheatCode(const std::string& text) {
    static const Regex pattern(R"((/.*! [a-zA-Z0-9\s]*)+)");
    return pattern.IsMatch(text);
}

void PollChat() {
    ChatService::PollChat(/*force=*/true);
}

void OnMessageSent() {
    if (AchievementController* achievements = AchievementController::TryInstance())
        achievements->TryUnlock("message_count", /*value=*/1);
}

} // namespace

ChannelSender::ChannelSender(Channel channel, const Handle<NativeInputField>& field, const char* unfoldingStep,
                             int characterLimit)
    : channel(channel), input(New<ChatInput>(field, &PollChat, &OnMessageSent)), unfoldingStep(unfoldingStep),
      characterLimit(characterLimit) {}

void ChannelSender::OnInput(const std::string& text) {
    inputLength = Utf16Length(text);
}

void ChannelSender::PopulateCharacterCount(const DictionaryRef& channelTab) const {
    channelTab["chat_characters_remaining"] = characterLimit - inputLength;
    channelTab["is_chat_limit_exceeded"] = inputLength > characterLimit;
}

void ChannelSender::Send(const std::string& text) const {
    const std::optional<int> groupId = GroupStore::Instance().activeGroupId;
    if ((channel == Channel::Group && !groupId) || !EnsureCanSend(text))
        return;
    // `success` and `failure` come from `input`. They can clear the input field or explain a failure.
    if (channel == Channel::Group)
        input->Send<Ref<GroupChat>>(text, [&](const auto& success, const auto& failure) {
            ChatAPI::SendGroupChat(*groupId, text, /*shareCoordinate=*/false, success, failure, /*retry=*/false);
        });
    else
        input->Send<Ref<GlobalMessage>>(text, [&](const auto& success, const auto& failure) {
            const auto send = channel == Channel::Global ? &ChatAPI::SendGlobalMessage : &ChatAPI::SendCrossGlobalChat;
            send(text, success, failure, /*retry=*/false);
        });
}

bool ChannelSender::EnsureCanSend(const std::string& text) const {
    if (text.empty())
        return false;
    const bool isChatLocked = UIUnfoldingService::DisplayViewIfNotUnfolded(unfoldingStep);
    if (isChatLocked)
        return false;
    // The text comes from the input field, so `OnInput` has already measured it.
    if (inputLength <= characterLimit)
        return true;
    if (channel == Channel::Global && HasCheatCode(text))
        return true;
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic,
                                                      LocalizedString("The text is too long, try to make it shorter!"));
    return false;
}

} // namespace Pellory

/*
 * Tracks the length of the player's text in each channel and sends the text to the server.
 * AddWriting must come first for a channel, because typing and sending both look up its entry. A
 * change of the text updates the stored length, and a text to be sent must pass CanSend before the
 * channel's ChatInput makes the server call.
 */
#include "app/achievements/achievement_controller.h"
#include "game/chat/model/chat_api.h"
#include "game/chat/records/chat_message.h"
#include "game/chat/ui/channels/chat_dialog_populator.h"
#include "game/chat/ui/chat_input.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/groups/model/group_store.h"
#include "runtime/regex.h"
#include "runtime/unicode.h"
#include "ui/text/native_input_field.h"

// What the player writes in the channels.

namespace Pellory {
namespace {

/// Commands to the server, which may be longer than a message.
bool HasCheatCode(const std::string& text) {
    // A match needs a slash and, somewhere after it, an exclamation mark followed by a space: "/a!
    // b" matches, "/a b" doesn't.
    static const Regex pattern(R"((/.*! [a-zA-Z0-9\s]*)+)");
    return pattern.IsMatch(text);
}

void OnMessageSent() {
    if (AchievementController* achievements = AchievementController::TryInstance())
        achievements->TryUnlock("message_count", 1);
}

} // namespace

void ChatDialogPopulator::AddWriting(Channel channel, const Handle<NativeInputField>& field, const char* unfoldingStep,
                                     int limit) {
    writings[channel] = {
        .input = New<ChatInput>(field, &OnMessageSent), .unfoldingStep = unfoldingStep, .characterLimit = limit};
}

void ChatDialogPopulator::PopulateCharacterCount(Channel channel) {
    const ValueDictionary& item = channelTabItems.at(channel).channelTabItem;
    const auto found = writings.find(channel);
    // Set before the return, so that a channel without a writing gets an explicit false.
    item["has_character_limit"] = found != writings.end();
    if (found == writings.end())
        return;
    const auto& [limit, count] = std::pair(found->second.characterLimit, found->second.characterCount);
    item["chat_characters_remaining"] = limit - count;
    // The limit itself is still allowed: with a limit of 100, a count of 100 leaves 0 and isn't
    // exceeded, but 101 is.
    item["is_chat_limit_exceeded"] = count > limit;
}

void ChatDialogPopulator::OnInputChat(int channel, const std::string& text) {
    // The length is in UTF-16 code units, so a character outside the Basic Multilingual Plane,
    // such as most emoji, counts as two.
    writings.at(static_cast<Channel>(channel)).characterCount = Utf16Length(text);
    PopulateCharacterCount(static_cast<Channel>(channel));
    SetDirty();
}

void ChatDialogPopulator::OnSendGlobalChat(const std::string& text) {
    if (!CanSend(Channel::Global, text))
        return;
    // The lambda can capture by reference because Send calls it before returning. The server's
    // answer comes later, through callbacks that hold their own copy of the text.
    writings.at(Channel::Global).input->Send<Ref<GlobalMessage>>(text, [&](const auto& success, const auto& failure) {
        ChatAPI::SendGlobalMessage(text, success, failure, /*retry=*/false);
    });
}

void ChatDialogPopulator::OnSendGroupChat(const std::string& text) {
    // Copied once, so that the check and the call use the same group. Without a group, nothing is
    // sent and no toast appears.
    const std::optional<int> groupId = GroupStore::Instance().activeGroupId;
    if (!groupId || !CanSend(Channel::Group, text))
        return;
    writings.at(Channel::Group).input->Send<Ref<GroupChat>>(text, [&](const auto& success, const auto& failure) {
        ChatAPI::SendGroupChat(*groupId, text, /*shareCoordinate=*/false, success, failure, /*retry=*/false);
    });
}

void ChatDialogPopulator::OnSendCrossGlobalChat(const std::string& text) {
    if (!CanSend(Channel::CrossGlobal, text))
        return;
    writings.at(Channel::CrossGlobal)
        .input->Send<Ref<GlobalMessage>>(text, [&](const auto& success, const auto& failure) {
            ChatAPI::SendCrossGlobalChat(text, success, failure, /*retry=*/false);
        });
}

bool ChatDialogPopulator::CanSend(Channel channel, const std::string& text) const {
    const Writing& writing = writings.at(channel);
    // An empty text stops here first, so it neither opens the unfolding view nor shows a toast.
    if (text.empty() || UIUnfoldingService::DisplayViewIfNotUnfolded(writing.unfoldingStep))
        return false;
    // This compares the count last stored by OnInputChat, not the length of `text`. The pattern is
    // tried only for a text over the limit, and only in the global channel.
    if (writing.characterCount <= writing.characterLimit || (channel == Channel::Global && HasCheatCode(text)))
        return true;
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic,
                                                      LocalizedString("The text is too long, try to make it shorter!"));
    return false;
}

} // namespace Pellory

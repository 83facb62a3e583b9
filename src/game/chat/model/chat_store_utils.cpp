/*
 * Builds the message lists that the chat screens show from what the chat stores hold. Each list is
 * a new vector, so filtering and sorting it leaves the stores' own lists unchanged. The three
 * channels share one filter, and `CombineChatMessages` merges their results with the private
 * previews by time. Announcements are combined separately, from the lists of their categories.
 */
#include "game/chat/model/chat_store_utils.h"

#include "game/chat/model/block_store.h"
#include "game/chat/model/chat_store.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/private_chat_store_utils.h"
#include "game/chat/records/chat_message.h"
#include "game/core/stores/user_store.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Pellory {

ChatStoreUtils::Messages ChatStoreUtils::FilterChatMessages(const ChatMessageList& channel) {
    Messages messages = channel.Messages();
    // A message without a `userId` has no sender to look up, so only `IsRemoved` can leave it out.
    std::erase_if(messages, [](const Ref<ChatMessage>& message) {
        return ChatMessageExtension::IsRemoved(*message) ||
               (message->userId && BlockStoreUtils::IsBlockedUser(*message->userId));
    });
    return messages;
}

ChatStoreUtils::Messages ChatStoreUtils::FilteredGlobalMessages() {
    return FilterChatMessages(ChatStore::Instance().globalMessages);
}

ChatStoreUtils::Messages ChatStoreUtils::FilteredCrossGlobalMessages() {
    return FilterChatMessages(ChatStore::Instance().crossGlobalMessages);
}

ChatStoreUtils::Messages ChatStoreUtils::FilteredGroupChats() {
    return FilterChatMessages(ChatStore::Instance().groupChats);
}

std::vector<Ref<PrivateMessage>> ChatStoreUtils::PrivatePreviews() {
    std::vector<Ref<PrivateMessage>> previews;
    for (const int userId : PrivateChatStoreUtils::SortedPreviewUserIds())
        previews.push_back(PrivateChatStore::Instance().previewsByUser.At(userId));
    // The oldest message comes first, as in the other channels.
    std::ranges::reverse(previews);
    return previews;
}

std::vector<Ref<Object>> ChatStoreUtils::CombineChatMessages() {
    std::vector<std::pair<int64_t, Ref<Object>>> messagesWithTime;
    // Generic, because the lists hold two types of message. The time is kept beside each message,
    // so that the sort can compare both types.
    const auto addMessages = [&](const auto& messages) {
        for (const auto& message : messages)
            messagesWithTime.emplace_back(message->timestamp, message);
    };
    // The sort is stable, so messages with the same timestamp stay in the order of these calls.
    addMessages(PrivatePreviews());
    addMessages(FilteredGroupChats());
    addMessages(FilteredCrossGlobalMessages());
    addMessages(FilteredGlobalMessages());
    // For example, a private message and a city message that both have the timestamp 50 end up
    // with the private one first.
    SortBy(messagesWithTime, [](const auto& entry) { return entry.first; });

    std::vector<Ref<Object>> merged;
    for (auto& [timestamp, message] : messagesWithTime)
        merged.push_back(std::move(message));
    return merged;
}

ChatStoreUtils::Messages ChatStoreUtils::CombineAnnouncements(bool global) {
    Messages combined;
    for (const auto& [category, announcements] : ChatStore::Instance().announcementsByCategory) {
        if (AnnouncementExtension::IsGlobal(category) == global)
            std::ranges::copy(announcements.Messages(), std::back_inserter(combined));
    }
    const auto oldestFirst = [](const Ref<ChatMessage>& a, const Ref<ChatMessage>& b) { return a->CompareTo(*b); };
    // Until here the announcements are grouped by category, and sorted only within each group.
    Sort(combined, oldestFirst);
    return combined;
}

std::optional<int> ChatStoreUtils::GetCachedUserAvatarId(std::optional<int> userId) {
    if (!userId)
        return std::nullopt;
    // The player's own avatar comes from their user record, so it doesn't depend on what the chat
    // has cached.
    if (const Ref<User> player = UserStore::Instance().GetGameUser(); player && player->userId == userId)
        return player->avatarId;
    return ChatStore::Instance().userAvatarMapping.GetAvatarId(*userId);
}

} // namespace Pellory

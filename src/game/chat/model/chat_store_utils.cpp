#include "game/chat/model/chat_store_utils.h"

#include "game/chat/model/block_store.h"
#include "game/chat/model/chat_store.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/private_chat_store_utils.h"
#include "game/chat/records/chat_message.h"
#include "game/core/stores/user_store.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

/// A place in one of the lists that are being merged.
template <class Message>
class Cursor {
public:
    explicit Cursor(std::vector<Ref<Message>> messages) : messages(std::move(messages)) {}

    /// The next one if it is no later than `bound`, or else null.
    Ref<Message> TakeUpTo(int bound) {
        return next < messages.size() && messages[next]->timestamp <= bound ? messages[next++] : nullptr;
    }

    void MoveUpTo(int bound, std::vector<Ref<Object>>& merged) {
        while (const Ref<Message> message = TakeUpTo(bound))
            merged.push_back(message);
    }

private:
    std::vector<Ref<Message>> messages;
    size_t next = 0;
};

std::vector<Ref<PrivateMessage>> PreviewsOldestFirst() {
    std::vector<Ref<PrivateMessage>> previews;
    for (const int userId : PrivateChatStoreUtils::SortedPreviewUserIds())
        previews.push_back(PrivateChatStore::Instance().previewsByUser.At(userId));
    std::ranges::reverse(previews);
    return previews;
}

} // namespace

ChatStoreUtils::Messages ChatStoreUtils::FilterChatMessages(const ChatMessageList& channel) {
    Messages messages = channel.Messages();
    std::erase_if(messages, [](const Ref<ChatMessage>& message) {
        return message->userId && BlockStoreUtils::IsBlockedUser(*message->userId);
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

std::vector<Ref<Object>> ChatStoreUtils::CombineChatMessages() {
    Cursor groupChats(FilteredGroupChats());
    Cursor previews(PreviewsOldestFirst());
    Cursor crossGlobalMessages(FilteredCrossGlobalMessages());

    std::vector<Ref<Object>> merged;
    const auto mergeUpTo = [&](int bound) {
        while (const Ref<ChatMessage> groupChat = groupChats.TakeUpTo(bound)) {
            previews.MoveUpTo(groupChat->timestamp, merged);
            merged.push_back(groupChat);
        }
        previews.MoveUpTo(bound, merged);
        crossGlobalMessages.MoveUpTo(bound, merged);
    };
    for (const Ref<ChatMessage>& message : FilteredGlobalMessages()) {
        mergeUpTo(message->timestamp);
        merged.push_back(message);
    }
    mergeUpTo(std::numeric_limits<int>::max());
    return merged;
}

ChatStoreUtils::Messages ChatStoreUtils::CombineAnnouncements(bool global) {
    Messages combined;
    for (const auto& [category, announcements] : ChatStore::Instance().announcementsByCategory) {
        if (AnnouncementExtension::IsGlobal(category) == global)
            std::ranges::move(announcements.Messages(), std::back_inserter(combined));
    }
    Sort(combined, [](const Ref<ChatMessage>& a, const Ref<ChatMessage>& b) { return a->CompareTo(*b); });
    return combined;
}

std::optional<int> ChatStoreUtils::GetCachedUserAvatarId(std::optional<int> userId) {
    if (!userId)
        return std::nullopt;
    if (const Ref<User> player = UserStore::Instance().GetGameUser(); player && player->userId == userId)
        return player->avatarId;
    return ChatStore::Instance().userAvatarMapping.GetAvatarId(*userId);
}

} // namespace Pellory

/*
 * Holds the messages of a channel by id, next to a list of the ids in ascending order. Both must
 * always contain the same ids, so each change here touches both.
 */
#include "game/chat/model/chat_message_list.h"

#include "game/chat/records/chat_message.h"

#include <algorithm>

namespace Pellory {

std::vector<Ref<ChatMessage>> ChatMessageList::Messages() const {
    std::vector<Ref<ChatMessage>> ordered;
    for (const int id : idList)
        ordered.push_back(messages.At(id));
    return ordered;
}

bool ChatMessageList::Add(const Ref<ChatMessage>& message) {
    // A message that is already known leaves both containers unchanged, so no id is listed twice.
    if (!messages.TryAdd(message->id, message))
        return false;
    // Inserts the id in sorted order, because a poll can bring messages that are older than those already pushed.
    const std::vector<int>& ids = idList.Items();
    // With the ids 3, 5 and 9, a message with id 7 is inserted at index 2.
    idList.Insert(static_cast<int>(std::ranges::upper_bound(ids, message->id) - ids.begin()), message->id);
    return true;
}

std::vector<Ref<ChatMessage>> ChatMessageList::Prune() {
    const int excessCount = idList.Count() - MAX_MESSAGE_COUNT;
    if (excessCount <= 0)
        return {};
    std::vector<Ref<ChatMessage>> removedMessages;
    // Takes the lowest ids, which are the oldest messages. The list is shortened only after the
    // loop, so that the indexes stay valid.
    for (int index = 0; index < excessCount; ++index)
        removedMessages.push_back(*messages.Take(idList[index]));
    idList.RemoveRange(0, excessCount);
    return removedMessages;
}

void ChatMessageList::Clear() {
    messages.Clear();
    idList.Clear();
}

} // namespace Pellory

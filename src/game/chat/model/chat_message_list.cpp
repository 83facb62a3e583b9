#include "game/chat/model/chat_message_list.h"

#include "game/chat/records/chat_message.h"

namespace Pellory {

std::vector<Ref<ChatMessage>> ChatMessageList::Messages() const {
    return messages.Values();
}

bool ChatMessageList::Add(const Ref<ChatMessage>& message) {
    if (!messages.TryAdd(message->id, message))
        return false;
    idList.Add(message->id);
    return true;
}

std::vector<Ref<ChatMessage>> ChatMessageList::Prune() {
    const int excess = idList.Count() - MAX_MESSAGE_COUNT;
    if (excess <= 0)
        return {};
    std::vector<Ref<ChatMessage>> dropped;
    for (int index = 0; index < excess; ++index)
        dropped.push_back(*messages.Take(idList[index]));
    idList.RemoveRange(0, excess);
    return dropped;
}

void ChatMessageList::Clear() {
    messages.Clear();
    idList.Clear();
}

} // namespace Pellory

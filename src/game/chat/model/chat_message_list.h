#pragma once

#include "observation/observable_list.h"
#include "runtime/dictionary.h"

namespace Pellory {

struct ChatMessage;

/// The newest messages of one channel, or the newest announcements of one category, sorted by id.
class ChatMessageList {
public:
    static constexpr int MAX_MESSAGE_COUNT = 100;

    /// Returns null if the list doesn't contain the message.
    Ref<ChatMessage> Get(int id) const { return messages.Get(id); }
    std::vector<Ref<ChatMessage>> Messages() const;

    /// Returns false, and changes nothing, if the list already contains a message with this id.
    bool Add(const Ref<ChatMessage>& message);
    /// Removes the oldest messages if there are more than `MAX_MESSAGE_COUNT`, and returns them.
    std::vector<Ref<ChatMessage>> Prune();
    void Clear();

    /// The sorted ids of the messages. Views observe it to notice changes of the list.
    ObservableList<int> idList;

private:
    Dictionary<int, Ref<ChatMessage>> messages;
};

} // namespace Pellory

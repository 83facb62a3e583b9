#pragma once

#include "observation/observable_list.h"
#include "runtime/dictionary.h"

namespace Pellory {

struct ChatMessage;

/// The newest messages of one channel, or the announcements of one category, in the order they were written.
class ChatMessageList {
public:
    static constexpr int MAX_MESSAGE_COUNT = 100;

    /// Null when it is not kept.
    Ref<ChatMessage> Get(int id) const { return messages.Get(id); }
    std::vector<Ref<ChatMessage>> Messages() const;

    /// False when its id is there already.
    bool Add(const Ref<ChatMessage>& message);
    /// Drops the oldest beyond the limit, and returns them.
    std::vector<Ref<ChatMessage>> Prune();
    void Clear();

    /// For views to observe.
    ObservableList<int> idList;

private:
    Dictionary<int, Ref<ChatMessage>> messages;
};

} // namespace Pellory

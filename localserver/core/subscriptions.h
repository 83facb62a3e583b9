#pragma once

#include "runtime/value.h"

namespace LocalServer {
using namespace Engine;

/// Whom a push is for. What is left out does not narrow it.
struct Audience {
    /// Those subscribed to this channel, such as "game/subscribe/group_chat/"...
    std::string channel;
    /// ...with a query that has these members, or lists that hold them. Of a list here, one will do.
    ValueDictionary where;
    std::optional<int> userId;
    std::optional<int> exceptUserId;
};

/// The channels of one socket.
class Subscriptions {
public:
    /// A query with "replace" takes the place of the channel's earlier ones. Of too many, the oldest makes room.
    void Add(const std::string& channel, const ValueDictionary& query);
    void Remove(const std::string& channel, const ValueDictionary& query);

    bool Includes(const std::string& channel, const ValueDictionary& where) const;

private:
    Dictionary<std::string, std::vector<ValueDictionary>> queries;
};

} // namespace LocalServer

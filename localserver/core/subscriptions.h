#pragma once

#include "runtime/value.h"

namespace LocalServer {
using namespace Engine;

/// The conditions that a socket must meet to receive a push. A condition that isn't set doesn't count.
struct Audience {
    /// The push is only sent to sockets that have subscribed to this channel, such as "game/subscribe/group_chat/".
    std::string channel;
    /// The push is only sent to sockets whose subscription has these members in its query. If a member is a list, here
    /// or in the query, one matching item is enough.
    DictionaryRef where;
    std::optional<int> userId;
    std::optional<int> exceptUserId;
};

/// The subscriptions of one socket. A subscription consists of a channel and a query.
class Subscriptions {
public:
    /// Adds a subscription. If the query contains "replace" with the value true, this removes the socket's earlier
    /// subscriptions to the channel. If there are too many subscriptions to the channel, this removes the oldest.
    void Add(const std::string& channel, const DictionaryRef& query);
    void Remove(const std::string& channel, const DictionaryRef& query);

    bool Includes(const std::string& channel, const DictionaryRef& requiredMembers) const;

private:
    Dictionary<std::string, std::vector<DictionaryRef>> queries;
};

} // namespace LocalServer

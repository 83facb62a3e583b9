#pragma once

#include "runtime/value.h"

namespace LocalServer {
using namespace Engine;

/// Who receives a push. Each member that is set narrows the audience.
struct Audience {
    /// Only sockets that have subscribed to this channel, such as "game/subscribe/group_chat/".
    std::string channel;
    /// Only subscriptions whose query has these members. Where a value is a list, one common item is enough.
    ValueDictionary where;
    std::optional<int> userId;
    std::optional<int> exceptUserId;
};

/// The channels to which one socket has subscribed.
class Subscriptions {
public:
    /// A query with "replace" replaces the earlier queries for the channel. When there are too many, the oldest is
    /// dropped.
    void Add(const std::string& channel, const ValueDictionary& query);
    void Remove(const std::string& channel, const ValueDictionary& query);

    bool Includes(const std::string& channel, const ValueDictionary& where) const;

private:
    Dictionary<std::string, std::vector<ValueDictionary>> queries;
};

} // namespace LocalServer

#include "localserver/core/subscriptions.h"

#include <algorithm>

namespace LocalServer {
namespace {

/// How many subscriptions a socket can have for the same channel. Each has another query, such as another part of the
/// map. If there are more, the oldest one is removed.
constexpr size_t maxQueries = 50;

bool Covers(const Value& subscribedValue, const Value& wantedValue) {
    if (wantedValue.IsList())
        return std::ranges::any_of(wantedValue.AsList(),
                                   [&](const Value& item) { return Covers(subscribedValue, item); });
    return subscribedValue == wantedValue ||
           std::ranges::count(subscribedValue.AsOrDefault<ListRef>().Items(), wantedValue) > 0;
}

bool Matches(const DictionaryRef& query, const DictionaryRef& requiredMembers) {
    for (const auto& [key, wanted] : requiredMembers) {
        if (!Covers(query.Get(key), wanted))
            return false;
    }
    return true;
}

} // namespace

void Subscriptions::Add(const std::string& channel, const DictionaryRef& query) {
    if (query.Get("replace").AsOr(false))
        queries.Remove(channel);
    // An identical subscription moves to the end, because the oldest ones are at the front.
    Remove(channel, query);
    std::vector<DictionaryRef>& queriesOfChannel = queries[channel];
    queriesOfChannel.push_back(query);
    if (queriesOfChannel.size() > maxQueries)
        queriesOfChannel.erase(queriesOfChannel.begin());
}

void Subscriptions::Remove(const std::string& channel, const DictionaryRef& query) {
    std::erase(queries[channel], query);
}

bool Subscriptions::Includes(const std::string& channel, const DictionaryRef& requiredMembers) const {
    return std::ranges::any_of(queries.Get(channel),
                               [&](const auto& query) { return Matches(query, requiredMembers); });
}

} // namespace LocalServer

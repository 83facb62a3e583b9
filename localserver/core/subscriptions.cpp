#include "localserver/core/subscriptions.h"

#include <algorithm>

namespace LocalServer {
namespace {

/// How many subscriptions a socket can have for the same channel. Each has another query, such as another part of the
/// map. If there are more, the oldest one is removed.
constexpr size_t mostQueries = 50;

bool Covers(const Value& subscribed, const Value& wanted) {
    if (wanted.IsList())
        return std::ranges::any_of(wanted.AsList(), [&](const Value& item) { return Covers(subscribed, item); });
    return subscribed == wanted || std::ranges::count(subscribed.AsOr<ValueList>().Items(), wanted) > 0;
}

bool Matches(const ValueDictionary& query, const ValueDictionary& where) {
    for (const auto& [key, wanted] : where) {
        if (!Covers(query.Get(key), wanted))
            return false;
    }
    return true;
}

} // namespace

void Subscriptions::Add(const std::string& channel, const ValueDictionary& query) {
    if (query.Get("replace").AsOr(false))
        queries.Remove(channel);
    Remove(channel, query);
    std::vector<ValueDictionary>& all = queries[channel];
    all.push_back(query);
    if (all.size() > mostQueries)
        all.erase(all.begin());
}

void Subscriptions::Remove(const std::string& channel, const ValueDictionary& query) {
    std::erase(queries[channel], query);
}

bool Subscriptions::Includes(const std::string& channel, const ValueDictionary& where) const {
    return std::ranges::any_of(queries.Get(channel), [&](const auto& query) { return Matches(query, where); });
}

} // namespace LocalServer

#include "localserver/core/changes.h"

namespace LocalServer {
namespace {

constexpr const char* rowVersionKey = "row_version";

/// Returns `after` without the rows that haven't changed. A row is a dictionary with a "row_version". The rows can be
/// in nested dictionaries, such as {"instances": {"5": {"row_version": 1}}}. A null in place of a row tells clients to
/// remove it.
Value ChangedRows(const Value& after, const Value& before) {
    const bool isRow = !after.Get(rowVersionKey).IsNull();
    if (!after.IsDictionary() || !before.IsDictionary() || isRow)
        return after;
    const DictionaryRef changedRows;
    for (const auto& [key, value] : after.AsDictionary()) {
        if (value != before.Get(key))
            changedRows.Set(key, ChangedRows(value, before.Get(key)));
    }
    return changedRows;
}

} // namespace

void UpdateVersionsAndDates(const Value& after, const Value& before, int64_t time) {
    if (!after.IsDictionary() || after == before)
        return;
    const DictionaryRef record = after.AsDictionary();
    for (const auto& [key, value] : record)
        UpdateVersionsAndDates(value, before.Get(key), time);
    for (const char* key : {rowVersionKey, "version"}) {
        if (Value* version = record.Find(key))
            *version = before.Get(key).AsOrDefault<int64_t>() + 1;
    }
    if (Value* date = record.Find("last_modified"))
        *date = time;
}

DictionaryRef ChangedMembers(State& state, const PublishingRules& rules, const DictionaryRef& after,
                             const Value& before) {
    const DictionaryRef changes;
    for (const Member& member : rules.members) {
        const Value& value = after.Get(member.key);
        if (value == before.Get(member.key))
            continue;
        const Value changed = member.isSentByRow ? ChangedRows(value, before.Get(member.key)) : value;
        changes.Set(member.key, member.forClients(state, changed));
        // For example, each change of the "constructions" is sent together with the rooms, the "user_lands".
        if (!member.companionKey.empty())
            changes.Set(member.companionKey, after.Get(member.companionKey));
    }
    return changes;
}

} // namespace LocalServer

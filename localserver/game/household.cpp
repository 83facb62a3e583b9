/*
 * Gives a call access to one player's saved record and finds out what the call changed. The
 * constructor keeps a deep copy beside the live record, handlers edit the live one, and `Changes`
 * compares the two. `AddGameCall` runs these steps in order and adds the result to the answer.
 */
#include "localserver/game/household.h"

#include "localserver/routes.h"
#include "runtime/text.h"

namespace LocalServer {
namespace {

// `GameState` and `Changes` look at these members only. A member that isn't listed is saved but
// not sent by them.
constexpr const char* members[] = {
    "user_lands",
    "constructions",
    "resources",
    "bank_account",
    "user_energy",
    "user_items",
    "researches",
    "user_heroes",
    "group_info",
    "user_requirements",
    "user_equipment_instances",
    "timer_help_requests",
};

ValueDictionary FindPlayer(const State& state, int userId) {
    const Value& player = state.Table("players").Get(ToText(userId));
    if (player.IsNull())
        throw Refusal("There is no such player.", 404);
    return player.AsDictionary();
}

void Merge(const ValueDictionary& target, const ValueDictionary& patch) {
    for (const auto& [key, value] : patch) {
        // Nested dictionaries are merged key by key, so keys that the patch doesn't name survive.
        // A null in the patch is stored as null and doesn't remove the key.
        if (value.IsDictionary())
            Merge(DictionaryAt(target, key), value.AsDictionary());
        else
            target.Set(key, value.DeepClone());
    }
}

// Counts up from the old record, not the current one, so calling `Changes` twice gives the same
// version: an old 4 becomes 5 both times. A row without an old version gets 1.
void RaiseVersion(const Value& record, const Value& old, std::string_view key) {
    record.AsDictionary().Set(key, old.Get(key).AsOr<int64_t>() + 1);
}

void StampChangedRows(const ValueDictionary& rows, const Value& oldRows, int64_t now) {
    for (const auto& [rowId, row] : rows) {
        if (!row.IsDictionary() || row == oldRows.Get(rowId))
            continue;
        if (row.AsDictionary().Contains("row_version"))
            RaiseVersion(row, oldRows.Get(rowId), "row_version");
        if (row.AsDictionary().Contains("counter_unit_id"))
            row.AsDictionary().Set("last_modified", now);
    }
}

} // namespace

// `before` is cloned from `saved`, so `saved` has to stay declared ahead of it in the class.
Household::Household(State& state, int userId)
    : state(state), id(userId), saved(FindPlayer(state, userId)), before(Value(saved).DeepClone()) {}

const Value& Household::Row(std::string_view member, int64_t rowId) const {
    return saved.Get(member).Get(ToText(rowId));
}

void Household::Patch(const ValueDictionary& patch) const {
    Merge(saved, patch);
}

ValueDictionary Household::GameState() const {
    const ValueDictionary gameState;
    for (const char* member : members) {
        if (saved.Contains(member))
            gameState.Set(member, saved.At(member));
    }
    return gameState;
}

ValueDictionary Household::Changes() const {
    const ValueDictionary changes;
    for (const auto& [member, value] : GameState()) {
        if (value == before.Get(member))
            continue;
        // The bank account is a single record with its own version, not a set of rows.
        if (member == "bank_account")
            RaiseVersion(value, before.Get(member), "version");
        else if (value.IsDictionary())
            StampChangedRows(value.AsDictionary(), before.Get(member), Now());
        changes.Set(member, value);
    }
    // The client looks for new constructions only when lands arrive.
    if (changes.Contains("constructions"))
        changes.Set("user_lands", Rows("user_lands"));
    return changes;
}

void AddGameCall(Routes& routes, std::string_view path, std::function<void(Call&, Household&)> handler) {
    routes.Add(path, [handler = std::move(handler)](Call& call) {
        Household household(call.state, call.UserId());
        handler(call, household);
        for (const auto& [member, value] : household.Changes()) {
            // What the handler has put into the answer itself takes precedence.
            if (!call.answer.Contains(member))
                call.answer.Set(member, value);
        }
    });
}

} // namespace LocalServer

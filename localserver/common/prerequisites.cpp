/*
 * Decides whether a player meets the conditions in a table's row, and refuses calls when this
 * isn't so. Each member of a row's prerequisites pairs a group with a rule. `AreMet` fetches the
 * function that reads the group's values, and `IsRuleMet` follows the rule down through nested
 * lists to single comparisons. The checks for unlocked features apply `AreMet` to rows of the
 * table "unfoldings".
 */
#include "localserver/common/prerequisites.h"

#include "localserver/core/game.h"
#include "localserver/core/world.h"
#include "runtime/format.h"
#include "runtime/text.h"

#include <algorithm>

namespace LocalServer {
namespace {

template <class T>
bool Compare(const T& value, std::string_view comparison, const T& operand) {
    if (comparison == "eq")
        return value == operand;
    if (comparison == "ne")
        return value != operand;
    if (comparison == "gt")
        return value > operand;
    if (comparison == "ge")
        return value >= operand;
    if (comparison == "lt")
        return value < operand;
    if (comparison == "le")
        return value <= operand;
    throw Error(Format("The local server does not know the comparison {0}", comparison));
}

/// Compares two texts. "gt", "ge", "lt" and "le" compare the numbers in them, and return false if a text isn't a
/// number.
bool CompareTexts(const std::string& value, std::string_view comparison, const std::string& operand) {
    if (comparison == "sw")
        return value.starts_with(operand);
    if (comparison == "nsw")
        return !value.starts_with(operand);
    // Equality compares the characters, so "07" and "7" are different here, although "ge" and "le"
    // both hold for them.
    if (comparison == "eq" || comparison == "ne")
        return Compare(value, comparison, operand);
    const auto number = TryParse<int32_t>(value), limit = TryParse<int32_t>(operand);
    // Compares numbers because texts would sort "10" before "9". Both must have parsed before they
    // are dereferenced.
    return number && limit && Compare(*number, comparison, *limit);
}

/// Whether the player meets a rule. A rule has a single member: a comparison such as {"ge": [id, limit]}, or
/// {"all": [rule, ...]} or {"any": [rule, ...]}.
bool IsRuleMet(const Player& player, const PrerequisiteFunction& valueOf, const Value& rule) {
    // Reads only the first member, so the rule must not be empty.
    const auto& [comparison, arguments] = *rule.AsDictionary().begin();
    const ListRef operands = arguments.AsList();
    const auto isPartMet = [&](const Value& part) { return IsRuleMet(player, valueOf, part); };
    // An empty "all" is met, while an empty "any" isn't.
    if (comparison == "all")
        return std::ranges::all_of(operands, isPartMet);
    if (comparison == "any")
        return std::ranges::any_of(operands, isPartMet);
    const Value value = valueOf(player, /*id=*/operands[0].ToString());
    const Value& limit = operands[1];
    // The type of the player's value, not that of the limit, selects the kind of comparison.
    if (value.IsText())
        return CompareTexts(value.AsText(), comparison, limit.ToString());
    // A missing value counts as 0, so {"ge": [5, 1]} fails and {"lt": [5, 1]} holds.
    return Compare(value.AsOrDefault<int64_t>(), comparison, limit.As<int64_t>());
}

} // namespace

bool AreMet(const Player& player, const Value& prerequisites) {
    // Without prerequisites there is nothing to loop over, and the result is true. Otherwise every
    // group's rule must be met.
    for (const auto& [group, rule] : prerequisites.AsOrDefault<DictionaryRef>()) {
        if (!IsRuleMet(player, player.state.game.ValueFunctionFor(group), rule))
            return false;
    }
    return true;
}

void RequireMet(const Player& player, const Value& prerequisites) {
    if (!AreMet(player, prerequisites))
        throw Refusal("You can't do this yet. First you have to do something else, such as a quest or a room upgrade.");
}

bool IsUnfolded(const Player& player, std::string_view key) {
    // A key without a row counts as unlocked. If several rows have the key, all of them must be
    // met.
    return std::ranges::all_of(World::Table("unfoldings").AsList(), [&](const Value& unfolding) {
        const bool isOfFeature = unfolding.Get("key") == Value(key);
        return !isOfFeature || AreMet(player, unfolding.Get("prerequisites"));
    });
}

void RequireUnfolded(const Player& player, std::string_view key) {
    if (!IsUnfolded(player, key))
        throw Refusal("You haven't unlocked this yet. Upgrade your Living Room to unlock more of the game.");
}

} // namespace LocalServer

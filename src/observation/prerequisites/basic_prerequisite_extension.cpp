/*
 * Answers questions about a condition by passing them to the factory of its prerequisite group.
 * `RegisterFactory` fills one table that all functions here share, and the others reach it through
 * `GetFactory`, so a group must be registered before the first question about it. Nothing is
 * cached or replaced by a default at this level: the factory's answer, or its exception, goes
 * straight to the caller.
 */
#include "observation/prerequisites/basic_prerequisite_extension.h"

namespace Nuvo {
namespace {

// Entries are added but never replaced or removed here, so a group keeps its factory until the
// process ends.
Dictionary<std::string, Ref<AbstractPrerequisiteGroupFactory>> factories;

const AbstractPrerequisiteGroupFactory& GetFactory(std::string_view group) {
    // Checked before the lookup so that the error names the group. For "foo", the message is
    // "Unsupported prerequisite group!foo".
    if (!factories.Contains(group))
        throw ArgumentOutOfRangeError("Unsupported prerequisite group!" + std::string(group));
    return *factories.At(group);
}

} // namespace

bool BasicPrerequisiteExtension::RegisterFactory(std::string_view group,
                                                 const Ref<AbstractPrerequisiteGroupFactory>& factory) {
    // The first factory wins, so a later registration can't change what a group answers.
    return factories.TryAdd(group, factory);
}

std::string BasicPrerequisiteExtension::GetPrerequisiteName(const BasicPrerequisite& leaf, std::string_view group) {
    return GetFactory(group).GetPrerequisiteName(leaf);
}

int64_t BasicPrerequisiteExtension::GetPrerequisiteValue(const BasicPrerequisite& leaf, std::string_view group) {
    return GetFactory(group).GetPrerequisiteValue(leaf);
}

std::string BasicPrerequisiteExtension::GetPrerequisiteValueString(const BasicPrerequisite& leaf,
                                                                   std::string_view group) {
    return GetFactory(group).GetPrerequisiteValueString(leaf);
}

std::string BasicPrerequisiteExtension::GetPrerequisiteGroupName(const BasicPrerequisite& leaf,
                                                                 std::string_view group) {
    return GetFactory(group).GetPrerequisiteGroupName(leaf);
}

std::string BasicPrerequisiteExtension::GetPrerequisiteAssetName(const BasicPrerequisite& leaf,
                                                                 std::string_view group) {
    return GetFactory(group).GetPrerequisiteAssetName(leaf);
}

// An empty result is what a factory returns by default, so callers must be ready for a condition
// without parameters.
std::optional<ListRef> BasicPrerequisiteExtension::GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf,
                                                                                     std::string_view group) {
    return GetFactory(group).GetPrerequisiteNotMetActionParams(leaf);
}

std::optional<ListRef> BasicPrerequisiteExtension::GetPrerequisiteNotMetErrorParams(const BasicPrerequisite& leaf,
                                                                                    std::string_view group) {
    return GetFactory(group).GetPrerequisiteNotMetErrorParams(leaf);
}

// Differs from `GetPrerequisiteValue` only if the factory overrides the display value, for example
// to show it in another unit.
int64_t BasicPrerequisiteExtension::GetPrerequisiteDisplayValue(const BasicPrerequisite& leaf, std::string_view group) {
    return GetFactory(group).GetPrerequisiteDisplayValue(leaf);
}

// Unless the factory overrides it, this is the operand of the condition, or 0 if the condition has
// no number as its operand.
int32_t BasicPrerequisiteExtension::GetPrerequisiteDisplayOperand(const BasicPrerequisite& leaf,
                                                                  std::string_view group) {
    return GetFactory(group).GetPrerequisiteDisplayOperand(leaf);
}

bool BasicPrerequisiteExtension::DisplayPrerequisiteProgress(const BasicPrerequisite& leaf, std::string_view group) {
    return GetFactory(group).DisplayPrerequisiteProgress(leaf);
}

} // namespace Nuvo

/*
 * Contains the fallback answers for factories that override only some of the questions. Names and
 * values have no sensible fallback, so they throw, while icons, view parameters and progress get
 * neutral defaults.
 */
#include "observation/prerequisites/prerequisite_group_factory.h"

#include "runtime/format.h"

namespace Nuvo {

std::string AbstractPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite&) const {
    // `__func__` is the bare function name, so the error ends in "does not implement
    // GetPrerequisiteName".
    ThrowCannotAnswer(__func__);
}

int64_t AbstractPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite&) const {
    ThrowCannotAnswer(__func__);
}

std::string AbstractPrerequisiteGroupFactory::GetPrerequisiteValueString(const BasicPrerequisite&) const {
    ThrowCannotAnswer(__func__);
}

std::string AbstractPrerequisiteGroupFactory::GetPrerequisiteGroupName(const BasicPrerequisite&) const {
    ThrowCannotAnswer(__func__);
}

std::string AbstractPrerequisiteGroupFactory::GetPrerequisiteAssetName(const BasicPrerequisite&) const {
    return {};
}

std::optional<ListRef>
AbstractPrerequisiteGroupFactory::GetPrerequisiteNotMetActionParams(const BasicPrerequisite&) const {
    return std::nullopt;
}

std::optional<ListRef>
AbstractPrerequisiteGroupFactory::GetPrerequisiteNotMetErrorParams(const BasicPrerequisite&) const {
    return std::nullopt;
}

int64_t AbstractPrerequisiteGroupFactory::GetPrerequisiteDisplayValue(const BasicPrerequisite& leaf) const {
    // This is a virtual call, so a factory that overrides only `GetPrerequisiteValue` gets a
    // matching display value. Without that override, this throws too.
    return GetPrerequisiteValue(leaf);
}

int32_t AbstractPrerequisiteGroupFactory::GetPrerequisiteDisplayOperand(const BasicPrerequisite& leaf) const {
    // A condition such as `{"eq": ["locale", "en"]}` is read without a number as its operand, so
    // this returns 0 for it.
    return leaf.operand.value_or(0);
}

bool AbstractPrerequisiteGroupFactory::DisplayPrerequisiteProgress(const BasicPrerequisite&) const {
    return true;
}

void AbstractPrerequisiteGroupFactory::ThrowCannotAnswer(std::string_view operation) const {
    throw NotImplementedError(Format("{0} does not implement {1}", ToString(), operation));
}

bool PrerequisiteGroupType::HasStringOperand(std::string_view prerequisiteGroupType) {
    // The comparison is exact, including case. Any other group counts as one with numbers.
    return prerequisiteGroupType == "user_meta";
}

} // namespace Nuvo

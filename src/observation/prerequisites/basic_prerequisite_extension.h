#pragma once

#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Nuvo {

/// Describes leaves with the factory that is registered for their group. Throws `ArgumentOutOfRangeError` if there is
/// none. Factories stay registered across restarts.
class BasicPrerequisiteExtension {
public:
    /// Returns false if the group already has a factory, and keeps that one.
    static bool RegisterFactory(std::string_view group, const Ref<AbstractPrerequisiteGroupFactory>& factory);

    static std::string GetPrerequisiteName(const BasicPrerequisite& leaf, std::string_view group);
    static int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf, std::string_view group);
    static std::string GetPrerequisiteValueString(const BasicPrerequisite& leaf, std::string_view group);
    static std::string GetPrerequisiteGroupName(const BasicPrerequisite& leaf, std::string_view group);
    static std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf, std::string_view group);
    static std::optional<ValueList> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf,
                                                                      std::string_view group);
    static std::optional<ValueList> GetPrerequisiteNotMetErrorParams(const BasicPrerequisite& leaf,
                                                                     std::string_view group);
    static int64_t GetPrerequisiteDisplayValue(const BasicPrerequisite& leaf, std::string_view group);
    static int32_t GetPrerequisiteDisplayOperand(const BasicPrerequisite& leaf, std::string_view group);
    static bool DisplayPrerequisiteProgress(const BasicPrerequisite& leaf, std::string_view group);
};

} // namespace Nuvo

#pragma once

#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Nuvo {

/// Describes a leaf through the factory of its group, and throws `ArgumentOutOfRangeError` for a
/// group without one. The factories are never cleared.
class BasicPrerequisiteExtension {
public:
    /// False when the group has a factory already, which it keeps.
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

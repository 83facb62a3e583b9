#pragma once

#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Nuvo {

/// Returns what the game shows about a condition, such as its name and its current value. This comes from the
/// `AbstractPrerequisiteGroupFactory` of the condition's prerequisite group. If the group has none, the functions throw
/// `ArgumentOutOfRangeError`.
class BasicPrerequisiteExtension {
public:
    /// Registers a factory. If the group already has one, does nothing and returns false.
    static bool RegisterFactory(std::string_view group, const Ref<AbstractPrerequisiteGroupFactory>& factory);

    static std::string GetPrerequisiteName(const BasicPrerequisite& leaf, std::string_view group);
    static int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf, std::string_view group);
    static std::string GetPrerequisiteValueString(const BasicPrerequisite& leaf, std::string_view group);
    static std::string GetPrerequisiteGroupName(const BasicPrerequisite& leaf, std::string_view group);
    static std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf, std::string_view group);
    static std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf,
                                                                    std::string_view group);
    static std::optional<ListRef> GetPrerequisiteNotMetErrorParams(const BasicPrerequisite& leaf,
                                                                   std::string_view group);
    static int64_t GetPrerequisiteDisplayValue(const BasicPrerequisite& leaf, std::string_view group);
    static int32_t GetPrerequisiteDisplayOperand(const BasicPrerequisite& leaf, std::string_view group);
    static bool DisplayPrerequisiteProgress(const BasicPrerequisite& leaf, std::string_view group);
};

} // namespace Nuvo

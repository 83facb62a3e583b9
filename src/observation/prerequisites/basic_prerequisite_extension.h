#pragma once

#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Nuvo {

/// Describes conditions with the factory that is registered for their prerequisite group. Throws
/// `ArgumentOutOfRangeError` if the group has no factory. Factories stay registered when the game restarts within its
/// process.
class BasicPrerequisiteExtension {
public:
    /// Registers a factory, unless the group already has one. In that case, this returns false.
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

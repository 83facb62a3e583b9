#pragma once

#include "runtime/value.h"

namespace Nuvo {
struct BasicPrerequisite;
struct PrerequisiteSet;
} // namespace Nuvo

namespace Pellory {

/// Explains the first unmet condition of a set, or leads to where it can be met. A null set is met.
/// `blockedAction` names what the player tried to do.
class UIPrerequisiteService {
public:
    /// Every gated action asks this first. True when the set is unmet: a view says why, and the caller must stop.
    static bool DisplayViewIfUnmet(const Ref<PrerequisiteSet>& prerequisites, const std::string& blockedAction);

    /// For a level of a requirement that no set names. Shows nothing unless the group has a view of its own for it.
    static void DisplayViewForRequirementAsPrerequisite(int requirementId, int level, std::string_view group,
                                                        const std::string& blockedAction,
                                                        const std::string& customReasonText);

    /// The view in which the player can meet the condition, if there is one.
    static std::optional<ValueList> GetPrerequisiteNotMetActionParams(const Ref<PrerequisiteSet>& prerequisites);
    /// The view that explains it: its group's own, or else the "Locked" alert. Nothing only when the set is met.
    static std::optional<ValueList> GetPrerequisiteNotMetErrorParams(const Ref<PrerequisiteSet>& prerequisites,
                                                                     const std::string& blockedAction);
    static ValueList GetDefaultPrerequisiteErrorParams(std::string_view group, const BasicPrerequisite& condition,
                                                       const std::string& blockedAction);

    static void PresentView(const ValueList& viewParams);
};

} // namespace Pellory

#pragma once

#include "runtime/value.h"

namespace Nuvo {
struct BasicPrerequisite;
struct PrerequisiteSet;
} // namespace Nuvo

namespace Pellory {

/// Tells the player which prerequisite is unmet, or finds the view where they can change this. If several prerequisites
/// are unmet, only one of them is shown. `blockedAction` is the name of the action that the player has tried.
class UIPrerequisiteService {
public:
    /// Returns whether the prerequisites are unmet. If so, this also shows the player the reason, and the caller must
    /// stop. Call it before every action that has prerequisites.
    static bool DisplayViewIfUnmet(const Ref<PrerequisiteSet>& prerequisites, const std::string& blockedAction);

    /// Tells the player that they need this requirement, such as a research, at this level. Use it for conditions that
    /// the code checks itself, without a `PrerequisiteSet`. Does nothing if the prerequisite group `group` has no view
    /// for this.
    static void DisplayViewForRequirementAsPrerequisite(int requirementId, int level, std::string_view group,
                                                        const std::string& blockedAction,
                                                        const std::string& customReasonText);

    /// Returns the parameters of a view that helps the player with an unmet prerequisite, such as the view of the
    /// missing research. Returns null if there is no such view, or if all prerequisites are met.
    static std::optional<ListRef> GetPrerequisiteNotMetActionParams(const Ref<PrerequisiteSet>& prerequisites);
    /// Returns the parameters of a view that tells the player why the action is blocked. Some prerequisite groups have
    /// their own view for this. For the others, it is the alert "Locked". Returns null if all prerequisites are met.
    static std::optional<ListRef> GetPrerequisiteNotMetErrorParams(const Ref<PrerequisiteSet>& prerequisites,
                                                                   const std::string& blockedAction);
    static ListRef GetDefaultPrerequisiteErrorParams(std::string_view group, const BasicPrerequisite& condition,
                                                     const std::string& blockedAction);

    static void PresentView(const ListRef& viewParams);
};

} // namespace Pellory

#pragma once

#include "observation/prerequisites/base_prerequisite.h"

namespace Nuvo {

class IPrerequisiteGroupFactory;

/// Evaluates prerequisites with the factory that is registered for their group. Factories stay registered when the game
/// restarts within its process.
class BasePrerequisiteExtension {
public:
    /// Registers a factory. If the group already has one, does nothing and returns false.
    static bool RegisterFactory(std::string_view group, const Ref<IPrerequisiteGroupFactory>& factory);
    static bool IsGroupTypeSupported(std::string_view group);

    /// Evaluates a prerequisite of this group. Null counts as met. If the group has no factory, the result is always
    /// unmet.
    static PrerequisiteEvalResult EvalPrerequisite(const Ref<BasePrerequisite>& prerequisite, std::string_view group);
};

} // namespace Nuvo

#pragma once

#include "observation/prerequisites/base_prerequisite.h"

namespace Nuvo {

class IPrerequisiteGroupFactory;

/// Evaluates prerequisites with the factory that is registered for their group. Factories stay registered when the game
/// restarts within its process.
class BasePrerequisiteExtension {
public:
    /// Registers a factory, unless the group already has one. In that case, this returns false.
    static bool RegisterFactory(std::string_view group, const Ref<IPrerequisiteGroupFactory>& factory);
    static bool IsGroupTypeSupported(std::string_view group);

    /// If the group has no factory, this logs a warning and returns an unmet result. Otherwise, a null prerequisite
    /// counts as met.
    static PrerequisiteEvalResult EvalPrerequisite(const Ref<BasePrerequisite>& prerequisite, std::string_view group);
};

} // namespace Nuvo

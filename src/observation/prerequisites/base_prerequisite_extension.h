#pragma once

#include "observation/prerequisites/base_prerequisite.h"

namespace Nuvo {

class IPrerequisiteGroupFactory;

/// Evaluates rules with the factory that is registered for their group. Factories stay registered across restarts.
class BasePrerequisiteExtension {
public:
    /// Returns false if the group already has a factory, and keeps that one.
    static bool RegisterFactory(std::string_view group, const Ref<IPrerequisiteGroupFactory>& factory);
    static bool IsGroupTypeSupported(std::string_view group);

    /// If the group has no factory, this logs a warning and returns an unmet result. Otherwise, a null rule counts as
    /// met.
    static PrerequisiteEvalResult EvalPrerequisite(const Ref<BasePrerequisite>& prerequisite, std::string_view group);
};

} // namespace Nuvo

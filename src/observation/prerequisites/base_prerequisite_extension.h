#pragma once

#include "observation/prerequisites/base_prerequisite.h"

namespace Nuvo {

class IPrerequisiteGroupFactory;

/// Evaluates a rule through the factory of its group. The factories are never cleared.
class BasePrerequisiteExtension {
public:
    /// False when the group has a factory already, which it keeps.
    static bool RegisterFactory(std::string_view group, const Ref<IPrerequisiteGroupFactory>& factory);
    static bool IsGroupTypeSupported(std::string_view group);

    /// A group without a factory is unmet, with a warning; otherwise a null rule is met.
    static PrerequisiteEvalResult EvalPrerequisite(const Ref<BasePrerequisite>& prerequisite, std::string_view group);
};

} // namespace Nuvo

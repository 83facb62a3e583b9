#pragma once

#include "observation/prerequisites/basic_prerequisite.h"

namespace Nuvo {

/// The prerequisites of some content, such as a research. There is one for each prerequisite group, such as
/// "hero_levels", and all must be met. A record with prerequisites has a `Ref<PrerequisiteSet>` among its fields.
struct PrerequisiteSet : Object {
    /// Maps group names to prerequisites.
    Dictionary<std::string, Ref<BasePrerequisite>> prerequisites;

    static void Describe(Fields<PrerequisiteSet>& fields);

    /// Evaluates one group after the other, and stops at the first that isn't met.
    PrerequisiteSetEvalResult Eval() const;
    bool AreMet() const;

    /// Whether every group has a factory.
    bool IsSupported() const;
};

} // namespace Nuvo

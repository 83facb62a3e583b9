#pragma once

#include "observation/prerequisites/basic_prerequisite.h"

namespace Nuvo {

/// The rules that must be met before some content is available. There is one rule tree for each group, such as
/// "hero_levels". A record that needs prerequisites has a `Ref<PrerequisiteSet>` among its fields.
struct PrerequisiteSet : Object {
    /// By group name.
    Dictionary<std::string, Ref<BasePrerequisite>> prerequisites;

    static void Describe(Fields<PrerequisiteSet>& fields);

    /// Evaluates one group after the other, and stops at the first that isn't met.
    PrerequisiteSetEvalResult Eval() const;
    bool AreMet() const;

    /// Whether every group has a factory.
    bool IsSupported() const;
};

} // namespace Nuvo

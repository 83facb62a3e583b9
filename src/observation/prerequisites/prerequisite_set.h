#pragma once

#include "observation/prerequisites/basic_prerequisite.h"

namespace Nuvo {

/// The rules that gate a piece of content: one tree for each kind of fact, such as "hero_levels".
/// A record simply lists a `Ref<PrerequisiteSet>` among its fields.
struct PrerequisiteSet : Object {
    /// By group name.
    Dictionary<std::string, Ref<BasePrerequisite>> prerequisites;

    static void Describe(Fields<PrerequisiteSet>& fields);

    /// Asks each group's factory in turn, and stops at the first group that is unmet.
    PrerequisiteSetEvalResult Eval() const;
    bool AreMet() const;

    /// Whether every group has a factory.
    bool IsSupported() const;
};

} // namespace Nuvo

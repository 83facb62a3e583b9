#pragma once

#include "observation/prerequisites/basic_prerequisite.h"

namespace Nuvo {

/// The prerequisites of something in the game, such as a research. All of them must be met.
struct PrerequisiteSet : Object {
    /// The keys are the names of prerequisite groups, such as "hero_levels". Each group has one prerequisite, which can
    /// combine several conditions.
    Dictionary<std::string, Ref<BasePrerequisite>> prerequisites;

    static void Describe(Fields<PrerequisiteSet>& fields);

    /// Evaluates one group after the other, and stops at the first that isn't met.
    PrerequisiteSetEvalResult Eval() const;
    bool AreMet() const;

    /// Whether the client can evaluate all prerequisites of this set. It can if an `IPrerequisiteGroupFactory` is
    /// registered for each of their groups.
    bool IsSupported() const;
};

} // namespace Nuvo

#pragma once

#include "runtime/dictionary.h"

namespace Nuvo {

struct BasicPrerequisite;

struct PrerequisiteEvalResult {
    bool met = true;
    /// The unmet conditions that were found. There can be some even if the prerequisite is met, because in a set of the
    /// type `ANY`, one met condition is enough.
    std::vector<Ref<BasicPrerequisite>> unmetBasicPrerequisites;
};

struct PrerequisiteSetEvalResult {
    bool met = true;
    /// Maps the name of the unmet group to its unmet conditions. There is at most one entry, since evaluation stops at
    /// the first unmet group.
    Dictionary<std::string, std::vector<Ref<BasicPrerequisite>>> unmetBasicPrerequisites;
};

} // namespace Nuvo

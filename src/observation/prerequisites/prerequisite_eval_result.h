#pragma once

#include "runtime/dictionary.h"

namespace Nuvo {

struct BasicPrerequisite;

struct PrerequisiteEvalResult {
    bool met = true;
    /// The conditions that were evaluated and aren't met. The list can contain entries even if the prerequisite is met:
    /// if any one condition is enough, the unmet conditions before the first met one are listed.
    std::vector<Ref<BasicPrerequisite>> unmetBasicPrerequisites;
};

struct PrerequisiteSetEvalResult {
    bool met = true;
    /// Maps the name of the unmet group to its unmet conditions. There is at most one entry, since evaluation stops at
    /// the first unmet group.
    Dictionary<std::string, std::vector<Ref<BasicPrerequisite>>> unmetBasicPrerequisites;
};

} // namespace Nuvo

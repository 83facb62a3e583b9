#pragma once

#include "runtime/dictionary.h"

namespace Nuvo {

struct BasicPrerequisite;

struct PrerequisiteEvalResult {
    bool met = true;
    /// The leaves that were tried and failed. A met "any" keeps those before its first met child.
    std::vector<Ref<BasicPrerequisite>> unmetBasicPrerequisites;
};

struct PrerequisiteSetEvalResult {
    bool met = true;
    /// By group name. Holds at most one entry: the first unmet group.
    Dictionary<std::string, std::vector<Ref<BasicPrerequisite>>> unmetBasicPrerequisites;
};

} // namespace Nuvo

#pragma once

#include "runtime/dictionary.h"

namespace Nuvo {

struct BasicPrerequisite;

struct PrerequisiteEvalResult {
    bool met = true;
    /// The leaves that were evaluated and aren't met. Even a rule "any" that is met lists the unmet leaves before its
    /// first met child.
    std::vector<Ref<BasicPrerequisite>> unmetBasicPrerequisites;
};

struct PrerequisiteSetEvalResult {
    bool met = true;
    /// The unmet leaves by group name. There is at most one entry, since evaluation stops at the first unmet group.
    Dictionary<std::string, std::vector<Ref<BasicPrerequisite>>> unmetBasicPrerequisites;
};

} // namespace Nuvo

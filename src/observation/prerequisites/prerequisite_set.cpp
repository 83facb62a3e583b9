/*
 * Evaluates prerequisites of several groups, all of which must be met. `Eval` has
 * `BasePrerequisiteExtension` evaluate one group after another, and `AreMet` reduces the result to
 * a yes or no.
 */
#include "observation/prerequisites/prerequisite_set.h"

#include "observation/prerequisites/base_prerequisite_extension.h"
#include "observation/prerequisites/prerequisite_converter.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Nuvo {

void PrerequisiteSet::Describe(Fields<PrerequisiteSet>& fields) {
    fields.Add("prerequisites", &PrerequisiteSet::prerequisites).ReadWith(&PrerequisiteSetConverter::Read);
}

PrerequisiteSetEvalResult PrerequisiteSet::Eval() const {
    // An empty set counts as met, since the loop never runs. Groups after the first unmet one
    // aren't evaluated, so their unmet conditions don't appear in the result.
    for (const auto& [group, prerequisite] : prerequisites) {
        const PrerequisiteEvalResult result = BasePrerequisiteExtension::EvalPrerequisite(prerequisite, group);
        if (!result.met)
            return {false, {{group, result.unmetBasicPrerequisites}}};
    }
    return {.met = true};
}

bool PrerequisiteSet::AreMet() const {
    return Eval().met;
}

bool PrerequisiteSet::IsSupported() const {
    // One unsupported group makes the whole set unsupported, while an empty set is supported.
    return std::ranges::all_of(prerequisites.Keys(), &BasePrerequisiteExtension::IsGroupTypeSupported);
}

} // namespace Nuvo

/*
 * Evaluates a set by handing the same leaf test to its children, which can be sets themselves, and
 * merging their results according to `type`.
 */
#include "observation/prerequisites/set_prerequisite.h"

#include "observation/prerequisites/prerequisite_converter.h"
#include "runtime/fields.h"

namespace Nuvo {

void SetPrerequisite::Describe(Fields<SetPrerequisite>& fields) {
    fields.Inherit<BasePrerequisite>()
        .Add("prerequisites", &SetPrerequisite::prerequisites)
        .ReadWith(&PrerequisiteConverter::ReadSet);
}

PrerequisiteEvalResult SetPrerequisite::EvalLeaves(const LeafTest& test) const {
    switch (type) {
    case PrerequisiteType::ALL: return EvalAll(test);
    case PrerequisiteType::ANY: return EvalAny(test);
    // Any other type counts as unmet, and the result names no condition.
    default: return {.met = false};
    }
}

void SetPrerequisite::ForEachLeaf(const LeafVisitor& visit) const {
    for (const Ref<BasePrerequisite>& child : prerequisites)
        child->ForEachLeaf(visit);
}

PrerequisiteEvalResult SetPrerequisite::EvalAll(const LeafTest& test) const {
    for (const Ref<BasePrerequisite>& child : prerequisites) {
        // The first unmet child decides. The result lists only that child's unmet conditions, and
        // later children aren't tested.
        if (PrerequisiteEvalResult result = child->EvalLeaves(test); !result.met)
            return result;
    }
    // A set without children also gets here, so an empty `ALL` is met.
    return {.met = true};
}

PrerequisiteEvalResult SetPrerequisite::EvalAny(const LeafTest& test) const {
    std::vector<Ref<BasicPrerequisite>> unmet;
    for (const Ref<BasePrerequisite>& child : prerequisites) {
        const PrerequisiteEvalResult result = child->EvalLeaves(test);
        // The conditions before the one that is met stay in the result. The game only reads them if the set isn't met.
        if (result.met)
            return {.met = true, .unmetBasicPrerequisites = std::move(unmet)};
        unmet.insert(unmet.end(), result.unmetBasicPrerequisites.begin(), result.unmetBasicPrerequisites.end());
    }
    // If two children fail with one condition each, both are listed, in the order of the children.
    // An empty `ANY` isn't met.
    return {false, std::move(unmet)};
}

} // namespace Nuvo

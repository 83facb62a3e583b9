#pragma once

#include "observation/prerequisites/base_prerequisite.h"

namespace Nuvo {

/// A rule that is met when all, or any, of its children are.
struct SetPrerequisite : BasePrerequisite {
    std::vector<Ref<BasePrerequisite>> prerequisites;

    static void Describe(Fields<SetPrerequisite>& fields);

    PrerequisiteEvalResult EvalLeaves(const LeafTest& test) const override;
    void ForEachLeaf(const LeafVisitor& visit) const override;

private:
    PrerequisiteEvalResult EvalAll(const LeafTest& test) const;
    PrerequisiteEvalResult EvalAny(const LeafTest& test) const;
};

} // namespace Nuvo

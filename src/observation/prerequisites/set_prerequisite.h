#pragma once

#include "observation/prerequisites/base_prerequisite.h"

namespace Nuvo {

/// Combines several prerequisites. With the type `ALL`, all of them must be met. With `ANY`, one is enough.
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

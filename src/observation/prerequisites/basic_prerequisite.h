#pragma once

#include "observation/prerequisites/base_prerequisite.h"

namespace Nuvo {

/// A leaf of a rule tree. It compares the current value of an id with an operand. The factory of its group decides
/// whether the numbers or the texts below are used.
struct BasicPrerequisite : BasePrerequisite {
    std::optional<int32_t> prerequisiteId;
    std::optional<int32_t> operand;
    /// Empty when the leaf has none.
    std::string prerequisiteIdString;
    std::optional<std::string> operandString;

    static void Describe(Fields<BasicPrerequisite>& fields);

    /// Whether the leaf has both an id and an operand that are numbers.
    bool HasIdAndOperand() const { return prerequisiteId && operand; }
    bool HasIdStringAndOperand() const { return !prerequisiteIdString.empty() && operand; }

    bool IsMetBy(int64_t value) const;
    /// For greater and less, both texts are read as 32-bit integers. If one of them isn't an integer, the leaf isn't
    /// met.
    bool IsMetBy(std::string_view value) const;

    PrerequisiteEvalResult EvalLeaves(const LeafTest& test) const override { return test(*this); }
    void ForEachLeaf(const LeafVisitor& visit) const override { visit(*this); }
};

} // namespace Nuvo

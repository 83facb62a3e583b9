#pragma once

#include "observation/prerequisites/base_prerequisite.h"

namespace Nuvo {

/// A leaf of a rule tree: compares one value, named by an id, with an operand. Its group's factory
/// decides whether the numbers or the texts are meant.
struct BasicPrerequisite : BasePrerequisite {
    std::optional<int32_t> prerequisiteId;
    std::optional<int32_t> operand;
    /// Empty when the leaf has none.
    std::string prerequisiteIdString;
    std::optional<std::string> operandString;

    static void Describe(Fields<BasicPrerequisite>& fields);

    /// Whether it names a value and a number to compare that with.
    bool HasIdAndOperand() const { return prerequisiteId && operand; }
    bool HasIdStringAndOperand() const { return !prerequisiteIdString.empty() && operand; }

    bool IsMetBy(int64_t value) const;
    /// Greater and less compare the two texts as 32-bit integers, and fail when either is not one.
    bool IsMetBy(std::string_view value) const;

    PrerequisiteEvalResult EvalLeaves(const LeafTest& test) const override { return test(*this); }
    void ForEachLeaf(const LeafVisitor& visit) const override { visit(*this); }
};

} // namespace Nuvo

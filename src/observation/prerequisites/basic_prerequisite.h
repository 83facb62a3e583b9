#pragma once

#include "observation/prerequisites/base_prerequisite.h"

namespace Nuvo {

/// A single condition, such as "hero 12 is at level 5 or higher". Here, 12 is the id and 5 is the operand. The factory
/// of the prerequisite group decides whether the numbers or the texts below are used.
struct BasicPrerequisite : BasePrerequisite {
    std::optional<int32_t> prerequisiteId;
    std::optional<int32_t> operand;
    /// The id of the condition if the id is a text, or else empty.
    std::string prerequisiteIdString;
    std::optional<std::string> operandString;

    static void Describe(Fields<BasicPrerequisite>& fields);

    /// Whether the condition has an id and an operand that are both numbers.
    bool HasIdAndOperand() const { return prerequisiteId && operand; }
    bool HasIdStringAndOperand() const { return !prerequisiteIdString.empty() && operand; }

    bool IsMetBy(int64_t value) const;
    /// Whether the text `value` meets the condition. With a type such as `GREATER`, both texts must be integers.
    bool IsMetBy(std::string_view value) const;

    PrerequisiteEvalResult EvalLeaves(const LeafTest& test) const override { return test(*this); }
    void ForEachLeaf(const LeafVisitor& visit) const override { visit(*this); }
};

} // namespace Nuvo

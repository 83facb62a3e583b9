/*
 * Decides whether one condition is met by a current value, given as a number or as a text. `type`
 * selects the comparison. Numbers go straight to `IsComparisonTrue`, while texts are compared as
 * texts for equality and prefixes, and as integers for the other operators.
 */
#include "observation/prerequisites/basic_prerequisite.h"

#include "observation/prerequisites/prerequisite_converter.h"
#include "runtime/fields.h"

namespace Nuvo {
namespace {

bool IsComparisonTrue(int64_t value, PrerequisiteType comparison, int64_t operand) {
    switch (comparison) {
    case PrerequisiteType::EQUAL: return value == operand;
    case PrerequisiteType::GREATER: return value > operand;
    case PrerequisiteType::GREATER_EQUAL: return value >= operand;
    case PrerequisiteType::LESS: return value < operand;
    case PrerequisiteType::LESS_EQUAL: return value <= operand;
    case PrerequisiteType::NOT_EQUAL: return value != operand;
    // Operators without a case, such as `STARTS_WITH`, are never met by a number.
    default: return false;
    }
}

bool IsIntegerComparisonTrue(std::string_view value, PrerequisiteType comparison, std::string_view operand) {
    const std::optional<int32_t> left = TryParse<int32_t>(value);
    const std::optional<int32_t> right = TryParse<int32_t>(operand);
    // If either text isn't a 32-bit integer, the condition is unmet. Comparing as numbers makes
    // "10" greater than "9", although it sorts first as text.
    return left && right && IsComparisonTrue(*left, comparison, *right);
}

} // namespace

void BasicPrerequisite::Describe(Fields<BasicPrerequisite>& fields) {
    fields.Inherit<BasePrerequisite>()
        .Add("prerequisite_id", &BasicPrerequisite::prerequisiteId)
        .Add("operand", &BasicPrerequisite::operand)
        .Add("prerequisite_id_string", &BasicPrerequisite::prerequisiteIdString)
        .Add("operand_string", &BasicPrerequisite::operandString)
        .ReadWith(&PrerequisiteConverter::ReadLeaf);
}

bool BasicPrerequisite::IsMetBy(int64_t value) const {
    return operand && IsComparisonTrue(value, type, *operand);
}

bool BasicPrerequisite::IsMetBy(std::string_view value) const {
    switch (type) {
    // Compares the characters, so "7" and "07" differ. A missing operand equals no text, not even
    // an empty one, so `EQUAL` is then unmet and `NOT_EQUAL` is met.
    case PrerequisiteType::EQUAL: return operandString == value;
    case PrerequisiteType::NOT_EQUAL: return operandString != value;
    case PrerequisiteType::STARTS_WITH: return operandString && value.starts_with(*operandString);
    case PrerequisiteType::NOT_STARTS_WITH: return operandString && !value.starts_with(*operandString);
    default: return operandString && IsIntegerComparisonTrue(value, type, *operandString);
    }
}

} // namespace Nuvo

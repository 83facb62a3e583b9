#include "observation/prerequisites/base_prerequisite.h"

#include "observation/prerequisites/basic_prerequisite.h"
#include "observation/prerequisites/prerequisite_converter.h"
#include "observation/prerequisites/set_prerequisite.h"
#include "runtime/fields.h"
#include "runtime/sort.h"

namespace Nuvo {
namespace {

/// Returns the result for a condition without the id or operand that its group needs. The condition counts as unmet,
/// but isn't listed among the unmet conditions, because the player can't do anything about it.
PrerequisiteEvalResult Incomplete() {
    return {.met = false};
}

PrerequisiteEvalResult ResultOf(const BasicPrerequisite& leaf, bool met) {
    if (met)
        return {};
    return {false, {const_cast<BasicPrerequisite*>(&leaf)}};
}

/// Within a set, the player sees prerequisites with the same operator in the order of this key. Among the conditions
/// with a numeric id, it is the greatest pair of the id and the operand, such as (1, 2) for "hero 1 must be at level
/// 2".
std::pair<int32_t, int32_t> SortKeyOf(const BasePrerequisite& prerequisite) {
    std::pair<int32_t, int32_t> greatestIdAndOperand;
    prerequisite.ForEachLeaf([&](const BasicPrerequisite& leaf) {
        if (leaf.prerequisiteId && leaf.operand)
            greatestIdAndOperand = std::max(greatestIdAndOperand, std::pair(*leaf.prerequisiteId, *leaf.operand));
    });
    return greatestIdAndOperand;
}

} // namespace

void BasePrerequisite::Describe(Fields<BasePrerequisite>& fields) {
    fields.Add("type", &BasePrerequisite::type)
        .ChooseAmong<BasicPrerequisite, SetPrerequisite>(&PrerequisiteConverter::NewPrerequisite);
}

PrerequisiteEvalResult BasePrerequisite::Eval(const Dictionary<int32_t, int64_t>& values) const {
    return EvalById([&](int32_t id) { return values.Get(id); });
}

PrerequisiteEvalResult BasePrerequisite::Eval(const Dictionary<std::string, int64_t>& values) const {
    return EvalByIdString([&](const std::string& id) { return values.Get(id); });
}

PrerequisiteEvalResult BasePrerequisite::Eval(const Dictionary<std::string, std::string>& values) const {
    return EvalLeaves([&](const BasicPrerequisite& leaf) {
        const std::string& id = leaf.prerequisiteIdString;
        return ResultOf(leaf, !id.empty() && leaf.IsMetBy(values.Get(id)));
    });
}

PrerequisiteEvalResult BasePrerequisite::EvalById(const std::function<int64_t(int32_t)>& valueOf) const {
    return EvalLeaves([&](const BasicPrerequisite& leaf) {
        if (!leaf.prerequisiteId || !leaf.operand)
            return Incomplete();
        return ResultOf(leaf, leaf.IsMetBy(valueOf(*leaf.prerequisiteId)));
    });
}

PrerequisiteEvalResult
BasePrerequisite::EvalByIdString(const std::function<int64_t(const std::string&)>& valueOf) const {
    return EvalLeaves([&](const BasicPrerequisite& leaf) {
        if (leaf.prerequisiteIdString.empty() || !leaf.operand)
            return Incomplete();
        return ResultOf(leaf, leaf.IsMetBy(valueOf(leaf.prerequisiteIdString)));
    });
}

void BasePrerequisite::Parse(HashSet<int32_t>& ids) const {
    ForEachLeaf([&](const BasicPrerequisite& leaf) {
        if (leaf.prerequisiteId)
            ids.Add(*leaf.prerequisiteId);
    });
}

void BasePrerequisite::Parse(HashSet<std::string>& idStrings) const {
    ForEachLeaf([&](const BasicPrerequisite& leaf) {
        if (!leaf.prerequisiteIdString.empty())
            idStrings.Add(leaf.prerequisiteIdString);
    });
}

int BasePrerequisite::CompareTo(const BasePrerequisite& other) const {
    if (type != other.type)
        return Compare(type, other.type);
    return Compare(SortKeyOf(*this), SortKeyOf(other));
}

} // namespace Nuvo

#pragma once

#include "observation/prerequisites/prerequisite_eval_result.h"
#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/hash_set.h"

namespace Nuvo {

NAMED_ENUM(PrerequisiteType, ILLEGAL, EQUAL, GREATER, GREATER_EQUAL, LESS, LESS_EQUAL, NOT_EQUAL, MOD = 50,
           IS_LATIN = 70, STARTS_WITH = 80, NOT_STARTS_WITH, ALL = 100, ANY);

/// A node of a rule tree: a `BasicPrerequisite` or a `SetPrerequisite`. For its JSON form see
/// `PrerequisiteConverter`.
struct BasePrerequisite : Object {
    using LeafTest = std::function<PrerequisiteEvalResult(const BasicPrerequisite&)>;
    using LeafVisitor = std::function<void(const BasicPrerequisite&)>;

    PrerequisiteType type = PrerequisiteType::ILLEGAL;

    static void Describe(Fields<BasePrerequisite>& fields);

    /// Evaluates the rule with the current values, given by id. An id that isn't in the map has the value 0 or the
    /// empty text.
    PrerequisiteEvalResult Eval(const Dictionary<int32_t, int64_t>& values) const;
    PrerequisiteEvalResult Eval(const Dictionary<std::string, int64_t>& values) const;
    PrerequisiteEvalResult Eval(const Dictionary<std::string, std::string>& values) const;

    /// The same without a map: `valueOf` is called for each value that is needed.
    PrerequisiteEvalResult EvalById(const std::function<int64_t(int32_t id)>& valueOf) const;
    PrerequisiteEvalResult EvalByIdString(const std::function<int64_t(const std::string& id)>& valueOf) const;

    /// Adds the ids that the leaves of this tree use.
    void Parse(HashSet<int32_t>& ids) const;
    void Parse(HashSet<std::string>& idStrings) const;

    /// The order of display: by operator, then by the greatest id, then by that id's greatest operand.
    int CompareTo(const BasePrerequisite& other) const;

    /// Evaluates the tree, calling `test` for the leaves. It stops as soon as the result is certain.
    virtual PrerequisiteEvalResult EvalLeaves(const LeafTest& test) const = 0;
    virtual void ForEachLeaf(const LeafVisitor& visit) const = 0;
};

} // namespace Nuvo

#pragma once

#include "observation/prerequisites/prerequisite_eval_result.h"
#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/hash_set.h"

namespace Nuvo {

NAMED_ENUM(PrerequisiteType, ILLEGAL, EQUAL, GREATER, GREATER_EQUAL, LESS, LESS_EQUAL, NOT_EQUAL, MOD = 50,
           IS_LATIN = 70, STARTS_WITH = 80, NOT_STARTS_WITH, ALL = 100, ANY);

/// A prerequisite. It is either a single condition (`BasicPrerequisite`), or a set of prerequisites of which all or any
/// must be met (`SetPrerequisite`). `PrerequisiteConverter` shows the JSON form.
struct BasePrerequisite : Object {
    using LeafTest = std::function<PrerequisiteEvalResult(const BasicPrerequisite&)>;
    using LeafVisitor = std::function<void(const BasicPrerequisite&)>;

    PrerequisiteType type = PrerequisiteType::ILLEGAL;

    static void Describe(Fields<BasePrerequisite>& fields);

    /// Evaluates the prerequisite. `values` maps the ids in its conditions to their current values. An id that isn't in
    /// the map has the value 0 or the empty text.
    PrerequisiteEvalResult Eval(const Dictionary<int32_t, int64_t>& values) const;
    PrerequisiteEvalResult Eval(const Dictionary<std::string, int64_t>& values) const;
    PrerequisiteEvalResult Eval(const Dictionary<std::string, std::string>& values) const;

    /// Evaluates the prerequisite. `valueOf` returns the current value for an id. It is called only for the ids that
    /// are needed.
    PrerequisiteEvalResult EvalById(const std::function<int64_t(int32_t id)>& valueOf) const;
    PrerequisiteEvalResult EvalByIdString(const std::function<int64_t(const std::string& id)>& valueOf) const;

    /// Adds the numeric ids of all conditions to `ids`. The next function adds the ids that are texts.
    void Parse(HashSet<int32_t>& ids) const;
    void Parse(HashSet<std::string>& idStrings) const;

    /// Compares two prerequisites to find the order in which they are shown. They are sorted by operator, then by the
    /// greatest id in their conditions, and then by the greatest number that is required for this id.
    int CompareTo(const BasePrerequisite& other) const;

    /// Evaluates the prerequisite. Calls `test` to evaluate one condition after the other, until the result is certain.
    virtual PrerequisiteEvalResult EvalLeaves(const LeafTest& test) const = 0;
    virtual void ForEachLeaf(const LeafVisitor& visit) const = 0;
};

} // namespace Nuvo

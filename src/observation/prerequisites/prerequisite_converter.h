#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Nuvo {

struct BasePrerequisite;
struct BasicPrerequisite;
struct PrerequisiteSet;
struct SetPrerequisite;

/// Reads rules in a short and a long form, which may be mixed at any depth. Can be used on any thread.
///
///     {"all": [{"ge": ["12", 5]}, {"eq": ["locale", "en"]}]}
///     {"type": 100, "prerequisites": [{"type": 3, "prerequisite_id": 12, "operand": 5}]}
///
/// The first line shows the short form, the second the long one. Rules are always written in the long form.
class PrerequisiteConverter {
public:
    /// Creates an empty `BasicPrerequisite` or `SetPrerequisite`, depending on the operator in the data.
    static Ref<BasePrerequisite> NewRule(const ValueDictionary& data, ReadContext& context);

    static void ReadLeaf(const Value& data, BasicPrerequisite& leaf, ReadContext& context);
    static void ReadSet(const Value& data, SetPrerequisite& set, ReadContext& context);
};

/// Reads a dictionary of rules by group name. It may be the value of a member "prerequisites", which is also how it is
/// written.
class PrerequisiteSetConverter {
public:
    static void Read(const Value& data, PrerequisiteSet& set, ReadContext& context);
};

} // namespace Nuvo

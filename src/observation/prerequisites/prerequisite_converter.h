#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Nuvo {

struct BasePrerequisite;
struct BasicPrerequisite;
struct PrerequisiteSet;
struct SetPrerequisite;

/// Reads rules, in either of two forms that may be mixed at any depth. Safe on any thread.
///
///     {"all": [{"ge": ["12", 5]}, {"eq": ["locale", "en"]}]}
///     {"type": 100, "prerequisites": [{"type": 3, "prerequisite_id": 12, "operand": 5}]}
///
/// Rules are written in the second, the long form, which reads back unchanged.
class PrerequisiteConverter {
public:
    /// An empty node of the kind that the data's operator calls for.
    static Ref<BasePrerequisite> NewRule(const ValueDictionary& data, ReadContext& context);

    static void ReadLeaf(const Value& data, BasicPrerequisite& leaf, ReadContext& context);
    static void ReadSet(const Value& data, SetPrerequisite& set, ReadContext& context);
};

/// Reads rules by group name, either bare or inside a member "prerequisites", as they are written.
class PrerequisiteSetConverter {
public:
    static void Read(const Value& data, PrerequisiteSet& set, ReadContext& context);
};

} // namespace Nuvo

#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Nuvo {

struct BasePrerequisite;
struct BasicPrerequisite;
struct PrerequisiteSet;
struct SetPrerequisite;

/// Reads prerequisites from JSON, in a short or a long form. One prerequisite may contain both forms. This class can be
/// used on any thread.
///
///     {"all": [{"ge": ["12", 5]}, {"eq": ["locale", "en"]}]}
///     {"type": 100, "prerequisites": [{"type": 3, "prerequisite_id": 12, "operand": 5}]}
///
/// The first line shows the short form, the second the long one. Prerequisites are always written in the long form.
class PrerequisiteConverter {
public:
    /// Creates an empty `BasicPrerequisite` or `SetPrerequisite`, depending on the operator in `data`. Throws if the
    /// operator isn't supported.
    static Ref<BasePrerequisite> NewPrerequisite(const DictionaryRef& data, ReadContext& context);

    static void ReadLeaf(const Value& data, BasicPrerequisite& leaf, ReadContext& context);
    static void ReadSet(const Value& data, SetPrerequisite& set, ReadContext& context);
};

/// Reads a `PrerequisiteSet` from a dictionary that maps group names to prerequisites. This dictionary may also be the
/// member "prerequisites" of another dictionary.
class PrerequisiteSetConverter {
public:
    static void Read(const Value& data, PrerequisiteSet& set, ReadContext& context);
};

} // namespace Nuvo

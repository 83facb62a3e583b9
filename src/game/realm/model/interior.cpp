/*
 * Pairs field names in snake case with the members that hold their values, so a member can be
 * renamed without changing the name it is listed under.
 */
#include "game/realm/model/interior.h"

#include "runtime/fields.h"

namespace Pellory {

void InteriorMapping::Describe(Fields<InteriorMapping>& fields) {
    fields.Add("interior_type", &InteriorMapping::interiorType)
        .Add("ring_id", &InteriorMapping::ringId)
        .Add("interior_id", &InteriorMapping::interiorId)
        .Add("name", &InteriorMapping::name)
        .Add("style", &InteriorMapping::style);
}

void InteriorTag::Describe(Fields<InteriorTag>& fields) {
    fields.Add("interior_id", &InteriorTag::interiorId)
        .Add("tag", &InteriorTag::tag)
        .Add("active", &InteriorTag::active);
}

} // namespace Pellory

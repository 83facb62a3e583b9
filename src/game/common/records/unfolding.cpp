/*
 * Gives rows a usable set of prerequisites and an identity made of key and level.
 */
#include "game/common/records/unfolding.h"

#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/fields.h"

namespace Pellory {

const Ref<PrerequisiteSet>& Unfolding::Prerequisites() const {
    // The method returns a reference, so the empty set must outlive the call. All rows without
    // prerequisites share it.
    static const Ref<PrerequisiteSet> none = New<PrerequisiteSet>();
    return prerequisites ? prerequisites : none;
}

bool Unfolding::Equals(const Object& other) const {
    const auto* row = dynamic_cast<const Unfolding*>(&other);
    return row && key == row->key && level == row->level;
}

int32_t Unfolding::GetHashCode() const {
    // Must use the same fields as `Equals`, so that equal rows get equal hashes.
    return CombineHashes(key, level);
}

void Unfolding::Describe(Fields<Unfolding>& fields) {
    fields.Add("key", &Unfolding::key)
        .Add("level", &Unfolding::level)
        .Add("name", &Unfolding::name)
        .Add("prerequisites", &Unfolding::prerequisites);
}

} // namespace Pellory

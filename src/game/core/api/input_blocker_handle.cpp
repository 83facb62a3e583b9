/*
 * Makes the asset type known to the type registry, and its list of paths available as the field
 * "urls".
 */
#include "game/core/api/input_blocker_handle.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void InputBlockerHandle::Describe(Fields<InputBlockerHandle>& fields) {
    fields.Add("urls", &InputBlockerHandle::urls);
}

const Registration inputBlockerHandle([](TypeRegistry& types) { types.Add<InputBlockerHandle>(); });

} // namespace Pellory

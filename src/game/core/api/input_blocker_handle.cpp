#include "game/core/api/input_blocker_handle.h"

#include "runtime/fields.h"

namespace Pellory {

void InputBlockerHandle::Describe(Fields<InputBlockerHandle>& fields) {
    fields.Add("urls", &InputBlockerHandle::urls);
}

} // namespace Pellory

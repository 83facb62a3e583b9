/*
 * Makes the identifier of a cell available as a data field.
 */
#include "engine/controls/scroller_cell.h"

#include "runtime/fields.h"

namespace Engine {

void ScrollerCell::Describe(Fields<ScrollerCell>& fields) {
    fields.Add("cellIdentifier", &ScrollerCell::cellIdentifier);
}

} // namespace Engine

/*
 * Lists the fields of two ruler components by name, and passes the size of a grid to its two
 * rulers.
 */
#include "foundation/debug/editor_aids.h"

#include "runtime/fields.h"

namespace Nuvo {

void DebugRuler::Describe(Fields<DebugRuler>& fields) {
    fields.Add("color", &DebugRuler::color).Add("labelOffset", &DebugRuler::labelOffset);
}

void GridRuler::SetXY(int x, int y) {
    // The rulers get swapped numbers: `SetXY(4, 3)` passes 4, 3 here and 3, 4 below.
    rulerX->SetRuler(x, y, 1);
    rulerY->SetRuler(y, x, 1);
}

void GridRuler::Describe(Fields<GridRuler>& fields) {
    fields.Add("rulerX", &GridRuler::rulerX).Add("rulerY", &GridRuler::rulerY);
}

} // namespace Nuvo

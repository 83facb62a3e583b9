/*
 * Binds the data names of a `TimedCurve` to its fields.
 */
#include "game/home/scene/timed_curve.h"

#include "runtime/fields.h"

namespace Pellory {

void TimedCurve::Describe(Fields<TimedCurve>& fields) {
    fields.Add("duration", &TimedCurve::duration).Add("delay", &TimedCurve::delay).Add("curve", &TimedCurve::curve);
}

} // namespace Pellory

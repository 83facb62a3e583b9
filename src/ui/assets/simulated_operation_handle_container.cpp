/*
 * Raises a progress value towards 1 in steps that shrink at regular intervals.
 */
#include "ui/assets/simulated_operation_handle_container.h"

#include "runtime/numeric.h"

namespace Nuvo {

void ProgressSimulator::Step() {
    ++iteration;
    progress = Clamp01(progress + progressStep);
    // By default, the 10th step halves 0.04 to 0.02. Zero keeps the step constant.
    if (iterationsToDecreaseProgressStep != 0 && iteration % iterationsToDecreaseProgressStep == 0)
        progressStep = std::max(progressStep / decreaseProgressByDivider, minProgressStep);
}

} // namespace Nuvo

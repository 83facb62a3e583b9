#pragma once

#include "ui/assets/operation_handle_container.h"

namespace Nuvo {

/// A made-up progress for a progress bar. Each `Step` raises it, at first by much, and then by less and less.
struct ProgressSimulator {
    void Step();
    void Reset() { iteration = 0; }

    int iterationsToDecreaseProgressStep = 10;
    float decreaseProgressByDivider = 2;
    float progressStep = 0.04f;
    float minProgressStep = 0.0004f;
    float stepDurationInSeconds = 0.1f;
    int iteration = 0;
    float progress = 0;
};

/// Combines several operations, but shows a simulated progress instead of their real one.
/// `OperationExtensions::LoadProgressUpdate` advances it.
class SimulatedOperationHandleContainer : public OperationHandleContainer {
public:
    using OperationHandleContainer::OperationHandleContainer;

    float Progress() const override { return simulator.progress; }
    float StepDurationInSeconds() const { return simulator.stepDurationInSeconds; }
    void Step() { simulator.Step(); }

    ProgressSimulator simulator;
};

} // namespace Nuvo

#include "ui/assets/operation_extensions.h"

#include "runtime/format.h"
#include "runtime/numeric.h"
#include "ui/assets/simulated_operation_handle_container.h"
#include "ui/assets/size_operation_handle.h"

namespace Nuvo {
namespace {

constexpr float secondsBetweenReports = 0.1f;

struct ByteFormatEntry {
    const char* suffix;
    /// `bytes >> shiftBy` converts a size to the unit one step below `suffix`. If `suffix` is "MB", the result is in
    /// KB.
    int shiftBy;

    int64_t Threshold() const { return int64_t{1024} << shiftBy; }
};

constexpr ByteFormatEntry byteFormatEntries[] = {{"EB", 50}, {"PB", 40}, {"TB", 30}, {"GB", 20}, {"MB", 10}, {"KB", 0}};

void ReportText(const Ref<IOperationHandle>& operation, const OperationExtensions::ProgressTextCallback& report) {
    const auto sizedOperation = operation.As<ISizeOperationHandle>();
    const auto container = operation.As<OperationHandleContainer>();
    if (sizedOperation && sizedOperation->Size() > 0) {
        const double loadedShare = operation->IsDone() ? 1 : operation->Progress();
        const auto loadedBytes =
            SaturatingCast<int64_t>(RoundHalfToEven(loadedShare * static_cast<double>(sizedOperation->Size())));
        // `FormatToBytes` returns texts such as "1.25MB".
        report.InvokeIfSet(OperationExtensions::FormatToBytes(loadedBytes, /*decimals=*/2),
                           OperationExtensions::FormatToBytes(sizedOperation->Size(), /*decimals=*/2));
    } else if (container && container->Count() > 0) {
        report.InvokeIfSet(std::to_string(container->CompletedCount()), std::to_string(container->Count()));
    }
}

} // namespace

std::string OperationExtensions::FormatToBytes(int64_t bytes, int decimals) {
    for (const ByteFormatEntry& entry : byteFormatEntries) {
        if (bytes >= entry.Threshold() || bytes <= -entry.Threshold()) {
            const std::string pattern = "{0:F" + std::to_string(std::max(decimals, 0)) + "}";
            // For example, a size in MB is calculated from the whole number of KB.
            const int64_t wholeSmallerUnits = bytes >> entry.shiftBy;
            return Format(pattern, static_cast<double>(wholeSmallerUnits) / 1024) + entry.suffix;
        }
    }
    return Format("{0} B", bytes);
}

Routine OperationExtensions::LoadProgressUpdate(Ref<IOperationHandle> loadOperation, float start, float end,
                                                Callback<void(float)> updateProgressBar,
                                                ProgressTextCallback updateProgressText) {
    const auto simulated = loadOperation.As<SimulatedOperationHandleContainer>();
    while (!loadOperation->IsDone()) {
        // A simulated progress doesn't depend on the operation, so it only advances here.
        if (simulated)
            simulated->Step();
        updateProgressBar.InvokeIfSet(start + loadOperation->Progress() * (end - start));
        ReportText(loadOperation, updateProgressText);
        co_await Seconds(simulated ? simulated->StepDurationInSeconds() : secondsBetweenReports);
    }
    updateProgressBar.InvokeIfSet(end);
    ReportText(loadOperation, updateProgressText);
}

} // namespace Nuvo

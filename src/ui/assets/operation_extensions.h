#pragma once

#include "engine/frame/routine.h"

namespace Nuvo {

class IOperationHandle;

/// Shows how far an operation has come.
class OperationExtensions {
public:
    using ProgressTextCallback = Callback<void(const std::string& current, const std::string& total)>;

    /// "512 B", "1.50KB", "4.77MB".
    static std::string FormatToBytes(int64_t bytes, int decimals);

    /// Until the operation is done, moves a bar from `start` to `end` and reports bytes, or else the
    /// count of a container. Either callback may be unset.
    static Routine LoadProgressUpdate(Ref<IOperationHandle> loadOperation, float start, float end,
                                      Callback<void(float)> updateProgressBar, ProgressTextCallback updateProgressText);
};

} // namespace Nuvo

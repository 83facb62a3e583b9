#pragma once

#include "engine/frame/routine.h"

namespace Nuvo {

class IOperationHandle;

/// Shows the progress of an operation to the player.
class OperationExtensions {
public:
    using ProgressTextCallback = Callback<void(const std::string& current, const std::string& total)>;

    /// Returns a text such as "512 B", "1.50KB" or "4.77MB".
    static std::string FormatToBytes(int64_t bytes, int decimals);

    /// Updates a progress bar and its text until the operation is done. The bar moves from `start` to `end`. If
    /// `loadOperation` has a size above 0, the text shows how many bytes have been loaded. Otherwise, for an
    /// `OperationHandleContainer`, it shows how many of its operations have ended. Either callback may be unset.
    static Routine LoadProgressUpdate(Ref<IOperationHandle> loadOperation, float start, float end,
                                      Callback<void(float)> updateProgressBar, ProgressTextCallback updateProgressText);
};

} // namespace Nuvo

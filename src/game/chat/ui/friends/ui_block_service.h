#pragma once

#include "runtime/callback.h"

namespace Pellory {

class UIBlockService {
public:
    /// Asks the player when blocking may reject gifts; otherwise runs `onConfirmBlock` at once.
    static void DisplayBlockConfirmationIfNeeded(int blockedUserId, const Completion<>& onConfirmBlock);
};

} // namespace Pellory

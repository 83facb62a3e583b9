#pragma once

#include "runtime/callback.h"

namespace Pellory {

/// Returns a completion that does nothing once the screen that owns `callback` has closed. If the callback itself were
/// passed as a completion, it would run even then.
template <class... Args>
Completion<void(Args...)> UnlessClosed(const Callback<void(Args...)>& callback) {
    return [callback](Args... args) { callback(std::forward<Args>(args)...); };
}

} // namespace Pellory

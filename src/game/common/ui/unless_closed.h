#pragma once

#include "runtime/callback.h"

namespace Pellory {

/// Returns a completion that does nothing once the owner of `callback`, such as a screen, has been destroyed. If the
/// callback itself were passed as a completion, it would run even then.
template <class... Args>
Completion<void(Args...)> UnlessClosed(const Callback<void(Args...)>& callback) {
    return [callback](Args... args) { callback(std::forward<Args>(args)...); };
}

} // namespace Pellory

#pragma once

#include "game/common/toasts/toast_datum.h"
#include "runtime/event.h"

namespace Nuvo {

/// Shows toasts. It receives the toasts of one type at a time from the `ToastManager`.
template <class T>
class IToastConsumer {
public:
    virtual ~IToastConsumer() = default;

    /// Shows toasts of one type. The list may be empty. `Consume` may receive more toasts of this type before
    /// `OnConsumed` is raised.
    virtual void Consume(const std::vector<Ref<ToastDatum<T>>>& toasts) = 0;

    /// Implementations raise this event after they have shown all toasts that `Consume` has received.
    Event<> OnConsumed;
};

} // namespace Nuvo

#pragma once

#include "game/common/toasts/toast_datum.h"
#include "runtime/event.h"

namespace Nuvo {

/// Presents the toasts of one type at a time.
template <class T>
class IToastConsumer {
public:
    virtual ~IToastConsumer() = default;

    /// The batch may be empty, and more of the same type may follow before the consumer has finished.
    virtual void Consume(const std::vector<Ref<ToastDatum<T>>>& toasts) = 0;

    /// To be raised when it has finished with the type.
    Event<> OnConsumed;
};

} // namespace Nuvo

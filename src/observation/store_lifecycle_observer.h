#pragma once

#include "runtime/namespaces.h"

namespace Nuvo {

/// Hears that the store it was added to is being torn down.
class IStoreLifecycleObserver {
public:
    virtual ~IStoreLifecycleObserver() = default;

    virtual void OnStoreTeardown() = 0;
};

} // namespace Nuvo

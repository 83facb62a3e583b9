#pragma once

#include "runtime/namespaces.h"

namespace Nuvo {

/// Is notified when the store that it was added to is torn down.
class IStoreLifecycleObserver {
public:
    virtual ~IStoreLifecycleObserver() = default;

    virtual void OnStoreTeardown() = 0;
};

} // namespace Nuvo

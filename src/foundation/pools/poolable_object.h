#pragma once

#include "foundation/pools/base_poolable_object.h"

namespace Nuvo {

/// A pooled object that is inactive while it is free.
class PoolableObject : public BasePoolableObject {
public:
    /// Whether it keeps its local placement as it goes back under the pool, rather than its place in the world.
    bool reparentOnReturn = true;

    static void Describe(Fields<PoolableObject>& fields);

protected:
    void Setup() override;
    bool ReturnToPool() override;
};

} // namespace Nuvo

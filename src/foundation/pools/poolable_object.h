#pragma once

#include "foundation/pools/base_poolable_object.h"

namespace Nuvo {

/// A pooled object that is inactive while it is free.
class PoolableObject : public BasePoolableObject {
public:
    /// When the object returns to its pool, it always becomes a child of the pool again. If this is true, it then keeps
    /// its local transform. If false, it keeps its transform in the world.
    bool reparentOnReturn = true;

    static void Describe(Fields<PoolableObject>& fields);

protected:
    void Setup() override;
    bool ReturnToPool() override;
};

} // namespace Nuvo

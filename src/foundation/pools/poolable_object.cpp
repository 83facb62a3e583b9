/*
 * Activates a pooled node when it is set up and deactivates it on return, in both cases before the
 * base class does its part.
 */
#include "foundation/pools/poolable_object.h"

#include "foundation/pools/base_object_pool.h"
#include "runtime/fields.h"

namespace Nuvo {

void PoolableObject::Describe(Fields<PoolableObject>& fields) {
    fields.Inherit<BasePoolableObject>().Add("reparentOnReturn", &PoolableObject::reparentOnReturn);
}

void PoolableObject::Setup() {
    Node().SetActive(true);
    BasePoolableObject::Setup();
}

bool PoolableObject::ReturnToPool() {
    // A local position of (1, 0, 0) stays (1, 0, 0), now relative to the pool.
    if (reparentOnReturn)
        Node().SetParent(&parentPool->Node(), Keep::Local);
    Node().SetActive(false);
    return BasePoolableObject::ReturnToPool();
}

} // namespace Nuvo

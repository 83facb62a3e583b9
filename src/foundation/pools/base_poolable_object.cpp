/*
 * Moves a pooled object through its states and tells its listeners about them. The pool calls
 * `InstantiateObject` on a template, whose copy starts as free, and `Setup` when it hands the copy
 * out. `Despawn` gives the object back through `ReturnToPool`, where the pool either keeps or
 * destroys it. `pooled` follows these steps, so that an object that is already free isn't returned
 * again.
 */
#include "foundation/pools/base_poolable_object.h"

#include "engine/data/instantiate.h"
#include "foundation/pools/base_object_pool.h"
#include "runtime/console.h"
#include "runtime/fields.h"
#include "runtime/format.h"

namespace Nuvo {

void BasePoolableObject::Describe(Fields<BasePoolableObject>& fields) {
    fields.Add("objectType", &BasePoolableObject::objectType);
}

// Returns false if the object is already in its pool.
bool BasePoolableObject::Despawn() {
    if (pooled)
        return false;
    if (parentPool) {
        NotifyListeners(&IPoolableLifecycleListener::OnDespawned);
        // `ReturnToPool` may run code that calls `Despawn` again. Without this value, the pool would then get the
        // object twice.
        pooled = true;
        const bool isKeptByPool = ReturnToPool();
        // If the pool destroyed the object, it doesn't count as free. The pool has also cleared
        // `parentPool`, so a later `Despawn` skips this block.
        pooled = isKeptByPool;
    }
    return true;
}

Handle<BasePoolableObject> BasePoolableObject::InstantiateObject(BaseObjectPool& pool) {
    const Handle<SceneNode> node = Instantiate(Node(), &pool.Node());
    const Handle<BasePoolableObject> copy = node->GetComponent<BasePoolableObject>();
    if (!copy) {
        node->Destroy();
        Console::LogError(Format("Failed to instantiate {0}", Name()));
        return nullptr;
    }
    // `Init` must run before the node becomes inactive, because its notification searches for the
    // listeners, and inactive nodes are left out of that search.
    copy->Init(pool);
    node->SetActive(false);
    return copy;
}

void BasePoolableObject::Init(BaseObjectPool& pool) {
    parentPool = &pool;
    pooled = true;
    NotifyListeners(&IPoolableLifecycleListener::OnInstantiated);
}

void BasePoolableObject::Setup() {
    pooled = false;
    NotifyListeners(&IPoolableLifecycleListener::OnSpawned);
}

bool BasePoolableObject::ReturnToPool() {
    return parentPool->ReturnObject(*this);
}

void BasePoolableObject::NotifyListeners(void (IPoolableLifecycleListener::*notification)()) {
    // The search runs only once, so listeners that are added later aren't notified.
    if (!lifecycleListeners)
        lifecycleListeners = Node().GetComponentsInChildren<IPoolableLifecycleListener>();
    for (const Handle<IPoolableLifecycleListener>& listener : *lifecycleListeners) {
        if (listener)
            (*listener.*notification)();
    }
}

void BasePoolableObject::TriggerOnBeforeDestroyOnLifeCycleListeners() {
    NotifyListeners(&IPoolableLifecycleListener::OnBeforeDestroy);
}

} // namespace Nuvo

#pragma once

#include "engine/scene/component.h"

namespace Nuvo {

class BaseObjectPool;

/// For a component on a pooled object, or on a descendant that is active when the object is made.
class IPoolableLifecycleListener {
public:
    virtual ~IPoolableLifecycleListener() = default;

    virtual void OnInstantiated() {}
    virtual void OnSpawned() {}
    virtual void OnDespawned() {}
    /// Only when a shrinking pool destroys the object, not when it goes with its pool.
    virtual void OnBeforeDestroy() {}
};

/// Makes its node fit for a pool: on the template, and so on every copy.
class BasePoolableObject : public Component {
public:
    /// Its type in a typed pool.
    std::string objectType;

    static void Describe(Fields<BasePoolableObject>& fields);

    /// Whether it is free in its pool.
    bool IsPooled() const { return pooled; }

    /// Gives it back to its pool. False when it was there already.
    virtual bool Despawn();

protected:
    /// Called on the template: an inactive copy under the pool, or null.
    virtual Handle<BasePoolableObject> InstantiateObject(BaseObjectPool& pool);
    virtual void Init(BaseObjectPool& pool);
    /// Readies it as it is handed out.
    virtual void Setup();
    /// False when the pool destroyed it instead of keeping it.
    virtual bool ReturnToPool();

    Handle<BaseObjectPool> parentPool;

private:
    friend class BaseObjectPool;

    void TellListeners(void (IPoolableLifecycleListener::*event)());
    void TriggerOnBeforeDestroyOnLifeCycleListeners();

    bool pooled = false;
    std::optional<std::vector<Handle<IPoolableLifecycleListener>>> lifecycleListeners;
};

} // namespace Nuvo

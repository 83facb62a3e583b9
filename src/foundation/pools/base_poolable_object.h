#pragma once

#include "engine/scene/component.h"

namespace Nuvo {

class BaseObjectPool;

/// Is notified when a pooled object is taken from its pool or returned to it. Components can implement this if they are
/// on the node of the object, or on a node below it that is active when the object is created.
class IPoolableLifecycleListener {
public:
    virtual ~IPoolableLifecycleListener() = default;

    virtual void OnInstantiated() {}
    virtual void OnSpawned() {}
    virtual void OnDespawned() {}
    /// Runs before the pool destroys the object because there are too many. It doesn't run if the object is destroyed
    /// in another way, for example together with the pool.
    virtual void OnBeforeDestroy() {}
};

/// Each object of a pool has this component. The pool creates its objects as copies of a template node, so the template
/// must have this component.
class BasePoolableObject : public Component {
public:
    /// If the pool has several types of objects (see `BaseObjectPool::typed`), the type of this one.
    std::string objectType;

    static void Describe(Fields<BasePoolableObject>& fields);

    /// Whether the object is in its pool, and so is free.
    bool IsPooled() const { return pooled; }

    /// Returns the object to its pool. Returns false if it is already there. Does nothing if the object has no pool.
    virtual bool Despawn();

protected:
    /// Creates an inactive copy of this template as a child of the pool. Returns null if this fails.
    virtual Handle<BasePoolableObject> InstantiateObject(BaseObjectPool& pool);
    virtual void Init(BaseObjectPool& pool);
    /// Prepares the object when the pool hands it out.
    virtual void Setup();
    /// Returns the object to the pool. Returns false if the pool destroyed it instead of keeping it.
    virtual bool ReturnToPool();

    Handle<BaseObjectPool> parentPool;

private:
    friend class BaseObjectPool;

    void NotifyListeners(void (IPoolableLifecycleListener::*notification)());
    void TriggerOnBeforeDestroyOnLifeCycleListeners();

    bool pooled = false;
    std::optional<std::vector<Handle<IPoolableLifecycleListener>>> lifecycleListeners;
};

} // namespace Nuvo

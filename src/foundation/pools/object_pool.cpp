/*
 * Finds the templates from which a pool makes its objects: a single node, or several nodes told
 * apart by `objectType`. `UseChildrenAsTemplates` only fills the node list, so it has to run
 * before `InstantiateStartingPoolObjects`, which looks up the `BasePoolableObject` of these nodes.
 * The base class gets to create the starting objects only if a usable template was found.
 */
#include "foundation/pools/object_pool.h"

#include "runtime/console.h"
#include "runtime/fields.h"

namespace Nuvo {

void ObjectPool::Describe(Fields<ObjectPool>& fields) {
    fields.Inherit<BaseObjectPool>()
        .Add("pooledObject", &ObjectPool::pooledObject)
        .Add("typedPooledObjects", &ObjectPool::typedPooledObjects);
}

void ObjectPool::UseChildrenAsTemplates(ObjectPool& pool) {
    const bool hasTemplates = pool.pooledObject || !pool.typedPooledObjects.empty();
    if (hasTemplates)
        return;
    for (const Ref<SceneNode>& child : pool.Node().Children()) {
        pool.typedPooledObjects.push_back(child);
        child->SetActive(false);
    }
}

void ObjectPool::InstantiateStartingPoolObjects() {
    if (pooledObject)
        singleTemplate = pooledObject->GetComponent<BasePoolableObject>();
    for (const Ref<SceneNode>& node : typedPooledObjects)
        AddTypedTemplate(*node);
    // Only the kind of template that matches `typed` counts: a typed pool with just `pooledObject`
    // set ends in the error below.
    const bool hasTemplate = typed ? !templatesByType.IsEmpty() : static_cast<bool>(singleTemplate);
    if (!hasTemplate) {
        // `Spawn` would otherwise try to create objects.
        grows = false;
        Console::LogError(
            "Object Pool: Poolable object(s) not found! (Try adding the BasePoolableObject component to it.)");
        return;
    }
    BaseObjectPool::InstantiateStartingPoolObjects();
}

// A node that fails a check is logged and skipped, which doesn't keep the other nodes from being
// added.
void ObjectPool::AddTypedTemplate(const SceneNode& node) {
    const Handle<BasePoolableObject> poolable = node.GetComponent<BasePoolableObject>();
    if (!poolable)
        Console::LogError("Object Pool: A BasePoolableObject was not found on SceneNode " + node.Name() + ".");
    else if (poolable->objectType.empty())
        Console::LogError(node.Name() + "'s BasePoolableObject does not have an objectType assigned. You must assign "
                                        "one for typed object pools.");
    else
        templatesByType.Set(poolable->objectType, poolable);
}

} // namespace Nuvo

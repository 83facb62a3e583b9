#pragma once

#include "foundation/pools/base_object_pool.h"

namespace Nuvo {

/// A pool whose templates are nodes with a `BasePoolableObject`.
class ObjectPool : public BaseObjectPool {
public:
    Ref<SceneNode> pooledObject;
    std::vector<Ref<SceneNode>> typedPooledObjects;

    static void Describe(Fields<ObjectPool>& fields);
    /// Uses the children of a `typed` pool as its templates if the data files don't set any.
    static void UseChildrenAsTemplates(ObjectPool& pool);

protected:
    void InstantiateStartingPoolObjects() override;

private:
    void AddTypedTemplate(const SceneNode& node);
};

} // namespace Nuvo

#pragma once

#include "foundation/pools/base_object_pool.h"

namespace Nuvo {

/// A pool whose templates are given as nodes, each with a `BasePoolableObject`.
class ObjectPool : public BaseObjectPool {
public:
    Ref<SceneNode> pooledObject;
    std::vector<Ref<SceneNode>> typedPooledObjects;

    static void Describe(Fields<ObjectPool>& fields);
    /// Unless data names the templates, they are its children.
    static void Wire(ObjectPool& pool);

protected:
    void InstantiateStartingPoolObjects() override;

private:
    void AddTypedTemplate(const SceneNode& node);
};

} // namespace Nuvo

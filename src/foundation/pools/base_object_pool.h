#pragma once

#include "foundation/pools/base_poolable_object.h"
#include "runtime/dictionary.h"

#include <deque>

namespace Nuvo {

/// Keeps ready-made copies of one template, or of several by type, as its children. Every failure
/// is an error line and a null answer.
class BaseObjectPool : public Component {
public:
    /// Made at the start, for each type; in a window, one by one if the pool `grows`.
    int startingPoolSize = 0;
    /// The most objects of a type, free or handed out, that a pool which `shrinks` keeps.
    int maxPoolSize = 0;
    bool typed = false;
    /// Whether an empty pool makes another copy.
    bool grows = false;
    bool shrinks = false;

    static void Describe(Fields<BaseObjectPool>& fields);

    /// Hands out a free object, still a child of the pool. Its `Despawn` gives it back.
    Handle<SceneNode> Spawn(std::string_view type = {});

    template <class T>
    Handle<T> Spawn(std::string_view type = {}) {
        const Handle<SceneNode> node = Spawn(type);
        return node ? node->GetComponent<T>() : nullptr;
    }

    /// False when the pool destroyed it instead of keeping it.
    bool ReturnObject(BasePoolableObject& object);
    void DespawnAll();

    /// Makes one more free copy.
    void AddObject(std::string_view type = {});

    bool HasType(std::string_view type) const { return poolableObjectsByType.Contains(type); }
    /// The first type, or empty without any.
    std::string AnyObjectType() const;

protected:
    void OnCreate() override;

    /// Runs at creation, and at each spawn until it has succeeded.
    virtual void InstantiateStartingPoolObjects();

    Handle<BasePoolableObject> poolableObject;
    Dictionary<std::string, Handle<BasePoolableObject>> poolableObjectsByType;

private:
    /// The objects of one type.
    struct Stock {
        std::deque<Handle<BasePoolableObject>> free;
        /// Free or handed out.
        std::vector<Handle<BasePoolableObject>> receipts;
    };

    Stock& StockOf(std::string_view type);
    Handle<BasePoolableObject> TakeFree(std::string_view type);
    bool IsOverfull(std::string_view type);

    Dictionary<std::string, Stock> stocks;
    bool startingObjectsInstantiated = false;
};

} // namespace Nuvo

#pragma once

#include "foundation/pools/base_poolable_object.h"
#include "runtime/dictionary.h"

#include <deque>

namespace Nuvo {

/// Keeps objects, which are copies of a template node, so that they can be used again instead of creating new ones.
/// Free objects are children of the pool.
///
/// There is one template for all objects, or one for each type if the pool is `typed`. If the pool can't provide an
/// object, it logs an error, and `Spawn` returns null.
class BaseObjectPool : public Component {
public:
    /// The number of objects that are created at the start, for each type. If the pool `grows` and the game runs in a
    /// window, they may be created over several frames.
    int startingPoolSize = 0;
    /// The maximum number of objects of each type, whether they are free or in use. It only applies if the pool
    /// `shrinks`. If there are more objects, the pool destroys each object that is returned.
    int maxPoolSize = 0;
    bool typed = false;
    /// Whether the pool creates another object if none is free.
    bool grows = false;
    bool shrinks = false;

    static void Describe(Fields<BaseObjectPool>& fields);

    /// Returns a free object. `type` says which type of object, if the pool is `typed`. The object remains a child of
    /// the pool, unless the caller moves it. `BasePoolableObject::Despawn` returns it to the pool.
    Handle<SceneNode> Spawn(std::string_view type = {});

    template <class T>
    Handle<T> Spawn(std::string_view type = {}) {
        const Handle<SceneNode> node = Spawn(type);
        return node ? node->GetComponent<T>() : nullptr;
    }

    /// Takes back an object. Returns false if the pool destroyed it because there are too many.
    bool ReturnObject(BasePoolableObject& object);
    void DespawnAll();

    /// Creates another free object from the pool's template. If the pool is `typed`, it has a template for each `type`.
    void AddObject(std::string_view type = {});

    bool HasType(std::string_view type) const { return templatesByType.Contains(type); }
    /// Returns the first type, or an empty text if there are no types.
    std::string AnyObjectType() const;

protected:
    void OnCreate() override;

    /// Creates the first objects. This runs when the pool is created, or at the first `Spawn` if that is earlier. If it
    /// fails, each later `Spawn` tries it again.
    virtual void InstantiateStartingPoolObjects();

    /// The template of all objects. If the pool is `typed`, `templatesByType` has one for each type instead.
    Handle<BasePoolableObject> singleTemplate;
    Dictionary<std::string, Handle<BasePoolableObject>> templatesByType;

private:
    /// The pool's objects of one type.
    struct Stock {
        std::deque<Handle<BasePoolableObject>> freeObjects;
        /// All objects of this type, whether they are free or in use.
        std::vector<Handle<BasePoolableObject>> allObjects;
    };

    Stock& StockOf(std::string_view type);
    Handle<BasePoolableObject> TakeFreeObject(std::string_view type);
    bool HasTooMany(std::string_view type);

    Dictionary<std::string, Stock> stocks;
    bool startingObjectsInstantiated = false;
};

} // namespace Nuvo

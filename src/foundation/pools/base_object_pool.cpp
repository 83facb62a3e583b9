#include "foundation/pools/base_object_pool.h"

#include "engine/assets/load_pace.h"
#include "runtime/console.h"
#include "runtime/fields.h"

namespace Nuvo {

void BaseObjectPool::Describe(Fields<BaseObjectPool>& fields) {
    fields.Add("startingPoolSize", &BaseObjectPool::startingPoolSize)
        .Add("maxPoolSize", &BaseObjectPool::maxPoolSize)
        .Add("typed", &BaseObjectPool::typed)
        .Add("grows", &BaseObjectPool::grows)
        .Add("shrinks", &BaseObjectPool::shrinks);
}

Handle<SceneNode> BaseObjectPool::Spawn(std::string_view type) {
    if (!startingObjectsInstantiated)
        InstantiateStartingPoolObjects();
    Handle<BasePoolableObject> object = TakeFreeObject(type);
    if (!object && !grows) {
        Console::LogError("Object Pool: Pool has run out of objects. Returning null!");
    } else if (!object) {
        AddObject(type);
        object = TakeFreeObject(type);
    }
    if (!object)
        return nullptr;
    object->Setup();
    return &object->Node();
}

bool BaseObjectPool::ReturnObject(BasePoolableObject& object) {
    if (shrinks && HasTooMany(object.objectType)) {
        std::erase(StockOf(object.objectType).receipts, &object);
        // The object still exists until the end of the frame. If `Despawn` is called on it in that time, it must not
        // return to the pool again, so its pool is cleared here.
        object.parentPool = nullptr;
        object.TriggerOnBeforeDestroyOnLifeCycleListeners();
        object.Node().Destroy();
        return false;
    }
    StockOf(object.objectType).freeObjects.emplace_back(&object);
    object.Node().SetParent(&Node(), Keep::World);
    return true;
}

void BaseObjectPool::DespawnAll() {
    std::vector<Handle<BasePoolableObject>> owned;
    for (const auto& [type, stock] : stocks)
        owned.insert(owned.end(), stock.receipts.begin(), stock.receipts.end());
    for (const Handle<BasePoolableObject>& object : owned) {
        if (object)
            object->Despawn();
    }
}

void BaseObjectPool::AddObject(std::string_view type) {
    const Handle<BasePoolableObject> original = typed ? poolableObjectsByType.Get(type) : poolableObject;
    if (!original) {
        Console::LogError(std::string(type) + " was not found in object pool");
    } else if (const Handle<BasePoolableObject> copy = original->InstantiateObject(*this)) {
        StockOf(type).freeObjects.push_back(copy);
        StockOf(type).receipts.push_back(copy);
    }
}

std::string BaseObjectPool::AnyObjectType() const {
    return poolableObjectsByType.IsEmpty() ? "" : poolableObjectsByType.begin()->key;
}

void BaseObjectPool::OnCreate() {
    if (!startingObjectsInstantiated)
        InstantiateStartingPoolObjects();
}

void BaseObjectPool::InstantiateStartingPoolObjects() {
    startingObjectsInstantiated = true;
    for (const std::string& type : typed ? poolableObjectsByType.Keys() : std::vector<std::string>(1)) {
        const Callback<> addObject{this, [this, type] { AddObject(type); }};
        // A pool that grows may create its first objects over several frames. If an object is needed before, `Spawn`
        // creates it.
        const bool mayTakeSeveralFrames = grows && LoadPace::limit;
        for (int i = 0; i < startingPoolSize; ++i) {
            if (mayTakeSeveralFrames)
                LoadPace::Run(addObject);
            else
                addObject();
        }
    }
}

BaseObjectPool::Stock& BaseObjectPool::StockOf(std::string_view type) {
    return stocks[typed ? type : ""];
}

Handle<BasePoolableObject> BaseObjectPool::TakeFreeObject(std::string_view type) {
    Handle<BasePoolableObject> object;
    // Skips objects that no longer exist, because other code has destroyed them.
    for (auto& freeObjects = StockOf(type).freeObjects; !object && !freeObjects.empty(); freeObjects.pop_front())
        object = freeObjects.front();
    return object;
}

bool BaseObjectPool::HasTooMany(std::string_view type) {
    // `receipts` contains all objects of this type, whether they are free or in use. This first removes those that no
    // longer exist. An object may have been moved out of the pool, and destroyed together with its new parent.
    std::vector<Handle<BasePoolableObject>>& receipts = StockOf(type).receipts;
    std::erase(receipts, nullptr);
    return std::ssize(receipts) > maxPoolSize;
}

} // namespace Nuvo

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
        std::erase(StockOf(object.objectType).allObjects, &object);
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
    // Uses a copy, because `Despawn` may remove objects from the stocks.
    std::vector<Handle<BasePoolableObject>> objects;
    for (const auto& [type, stock] : stocks)
        objects.insert(objects.end(), stock.allObjects.begin(), stock.allObjects.end());
    for (const Handle<BasePoolableObject>& object : objects) {
        if (object)
            object->Despawn();
    }
}

void BaseObjectPool::AddObject(std::string_view type) {
    const Handle<BasePoolableObject> original = typed ? templatesByType.Get(type) : singleTemplate;
    if (!original) {
        Console::LogError(std::string(type) + " was not found in object pool");
    } else if (const Handle<BasePoolableObject> copy = original->InstantiateObject(*this)) {
        StockOf(type).freeObjects.push_back(copy);
        StockOf(type).allObjects.push_back(copy);
    }
}

std::string BaseObjectPool::AnyObjectType() const {
    return templatesByType.IsEmpty() ? "" : templatesByType.begin()->key;
}

void BaseObjectPool::OnCreate() {
    if (!startingObjectsInstantiated)
        InstantiateStartingPoolObjects();
}

void BaseObjectPool::InstantiateStartingPoolObjects() {
    startingObjectsInstantiated = true;
    const std::vector<std::string> onlyEmptyType{""};
    for (const std::string& type : typed ? templatesByType.Keys() : onlyEmptyType) {
        const Callback<> addObject{this, [this, type] { AddObject(type); }};
        // A pool that grows may create its first objects over several frames. If an object is needed before, `Spawn`
        // creates it.
        const bool mayTakeSeveralFrames = grows && LoadPace::limit.has_value();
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
    // Skips objects that have been destroyed.
    for (auto& freeObjects = StockOf(type).freeObjects; !object && !freeObjects.empty(); freeObjects.pop_front())
        object = freeObjects.front();
    return object;
}

bool BaseObjectPool::HasTooMany(std::string_view type) {
    // Doesn't count objects that no longer exist. An object may have been moved out of the pool, and destroyed together
    // with its new parent.
    std::vector<Handle<BasePoolableObject>>& allObjects = StockOf(type).allObjects;
    std::erase(allObjects, nullptr);
    return std::ssize(allObjects) > maxPoolSize;
}

} // namespace Nuvo

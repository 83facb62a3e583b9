#pragma once

#include "engine/assets/asset.h"
#include "engine/scene/component.h"
#include "runtime/codec.h"

namespace Nuvo {

/// Loads the sprites and templates that widget data names. If loading fails, the callback receives null.
class AbstractWidgetAssetProvider : public Asset {
public:
    /// Loads an asset. It stays loaded until `ReleaseAssetsWithContext` is called with the same `context`.
    virtual void LoadAssetWithContext(const Object& context, const std::string& assetName, const WantedType& type,
                                      Completion<void(Ref<Object>)> callback) = 0;

    virtual void Instantiate(const std::string& assetName, bool releaseOnDestroy,
                             Completion<void(Handle<SceneNode>)> callback, Handle<SceneNode> parent,
                             Keep keep = Keep::Local) = 0;

    virtual void ReleaseAssetsWithContext(const Object& context) = 0;

    template <class T>
    void LoadAssetWithContext(const Object& context, const std::string& assetName, Completion<void(Ref<T>)> callback) {
        LoadAssetWithContext(context, assetName, WantedType::Of<T>(),
                             [callback](Ref<Object> asset) { callback(asset.As<T>()); });
    }

    /// Creates an instance of a template, and passes the component `T` of its root node to the callback. If the root
    /// has no such component, the instance is destroyed and the callback receives null.
    template <std::derived_from<Component> T>
    void Instantiate(const std::string& assetName, bool releaseOnDestroy, Completion<void(Handle<T>)> callback,
                     Handle<SceneNode> parent, Keep keep = Keep::Local) {
        const auto pickComponent = [callback](Handle<SceneNode> instance) {
            const Handle<T> component = instance ? instance->GetComponent<T>() : nullptr;
            if (instance && !component)
                Discard(*instance, typeid(T));
            callback(component);
        };
        Instantiate(assetName, releaseOnDestroy, pickComponent, std::move(parent), keep);
    }

private:
    static void Discard(SceneNode& instance, const std::type_info& missingType);
};

} // namespace Nuvo

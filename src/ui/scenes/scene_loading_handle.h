#pragma once

#include "engine/assets/addressables.h"
#include "runtime/enum_names.h"
#include "ui/scenes/addressable_scene_item.h"

namespace Nuvo {

/// The stages of a scene, in their order. A `DISABLED` scene is hidden, but still loaded. `FAILURE` and `NONE` are
/// states of a request: it was refused, or it hasn't begun.
NAMED_ENUM(SceneState, DOWNLOADING, LOADING, PREPPING, TRANSITIONING_VISIBLE, LOADED, WAITING_ON_UNLOAD,
           TRANSITIONING_COVERED, DISABLED, CLEANING, UNLOADING, UNLOADED, ERROR, FAILURE, NONE);

/// A request to present a scene. It keeps the owners of its callbacks alive, so they should not hold a `Ref` to it.
struct SceneLoadingHandle : Object {
    using ErrorCallback = Completion<void(Ref<SceneLoadingHandle>)>;

    explicit SceneLoadingHandle(Completion<> onStart = {}, Completion<> onVisible = {}, Completion<> onComplete = {},
                                ErrorCallback onError = {}, const ListRef& args = {})
        : onStart(std::move(onStart)), onVisible(std::move(onVisible)), onComplete(std::move(onComplete)),
          onError(std::move(onError)), args(args) {}

    /// Runs when `AddressableSceneManager` begins to carry out the request. If it refuses the request, `onError` runs
    /// instead.
    Completion<> onStart;
    /// Runs when the scene begins to appear.
    Completion<> onVisible;
    Completion<> onComplete;
    /// Runs when the request has been refused, or when loading has failed.
    ErrorCallback onError;
    /// The arguments for the scene's controller.
    ListRef args;

    Ref<AddressableSceneItem> navigationTarget;
    SceneState loadingState = SceneState::NONE;
    /// First, this is the operation that loads the `AddressableSceneItem`. After the scene itself has been loaded, it
    /// is the operation that has loaded the scene.
    Ref<AssetOperation> activeAssetHandle;
    std::string errorMessage;
};

} // namespace Nuvo

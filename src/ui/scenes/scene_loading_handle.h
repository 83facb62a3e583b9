#pragma once

#include "engine/assets/addressables.h"
#include "runtime/enum_names.h"
#include "ui/scenes/addressable_scene_item.h"

namespace Nuvo {

/// The stages of a scene's life, in order. `DISABLED` is hidden, and still loaded if persisted. `ERROR`
/// follows a failed load or unload. Only a request is ever `FAILURE`, which means refused, or `NONE`.
NAMED_ENUM(SceneState, DOWNLOADING, LOADING, PREPPING, TRANSITIONING_VISIBLE, LOADED, WAITING_ON_UNLOAD,
           TRANSITIONING_COVERED, DISABLED, CLEANING, UNLOADING, UNLOADED, ERROR, FAILURE, NONE);

/// One request to present a scene. It keeps its callbacks' owners, so they should not keep it.
struct SceneLoadingHandle : Object {
    using ErrorCallback = Completion<void(Ref<SceneLoadingHandle>)>;

    explicit SceneLoadingHandle(Completion<> onStart = {}, Completion<> onVisible = {}, Completion<> onComplete = {},
                                ErrorCallback onError = {}, const ValueList& args = {})
        : onStart(std::move(onStart)), onVisible(std::move(onVisible)), onComplete(std::move(onComplete)),
          onError(std::move(onError)), args(args) {}

    /// The request was accepted.
    Completion<> onStart;
    /// The scene begins to show.
    Completion<> onVisible;
    Completion<> onComplete;
    /// The request was refused, or a load failed.
    ErrorCallback onError;
    /// For the scene's controller.
    ValueList args;

    Ref<AddressableSceneItem> navigationTarget;
    SceneState loadingState = SceneState::NONE;
    /// The load of the item, and later that of the scene.
    Ref<AssetOperation> activeAssetHandle;
    std::string errorMessage;
};

} // namespace Nuvo

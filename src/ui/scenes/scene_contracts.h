#pragma once

#include "engine/frame/task.h"
#include "runtime/value.h"

namespace Nuvo {

class AddressableSceneItem;
class IOperationHandle;

/// The screen that hides the change from one scene to the next.
class ISceneTransitionController {
public:
    virtual ~ISceneTransitionController() = default;

    virtual bool DoesSupportActiveTransition() const = 0;
    /// Plays the animation that hides the old scene.
    virtual Ref<Task> PlayDismiss() = 0;
    virtual Ref<Task> PrepActiveTransition() = 0;
    /// Shows this text. `text` is a format string for the arguments.
    virtual void UpdateTransitionText(const std::string& text, const std::vector<std::string>& arguments) = 0;
    virtual void UpdateTransitionProgress(float progress) = 0;
    /// Plays the animation that reveals the new scene.
    virtual Ref<Task> PlayPresent() = 0;
    virtual Ref<Task> PlayActiveTransition() = 0;
};

/// Controls a scene. It must be a component of one of the scene's root nodes, and that node must have the tag
/// "SceneLoadingController".
class IAddressableSceneController {
public:
    virtual ~IAddressableSceneController() = default;

    /// Prepares the scene, and returns an operation. The scene is shown when this operation has ended, even if it has
    /// failed. Null shows the scene immediately.
    virtual Ref<IOperationHandle> PrepBeforePresent(const ListRef& args) = 0;
    virtual void OnWillPresent() = 0;
    virtual void OnDidPresent() = 0;
    virtual void OnWillDismiss() = 0;
    virtual void OnDidDismiss() = 0;
    /// Cleans up after the scene was hidden. The scene is unloaded only when the returned operation has ended. Null
    /// stands for an operation that has ended.
    virtual Ref<IOperationHandle> CleanupAfterDismiss() = 0;
    /// Whether the scene must be dismissed and presented again when it is requested although it is already shown. If
    /// false, the request is refused.
    virtual bool ShouldReloadScene(const ListRef& args) = 0;
};

class IScenePersistenceDelegate {
public:
    virtual ~IScenePersistenceDelegate() = default;

    /// Whether a dismissed scene stays loaded.
    virtual bool ShouldPersistScene(const AddressableSceneItem& item) = 0;
};

} // namespace Nuvo

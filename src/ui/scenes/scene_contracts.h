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
    /// Closes over the old scene.
    virtual Ref<Task> PlayDismiss() = 0;
    virtual Ref<Task> PrepActiveTransition() = 0;
    /// `text` is a format for the arguments.
    virtual void UpdateTransitionText(const std::string& text, const std::vector<std::string>& arguments) = 0;
    virtual void UpdateTransitionProgress(float progress) = 0;
    /// Opens on the new scene.
    virtual Ref<Task> PlayPresent() = 0;
    virtual Ref<Task> PlayActiveTransition() = 0;
};

/// Runs a scene. It is a component of a root node that has the tag "SceneLoadingController".
class IAddressableSceneController {
public:
    virtual ~IAddressableSceneController() = default;

    /// The scene is shown once the operation is done, whatever its outcome; with null, at once.
    virtual Ref<IOperationHandle> PrepBeforePresent(const ValueList& args) = 0;
    virtual void OnWillPresent() = 0;
    virtual void OnDidPresent() = 0;
    virtual void OnWillDismiss() = 0;
    virtual void OnDidDismiss() = 0;
    /// What to wait for before the scene is unloaded, or null.
    virtual Ref<IOperationHandle> CleanupAfterDismiss() = 0;
    /// Whether a request for this scene, while it is running, presents it anew.
    virtual bool ShouldReloadScene(const ValueList& args) = 0;
};

class IScenePersistenceDelegate {
public:
    virtual ~IScenePersistenceDelegate() = default;

    /// Whether a dismissed scene stays loaded.
    virtual bool ShouldPersistScene(const AddressableSceneItem& item) = 0;
};

} // namespace Nuvo

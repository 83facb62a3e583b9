#pragma once

#include "engine/scene/component.h"
#include "game/realm/scene/realm_display_mode.h"

namespace Nuvo {
class OperationHandleContainer;
}

namespace Pellory {

class RealmSceneController;

/// Shows one kind of thing in the realm scene. It stands beneath the scene's controller, which finds the managers
/// in the order of their nodes and calls them in that order:
///
///     Setup      once
///     Preload, OnWillPresent, ..., OnDidDismiss    each time that the scene is shown
///
/// The scene stays loaded in between, so `OnDidDismiss` ends whatever the other two began. Loads that arrive after it
/// are dropped.
class AbstractRealmSceneObjectManager : public Component {
public:
    /// Adds what must be loaded before the scene is shown.
    virtual void Preload(const Ref<OperationHandleContainer>& /*operations*/) {}
    /// An override calls this one.
    virtual void Setup(RealmSceneController& scene, RealmDisplayMode initialDisplayMode);
    virtual void OnWillPresent() = 0;
    /// Once a frame, if `updateEveryFrame` is set.
    virtual void FrameUpdate() {}
    /// Otherwise, when the camera's render range has changed. Without `spawn` the camera is gliding fast: drop what has
    /// left the range, and add nothing. `forceRemoveNull` also drops what has left the realm store.
    virtual void RenderRangeChanged(bool /*spawn*/, bool /*forceRemoveNull*/) {}

    // A change of the display mode has three phases. When it is not animated, they follow one another at once.

    virtual void OnDisplayModeTransitionStart(RealmDisplayMode /*displayMode*/, bool /*animated*/) {}
    /// The camera changes its projection, looking straight down. This one adopts the new mode.
    virtual void OnDisplayModeTransitionTrigger(RealmDisplayMode displayMode, bool animated);
    virtual void OnDisplayModeTransitionFinish(RealmDisplayMode /*displayMode*/, bool /*animated*/) {}

    virtual void OnDidDismiss() = 0;

    bool IsLoading() const { return isLoading; }
    bool UpdateEveryFrame() const { return updateEveryFrame; }

    static void Describe(Fields<AbstractRealmSceneObjectManager>& fields);

protected:
    RealmSceneController& Scene() const;
    /// Keeps the scene's `isLoading` in step.
    void SetIsLoading(bool value);

    /// This manager's own; it changes in the phase that suits the manager.
    RealmDisplayMode displayMode = RealmDisplayMode::DEFAULT;

private:
    Handle<RealmSceneController> realmSceneController;
    bool isLoading = false;
    bool updateEveryFrame = false;
};

} // namespace Pellory

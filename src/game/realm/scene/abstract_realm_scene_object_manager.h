#pragma once

#include "engine/scene/component.h"
#include "game/realm/scene/realm_display_mode.h"
#include "observation/observation_set.h"

namespace Nuvo {
class OperationHandleContainer;
}

namespace Pellory {

class RealmSceneController;

/// Base of the managers beneath `RealmSceneController`. Each manager shows one kind of object in the city, such as
/// marches. The controller calls the managers in the order of their nodes. For each manager, it calls the functions in
/// this order:
///
///     Setup      once
///     Preload, OnWillPresent, ..., OnDidDismiss    each time that the scene is shown
///
/// The scene can stay loaded while another scene is shown. So `OnDidDismiss` must end what `Preload` and
/// `OnWillPresent` have begun, and assets that finish loading after it must be dropped.
class AbstractRealmSceneObjectManager : public Component {
public:
    /// Overrides load what must be ready before the scene is shown, and add these load operations to the container.
    virtual void Preload(const Ref<OperationHandleContainer>& /*awaitedLoads*/) {}
    /// Called once, before the scene is shown for the first time. Overrides must also call this implementation.
    virtual void Setup(RealmSceneController& scene, RealmDisplayMode initialDisplayMode);
    virtual void OnWillPresent() = 0;
    /// Called in each frame while the scene is shown, if `updateEveryFrame` is set.
    virtual void FrameUpdate() {}
    /// Called, for example, when the camera's render range may have changed. Not called if `updateEveryFrame` is set,
    /// because `FrameUpdate` is called instead. Overrides can remove the objects that have left the range, and add
    /// those that have come into it. If `spawn` is false, they needn't add any. `removeDeleted` is only true after a
    /// pause of the application. Overrides can then also remove the objects that the realm store no longer has.
    virtual void RenderRangeChanged(bool /*spawn*/, bool /*removeDeleted*/) {}

    // A change of the display mode has three phases, and each phase calls one of the next three functions. If the
    // change isn't animated, the phases follow each other immediately.

    virtual void OnDisplayModeTransitionStart(RealmDisplayMode /*displayMode*/, bool /*animated*/) {}
    /// Called when the camera has changed its projection between perspective and orthographic. At this moment, it looks
    /// straight down. This implementation sets `displayMode`.
    virtual void OnDisplayModeTransitionTrigger(RealmDisplayMode displayMode, bool animated);
    virtual void OnDisplayModeTransitionFinish(RealmDisplayMode /*displayMode*/, bool /*animated*/) {}

    virtual void OnDidDismiss() = 0;

    bool IsLoading() const { return isLoading; }
    bool UpdateEveryFrame() const { return updateEveryFrame; }

    static void Describe(Fields<AbstractRealmSceneObjectManager>& fields);

protected:
    RealmSceneController& Scene() const;
    /// Runs `onChanged` whenever the camera sees other tiles, until `observations` is cleared.
    void ObserveVisibleTiles(ObservationSet& observations, const Callback<>& onChanged) const;
    /// Sets `isLoading` of this manager, and updates that of the scene.
    void SetIsLoading(bool value);

    /// The display mode whose objects this manager shows now. When the scene changes to the minimap or back, each
    /// manager decides at which moment of the transition it changes this field.
    RealmDisplayMode displayMode = RealmDisplayMode::DEFAULT;

private:
    Handle<RealmSceneController> realmSceneController;
    bool isLoading = false;
    bool updateEveryFrame = false;
};

} // namespace Pellory

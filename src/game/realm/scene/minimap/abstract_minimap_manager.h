#pragma once

#include "game/realm/scene/abstract_realm_scene_object_manager.h"
#include "observation/observation_set.h"

namespace Pellory {

class MinimapMarker;
class MinimapPointer;
class RealmUICanvasController;

/// Stands one kind of marker over the minimap. While that is not shown there are none, and nothing is observed.
class AbstractMinimapManager : public AbstractRealmSceneObjectManager {
public:
    void OnWillPresent() override {}
    void OnDisplayModeTransitionTrigger(RealmDisplayMode newMode, bool animated) override;
    void OnDidDismiss() override { Stop(); }

protected:
    /// Observe the stores through `observations`, and place the markers.
    virtual void Start() = 0;
    /// Gives every marker back.
    virtual void Cleanup() = 0;
    virtual void OnCameraMoved() = 0;

    const RealmUICanvasController& Canvases() const;
    void Anchor(MinimapMarker& marker) const;
    /// Leads from the minimap to what a pointer stands for.
    void GoTo(MinimapPointer& pointer);

    ObservationSet observations;

private:
    void Stop();
};

} // namespace Pellory

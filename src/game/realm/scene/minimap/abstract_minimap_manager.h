#pragma once

#include "game/realm/scene/abstract_realm_scene_object_manager.h"
#include "observation/observation_set.h"

namespace Pellory {

class MinimapMarker;
class MinimapPointer;
class RealmUICanvasController;

/// Base of the managers that place markers on the minimap. While the minimap isn't shown, they have no markers and
/// observe nothing.
class AbstractMinimapManager : public AbstractRealmSceneObjectManager {
public:
    void OnWillPresent() override {}
    void OnDisplayModeTransitionTrigger(RealmDisplayMode newMode, bool animated) override;
    void OnDidDismiss() override { Stop(); }

protected:
    /// Called when the minimap is shown. Overrides place the markers, and observe the stores through `observations`.
    virtual void Start() = 0;
    /// Overrides must remove all markers.
    virtual void Cleanup() = 0;
    virtual void OnCameraMoved() = 0;

    const RealmUICanvasController& Canvases() const;
    void PlaceOnCanvas(MinimapMarker& marker) const;
    /// Closes the minimap, and moves the camera to the place of the marker.
    void GoTo(MinimapPointer& pointer);

    ObservationSet observations;

private:
    void Stop();
};

} // namespace Pellory

#pragma once

#include "engine/layout/rect_offset.h"
#include "engine/scene/component.h"
#include "game/realm/records/realm_key.h"
#include "game/realm/scene/pointers/location_pointer_manager.h"
#include "observation/observation_set.h"
#include "runtime/dictionary.h"

namespace Engine {
class Canvas;
}

namespace Nuvo {
class BaseObjectPool;
}

namespace Pellory {

class InteriorPointer;
class MultiSiteInteriorAgentManager;
struct March;
struct MultiSite;
struct OverlayIconConfig;

/// Points to those of the player's heroes in a building whose floor is off the screen. The interior's controller starts
/// it after the agent manager.
class MultiSiteInteriorSceneDiscoveryManager final : public Component, public ILocationPointerManager {
public:
    void StartUp(const Ref<MultiSite>& building, MultiSiteInteriorAgentManager& agentManager);
    void Stop();

    const UIPolygon& UIPoly() const override { return uiPoly; }
    const AnimationCurve& PerspectiveCurve() const override { return perspectiveCurve; }

    static void Describe(Fields<MultiSiteInteriorSceneDiscoveryManager>& fields);

private:
    void OnLateUpdate() override;
    void RefreshPointers();
    void UpdateMarchPointers();
    void UpdatePolygon();
    void ShowMarch(InteriorPointer& pointer, const Ref<March>& march);

    Ref<OverlayIconConfig> overlayIconConfig;
    /// How far the free area keeps from the sides of the screen.
    RectOffset padding;
    Handle<Canvas> interiorDiscoveryCanvas;
    /// Its rectangle covers the screen.
    Handle<BaseObjectPool> interiorPointerObjectPool;
    /// The interior's camera has no perspective.
    AnimationCurve perspectiveCurve = AnimationCurve::Linear(0, 1, 1, 1);

    UIPolygon uiPoly;
    Ref<MultiSite> multiSite;
    Handle<MultiSiteInteriorAgentManager> interiorAgentManager;
    Dictionary<RealmKey, Handle<InteriorPointer>> marchPointers;
    ObservationSet observations;
};

} // namespace Pellory

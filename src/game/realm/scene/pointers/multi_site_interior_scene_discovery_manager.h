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

/// Points to the player's heroes inside a building while they are off the screen. `MultiSiteInteriorController` must
/// start the `MultiSiteInteriorAgentManager` first, because the pointers need the positions of its characters.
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
    void UpdateAreaWithoutControls();
    void ShowMarch(InteriorPointer& pointer, const Ref<March>& march);

    Ref<OverlayIconConfig> overlayIconConfig;
    /// How far the pointers stay away from the edges of the screen.
    RectOffset padding;
    Handle<Canvas> interiorDiscoveryCanvas;
    /// The pointers' parent. Its `RectTransform` is as large as the screen.
    Handle<BaseObjectPool> interiorPointerObjectPool;
    /// This curve corrects the pointers for perspective. It is constant, because the camera inside buildings has no
    /// perspective.
    AnimationCurve perspectiveCurve = AnimationCurve::Linear(0, 1, 1, 1);

    UIPolygon uiPoly;
    Ref<MultiSite> multiSite;
    Handle<MultiSiteInteriorAgentManager> interiorAgentManager;
    Dictionary<RealmKey, Handle<InteriorPointer>> marchPointers;
    ObservationSet observations;
};

} // namespace Pellory

#pragma once

#include "engine/layout/rect_offset.h"
#include "game/realm/records/realm_key.h"
#include "game/realm/scene/abstract_realm_scene_object_manager.h"
#include "game/realm/scene/pointers/location_pointer_manager.h"
#include "observation/observation_set.h"

namespace Pellory {

class RealmPointer;
struct Activity;
struct March;
struct OverlayIconConfig;

/// Points to the player's home, marches, fights and errands in the city, but not on the minimap, which has markers.
class RealmSceneDiscoveryManager final : public AbstractRealmSceneObjectManager, public ILocationPointerManager {
public:
    const UIPolygon& UIPoly() const override { return uiPoly; }
    const AnimationCurve& PerspectiveCurve() const override { return perspectiveCurve; }

    void OnWillPresent() override;
    void FrameUpdate() override;
    /// The pointers go when the way to the minimap begins, and come back when the way from there has ended.
    void OnDisplayModeTransitionStart(RealmDisplayMode newMode, bool animated) override;
    void OnDisplayModeTransitionTrigger(RealmDisplayMode, bool) override {}
    void OnDisplayModeTransitionFinish(RealmDisplayMode newMode, bool animated) override;
    void OnDidDismiss() override;

    static void Describe(Fields<RealmSceneDiscoveryManager>& fields);

private:
    using Pointers = Dictionary<RealmKey, Handle<RealmPointer>>;

    void OnUserSitesUpdate();
    void OnUserMarchesUpdate();
    void OnUserActivitiesUpdate();
    void UpdateAll();
    void ClearAllPointers();

    Handle<RealmPointer> SpawnPointer() const;
    void UpdateMarchPointer(RealmPointer& pointer, const Ref<March>& march);
    void UpdateActivityPointer(RealmPointer& pointer, const Ref<Activity>& activity);
    void UpdatePolygon();

    std::string homeIcon;
    Ref<OverlayIconConfig> overlayIconConfig;
    AnimationCurve perspectiveCurve;
    /// How far the free area keeps from the sides of the screen.
    RectOffset padding;

    UIPolygon uiPoly;
    Handle<RealmPointer> userPointer;
    Pointers marchPointers;
    Pointers activityPointers;
    ObservationSet observations;
};

} // namespace Pellory

/*
 * Declares a component that implements `IRealmScene` by overriding its queries, fetches and
 * orders. It has no fields, so it holds no state about the scenes between calls. The fetches and
 * transitions take callbacks, since their results may come after the call has returned.
 */
#pragma once

#include "engine/scene/component.h"
#include "game/realm/model/realm_scene.h"

namespace Pellory {

/// Lets the realm's state reach whatever shows the realm. It stands in the persistent scene.
class RealmNavigator final : public Component, public IRealmScene {
public:
    bool IsRealmSceneRunning() const override;
    Ref<MultiSite> ActiveInterior() const override;
    bool ShowsActivity(RealmKey activityKey) const override;

    RealmCoordinate CameraCenter() const override;
    bool IsCameraFollowingOrStoppingWithin(float distance) const override;
    RealmRange GetPollRange() const override;
    void FocusOnRealmObject(const Ref<RealmObject>& target) override;

    void FetchBuildingName(RealmCoordinate tile, Completion<void(std::string)> onName) override;
    void FetchInteriorTypeAndZone(RealmCoordinate tile, Completion<void(int, int)> onTypeAndZone) override;

    void TransitionToRealm(Completion<> onVisible) override;
    void GoToRealmLocation(RealmCoordinate tile, Completion<> onDidMove) override;
    void EnterMultiSite(int interiorType, const Ref<MultiSite>& multiSite, int zone, const Ref<SiteConfig>& siteConfig,
                        Callback<> dismissAction, Completion<> onEnter) override;
    void TrackMarch(const Ref<March>& march) override;

protected:
    // Makes this object reachable through the inherited `current`, so callers can rely on it only
    // after the component has been created.
    void OnCreate() override { current = this; }
};

} // namespace Pellory

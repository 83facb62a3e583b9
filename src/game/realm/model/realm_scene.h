#pragma once

#include "game/realm/records/realm_range.h"
#include "runtime/callback.h"
#include "runtime/event.h"

namespace Pellory {

struct March;
struct MultiSite;
struct RealmKey;
struct RealmObject;
struct SiteConfig;

/// All that the realm's state asks of what shows the realm: its camera, its map and the interiors of its
/// buildings. The implementation outlasts the scenes themselves, since it is also asked to present them.
class IRealmScene {
public:
    /// Without one the player is outside the realm, and there is nowhere to take them.
    static inline Handle<IRealmScene> current;

    /// The player looks at these tiles, or soon will, so the server must tell of them.
    static inline Event<const RealmRange&> OnRangeNeeded;

    static bool IsShowingRealm() { return current && current->IsRealmSceneRunning(); }

    virtual ~IRealmScene() = default;

    virtual bool IsRealmSceneRunning() const = 0;
    /// The building whose interior is being shown, or null.
    virtual Ref<MultiSite> ActiveInterior() const = 0;
    /// Whether the realm or an interior has an actor for the activity.
    virtual bool ShowsActivity(RealmKey activityKey) const = 0;

    // These four are asked only while the realm scene runs.

    virtual RealmCoordinate CameraCenter() const = 0;
    /// Whether the camera follows a target, or will stop within that many world units. False without a camera.
    virtual bool IsCameraFollowingOrStoppingWithin(float distance) const = 0;
    /// Not valid on the minimap.
    virtual RealmRange GetPollRange() const = 0;
    virtual void FocusOnRealmObject(const Ref<RealmObject>& target) = 0;

    /// These two load the map when need be.
    virtual void FetchBuildingName(RealmCoordinate tile, Completion<void(std::string)> onName) = 0;
    virtual void FetchInteriorTypeAndZone(RealmCoordinate tile, Completion<void(int, int)> onTypeAndZone) = 0;

    virtual void TransitionToRealm(Completion<> onVisible) = 0;
    /// Presents the realm first when it is not running.
    virtual void GoToRealmLocation(RealmCoordinate tile, Completion<> onDidMove) = 0;
    virtual void EnterMultiSite(int interiorType, const Ref<MultiSite>& multiSite, int zone,
                                const Ref<SiteConfig>& siteConfig, Callback<> dismissAction, Completion<> onEnter) = 0;
    /// In the active interior.
    virtual void TrackMarch(const Ref<March>& march) = 0;
};

} // namespace Pellory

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

/// Gives other code access to the camera, the map and the interiors of buildings. The implementation exists even while
/// no scene of the city is running.
class IRealmScene {
public:
    /// The object that implements this interface. Null if the game can't show the city.
    static inline Handle<IRealmScene> current;

    /// Invoked with the tiles that the player sees or will soon see, so that the client subscribes to them.
    static inline Event<const RealmRange&> OnRangeNeeded;

    static bool IsShowingRealm() { return current && current->IsRealmSceneRunning(); }

    virtual ~IRealmScene() = default;

    virtual bool IsRealmSceneRunning() const = 0;
    /// Returns the building whose interior is being shown, or null.
    virtual Ref<MultiSite> ActiveInterior() const = 0;
    /// Whether the realm scene has an actor for the activity.
    virtual bool ShowsActivity(RealmKey activityKey) const = 0;

    // Call the next four functions only while the realm scene is running.

    virtual RealmCoordinate CameraCenter() const = 0;
    /// Whether the camera follows a moving target, or will move by at most `distance` world units before it stops.
    virtual bool IsCameraFollowingOrStoppingWithin(float distance) const = 0;
    /// Returns the tiles that the camera sees, for which the client polls. The range can be invalid while the
    /// minimap is shown.
    virtual RealmRange GetPollRange() const = 0;
    virtual void FocusOnRealmObject(const Ref<RealmObject>& target) = 0;

    /// This and the next function pass the result to the callback. If necessary, they load the map first.
    virtual void FetchBuildingName(RealmCoordinate tile, Completion<void(std::string)> onName) = 0;
    virtual void FetchInteriorTypeAndZone(RealmCoordinate tile, Completion<void(int, int)> onTypeAndZone) = 0;

    virtual void TransitionToRealm(Completion<> onVisible) = 0;
    /// Moves the camera to the tile. Presents the realm scene first if it isn't running.
    virtual void GoToRealmLocation(RealmCoordinate tile, Completion<> onDidMove) = 0;
    virtual void EnterMultiSite(int interiorType, const Ref<MultiSite>& multiSite, int zone,
                                const Ref<SiteConfig>& siteConfig, Callback<> onSiteListDismissed,
                                Completion<> onEnter) = 0;
    /// Moves the camera to the march, in the interior that is being shown.
    virtual void TrackMarch(const Ref<March>& march) = 0;
};

} // namespace Pellory

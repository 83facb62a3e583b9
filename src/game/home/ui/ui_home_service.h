#pragma once

#include "net/base_api.h"

#include <functional>

namespace Engine {
class SceneNode;
}

namespace Pellory {

class AbstractTimerTracker;

/// What screens do to the player's home, with the sounds and alerts that go with it.
class UIHomeService {
public:
    // These load the home scene first if need be. Where that kind of floor is shown already, it stays.

    static void GoToMainLayer(Completion<> onTransitionComplete = {});
    static void GoToRazezeLayer(Completion<> onTransitionComplete = {});

    /// To the very floor that holds a bedroom.
    static void GoToLayerOfPost(int landId, Completion<> onTransitionComplete = {});

    /// Focuses a main room and opens its upgrade.
    static void PresentRoomUpgrade(int landId);
    /// Presenting these, from any screen, does the same.
    static ValueList GetViewParamsForLandId(int landId);

    /// Lets go of the focused room, if the home is shown.
    static void ReleaseCameraTarget();
    /// The same for later, but only of what has the camera now.
    static std::function<void()> ReleaseOfCurrentTarget();

    /// Starts the construction of the next level. Does nothing for an unknown land.
    static void UpgradeBuildingOnLand(int landId, Completion<> successCallback = {},
                                      RemoteFailureCallback<> failureCallback = {});

    // These four do nothing unless the land has a construction.

    /// The caller checks that the player has the points.
    static void ConstructionSpeedup(int landId, Completion<> onSuccess = {});
    static void ConstructionSpeedupRewardedVideo(const std::string& ticketId, int landId, Completion<> onSuccess = {});
    static void CompleteConstruction(int landId, Completion<> onSuccess = {}, RemoteFailureCallback<> onFailure = {});
    static void RequestHelpForConstruction(int landId);
    /// Whether a call is under way that ends the land's construction, so that another would only be refused.
    static bool IsEndingConstruction(int landId);

    /// For a screen's `onSuccess` above: what the land's new level has earned bursts from `origin`.
    static Completion<> UpgradeReveal(int landId, const Handle<SceneNode>& origin);

    static void StartLandExploration(int landId);
    /// Offers points to a player who is short of them.
    static void SpeedupLandExploration(const AbstractTimerTracker& tracker);
};

} // namespace Pellory

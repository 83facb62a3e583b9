#pragma once

#include "net/base_api.h"

#include <functional>

namespace Engine {
class SceneNode;
}

namespace Pellory {

class AbstractTimerTracker;

/// Shows a certain floor or room of the player's home, and makes calls about the home. Plays sounds, and shows an alert
/// if a call fails.
class UIHomeService {
public:
    // The next four functions go to the player's own home first if it isn't shown. The first two of them don't change
    // the floor if a floor of the right type is already shown.

    static void GoToMainLayer(Completion<> onTransitionComplete = {});
    static void GoToRazezeLayer(Completion<> onTransitionComplete = {});

    /// Goes to the floor with the bedroom on this land.
    static void GoToFloorOfRoom(int landId, Completion<> onTransitionComplete = {});

    /// Moves the camera to the room, and opens the view for its upgrade. For a bedroom, the camera only moves to the
    /// right floor.
    static void PresentRoomUpgrade(int landId);
    /// Returns view parameters for buttons and links that can only open a view. When they are used,
    /// `PresentRoomUpgrade` is called for the land instead.
    static ListRef GetViewParamsForLandId(int landId);

    /// Ends the camera's focus on a room or furniture slot. Does nothing if the home scene isn't loaded.
    static void ReleaseCameraTarget();
    /// Returns a function that ends the camera's current focus. If the camera has another target by then, the function
    /// does nothing.
    static std::function<void()> GetCameraReleaseCallback();

    /// Starts the construction of the next level. Does nothing if the player doesn't have the land.
    static void UpgradeBuildingOnLand(int landId, Completion<> successCallback = {},
                                      RemoteFailureCallback<> failureCallback = {});

    // The next four functions do nothing if no construction exists on the land.

    /// Pays points to finish the construction immediately. The caller must check that the player has enough points.
    static void ConstructionSpeedup(int landId, Completion<> onSuccess = {});
    static void ConstructionSpeedupRewardedVideo(const std::string& videoTicketId, int landId,
                                                 Completion<> onSuccess = {});
    static void CompleteConstruction(int landId, Completion<> onSuccess = {}, RemoteFailureCallback<> onFailure = {});
    static void RequestHelpForConstruction(int landId);
    /// Whether a call of `ConstructionSpeedup` or `CompleteConstruction` is under way for this land. Until its answer
    /// arrives, both functions do nothing, because the server would refuse a second call.
    static bool IsEndingConstruction(int landId);

    /// Returns a callback that lets the rewards for the land's new level fly out of `origin`. Pass it as `onSuccess` to
    /// the functions above.
    static Completion<> GetUpgradeRevealCallback(int landId, const Handle<SceneNode>& origin);

    static void StartLandExploration(int landId);
    /// Pays points to finish the exploration immediately. If the player has too few points, this offers to buy more
    /// instead.
    static void SpeedupLandExploration(const AbstractTimerTracker& tracker);
};

} // namespace Pellory

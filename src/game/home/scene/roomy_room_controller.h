#pragma once

#include "foundation/localization/localized_string.h"
#include "game/home/scene/furnished_room_controller.h"
#include "game/home/scene/room_layer_controller.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {
struct BasicPrerequisite;
}

namespace Pellory {

class RazezeRoomPopulator;
struct UserLandState;

/// A bedroom on one of the lands where a hero can live. `Setup` receives the land's index in
/// `CityService::PostableUserLands`. If there is no land with this index, the room is locked.
class RoomyRoomController final : public FurnishedRoomController {
public:
    int RoomIndex() const { return roomIndex; }
    void Setup(int index);
    void Teardown();

    static void Describe(Fields<RoomyRoomController>& fields);

protected:
    bool ShouldRoomFocus() override;
    void OnRoomWillFocus() override;
    void PresentRoomScreen() override;
    void ApplyFocusEffects(bool isFocused) override;
    bool KeepsBadgeOfSelectedSlot() const override { return true; }

private:
    RazezeRoomPopulator& Populator() const;
    /// Returns the land that this room shows. Null if the room is locked.
    Ref<UserLandState> Land() const;
    void OnUserLandsUpdate();
    void PresentHeroSelection(const Ref<UserLandState>& land);
    void DisplayNextRoomUpgrade(const Ref<BasicPrerequisite>& prerequisite) const;
    static void PresentUpgradeOfRequiredRoom(const BasicPrerequisite& prerequisite);

    ViewLayerPair roomViewPair;
    ViewLayerPair selectRoomyViewPair;
    LocalizedString roomUnlockedPopupDescription = "<b><i>This room is currently locked.\nUpgrade to "
                                                   "<color=#D63EC6>{0}</color> to unlock more razeze rooms!</i></b>";
    LocalizedString roomUnlockedPopupTitle = "Locked";
    LocalizedString roomUnlockedPopupButton = "Go";

    int roomIndex = 0;
    std::optional<int> landId;
    /// Whether the callbacks of the call for moving in show the new resident. This becomes true when the player chooses
    /// a hero in the selection dialog. A hero whom the player gets while the dialog is open can move in without being
    /// chosen.
    bool showsResidentAfterCall = false;
};

/// A floor with bedrooms. It comes from a pool, and can be used for any floor except the main floor.
class RoomyRoomLayerController final : public RoomLayerController {
public:
    void Setup(int layerNum) override;
    void Teardown() override;
};

} // namespace Pellory

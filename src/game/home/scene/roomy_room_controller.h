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

/// A hero's room. It shows the postable land at its index, and is locked while there is none.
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
    void OnFocusEffectsChanged(bool isFocused) override;
    bool KeepsBadgeOfSelectedSlot() const override { return true; }

private:
    RazezeRoomPopulator& Populator() const;
    /// Null for a locked room.
    Ref<UserLandState> Land() const;
    void OnUserLandsUpdate();
    void PresentHeroSelection(const Ref<UserLandState>& land);
    void DisplayNextRoomUpgrade(const Ref<BasicPrerequisite>& prerequisite) const;
    static void ShowMainLayerAndPresentRoomUpgrade(const BasicPrerequisite& prerequisite);

    ViewLayerPair roomViewPair;
    ViewLayerPair selectRoomyViewPair;
    LocalizedString roomUnlockedPopupDescription = "<b><i>This room is currently locked.\nUpgrade to "
                                                   "<color=#D63EC6>{0}</color> to unlock more razeze rooms!</i></b>";
    LocalizedString roomUnlockedPopupTitle = "Locked";
    LocalizedString roomUnlockedPopupButton = "Go";

    int roomIndex = 0;
    std::optional<int> landId;
    /// Whoever is hired meanwhile moves in without being chosen.
    bool isResidentChosen = false;
};

/// A floor of heroes' rooms. It is pooled, and serves as any floor above the main one.
class RoomyRoomLayerController final : public RoomLayerController {
public:
    void Setup(int layerNum) override;
    void Teardown() override;
};

} // namespace Pellory

/*
 * Declares the menu for a single hero. Whoever opens it packs the hero type and three callbacks
 * with `BuildArgs`, and the class has a field for each of them, next to its texts and the view
 * pair for selecting a room.
 */
#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/home/records/user_land_state.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Offers to move a hero out of a room, or into another one.
class HeroFloorActionMenuChildPopulator final : public ViewWidgetPopulator {
public:
    using RoomAction = Callback<void(const Ref<UserLandState>&)>;

    static ListRef BuildArgs(int heroType, const Callback<>& onEvict, const RoomAction& onSwapRoom,
                             const Callback<>& onCancel) {
        // The list is positional and carries no names, so the code that reads it depends on this
        // order: hero type, evict, swap, cancel. Change the order or add an entry only together
        // with that reader.
        return {heroType, onEvict, onSwapRoom, onCancel};
    }

    void DismissView() override;

    static void Describe(Fields<HeroFloorActionMenuChildPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    bool IsAway() const;
    void OnEvict();
    void SwapRoom();

    ViewLayerPair selectRoomViewPair;
    LocalizedString selectRoomTitle;
    LocalizedString selectRoomButtonText;
    LocalizedString evictConfirmationTitle;
    LocalizedString evictConfirmationMessage;
    LocalizedString swapMarchingHeroError;
    LocalizedString evictMarchingHeroError;

    int heroType = 0;
    Callback<> onEvict;
    RoomAction onSwapRoom;
    Callback<> onCancel;
};

} // namespace Pellory

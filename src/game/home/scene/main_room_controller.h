#pragma once

#include "game/home/scene/furnished_room_controller.h"
#include "ui/views/view_layer_pair.h"

namespace Engine {
class ParticleSystem;
class Renderer;
} // namespace Engine

namespace Pellory {

class HomeStoreAdapter;
class MainRoomPopulator;

/// A room on the main floor of the home. It plays an animation when the player completes its upgrade with the button in
/// the room.
class MainRoomController final : public FurnishedRoomController {
public:
    MainRoomController();
    ~MainRoomController() override;

    int LandId() const { return landId; }
    void SetHomeStoreAdapter(Ref<HomeStoreAdapter> adapter);
    void PreloadWidgets();

    static void Describe(Fields<MainRoomController>& fields);

protected:
    void OnCreate() override;
    void OnDisable() override;

    bool ShouldRoomFocus() override { return true; }
    void ShowRoom(const Ref<HomeEvent::ShowRoomEventData>& data) override;
    void PresentRoomScreen() override;
    void ApplyFocusEffects(bool isFocused) override;
    bool KeepsBadgeOfSelectedSlot() const override { return false; }

private:
    /// The upgrade of a room from level 0 to level 1. Its animation starts before the server has answered the call.
    struct Renovation {
        Callback<> onEnded;
        size_t slotsFading = 0;
        /// Whether the server has accepted the upgrade. Null until the answer arrives.
        std::optional<bool> isAcceptedByServer = {};
    };

    MainRoomPopulator& Populator() const;

    void OnConstructionTimerStarted();
    void HideRenovationEffect();
    void OnUpgradeCompleted();
    Routine PlayUpgradeCompletedCelebration();

    void OnRenovationStarted(Callback<> onEnded);
    void OnRenovationFailed();
    Routine PlayRenovateAnimation();
    void EndRenovation();

    int landId = 0;
    ViewLayerPair roomViewPair;
    ViewLayerPair roomUpgradePair;
    std::vector<Handle<FurnitureSlotController>> slotControllersToHideOnFocus;
    std::vector<Handle<Renderer>> renderersToHideOnFocus;
    float hideSlotAnimationDuration = 0.3f;
    Handle<ParticleSystem> upgradeCompletedCelebration;
    float upgradeCompletedSlotAnimationDelay = 0.1f;
    float furnitureFadeDuration = 0.5f;
    Handle<ParticleSystem> renovationEffect;

    Ref<HomeStoreAdapter> homeStoreAdapter;
    bool showRoomUpgrade = false;
    std::optional<Renovation> renovation;
};

} // namespace Pellory

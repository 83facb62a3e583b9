#pragma once

#include "game/common/records/timer_state.h"
#include "game/home/ui/furniture_slot_events.h"
#include "game/inventory/records/resource.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

class AbstractRoomController;
class AbstractTimerTracker;
class FurnitureSlotSettings;
class HomeStoreAdapter;
class RoomFurniture;
class RoomProduction;
struct Building;
struct UserLandState;

/// Fills the widget data of a main room with its furniture, level, construction and production. The template
/// "Home/MainRoomWidgets" shows everything except the furniture.
class MainRoomPopulator : public OnEnableWidgetPopulator, public FurnitureSlotEvents {
public:
    MainRoomPopulator();
    ~MainRoomPopulator() override;

    /// Sets the adapter from which the room gets its data, and fills the widget data again.
    void SetHomeStoreAdapter(Ref<HomeStoreAdapter> adapter);
    /// Begins to load the furniture immediately, instead of in the late update.
    void PreloadWidgets() { RefreshModels(); }

    void OnRoomFocus() { SetFocused(true); }
    void OnRoomUnfocus() { SetFocused(false); }
    int GetLevel() const;

    Ref<AbstractWidgetAssetProvider> GetAssetProvider() override;

    static void Describe(Fields<MainRoomPopulator>& fields);
    /// If the XML doesn't set `furnitureSlotSettings` or `roomController`, uses the component on the populator's own
    /// node.
    static void Wire(MainRoomPopulator& populator);

    /// Raised before the popup of a slot opens. The argument is the slot's id.
    Event<const std::string&> OnFurnitureSlotWillSelect;
    Event<> OnConstructionTimerStarted;
    Event<> OnConstructionTimerCompleted;
    /// Raised when the player has completed the construction with the button in the room. Not raised if they have
    /// completed it on another screen.
    Event<> OnUpgradeCompleted;
    /// Raised when the player completes the first level of the room, before the call to the server. The argument is a
    /// callback, which the observer must call when its animation has ended. Until then, the widgets aren't updated.
    Event<Callback<>> OnRenovationStarted;
    /// Raised when the call that completes the construction of the first level has failed. `OnUpgradeCompleted` isn't
    /// raised then.
    Event<> OnRenovationFailed;

protected:
    void OnLateUpdate() override;

    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    bool IsOwnerMode() const;
    bool AwaitsRenovation() const;
    void SetFocused(bool focused);
    void PopulateAndObserveRoom();

    void PopulateLand();
    void OnUserLandConstructionUpdate();
    void OnConstructionStateChanged(TimerState state);
    void OnInventoryUpdate();
    void ObserveBuilding(const Ref<Building>& building);
    void PopulateUpgradeable();
    void PopulateSlots();

    void DisplayFurnitureSlot(const ListRef& args);
    void OnCompleteUpgradeClicked();
    void OnConstructionCompleted();
    void OnCompletionRefused(const Value& answer, const std::string& message);
    void OnCollectResource(const Handle<SceneNode>& origin);

    /// The id of the room's land.
    int roomId = 0;
    NullableResourceType tapToCollectResourceType = NullableResourceType::Null;
    Handle<FurnitureSlotSettings> furnitureSlotSettings;
    Handle<AbstractRoomController> roomController;
    Ref<AbstractWidgetAssetProvider> assetProvider;
    /// The node where the rewards for an upgrade appear.
    Handle<SceneNode> burstingPosition;

    Ref<HomeStoreAdapter> homeStoreAdapter;
    /// The player's own land with the id `roomId`, even if the scene shows another player's home.
    Ref<UserLandState> ownLand;
    Ref<Building> observedBuilding;
    /// `furniture` and `production` only exist between `StartRuntimePopulating` and `StopRuntimePopulating`.
    /// `production` is also null if the room has nothing to collect.
    Ref<RoomFurniture> furniture;
    Ref<RoomProduction> production;
    bool roomFocused = false;
    bool isRenovationAnimationRunning = false;
    /// The tracker of the running construction. It is set from `OnConstructionTimerStarted` until
    /// `OnConstructionTimerCompleted`.
    Ref<AbstractTimerTracker> constructionTracker;
};

} // namespace Pellory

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

/// Fills what stands in a main room, the player's own or a neighbour's: its furniture, its level and construction,
/// and what it has produced. "Home/MainRoomWidgets" shows all but the furniture.
class MainRoomPopulator : public OnEnableWidgetPopulator, public FurnitureSlotEvents {
public:
    MainRoomPopulator();
    ~MainRoomPopulator() override;

    /// Leaves any earlier adapter, and fills the room through this one.
    void SetHomeStoreAdapter(Ref<HomeStoreAdapter> adapter);
    /// Begins the loading of the furniture now, rather than in the late update.
    void PreloadWidgets() { RefreshModels(); }

    void OnRoomFocus() { SetFocused(true); }
    void OnRoomUnfocus() { SetFocused(false); }
    int GetLevel() const;

    Ref<AbstractWidgetAssetProvider> GetAssetProvider() override;

    static void Describe(Fields<MainRoomPopulator>& fields);
    /// Takes the slot settings and the controller of its own node, unless data names others.
    static void Wire(MainRoomPopulator& populator);

    /// With the slot's id, before its popup is asked for.
    Event<const std::string&> OnFurnitureSlotWillSelect;
    Event<> OnConstructionTimerStarted;
    Event<> OnConstructionTimerCompleted;
    /// The construction was completed here, and not from another screen.
    Event<> OnUpgradeCompleted;
    /// Before the server is asked. The widgets stand still until the argument is called.
    Event<Callback<>> OnRenovationStarted;
    /// The server has refused it, so `OnUpgradeCompleted` will not come.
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
    void InitializeHomeStoreAdapter();

    void OnUserLandUpdate(const Ref<UserLandState>& oldLand, const Ref<UserLandState>& newLand);
    void OnUserLandConstructionUpdate();
    void OnConstructionStateChanged(TimerState state);
    void OnInventoryUpdate();
    void ObserveBuilding(const Ref<Building>& building);
    void PopulateUpgradeable();
    void PopulateSlots();

    void DisplayFurnitureSlot(const ValueList& args);
    void OnCompleteUpgradeClicked();
    void OnConstructionCompleted();
    void OnCompletionRefused(const Value& answer, const std::string& message);
    void OnCollectResource(const Handle<SceneNode>& origin);

    /// The land's id.
    int roomId = 0;
    NullableResourceType tapToCollectResourceType = NullableResourceType::Null;
    Handle<FurnitureSlotSettings> furnitureSlotSettings;
    Handle<AbstractRoomController> roomController;
    Ref<AbstractWidgetAssetProvider> assetProvider;
    /// Where the rewards of an upgrade come from.
    Handle<SceneNode> burstingPosition;

    Ref<HomeStoreAdapter> homeStoreAdapter;
    /// The player's own, even in a visit.
    Ref<UserLandState> userLandState;
    Ref<Building> observedBuilding;
    /// These two exist while it populates; the second only where there is something to collect.
    Ref<RoomFurniture> furniture;
    Ref<RoomProduction> production;
    bool roomFocused = false;
    bool roomIsUnderRenovation = false;
    /// Set from `OnConstructionTimerStarted` until `OnConstructionTimerCompleted`.
    Ref<AbstractTimerTracker> constructionTracker;
};

} // namespace Pellory

/*
 * Sends the player's requests to equip, unequip, upgrade, buy and sell furniture to the API for
 * heroes or for land. Upgrading and buying first run local checks, which can show a toast or
 * another view instead of sending anything. Failures pass through `Alerting`, and no request asks
 * for a retry. The remaining functions name the unlock steps for furniture features, report when a
 * step unlocks, and publish the home events that lead the player to a slot.
 */
#include "game/equipment/ui/ui_equipment_service.h"

#include "foundation/logging/logging.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/prerequisites/ui_prerequisite_service.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/stores/observer_store.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/home/ui/home_event.h"
#include "game/home/ui/ui_home_service.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

/// Calls `call` with the API class for the equipment type. Logs an error if the type is unknown.
void WithApi(const std::string& equipmentType, const auto& call) {
    // `call` is a generic lambda that is compiled for both API classes, so a method used in it
    // must exist in both with matching parameters. For an unknown type it doesn't run, and neither
    // do the caller's success and failure callbacks.
    if (equipmentType == EquipmentTypes::HERO)
        call(HeroEquipmentAPI());
    else if (equipmentType == EquipmentTypes::LAND)
        call(LandEquipmentAPI());
    else
        Logging::LogError("Unsupported equipment type {0}", equipmentType);
}

// Adapts a callback without parameters to one that receives the server's answer, whatever the type
// of that answer.
RemoteSuccessCallback<> IgnoringAnswer(const Completion<>& success) {
    return [success](const auto&) { success(); };
}

RemoteFailureCallback<> Alerting(const RemoteFailureCallback<>& failure) {
    return GetPlayerFacingFailureCallback(failure);
}

// Skips null entries, and returns null if the packet has no piece of this equipment.
Ref<UserEquipmentInstance> FirstOfKind(const UserEquipmentStatePacket& packet, int64_t equipmentId) {
    for (const auto& [instanceId, piece] : packet.userEquipmentInstances) {
        if (piece && piece->equipmentId == equipmentId)
            return piece;
    }
    return nullptr;
}

/// Calls a callback when the player unlocks a feature. The observation ends after this call. It ends earlier if the
/// owner of the callback is destroyed, or if the game restarts.
class UnlockStepObserver : public Object {
public:
    UnlockStepObserver(std::string key, Callback<void(bool)> callback)
        : key(std::move(key)), callback(std::move(callback)) {}

    static void Start(const std::string& key, const Callback<void(bool)>& callback) {
        // Observers whose callback has lost its owner leave the list here, at the next `Start`,
        // and not at the moment the owner goes.
        std::erase_if(ActiveObservers(), [](const auto& observer) { return observer->callback.IsOrphaned(); });
        ActiveObservers().push_back(New<UnlockStepObserver>(key, callback));
        // The list's reference belongs to the observation: taking the observer off the list is how
        // `OnChanged` and a restart end it.
        UnfoldingStore::Instance().userUnfoldings.ObserveKey(
            key, {ActiveObservers().back(), &UnlockStepObserver::OnChanged});
    }

private:
    static std::vector<Ref<UnlockStepObserver>>& ActiveObservers() {
        static std::vector<Ref<UnlockStepObserver>> activeObservers;
        // Being static, this is set up once, on the first use of the list.
        static const ResetOnRestart reset([] { activeObservers.clear(); });
        return activeObservers;
    }

    void OnChanged(int, int) {
        // The entry can change while the step stays locked. The callback then gets false and the
        // observer remains. The change that unlocks the step gives true and takes the observer off
        // the list.
        const bool isUnfolded = UnfoldingService::IsUnfolded(key);
        if (isUnfolded)
            std::erase(ActiveObservers(), Ref<UnlockStepObserver>(this));
        callback(isUnfolded);
    }

    std::string key;
    Callback<void(bool)> callback;
};

void Publish(const std::string& event, const Value& data) {
    ObserverStore::Instance().SetObservableData(event, data, /*forceDiff=*/true);
}

} // namespace

void UIEquipmentService::EquipChecked(const std::string& equipmentType, int64_t instanceId, int entityId,
                                      const std::string& slotId, Completion<> success, Failure failure) {
    WithApi(equipmentType, [&](auto api) {
        api.EquipChecked(instanceId, entityId, slotId, IgnoringAnswer(success), Alerting(failure), /*retry=*/false);
    });
}

// The piece must be in use. For every attached type other than `Hero`, this picks the land API.
void UIEquipmentService::UnequipChecked(const UserEquipmentInstance& piece, Completion<> success, Failure failure) {
    // Takes the equipment type from the hero or room that uses the piece. It can't be taken from the equipment's record
    // in the tables, because `GetEquipmentTechTree` doesn't return inactive records.
    WithApi(piece.attachedEntityType == EntityType::Hero ? EquipmentTypes::HERO : EquipmentTypes::LAND, [&](auto api) {
        api.Unequip(piece.instanceId, IgnoringAnswer(success), Alerting(failure), /*retry=*/false);
    });
}

void UIEquipmentService::EquipReplaceChecked(const std::string& equipmentType, int64_t replaceeId, int64_t replacerId,
                                             int entityId, const std::string& slotId, Completion<> success,
                                             Failure failure) {
    WithApi(equipmentType, [&](auto api) {
        // Only shows an alert, without a call, if the new piece is already in use.
        api.EquipReplaceChecked(replaceeId, replacerId, entityId, slotId, IgnoringAnswer(success), Alerting(failure),
                                /*retry=*/false);
    });
}

// Returns true if the checks passed and the request was handed on, which doesn't mean that the
// server accepted it. After false, neither callback runs, because the player has already been
// shown a toast or the view about unmet costs.
bool UIEquipmentService::ApplyXpAndUpgradeProgressionLevel(const UserEquipmentInstance& piece,
                                                           EquipmentProgressionType track, int resourceType,
                                                           int64_t amount, int64_t expectedTargetXp,
                                                           int64_t expectedTargetLevel, Completion<> success,
                                                           Failure failure) {
    // Remains the text of the toast if the check below gives no reason of its own.
    std::string reason = PelloryEquipmentExtension::DEFAULT_UPGRADE_FAILURE_STRING;
    // If there are costs, the check ignores them. A player who only lacks resources thus passes it
    // and sees the view about costs, not an error toast.
    const auto costs = UserEquipmentInstanceExtension::GetUpgradeCost(piece, track);
    // `costs` is null if the track is at its maximum, for example. Then this only finds the reason for the toast.
    // Otherwise, this leaves the costs to `DisplayViewIfCostsUnmet`.
    const bool canUpgrade = UserEquipmentInstanceExtension::CanUpgradeTrackWithReason(piece, track, reason,
                                                                                      /*ignoreCost=*/costs.has_value());
    if (!canUpgrade || !costs) {
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::FurnitureError, reason);
        return false;
    }
    if (UIInventoryService::DisplayViewIfCostsUnmet(*costs))
        return false;
    WithApi(UserEquipmentInstanceExtension::GetEquipmentTechTree(piece)->equipmentType, [&](auto api) {
        api.ApplyXpAndUpgradeProgressionLevel(piece.instanceId, track, resourceType, amount, expectedTargetXp,
                                              expectedTargetLevel, IgnoringAnswer(success), Alerting(failure),
                                              /*retry=*/false);
    });
    return true;
}

void UIEquipmentService::Buy(const std::string& equipmentType, const EquipmentProduct& product,
                             Completion<void(const Ref<UserEquipmentInstance>&)> success, Failure failure) {
    // Copies the equipment id, because the answer arrives after `Buy` has returned, when `product`
    // may be gone.
    const auto onBought = [success, equipmentId = product.equipmentId](const Ref<UserEquipmentStatePacket>& packet) {
        // `success` is only about the new piece, so it doesn't run if the answer lacks the piece.
        if (const Ref<UserEquipmentInstance> piece = FirstOfKind(*packet, equipmentId)) {
            // Comes before `success`, so that the piece is already marked as viewed when the
            // caller's code handles it.
            EquipmentStore::Instance().MarkEquipmentInstanceViewed(piece->instanceId);
            success(piece);
        }
    };
    // May be null, in which case the prerequisite view gets an empty name.
    const Ref<Equipment> equipment = EquipmentProductExtension::GetEquipmentTechTree(product);
    WithApi(equipmentType, [&](auto api) {
        // The checks stop at the first one that displays a view, so the player sees at most one:
        // the locked feature, then the prerequisites, then the costs. The return leaves only the
        // lambda, and neither callback runs.
        if (UIUnfoldingService::DisplayViewIfNotUnfolded(BuyFurnitureUnlockStep(equipmentType)) ||
            UIPrerequisiteService::DisplayViewIfUnmet(product.prerequisites, equipment ? equipment->name : "") ||
            UIInventoryService::DisplayViewIfCostsUnmet(product.costs))
            return;
        api.Buy(product.equipmentId, product.productId, onBought, Alerting(failure), /*retry=*/false);
    });
}

// Hands `success` on unchanged, unlike the other requests, because the caller needs the packet
// with the rewards.
void UIEquipmentService::Sell(const std::string& equipmentType, int64_t instanceId,
                              RemoteSuccessCallback<Ref<RewardCollectingPacket>> success, Failure failure) {
    WithApi(equipmentType, [&](auto api) { api.Sell(instanceId, success, Alerting(failure), /*retry=*/false); });
}

// Returns an empty string for types other than heroes and land. `RegisterUnlockStepObserver`
// treats that as unlocked.
std::string UIEquipmentService::BuyFurnitureUnlockStep(EntityType entityType) {
    if (entityType == EntityType::Hero)
        return UnfoldingStep::BUYING_HERO_EQUIPMENT;
    return entityType == EntityType::Land ? UnfoldingStep::BUYING_LAND_EQUIPMENT : "";
}

std::string UIEquipmentService::BuyFurnitureUnlockStep(std::string_view equipmentType) {
    return BuyFurnitureUnlockStep(EquipmentService::GetEntityTypeForEquipmentType(equipmentType));
}

std::string UIEquipmentService::RecycleFurnitureUnlockStep(EntityType entityType) {
    return EquipmentService::GetCurrentEquipmentUnfoldingType(entityType);
}

// Reports the current state at once, before returning, and later changes only if the step is still
// locked. For a locked step, the callback gets false now and true on unlocking. For an unlocked
// one, it gets true once and no observer is created.
void UIEquipmentService::RegisterUnlockStepObserver(const std::string& key, const Callback<void(bool)>& callback) {
    const bool isUnfolded = key.empty() || UnfoldingService::IsUnfolded(key);
    if (!isUnfolded)
        UnlockStepObserver::Start(key, callback);
    callback(isUnfolded);
}

// The type is part of the key, so a hero and a room that both have the id 7 don't share a preview.
std::string UIEquipmentService::GetLocalEquipmentInstancePreviewKey(EntityType entityType, int entityId) {
    return Format("furniture_preview_{0}_{1}", EnumName(entityType), entityId);
}

void UIEquipmentService::SelectEquipmentSlot(EntityType entityType, int entityId, const std::string& slotId,
                                             bool isEquipmentEquipped) {
    // A negative id means that there is no room to show, so nothing is published.
    const int landId = EquipmentService::GetLandIdForEquipmentEntity(entityType, entityId);
    if (landId < 0)
        return;
    // The steps are defined in the reverse of their order: the home view first goes to the floor,
    // then `showRoom` publishes its event, which carries `selectSlot` as the follow-up. Both
    // capture by value, since they can run after this function has returned and the reference
    // `slotId` is no longer valid.
    const auto selectSlot = [=] {
        Publish(HomeEvent::GetSelectFurnitureSlotEventName(landId),
                New<HomeEvent::SelectFurnitureSlotEventData>(slotId, isEquipmentEquipped));
    };
    const auto showRoom = [=] {
        Publish(HomeEvent::GetShowRoomEventName(landId),
                New<HomeEvent::ShowRoomEventData>(/*showRoomUpgrade=*/false, selectSlot));
    };
    // The main floor, or "main layer", contains all rooms except the heroes' bedrooms.
    if (entityType == EntityType::Hero)
        UIHomeService::GoToFloorOfRoom(landId, showRoom);
    else
        UIHomeService::GoToMainLayer(showRoom);
}

} // namespace Pellory

/*
 * Turns each furniture operation into a remote call. A method collects its parameters under the
 * server's key names, and `Path` selects the hero or land endpoint. Most calls go through `Call`,
 * but two go through a manager that adds an idempotency key. The checked variants first look at
 * the piece in the local `EquipmentStore` and then delegate to the plain ones. Nothing here
 * changes the store; outcomes reach the caller through the callbacks.
 */
#include "game/equipment/model/equipment_api.h"

#include "app/base_application.h"
#include "foundation/localization/localized_string.h"
#include "game/common/player_facing_errors.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/equipment/model/equipment_progression_type_extension.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "net/idempotent_request_manager.h"

namespace Pellory {
namespace {

constexpr const char* instanceKey = "user_equipment_instance_id";

/// Returns the manager for this path. It adds the parameter "idempotency_key" to each call.
IdempotentRequestManager& WithIdempotencyKey(const std::string& path) {
    return IdempotentRequestManager::GetInstance(BaseApplication::Instance().GetRemoteClient(), path);
}

} // namespace

template <EntityType entityType>
std::string EquipmentAPI<entityType>::Path(const char* operation) {
    // For heroes, `Path("equip")` gives "game/equipment/hero/equip". Any other entity type would
    // get the land path, which is right only because the templates are instantiated just for
    // `Hero` and `Land`. The conversion to `std::string` is needed because two C strings can't be
    // joined with `+`.
    return std::string(entityType == EntityType::Hero ? "game/equipment/hero/" : "game/equipment/land/") + operation;
}

template <EntityType entityType>
void EquipmentAPI<entityType>::Equip(int64_t instanceId, int entityId, const std::string& slotId, Success success,
                                     Failure failure, bool retry) {
    // `entityKey` changes with the template argument: the same `entityId` is sent as "hero_type"
    // for heroes and as "land_id" for rooms.
    Call(Path("equip"), {{instanceKey, instanceId}, {entityKey, entityId}, {"slot_id", slotId}}, success, failure,
         OverSocket(retry));
}

template <EntityType entityType>
void EquipmentAPI<entityType>::Unequip(int64_t instanceId, Success success, Failure failure, bool retry) {
    // The id of the piece is all that is sent, without the wearer or the slot. That is why
    // `UnequipChecked` can ignore its `entityId`.
    Call(Path("unequip"), {{instanceKey, instanceId}}, success, failure, OverSocket(retry));
}

template <EntityType entityType>
void EquipmentAPI<entityType>::EquipReplace(int64_t replaceeId, int64_t replacerId, int entityId,
                                            const std::string& slotId, Success success, Failure failure, bool retry) {
    // Both ids are `int64_t`, so swapped arguments would still compile. The piece that leaves the
    // slot comes first, the one that takes its place second.
    Call(Path("equip_replace"),
         {{"user_equipment_replacee_instance_id", replaceeId},
          {"user_equipment_replacer_instance_id", replacerId},
          {entityKey, entityId},
          {"slot_id", slotId}},
         success, failure, OverSocket(retry));
}

template <EntityType entityType>
void EquipmentAPI<entityType>::EquipChecked(int64_t instanceId, int entityId, const std::string& slotId,
                                            Success success, Failure failure, bool retry) {
    // The check doesn't know the target, so it also refuses a piece that this same hero or room
    // already uses in another slot.
    if (CheckTargetEquipmentState(instanceId))
        Equip(instanceId, entityId, slotId, success, failure, retry);
}

template <EntityType entityType>
void EquipmentAPI<entityType>::EquipReplaceChecked(int64_t replaceeId, int64_t replacerId, int entityId,
                                                   const std::string& slotId, Success success, Failure failure,
                                                   bool retry) {
    // Only the new piece is checked. The old one is expected to be in use, so checking it as well
    // would block ordinary replacements.
    if (CheckTargetEquipmentState(replacerId))
        EquipReplace(replaceeId, replacerId, entityId, slotId, success, failure, retry);
}

template <EntityType entityType>
void EquipmentAPI<entityType>::UnequipChecked(int64_t instanceId, int /*entityId*/, Success success, Failure failure,
                                              bool retry) {
    // Putting furniture away needs no check.
    Unequip(instanceId, success, failure, retry);
}

template <EntityType entityType>
bool EquipmentAPI<entityType>::CheckTargetEquipmentState(int64_t instanceId) {
    // `At` throws for an unknown id. This matters because the record is dereferenced below without
    // a null check.
    const Ref<UserEquipmentInstance> piece = EquipmentStore::Instance().userEquipmentInstances.At(instanceId);
    if (!UserEquipmentInstanceExtension::IsEquipped(*piece))
        return true;
    // The text is localized while it still contains `{0}`, and the name is filled in afterwards.
    // So each translation can put the name where its grammar needs it.
    ShowErrorMessageToPlayer(Format(LocalizedString("This furniture is already in use ({0}). Put it away first."),
                                    UserEquipmentInstanceExtension::GetAttachedEntityName(*piece)));
    return false;
}

template <EntityType entityType>
void EquipmentAPI<entityType>::IncreaseXpWithEnergy(int64_t instanceId, EquipmentProgressionType track, int energyType,
                                                    int amount, int64_t expectedTargetXp, Success success,
                                                    Failure failure, bool retry) {
    // Unlike the equip calls, this sets `mustTakeEffectOnce`: running it a second time would spend
    // the energy and add the XP again.
    Call(Path("increase_xp_with_energy"),
         {{instanceKey, instanceId},
          {"progression_type", EquipmentProgressionTypeExtension::Name(track)},
          {"energy_type", energyType},
          {"amount", amount},
          {"expected_target_xp", expectedTargetXp}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

// The server recognises a repeated call by its key.
template <EntityType entityType>
void EquipmentAPI<entityType>::ApplyXpAndUpgradeProgressionLevel(int64_t instanceId, EquipmentProgressionType track,
                                                                 int resourceType, int64_t amount,
                                                                 int64_t expectedTargetXp, int64_t expectedTargetLevel,
                                                                 Success success, Failure failure, bool retry) {
    const DictionaryRef data{{instanceKey, instanceId},
                             {"progression_type", EquipmentProgressionTypeExtension::Name(track)},
                             {"resource_type", resourceType},
                             {"amount", amount},
                             {"expected_target_xp", expectedTargetXp},
                             {"expected_target_level", expectedTargetLevel}};
    // The key belongs to the manager, so this must not be changed to a plain `Call`, which would
    // send the same data without it.
    WithIdempotencyKey(Path("apply_xp_and_upgrade_progression_level"))
        .PerformRemoteCall(data, success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

template <EntityType entityType>
void EquipmentAPI<entityType>::Buy(int64_t equipmentId, const std::string& productId,
                                   RemoteSuccessCallback<Ref<UserEquipmentStatePacket>> success, Failure failure,
                                   bool retry) {
    // "equipment_id" is not an instance id, since the player doesn't own the piece yet. The new
    // state arrives in the packet that is passed to `success`.
    Call(Path("buy"), {{"equipment_id", equipmentId}, {"product_id", productId}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

template <EntityType entityType>
void EquipmentAPI<entityType>::Sell(int64_t instanceId, SaleSuccess success, Failure failure, bool retry) {
    Call(Path("sell"), {{instanceKey, instanceId}}, success, failure, OverSocket(retry));
}

template <EntityType entityType>
void EquipmentAPI<entityType>::SellMany(const HashSet<int64_t>& instanceIds, SaleSuccess success, Failure failure,
                                        bool retry) {
    // Because the ids come as a set, a piece can't be listed twice in one sale.
    const DictionaryRef data{{"user_equipment_instance_ids", ToValue(instanceIds)}};
    // `Sell` hands its typed callback to `Call` as it is. This call goes straight to the manager,
    // so the callback has to pass through `Wrap` first.
    WithIdempotencyKey(Path("sell_many")).PerformRemoteCall(data, Wrap(success), failure, OverSocket(retry));
}

// The member templates are defined in this file, and the header declares these two instantiations
// as `extern`. Without these lines, callers elsewhere would fail to link. Another entity type
// would need its own line here and in the header, and its own case in `Path` and `entityKey`.
template class EquipmentAPI<EntityType::Hero>;
template class EquipmentAPI<EntityType::Land>;

void LandEquipmentAPI::Snapshot(const Dictionary<std::string, int>& expectedAttributeGroups, Success success,
                                Failure failure, bool retry) {
    // The map is converted to JSON so that it travels as one parameter. `Path` comes from the land
    // base class, which gives "game/equipment/land/snapshot"; heroes have no such call.
    Call(Path("snapshot"), {{"expected_attribute_group_map", ToJson(expectedAttributeGroups)}}, success, failure,
         OverSocket(retry));
}

} // namespace Pellory

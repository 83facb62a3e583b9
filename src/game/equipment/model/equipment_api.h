#pragma once

#include "game/equipment/records/equipment_types.h"
#include "net/base_api.h"
#include "runtime/hash_set.h"

namespace Pellory {

struct RewardCollectingPacket;
struct UserEquipmentStatePacket;

/// The calls for buying, selling, improving and equipping the furniture of heroes or of rooms. `entityId` is a hero
/// type or a land id, depending on `entityType`.
template <EntityType entityType>
class EquipmentAPI : public BaseAPI {
public:
    using Success = RemoteSuccessCallback<>;
    using SaleSuccess = RemoteSuccessCallback<Ref<RewardCollectingPacket>>;
    using Failure = RemoteFailureCallback<>;

    static void Equip(int64_t instanceId, int entityId, const std::string& slotId, Success success, Failure failure,
                      bool retry);
    static void Unequip(int64_t instanceId, Success success, Failure failure, bool retry);
    static void EquipReplace(int64_t replaceeId, int64_t replacerId, int entityId, const std::string& slotId,
                             Success success, Failure failure, bool retry);

    /// This and the next function only make the call if `CheckTargetEquipmentState` returns true for the new piece.
    /// Otherwise, neither callback runs.
    static void EquipChecked(int64_t instanceId, int entityId, const std::string& slotId, Success success,
                             Failure failure, bool retry);
    static void EquipReplaceChecked(int64_t replaceeId, int64_t replacerId, int entityId, const std::string& slotId,
                                    Success success, Failure failure, bool retry);
    /// Does the same as `Unequip`, because unequipping needs no check.
    static void UnequipChecked(int64_t instanceId, int entityId, Success success, Failure failure, bool retry);
    /// Whether the piece is unequipped. If it isn't, the player sees a message with the name of the hero or room that
    /// uses it. Throws if the player doesn't own the piece.
    static bool CheckTargetEquipmentState(int64_t instanceId);

    static void IncreaseXpWithEnergy(int64_t instanceId, EquipmentProgressionType track, int energyType, int amount,
                                     int64_t expectedTargetXp, Success success, Failure failure, bool retry);
    static void ApplyXpAndUpgradeProgressionLevel(int64_t instanceId, EquipmentProgressionType track, int resourceType,
                                                  int64_t amount, int64_t expectedTargetXp, int64_t expectedTargetLevel,
                                                  Success success, Failure failure, bool retry);

    static void Buy(int64_t equipmentId, const std::string& productId,
                    RemoteSuccessCallback<Ref<UserEquipmentStatePacket>> success, Failure failure, bool retry);
    static void Sell(int64_t instanceId, SaleSuccess success, Failure failure, bool retry);
    static void SellMany(const HashSet<int64_t>& instanceIds, SaleSuccess success, Failure failure, bool retry);

protected:
    static std::string Path(const char* operation);

private:
    static constexpr const char* entityKey = entityType == EntityType::Hero ? "hero_type" : "land_id";
};

extern template class EquipmentAPI<EntityType::Hero>;
extern template class EquipmentAPI<EntityType::Land>;

class HeroEquipmentAPI : public EquipmentAPI<EntityType::Hero> {};

class LandEquipmentAPI : public EquipmentAPI<EntityType::Land> {
public:
    /// Submits the player's home to the running contests that rate homes. The server refuses the call if its values of
    /// the attribute groups differ from `expectedAttributeGroups`.
    static void Snapshot(const Dictionary<std::string, int>& expectedAttributeGroups, Success success, Failure failure,
                         bool retry);
};

} // namespace Pellory

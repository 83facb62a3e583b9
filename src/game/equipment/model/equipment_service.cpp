/*
 * Answers queries about furniture from the current contents of `EquipmentStore` and `HeroStore`,
 * and keeps no state of its own. Some functions translate between equipment types, entity types
 * and unfolding keys. Others count or pick among the player's pieces, or compare two pieces by
 * their effect on status. Unsupported input mostly yields a neutral result, such as `Unknown`,
 * null, 0 or false, so callers must check for it.
 */
#include "game/equipment/model/equipment_service.h"

#include "foundation/logging/logging.h"
#include "game/common/attributes/attribute_service.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/heroes/model/hero_store.h"

#include <algorithm>

namespace Pellory {

EntityType EquipmentService::GetEntityTypeForEquipmentType(std::string_view equipmentType) {
    if (equipmentType == EquipmentTypes::HERO)
        return EntityType::Hero;
    return equipmentType == EquipmentTypes::LAND ? EntityType::Land : EntityType::Unknown;
}

std::string EquipmentService::GetCurrentEquipmentUnfoldingType(std::optional<EntityType> entityType) {
    // An empty optional equals neither entity type, so it ends up at the empty key as well.
    if (entityType == EntityType::Hero)
        return "SELLING_HERO_EQUIPMENT";
    return entityType == EntityType::Land ? "SELLING_LAND_EQUIPMENT" : "";
}

Ref<UserEquipmentInstance>
EquipmentService::GetInstanceOfEquipmentWithHighestProgression(int64_t equipmentId, EquipmentProgressionType track) {
    return GetMostAdvanced(EquipmentStore::Instance().userEquipmentInstancesByEquipmentId.Get(equipmentId), track);
}

Ref<UserEquipmentInstance> EquipmentService::GetMostAdvanced(const std::vector<Ref<UserEquipmentInstance>>& pieces,
                                                             EquipmentProgressionType track) {
    const auto progressionOf = [=](const Ref<UserEquipmentInstance>& piece) {
        return UserEquipmentInstanceExtension::GetTrackProgression(*piece, track);
    };
    // `max_element` keeps the first of equal values and returns the end for an empty list, which
    // is why the end is tested before the piece is read. The values 3, 5, 5 give the second piece;
    // 0, 0 give null.
    const auto mostAdvanced = std::ranges::max_element(pieces, {}, progressionOf);
    // A piece has the value 0 if the server hasn't sent its level, tier or rarity.
    const bool hasProgress = mostAdvanced != pieces.end() && progressionOf(*mostAdvanced) > 0;
    return hasProgress ? *mostAdvanced : nullptr;
}

int EquipmentService::GetOwnedInstanceCount(int64_t equipmentId) {
    // The store keeps the key with an empty list after the last piece of a kind is gone, so a list
    // that is found can still give 0.
    const auto* pieces = EquipmentStore::Instance().userEquipmentInstancesByEquipmentId.Find(equipmentId);
    return pieces ? static_cast<int>(pieces->size()) : 0;
}

int EquipmentService::GetEquipmentInstanceCount(std::string_view equipmentType,
                                                const std::optional<std::string>& requiredSlotId) {
    int count = 0;
    for (const auto& [instanceId, piece] : EquipmentStore::Instance().userEquipmentInstances) {
        const Ref<Equipment> equipment = UserEquipmentInstanceExtension::GetEquipmentTechTree(*piece);
        // Two empty optionals are equal, so a null `requiredSlotId` matches just the furniture
        // that has no required slot. Pieces in use count too, since nothing here looks at where a
        // piece is attached.
        if (equipment && equipment->equipmentType == equipmentType &&
            equipment->equipability->requiredSlotId == requiredSlotId)
            ++count;
    }
    return count;
}

bool EquipmentService::IsEquipped(EntityType entityType, int64_t entityId, const std::string& slotId) {
    // The dictionary is null for entity types other than heroes and lands. They give false here,
    // whereas `EquipmentStore::GetAttachedUserEquipment` throws for them.
    const EquipmentStore::SlotsByWearer* slotsByWearer = EquipmentStore::Instance().GetObservableEquipDict(entityType);
    return slotsByWearer && slotsByWearer->Get(entityId).Contains(slotId);
}

float EquipmentService::StatusChangeBetweenEquipment(const Ref<UserEquipmentInstance>& from,
                                                     const Ref<UserEquipmentInstance>& to) {
    const auto sourcesOf = [](const Ref<UserEquipmentInstance>& piece) {
        // A null piece counts as one without attributes, so filling an empty slot is compared with
        // nothing, and so is emptying one.
        return piece ? UserEquipmentInstanceExtension::GetUserEquipmentAttributes(*piece) : AttributeSources();
    };
    // The order matters: `from` is the state before the replacement and `to` the state after it.
    const AttributeSources gainedAttributes = AttributeService::UserAttributeDifference(sourcesOf(from), sourcesOf(to));
    return AttributeService::QueryDifferenceFromInjection(PelloryAttributeGroups::STATUS, /*baseValue=*/0,
                                                          /*injected=*/gainedAttributes);
}

int EquipmentService::GetLandIdForEquipmentEntity(EntityType entityType, int entityId) {
    switch (entityType) {
    // The id of a land is returned as it is, without a check that the land exists.
    case EntityType::Land: return entityId;
    case EntityType::Hero:
        // A hero's post is the land with the hero's room.
        if (const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(entityId); hero && hero->postId)
            return *hero->postId;
        // This message contains the type of the entity, and not the hero's id.
        Logging::LogError("Hero {0} is not in post", entityType);
        return UNKNOWN_ENTITY_ID;
    default: Logging::LogError("Unsupported entity type {0}", entityType); return UNKNOWN_ENTITY_ID;
    }
}

} // namespace Pellory

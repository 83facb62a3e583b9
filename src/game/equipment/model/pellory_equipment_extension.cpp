/*
 * Works out what the rules in the tables mean for one kind of furniture: who can use it, whether
 * it can be sold or given away, and how it progresses. The check for a slot builds on the check
 * for an entity type, while `IsEligibleToEquip` separately compares the level of the hero or room
 * with the minimum of the slot. The functions for progression use `SelectByTrack` to choose one of
 * three parallel fields, and some then look up the chosen id in the tables. Nothing is stored
 * between calls.
 */
#include "game/equipment/model/pellory_equipment_extension.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/equipment_upgrade.h"
#include "game/heroes/model/hero_store.h"
#include "game/home/model/city_store.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

/// Returns the level of the hero or room, or 0 if the player doesn't have it.
int LevelOf(EntityType entityType, int entityId) {
    if (entityType == EntityType::Hero) {
        const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(entityId);
        return hero ? hero->level : 0;
    }
    const auto land = entityType == EntityType::Land ? CityStore::Instance().userLands.Get(entityId) : nullptr;
    // A land without a `buildingLevel` counts as level 0, and so does any entity type other than a
    // hero or a land.
    return land ? land->buildingLevel.value_or(0) : 0;
}

} // namespace

Ref<Equipment> PelloryEquipmentExtension::Find(int64_t equipmentId) {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    // The result is null while there are no tables, so callers must test it before use.
    return tables ? tables->equipment[equipmentId] : nullptr;
}

// Rarity 1 stays 1, 2 becomes 3, and 3 becomes 4. `WrappingAdd` keeps the result defined for the
// largest int, where a plain addition would overflow.
int PelloryEquipmentExtension::ToDisplayRarity(int rarity) {
    // For furniture, reward cards and gifts show no rarity 2. The rarity after 1 is shown as 3.
    return rarity > 1 ? WrappingAdd(rarity, 1) : rarity;
}

bool PelloryEquipmentExtension::IsEquipable(const Equipment& equipment, EntityType entityType) {
    // The equipment type alone can rule out a wearer, whatever `requiredEntityType` says.
    // Furniture of other types goes on to the last check.
    if (equipment.equipmentType == EquipmentTypes::HERO && entityType != EntityType::Hero)
        return false;
    if (equipment.equipmentType == EquipmentTypes::LAND && entityType != EntityType::Land)
        return false;
    // Without a required entity type, `value_or` compares `entityType` with itself, which is true.
    // Furniture that requires a land yields false for a hero.
    return equipment.active && equipment.equipability->requiredEntityType.value_or(entityType) == entityType;
}

bool PelloryEquipmentExtension::IsEquipable(const Equipment& equipment, EntityType entityType,
                                            std::string_view slotId) {
    // This is read before the activity check, so even inactive furniture must have an
    // `equipability`.
    const std::optional<std::string>& requiredSlotId = equipment.equipability->requiredSlotId;
    // Furniture without a required slot fits every slot of a suitable entity type.
    return IsEquipable(equipment, entityType) && (!requiredSlotId || *requiredSlotId == slotId);
}

bool PelloryEquipmentExtension::IsEligibleToEquip(EntityType entityType, int entityId, const std::string& slotId,
                                                  int furnitureLevel, int furnitureTier, int furnitureRarity) {
    const Ref<EquipmentSlotItemView> slot = EquipmentUtils::GetEquipmentSlotItem(entityType, entityId, slotId);
    // Reaching the minimum is enough: if it is 5, level 5 passes and level 4 doesn't. A hero or
    // room that the player doesn't have is compared as level 0.
    return slot && LevelOf(entityType, entityId) >= EquipmentSlotItemViewExtension::GetMinEquippingEntityLevel(
                                                        *slot, furnitureLevel, furnitureTier, furnitureRarity);
}

Ref<EquipmentSlotItemView> PelloryEquipmentExtension::GetRequiredSlotItemView(const Equipment& equipment) {
    const std::optional<std::string>& slotId = equipment.equipability->requiredSlotId;
    // Null can mean that the furniture requires no slot, or that the tables have no slot with this
    // id. The required entity type is not considered.
    return slotId ? EquipmentUtils::GetSlotItemViewForSlotId(*slotId) : nullptr;
}

bool PelloryEquipmentExtension::IsSellable(const Equipment& equipment) {
    // Both values must be set. If either is missing, the furniture can't be sold.
    return equipment.sellValueCurveId && equipment.sellValueDeterminant1D;
}

bool PelloryEquipmentExtension::IsGiftable(const Equipment& equipment) {
    // The default is false, so furniture has to be marked as giftable explicitly.
    return equipment.properties.Get(IS_GIFTABLE_PROPERTY).AsOr(false);
}

const Dictionary<int, Ref<EquipmentUpgradeTrackItem>>&
PelloryEquipmentExtension::GetUpgradeTrack(const Equipment& equipment, EquipmentProgressionType track) {
    const std::string id =
        SelectByTrack(track, equipment.aUpgradeTrackId, equipment.bUpgradeTrackId, equipment.cUpgradeTrackId);
    // The local id only serves as the key. The returned reference points into the tables, so it
    // must not be kept after they change.
    return TechTreeStore::Tables().equipmentUpgradeTracks[id];
}

Ref<EquipmentUpgradeTrackItem> PelloryEquipmentExtension::GetUpgradeTrackItem(const Equipment& equipment,
                                                                              EquipmentProgressionType track,
                                                                              int targetProgression) {
    // The target is the key of a step itself, and not a distance from the current progression.
    return GetUpgradeTrack(equipment, track).Get(targetProgression);
}

int PelloryEquipmentExtension::GetMaxProgression(const Equipment& equipment, EquipmentProgressionType track,
                                                 int currentProgression) {
    // If the tables have no further steps, the current value is the maximum.
    int highest = currentProgression;
    // Takes the maximum over all active steps, so their order doesn't matter. With a current value
    // of 3, active steps 4 and 5 and an inactive step 6, the result is 5. With a current value of
    // 7, it stays 7.
    for (const auto& [progression, step] : GetUpgradeTrack(equipment, track)) {
        if (IsActiveRow(step))
            highest = std::max(highest, progression);
    }
    return highest;
}

const Dictionary<int, Ref<EquipmentXPCurveItem>>&
PelloryEquipmentExtension::GetXpCurve(const Equipment& equipment, EquipmentProgressionType track) {
    const std::string id = SelectByTrack(track, equipment.aXpCurveId, equipment.bXpCurveId, equipment.cXpCurveId);
    return TechTreeStore::Tables().equipmentXpCurves[id];
}

const Dictionary<int, Ref<EquipmentXPCurveItem>>&
PelloryEquipmentExtension::GetLevelXpCurve(const Equipment& equipment) {
    // The level is one of the tracks, so its curve comes from the same selection as the others.
    return GetXpCurve(equipment, LEVEL_PROGRESSION_VECTOR);
}

std::string PelloryEquipmentExtension::GetUpgradeCostCurveId(const Equipment& equipment,
                                                             EquipmentProgressionType track) {
    return SelectByTrack(track, equipment.aUpgradeCostCurveId, equipment.bUpgradeCostCurveId,
                         equipment.cUpgradeCostCurveId);
}

std::optional<EquipmentProgressionType>
PelloryEquipmentExtension::GetUpgradeCostDeterminant(const Equipment& equipment, EquipmentProgressionType track) {
    // An empty result means that the row sets no determinant for this track.
    return SelectByTrack(track, equipment.aUpgradeCostDeterminant, equipment.bUpgradeCostDeterminant,
                         equipment.cUpgradeCostDeterminant);
}

} // namespace Pellory

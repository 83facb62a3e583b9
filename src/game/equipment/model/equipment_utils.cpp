/*
 * Joins the tables with the player's heroes, rooms and furniture to answer questions about slots
 * and what fits them. It keeps no changing state, so the stores are read afresh on each call. With
 * a known hero or room, the path goes from its row to a slot group id and then to the group. With
 * only a slot id, the groups or lands are searched one after the other. The functions that collect
 * pieces or products start from the complete list and keep what passes the equipment checks.
 */
#include "game/equipment/model/equipment_utils.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/equipment_product.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/home/model/city_store.h"
#include "game/home/model/user_land_state_extension.h"
#include "game/home/records/land_detail.h"

namespace Pellory {

const LocalizedString EquipmentUtils::searchPopupTitle = "Search";
const LocalizedString EquipmentUtils::searchPopupFurnitureDescription =
    "Type the name of the furniture item you want to find";
const LocalizedString EquipmentUtils::searchPopupNoResults = "No matching items were found";

std::string EquipmentUtils::GetEntityName(EntityType entityType, int entityId) {
    if (entityType == EntityType::Land) {
        const Ref<UserLandState> land = CityStore::Instance().userLands.Get(entityId);
        // Only rooms that the player has can yield a name here. A missing land, a land without a
        // building and an empty building name all end at the default text below.
        const Ref<Building> building = land ? UserLandStateExtension::GetBuilding(*land) : nullptr;
        if (building && !building->name.empty())
            return building->name;
    } else if (entityType == EntityType::Hero) {
        if (const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(entityId))
            return UserHeroExtension::GetName(*hero);
    }
    return "Unknown Entity";
}

// An `EquipmentSlotItemView` is a row of the tables that describes one slot, and not a view on the screen.
const EquipmentSlotGroup& EquipmentUtils::GetEquipmentSlotItemViewsForEntity(EntityType entityType, int entityId) {
    // This is static because the function returns a reference, and the empty group must outlive
    // the call.
    static const EquipmentSlotGroup none;
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    if (!tables)
        return none;
    // The explicit return type matters. With a deduced one, the lambda would return a copy of the
    // group, and the function would return a reference to a destroyed temporary. The parameter is
    // generic because land and hero rows have different types but both have an
    // `equipmentSlotGroupId`.
    const auto slotsOf = [&](const auto& landOrHero) -> const EquipmentSlotGroup& {
        return landOrHero ? tables->equipmentSlotGroups[landOrHero->equipmentSlotGroupId] : none;
    };
    switch (entityType) {
    case EntityType::Land: return slotsOf(tables->landEquipmentSlotGroups[entityId]);
    case EntityType::Hero: return slotsOf(tables->heroes[entityId]);
    default: return none;
    }
}

Ref<EquipmentSlotItemView> EquipmentUtils::GetEquipmentSlotItem(EntityType entityType, int entityId,
                                                                const std::string& slotId) {
    // A hero or room without a row yields the empty group, so this needs no check of its own.
    return GetEquipmentSlotItemViewsForEntity(entityType, entityId).Get(slotId);
}

Ref<EquipmentSlotItemView> EquipmentUtils::GetSlotItemViewForSlotId(const std::string& slotId) {
    for (const auto& [groupId, slots] : TechTreeStore::Tables().equipmentSlotGroups) {
        // The row is returned whether or not it is active. `GetPiecesBySlot` therefore tests that
        // itself.
        if (slots.Contains(slotId))
            return slots.At(slotId);
    }
    return nullptr;
}

std::optional<int> EquipmentUtils::GetLandIdFromEquipmentSlotItem(const std::string& slotId) {
    for (const auto& [landId, group] : TechTreeStore::Tables().landEquipmentSlotGroups) {
        // If several lands refer to the same slot group, the first land in the iteration is
        // returned.
        if (GetEquipmentSlotItemViewsForEntity(EntityType::Land, landId).Contains(slotId))
            return landId;
    }
    return std::nullopt;
}

EquipmentUtils::PiecesBySlot EquipmentUtils::GetPiecesBySlot(const std::string& equipmentType,
                                                             const EquipmentFilter& filter) {
    PiecesBySlot piecesBySlot;
    for (const auto& [instanceId, piece] : EquipmentStore::Instance().userEquipmentInstances) {
        const Ref<Equipment> equipment = PelloryEquipmentExtension::Find(piece->equipmentId);
        // An empty `filter` accepts everything. It has to be tested before the call, because
        // calling an empty `std::function` throws.
        const bool isWanted = equipment && equipment->equipmentType == equipmentType && (!filter || filter(*equipment));
        // An `EquipmentSlotItemView` is the row of a slot in the tables.
        const auto slotRow = isWanted ? PelloryEquipmentExtension::GetRequiredSlotItemView(*equipment) : nullptr;
        // An active slot row proves that `requiredSlotId` has a value, since
        // `GetRequiredSlotItemView` returns null without one. The dereference below relies on
        // this.
        if (IsActiveRow(slotRow))
            piecesBySlot[*equipment->equipability->requiredSlotId].push_back(piece);
    }
    return piecesBySlot;
}

EquipmentUtils::PiecesBySlot EquipmentUtils::GetPiecesBySlotName(const std::string& equipmentType,
                                                                 const EquipmentFilter& filter) {
    PiecesBySlot piecesBySlot;
    for (const auto& [slotId, pieces] : GetPiecesBySlot(equipmentType, filter)) {
        // This finds a row for each key, because `GetPiecesBySlot` only adds slots for which the
        // same lookup has returned an active row.
        const Ref<EquipmentSlotItemView> slotRow = GetSlotItemViewForSlotId(slotId);
        // The slot id is the fallback for the name. If two slots with 2 and 1 pieces have the same
        // name, their entry ends up with 3 pieces.
        const std::string name =
            EquipmentSlotItemViewExtension::GetSlotNameOrDefault(*slotRow, /*defaultValue=*/slotId);
        // Slots with the same name share one entry.
        std::ranges::copy(pieces, std::back_inserter(piecesBySlot[name]));
    }
    return piecesBySlot;
}

std::vector<Ref<UserEquipmentInstance>>
EquipmentUtils::GetEquippableEquipmentInstancesInSlot(EntityType entityType, const std::string& slotId) {
    // This is a separate vector, so erasing from it doesn't remove anything from the store.
    std::vector<Ref<UserEquipmentInstance>> pieces = EquipmentStore::Instance().userEquipmentInstances.Values();
    std::erase_if(pieces, [&](const auto& piece) {
        return !UserEquipmentInstanceExtension::IsEquipable(*piece, entityType, slotId);
    });
    return pieces;
}

std::vector<Ref<EquipmentProduct>> EquipmentUtils::GetProductsOnSaleForSlot(EntityType entityType,
                                                                            const std::string& slotId) {
    std::vector<Ref<EquipmentProduct>> productsOnSale;
    for (const auto& [equipmentId, products] : TechTreeStore::Tables().equipmentProducts) {
        const Ref<Equipment> equipment = PelloryEquipmentExtension::Find(equipmentId);
        // Whether furniture fits depends only on the equipment, so one test decides for all its
        // products.
        if (!equipment || !PelloryEquipmentExtension::IsEquipable(*equipment, entityType, slotId))
            continue;
        for (const auto& [productId, product] : products) {
            // Whether the player has already viewed the product plays no role here, unlike in
            // `GetUnviewedEquipmentProductIdsInSlot`.
            if (product && EquipmentProductExtension::IsOnSale(*product))
                productsOnSale.push_back(product);
        }
    }
    return productsOnSale;
}

} // namespace Pellory

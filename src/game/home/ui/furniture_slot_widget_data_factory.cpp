#include "game/home/ui/furniture_slot_widget_data_factory.h"

#include "game/equipment/model/equipment_preview_datum.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment_style.h"
#include "game/home/scene/furniture_slot_settings.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

void ShowModel(const DictionaryRef& data, const FurnitureSlotConfig& config, bool locked, const Value& model) {
    data["slot_prefab_enabled"] = true;
    data["slot_prefab"] = locked ? config.lockedPrefabAddress : model;
    data["slot_fallback_prefab"] = config.fallbackPrefabAddress;
}

Value ModelOf(const UserEquipmentInstance& piece) {
    const Ref<PelloryEquipmentStyle> style = UserEquipmentInstanceExtension::GetStyle(piece);
    return style && style->style ? Value(style->style->prefabAssetName) : Value();
}

void PopulateLevelAndBadges(const DictionaryRef& data, EntityType entityType, const std::string& slotId,
                            const Ref<UserEquipmentInstance>& piece) {
    const EquipmentStore& store = EquipmentStore::Instance();
    data["furniture_level_text"] = piece ? Value(piece->aProgression) : "+";
    data["can_upgrade_slot"] = piece && UserEquipmentInstanceExtension::CanUpgrade(*piece);
    // Both functions look for furniture that fits into the slot. The second one also finds products, but only furniture
    // that is new to the player.
    data["can_fill_slot"] = !piece && store.ExistsUnequippedEquipmentInSlot(entityType, slotId);
    data["has_new_equipment"] = store.ExistsUnviewedEquipmentPreviewInSlot(entityType, slotId);
}

/// The guidance can look for the slot by the furniture in it, and by each of the player's pieces that fit into it.
DictionaryRef NavigationLinkParams(EntityType entityType, int entityId, const std::string& slotId,
                                   const Ref<UserEquipmentInstance>& piece) {
    auto pieces = EquipmentUtils::GetEquippableEquipmentInstancesInSlot(entityType, slotId);
    if (piece)
        pieces.push_back(piece);
    return FurnitureSlotWidgetDataFactory::GetNavigationLinkParams(entityType, entityId, slotId, pieces);
}

} // namespace

void FurnitureSlotWidgetDataFactory::PopulateFurnitureSlots(
    EntityType entityType, int entityId, const EquippedSlots& equipped, const EquipmentSlotGroup& slotDefinitions,
    const Dictionary<std::string, FurnitureSlotConfig>& slotConfigs, const DictionaryRef& output, bool locked,
    const Ref<EquipmentPreviewDatum>& preview) {
    for (const auto& [slotId, config] : slotConfigs) {
        const DictionaryRef data{{"is_slot_locked", locked}, {"furniture_slot_preview_params", ListRef{slotId}}};
        output[slotId] = data;
        const Ref<EquipmentSlotItemView> slotDefinition = slotDefinitions.Get(slotId);
        // In the player's own home, `slotDefinitions` is empty until the player has the room. Otherwise, the tables
        // lack the slot.
        if (!slotDefinition) {
            ShowModel(data, config, locked, config.fallbackPrefabAddress);
            continue;
        }

        const Ref<UserEquipmentInstance> piece = equipped.Get(slotId);
        // `equipped` contains the previewed piece, too. `product` is null if the player owns this piece.
        const bool isUnboughtPreview = piece && preview && preview->product && preview->targetSlot == slotId;
        data["slot_enabled"] = true;
        data["is_product"] = isUnboughtPreview;
        PopulateLevelAndBadges(data, entityType, slotId, piece);
        data["navigation_link_params"] = NavigationLinkParams(entityType, entityId, slotId, piece);
        if (piece)
            ShowModel(data, config, locked, ModelOf(*piece));
        else if (slotDefinition->style && !slotDefinition->style->emptySlotPrefabAssetName.empty())
            ShowModel(data, config, locked, slotDefinition->style->emptySlotPrefabAssetName);
        else
            data["slot_prefab_enabled"] = false;
    }
}

DictionaryRef
FurnitureSlotWidgetDataFactory::GetNavigationLinkParams(EntityType entityType, int entityId, const std::string& slotId,
                                                        const std::vector<Ref<UserEquipmentInstance>>& pieces) {
    // `pieces` can contain furniture that isn't in the slot, but fits into it. The guidance can look for this
    // furniture, too.
    HashSet<std::string> equipmentIds;
    HashSet<std::string> levels;
    for (const Ref<UserEquipmentInstance>& piece : pieces) {
        equipmentIds.Add(ToText(piece->equipmentId));
        levels.Add(ToText(piece->aProgression));
    }
    return {{"entity_type", EnumName(entityType)},
            {"entity_id", ToText(entityId)},
            {"slot_id", slotId},
            {"equipment_id", std::vector(equipmentIds.begin(), equipmentIds.end())},
            {"level", std::vector(levels.begin(), levels.end())}};
}

} // namespace Pellory

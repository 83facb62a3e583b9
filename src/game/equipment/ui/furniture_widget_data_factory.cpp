/*
 * Turns pieces of furniture, and products that contain them, into the keyed values that widgets
 * show. Nothing is kept between calls: the functions read the store and the tech tree and write
 * into a dictionary, which the caller usually passes in. Several functions can therefore fill the
 * same dictionary, and where they share a key, the last call wins. Cells of owned pieces and of
 * products share `PopulateEquipmentInstanceBase` and then add or replace what differs. For an
 * upgrade, `PopulateUpgradePreview` has to run before `PopulateUpgradeCosts`, which turns the
 * display of the costs back on.
 */
#include "game/equipment/ui/furniture_widget_data_factory.h"

#include "game/common/records/reward.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/ui/prerequisites/attribute_widget_data_factory.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/equipment_slot.h"
#include "game/equipment/records/equipment_style.h"
#include "game/equipment/records/equipment_upgrade.h"
#include "game/equipment/ui/ui_equipment_service.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/inventory/ui/inventory_widget_data_factory.h"
#include "game/research/records/attribute.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

using Pieces = UserEquipmentInstanceExtension;
using Track = EquipmentProgressionType;

// Returns nothing if the piece has no style, or if that style lacks the inner one that holds the
// asset name.
std::optional<std::string> PictureOf(const UserEquipmentInstance& piece) {
    const Ref<PelloryEquipmentStyle> style = Pieces::GetStyle(piece);
    return style && style->style ? std::optional(style->style->assetName) : std::nullopt;
}

// Searches the groups until one contains the slot, and takes the texts from there. If no group has
// it, no key is written, which is why `PopulateEquipmentCard` clears the group and the texts
// beforehand. A slot without a style only gets its group's id.
void PopulateSlotKeys(const DictionaryRef& data, const std::string& slotId) {
    for (const auto& [groupId, slots] : TechTreeStore::Tables().equipmentSlotGroups) {
        const Ref<EquipmentSlotItemView> slot = slots.Get(slotId);
        if (!slot)
            continue;
        data["furniture_slot_group"] = groupId;
        if (slot->style) {
            data["furniture_slot_group_text"] = slot->style->slotGroupDisplayName;
            data["furniture_slot_text"] = slot->style->slotDisplayName;
            data["furniture_slot_icon_address"] = slot->style->slotIconAssetName;
        }
        return;
    }
}

// A product without costs yields a dictionary with nothing but `free` set to true. The check for
// an empty list also guards the call of `front`.
DictionaryRef FirstCostOf(const EquipmentProduct& product) {
    const DictionaryRef cost;
    if (!product.costs.empty())
        RewardDetailWidgetDataFactory::PopulateCost(cost, *product.costs.front());
    cost["free"] = product.costs.empty();
    return cost;
}

/// Returns the cell with the level that the next tier requires. The piece must not be at its highest tier. Track A is
/// the level of a piece, and track B its tier.
DictionaryRef NextTierRequirementCell(const UserEquipmentInstance& piece) {
    const Ref<Equipment> equipment = Pieces::GetEquipmentTechTree(piece);
    const Ref<EquipmentUpgradeTrackItem> nextTier =
        PelloryEquipmentExtension::GetUpgradeTrackItem(*equipment, Track::B, piece.bProgression + 1);
    // For example, a piece at tier 2 looks up the item of tier 3. If that asks for level 20 and
    // the piece has level 18, the cell shows 20 and `is_enough` is false; from level 20 on, it is
    // true.
    const int requiredLevel = EquipmentUpgradeTrackItemExtension::GetMinProgression(*nextTier, Track::A);
    return {{"requirement_icon_address", PictureOf(piece)},
            {"is_enough", piece.aProgression >= requiredLevel},
            {"require_level_text", requiredLevel}};
}

} // namespace

const LocalizedString FurnitureWidgetDataFactory::LEVEL_CAP_NAME = "Equipment Level Cap";

// Writes the keys explicitly instead of leaving them out, so that a dictionary that has described
// another piece loses that piece's flags, group and slot texts.
void FurnitureWidgetDataFactory::PopulateEmptyEquipmentCard(const DictionaryRef& data) {
    data["is_razeze_furniture"] = false;
    data["is_room_furniture"] = false;
    data["furniture_slot_group"] = nullptr;
    data["furniture_slot_group_text"] = nullptr;
    data["furniture_slot_text"] = nullptr;
}

void FurnitureWidgetDataFactory::PopulateEquipmentCard(const DictionaryRef& data, int64_t equipmentId) {
    // Comes before the lookup, so that an unknown id results in an empty card and not in the card
    // of the previous piece.
    PopulateEmptyEquipmentCard(data);
    const Ref<Equipment> equipment = PelloryEquipmentExtension::Find(equipmentId);
    if (!equipment)
        return;
    const bool isForHero = equipment->equipmentType == EquipmentTypes::HERO;
    const bool isForRoom = equipment->equipmentType == EquipmentTypes::LAND;
    data["is_razeze_furniture"] = isForHero;
    data["is_room_furniture"] = isForRoom;
    // Equipment that is neither for a hero nor for a room keeps both flags false, and no card type
    // is written for it.
    if (isForHero || isForRoom)
        data["item_type_number"] = isForRoom ? InventoryWidgetDataFactory::CARD_TYPE_ROOM_FURNITURE
                                             : InventoryWidgetDataFactory::CARD_TYPE_HERO_FURNITURE;
    // `value_or` treats a missing slot id like an empty one. Past this check the optional has a
    // value, so the next line may dereference it.
    if (equipment->equipability && !equipment->equipability->requiredSlotId.value_or("").empty())
        PopulateSlotKeys(data, *equipment->equipability->requiredSlotId);
}

// Fills a cell whose piece isn't there yet. `PopulateEquipmentInstanceForSlot` writes all of these
// keys too, so no placeholder remains once the cell is filled for an owned piece. A key added here
// needs a counterpart there.
void FurnitureWidgetDataFactory::PopulateLoadingCell(const DictionaryRef& data) {
    data["furniture_item_img"] = Pieces::DEFAULT_EQUIPMENT_ASSET;
    data["furniture_item_level_count"] = 0;
    data["furniture_tier"] = 0;
    data["furniture_rarity"] = 0;
    data["furniture_item_rarity_frame_img"] = "Roomy_rarity_frame";
    data["furniture_item_equipped_value"] = false;
    data["furniture_item_equipped_other_value"] = false;
    data["furniture_item_new_value"] = true; // No view shows this while it is loading.
    data["furniture_item_name"] = LocalizedString("Loading");
    data["furniture_item_equipped_other_img"] = UserHeroExtension::DEFAULT_ROOMY_THUMBNAIL;
    data["attribute_icon"] = AttributeWidgetDataFactory::EMPTY_ICON_ASSET;
}

// `entityType`, `entityId` and `slotId` name the slot that the player wants to fill with the piece. If one of them is
// unknown or empty, there is no such slot, and the piece counts as eligible.
void FurnitureWidgetDataFactory::PopulateEquipmentInstanceBase(const DictionaryRef& data, const Piece& piece,
                                                               EntityType entityType, int entityId,
                                                               const std::string& slotId) {
    // False only for a piece that is below level 2 and already at its maximum. A piece at level 1
    // of 1 has no progression to show; one at level 1 of 10 does, and so does one at level 10 of
    // 10, because of the first condition.
    const bool hasSeveralLevels = piece.aProgression >= 2 || !Pieces::IsMaxProgression(piece, Track::A);
    data["furniture_item_enable_progression"] = hasSeveralLevels;
    data["furniture_item_img"] = Pieces::GetAssetName(piece);
    data["furniture_item_name"] = Pieces::GetName(piece);
    data["furniture_item_level_count"] = piece.aProgression;
    data["furniture_tier"] = piece.bProgression;
    data["furniture_tier_cap"] = Pieces::GetMaxProgression(piece, Track::B);
    data["furniture_rarity"] = piece.cProgression;
    data["furniture_item_rarity_frame_img"] = "Roomy_rarity_frame";
    data["attribute_icon"] = GetSafeAttributeIcon(piece);
    data["attributes"] =
        AttributeWidgetDataFactory::PopulateAttributeList(Pieces::GetCombinedEquipmentAttributes(piece));
    const bool isEligible = IsEligibleToEquip(entityType, entityId, slotId, piece);
    data["is_eligible"] = isEligible;
    // Level 0 means that nothing is missing. As a piece without a target slot counts as eligible,
    // `GetMinEquippingEntityLevel` is only asked about a complete slot.
    data["required_level"] = isEligible ? 0 : Pieces::GetMinEquippingEntityLevel(piece, entityType, entityId, slotId);
    data["wearer_name"] = EquipmentUtils::GetEntityName(entityType, entityId);
    // A link without a slot fits every slot.
    data["navigation_link_params"] = GetNavigationLinkParams(entityType, entityId, /*slotId=*/{}, &piece);
}

// For cells that aren't about filling a certain slot. `IsEligibleToEquip` recognizes these
// arguments as no slot, so `is_eligible` becomes true and `required_level` becomes 0.
void FurnitureWidgetDataFactory::PopulateEquipmentInstance(const DictionaryRef& data, const Piece& piece) {
    PopulateEquipmentInstanceForSlot(data, piece, EntityType::Unknown, EquipmentService::UNKNOWN_ENTITY_ID,
                                     /*slotId=*/"");
}

void FurnitureWidgetDataFactory::PopulateEquipmentInstanceForSlot(const DictionaryRef& data, const Piece& piece,
                                                                  EntityType entityType, int entityId,
                                                                  const std::string& slotId) {
    PopulateEquipmentInstanceBase(data, piece, entityType, entityId, slotId);
    const bool isInThisSlot = Pieces::IsEquippedTo(piece, entityType, entityId, slotId);
    data["furniture_item_preview_params"] = ListRef{piece.instanceId};
    data["furniture_item_equipped_value"] = isInThisSlot;
    // At most one of the two flags is true: a piece in the requested slot isn't also marked as
    // being used elsewhere.
    data["furniture_item_equipped_other_value"] = Pieces::IsEquipped(piece) && !isInThisSlot;
    data["furniture_item_equipped_other_img"] = Pieces::GetAttachedEntityAssetName(piece);
    data["furniture_item_new_value"] = EquipmentStore::Instance().IsUnviewedEquipmentInstance(piece.instanceId);
}

void FurnitureWidgetDataFactory::PopulateEquipmentProductForSlot(const DictionaryRef& data,
                                                                 const Ref<EquipmentProduct>& product,
                                                                 EntityType entityType, int entityId,
                                                                 const std::string& slotId) {
    // A product has no instance yet, so a dummy piece stands in for it and the cell can be filled
    // like that of an owned piece. The keys about being equipped are not written here.
    const Ref<Piece> piece = EquipmentProductExtension::AsDummyUserEquipmentInstance(*product);
    PopulateEquipmentInstanceBase(data, *piece, entityType, entityId, slotId);
    // Buying must have been unfolded for this type of entity, and the product's own prerequisites
    // must be met. A product without prerequisites only needs the first.
    const bool isUnlocked = UnfoldingService::IsUnfolded(UIEquipmentService::BuyFurnitureUnlockStep(entityType)) &&
                            (!product->prerequisites || product->prerequisites->AreMet());
    // Replaces the value from `PopulateEquipmentInstanceBase`, so it must come after that call.
    // `required_level` isn't adjusted: a locked product whose piece would fit the slot has
    // `is_eligible` false but `required_level` 0.
    data["is_eligible"] = isUnlocked && IsEligibleToEquip(entityType, entityId, slotId, *piece);
    // Doesn't depend on the slot. The player can buy an affordable, unlocked product even if its
    // piece can't be equipped there yet.
    data["can_buy"] = isUnlocked && ICloneableRewardExtensions::CanAfford(product->costs);
    data["product_params"] = ListRef{Value(product)};
    data["furniture_item_new_value"] = EquipmentStore::Instance().IsUnviewedEquipmentProduct(*product);
    // The card in the list shows only the first cost. The bubble that opens beside the card shows all.
    data["cost"] = FirstCostOf(*product);
    data["costs"] = RewardDetailWidgetDataFactory::PopulateCosts(/*dataList=*/ListRef(), product->costs,
                                                                 /*shouldRemoveHiddenRewards=*/false);
}

// Creates the dictionary itself, unlike the functions above that fill one from the caller. `piece`
// must not be null, and it goes along in the parameters of the selection.
DictionaryRef FurnitureWidgetDataFactory::PopulateUserEquipmentInstance(const Ref<Piece>& piece) {
    const DictionaryRef data;
    PopulateEquipmentInstance(data, *piece);
    data["furniture_selected_params"] = ListRef{Value(piece)};
    return data;
}

// In this function and the next one, `randomAttributesOfGift` is only for a gift from another player. The server has
// chosen these attributes at random, and the store only has those of the player's own pieces.
void FurnitureWidgetDataFactory::PopulateEquipmentInstanceInfo(const DictionaryRef& data, const Ref<Piece>& piece,
                                                               const Unlocks& randomAttributesOfGift) {
    // Without a piece, the data stays as it was. The first three functions called below repeat
    // this check, because they can also be called on their own.
    if (!piece)
        return;
    PopulateEquipmentAttributes(data, piece, randomAttributesOfGift);
    PopulateEquipmentProgression(data, piece);
    PopulateEquipmentDisplayData(data, piece);
    PopulateEquipmentCard(data, piece->equipmentId);
}

void FurnitureWidgetDataFactory::PopulateEquipmentAttributes(const DictionaryRef& data, const Ref<Piece>& piece,
                                                             const Unlocks& randomAttributesOfGift) {
    if (!piece)
        return;
    const ListRef attributes = AttributeWidgetDataFactory::PopulateAttributeList(
        Pieces::GetCombinedEquipmentAttributes(*piece, /*sumSoFar=*/{}, randomAttributesOfGift));
    data["attributes"] = attributes;
    data["attribute_count"] = attributes.Count();
}

void FurnitureWidgetDataFactory::PopulateEquipmentProgression(const DictionaryRef& data, const Ref<Piece>& piece) {
    if (!piece)
        return;
    data["level"] = piece->aProgression;
    // The highest level that the piece can reach at its current tier.
    data["level_cap"] = Pieces::GetMaxUngatedProgression(*piece, Track::A, /*gatingTrack=*/Track::B);
    data["tier"] = piece->bProgression;
    // The overall maximum, which no other track restricts. `level_cap` above can rise with the
    // tier, but this value doesn't change when the piece is upgraded.
    data["tier_cap"] = Pieces::GetMaxProgression(*piece, Track::B);
    data["can_tier_up"] = Pieces::CanUpgradeTrack(*piece, Track::B);
    data["can_level_up"] = Pieces::CanUpgradeTrack(*piece, Track::A);
}

void FurnitureWidgetDataFactory::PopulateEquipmentDisplayData(const DictionaryRef& data, const Ref<Piece>& piece) {
    if (!piece)
        return;
    const Ref<Equipment> equipment = Pieces::GetEquipmentTechTree(*piece);
    const std::optional<std::string> picture = PictureOf(*piece);
    data["furniture_name_text"] = Pieces::GetName(*piece);
    data["furniture_image_address"] = picture;
    // `PopulateEquipmentInstanceBase` writes this key as well, but from `GetAssetName`. In a
    // dictionary that both functions fill, the later call decides the picture.
    data["furniture_item_img"] = picture;
    data["furniture_rarity"] = piece->cProgression;
    // The number that reward cards and gifts use for this rarity.
    data["furniture_display_rarity"] = Pieces::GetDisplayRarity(*piece);
    data["furniture_description_text"] = Pieces::GetDescription(*piece);
    // A piece whose equipment isn't in the tech tree counts as not giftable.
    data["is_giftable"] = equipment && PelloryEquipmentExtension::IsGiftable(*equipment);
    data["is_equipped"] = Pieces::IsEquipped(*piece);
    data["equipped_image_address"] = Pieces::GetAttachedEntityAssetName(*piece);
    data["equipped_name_text"] = Pieces::GetAttachedEntityName(*piece);
}

// Compares the piece with a copy that is one step further on `track`, and lists the attributes of
// both. The values about the track itself are written even at its maximum, but the comparison is
// not.
void FurnitureWidgetDataFactory::PopulateUpgradePreview(const DictionaryRef& data,
                                                        const Ref<Piece>& pieceBeforeLastChange,
                                                        const Ref<Piece>& currentPiece, Track track,
                                                        bool enableCountUpAnimation, const std::string& levelCapName) {
    if (!currentPiece)
        return;
    const Piece& piece = *currentPiece;
    const int progression = Pieces::GetTrackProgression(piece, track);
    const bool atMax = Pieces::IsMaxProgression(piece, track);
    const bool raisesLevel = track == Track::A;
    const bool raisesTier = track == Track::B;
    const bool showsNextTier = raisesTier && !atMax;
    data["current_progression"] = progression;
    // Empty at the maximum, as there is no next step to name. Otherwise, a piece at 3 shows "4".
    data["next_progression"] = atMax ? "" : ToText(progression + 1);
    data["is_max_progress"] = atMax;
    // The next three keys have the word "tier" in their names, but are about whichever track the button raises.
    data["tier_cap"] = Pieces::GetMaxProgression(piece, track);
    data["enable_tierup_available"] = true;
    data["actionable_value_tierup"] = Pieces::CanUpgradeTrack(piece, track);
    // True if the level can still rise, but only after a higher tier. With a maximum of 50 and a
    // tier that allows 20, a piece at level 20 needs a tier (20 <= 20), while one at level 19
    // doesn't. For the tier track it is false.
    data["needs_tier"] = !atMax && raisesLevel &&
                         Pieces::GetMaxUngatedProgression(piece, track, /*gatingTrack=*/Track::B) <= progression;
    data["enable_requirements"] = showsNextTier;
    // `PopulateUpgradeCosts` sets the costs.
    data["enable_costs"] = false;
    data["navigation_link_params"] =
        GetNavigationLinkParams(/*entityType=*/{}, /*entityId=*/{}, /*slotId=*/{}, &piece, track);
    // There is no step to compare with from here on. `attributes` and `requirements` keep what the
    // dictionary already had, so a caller that reuses it must clear the attributes itself;
    // `enable_requirements` is already false.
    if (atMax)
        return;

    // The step is taken on a copy, so the player's piece keeps its progression while the preview
    // is shown.
    const Ref<Piece> improvedPiece = Pieces::CopyWithOffset(piece, track, /*progressionOffset=*/1);
    // After an upgrade, the current values count up from those of `pieceBeforeLastChange`.
    const ListRef attributes = AttributeWidgetDataFactory::PopulateAttributeList(
        Pieces::GetCombinedEquipmentAttributes(piece), Pieces::GetCombinedEquipmentAttributes(*improvedPiece),
        pieceBeforeLastChange ? std::optional(Pieces::GetCombinedEquipmentAttributes(*pieceBeforeLastChange))
                              : std::nullopt,
        enableCountUpAnimation);
    // Stays empty when the level is raised, but is still written below, which replaces the cells
    // of an earlier call.
    const ListRef requirements;
    if (showsNextTier) {
        // Puts the level cap above the real attributes. If the current tier allows level 20 and
        // the next one 30, the row compares 20 with 30.
        attributes.Insert(0, PopulateLevelCapAttribute(piece, *improvedPiece, Track::A, Track::B, levelCapName));
        requirements.Add(NextTierRequirementCell(piece));
    }
    data["attributes"] = attributes;
    data["requirements"] = requirements;
}

// Returns a row with the highest value of `track` that `gatingTrack` allows, now and at the next tier.
DictionaryRef FurnitureWidgetDataFactory::PopulateLevelCapAttribute(const Piece& piece, const Piece& nextTierPiece,
                                                                    Track track, Track gatingTrack,
                                                                    const std::string& name) {
    // The cap isn't one of the equipment's attributes, so an attribute with its own style is made
    // up for it. The row can then be built by the same factory as the others.
    const auto attribute = New<AttributeView>();
    const auto style = New<AttributeRenderOptions>();
    style->name = name;
    style->displayRule = AttributeDisplayRule::DisplayInt;
    attribute->style = style;
    // Attribute values are passed as floats. `DisplayInt` above lets the cap appear as a whole
    // number all the same.
    const auto capOf = [=](const Piece& cappedPiece) {
        return static_cast<float>(Pieces::GetMaxUngatedProgression(cappedPiece, track, gatingTrack));
    };
    return AttributeWidgetDataFactory::PopulateAttributeItem(*attribute, capOf(piece), capOf(nextTierPiece));
}

void FurnitureWidgetDataFactory::PopulateUpgradeCosts(const DictionaryRef& data, const Piece& piece, Track track) {
    // At the maximum, nothing is written: `enable_costs` stays false, and
    // `actionable_value_tierup` stays as `PopulateUpgradePreview` has set them.
    if (Pieces::IsMaxProgression(piece, track))
        return;
    // A step without a known cost is treated like one with an empty list, so `enable_costs`
    // becomes false below.
    const auto upgradeCost = Pieces::GetUpgradeCost(piece, track).value_or(std::vector<Ref<Reward>>());
    const ListRef costs = RewardDetailWidgetDataFactory::PopulateCosts(/*dataList=*/ListRef(), upgradeCost,
                                                                       /*shouldRemoveHiddenRewards=*/false);
    // Despite its name, this key is about whichever track the button raises.
    data["actionable_value_tierup"] = Pieces::CanUpgradeTrack(piece, track);
    data["costs"] = costs;
    data["enable_costs"] = !costs.IsEmpty();
}

void FurnitureWidgetDataFactory::PopulateRecycling(const DictionaryRef& data, const Piece& piece) {
    const auto rewards = Pieces::GetSellRewardDescriptions(piece);
    data["has_rewards"] = !rewards.empty();
    data["reward_grid"] = RewardDescriptionGridChildPopulator::PopulateWidgetData(rewards);
    // Built from the id of the equipment and not of the instance, so two pieces of the same
    // equipment share one trigger name.
    data["ui_trigger_name_recycle"] = Format("Pellory_TabPageWidget_Furniture_Recycle-{0}", piece.equipmentId);
}

std::string FurnitureWidgetDataFactory::GetSafeAttributeIcon(const Piece& piece) {
    const std::string icon = Pieces::GetAttributeIcon(piece);
    // Replaces an empty name by the asset for an empty icon, so that the cell gets a name in
    // either case.
    return icon.empty() ? AttributeWidgetDataFactory::EMPTY_ICON_ASSET : icon;
}

bool FurnitureWidgetDataFactory::IsEligibleToEquip(EntityType entityType, int entityId, const std::string& slotId,
                                                   const Piece& piece) {
    // All three parts are needed. A hero's type and id with an empty `slotId` don't make a slot,
    // so the function returns true without asking about the piece.
    const bool hasSlot =
        entityType != EntityType::Unknown && entityId != EquipmentService::UNKNOWN_ENTITY_ID && !slotId.empty();
    return !hasSlot || Pieces::IsEligibleToEquip(piece, entityType, entityId, slotId);
}

// Leaves out the parameters that the caller doesn't pass. `PopulateEquipmentInstanceBase` passes
// the entity's type and id but no slot; `PopulateUpgradePreview` passes none of the three, but the
// track. For equipment 12 at level 5 on track A, the latter gives `equipment_id` "12", `level` "5"
// and `progression_type` "A".
DictionaryRef FurnitureWidgetDataFactory::GetNavigationLinkParams(std::optional<EntityType> entityType,
                                                                  std::optional<int> entityId,
                                                                  const std::optional<std::string>& slotId,
                                                                  const Piece* piece, std::optional<Track> track) {
    const DictionaryRef params;
    // Uses the type's name, such as "Hero", like the links of furniture slots. `Value(*entityType)` would be a number.
    if (entityType)
        params["entity_type"] = EnumName(*entityType);
    if (entityId)
        params["entity_id"] = *entityId;
    if (slotId)
        params["slot_id"] = *slotId;
    // A link that lacks a parameter fits all its values, so an empty slot needs these two as empty texts.
    params["equipment_id"] = piece ? ToText(piece->equipmentId) : "";
    // The piece's current level, even if the link is about another track. It is a text, like the
    // id above, so that a missing piece can be expressed as an empty one.
    params["level"] = piece ? ToText(piece->aProgression) : "";
    if (track)
        params["progression_type"] = EnumName(*track);
    return params;
}

} // namespace Pellory

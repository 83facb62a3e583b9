/*
 * Evaluates prerequisites on how far the player's furniture has advanced, and finds a view to open
 * when one isn't met. The table `allGroups` is the common source: each entry becomes a factory,
 * and its name is also given to the driver that watches the player's pieces. A factory finds the
 * most advanced piece for an equipment id or a slot, and uses its progression as the value. The
 * same search also helps to choose the view for an unmet prerequisite.
 */
#include "game/equipment/ui/equipment_prerequisites.h"

#include "game/common/pellory_view_constants.h"
#include "game/common/ui/widgets/callback_populator.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/ui/furniture_detail_dialog_populator.h"
#include "game/equipment/ui/furniture_slot_inventory_popup_populator.h"
#include "game/equipment/ui/furniture_slot_preview_popup_populator.h"
#include "game/heroes/model/hero_service.h"
#include "game/home/records/land_detail.h"
#include "game/home/ui/ui_home_service.h"
#include "observation/prerequisites/prerequisite_service.h"

namespace Pellory {
namespace {

using enum EquipmentPrerequisiteGroup::Scope;
using Track = EquipmentProgressionType;

// In the name formats, {0} is the operand and {1} the name of the equipment or slot group: "Tier
// {0} {1}" with 3 and "Sofa" gives "Tier 3 Sofa". Registration and the driver both loop over this
// table, so a new entry reaches both.
constexpr EquipmentPrerequisiteGroup allGroups[] = {
    {"max_equipment_progression_a", EquipmentId, Track::A, "Lv {0} {1}", "max equipment level"},
    {"max_equipment_progression_b", EquipmentId, Track::B, "Tier {0} {1}", "max equipment tier"},
    {"max_equipment_progression_a_for_slot", MadeForSlot, Track::A, "Lv {0} Furniture: {1}",
     "max equipment level for slot"},
    {"max_equipment_progression_b_for_slot", MadeForSlot, Track::B, "Tier {0} {1}", "max equipment tier for slot"},
    {"max_equipped_equipment_progression_a_for_slot", WornInSlot, Track::A, "Equipped Level {0} {1}",
     "max equipped equipment level for slot"},
    {"max_equipped_equipment_progression_b_for_slot", WornInSlot, Track::B, "Equipped Tier {0} {1}",
     "max equipped equipment tier for slot"},
};

std::vector<std::string> GroupNames() {
    std::vector<std::string> names;
    for (const EquipmentPrerequisiteGroup& group : allGroups)
        names.emplace_back(group.name);
    return names;
}

// The scope decides how a leaf names its target: by a numeric equipment id or by a slot id string.
// Any scope other than `EquipmentId` gets the slot factory, so a new kind of scope needs its own
// branch here.
Ref<AbstractPrerequisiteGroupFactory> FactoryOf(const EquipmentPrerequisiteGroup& group) {
    if (group.scope == EquipmentId)
        return New<MaxEquipmentProgressionPrerequisiteGroupFactory>(group);
    return New<MaxEquipmentProgressionForSlotPrerequisiteGroupFactory>(group);
}

// Having no piece counts as progression 0, so callers can pass the result of a search without
// checking it for null.
int ProgressionOf(const Ref<UserEquipmentInstance>& piece, Track track) {
    return piece ? UserEquipmentInstanceExtension::GetTrackProgression(*piece, track) : 0;
}

/// Returns the parameters for opening the detail view of the piece. Null if the tables lack this kind of furniture.
std::optional<ListRef> DetailViewParams(const UserEquipmentInstance& piece) {
    if (!PelloryEquipmentExtension::Find(piece.equipmentId))
        return std::nullopt;
    return ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewFurnitureDetailDialog,
                                                FurnitureDetailDialogPopulator::BuildArgs(piece));
}

ListRef SlotPreviewViewParams(EntityType entityType, int entityId, const std::string& slotId) {
    return ViewLayerPairExtension::ToViewParams(
        PelloryViewConstants::Instance().viewFurnitureSlotPreviewPopup,
        FurnitureSlotPreviewPopupPopulator::BuildArgs(entityType, entityId, slotId, {.movesHomeCamera = true}));
}

/// Leads to the piece in the slot or, if the slot is empty, to the list of furniture for it.
ListRef RoomSlotViewParams(int landId, const std::string& slotId) {
    if (EquipmentStore::Instance().GetEquipmentInSlot(EntityType::Land, landId, slotId))
        return SlotPreviewViewParams(EntityType::Land, landId, slotId);
    return ViewLayerPairExtension::ToViewParams(
        PelloryViewConstants::Instance().viewFurnitureSlotInventoryPopup,
        FurnitureSlotInventoryPopupPopulator::BuildArgs(EntityType::Land, landId, slotId, /*onEquipped=*/{},
                                                        /*onPurchased=*/{},
                                                        /*movesHomeCamera=*/true));
}

/// Returns the first land whose room has this slot, or null. The tables contain groups of slots, and each room has the
/// slots of one group. If several groups contain the slot, only the first one counts.
std::optional<int> LandOfSlot(const std::string& slotId) {
    const AccessibleTechTree& tables = TechTreeStore::Tables();
    for (const auto& [groupId, slots] : tables.equipmentSlotGroups) {
        if (!slots.Contains(slotId))
            continue;
        for (const auto& [landId, land] : tables.landEquipmentSlotGroups) {
            if (land && land->equipmentSlotGroupId == groupId)
                return landId;
        }
        // Reached if no land uses the group that contains the slot. Later groups aren't tried, and
        // the null result makes the caller go on as for a slot that isn't in a room.
        break;
    }
    return std::nullopt;
}

std::optional<ListRef> SlotOrDetailViewParams(const UserEquipmentInstance& piece) {
    // It takes all three values to name the slot that a piece occupies. If one is missing, the
    // piece's own detail view is the target.
    if (!piece.attachedEntityType || !piece.attachedEntityId || piece.attachedSlotId.empty())
        return DetailViewParams(piece);
    // The piece stores a 64-bit id, but the view takes an `int`, so hero types and land ids must
    // fit into 32 bits.
    return SlotPreviewViewParams(*piece.attachedEntityType, static_cast<int>(*piece.attachedEntityId),
                                 piece.attachedSlotId);
}

} // namespace

std::string MaxEquipmentProgressionPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    // The check must precede the access to `prerequisiteId`, which is optional.
    if (!leaf.HasIdAndOperand())
        return {};
    const Ref<Equipment> equipment = PelloryEquipmentExtension::Find(*leaf.prerequisiteId);
    // If the tables lack the equipment, the text still shows the operand, but nothing after it.
    return Format(group.leafNameFormat, leaf.operand, equipment ? equipment->name : "");
}

int64_t MaxEquipmentProgressionPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    return leaf.HasIdAndOperand() ? HighestProgressionOf(*leaf.prerequisiteId) : 0;
}

std::string
MaxEquipmentProgressionPrerequisiteGroupFactory::GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const {
    const auto equipment = leaf.HasIdAndOperand() ? PelloryEquipmentExtension::Find(*leaf.prerequisiteId) : nullptr;
    return equipment ? equipment->baseStyleId : "";
}

PrerequisiteEvalResult
MaxEquipmentProgressionPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    // Uses the same function as `GetPrerequisiteValue`, so that the displayed value and the result
    // of the evaluation agree. Change both together.
    return rule.EvalById([&](int equipmentId) { return HighestProgressionOf(equipmentId); });
}

// Leads to the player's best piece of this equipment. Returns null if they have none.
std::optional<ListRef> MaxEquipmentProgressionPrerequisiteGroupFactory::GetPrerequisiteNotMetActionParams(
    const BasicPrerequisite& leaf) const {
    if (!leaf.HasIdAndOperand())
        return std::nullopt;
    // The best piece depends on the group's track. If the player has one piece with level 30 and
    // tier 1 and another with level 10 and tier 3, the level group leads to the first and the tier
    // group to the second.
    const Ref<UserEquipmentInstance> piece =
        EquipmentService::GetInstanceOfEquipmentWithHighestProgression(*leaf.prerequisiteId, group.progressionType);
    return piece ? DetailViewParams(*piece) : std::nullopt;
}

int MaxEquipmentProgressionPrerequisiteGroupFactory::HighestProgressionOf(int equipmentId) const {
    const Track track = group.progressionType;
    // The track that selects the piece must also be the one that is read. Otherwise, the number
    // wouldn't be the highest progression on either track.
    return ProgressionOf(EquipmentService::GetInstanceOfEquipmentWithHighestProgression(equipmentId, track), track);
}

std::string
MaxEquipmentProgressionForSlotPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    if (!leaf.HasIdStringAndOperand())
        return {};
    const Ref<EquipmentSlotItemView> slot = EquipmentUtils::GetSlotItemViewForSlotId(leaf.prerequisiteIdString);
    // Takes the name of the slot's group, not `slotDisplayName`. A missing slot, style or group
    // name all end in the same fallback text.
    const std::optional<std::string> name = slot && slot->style ? slot->style->slotGroupDisplayName : std::nullopt;
    return Format(group.leafNameFormat, leaf.operand, name.value_or("unknown slot"));
}

int64_t
MaxEquipmentProgressionForSlotPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    return leaf.HasIdStringAndOperand() ? HighestProgressionOf(leaf.prerequisiteIdString) : 0;
}

PrerequisiteEvalResult
MaxEquipmentProgressionForSlotPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    return rule.EvalByIdString([&](const std::string& slotId) { return HighestProgressionOf(slotId); });
}

// Tries the targets in a fixed order: the room with the slot, the player's best piece for it, a
// posted hero, and finally a floor of the home. Thus a complete leaf leads somewhere even if the
// player has no suitable furniture.
std::optional<ListRef> MaxEquipmentProgressionForSlotPrerequisiteGroupFactory::GetPrerequisiteNotMetActionParams(
    const BasicPrerequisite& leaf) const {
    if (!leaf.HasIdStringAndOperand())
        return std::nullopt;
    const std::string& slotId = leaf.prerequisiteIdString;
    // A room's slot id is enough to find its land. A hero's slot id doesn't say which hero is
    // meant, so the steps below take the hero from a piece or choose one.
    if (const std::optional<int> landId = LandOfSlot(slotId))
        return RoomSlotViewParams(*landId, slotId);
    // With `WornInSlot`, this piece occupies the slot. With `MadeForSlot`, it may be unequipped,
    // and then its detail view opens.
    if (const Ref<UserEquipmentInstance> piece = GetEquipmentWithHighestProgression(slotId))
        return SlotOrDetailViewParams(*piece);
    // If none of the player's pieces counts for the slot yet, this leads to the posted hero with the most influence.
    if (const int heroType = HeroService::GetPostedHeroTypeWithMostInfluence(); heroType >= 0)
        return SlotPreviewViewParams(EntityType::Hero, heroType, slotId);
    // Otherwise, leads to a floor with heroes' rooms. The caller can only open a view, so this view runs the function
    // and closes at once.
    return CallbackPopulator::GetViewParams([] { UIHomeService::GoToRazezeLayer(); });
}

// Returns the slot for which the piece counts, or null if there is none. This is the only place
// where the two slot scopes differ: one goes by where the piece is now, the other by the slot that
// its equipment requires, even if the piece is unequipped.
std::optional<std::string>
MaxEquipmentProgressionForSlotPrerequisiteGroupFactory::GetSlotFromEquipment(const UserEquipmentInstance& piece) const {
    // Unequipped pieces have an empty slot id. Turning it into null keeps them from matching any
    // requested id.
    if (group.scope == WornInSlot)
        return piece.attachedSlotId.empty() ? std::nullopt : std::optional(piece.attachedSlotId);
    const Ref<Equipment> equipment = UserEquipmentInstanceExtension::GetEquipmentTechTree(piece);
    return equipment ? equipment->equipability->requiredSlotId : std::nullopt;
}

Ref<UserEquipmentInstance> MaxEquipmentProgressionForSlotPrerequisiteGroupFactory::GetEquipmentWithHighestProgression(
    const std::string& slotId) const {
    std::vector<Ref<UserEquipmentInstance>> pieces = EquipmentStore::Instance().userEquipmentInstances.Values();
    // A null slot is unequal to every string, so this also removes the pieces that count for no
    // slot. Only the local list shrinks, not the store.
    std::erase_if(pieces, [&](const auto& piece) { return GetSlotFromEquipment(*piece) != slotId; });
    return EquipmentService::GetMostAdvanced(pieces, group.progressionType);
}

int MaxEquipmentProgressionForSlotPrerequisiteGroupFactory::HighestProgressionOf(const std::string& slotId) const {
    return ProgressionOf(GetEquipmentWithHighestProgression(slotId), group.progressionType);
}

// These names must equal those used in `RegisterEquipmentPrerequisiteGroups`, which is why both
// come from `allGroups`.
EquipmentPrerequisiteDriver::EquipmentPrerequisiteDriver(EquipmentStore& store)
    : AbstractPrerequisiteDriver(store, GroupNames()) {}

void EquipmentPrerequisiteDriver::Setup() {
    // Progressions and attached slots are both read from the pieces in this collection, so the
    // values of all groups depend on it.
    Watch(observedStore->userEquipmentInstances);
}

void RegisterEquipmentPrerequisiteGroups() {
    // `allGroups` exists for the whole run of the program, so the groups passed to the factories
    // stay valid.
    for (const EquipmentPrerequisiteGroup& group : allGroups)
        PrerequisiteService::RegisterPrerequisiteGroupFactory(group.name, FactoryOf(group));
}

} // namespace Pellory

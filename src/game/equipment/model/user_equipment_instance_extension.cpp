/*
 * Answers questions about one piece of furniture by joining the piece's own fields with records
 * from the tables: how it is named and drawn, how it ranks in a list, and who uses it. Names,
 * looks and sorting go through the lookup that accepts inactive records, while the check whether a
 * piece fits a slot needs an active one. The user of a piece is looked up in the hero or city
 * store at each call, as no result is kept here. The passed piece is never changed: previews of
 * other progress values are built on copies.
 */
#include "game/equipment/model/user_equipment_instance_extension.h"

#include "foundation/logging/logging.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/equipment_style.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/user_hero.h"
#include "game/home/model/city_store.h"
#include "game/home/model/user_land_state_extension.h"
#include "runtime/sort.h"

namespace Pellory {

// Treats an inactive record like a missing one, and logs the same error for both. Code that only
// shows the piece should call `GetEquipmentEvenIfInactive` instead.
Ref<Equipment> UserEquipmentInstanceExtension::GetEquipmentTechTree(const Piece& piece) {
    const Ref<Equipment> equipment = PelloryEquipmentExtension::Find(piece.equipmentId);
    if (IsActiveRow(equipment))
        return equipment;
    Logging::LogError("Missing Equipment: {0}", piece.equipmentId);
    return nullptr;
}

Ref<Equipment> UserEquipmentInstanceExtension::GetEquipmentEvenIfInactive(const Piece& piece) {
    const Ref<Equipment> equipment = PelloryEquipmentExtension::Find(piece.equipmentId);
    // If the tables lack the equipment, `GetEquipmentTechTree` logs this and returns null.
    return equipment ? equipment : GetEquipmentTechTree(piece);
}

Ref<PelloryEquipmentStyle> UserEquipmentInstanceExtension::GetStyle(const Piece& piece) {
    // The piece's own style wins over the one from its equipment. The equipment is looked up only
    // if there is no override, so a piece with an override can be drawn even if its equipment
    // record is missing.
    std::string styleId = piece.styleIdOverride;
    if (styleId.empty()) {
        const Ref<Equipment> equipment = GetEquipmentEvenIfInactive(piece);
        styleId = equipment ? equipment->baseStyleId : "";
    }
    const Ref<PelloryEquipmentStyle> style = TechTreeStore::Tables().equipmentStyles[styleId];
    if (IsActiveRow(style))
        return style;
    Logging::LogError("Missing PelloryEquipmentStyle: {0}", styleId);
    return nullptr;
}

// A missing record and an empty name both give the placeholder with the equipment id, but only the
// missing record is logged.
std::string UserEquipmentInstanceExtension::GetName(const Piece& piece) {
    const Ref<Equipment> equipment = GetEquipmentEvenIfInactive(piece);
    return equipment && !equipment->name.empty() ? equipment->name : Format("Missing name {0}", piece.equipmentId);
}

std::string UserEquipmentInstanceExtension::GetDescription(const Piece& piece) {
    const Ref<Equipment> equipment = GetEquipmentEvenIfInactive(piece);
    return equipment && !equipment->description.empty() ? equipment->description
                                                        : Format("Missing description {0}", piece.equipmentId);
}

// Falls back to the default picture if the style is missing or inactive, has no inner style, or
// has an empty asset name. `GetStyle` has logged the first two cases, and the others pass
// silently.
std::string UserEquipmentInstanceExtension::GetAssetName(const Piece& piece) {
    const Ref<PelloryEquipmentStyle> style = GetStyle(piece);
    return style && style->style && !style->style->assetName.empty() ? style->style->assetName
                                                                     : DEFAULT_EQUIPMENT_ASSET;
}

// The values must be passed in the order A, B, C. The attribute code uses the result to select
// rows of curves, so a swapped pair would give wrong attribute values.
int UserEquipmentInstanceExtension::GetTrackProgression(const Piece& piece, Track track) {
    return SelectByTrack(track, piece.aProgression, piece.bProgression, piece.cProgression);
}

int UserEquipmentInstanceExtension::GetCurrentLevel(const Piece& piece) {
    return piece.aProgression;
}

// Counts from the start of the track and not from the last level: `CopyWithOffset` fills the same
// field with the total from `GetXpRequired`.
int64_t UserEquipmentInstanceExtension::GetCumulativeLevelXp(const Piece& piece) {
    return piece.aXP;
}

int UserEquipmentInstanceExtension::GetDisplayRarity(const Piece& piece) {
    return PelloryEquipmentExtension::ToDisplayRarity(piece.cProgression);
}

int UserEquipmentInstanceExtension::CompareEquipment(const Piece& first, const Piece& second) {
    // The tuple is compared from left to right, so a later value matters only if all earlier ones
    // are equal. An equipped piece with `cProgression` 1 thus comes before an unequipped one with
    // 5.
    const auto merit = [](const Piece& piece) {
        return std::tuple(IsEquipped(piece), piece.cProgression, piece.bProgression, piece.aProgression);
    };
    const auto sortOrder = [](const Piece& piece) {
        const Ref<Equipment> equipment = GetEquipmentEvenIfInactive(piece);
        // A piece without a record comes last among those of equal merit.
        return equipment ? equipment->sortOrder : std::numeric_limits<int>::max();
    };
    // The arguments are swapped, so that the highest values come first.
    const int byMerit = Compare(merit(second), merit(first));
    // The result is 0 for two pieces with equal merit and sort order, even if they are different
    // pieces.
    return byMerit != 0 ? byMerit : Compare(sortOrder(first), sortOrder(second));
}

bool UserEquipmentInstanceExtension::IsEquipped(const Piece& piece) {
    return piece.attachedEntityType && piece.attachedEntityId && !piece.attachedSlotId.empty();
}

// All three values must match, so a piece in another slot of the same hero or room doesn't count.
bool UserEquipmentInstanceExtension::IsEquippedTo(const Piece& piece, EntityType entityType, int64_t entityId,
                                                  std::string_view slotId) {
    return piece.attachedEntityType == entityType && piece.attachedEntityId == entityId &&
           piece.attachedSlotId == slotId;
}

bool UserEquipmentInstanceExtension::IsEquipable(const Piece& piece, EntityType entityType, std::string_view slotId) {
    const Ref<Equipment> equipment = GetEquipmentTechTree(piece);
    return equipment && PelloryEquipmentExtension::IsEquipable(*equipment, entityType, slotId);
}

// Passes on only the three progress values and not the equipment, so true doesn't mean that the
// piece fits the slot. `IsEquipable` checks that.
bool UserEquipmentInstanceExtension::IsEligibleToEquip(const Piece& piece, EntityType entityType, int entityId,
                                                       const std::string& slotId) {
    return PelloryEquipmentExtension::IsEligibleToEquip(entityType, entityId, slotId, piece.aProgression,
                                                        piece.bProgression, piece.cProgression);
}

int UserEquipmentInstanceExtension::GetMinEquippingEntityLevel(const Piece& piece, EntityType entityType, int entityId,
                                                               const std::string& slotId) {
    const Ref<EquipmentSlotItemView> slot = EquipmentUtils::GetEquipmentSlotItem(entityType, entityId, slotId);
    if (!slot)
        return EquipmentSlotItemViewExtension::UNREACHABLE_LEVEL;
    return EquipmentSlotItemViewExtension::GetMinEquippingEntityLevel(*slot, piece.aProgression, piece.bProgression,
                                                                      piece.cProgression);
}

// Needs only the type and the id, while `IsEquipped` also needs a slot. An unattached piece gives
// null without an error, but an entity that can't be found is logged. Callers must cast the result
// to learn whether it is a hero or a room.
Ref<Object> UserEquipmentInstanceExtension::GetAttachedEntity(const Piece& piece) {
    if (!piece.attachedEntityType || !piece.attachedEntityId)
        return nullptr;
    const int64_t id = *piece.attachedEntityId;
    switch (*piece.attachedEntityType) {
    case EntityType::Land:
        if (const Ref<UserLandState> land = CityStore::Instance().userLands.Get(id))
            return land;
        Logging::LogError("Cannot find UserLandState for land id: {0}", id);
        return nullptr;
    case EntityType::Hero:
        // Doesn't use `HeroStoreUtils::GetHiredHeroes`, because it lacks a hero who has just arrived in the same answer
        // as the furniture.
        if (const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(static_cast<int>(id)); hero && hero->active)
            return hero;
        Logging::LogError("Cannot find owned UserHero for hero type: {0}", id);
        return nullptr;
    default:
        Logging::LogError("Missing GetAttachedEntity implementation for entity type: {0}", piece.attachedEntityType);
        return nullptr;
    }
}

std::string UserEquipmentInstanceExtension::GetAttachedEntityName(const Piece& piece) {
    const Ref<Object> wearer = GetAttachedEntity(piece);
    if (const Ref<UserHero> hero = wearer.As<UserHero>())
        return UserHeroExtension::GetName(*hero);
    const Ref<UserLandState> land = wearer.As<UserLandState>();
    const Ref<Building> building = land ? UserLandStateExtension::GetBuilding(*land) : nullptr;
    return building ? building->name : "";
}

// The picture of a hero comes from the hero's type, and that of a room from the stats of its
// building, whereas `GetAttachedEntityName` reads the building itself. Empty if the record is
// missing.
std::string UserEquipmentInstanceExtension::GetAttachedEntityAssetName(const Piece& piece) {
    const Ref<Object> wearer = GetAttachedEntity(piece);
    if (const Ref<UserHero> hero = wearer.As<UserHero>()) {
        const Ref<Hero> type = UserHeroExtension::GetHeroTechTree(*hero);
        return type ? HeroExtension::GetPinAsset(*type) : "";
    }
    const Ref<UserLandState> land = wearer.As<UserLandState>();
    const Ref<BuildingStats> stats = land ? UserLandStateExtension::GetBuildingStats(*land) : nullptr;
    return stats ? stats->assetName : "";
}

Ref<UserEquipmentInstance> UserEquipmentInstanceExtension::Copy(const Piece& piece) {
    const auto copy = New<Piece>(piece);
    // Must follow the copying, which also takes over the row version of the real piece.
    copy->rowVersion = -1;
    return copy;
}

Ref<UserEquipmentInstance> UserEquipmentInstanceExtension::CopyWithOffset(const Piece& piece, Track track,
                                                                          int progressionOffset) {
    // Selects the member to write, not its value, so that the same assignment below serves each
    // track.
    const auto experienceField = SelectByTrack(track, &Piece::aXP, &Piece::bXP, &Piece::cXP);
    const bool isKnownTrack = experienceField != nullptr;
    // Without this return, `GetProgressionPreview` would treat an unknown track as C and change
    // `cProgression`.
    if (!isKnownTrack)
        return Copy(piece);
    // With `bProgression` 3 and an offset of 2 on track B, the copy gets `bProgression` 5.
    // `GetXpRequired` must then be given the copy, because it reads the track's current value: the
    // original would yield the experience for 3. Only `bXP` is replaced, and the experience of the
    // other tracks stays. The sum isn't limited to the track's maximum here.
    const Ref<Piece> copy = GetProgressionPreview(piece, track, GetTrackProgression(piece, track) + progressionOffset);
    // The copy has only just reached the new value, so it has no more experience than this takes.
    const int64_t xpToReachValue = GetXpRequired(*copy, track);
    (*copy).*experienceField = xpToReachValue;
    return copy;
}

// Writes the value as given, without checking it against the tables. Use `CopyWithOffset` if the
// experience must match the new value.
Ref<UserEquipmentInstance> UserEquipmentInstanceExtension::GetProgressionPreview(const Piece& piece, Track track,
                                                                                 int progression) {
    const Ref<Piece> preview = Copy(piece);
    switch (track) {
    case Track::A: preview->aProgression = progression; break;
    case Track::B: preview->bProgression = progression; break;
    default: preview->cProgression = progression;
    }
    return preview;
}

} // namespace Pellory

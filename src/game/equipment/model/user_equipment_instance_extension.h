#pragma once

#include "game/equipment/records/equipment_types.h"
#include "game/research/records/attribute_source.h"

namespace Pellory {

struct Equipment;
struct PelloryEquipmentStyle;
struct Reward;
struct RewardDescription;
struct UserEquipmentAttributeUnlock;
struct UserEquipmentInstance;

/// Values by attribute name: under true the global ones, and under false the wearer's own.
using EquipmentAttributes = Dictionary<bool, Dictionary<std::string, int64_t>>;

/// What follows from an owned piece. One whose kind is missing or has been withdrawn is at its maximum, fits nowhere
/// and has no attributes.
class UserEquipmentInstanceExtension {
public:
    using Piece = UserEquipmentInstance;
    using Track = EquipmentProgressionType;
    /// By attribute unlock id.
    using Unlocks = Dictionary<int64_t, Ref<UserEquipmentAttributeUnlock>>;

    static constexpr const char* DEFAULT_EQUIPMENT_ASSET = "UI/Images/Furniture/furniture_standin";

    /// Null, and logged, unless it exists and is active.
    static Ref<Equipment> GetEquipmentTechTree(const Piece& piece);
    /// The same for what its owner sees of it and gets for it, also once it has been withdrawn.
    static Ref<Equipment> GetKind(const Piece& piece);
    /// Null unless it exists and is active.
    static Ref<PelloryEquipmentStyle> GetStyle(const Piece& piece);
    static std::string GetName(const Piece& piece);
    static std::string GetDescription(const Piece& piece);
    static std::string GetAssetName(const Piece& piece);

    static int GetTrackProgression(const Piece& piece, Track track);
    static int GetCurrentLevel(const Piece& piece);
    static int64_t GetCumulativeLevelXp(const Piece& piece);
    static int GetDisplayRarity(const Piece& piece);
    /// Worn pieces first, then the rarest, then by tier, level and catalogue order.
    static int CompareEquipment(const Piece& first, const Piece& second);

    static bool IsEquipped(const Piece& piece);
    static bool IsEquippedTo(const Piece& piece, EntityType entityType, int64_t entityId, std::string_view slotId);
    /// Whether it is made for that slot.
    static bool IsEquipable(const Piece& piece, EntityType entityType, std::string_view slotId);
    /// Whether the wearer's level is high enough.
    static bool IsEligibleToEquip(const Piece& piece, EntityType entityType, int entityId, const std::string& slotId);
    /// The greatest `int` when the entity has no such slot.
    static int GetMinEquippingEntityLevel(const Piece& piece, EntityType entityType, int entityId,
                                          const std::string& slotId);
    /// A `UserHero`, a `UserLandState` or null.
    static Ref<Object> GetAttachedEntity(const Piece& piece);
    static std::string GetAttachedEntityName(const Piece& piece);
    static std::string GetAttachedEntityAssetName(const Piece& piece);

    /// Its row version is -1, so that it never replaces the real piece.
    static Ref<Piece> Copy(const Piece& piece);
    /// A copy with one track raised, and the experience that the new value requires.
    static Ref<Piece> CopyWithOffset(const Piece& piece, Track track, int offset);
    /// A copy with one track set to `value` and its experience unchanged.
    static Ref<Piece> GetProgressionPreview(const Piece& piece, Track track, int value);

    /// The total at which the track reached its present value.
    static int64_t GetXpRequired(const Piece& piece, Track track);
    static int64_t GetXpTowardsNextLevel(const Piece& piece);
    /// The span from this level to the next, and what is left of it; nothing at the last level.
    static std::optional<int64_t> GetRequiredXpProgress(const Piece& piece);
    static std::optional<int64_t> GetNextLevelNeededXp(const Piece& piece);

    static bool IsMaxProgression(const Piece& piece, Track track);
    /// At its maximum, or held back by a track.
    static bool IsProgressionGated(const Piece& piece, Track track);
    /// The first track that is too low for the next step of `track`.
    static std::optional<Track> GetGatingTrack(const Piece& piece, Track track);
    static int GetMaxProgression(const Piece& piece, Track track);
    /// How far `track` can go while `gatingTrack` stays as it is.
    static int GetMaxUngatedProgression(const Piece& piece, Track track, Track gatingTrack);
    /// Empty when the step is free; nothing at the maximum, or when the tables lack the price.
    static std::optional<std::vector<Ref<Reward>>> GetUpgradeCost(const Piece& piece, Track track);
    static bool CanUpgrade(const Piece& piece);
    static bool CanUpgradeTrack(const Piece& piece, Track track, bool ignoreCost = false);
    /// Leaves `reason` alone on success, and for an inactive piece.
    static bool CanUpgradeTrackWithReason(const Piece& piece, Track track, std::string& reason,
                                          bool ignoreCost = false);
    static std::vector<Ref<RewardDescription>> GetSellRewardDescriptions(const Piece& piece);

    /// `aggregate` with the piece's values added. The injected unlocks replace those that it has drawn.
    static EquipmentAttributes GetEquipmentAttributes(const Piece& piece, EquipmentAttributes aggregate = {},
                                                      const Unlocks& injected = {});
    /// The same with global and own values together, and only the positive ones.
    static AttributeValues GetCombinedEquipmentAttributes(const Piece& piece, AttributeValues aggregate = {},
                                                          const Unlocks& injected = {});
    /// To inject into a query. The sources' id is the equipment id.
    static AttributeSources GetUserEquipmentAttributes(const Piece& piece);
    static std::string GetAttributeIcon(const Piece& piece);
};

} // namespace Pellory

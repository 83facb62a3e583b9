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

/// Maps attribute names to values. The key true is for attributes that affect the player as a whole, and false for
/// those that affect only the hero or room with the piece.
using EquipmentAttributes = Dictionary<bool, Dictionary<std::string, int64_t>>;

/// Values derived from one piece of the player's furniture. If the tables lack the record of its equipment, or if the
/// record is inactive, the piece can't be improved, fits no slot and has no attributes.
class UserEquipmentInstanceExtension {
public:
    using Piece = UserEquipmentInstance;
    using Track = EquipmentProgressionType;
    /// The random attributes that the server has chosen for a piece. The keys are attribute unlock ids.
    using Unlocks = Dictionary<int64_t, Ref<UserEquipmentAttributeUnlock>>;

    static constexpr const char* DEFAULT_EQUIPMENT_ASSET = "UI/Images/Furniture/furniture_standin";

    /// Returns the record of the piece's equipment. Logs an error and returns null if the tables lack it, or if it is
    /// inactive.
    static Ref<Equipment> GetEquipmentTechTree(const Piece& piece);
    /// Like `GetEquipmentTechTree`, but also returns an inactive record. The player can still look at such furniture
    /// and sell it.
    static Ref<Equipment> GetEquipmentEvenIfInactive(const Piece& piece);
    /// Returns the look of the piece. Logs an error and returns null if the tables lack this style, or if it is
    /// inactive.
    static Ref<PelloryEquipmentStyle> GetStyle(const Piece& piece);
    static std::string GetName(const Piece& piece);
    static std::string GetDescription(const Piece& piece);
    static std::string GetAssetName(const Piece& piece);

    static int GetTrackProgression(const Piece& piece, Track track);
    static int GetCurrentLevel(const Piece& piece);
    static int64_t GetCumulativeLevelXp(const Piece& piece);
    static int GetDisplayRarity(const Piece& piece);
    /// Sorts equipped pieces first, then by rarity, tier and level, the highest first, and then by the sort order in
    /// the tables.
    static int CompareEquipment(const Piece& first, const Piece& second);

    static bool IsEquipped(const Piece& piece);
    static bool IsEquippedTo(const Piece& piece, EntityType entityType, int64_t entityId, std::string_view slotId);
    /// Whether the piece fits this entity type and this slot.
    static bool IsEquipable(const Piece& piece, EntityType entityType, std::string_view slotId);
    /// Whether the level of the hero or room is high enough to use the piece in this slot.
    static bool IsEligibleToEquip(const Piece& piece, EntityType entityType, int entityId, const std::string& slotId);
    /// Returns the level that the hero or room needs to use the piece in this slot. Returns the greatest `int` if there
    /// is no such slot, or if the piece can't be used there at any level.
    static int GetMinEquippingEntityLevel(const Piece& piece, EntityType entityType, int entityId,
                                          const std::string& slotId);
    /// Returns the `UserHero` or the `UserLandState` that uses the piece, or null.
    static Ref<Object> GetAttachedEntity(const Piece& piece);
    static std::string GetAttachedEntityName(const Piece& piece);
    static std::string GetAttachedEntityAssetName(const Piece& piece);

    /// Returns a copy with the row version -1, so that the copy never replaces the real piece in the store.
    static Ref<Piece> Copy(const Piece& piece);
    /// Returns a copy on which `track` is raised by `progressionOffset`. The track's experience is the minimum for the
    /// new value.
    static Ref<Piece> CopyWithOffset(const Piece& piece, Track track, int progressionOffset);
    /// Returns a copy on which `track` has the given value. The track's experience stays the same.
    static Ref<Piece> GetProgressionPreview(const Piece& piece, Track track, int value);

    /// Returns the total experience at which `track` reaches its current value, or 0 if the tables lack it.
    static int64_t GetXpRequired(const Piece& piece, Track track);
    static int64_t GetXpTowardsNextLevel(const Piece& piece);
    /// Returns the experience between the current level and the next one, and `GetNextLevelNeededXp` the part that is
    /// still missing. Both return null at the highest level.
    static std::optional<int64_t> GetRequiredXpProgress(const Piece& piece);
    static std::optional<int64_t> GetNextLevelNeededXp(const Piece& piece);

    static bool IsMaxProgression(const Piece& piece, Track track);
    /// Whether `track` can't be raised now, because it is at its maximum or because some track is too low for the next
    /// step.
    static bool IsProgressionGated(const Piece& piece, Track track);
    /// Returns the first track whose value is too low for the next step of `track`. Null if no track prevents this
    /// step.
    static std::optional<Track> GetGatingTrack(const Piece& piece, Track track);
    static int GetMaxProgression(const Piece& piece, Track track);
    /// Returns the highest value that `track` can reach before `gatingTrack` must be raised. Ignores the limits that
    /// other tracks set.
    static int GetMaxUngatedProgression(const Piece& piece, Track track, Track gatingTrack);
    /// Returns the costs of the next step of `track`. The list is empty if the step is free. Null if `track` is at its
    /// maximum, or if its two-dimensional cost curve lacks a row for the piece's current values.
    static std::optional<std::vector<Ref<Reward>>> GetUpgradeCost(const Piece& piece, Track track);
    static bool CanUpgrade(const Piece& piece);
    static bool CanUpgradeTrack(const Piece& piece, Track track, bool ignoreCost = false);
    /// Whether `track` can be upgraded now. If not, sets `reason` to a text for the player, except if the piece is
    /// inactive.
    static bool CanUpgradeTrackWithReason(const Piece& piece, Track track, std::string& reason,
                                          bool ignoreCost = false);
    static std::vector<Ref<RewardDescription>> GetSellRewardDescriptions(const Piece& piece);

    /// Adds the attributes of the piece to `sumSoFar`, and returns the new sum. The random attributes of the player's
    /// own pieces come from the store. If the piece is another player's gift, pass them in `randomAttributesOfGift`.
    static EquipmentAttributes GetEquipmentAttributes(const Piece& piece, EquipmentAttributes sumSoFar = {},
                                                      const Unlocks& randomAttributesOfGift = {});
    /// Like `GetEquipmentAttributes`, but returns all attributes in one dictionary, whether they affect the whole
    /// player or only the hero or room with the piece. Leaves out values that aren't positive.
    static AttributeValues GetCombinedEquipmentAttributes(const Piece& piece, AttributeValues sumSoFar = {},
                                                          const Unlocks& randomAttributesOfGift = {});
    /// Returns the piece's attributes in the form that the parameter `injected` of `AttributeService::Query` needs. The
    /// id in each key is the equipment id.
    static AttributeSources GetUserEquipmentAttributes(const Piece& piece);
    static std::string GetAttributeIcon(const Piece& piece);
};

} // namespace Pellory

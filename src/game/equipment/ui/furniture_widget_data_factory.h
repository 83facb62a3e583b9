#pragma once

#include "foundation/localization/localized_string.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment_types.h"
#include "runtime/value.h"

namespace Pellory {

struct Equipment;
struct EquipmentProduct;

/// Creates widget data for the kit's furniture cards, and for panels about one piece of furniture. Functions with the
/// parameter `data` write into this dictionary. They do nothing if the piece is a null `Ref`.
class FurnitureWidgetDataFactory {
public:
    using Piece = UserEquipmentInstance;
    using Track = EquipmentProgressionType;
    using Unlocks = UserEquipmentInstanceExtension::Unlocks;
    using PiecesBySlot = EquipmentUtils::PiecesBySlot;

    static constexpr const char* TAB_PAGE_CONTENT_KEY = "tab_page_content";
    static constexpr const char* MAIN_GROUP_ID_KEY = "main_group_id";
    static const LocalizedString DROPDOWN_OPTION_ALL;
    static const LocalizedString LEVEL_CAP_NAME;

    /// Sets the data about who can use this equipment, and in which slot.
    static void PopulateEquipmentCard(const DictionaryRef& data, int64_t equipmentId);
    static void PopulateEmptyEquipmentCard(const DictionaryRef& data);

    /// Sets the data that a cell shows until the data of its piece is available.
    static void PopulateLoadingCell(const DictionaryRef& data);
    /// This and the next two functions set the data of a cell in a grid. `entityType`, `entityId` and `slotId` name the
    /// slot that the player wants to fill. `IsEligibleToEquip` explains how to pass no slot.
    static void PopulateEquipmentInstanceBase(const DictionaryRef& data, const Piece& piece, EntityType entityType,
                                              int entityId, const std::string& slotId);
    static void PopulateEquipmentInstanceForSlot(const DictionaryRef& data, const Piece& piece, EntityType entityType,
                                                 int entityId, const std::string& slotId);
    static void PopulateEquipmentProductForSlot(const DictionaryRef& data, const Ref<EquipmentProduct>& product,
                                                EntityType entityType, int entityId, const std::string& slotId);
    /// Like `PopulateEquipmentInstanceForSlot`, but for places where the player doesn't choose furniture for a slot.
    static void PopulateEquipmentInstance(const DictionaryRef& data, const Piece& piece);
    /// Returns the data of a cell that shows the piece. The cell is for lists in which the player doesn't choose
    /// furniture for a slot, such as the list for recycling. When the player taps the cell, the piece is the first
    /// argument of its callback.
    static DictionaryRef PopulateUserEquipmentInstance(const Ref<Piece>& piece);
    /// Returns a cell for each piece, in the order of `CompareEquipment`. The cells are made by
    /// `PopulateUserEquipmentInstance`.
    static ListRef PopulateSortedPieces(std::vector<Ref<Piece>> pieces);

    /// Sets all data about the piece, by calling the next three functions and `PopulateEquipmentCard`.
    static void PopulateEquipmentInstanceInfo(const DictionaryRef& data, const Ref<Piece>& piece,
                                              const Unlocks& randomAttributesOfGift = {});
    static void PopulateEquipmentAttributes(const DictionaryRef& data, const Ref<Piece>& piece,
                                            const Unlocks& randomAttributesOfGift = {});
    static void PopulateEquipmentProgression(const DictionaryRef& data, const Ref<Piece>& piece);
    static void PopulateEquipmentDisplayData(const DictionaryRef& data, const Ref<Piece>& piece);

    /// Sets the data about the next step of `track`. If `enableCountUpAnimation` is set, the current attributes count
    /// up from those of `pieceBeforeLastChange`, which may be null.
    static void PopulateUpgradePreview(const DictionaryRef& data, const Ref<Piece>& pieceBeforeLastChange,
                                       const Ref<Piece>& currentPiece, Track track, bool enableCountUpAnimation = false,
                                       const std::string& levelCapName = LEVEL_CAP_NAME);
    static DictionaryRef PopulateLevelCapAttribute(const Piece& piece, const Piece& nextTierPiece, Track track,
                                                   Track gatingTrack, const std::string& name = LEVEL_CAP_NAME);
    /// Sets the costs of the next step of `track`. Does nothing if the track is at its maximum.
    static void PopulateUpgradeCosts(const DictionaryRef& data, const Piece& piece, Track track);
    /// Sets the rewards for recycling the piece.
    static void PopulateRecycling(const DictionaryRef& data, const Piece& piece);

    /// Returns a tab for each slot group for which the player has pieces. Only counts pieces of this equipment type
    /// that `filter` accepts. The tabs have the order of `EquipmentListingConfig`.
    static ListRef PopulateSectionedUserEquipmentSlotGroups(const std::string& equipmentType,
                                                            const EquipmentUtils::EquipmentFilter& filter = {});
    /// Returns a tab for each slot name for which the player has pieces. Only counts pieces of this equipment type that
    /// `filter` accepts.
    static ListRef PopulateUserEquipmentSlotGroups(const std::string& equipmentType,
                                                   const EquipmentUtils::EquipmentFilter& filter = {});
    /// Returns a tab with a list of the given pieces, which the player can filter by slot. The next function returns
    /// only the data of the tab's page. Both return null if there are no pieces.
    static std::optional<DictionaryRef> PopulateUserEquipmentWithFilterSlotGroup(const std::string& slotGroupId,
                                                                                 const PiecesBySlot& piecesBySlot);
    static std::optional<DictionaryRef> PopulateUserEquipmentWithFilterDictionary(const std::string& slotGroupId,
                                                                                  const PiecesBySlot& piecesBySlot);

    static std::string GetSafeAttributeIcon(const Piece& piece);
    /// Whether the hero or room can use the piece in the slot. Also returns true if there is no slot: if the entity
    /// type is unknown, the entity's id is -1, or the slot id is empty.
    static bool IsEligibleToEquip(EntityType entityType, int entityId, const std::string& slotId, const Piece& piece);
    /// Returns "navigation_link_params" for the buttons of a piece. They identify a button, so that the game can lead
    /// the player to it. `piece` may be null.
    static DictionaryRef GetNavigationLinkParams(std::optional<EntityType> entityType, std::optional<int> entityId,
                                                 const std::optional<std::string>& slotId, const Piece* piece,
                                                 std::optional<Track> track = {});
};

} // namespace Pellory

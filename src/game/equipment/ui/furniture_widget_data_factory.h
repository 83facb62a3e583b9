#pragma once

#include "foundation/localization/localized_string.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment_types.h"
#include "runtime/value.h"

namespace Pellory {

struct Equipment;
struct EquipmentProduct;

/// The data of the kit's furniture cards and of the panels about one piece. A function that is given `data` sets its
/// own keys there and leaves the others alone. Those that take a `Ref` to a piece do nothing for null.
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

    /// Whom a kind of piece is for, and in which slot.
    static void PopulateEquipmentCard(const ValueDictionary& data, int64_t equipmentId);
    static void PopulateEmptyEquipmentCard(const ValueDictionary& data);

    /// What a cell shows until its piece has been read.
    static void PopulateLoadingCell(const ValueDictionary& data);
    /// The cells of a grid. The slot is the one that the piece is offered for; see `IsEligibleToEquip` for none.
    static void PopulateEquipmentInstanceBase(const ValueDictionary& data, const Piece& piece, EntityType entityType,
                                              int entityId, const std::string& slotId);
    static void PopulateEquipmentInstanceForSlot(const ValueDictionary& data, const Piece& piece, EntityType entityType,
                                                 int entityId, const std::string& slotId);
    static void PopulateEquipmentProductForSlot(const ValueDictionary& data, const Ref<EquipmentProduct>& product,
                                                EntityType entityType, int entityId, const std::string& slotId);
    /// A cell for no slot, whose "furniture_selected_params" hold the piece.
    static ValueDictionary PopulateUserEquipmentInstance(const Ref<Piece>& piece);
    /// Such cells, in the order of `CompareEquipment`.
    static ValueList PopulateSortedPieces(std::vector<Ref<Piece>> pieces);

    /// The three below, and the card.
    static void PopulateEquipmentInstanceInfo(const ValueDictionary& data, const Ref<Piece>& piece,
                                              const Unlocks& injectedUnlocks = {});
    static void PopulateEquipmentAttributes(const ValueDictionary& data, const Ref<Piece>& piece,
                                            const Unlocks& injectedUnlocks = {});
    static void PopulateEquipmentProgression(const ValueDictionary& data, const Ref<Piece>& piece);
    static void PopulateEquipmentDisplayData(const ValueDictionary& data, const Ref<Piece>& piece);

    /// What the next step of a track brings. The attributes count up from those of `oldPiece`, which may be null.
    static void PopulateUpgradePreview(const ValueDictionary& data, const Ref<Piece>& oldPiece,
                                       const Ref<Piece>& newPiece, Track track, bool enableCountUpAnimation = false,
                                       const std::string& levelCapName = LEVEL_CAP_NAME);
    static ValueDictionary PopulateLevelCapAttribute(const Piece& piece, const Piece& nextTierPiece, Track track,
                                                     Track gatingTrack, const std::string& name = LEVEL_CAP_NAME);
    /// What that step costs, unless there is none.
    static void PopulateUpgradeCosts(const ValueDictionary& data, const Piece& piece, Track track);
    /// What recycling the piece pays.
    static void PopulateRecycling(const ValueDictionary& data, const Piece& piece);

    /// A tab for each slot group with listed pieces of that type, in the listing's order.
    static ValueList PopulateSectionedUserEquipmentSlotGroups(const std::string& equipmentType,
                                                              const EquipmentUtils::EquipmentFilter& isListed = {});
    /// A tab for each slot, by its name, with the listed pieces of that type.
    static ValueList PopulateUserEquipmentSlotGroups(const std::string& equipmentType,
                                                     const EquipmentUtils::EquipmentFilter& isListed = {});
    /// One tab of sections, and its page; nothing without a piece.
    static std::optional<ValueDictionary> PopulateUserEquipmentWithFilterSlotGroup(const std::string& mainGroupId,
                                                                                   const PiecesBySlot& piecesBySlot);
    static std::optional<ValueDictionary> PopulateUserEquipmentWithFilterDictionary(const std::string& mainGroupId,
                                                                                    const PiecesBySlot& piecesBySlot);

    static std::string GetSafeAttributeIcon(const Piece& piece);
    /// True for an unknown type, the id -1 or an empty slot id.
    static bool IsEligibleToEquip(EntityType entityType, int entityId, const std::string& slotId, const Piece& piece);
    /// What the guide pointer knows a piece's control by. The piece may be null.
    static ValueDictionary GetNavigationLinkParams(std::optional<EntityType> entityType, std::optional<int> entityId,
                                                   const std::optional<std::string>& slotId, const Piece* piece,
                                                   std::optional<Track> track = {});
};

} // namespace Pellory

#pragma once

#include "foundation/localization/localized_string.h"
#include "foundation/singletons/singleton_scriptable_object.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// Defines the groups in the player's list of furniture, with their names and their order. A main group is for one kind
/// of room, and contains a group for each kind of slot.
class EquipmentListingConfig : public SingletonScriptableObject<EquipmentListingConfig> {
public:
    struct SlotGroup {
        std::string id;
        LocalizedString displayName;

        static void Describe(Fields<SlotGroup>& fields);
    };

    struct MainGroup {
        std::string id;
        LocalizedString displayName;
        std::vector<SlotGroup> slotGroups;

        static void Describe(Fields<MainGroup>& fields);
    };

    static void Describe(Fields<EquipmentListingConfig>& fields);

    /// This and the next function return the position at which the player's list of furniture shows a group of pieces.
    /// They return -1 if the settings lack the group.
    int GetMainIndex(const std::string& mainId) const;
    int GetSlotIndex(const std::string& mainId, const std::string& slotId) const;
    /// This and the next function return the title that the player sees above a group of pieces. If the settings lack
    /// the group, they return its id.
    std::string GetMainDisplayName(const std::string& mainId) const;
    std::string GetSlotDisplayName(const std::string& mainId, const std::string& slotId) const;

    std::vector<MainGroup> mainGroups;
};

} // namespace Pellory

#pragma once

#include "foundation/localization/localized_string.h"
#include "foundation/singletons/singleton_scriptable_object.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// The order and the names of the slot groups and slots in the furniture listing.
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

    /// These two are -1 for what is not listed.
    int GetMainIndex(const std::string& mainId) const;
    int GetSlotIndex(const std::string& mainId, const std::string& slotId) const;
    /// What is not listed goes by its id.
    std::string GetMainDisplayName(const std::string& mainId) const;
    std::string GetSlotDisplayName(const std::string& mainId, const std::string& slotId) const;

    std::vector<MainGroup> mainGroups;
};

} // namespace Pellory

#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// The name and the look of the buildings that have the same interior type and stand in the same zone of the city.
struct InteriorMapping : SharedRecord {
    int interiorType = 0;
    int ringId = 0;
    int interiorId = 0;
    std::string name;
    Dictionary<std::string, std::string> style;

    static void Describe(Fields<InteriorMapping>& fields);
};

/// Reads the values in the `style` of an `InteriorMapping`. The functions return an empty text if the value is missing.
class InteriorMappingExtension {
public:
    static std::string GetLevel(const InteriorMapping& mapping) { return mapping.style.Get("level"); }
    static std::string GetBackgroundAddress(const InteriorMapping& mapping) { return mapping.style.Get("background"); }
    /// Returns the address of the picture that shows the building from outside.
    static std::string GetBuildingAddress(const InteriorMapping& mapping) { return mapping.style.Get("building"); }
};

/// Finds the `InteriorMapping` of a building by its interior type and by the zone of the city in which it stands. Logs
/// an error if there is none.
class InteriorMappingUtils {
public:
    static constexpr const char* DEFAULT_MATURITY_TAG = "Noob";

    /// Returns the building's name and look in the current world. The tables may define different ones for old and for
    /// new worlds.
    static Ref<InteriorMapping> GetInteriorMapping(int interiorType, int zone);
    static Ref<InteriorMapping> GetInteriorMappingFromInteriorMappings(int interiorType, int zone);
    static Ref<InteriorMapping> GetInteriorMappingFromInteriorMappingsV2(int interiorType, int zone,
                                                                         const std::string& tag);
    static std::string GetWorldMaturityTag();

    /// Returns the id of the building's interior, or -1 if the tables have no `InteriorMapping` for the building. The
    /// next two functions return an empty text in this case.
    static int GetMultiSiteId(int interiorType, int zone);
    static std::string GetMultiSiteName(int interiorType, int zone);
    static std::string GetMultiSiteLevel(int interiorType, int zone);
};

struct InteriorTag : SharedRecord {
    int interiorId = 0;
    std::string tag;
    bool active = false;

    static void Describe(Fields<InteriorTag>& fields);
};

} // namespace Pellory

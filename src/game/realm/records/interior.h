#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// What a building of several floors is called and looks like inside.
struct InteriorMapping : SharedRecord {
    int interiorType = 0;
    int ringId = 0;
    int interiorId = 0;
    std::string name;
    Dictionary<std::string, std::string> style;

    static void Describe(Fields<InteriorMapping>& fields);
};

/// Answers are empty when the mapping does not say.
class InteriorMappingExtension {
public:
    static std::string GetLevel(const InteriorMapping& mapping) { return mapping.style.Get("level"); }
    static std::string GetBackgroundAddress(const InteriorMapping& mapping) { return mapping.style.Get("background"); }
    /// From outside.
    static std::string GetBuildingAddress(const InteriorMapping& mapping) { return mapping.style.Get("building"); }
};

/// Finds a building's mapping by its interior type and zone. A miss is logged.
class InteriorMappingUtils {
public:
    static constexpr const char* DEFAULT_MATURITY_TAG = "Noob";

    /// By the world's maturity, where the tables go by it.
    static Ref<InteriorMapping> GetInteriorMapping(int interiorType, int zone);
    static Ref<InteriorMapping> GetInteriorMappingFromInteriorMappings(int interiorType, int zone);
    static Ref<InteriorMapping> GetInteriorMappingFromInteriorMappingsV2(int interiorType, int zone,
                                                                         const std::string& tag);
    static std::string GetWorldMaturityTag();

    /// Without a mapping, -1 and empty texts.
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

#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// What a building of several floors is called and looks like inside.
struct InteriorMapping : Object {
    int interiorType = 0;
    int ringId = 0;
    int interiorId = 0;
    std::string name;
    Dictionary<std::string, std::string> style;

    static void Describe(Fields<InteriorMapping>& fields);
};

/// Both answers are empty when the mapping does not say.
class InteriorMappingExtension {
public:
    static std::string GetLevel(const InteriorMapping& mapping) { return mapping.style.Get("level"); }
    static std::string GetBackgroundAddress(const InteriorMapping& mapping) { return mapping.style.Get("background"); }
};

struct InteriorTag : Object {
    int interiorId = 0;
    std::string tag;
    bool active = false;

    static void Describe(Fields<InteriorTag>& fields);
};

} // namespace Pellory

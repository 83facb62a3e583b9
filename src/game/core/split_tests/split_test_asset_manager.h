#pragma once

#include "engine/assets/asset.h"
#include "engine/frame/routine.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct SplitTestVariationEntry {
    static void Describe(Fields<SplitTestVariationEntry>& fields);

    std::string addressableMappingLabel;
};

struct SplitTestEntry {
    static void Describe(Fields<SplitTestEntry>& fields);

    std::string name;
    /// By variation; the control's is never used.
    std::vector<SplitTestVariationEntry> variationEntries;
};

/// Which variations of which split tests have assets of their own.
struct SplitTestAddressableConfig : Asset {
    static void Describe(Fields<SplitTestAddressableConfig>& fields);

    std::vector<SplitTestEntry> splitTestEntries;
};

class SplitTestAssetManager {
public:
    /// Lays the mappings of the player's variations over those loaded before. One that is not
    /// configured, or not found, is only warned of.
    static Routine LoadEffectiveAddressableMappings(Ref<SplitTestAddressableConfig> config);
};

} // namespace Pellory

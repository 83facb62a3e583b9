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
    /// The index is the number of the variation. The first entry, for the control variation, is never used.
    std::vector<SplitTestVariationEntry> variationEntries;
};

/// The split tests whose variations have their own assets.
struct SplitTestAddressableConfig : Asset {
    static void Describe(Fields<SplitTestAddressableConfig>& fields);

    std::vector<SplitTestEntry> splitTestEntries;
};

class SplitTestAssetManager {
public:
    /// Loads the `AddressableMapping`s for the player's variations. They take precedence over mappings that were loaded
    /// before.
    static Routine LoadEffectiveAddressableMappings(Ref<SplitTestAddressableConfig> config);
};

} // namespace Pellory

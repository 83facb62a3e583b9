/*
 * Loads replacement assets for the split tests in which the player has a variation other than the
 * control one. For each configured test, the manager asks the experiment store for the current
 * variation, uses it as an index into the test's entries, and loads the mappings with that entry's
 * label. Problems are logged and the test is skipped, so the remaining tests still load.
 */
#include "game/core/split_tests/split_test_asset_manager.h"

#include "engine/assets/assets.h"
#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/core/split_tests/experiment_store.h"
#include "ui/assets/addressable_mapping.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {
namespace {

/// Loads the mappings with which this variation of the test replaces assets by others.
Routine LoadVariation(SplitTestEntry entry, int variation) {
    // The variation comes from the server and the entries from the asset, so they may not match.
    // With 2 entries, variation 1 is accepted and variation 2 only logs a warning.
    if (variation < 0 || variation >= std::ssize(entry.variationEntries)) {
        Logging::LogWarning("SplitTestAssetManager: Addressable mappings not loaded for'{0}' variation '{1}': "
                            "no addressable config entry",
                            entry.name, variation);
        co_return;
    }
    const auto warn = [&](const std::string& reason) {
        Logging::LogWarning("SplitTestAssetManager: Addressable mappings not loaded for '{0}' variation '{1}': {2}",
                            entry.name, variation, reason);
    };
    // This reference stays valid during the wait below, because the routine has its own copy of
    // the entry.
    const std::string& label = entry.variationEntries[variation].addressableMappingLabel;
    if (label.empty())
        warn("label is null/empty");
    else if (Assets::FindAll({label}, WantedType::Of<AddressableMapping>()).empty())
        warn(Format("none found with label '{0}'", label));
    else
        co_await AssetManager::LoadAddressableMappings(label);
}

} // namespace

void SplitTestVariationEntry::Describe(Fields<SplitTestVariationEntry>& fields) {
    fields.Add("addressableMappingLabel", &SplitTestVariationEntry::addressableMappingLabel);
}

void SplitTestEntry::Describe(Fields<SplitTestEntry>& fields) {
    fields.Add("name", &SplitTestEntry::name).Add("variationEntries", &SplitTestEntry::variationEntries);
}

void SplitTestAddressableConfig::Describe(Fields<SplitTestAddressableConfig>& fields) {
    fields.Add("splitTestEntries", &SplitTestAddressableConfig::splitTestEntries);
}

Routine SplitTestAssetManager::LoadEffectiveAddressableMappings(Ref<SplitTestAddressableConfig> config) {
    for (const SplitTestEntry& entry : config->splitTestEntries) {
        const int variation = ExperimentStoreUtils::GetSplitTestVariation(entry.name);
        // Waits for each test before starting the next, so mappings load in the order of the
        // config.
        if (variation != UserSplitTest::VARIATION_CONTROL)
            co_await LoadVariation(entry, variation);
    }
}

const Registration splitTestAssetManager([](TypeRegistry& types) { types.Add<SplitTestAddressableConfig>(); });

} // namespace Pellory

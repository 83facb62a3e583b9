/*
 * Answers whether a feature is unlocked up to a level. An override comes first, then the level in
 * `UnfoldingStore`, and without a stored level the prerequisites are evaluated on the spot. The
 * store in turn fills itself through `DetermineUserUnfoldingLevel`, and uses the index by
 * prerequisite group to find the features that a change affects.
 */
#include "game/common/unfolding/unfolding_service.h"

#include "foundation/collections/multi_map.h"
#include "foundation/collections/versioned_lazy.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/stores/config_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "observation/prerequisites/prerequisite_set.h"

namespace Pellory {

namespace {

using FeaturesByPrerequisiteGroup = MultiMap<std::string, std::string>;

// Turns the tables around, from feature to prerequisites into prerequisite group to features. A
// change in one group then leads straight to its features, without a search through all rows.
FeaturesByPrerequisiteGroup FindFeaturesByPrerequisiteGroup() {
    FeaturesByPrerequisiteGroup features;
    for (const auto& [feature, rows] : TechTreeStore::Tables().unfoldings) {
        for (const Ref<Unfolding>& row : rows) {
            for (const auto& [prerequisiteGroup, prerequisite] : row->Prerequisites()->prerequisites)
                features.Add(prerequisiteGroup, feature);
        }
    }
    return features;
}

// The index is tied to the version of the tables, so new tables don't leave it outdated.
VersionedLazy<FeaturesByPrerequisiteGroup>
    featuresByPrerequisiteGroup([] { return static_cast<uint32_t>(TechTreeStore::Tables().Version()); },
                                FindFeaturesByPrerequisiteGroup);
const ResetOnRestart resetFeatures([] { featuresByPrerequisiteGroup.Clear(); });

} // namespace

bool UnfoldingService::IsUnfolded(const std::string& key, int level, bool respectOverrides,
                                  bool isUnfoldedIfKeyMissing) {
    // With an override of 2, levels 1 and 2 count as unlocked and level 3 doesn't, whatever the
    // prerequisites say. This also applies to a feature that the tables lack, because it is
    // checked before them.
    if (respectOverrides) {
        if (const int* overridingLevel = ConfigStore::Config().unfoldingOverrides.Find(key))
            return *overridingLevel >= level;
    }
    if (!TechTreeStore::Tables().unfoldings.Contains(key))
        return isUnfoldedIfKeyMissing;
    const int* storedLevel = UnfoldingStore::Instance().userUnfoldings.Find(key);
    const int userLevel = storedLevel ? *storedLevel : DetermineUserUnfoldingLevel(key);
    return userLevel >= level;
}

int UnfoldingService::DetermineUserUnfoldingLevel(const std::string& key) {
    int level = 0;
    for (const Ref<Unfolding>& row : TechTreeStore::Tables().unfoldings[key]) {
        // The order of the rows doesn't matter. If levels 1 and 3 are met but 2 isn't, the result
        // is 3. Comparing the level first saves evaluating prerequisites that couldn't raise the
        // result.
        if (row->level > level && row->Prerequisites()->AreMet())
            level = row->level;
    }
    return level;
}

HashSet<std::string> UnfoldingService::GetUnfoldingStepsByPrerequisiteGroupType(const std::string& groupType) {
    return featuresByPrerequisiteGroup.GetValue().Get(groupType);
}

} // namespace Pellory

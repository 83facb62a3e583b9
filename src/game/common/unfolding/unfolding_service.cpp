#include "game/common/unfolding/unfolding_service.h"

#include "foundation/collections/multi_map.h"
#include "foundation/collections/versioned_lazy.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/stores/config_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "observation/prerequisites/prerequisite_set.h"

namespace Pellory {

namespace {

using StepsByGroupType = MultiMap<std::string, std::string>;

StepsByGroupType FindStepsByGroupType() {
    StepsByGroupType mapping;
    for (const auto& [step, rows] : TechTreeStore::Tables().unfoldings) {
        for (const Ref<Unfolding>& row : rows) {
            for (const auto& [groupType, rule] : row->Prerequisites()->prerequisites)
                mapping.Add(groupType, step);
        }
    }
    return mapping;
}

VersionedLazy<StepsByGroupType>
    prerequisiteGroupTypeToUnfoldingStep([] { return static_cast<uint32_t>(TechTreeStore::Tables().Version()); },
                                         FindStepsByGroupType);
const ResetOnRestart resetMapping([] { prerequisiteGroupTypeToUnfoldingStep.Clear(); });

} // namespace

bool UnfoldingService::IsUnfolded(const std::string& key, int level, bool respectOverrides,
                                  bool isUnfoldedIfKeyMissing) {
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
        if (row->level > level && row->Prerequisites()->AreMet())
            level = row->level;
    }
    return level;
}

HashSet<std::string> UnfoldingService::GetUnfoldingStepsByPrerequisiteGroupType(const std::string& groupType) {
    return prerequisiteGroupTypeToUnfoldingStep.GetValue().Get(groupType);
}

} // namespace Pellory

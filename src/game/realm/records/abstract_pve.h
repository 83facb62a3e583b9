#pragma once

#include "game/realm/records/scope.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

struct RewardDescription;

/// Base of `WorldPve`, the definition of a rival.
struct AbstractPve : SharedRecord {
    enum class Classification { NONE, ELITE, BOSS, MASTER };

    int id = 0;
    std::string name;
    int energyCost = 0;
    int energyType = 0;
    int64_t attack = 0;
    int experience = 0;
    Classification classification = Classification::NONE;
    Scope scope = Scope::GENERAL;
    std::optional<int> avatarId;
    std::optional<int> avatarType;
    std::string displayedAsset;
    std::string displayedPreviewBannerAsset;
    std::string displayedResultBannerAsset;
    int displayedTroopId = 0;
    std::string description;
    std::optional<int> biomeId;
    std::vector<Ref<RewardDescription>> rewardDescriptions;
    Dictionary<std::string, std::string> style;
    Dictionary<std::string, std::string> copy;

    static void Describe(Fields<AbstractPve>& fields);
};

/// The name and the style of a tag, such as "Athlete". Tags describe heroes and rivals.
struct Tag : SharedRecord {
    std::string tag;
    std::string tagName;
    SharedDictionary styleSettings;

    static void Describe(Fields<Tag>& fields);
};

} // namespace Pellory

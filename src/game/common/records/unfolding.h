#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Nuvo {
struct PrerequisiteSet;
}

namespace Pellory {

/// A row with the prerequisites that unlock one level of a feature.
struct Unfolding : SharedRecord {
    std::string key;
    int level = 0;
    /// The name of the feature or action, which players see when its prerequisites are unmet.
    std::string name;
    Ref<PrerequisiteSet> prerequisites;

    /// Returns the prerequisites, or an empty set if the row has none. An empty set is always met.
    const Ref<PrerequisiteSet>& Prerequisites() const;

    /// Compares the key and the level.
    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;
    static void Describe(Fields<Unfolding>& fields);
};

/// The keys of the features that this client knows.
class UnfoldingStep {
public:
    static constexpr const char* GROUP = "GROUP";
    static constexpr const char* REALM = "REALM";
    static constexpr const char* RESEARCH = "RESEARCH";
    static constexpr const char* STORE = "STORE";
    static constexpr const char* ANNOUNCEMENTS_CHANNEL = "ANNOUNCEMENTS_CHANNEL";
    static constexpr const char* ALLY = "ALLY";
    static constexpr const char* STORY_QUEST = "STORY_QUEST";
    static constexpr const char* GLOBAL_CHAT = "GLOBAL_CHAT";
    static constexpr const char* GROUP_CHAT = "GROUP_CHAT";
    static constexpr const char* CROSS_GLOBAL_CHAT = "CROSS_GLOBAL_CHAT";
    static constexpr const char* DURATION_QUEST = "DURATION_QUEST";
    static constexpr const char* SELLING_LAND_EQUIPMENT = "SELLING_LAND_EQUIPMENT";
    static constexpr const char* SELLING_HERO_EQUIPMENT = "SELLING_HERO_EQUIPMENT";
    static constexpr const char* TAP_TO_COLLECT = "TAP_TO_COLLECT";
    static constexpr const char* RELATIONSHIP = "RELATIONSHIP";
    static constexpr const char* COMPETITION_CLIENT = "COMPETITION_CLIENT";
    static constexpr const char* TIMER_MENU = "TIMER_MENU";
    static constexpr const char* BUYING_LAND_EQUIPMENT = "BUYING_LAND_EQUIPMENT";
    static constexpr const char* BUYING_HERO_EQUIPMENT = "BUYING_HERO_EQUIPMENT";
    static constexpr const char* STORE_REVIEW = "STORE_REVIEW";
    static constexpr const char* SOLO_PVP_ENCOUNTER = "SOLO_PVP_ENCOUNTER";
    static constexpr const char* REALM_TRANSFER = "REALM_TRANSFER";
    static constexpr const char* NOTIFICATION_PROMPT = "NOTIFICATION_PROMPT";
    static constexpr const char* GIFTING = "GIFTING";
    static constexpr const char* GIFTING_VISIBLE = "GIFTING_VISIBLE";
};

} // namespace Pellory

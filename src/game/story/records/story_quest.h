#pragma once

#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>

namespace Pellory {

/// The possible values of `uiView`. Each of them names a group of screens that show quests.
struct UIView {
    static constexpr const char* STORY_QUEST = "STORY QUEST";
    static constexpr const char* STORE = "STORE";
    static constexpr const char* DAILY = "DAILY";
    static constexpr const char* CRISIS = "CRISIS";
    static constexpr const char* GROWTH = "GROWTH";
    static constexpr const char* GAUNTLET = "GAUNTLET";
};

/// The definition of a quest, which is a sequence of stages. Durations are in seconds.
struct StoryQuest : SharedRecord {
    struct EntityType {
        static constexpr const char* USER = "USER";
        static constexpr const char* GROUP = "GROUP";
    };

    struct Scope {
        static constexpr const char* INDIVIDUAL = "INDIVIDUAL";
        static constexpr const char* WORLD = "WORLD";
    };

    struct CycleMode {
        static constexpr const char* FIXED = "FIXED";
        static constexpr const char* DYNAMIC = "DYNAMIC";
    };

    int questId = 0;
    std::string title;
    std::string description;
    Ref<PrerequisiteSet> viewingPrerequisites;
    Ref<PrerequisiteSet> startingPrerequisites;
    SharedDictionary style;
    /// The group of screens that shows the quest. It is one of the names in `UIView`.
    std::string uiView;
    /// The place of the quest on the screens that show it, such as the day of a gauntlet or the section of the shop.
    std::optional<int> uiViewId;
    /// The kind of owner that each instance of the quest has: a player or a crew. It is one of the names in
    /// `EntityType`.
    std::string entityType;
    std::string scope;
    /// The quest isn't available before this date. If the quest repeats at fixed times, its first cycle begins at this
    /// date.
    std::optional<int64_t> availableStartDate;
    std::optional<int64_t> availableEndDate;
    /// Only for quests that repeat at fixed times: the length of a cycle, without the cooldown.
    std::optional<int> availableDuration;
    /// How long the player has for the quest after they have started it. Null if there is no limit.
    std::optional<int> duration;
    std::optional<int> cooldownDuration;
    /// How the quest repeats. `CycleMode::FIXED` means at fixed times. Any other value means after a cooldown, which
    /// follows each run.
    std::string cycleMode;
    bool autoStart = false;
    int startingStageId = 0;
    int sortRank = 0;
    std::optional<int> tabId;
    bool active = false;

    static void Describe(Fields<StoryQuest>& fields);
};

/// The definition of a tab in the quest list.
struct StoryQuestTab : SharedRecord {
    int tabId = 0;
    std::string tabName;
    SharedDictionary style;
    bool active = false;

    static void Describe(Fields<StoryQuestTab>& fields);
};

} // namespace Pellory

#pragma once

#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>

namespace Pellory {

/// The families of screens that show quests.
struct UIView {
    static constexpr const char* STORY_QUEST = "STORY QUEST";
    static constexpr const char* STORE = "STORE";
    static constexpr const char* DAILY = "DAILY";
    static constexpr const char* CRISIS = "CRISIS";
    static constexpr const char* GROWTH = "GROWTH";
    static constexpr const char* GAUNTLET = "GAUNTLET";
};

/// The definition of a quest: a chain of stages that the server runs. Times are in seconds.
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
    ValueDictionary style;
    /// A `UIView`.
    std::string uiView;
    /// The quest's place within that family of screens.
    std::optional<int> uiViewId;
    /// Who owns a run of it.
    std::string entityType;
    std::string scope;
    /// Also the anchor of fixed cycles.
    std::optional<int64_t> availableStartDate;
    std::optional<int64_t> availableEndDate;
    /// The available part of one fixed cycle.
    std::optional<int> availableDuration;
    /// One run of a dynamic cycle.
    std::optional<int> duration;
    std::optional<int> cooldownDuration;
    /// Anything but fixed counts as dynamic.
    std::string cycleMode;
    bool autoStart = false;
    int startingStageId = 0;
    int sortRank = 0;
    std::optional<int> tabId;
    bool active = false;

    static void Describe(Fields<StoryQuest>& fields);
};

/// A tab of the quest list.
struct StoryQuestTab : SharedRecord {
    int tabId = 0;
    std::string tabName;
    ValueDictionary style;
    bool active = false;

    static void Describe(Fields<StoryQuestTab>& fields);
};

} // namespace Pellory

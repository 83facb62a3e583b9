#pragma once

#include "game/story/model/quests/story_quest_store_utils.h"
#include "observation/observation_set.h"
#include "runtime/value.h"

namespace Pellory {

class AbstractTimerTracker;

/// What the screens with lists of quests share. An entry is a running `StoryQuestInstance`, or a `StoryQuest` that
/// can be started.
class StoryQuestListPopulatorUtils {
public:
    using UIViews = StoryQuestStoreUtils::UIViews;
    using Entries = std::vector<Ref<Object>>;
    using PastEntries = std::vector<Ref<StoryQuestInstance>>;

    static constexpr const char* DEFAULT_PAST_QUEST_CELL_IDENTIFIER = "stories_past";
    static constexpr const char* DEFAULT_ACTIVE_QUEST_CELL_IDENTIFIER = "stories_quest";

    /// Observes the quests and their requirements, asks the server for changes, and calls back once.
    static void StartRuntimePopulating(ObservationSet& observations, const ObserverCallback<>& callback);
    static void ObserveStoryQuestData(ObservationSet& observations, const ObserverCallback<>& callback);
    /// Replaces what was observed for that callback before, since other quests bring other requirements.
    static void ObserveStoryQuestRequirements(const ObserverCallback<>& callback);
    static void ObserveStartStoryQuestRequirements(const ObserverCallback<>& callback);
    /// Calls back when the first of the views' cooldowns is over. `cooldown` holds that observation alone.
    static void ObserveEarliestCooldown(ObservationSet& cooldown, const UIViews& uiViews,
                                        const ObserverCallback<>& callback);
    static Ref<AbstractTimerTracker> GetEarliestEndingCooldownTimerTracker(const UIViews& uiViews);

    /// Fills the lists and their cells, of one tab or of all. The past ones may be null.
    static void OnStoryQuestDataUpdate(const UIViews& uiViews, Entries& activeAndAvailableQuests,
                                       const ValueList& activeAndAvailableQuestDataList,
                                       PastEntries* pastQuestInstances, const ValueList* pastQuestInstanceDataList,
                                       std::optional<int> tabId, bool putCumulativeDailyOnTop);
    /// What runs and what can be started, in the order of the list.
    static Entries GetActiveAndAvailableQuests(const UIViews& uiViews, std::optional<int> tabId,
                                               bool putCumulativeDailyOnTop);
    /// The latest of each view, as many as the configuration says.
    static PastEntries GetPastQuestInstances(const UIViews& uiViews, std::optional<int> tabId);
    static void RefreshActiveAndAvailableQuestData(const Entries& entries, const ValueList& cells);
    static void RefreshPastQuestData(const ValueList& cells, const PastEntries& instances);
    static std::string GetCellIdentifier(int questId, bool isActive);

    static void MarkStoryQuestsAsViewed(const Entries& entries);

    // The callbacks of a cell. Each takes the entry; collecting also takes where its rewards burst from.

    static void OnQuestDetail(const ValueList& args);
    static void OnStartQuest(const ValueList& args);
    static void OnCollectQuest(const ValueList& args);
};

} // namespace Pellory

#pragma once

#include "game/story/model/quests/story_quest_store_utils.h"
#include "observation/observation_set.h"
#include "runtime/value.h"

namespace Pellory {

class AbstractTimerTracker;

/// Functions for the screens that list the player's quests. `Entries` is such a list: it contains a
/// `StoryQuestInstance` for each running quest, and a `StoryQuest` for each available one.
class StoryQuestListPopulatorUtils {
public:
    using UIViews = StoryQuestStoreUtils::UIViews;
    using Entries = std::vector<Ref<Object>>;
    using PastEntries = std::vector<Ref<StoryQuestInstance>>;

    static constexpr const char* DEFAULT_PAST_QUEST_CELL_IDENTIFIER = "stories_past";
    static constexpr const char* DEFAULT_ACTIVE_QUEST_CELL_IDENTIFIER = "stories_quest";

    /// Calls `callback` now, and again whenever the player's quests change or their prerequisites may have become met
    /// or unmet. Also polls the server for changes to the quests.
    static void StartRuntimePopulating(ObservationSet& observations, const ObserverCallback<>& callback);
    static void ObserveStoryQuestData(ObservationSet& observations, const ObserverCallback<>& callback);
    /// Calls `callback` when the prerequisites of the current quests may have become met or unmet. Call this function
    /// again whenever the quests have changed: it then observes the new prerequisites instead of the earlier ones.
    static void ObserveStoryQuestRequirements(const ObserverCallback<>& callback);
    static void ObserveStartStoryQuestRequirements(const ObserverCallback<>& callback);
    /// Calls `callback` when the next cooldown of a quest in these views ends. The observation replaces all others in
    /// the set `cooldown`.
    static void ObserveEarliestCooldown(ObservationSet& cooldown, const UIViews& uiViews,
                                        const ObserverCallback<>& callback);
    static Ref<AbstractTimerTracker> GetEarliestEndingCooldownTimerTracker(const UIViews& uiViews);

    /// Fills the lists of current and past quests, and their cells. If `tabId` is set, only the quests of this tab are
    /// included.
    static void OnStoryQuestDataUpdate(const UIViews& uiViews, Entries& activeAndAvailableQuests,
                                       const ListRef& activeAndAvailableQuestDataList, PastEntries& pastQuestInstances,
                                       const ListRef& pastQuestInstanceDataList, std::optional<int> tabId,
                                       bool putCumulativeDailyOnTop);
    /// Returns the running and the available quests, in the order in which the screen lists them.
    static Entries GetActiveAndAvailableQuests(const UIViews& uiViews, std::optional<int> tabId,
                                               bool putCumulativeDailyOnTop);
    /// Returns the quest instances for the list of past quests, the latest first. Their quests have one of these
    /// `uiViews`. The configuration limits their number.
    static PastEntries GetPastQuestInstances(const UIViews& uiViews, std::optional<int> tabId);
    /// Updates `cells`, so that it contains the widget data of each entry, in the same order.
    static void RefreshActiveAndAvailableQuestData(const Entries& entries, const ListRef& cells);
    static void RefreshPastQuestData(const ListRef& cells, const PastEntries& instances);
    static std::string GetCellIdentifier(int questId, bool isPast);

    static void MarkStoryQuestsAsViewed(const Entries& entries);

    // The callbacks of the buttons in a quest's cell. The first argument is the `StoryQuest` or `StoryQuestInstance`.
    // `OnCollectQuest` also receives the node from which the rewards burst.

    static void OnQuestDetail(const ListRef& args);
    static void OnStartQuest(const ListRef& args);
    static void OnCollectQuest(const ListRef& args);
};

} // namespace Pellory

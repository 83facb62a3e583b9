#pragma once

#include "runtime/ref.h"

#include <vector>

namespace Pellory {

struct StoryQuest;
struct StoryQuestStage;

/// How quests are presented.
class StoryQuestUtils {
public:
    /// The quest's, or else the stage's, or else empty.
    static std::string GetQuestGiverImageAddress(const StoryQuest& quest, const Ref<StoryQuestStage>& stage);
    static bool IsCumulativeDaily(const StoryQuest& quest);
    static bool IsCumulativeDaily(int questId);

    /// Orders a list of offered `StoryQuest`s and running `StoryQuestInstance`s: what can be collected, then what
    /// can be started, then what is new, then what runs out first. Anything else goes last.
    static void SortQuestsAndQuestInstances(std::vector<Ref<Object>>& entries, bool putCumulativeDailyOnTop);
};

} // namespace Pellory

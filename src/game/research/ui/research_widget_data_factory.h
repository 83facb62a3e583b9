#pragma once

#include "game/common/ui/timers/timer_widget_populator.h"

namespace Pellory {

struct Requirement;
struct RequirementCategory;

/// Creates the data that all research views show of a research or a category. Functions with a parameter `data` fill
/// and return it; it may be a new `{}`. The pictures come from the `widgetData` in the tables.
class ResearchWidgetDataFactory {
public:
    /// `callbacks` are for the buttons of the research's timer.
    static ValueDictionary PopulateResearch(const ValueDictionary& data, const Requirement& requirement,
                                            const TimerWidgetPopulator::Callbacks& callbacks = {});
    /// Gives empty values to all keys that `PopulateResearch` sets.
    static ValueDictionary PopulateEmptyResearch(const ValueDictionary& data);
    /// The data of a cell in the research tree. A tap on the cell opens the research. The cell is empty if
    /// `requirement` is null.
    static ValueDictionary PopulateResearchNode(const Ref<Requirement>& requirement);
    static ValueDictionary PopulateResearchCategory(const ValueDictionary& data,
                                                    const Ref<RequirementCategory>& category);
};

/// Creates the additional data of a requirement level that is shown as a reward.
class RequirementWidgetDataFactory {
public:
    /// Sets how long the level lasts. Does nothing if it never expires.
    static void PopulateRequirementReward(const ValueDictionary& data, int requirementId, int level);
    static void PopulateRequirementRewardAttributes(const ValueDictionary& data, int requirementId, int level);
};

} // namespace Pellory

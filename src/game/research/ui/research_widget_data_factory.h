#pragma once

#include "game/common/ui/timers/timer_widget_populator.h"

namespace Pellory {

struct Requirement;
struct RequirementCategory;

/// Creates the widget data of researches and their categories. Functions with a parameter `data` fill this dictionary
/// and return it.
class ResearchWidgetDataFactory {
public:
    /// Writes what views show of the research and of its timer. `callbacks` are for the timer's buttons.
    static DictionaryRef PopulateResearch(const DictionaryRef& data, const Requirement& requirement,
                                          const TimerWidgetPopulator::Callbacks& callbacks = {});
    /// Fills `data` with empty values. Views show them in place of a research that doesn't exist.
    static DictionaryRef PopulateEmptyResearch(const DictionaryRef& data);
    /// The data of a cell in the research tree. A tap on the cell opens the research. The cell is empty if
    /// `requirement` is null.
    static DictionaryRef PopulateResearchNode(const Ref<Requirement>& requirement);
    static DictionaryRef PopulateResearchCategory(const DictionaryRef& data, const Ref<RequirementCategory>& category);
};

/// Creates the additional data of a requirement level that is shown as a reward.
class RequirementWidgetDataFactory {
public:
    /// Some levels, such as those of perks, expire after some time. Writes the text that says how long the player will
    /// have this level. Writes nothing if the level never expires.
    static void PopulateRequirementReward(const DictionaryRef& data, int requirementId, int level);
    static void PopulateRequirementRewardAttributes(const DictionaryRef& data, int requirementId, int level);
};

} // namespace Pellory

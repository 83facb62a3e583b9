#pragma once

#include "game/common/ui/timers/timer_widget_populator.h"

namespace Pellory {

struct Requirement;
struct RequirementCategory;

/// What every research screen shows of a research or a category. Each function fills and returns `data`,
/// which may be a new `{}`. Pictures come from the tables' own widget data.
class ResearchWidgetDataFactory {
public:
    /// `callbacks` are for the buttons of its "timer".
    static ValueDictionary PopulateResearch(const ValueDictionary& data, const Requirement& requirement,
                                            const TimerWidgetPopulator::Callbacks& callbacks = {});
    /// The same keys, for a hole in the tree.
    static ValueDictionary PopulateEmptyResearch(const ValueDictionary& data);
    /// A new cell of the tree, which opens its research when tapped, or for null a hole.
    static ValueDictionary PopulateResearchNode(const Ref<Requirement>& requirement);
    static ValueDictionary PopulateResearchCategory(const ValueDictionary& data,
                                                    const Ref<RequirementCategory>& category);
};

/// What a level of a requirement adds to its cell as a reward.
class RequirementWidgetDataFactory {
public:
    /// How long it lasts, if it expires.
    static void PopulateRequirementReward(const ValueDictionary& data, int requirementId, int level);
    static void PopulateRequirementRewardAttributes(const ValueDictionary& data, int requirementId, int level);
};

} // namespace Pellory

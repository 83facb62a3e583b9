#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/events/model/competitions/competition_extension.h"
#include "game/events/ui/competitions/competition_widget_data_factory.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Lists the ways to earn points in one `CompetitionActionGroupSet`. The arguments are the player's `UserCompetition`
/// and this set.
class CompetitionActionGroupSetPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeSetup(const ListRef& args) override;
};

std::vector<Ref<CompetitionAction>> ActionsOf(const CompetitionActionGroupSet& set, const Competition& competition,
                                              const Ref<UserCompetition>& userCompetition) {
    if (!competition.properties)
        return {};
    std::vector<Ref<CompetitionAction>> actions = competition.properties->actionsDescription;
    // Actions can be limited to the players of one class.
    std::erase_if(actions, [&](const Ref<CompetitionAction>& action) {
        return !action || !CompetitionWidgetDataFactory::IsActionFor(*action, userCompetition) ||
               std::ranges::count(set.actionGroupIds, action->actionGroupId) == 0;
    });
    Sort(actions, [](const auto& a, const auto& b) { return a->CompareTo(*b); });
    return actions;
}

} // namespace

void CompetitionActionGroupSetPopulator::RuntimeSetup(const ListRef& args) {
    Ref<UserCompetition> userCompetition;
    Ref<CompetitionActionGroupSet> actionGroupSet;
    ReadArguments(args, userCompetition, actionGroupSet);
    const ListRef actions;
    // Leaves the list empty if the competition was removed while this view was loading.
    if (const Ref<Competition> competition = UserCompetitionExtension::GetCompetition(*userCompetition)) {
        for (const Ref<CompetitionAction>& action : ActionsOf(*actionGroupSet, *competition, userCompetition)) {
            const int points = CompetitionActionExtension::GetPoints(*action, *competition);
            const std::string unshortenedPoints =
                LocalizationUtility::FormatDecimal(points, /*shortenFromThisNumber=*/NameOfNumber::NONE);
            actions.Add(DictionaryRef{{"action", action->description}, {"points", unshortenedPoints}});
        }
    }
    widgetData["way_name"] = actionGroupSet->title; // Views call the whole set a way to earn points.
    widgetData["action_list"] = actions;
}

const Registration competitionActionGroupSetPopulator([](TypeRegistry& types) {
    types.Add<CompetitionActionGroupSetPopulator>();
});

} // namespace Pellory

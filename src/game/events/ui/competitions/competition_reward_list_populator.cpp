#include "game/events/ui/competitions/competition_reward_list_populator.h"

#include "game/events/model/competitions/competition_store.h"
#include "game/events/ui/competitions/competition_widget_data_factory.h"

namespace Pellory {

using Self = CompetitionRewardListPopulator;

void Self::RuntimeSetup(const ValueList& args) {
    ReadArguments(args, competitionInstanceId);
}

void Self::StartRuntimePopulating() {
    KeepFilled(&Self::Refill, KeyIn(CompetitionStore::Instance().competitionProgresses, competitionInstanceId));
}

void Self::Refill() {
    const Ref<UserCompetition> standing = CompetitionStore::Instance().competitionProgresses.Get(competitionInstanceId);
    widgetData["tier_list"] = standing ? CompetitionWidgetDataFactory::PopulateUserCompetitionFixedLevels(
                                             standing, UserCompetitionExtension::GetParticipantRewardData(*standing))
                                       : ValueList();
}

} // namespace Pellory

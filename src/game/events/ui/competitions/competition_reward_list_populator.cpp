#include "game/events/ui/competitions/competition_reward_list_populator.h"

#include "game/events/model/competitions/competition_store.h"
#include "game/events/ui/competitions/competition_widget_data_factory.h"

namespace Pellory {

void CompetitionRewardListPopulator::RuntimeSetup(const ValueList& args) {
    ReadArguments(args, competitionInstanceId);
}

void CompetitionRewardListPopulator::StartRuntimePopulating() {
    KeepFilled(&CompetitionRewardListPopulator::Refill,
               KeyIn(CompetitionStore::Instance().competitionProgresses, competitionInstanceId));
}

void CompetitionRewardListPopulator::Refill() {
    const Ref<UserCompetition> standing = CompetitionStore::Instance().competitionProgresses.Get(competitionInstanceId);
    widgetData["tier_list"] = standing ? CompetitionWidgetDataFactory::PopulateUserCompetitionFixedLevels(
                                             standing, UserCompetitionExtension::GetParticipantRewardData(*standing))
                                       : ValueList();
}

} // namespace Pellory

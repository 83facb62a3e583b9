#include "engine/data/type_registry.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/events/ui/competitions/competition_widget_data_factory.h"

namespace Pellory {
namespace {

/// Lists the rewards that players get for their score in one competition instance. The argument is the id of this
/// instance.
class CompetitionRewardListPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();

    int64_t competitionInstanceId = 0;
};

} // namespace

void CompetitionRewardListPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, competitionInstanceId);
}

void CompetitionRewardListPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&CompetitionRewardListPopulator::Refill,
                       KeyIn(CompetitionStore::Instance().competitionProgresses, competitionInstanceId));
}

void CompetitionRewardListPopulator::Refill() {
    const Ref<UserCompetition> userCompetition =
        CompetitionStore::Instance().competitionProgresses.Get(competitionInstanceId);
    // "Fixed levels" are the star tiers.
    widgetData["tier_list"] =
        userCompetition ? CompetitionWidgetDataFactory::PopulateUserCompetitionFixedLevels(
                              userCompetition, UserCompetitionExtension::GetParticipantRewardData(*userCompetition))
                        : ListRef();
}

const Registration competitionRewardListPopulator([](TypeRegistry& types) {
    types.Add<CompetitionRewardListPopulator>();
});

} // namespace Pellory

/*
 * Fills a view with the ranking of a single competition instance. Setup resolves the id to the
 * player's progress and the competition, and throws if there is no progress or no leaderboard, so
 * the later steps use both without checks. Populating then prepares the header data once and
 * requests the leaderboard. Each answer that has one rebuilds the list from the header and the
 * participants, while `listStatus` tracks the call and can repeat it after a failure.
 */
#include "engine/data/type_registry.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/events/model/competitions/competition_api.h"
#include "game/events/model/competitions/competition_extension.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/events/records/competition_instance.h"
#include "game/events/ui/competitions/competition_display_setting.h"
#include "game/events/ui/competitions/competition_widget_data_factory.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Shows the leaderboard of one competition instance below the competition's card. The argument is the instance id.
class CompetitionLeaderboardPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<CompetitionLeaderboardPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void LoadLeaderboard();

    Ref<CompetitionDisplaySetting> settings;
    Ref<Competition> competition;
    // Set in `RuntimeSetup`, which throws rather than leave it null.
    Ref<UserCompetition> userCompetition;
    ListRef contentCells;
    DictionaryRef competitionHeaderData;
    AwaitedList listStatus{*this, widgetData};
};

} // namespace

void CompetitionLeaderboardPopulator::Describe(Fields<CompetitionLeaderboardPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("settings", &CompetitionLeaderboardPopulator::settings);
}

void CompetitionLeaderboardPopulator::RuntimeInitialize() {
    widgetData["page_title"] = LocalizedString("Contest Leaderboard");
    // `content` is assigned only here. `LoadLeaderboard` changes `contentCells` in place, so
    // giving that member a new list would leave `content` behind.
    widgetData["content"] = contentCells;
}

void CompetitionLeaderboardPopulator::RuntimeSetup(const ListRef& args) {
    int64_t competitionInstanceId = 0;
    ReadArguments(args, competitionInstanceId);
    userCompetition = CompetitionStore::Instance().competitionProgresses.Get(competitionInstanceId);
    // This check has to come before the next statement, which dereferences the progress.
    if (!userCompetition)
        throw InvalidOperationError("User competition not available, cannot display leaderboard");
    competition = UserCompetitionExtension::GetCompetition(*userCompetition);
    // `LoadLeaderboard` takes the first leaderboard without checking that there is one, and relies
    // on this check.
    if (!CompetitionExtension::HasLeaderboards(competition))
        throw InvalidOperationError("This competition has no leaderboards");
}

void CompetitionLeaderboardPopulator::StartRuntimePopulating() {
    using Factory = CompetitionWidgetDataFactory;
    // The header only describes the contest, without the player's score and rewards.
    if (const auto instance = UserCompetitionExtension::GetCompetitionInstance(*userCompetition))
        Factory::PopulateCompetitionInstance(competitionHeaderData, instance, userCompetition, /*rewardData=*/{},
                                             *settings,
                                             /*withoutUserData=*/true);
    // The copy has to happen before the identifier is added below, or the view's own data would
    // get it too. Without an instance the header is empty and nothing is copied.
    for (const auto& [key, value] : competitionHeaderData)
        widgetData.Set(key, value);
    // The header is also the first cell of the list. Only the cell needs an identifier.
    competitionHeaderData["cell_identifier"] = "competition_image";
    LoadLeaderboard();
}

void CompetitionLeaderboardPopulator::LoadLeaderboard() {
    const auto onLoaded = [this](const Ref<CompetitionAPI::LeaderboardResponse>& answer) {
        // If the answer has no leaderboard, the list keeps its entries.
        if (!answer->response)
            return;
        // The request can be repeated, so old cells are removed first. Otherwise the header and
        // participants would appear twice.
        contentCells.Clear();
        contentCells.Add(competitionHeaderData);
        CompetitionWidgetDataFactory::PopulateCompetitionLeaderboardParticipants(contentCells, *answer->response);
        // Looks at the answer and not at `contentCells`, which has at least the header cell: with
        // no participants the list still has a cell but counts as empty.
        listStatus.SetIsEmpty(answer->response->leaderboard.empty());
    };
    // Only the first leaderboard of the competition is requested, even if it has several.
    const Ref<CompetitionLeaderboardType>& type = competition->properties->leaderboards.front();
    const auto call =
        listStatus.TrackCall(/*repeatAfterFailure=*/{this, &CompetitionLeaderboardPopulator::LoadLeaderboard});
    CompetitionAPI::GetLeaderboard(userCompetition->competitionInstanceId, userCompetition->classId,
                                   userCompetition->divisionId, static_cast<int>(type->type),
                                   {this, call.OnSuccess(onLoaded)}, {this, call.OnFailure()}, /*retry=*/true);
}

const Registration competitionLeaderboardPopulator([](TypeRegistry& types) {
    types.Add<CompetitionLeaderboardPopulator>();
});

} // namespace Pellory

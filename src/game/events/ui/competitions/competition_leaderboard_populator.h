#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/events/records/competition_instance.h"

namespace Pellory {

struct Competition;
struct CompetitionDisplaySetting;

/// The leaderboard of one run, whose id is the view's argument, beneath the contest's card.
class CompetitionLeaderboardPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<CompetitionLeaderboardPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void LoadLeaderboard();

    Ref<CompetitionDisplaySetting> settings;
    Ref<Competition> competition;
    Ref<UserCompetition> userCompetition;
    ValueList dataList;
    ValueDictionary competitionHeaderData;
    AwaitedList list{*this, widgetData};
};

} // namespace Pellory

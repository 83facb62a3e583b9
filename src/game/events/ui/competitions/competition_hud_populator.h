#pragma once

#include "game/events/records/competition_instance.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

struct CompetitionDisplaySetting;

/// Shows one contest at a time: those with something to collect in turn, or else all that matter now.
class CompetitionHudPopulator final : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<CompetitionHudPopulator>& fields);

protected:
    void RegisterCallbacks() override;
    void DesignerInitialize() override;
    void StartRuntimePopulating() override;

private:
    using UserCompetitions = std::vector<Ref<UserCompetition>>;

    bool ShouldDisplayUserCompetition(const UserCompetition& userCompetition) const;
    int CompareUserCompetitions(const UserCompetition& a, const UserCompetition& b) const;
    const UserCompetitions& DisplayedUserCompetitions() const;

    void OnUserCompetitionsUpdate();
    void OnUnfold();
    void OnTickUpdate();
    void PopulateCurrentUserCompetition();

    Ref<CompetitionDisplaySetting> competitionSettings;
    ViewLayerPair competitionListViewLayerPair;
    /// Stands for the rewards in a preview.
    ViewLayerPair collectedRewardViewLayerPair;

    UserCompetitions allUserCompetitions;
    UserCompetitions canCollectUserCompetitions;
    /// In the list that is displayed.
    int currentUserCompetitionIndex = 0;
    int currentUserCompetitionTicks = 0;
};

} // namespace Pellory

#pragma once

#include "game/events/ui/competitions/competition_widget_data_factory.h"

namespace Pellory {

class CompetitionDetailWidgetDataFactory {
public:
    /// Fills `data` with the contest's card and the player's standing, and `cells` with what the view lists.
    static void Populate(const ValueDictionary& data, const ValueList& cells, const Competition& competition,
                         const Ref<CompetitionInstance>& instance, const Ref<UserCompetition>& userCompetition,
                         const CompetitionWidgetDataFactory::ParticipantRewardData& rewardData,
                         const CompetitionDisplaySetting& settings);
    /// A cell with a copy of `data`.
    static ValueDictionary CreateCellData(std::string_view cellIdentifier, const ValueDictionary& data = {});
};

} // namespace Pellory

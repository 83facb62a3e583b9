#pragma once

#include "game/events/ui/competitions/competition_widget_data_factory.h"

namespace Pellory {

class CompetitionDetailWidgetDataFactory {
public:
    /// Fills `data` with the competition's card and the player's progress, and `cells` with all cells of the detail
    /// view.
    static void Populate(const DictionaryRef& data, const ListRef& cells, const Competition& competition,
                         const Ref<CompetitionInstance>& instance, const Ref<UserCompetition>& userCompetition,
                         const CompetitionWidgetDataFactory::ParticipantRewardData& rewardData,
                         const CompetitionDisplaySetting& settings);
    /// Returns the data of a new cell, which contains a copy of `data`.
    static DictionaryRef CreateCellData(std::string_view cellIdentifier, const DictionaryRef& data = {});
};

} // namespace Pellory

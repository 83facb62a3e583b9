/*
 * Turns the state of one competition into the flat, ordered list of cells that its detail view
 * shows. `Populate` first fills a shared dictionary, then rebuilds the list from top to bottom, so
 * the order of its calls is the order on screen. Cells about the competition itself get a copy of
 * that dictionary, while those for ways to earn points, levels and rewards get their own data.
 * Sections that depend on a list are left out when this list is empty.
 */
#include "game/events/ui/competitions/competition_detail_widget_data_factory.h"

#include "foundation/localization/localized_string.h"
#include "game/events/records/competition.h"

namespace Pellory {
namespace {

void AddHead(const ListRef& cells, const LocalizedString& title) {
    cells.Add(CompetitionDetailWidgetDataFactory::CreateCellData("head", {{"section_title", title}}));
}

void AddTitle(const ListRef& cells, const std::string& title) {
    cells.Add(
        CompetitionDetailWidgetDataFactory::CreateCellData("competition_name_title", {{"competition_title", title}}));
}

/// Adds a section about reward levels. It contains a cell for each level, followed by cells for the rewards of this
/// level.
void AddRewards(const ListRef& cells, const LocalizedString& title, const ListRef& levels) {
    using Self = CompetitionDetailWidgetDataFactory;
    // Without levels, neither the title nor the footer appears.
    if (levels.IsEmpty())
        return;
    AddTitle(cells, title);
    for (const Value& level : levels) {
        // Two levels with three and one rewards give eight cells: the title, two level cells, four
        // reward cells and one footer.
        cells.Add(Self::CreateCellData("reward_title", level.AsDictionary()));
        for (const Value& reward : level.Get("reward_items_list").AsList())
            cells.Add(Self::CreateCellData("reward_item", reward.AsDictionary()));
    }
    cells.Add(Self::CreateCellData("footer"));
}

} // namespace

DictionaryRef CompetitionDetailWidgetDataFactory::CreateCellData(std::string_view cellIdentifier,
                                                                 const DictionaryRef& data) {
    // Starts a new dictionary, so a caller can add keys to the cell without changing `data`. The
    // identifier goes in first, so `data` must not have a `cell_identifier` key of its own.
    const DictionaryRef cell{{"cell_identifier", cellIdentifier}};
    for (const auto& [key, value] : data)
        cell.Set(key, value);
    return cell;
}

void CompetitionDetailWidgetDataFactory::Populate(const DictionaryRef& data, const ListRef& cells,
                                                  const Competition& competition,
                                                  const Ref<CompetitionInstance>& instance,
                                                  const Ref<UserCompetition>& userCompetition,
                                                  const CompetitionWidgetDataFactory::ParticipantRewardData& rewardData,
                                                  const CompetitionDisplaySetting& settings) {
    using Factory = CompetitionWidgetDataFactory;
    // Has to come before the cells are built, because they copy the entries that `data` holds at
    // that moment.
    Factory::PopulateCompetitionInstance(data, instance, userCompetition, rewardData, settings);
    const ListRef waysToEarnPoints =
        Factory::PopulateCompetitionActionGroupSets(competition, userCompetition, settings);
    const ListRef tiers = Factory::PopulateUserCompetitionFixedLevels(userCompetition, rewardData);
    const ListRef ranks = Factory::PopulateUserCompetitionLeaderboardLevels(userCompetition, rewardData, settings);

    // The caller passes the same list on every update, so without this the cells of the last
    // update would stay above the new ones.
    cells.Clear();
    cells.Add(CreateCellData("competition_image", data));
    cells.Add(CreateCellData("competition_name_title", data));
    AddHead(cells, "Progress");
    cells.Add(CreateCellData("competition_rank_points", data));
    if (!tiers.IsEmpty()) {
        const DictionaryRef progress = CreateCellData("competition_progress_bar", data);
        // Only this cell gets the tiers, which appear again below as a section with their rewards.
        progress["tier_list"] = tiers;
        cells.Add(progress);
    }
    if (UserCompetitionExtension::CanCollect(*userCompetition))
        cells.Add(CreateCellData("competition_collect_button", data));
    AddHead(cells, "Description");
    cells.Add(CreateCellData("competition_description", data));
    if (!waysToEarnPoints.IsEmpty())
        AddHead(cells, "Ways to Earn Points");
    for (const Value& way : waysToEarnPoints)
        cells.Add(CreateCellData("ways", way.AsDictionary()));
    cells.Add(CreateCellData("footer"));
    AddRewards(cells, "Star Rewards", tiers);
    AddRewards(cells, "Leaderboard Rewards", ranks);
}

} // namespace Pellory

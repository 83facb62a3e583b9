#include "engine/data/type_registry.h"
#include "foundation/localization/localization_service.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/cell_list.h"
#include "game/groups/model/ally_api.h"
#include "game/groups/model/ally_store.h"
#include "game/groups/records/ally_packets.h"
#include "game/groups/ui/allies/ally_list_populator.h"
#include "game/groups/ui/allies/ally_widget_data_factory.h"
#include "game/heroes/model/hero_attribute_utils.h"
#include "game/heroes/records/hero_stats.h"
#include "game/heroes/ui/hero_stats_display_setting.h"
#include "game/inventory/model/resource_utility.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Shows the total bonuses of the player's hired allies, and below them a list of these allies.
class HiredAlliesPopulator final : public AllyListPopulator {
public:
    static void Describe(Fields<HiredAlliesPopulator>& fields);

protected:
    void StartRuntimePopulating() override;

private:
    void FetchAllies();
    void Refill();

    Ref<HeroStatsDisplaySetting> heroStatsDisplaySetting;
    /// The cell that is shown if the player has no allies.
    const DictionaryRef noAlliesCell{{"cell_identifier", "no_allies"}};
    AwaitedList listStatus{*this, noAlliesCell};
    /// The allies that the player had hired when the list was last requested. Allies that were dropped since then stay
    /// in the list, so that the player can hire them again.
    std::vector<Ref<Ally>> hiredAllies;
};

/// Returns the value of an attribute group for allies as a text: `baseValue`, increased by the player's attributes.
/// Attributes that only count for certain heroes are left out.
std::string BonusText(const std::string& attributeGroup, int baseValue) {
    return AllyWidgetDataFactory::FormatMultiplier(
        AttributeService::Query(attributeGroup, static_cast<float>(baseValue), /*context=*/{},
                                HeroAttributeUtils::GetAttributeSourceFilterFnMany(/*heroTypes=*/{})));
}

} // namespace

void HiredAlliesPopulator::Describe(Fields<HiredAlliesPopulator>& fields) {
    fields.Inherit<AllyListPopulator>().Add("heroStatsDisplaySetting", &HiredAlliesPopulator::heroStatsDisplaySetting);
}

void HiredAlliesPopulator::StartRuntimePopulating() {
    AllyStore& store = AllyStore::Instance();
    CallNowAndOnChange(&HiredAlliesPopulator::Refill, store.observableAllyStatsInfo, store.otherAllies);
    FetchAllies();
}

void HiredAlliesPopulator::FetchAllies() {
    const auto onSuccess = [this](const Ref<AlliesPacket>& packet) {
        hiredAllies = packet->allies;
        Refill();
    };
    const auto call = listStatus.TrackCall(/*repeatAfterFailure=*/{this, &HiredAlliesPopulator::FetchAllies});
    AllyAPI::GetAllies({this, call.OnSuccess(onSuccess)}, {this, call.OnFailure()}, /*retry=*/true);
}

void HiredAlliesPopulator::Refill() {
    const Ref<AllyStatsInfo> storedStats = AllyStore::Instance().GetAllyStatsInfo();
    const AllyStatsInfo allyStats = storedStats ? *storedStats : AllyStatsInfo();
    const CellList cells;
    cells.Add("header", {{"title", LocalizedString("Info")}});
    WriteAllyCount(cells.Add("ally_count"));
    cells.Add("total_cost",
              {{"total_cost_text", LocalizationUtility::FormatDecimal(
                                       allyStats.totalCost, /*shortenFromThisNumber=*/NameOfNumber::M_MILLION)},
               {"cost_icon_address", ResourceUtility::GetIconName(AllyExtension::costResource)}});
    // Writes by how much the allies increase each stat. The player's attributes can increase this bonus.
    for (const char* stat : AbstractHeroStats::INFLUENCE_STATS) {
        const int bonusOfAllies = AllyStatsInfoExtension::GetMultiplier(allyStats, stat);
        cells.Add("bonus",
                  {{"stat_name", LocalizedString(LocalizationService::CurrentCultureInfo().ToTitleCase(stat))},
                   {"stat_icon_address", heroStatsDisplaySetting->GetStatIconAddress(stat)},
                   {"amount_text", BonusText(/*attributeGroup=*/PelloryAttributeGroups::GetAllyBonus(stat),
                                             /*baseValue=*/bonusOfAllies)},
                   // The limit of the bonus in a fight, which comes from attributes alone. No view shows it now.
                   {"max_drama_amount_text",
                    BonusText(PelloryAttributeGroups::GetMaxAllyDramaBonus(stat), /*baseValue=*/0)}});
    }
    cells.Add("header", {{"title", LocalizedString("My allies")}});
    for (const Value& cell : UpdateAlliesAndBuildCells(hiredAllies, /*initiallyHiredByMe=*/true))
        cells.Add(cell.AsDictionary());
    listStatus.SetIsEmpty(hiredAllies.empty());
    if (hiredAllies.empty())
        cells.Add(noAlliesCell);
    widgetData["info_list"] = cells;
}

const Registration hiredAlliesPopulator([](TypeRegistry& types) { types.Add<HiredAlliesPopulator>(); });

} // namespace Pellory

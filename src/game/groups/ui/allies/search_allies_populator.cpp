#include "game/groups/ui/allies/search_allies_populator.h"

#include "engine/data/type_registry.h"
#include "engine/text/input_field.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/player_facing_errors.h"
#include "game/groups/model/ally_api.h"
#include "game/groups/model/ally_store.h"
#include "game/groups/ui/allies/ally_display_setting.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/resource_utility.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "runtime/text.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Reads only the digits of the text, and ignores other characters such as separators. Returns the highest possible
/// number if the text has too many digits.
int64_t ParseCost(std::string text) {
    std::erase_if(text, [](char character) { return character < '0' || character > '9'; });
    if (text.empty())
        return 0;
    return TryParse<int64_t>(text).value_or(std::numeric_limits<int64_t>::max());
}

} // namespace

void SearchAlliesPopulator::Describe(Fields<SearchAlliesPopulator>& fields) {
    using Self = SearchAlliesPopulator;
    fields.Inherit<AllyListPopulator>()
        .Add("profileMiniView", &Self::profileMiniView)
        .Add("searchModeTabOrder", &Self::searchModeTabOrder)
        .Add("minCostInput", &Self::minCostInput)
        .Add("maxCostInput", &Self::maxCostInput)
        .Add("usernameInput", &Self::usernameInput);
}

void SearchAlliesPopulator::RegisterCallbacks() {
    using Self = SearchAlliesPopulator;
    AllyListPopulator::RegisterCallbacks();
    if (useDesignerData)
        return;
    AddCallback("on_search_tab_change", &Self::OnSearchTabChange);
    AddCallback("on_refresh", &Self::OnRefresh);
    AddCallback("on_avatar_clicked", [this](int /*avatarId*/, const Ref<User>& user) {
        ViewManager::Instance().PresentView(profileMiniView, ProfileMiniPopulator::BuildArgs(user));
    });
}

void SearchAlliesPopulator::RuntimeInitialize() {
    for (const SearchMode mode : searchModeTabOrder)
        searchTabList.Add(DictionaryRef{
            {"tab", mode},
            {"is_on", mode == searchMode},
            {"contents",
             DictionaryRef{{"cost_icon_address", ResourceUtility::GetIconName(AllyExtension::costResource)}}}});
    widgetData["search_tab_list"] = searchTabList;
    OnAlliesUpdate();
}

void SearchAlliesPopulator::StartRuntimePopulating() {
    AllyStore& store = AllyStore::Instance();
    CallNowAndOnChange(&SearchAlliesPopulator::OnAlliesUpdate, store.otherAllies, store.observableAllyStatsInfo);
    // This function runs each time the page is shown. It only starts a search on the tab with the costs.
    if (searchMode != SearchMode::CostRange)
        return;
    // A cost range that the player has edited before is kept.
    if (costRangeEdited)
        ValidateCostRangeAndSearch();
    else
        PrefillCostRangeAndSearch();
}

void SearchAlliesPopulator::OnAlliesUpdate() {
    WriteAllyCount(widgetData);
    widgetData["search_list"] = UpdateAlliesAndBuildCells(searchedAllies);
    widgetData["search_count"] = searchedAllies.size();
    listStatus.SetIsEmpty(searchedAllies.empty());
}

void SearchAlliesPopulator::OnSearchTabChange(int index) {
    for (int i = 0; i < searchTabList.Count(); ++i)
        searchTabList[i].AsDictionary()["is_on"] = i == index;
    searchMode = searchTabList.Get(index).Get("tab").AsOr(searchMode);
    SetDirty();
}

void SearchAlliesPopulator::OnRefresh() {
    if (searchMode == SearchMode::Username)
        OnUsernameInputEndEdit();
    else
        ValidateCostRangeAndSearch();
}

void SearchAlliesPopulator::PrefillCostRangeAndSearch() {
    const auto ownedAmount = SaturatingCast<int64_t>(
        ResourceStore::Instance().GetDisplayedAmount(static_cast<int>(AllyExtension::costResource)));
    maxCostInput->SetText(LocalizationUtility::FormatDecimal(ownedAmount));
    if (ownedAmount > 0)
        ValidateCostRangeAndSearch();
}

void SearchAlliesPopulator::OnCostRangeEndEdit() {
    costRangeEdited = true;
    ValidateCostRangeAndSearch();
}

void SearchAlliesPopulator::ValidateCostRangeAndSearch() {
    const int64_t minCost = ParseCost(minCostInput->GetText());
    const int64_t maxCost = ParseCost(maxCostInput->GetText());
    minCostInput->SetText(LocalizationUtility::FormatDecimal(minCost));
    maxCostInput->SetText(LocalizationUtility::FormatDecimal(maxCost));
    if (maxCost < 1)
        ShowErrorMessageToPlayer(allyDisplaySetting->zeroMaxCostSearchError);
    else if (maxCost < minCost)
        ShowErrorMessageToPlayer(allyDisplaySetting->minCostGreaterThanMaxCostSearchError);
    else
        SearchByCost(maxCost, minCost);
}

void SearchAlliesPopulator::SearchByCost(int64_t maxCost, int64_t minCost) {
    const Callback<> searchAgain{this, [=, this] { SearchByCost(maxCost, minCost); }};
    // Once the player has edited the cost range, a search counts as theirs, and a failure is shown in a message box.
    // Before that, a search that fails while the list is empty is repeated automatically.
    const auto call =
        costRangeEdited ? listStatus.TrackSearch(searchAgain) : listStatus.TrackCallWithAlertIfFilled(searchAgain);
    AllyAPI::SearchAllies(
        maxCost, minCost,
        {this, call.OnSuccess([this](const auto& packet) { ShowFoundAllies(SearchMode::CostRange, packet->allies); })},
        {this, call.OnFailure()}, /*retry=*/true);
}

void SearchAlliesPopulator::OnUsernameInputEndEdit() {
    const auto call = listStatus.TrackSearch(/*repeatAfterFailure=*/{this, &SearchAlliesPopulator::OnRefresh});
    AllyAPI::SearchAlliesByUsername(
        usernameInput->GetText(),
        {this, call.OnSuccess([this](const auto& packet) { ShowFoundAllies(SearchMode::Username, packet->allies); })},
        {this, call.OnFailure()}, /*retry=*/true);
}

void SearchAlliesPopulator::ShowFoundAllies(SearchMode mode, const std::vector<Ref<Ally>>& allies) {
    // Shows the found allies only if the player is still on the tab of this search. Otherwise, `listStatus` forgets the
    // search, so that the current tab doesn't say that nobody was found.
    if (mode == searchMode)
        searchedAllies = allies;
    else
        listStatus.Reset();
    OnAlliesUpdate();
}

const Registration searchAlliesPopulator([](TypeRegistry& types) {
    types.Add<SearchAlliesPopulator>()
        .Method("OnCostRangeEndEdit", &SearchAlliesPopulator::OnCostRangeEndEdit)
        .Method("OnUsernameInputEndEdit", &SearchAlliesPopulator::OnUsernameInputEndEdit);
});

} // namespace Pellory

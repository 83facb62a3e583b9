#include "game/groups/ui/allies/search_allies_populator.h"

#include "engine/text/input_field.h"
#include "foundation/localization/localization_utility.h"
#include "game/boot/pellory_application.h"
#include "game/groups/model/ally_api.h"
#include "game/groups/model/ally_store.h"
#include "game/groups/ui/allies/ally_display_setting.h"
#include "game/hud/ui/profile_mini_populator.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/resource_utility.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "runtime/text.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Self = SearchAlliesPopulator;

/// Whatever stands between the digits, such as separators, is passed over. More than can be counted is the most there
/// is.
int64_t ParseCost(std::string text) {
    std::erase_if(text, [](char character) { return character < '0' || character > '9'; });
    if (text.empty())
        return 0;
    return TryParse<int64_t>(text).value_or(std::numeric_limits<int64_t>::max());
}

} // namespace

void Self::Describe(Fields<Self>& fields) {
    fields.Inherit<AllyListPopulator>()
        .Add("profileMiniView", &Self::profileMiniView)
        .Add("searchModeTabOrder", &Self::searchModeTabOrder)
        .Add("minCostInput", &Self::minCostInput)
        .Add("maxCostInput", &Self::maxCostInput)
        .Add("usernameInput", &Self::usernameInput);
}

void Self::RegisterCallbacks() {
    AllyListPopulator::RegisterCallbacks();
    if (useDesignerData)
        return;
    AddCallback("on_search_tab_change", &Self::OnSearchTabChange);
    AddCallback("on_refresh", &Self::OnRefresh);
    AddCallback("on_avatar_clicked", &Self::OnAvatarClicked);
}

void Self::RuntimeInitialize() {
    for (const SearchMode mode : searchModeTabOrder)
        searchTabList.Add(ValueDictionary{
            {"tab", mode},
            {"is_on", mode == searchMode},
            {"contents", ValueDictionary{{"cost_icon_address", ResourceUtility::GetIconName(ResourceType::RES2)}}}});
    widgetData["search_tab_list"] = searchTabList;
    OnAlliesUpdate();
}

void Self::StartRuntimePopulating() {
    AllyStore& store = AllyStore::Instance();
    KeepFilled(&Self::OnStatsUpdate, store.observableAllyStatsInfo);
    KeepFilled(&Self::OnAlliesUpdate, store.otherAllies);
    if (searchMode != SearchMode::CostRange)
        return;
    if (costRangeEdited)
        ValidateCostRangeAndSearch();
    else
        PrefillCostRange();
}

void Self::OnAlliesUpdate() {
    widgetData["search_list"] = CellsOf(searchedAllies);
    widgetData["search_count"] = searchedAllies.size();
}

void Self::OnSearchTabChange(int index) {
    for (int i = 0; i < searchTabList.Count(); ++i)
        searchTabList[i].AsDictionary()["is_on"] = i == index;
    searchMode = searchTabList.Get(index).Get("tab").AsOr(searchMode);
    SetDirty();
}

void Self::OnRefresh() {
    if (searchMode == SearchMode::Username)
        OnUsernameInputEndEdit();
    else
        ValidateCostRangeAndSearch();
}

void Self::OnAvatarClicked(int /*avatarId*/, const Ref<User>& user) {
    ViewManager::Instance().PresentView(profileMiniView, ProfileMiniPopulator::BuildArgs(user));
}

void Self::PrefillCostRange() {
    const auto held =
        SaturatingCast<int64_t>(ResourceStore::Instance().GetDisplayedAmount(static_cast<int>(ResourceType::RES2)));
    maxCostInput->SetText(LocalizationUtility::FormatDecimal(held));
    if (held > 0)
        ValidateCostRangeAndSearch();
}

void Self::OnCostRangeEndEdit() {
    costRangeEdited = true;
    ValidateCostRangeAndSearch();
}

void Self::ValidateCostRangeAndSearch() {
    const int64_t minCost = ParseCost(minCostInput->GetText());
    const int64_t maxCost = ParseCost(maxCostInput->GetText());
    minCostInput->SetText(LocalizationUtility::FormatDecimal(minCost));
    maxCostInput->SetText(LocalizationUtility::FormatDecimal(maxCost));
    if (maxCost < 1)
        PelloryApplication::ShowErrorMessageToPlayer(allyDisplaySetting->zeroMaxCostSearchError);
    else if (maxCost < minCost)
        PelloryApplication::ShowErrorMessageToPlayer(allyDisplaySetting->minCostGreaterThanMaxCostSearchError);
    else
        SearchByCost(minCost, maxCost);
}

void Self::SearchByCost(int64_t minCost, int64_t maxCost) {
    lastMinCost = minCost;
    lastMaxCost = maxCost;
    const auto onSuccess = [this, minCost, maxCost](const Ref<AlliesPacket>& packet) {
        if (searchMode == SearchMode::CostRange && lastMinCost == minCost && lastMaxCost == maxCost)
            ShowFound(packet);
    };
    AllyAPI::SearchAllies(maxCost, minCost, {this, onSuccess}, PelloryApplication::GetPlayerFacingFailureCallback(),
                          /*retry=*/true);
}

void Self::OnUsernameInputEndEdit() {
    lastUsername = usernameInput->GetText();
    const auto onSuccess = [this, username = lastUsername](const Ref<AlliesPacket>& packet) {
        if (searchMode == SearchMode::Username && lastUsername == username)
            ShowFound(packet);
    };
    AllyAPI::SearchAlliesByUsername(lastUsername, {this, onSuccess},
                                    PelloryApplication::GetPlayerFacingFailureCallback(), /*retry=*/true);
}

void Self::ShowFound(const Ref<AlliesPacket>& packet) {
    searchedAllies = packet->allies;
    OnAlliesUpdate();
    SetDirty();
}

} // namespace Pellory

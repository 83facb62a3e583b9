#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/groups/records/ally_packets.h"
#include "game/groups/ui/allies/ally_list_populator.h"

namespace Engine {
class InputField;
}

namespace Pellory {

NAMED_ENUM(AllySearchMode, CostRange, Username);

/// Lets the player search for allies by cost, or by the name of the player who offers them.
class SearchAlliesPopulator final : public AllyListPopulator {
public:
    using SearchMode = AllySearchMode;

    // The input fields call this and the next function when the player has finished editing.
    void OnCostRangeEndEdit();
    void OnUsernameInputEndEdit();

    static void Describe(Fields<SearchAlliesPopulator>& fields);

protected:
    void RegisterCallbacks() override;
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void OnAlliesUpdate();

    void OnSearchTabChange(int index);
    void OnRefresh();

    void PrefillCostRangeAndSearch();
    void ValidateCostRangeAndSearch();
    void SearchByCost(int64_t maxCost, int64_t minCost);
    void ShowFoundAllies(SearchMode mode, const std::vector<Ref<Ally>>& allies);

    ViewLayerPair profileMiniView;
    std::vector<SearchMode> searchModeTabOrder;
    Handle<InputField> minCostInput;
    Handle<InputField> maxCostInput;
    Handle<InputField> usernameInput;

    SearchMode searchMode = SearchMode::CostRange;
    ListRef searchTabList;
    AwaitedList listStatus{*this, widgetData};
    std::vector<Ref<Ally>> searchedAllies;
    bool costRangeEdited = false;
};

} // namespace Pellory

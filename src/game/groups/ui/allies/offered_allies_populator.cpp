#include "engine/data/type_registry.h"
#include "game/common/ui/awaited_list.h"
#include "game/core/stores/user_store.h"
#include "game/groups/model/ally_api.h"
#include "game/groups/model/ally_store.h"
#include "game/groups/ui/allies/ally_list_populator.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

/// Lists the player's own heroes whom other players can hire as allies.
class OfferedAlliesPopulator final : public AllyListPopulator {
protected:
    void StartRuntimePopulating() override;

private:
    void OnOfferedAlliesUpdate();
    void OnHeroesUpdate();

    AwaitedList listStatus{*this, widgetData};
};

} // namespace

void OfferedAlliesPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&OfferedAlliesPopulator::OnOfferedAlliesUpdate, AllyStore::Instance().offeredAllies);
    CallNowAndOnChange(&OfferedAlliesPopulator::OnHeroesUpdate, HeroStore::Instance().userHeroes);
}

void OfferedAlliesPopulator::OnOfferedAlliesUpdate() {
    std::vector<Ref<Ally>> offered = AllyStore::Instance().offeredAllies.Values();
    Sort(offered, AllyComparer());
    widgetData["ally_list"] = UpdateAlliesAndBuildCells(offered);
    widgetData["ally_count"] = offered.size();
    listStatus.SetIsEmpty(offered.empty());
}

void OfferedAlliesPopulator::OnHeroesUpdate() {
    // Requests nothing if the store already has all allies that the player offers. These are all of the player's own
    // heroes, which `GetHiredHeroes` returns, so it is enough to compare the numbers.
    if (AllyStore::Instance().offeredAllies.Count() >= HeroStoreUtils::GetHiredHeroes().Count())
        return;
    const auto call = listStatus.TrackCall(/*repeatAfterFailure=*/{this, &OfferedAlliesPopulator::OnHeroesUpdate});
    // `AllyStore` receives the allies in the answer.
    AllyAPI::GetOfferedAllies(UserStore::Instance().UserId(), {this, call.OnSuccess()}, {this, call.OnFailure()},
                              /*retry=*/true);
}

const Registration offeredAlliesPopulator([](TypeRegistry& types) { types.Add<OfferedAlliesPopulator>(); });

} // namespace Pellory

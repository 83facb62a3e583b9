/*
 * Checks the player's actions on heroes against local data and sends those that pass to HeroAPI.
 * The obstacle functions return a reason as text, where an empty text means go ahead, and
 * FailWithToast shows that reason and runs the failure callback. When UIInventoryService finds too
 * few items or resources, only the failure callback runs here. After a request, the success
 * callback runs without the server's answer, except that UnassignHero passes on the hero's record
 * from HeroStore. The march checks stand apart: they send nothing and report through a toast and a
 * bool.
 */
#include "game/heroes/ui/ui_hero_service.h"

#include "foundation/localization/localized_string.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/tables/tech_tree_view.h"
#include "game/heroes/model/hero_api.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero_rank.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/hero_timer.h"
#include "game/heroes/records/user_hero.h"
#include "game/home/model/user_land_state_extension.h"
#include "game/inventory/ui/ui_inventory_service.h"

namespace Pellory {
namespace {

/// Returns a callback that runs `success` without the server's answer.
HeroAPI::Success IgnoreAnswer(Completion<> success) {
    // The completion is captured by copy, because the parameter no longer exists when the answer
    // arrives.
    return [success](const Value&) { success(); };
}

/// Runs `failure` without an error answer, because no call is made.
void RunFailure(const RemoteFailureCallback<>& failure) {
    failure(Value(), std::string());
}

void FailWithToast(ToastType type, const std::string& reason, const RemoteFailureCallback<>& failure) {
    PelloryToastManager::Instance().ShowToastToPlayer(type, reason);
    RunFailure(failure);
}

std::string NameAtTier(int heroType, int heroTier) {
    const Ref<HeroTier> tier = HeroService::GetHeroTier(heroType, heroTier);
    // A tier that can't be found gives an empty name, so the message is still shown, only without
    // the name.
    return tier ? tier->name : std::string();
}

std::string NameOf(const UserHero& hero) {
    return NameAtTier(hero.heroType, hero.heroTier);
}

/// Returns the reason why the hero can't gain the next tier now, or an empty text if there is none. The costs are
/// checked elsewhere.
std::string TierObstacle(const UserHero& hero, const Ref<HeroTier>& next) {
    // This check must come first, because the next one reads fields of `next`. The message uses
    // the name at the current tier, as there is no later one.
    if (!next)
        return Format(LocalizedString("{0} has reached max Tier!"), NameOf(hero));
    // A hero can have another name at each tier. This message names the hero as they will be.
    if (hero.level < next->levelRequired)
        return Format(LocalizedString("{0} needs to be Level {1} to upgrade to Tier {2}!"), next->name,
                      next->levelRequired, next->heroTier);
    // Only one hero can gain a tier at a time.
    const auto& runningTierUps = HeroStore::Instance().heroTierTimers;
    // Besides letting the hero pass, this keeps front() below from being called on an empty list.
    if (runningTierUps.IsEmpty())
        return "";
    const Ref<HeroTierTimer> timer = runningTierUps.Values().front();
    // The running hero is also named as they will be: expectedValue serves as the tier number for
    // the lookup.
    return Format(LocalizedString("{0} is currently upgrading!"), NameAtTier(timer->heroType, timer->expectedValue));
}

std::string RankObstacle(const UserHero& hero) {
    // For a hero at rank 3 this looks up the row for rank 4, and a row that isn't active counts as
    // no further rank. If several obstacles apply, the player sees only the first, in the order
    // rank, tier, shards.
    const bool hasNextRank = IsActiveRow(HeroService::GetHeroRank(hero.heroType, hero.heroRank + 1));
    if (!hasNextRank)
        return Format(LocalizedString("{0}'s Talents are maxed!"), NameOf(hero));
    if (!UserHeroExtension::IsTierRequirementMetToRankUp(hero))
        return Format(LocalizedString("Increase {0}'s Tier first!"), NameOf(hero));
    if (!UserHeroExtension::IsShardRequirementMetToRankUp(hero))
        return Format(LocalizedString("You don't have enough {0} Razeze Pops."), NameOf(hero));
    return "";
}

HeroAPI::ItemAmounts ItemCosts(const HeroTier& tier) {
    HeroAPI::ItemAmounts items;
    for (const Ref<HeroTierCost>& cost : tier.tierCosts) {
        // The result holds ids and amounts but not the kind of reward, so another kind can't be
        // expressed in it. The exception leaves TierHero before anything is sent, and neither
        // callback runs.
        if (cost->rewardType != RewardType::ITEM)
            throw InvalidOperationError("Non-item hero tier cost currently unsupported");
        items.Set(cost->rewardId, cost->amount);
    }
    return items;
}

/// Tells the player why a march isn't possible. Always returns false, so that checks can return the result.
bool FailMarchCheck(const std::string& reason) {
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::MarchError, reason);
    return false;
}

} // namespace

void UIHeroService::LevelHero(const UserHero& hero, const Dictionary<int, int64_t>& items, Completion<> success,
                              RemoteFailureCallback<> failure) {
    if (UserHeroExtension::AtMaxLevel(hero))
        return FailWithToast(ToastType::HeroLevelUpError, LocalizedString("Tier up first."), failure);
    const bool hasTooFewItems = UIInventoryService::DisplayViewIfCounterUnitsUnmet(items);
    if (hasTooFewItems)
        return RunFailure(failure);
    // The callbacks are moved only here, after the last branch that may still need `failure`.
    // Moving them earlier would leave that branch with an emptied callback.
    HeroAPI::FeedHero(hero.heroType, items, IgnoreAnswer(std::move(success)),
                      GetPlayerFacingFailureCallback(std::move(failure)), /*retry=*/false);
}

void UIHeroService::TierHero(const UserHero& hero, Completion<> success, RemoteFailureCallback<> failure) {
    const int nextTierNumber = hero.heroTier + 1;
    const Ref<HeroTier> nextTier = HeroService::GetHeroTier(hero.heroType, nextTierNumber);
    // An empty reason also guarantees that nextTier isn't null, which the dereferences below rely
    // on.
    if (const std::string reason = TierObstacle(hero, nextTier); !reason.empty())
        return FailWithToast(ToastType::HeroTierUpError, reason, failure);
    const HeroAPI::ItemAmounts items = ItemCosts(*nextTier);
    // The item check runs only if the resource check passes, so a player who lacks both is first
    // told about the resources.
    const bool lacksResourcesOrItems =
        UIInventoryService::DisplayViewIfResourcesUnmet(nextTier->costRes1, nextTier->costRes2, nextTier->costRes3,
                                                        nextTier->costRes4) ||
        UIInventoryService::DisplayViewIfCounterUnitsUnmet(items);
    if (lacksResourcesOrItems)
        return RunFailure(failure);
    // The request names the tier to reach, for example 4 for a hero at tier 3, so a retry carries
    // the same target instead of asking for one tier more.
    HeroAPI::TierHero(hero.heroType, nextTierNumber, /*usePoints=*/false, items, IgnoreAnswer(std::move(success)),
                      GetPlayerFacingFailureCallback(std::move(failure)), /*retry=*/true);
}

void UIHeroService::RankHero(const UserHero& hero, Completion<> success, RemoteFailureCallback<> failure) {
    if (const std::string reason = RankObstacle(hero); !reason.empty())
        return FailWithToast(ToastType::HeroRankUpError, reason, failure);
    HeroAPI::RankUp(hero.heroType, hero.heroRank + 1, /*usePoints=*/false, IgnoreAnswer(std::move(success)),
                    GetPlayerFacingFailureCallback(std::move(failure)), /*retry=*/true);
}

void UIHeroService::ChooseStartingHero(int heroType, Completion<> success, RemoteFailureCallback<> failure) {
    HeroAPI::ChooseStartingHero(heroType, IgnoreAnswer(std::move(success)),
                                GetPlayerFacingFailureCallback(std::move(failure)), /*retry=*/false);
}

void UIHeroService::AssignHero(int heroType, const UserLandState& land, Completion<> success,
                               RemoteFailureCallback<> failure) {
    HeroAPI::AssignHero(heroType, UserLandStateExtension::IsDefence(land), land.landId,
                        IgnoreAnswer(std::move(success)), GetPlayerFacingFailureCallback(std::move(failure)),
                        /*retry=*/false);
}

void UIHeroService::UnassignHero(int heroType, Completion<void(const Ref<UserHero>&)> success,
                                 RemoteFailureCallback<> failure) {
    HeroAPI::UnassignHero(
        heroType, [=](const Value&) { success(HeroStore::Instance().userHeroes.Get(heroType)); },
        GetPlayerFacingFailureCallback(std::move(failure)), /*retry=*/false);
}

// The null check has to stay first, because all later checks read the record. The order also picks
// the message: a hero who is healing with health 0 is reported as Destressing, not as too
// Stressed.
bool UIHeroService::ValidateIfHeroIsAvailable(const Ref<UserHero>& hero) {
    if (!hero)
        return FailMarchCheck(LocalizedString("You haven't met this Razeze yet!"));
    if (!hero->postId)
        return FailMarchCheck(Format(LocalizedString("Move {0} in first!"), NameOf(*hero)));
    if (UserHeroExtension::IsHealing(*hero))
        return FailMarchCheck(Format(LocalizedString("{0} is Destressing!"), NameOf(*hero)));
    if (hero->health <= 0)
        return FailMarchCheck(Format(LocalizedString("{0} is too Stressed!"), NameOf(*hero)));
    return true;
}

bool UIHeroService::ValidateIfHeroIsSendableFromHome(int64_t heroType) {
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(static_cast<int>(heroType));
    // An unknown hero type gives a null record, which this call rejects with its own toast. After
    // it passes, the hero can be dereferenced, and no second toast follows a failure.
    if (!ValidateIfHeroIsAvailable(hero))
        return false;
    if (!UserHeroExtension::IsHome(*hero))
        return FailMarchCheck(Format(LocalizedString("{0} isn't home!"), NameOf(*hero)));
    return true;
}

bool UIHeroService::ValidateSendableHeroesAvailable() {
    // This only asks whether the list of posted heroes is empty. It doesn't run
    // ValidateIfHeroIsAvailable on them, so a pass doesn't promise that one of them can march.
    if (HeroStoreUtils::GetPostedHeroTypes().empty())
        return FailMarchCheck("No Razezes are living in Rooms!");
    return true;
}

} // namespace Pellory

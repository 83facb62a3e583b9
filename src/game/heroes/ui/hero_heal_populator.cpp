#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/player_facing_errors.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/heroes/model/hero_api.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/inventory/model/player_balances.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "runtime/fields.h"
#include "ui/utility/looper.h"

#include <algorithm>

namespace Pellory {
namespace {

/// The view for healing the heroes who have a room. It shows one hero at a time. It begins with the hero in its
/// arguments, or else with the hero who needs healing most.
class HeroHealPopulator final : public ViewWidgetPopulator {
public:
    /// Compares how urgently two heroes need healing. Returns a negative number if the view shows `first` before
    /// `second`.
    static int UserHeroHealthRemainingComparison(const UserHero& first, const UserHero& second);

    static void Describe(Fields<HeroHealPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override { ReadArguments(args, startingHeroType); }
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void ChooseHeroesToShow();
    /// The current record of the hero shown. Null if no hero has a room.
    Ref<UserHero> CurrentHero() const;

    void RefillWidgetData();
    void PopulateHero(const UserHero& hero);
    void PopulateHealing(const UserHero& hero);

    void ShowNextRoommate();
    void ShowPreviousRoommate();
    void OnHealClicked();
    void OnSpeedupHealClicked(const Ref<AbstractTimerTracker>& tracker);

    LocalizedString awayMessage = "This roommate is out and about. Wait for them to come home before healing.";

    std::optional<int> startingHeroType;
    /// The heroes in the order in which the player goes through them. It isn't updated when the heroes change, so that
    /// the order stays the same while the view exists.
    std::optional<Looper<Ref<UserHero>>> heroLooper;
    int missingHealth = 0;
    std::vector<Ref<Reward>> healCosts;
};

} // namespace

int HeroHealPopulator::UserHeroHealthRemainingComparison(const UserHero& first, const UserHero& second) {
    const auto sortKey = [](const UserHero& hero) {
        return std::tuple(UserHeroExtension::IsHealing(hero), UserHeroExtension::AtMaxHealth(hero),
                          !UserHeroExtension::IsHome(hero), UserHeroExtension::GetHealthPercentage(hero));
    };
    return Compare(sortKey(first), sortKey(second));
}

void HeroHealPopulator::RuntimeInitialize() {
    using Self = HeroHealPopulator;
    AddCallback("on_show_next", &Self::ShowNextRoommate);
    AddCallback("on_show_prev", &Self::ShowPreviousRoommate);
    AddCallback("on_heal", &Self::OnHealClicked);
    AddCallback("on_speedup", &Self::OnSpeedupHealClicked);
}

void HeroHealPopulator::StartRuntimePopulating() {
    HeroStore& heroes = HeroStore::Instance();
    CallNowAndOnChange(&HeroHealPopulator::RefillWidgetData, heroes.userHeroes, heroes.heroHealingTimers,
                       PlayerBalances);
}

void HeroHealPopulator::StopRuntimePopulating() {
    HeroStore::Instance().AcknowledgeHeroesForHealBadge();
}

void HeroHealPopulator::ChooseHeroesToShow() {
    const std::vector<int> postedHeroTypes = HeroStoreUtils::GetPostedHeroTypes();
    if (postedHeroTypes.empty())
        return;
    // Begins with the hero from the view's arguments only if this hero has a room, because the view shows no others.
    const bool canStartAtHero = startingHeroType && std::ranges::count(postedHeroTypes, *startingHeroType) > 0;
    heroLooper = HeroService::GetHeroLooper(canStartAtHero ? startingHeroType : std::nullopt, /*hired=*/true,
                                            /*posted=*/true, UserHeroHealthRemainingComparison);
}

Ref<UserHero> HeroHealPopulator::CurrentHero() const {
    return heroLooper ? HeroStore::Instance().userHeroes.Get(heroLooper->GetCurrentKey()) : nullptr;
}

void HeroHealPopulator::RefillWidgetData() {
    if (!CurrentHero())
        ChooseHeroesToShow();
    const Ref<UserHero> hero = CurrentHero();
    if (!hero) {
        // The view's stars read their value from this dictionary. Without a hero, it is empty.
        widgetData["roomy_star_tier"] = DictionaryRef();
        widgetData["page_count"] = 0;
        return;
    }
    missingHealth = std::max(0, UserHeroExtension::GetMaxHealth(*hero) - hero->health);
    healCosts = UserHeroExtension::GetHeroHealCosts(*hero, missingHealth);
    PopulateHero(*hero);
    PopulateHealing(*hero);
}

void HeroHealPopulator::PopulateHero(const UserHero& hero) {
    const int maxHealth = UserHeroExtension::GetMaxHealth(hero);
    if (const Ref<Hero> techTreeHero = UserHeroExtension::GetHero(hero)) {
        techTreeHero->style.CopyTo(widgetData);
        widgetData["razeze_rarity_number"] = techTreeHero->rarity;
    }
    if (const Ref<HeroTier> tier = HeroWidgetDataFactory::CurrentOrFirstTier(hero)) {
        widgetData["razeze_name_text"] = tier->name;
        widgetData["razeze_image_address"] = tier->displayedAsset;
    }
    widgetData["navigation_link_params"] = DictionaryRef{{"hero_type", ToText(hero.heroType)}};
    widgetData["razeze_level_number"] = hero.level;
    // The view shows the tier as a number of stars.
    widgetData["roomy_star_tier"] = HeroWidgetDataFactory::PopulateStarLevel(hero.heroTier);
    widgetData["razeze_health_progress"] = UserHeroExtension::GetHealthPercentage(hero);
    widgetData["razeze_health_text"] =
        LocalizationUtility::FormatDecimal(hero.health) + "/" + LocalizationUtility::FormatDecimal(maxHealth);
    widgetData["is_razeze_away"] = UserHeroExtension::IsAway(hero);
    widgetData["page_number"] = heroLooper->GetDisplayPagination();
    widgetData["page_count"] = heroLooper->GetCount();
}

void HeroHealPopulator::PopulateHealing(const UserHero& hero) {
    const Ref<AbstractTimerTracker> tracker =
        TimerTrackingController::Instance().GetTracker(TimerType::HERO_HEALING, hero.heroType);
    // The hero counts as being healed until the server has removed the timer, even if no time remains.
    const bool isHealing = tracker && tracker->IsStarted();
    widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(tracker);
    widgetData["is_healing"] = isHealing;
    widgetData["slots_used_text"] =
        Format("{0}/{1}", HeroService::GetTotalHeroHealingSlotsUsed(), HeroService::GetMaxHeroHealingSlots());
    if (isHealing)
        return;
    const bool isHurt = missingHealth > 0;
    const int healSeconds = UserHeroExtension::GetHealTime(hero, missingHealth);
    widgetData["heal_time_text"] = LocalizationUtility::FormatTimeSpan(TimeSpan::FromSeconds(healSeconds));
    widgetData["has_heal_time"] = healSeconds > 0;
    widgetData["costs"] = isHurt ? RewardDetailWidgetDataFactory::PopulateCosts(/*dataList=*/{}, healCosts) : ListRef();
    widgetData["is_healing_needed"] = isHurt;
    const bool isBedFree = HeroService::HasFreeHealingSlot();
    const bool canHeal = isHurt && ICloneableRewardExtensions::CanAfford(healCosts) && !UserHeroExtension::IsAway(hero);
    widgetData["is_bed_free"] = isBedFree;
    widgetData["can_heal"] = canHeal;
    widgetData["can_heal_now"] = canHeal && isBedFree;
}

void HeroHealPopulator::ShowNextRoommate() {
    if (!heroLooper)
        return;
    heroLooper->MoveNext();
    RefillWidgetData();
    SetDirty();
}

void HeroHealPopulator::ShowPreviousRoommate() {
    if (!heroLooper)
        return;
    heroLooper->MovePrevious();
    RefillWidgetData();
    SetDirty();
}

void HeroHealPopulator::OnHealClicked() {
    const Ref<UserHero> hero = CurrentHero();
    if (!hero || UIInventoryService::DisplayViewIfCostsUnmet(healCosts))
        return;
    if (UserHeroExtension::IsAway(*hero))
        return ShowErrorMessageToPlayer(awayMessage);
    HeroAPI::HealHero(
        hero->heroType, missingHealth, healCosts,
        // The badge can then remind the player again of heroes who still need healing.
        [](const Value&) { HeroStore::Instance().UnacknowledgeHeroesForHealBadge(); }, GetPlayerFacingFailureCallback(),
        /*retry=*/false);
}

void HeroHealPopulator::OnSpeedupHealClicked(const Ref<AbstractTimerTracker>& tracker) {
    const Ref<UserHero> hero = CurrentHero();
    if (!hero)
        return;
    UIInventoryService::ConfirmSpeedup(tracker, [heroType = hero->heroType] {
        HeroAPI::SpeedupHeroHeal(heroType, /*success=*/{}, GetPlayerFacingFailureCallback(), /*retry=*/false);
    });
}

void HeroHealPopulator::Describe(Fields<HeroHealPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("awayMessage", &HeroHealPopulator::awayMessage);
}

const Registration heroHealPopulator([](TypeRegistry& types) { types.Add<HeroHealPopulator>(); });

} // namespace Pellory

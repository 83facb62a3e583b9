/*
 * Fills the page of a single hero and reacts to its buttons. The arguments set the hero type, then
 * `StartRuntimePopulating` calls `Refill` at once and again after each relevant change. `Refill`
 * fetches the record to show and lets the shared `RazezeDetailData` write most of the values. The
 * button callbacks read that same record when they run, to choose between an upgrade view and a
 * message that the maximum is reached.
 */
#include "game/heroes/ui/razeze_detail_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/rewards/reward_service.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/user_hero.h"
#include "game/inventory/model/player_balances.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

// The callbacks for upgrades dereference `userHero`, which is null until the first `Refill`, so
// they must not run before populating has started.
void RazezeDetailPopulator::RuntimeInitialize() {
    // `RazezeMaxedAttributeType` calls the tier `Star`, and the rank `Talent`.
    AddCallback("on_level_up", [this] {
        // `AtMaxLevel` is already true at the highest level of the hero's tier. A higher tier allows further levels.
        const bool isMaxed = UserHeroExtension::AtMaxLevel(*userHero) && UserHeroExtension::AtMaxTier(*userHero);
        // A hero at the level cap of a tier that isn't the last still gets the level-up view:
        // `AtMaxLevel` is true, `AtMaxTier` is false, so `isMaxed` is false.
        ViewUpgradeOrMaxedMessage(isMaxed, RazezeMaxedAttributeType::Level, levelUpViewPair);
    });
    AddCallback("on_tier_up", [this] {
        ViewUpgradeOrMaxedMessage(/*isMaxed=*/UserHeroExtension::AtMaxTier(*userHero), RazezeMaxedAttributeType::Star,
                                  tierUpViewPair);
    });
    AddCallback("on_rank_up", [this] {
        ViewUpgradeOrMaxedMessage(/*isMaxed=*/UserHeroExtension::AtMaxRank(*userHero), RazezeMaxedAttributeType::Talent,
                                  rankUpViewPair);
    });
    AddCallback("on_power_breakdown", [this] { detailData->ViewPowerBreakdown(heroType); });
    AddCallback("on_heal", [this] { detailData->ViewHeal(heroType); });
    AddCallback("on_bio", [this] { detailData->ViewBio(heroType); });
    AddCallback("on_shard_info", [this] { detailData->ViewShardInfo(); });
    AddCallback("on_ability_detail",
                [this](const ListRef& params) { detailData->ViewAbility(params, *GetViewController()); });
}

// Has to run before `StartRuntimePopulating`, which looks up and observes the hero type read here.
void RazezeDetailPopulator::RuntimeSetup(const ListRef& args) {
    std::optional<UserHeroExtension::ProgressionType> progression;
    ReadArguments(args, heroType, progression);
    if (progression)
        HeroProgressionButtons::AddNavigationHintForProgressionType(heroType, *progression,
                                                                    detailData->heroProgressionNavigationHints);
}

void RazezeDetailPopulator::StartRuntimePopulating() {
    // An unknown type closes the view before anything is observed, so `Refill` never runs for it.
    if (!HeroExtension::GetHero(heroType))
        return DismissView();
    HeroStore& heroes = HeroStore::Instance();
    // `KeyIn` narrows the observation to this hero's entry, so changes to other heroes don't
    // refill the page. Balances matter because they can decide whether an upgrade is affordable.
    CallNowAndOnChange(&RazezeDetailPopulator::Refill, KeyIn(heroes.userHeroes, heroType), heroes.heroTierTimers,
                       PlayerBalances);
}

void RazezeDetailPopulator::Refill() {
    // Fetched anew each time, since a change can replace the record, for example a preview by the
    // real one after hiring.
    userHero = RazezeDetailData::UserHeroToShow(heroType);
    // `PopulateShards` reads `userHero`, so it comes after the assignment. `Populate` leaves these
    // values alone for a hero who isn't active.
    if (!userHero->active)
        PopulateShards();
    widgetData["navigation_link_params"] = DictionaryRef{{"hero_type", ToText(heroType)}};
    detailData->Populate(widgetData, *userHero);
}

void RazezeDetailPopulator::PopulateShards() {
    const auto shard = RewardService::GetRewardTypeDetailFactory(RewardType::HERO_SHARD).GetDetail(heroType);
    widgetData["can_hire"] = HeroService::CanHireHeroType(heroType);
    // If there is no detail for the shard, an empty value replaces any earlier address.
    widgetData["shard_address"] = shard ? Value(shard->assetName) : Value();
    widgetData["current_shards_number"] = UserHeroExtension::GetShardsAtCurrentRank(*userHero);
    widgetData["required_shards_number"] = UserHeroExtension::GetRequiredShardsAtCurrentRank(*userHero);
    widgetData["shards_progress"] = UserHeroExtension::GetShardsProgress(*userHero);
}

// `view` is opened with the hero type, whereas the message gets only the kind of attribute, as it
// doesn't depend on the hero.
void RazezeDetailPopulator::ViewUpgradeOrMaxedMessage(bool isMaxed, RazezeMaxedAttributeType type,
                                                      const ViewLayerPair& view) const {
    if (isMaxed)
        ViewManager::Instance().PresentView(maxedAttributeViewPair, RazezeMaxedAttributePopulator::BuildArgs(type));
    else
        ViewManager::Instance().PresentView(view, {heroType});
}

void RazezeDetailPopulator::Describe(Fields<RazezeDetailPopulator>& fields) {
    using Self = RazezeDetailPopulator;
    // `heroType` and `userHero` are left out, because the arguments and `Refill` set them.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("detail", &Self::detailData)
        .Add("levelUp", &Self::levelUpViewPair)
        .Add("tierUp", &Self::tierUpViewPair)
        .Add("rankUp", &Self::rankUpViewPair)
        .Add("maxedAttribute", &Self::maxedAttributeViewPair);
}

const Registration razezeDetailPopulator([](TypeRegistry& types) { types.Add<RazezeDetailPopulator>(); });

} // namespace Pellory

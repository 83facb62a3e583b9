/*
 * Answers three questions about conditions on a hero's level, rank, tier, shards, room or health:
 * how far the player has come, how the condition reads as text, and what to open if it isn't met.
 * The abstract factory unpacks the hero type and operand, looks up the hero, and passes them to
 * `ValueOf`, `NameOf` and `NotMetActionParams` of the concrete factory. Heroes can be missing at
 * each lookup, so `ValueOf` and `NameOf` must accept null. The room condition replaces the whole
 * step that chooses what to open, because it needs the condition itself and not just the hero
 * type.
 */
#include "game/heroes/ui/hero_prerequisites.h"

#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/records/reward_model_utility.h"
#include "game/common/ui/widgets/callback_populator.h"
#include "game/core/stores/observer_store.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/skill_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/home/model/city_service.h"
#include "game/home/records/user_land_state.h"
#include "game/home/ui/home_event.h"
#include "game/home/ui/ui_home_service.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/ui/store_view_populator.h"

namespace Pellory {
namespace {

using enum UserHeroExtension::ProgressionType;

const LocalizedString POSTED_NAME_FORMAT("{0} Moved In");

// Returns the hero's name, not that of a tier. It is empty without a hero, so that a level
// condition with operand 5 then reads "Lv 5 " with nothing after it.
std::string TierName(const Ref<Hero>& hero) {
    return hero ? HeroExtension::GetName(*hero) : "";
}

/// Returns the parameters for opening the hero's page. If the player owns the hero, opening it also guides the player
/// to the button for `progression`.
ListRef HeroPageParams(int heroType, UserHeroExtension::ProgressionType progression) {
    const ListRef args = UserHeroExtension::IsOwned(heroType) ? ListRef{heroType, progression} : ListRef{heroType};
    return ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewRazezeDetailListDialog, args);
}

/// Returns the land id of the room that the condition names. If it names none, returns that of any room for heroes, if
/// possible an empty one, or null if the player has no room for heroes.
std::optional<int> LandIdToShow(const BasicPrerequisite& leaf) {
    // With `EQUAL`, the operand is itself a land id: an operand of 12 means room 12. With other
    // types it is only a bound, so a suitable room has to be looked for. The caller has already
    // checked that there is an operand.
    if (leaf.type == PrerequisiteType::EQUAL)
        return leaf.operand;
    if (const auto emptyLands = CityService::EmptyPostableUserLands(); !emptyLands.empty())
        return emptyLands.front()->landId;
    // No room is empty, so it doesn't matter which one is shown.
    const auto allLands = CityService::PostableUserLands();
    return allLands.empty() ? std::nullopt : std::optional(allLands.back()->landId);
}

/// Returns the parameters for opening the shop if it sells the hero, or else the hero's page.
ListRef ShopOrHeroPageParams(int heroType) {
    const PelloryViewConstants& views = PelloryViewConstants::Instance();
    // Searches for products that unlock this very hero. If there are several, the first one is
    // passed to the shop.
    const auto products = StoreService::GetProductsGrantingReward(Reward(RewardType::HERO_UNLOCK, heroType, 1));
    if (products.empty())
        return ViewLayerPairExtension::ToViewParams(views.viewRazezeDetailDialog, {heroType});
    return ViewLayerPairExtension::ToViewParams(
        views.viewStoreDialog, StoreViewPopulator::BuildArgs(/*tabIndex=*/0, products.front()->productId));
}

} // namespace

std::string AbstractHeroPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    // The id finds the hero and the operand goes into the text, so a condition that lacks either
    // gets an empty name.
    return leaf.HasIdAndOperand() ? NameOf(HeroService::GetHeroTechTree(*leaf.prerequisiteId), *leaf.operand) : "";
}

int64_t AbstractHeroPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    // An incomplete condition yields 0 without asking `ValueOf`, even in the health factory, where
    // a missing hero yields -1.
    return leaf.HasIdAndOperand() ? ValueOf(HeroStore::Instance().userHeroes.Get(*leaf.prerequisiteId)) : 0;
}

std::string AbstractHeroPrerequisiteGroupFactory::GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const {
    const Ref<Hero> hero = leaf.HasIdAndOperand() ? HeroService::GetHeroTechTree(*leaf.prerequisiteId) : nullptr;
    return hero ? HeroExtension::GetAvatar(*hero) : "";
}

std::optional<ListRef>
AbstractHeroPrerequisiteGroupFactory::GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const {
    // Null means that there is nothing to open for this condition.
    return leaf.HasIdAndOperand() ? NotMetActionParams(*leaf.prerequisiteId) : std::nullopt;
}

PrerequisiteEvalResult AbstractHeroPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    // Uses the same `ValueOf` as `GetPrerequisiteValue`, so the reported progress and the verdict
    // rest on the same number. A change to `ValueOf` in a concrete factory affects both.
    return rule.EvalById([this](int heroType) { return ValueOf(HeroStore::Instance().userHeroes.Get(heroType)); });
}

int64_t HeroLevelsPrerequisiteGroupFactory::ValueOf(const Ref<UserHero>& hero) const {
    return hero ? hero->level : 0;
}

std::string HeroLevelsPrerequisiteGroupFactory::NameOf(const Ref<Hero>& hero, int operand) const {
    return Format("Lv {0} {1}", operand, TierName(hero));
}

std::optional<ListRef> HeroLevelsPrerequisiteGroupFactory::NotMetActionParams(int heroType) const {
    // Only an owned hero can be guided to the level button. For others, this opens the single
    // detail dialog and not the list dialog that `HeroPageParams` uses.
    if (UserHeroExtension::IsOwned(heroType))
        return HeroPageParams(heroType, HERO_LEVEL);
    return ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewRazezeDetailDialog, {heroType});
}

int64_t HeroRanksPrerequisiteGroupFactory::ValueOf(const Ref<UserHero>& hero) const {
    return hero ? hero->heroRank : 0;
}

std::string HeroRanksPrerequisiteGroupFactory::NameOf(const Ref<Hero>& hero, int operand) const {
    // `GetSkillLevelFromHeroRank` searches all skills in the tables, so this isn't necessarily one of the hero's
    // skills.
    const Ref<SkillLevel> level = SkillLevelExtension::GetSkillLevelFromHeroRank(operand);
    // The operand is a rank, but the text shows the skill level that belongs to it. If rank 7
    // belonged to level 2 of a skill, the text would begin with "Lv 2", not "Lv 7". Without a
    // matching skill, only the hero's name remains.
    const Ref<Skill> skill = level ? SkillLevelExtension::GetSkill(*level) : nullptr;
    return skill ? Format("Lv {0} {1} for {2}", level->level, skill->name, TierName(hero)) : TierName(hero);
}

std::optional<ListRef> HeroRanksPrerequisiteGroupFactory::NotMetActionParams(int heroType) const {
    // Needs no ownership check, because `HeroPageParams` leaves out the progression for a hero who
    // isn't owned.
    return HeroPageParams(heroType, HERO_RANK);
}

int64_t HeroTiersPrerequisiteGroupFactory::ValueOf(const Ref<UserHero>& hero) const {
    return hero ? hero->heroTier : 0;
}

std::string HeroTiersPrerequisiteGroupFactory::NameOf(const Ref<Hero>& hero, int operand) const {
    return Format("Tier {0} {1}", operand, TierName(hero));
}

std::optional<ListRef> HeroTiersPrerequisiteGroupFactory::NotMetActionParams(int heroType) const {
    return HeroPageParams(heroType, HERO_TIER);
}

int64_t HeroShardsPrerequisiteGroupFactory::ValueOf(const Ref<UserHero>& hero) const {
    return hero ? hero->shards : 0;
}

std::string HeroShardsPrerequisiteGroupFactory::NameOf(const Ref<Hero>& hero, int operand) const {
    return Format("{0} {1} shards", operand, TierName(hero));
}

std::optional<ListRef> HeroShardsPrerequisiteGroupFactory::NotMetActionParams(int heroType) const {
    // Shards lead to the reward popup and not to the hero's page. No amount is given, but the
    // popup is asked to show how many the player owns.
    return RewardModelUtility::BuildRewardDetailArgs(RewardType::HERO_SHARD, heroType, /*amount=*/std::nullopt,
                                                     /*showOwnedCount=*/true,
                                                     &PelloryViewConstants::Instance().viewRewardDetailPopup);
}

std::optional<ListRef>
HeroPostPrerequisiteGroupFactory::GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const {
    // This override replaces the one in the abstract factory, so it has to repeat the check before
    // it reads the id.
    if (!leaf.HasIdAndOperand())
        return std::nullopt;
    const int heroType = *leaf.prerequisiteId;
    // A hero who can be hired is treated like an owned one, and the player is sent to a room. The
    // shop or the hero's page is only for heroes who are neither.
    const bool canMoveIn = UserHeroExtension::IsOwned(heroType) || HeroService::CanHireHeroType(heroType);
    if (!canMoveIn)
        return ShopOrHeroPageParams(heroType);
    const std::optional<int> landId = LandIdToShow(leaf);
    if (!landId)
        return std::nullopt;
    // Both lambdas capture by value, because they run after this function has returned and its
    // `landId` is gone.
    const auto onArrival = [eventName = HomeEvent::GetShowRoomEventName(*landId)] {
        // With `forceDiff`, the observers are notified even if the value of the event doesn't change.
        ObserverStore::Instance().SetObservableData(eventName, nullptr, /*forceDiff=*/true);
    };
    const auto goToRoom = [landId = *landId, onArrival] { UIHomeService::GoToFloorOfRoom(landId, onArrival); };
    // These parameters open a view that only runs `goToRoom` and closes at once.
    return CallbackPopulator::GetViewParams(/*action=*/goToRoom);
}

int64_t HeroPostPrerequisiteGroupFactory::ValueOf(const Ref<UserHero>& hero) const {
    // The value is the id of the hero's room, or 0 without one. A hero in room 12 thus meets both
    // "equal to 12" and "at least 1".
    return hero ? hero->postId.value_or(0) : 0;
}

// The operand is ignored, so the text is the same whether the condition names a room or accepts
// any.
std::string HeroPostPrerequisiteGroupFactory::NameOf(const Ref<Hero>& hero, int) const {
    return hero ? Format(POSTED_NAME_FORMAT, hero->name) : "";
}

int64_t AssignedHeroHealthPrerequisiteGroupFactory::ValueOf(const Ref<UserHero>& hero) const {
    // -1 keeps a hero without a room apart from one who has a room but no health left. With 0 for
    // both, a condition of at least 0 health would be met without moving in.
    return hero && hero->postId ? hero->health : -1;
}

std::string AssignedHeroHealthPrerequisiteGroupFactory::NameOf(const Ref<Hero>& hero, int operand) const {
    return hero ? Format("{0} Moved In and Has {1} Health", hero->name, LocalizationUtility::FormatDecimal(operand))
                : "";
}

std::optional<ListRef> AssignedHeroHealthPrerequisiteGroupFactory::NotMetActionParams(int heroType) const {
    return ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewRazezeHealDialog, {heroType});
}

} // namespace Pellory

#include "game/inventory/ui/rewards/reward_reveal_factories.h"

#include "foundation/logging/logging.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/rewards/reward_burst_controller.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/user_hero.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/ui/rewards/summary_reward_reveal_view_populator.h"
#include "runtime/sort.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Rewards = std::vector<Ref<Reward>>;
using SequentialFactory = SequentialRewardRevealFactory;
using RewardKind = SequentialFactory::SortingRewardType;
using Views = PelloryViewConstants;

/// Presents several views one after another. The callbacks of these views keep this object alive.
class ViewSequence : public Object {
public:
    explicit ViewSequence(Completion<> onComplete) : onComplete(std::move(onComplete)) {}

    /// `buildArgs` runs when the view opens. It receives the function with which the view continues the sequence.
    void AddStep(const ViewLayerPair& view, std::function<ListRef(const RevealContinuation&)> buildArgs) {
        steps.push_back({view, std::move(buildArgs)});
    }
    void Start() { PresentStep(0, /*previousView=*/nullptr); }

private:
    struct Step {
        ViewLayerPair view;
        std::function<ListRef(const RevealContinuation&)> buildArgs;
    };

    void PresentStep(size_t index, const Handle<ViewController>& previousView) {
        // Ignores the second tap if the player has tapped twice on the same view.
        const bool isAlreadyStarted = index < startedStepCount;
        if (isAlreadyStarted)
            return;
        startedStepCount = index + 1;
        const auto dismissPreviousView = [previousView] {
            if (previousView)
                ViewManager::Instance().DismissView(previousView->viewHash);
        };
        if (index == steps.size()) {
            dismissPreviousView();
            return onComplete.RunOnce();
        }
        const Ref self(this);
        const auto onDidTransition = [self, index, dismissPreviousView](TransitionType transition) {
            dismissPreviousView();
            // The sequence ends early if the view closes without leading to the next step.
            const bool isNextStepStarted = self->startedStepCount > index + 1;
            if (transition == TransitionType::Dismiss && !isNextStepStarted)
                self->onComplete.RunOnce();
        };
        const RevealContinuation onNext = [self, index](Handle<ViewController> view) {
            self->PresentStep(index + 1, view);
        };
        const Step& step = steps[index];
        const ViewHash hash =
            ViewManager::Instance().PresentView(step.view.viewAddress, step.view.layerName,
                                                /*onWillTransition=*/nullptr, onDidTransition, step.buildArgs(onNext));
        ViewManager::Instance().PerformAction(hash, [onNext, previousView](const Handle<ViewController>& view) {
            // Skips a view that can't be loaded.
            if (!view)
                onNext(previousView);
        });
    }

    std::vector<Step> steps;
    size_t startedStepCount = 0;
    Completion<> onComplete;
};

struct RewardRevealConfig {
    bool (*predicate)(const Reward&);
    ViewLayerPair Views::* revealView;
    bool revealAsGroup;
};

template <RewardType... types>
bool IsOfType(const Reward& reward) {
    return ((reward.rewardType == types) || ...);
}

template <RewardKind kind>
bool IsOfKind(const Reward& reward) {
    return SequentialFactory::GetSortingRewardType(reward) == kind;
}

/// Says which view reveals a reward, and whether one view can reveal several rewards of this kind together. The first
/// entry whose predicate returns true is used.
constexpr RewardRevealConfig rewardRevealConfigs[] = {
    {IsOfType<RewardType::HERO_SHARD, RewardType::HERO_UNLOCK, RewardType::HERO_GRANT>, &Views::viewHeroRewardReveal,
     false},
    {IsOfKind<RewardKind::RazezeStar>, &Views::viewMultiRewardReveal, true},
    {IsOfType<RewardType::EQUIPMENT>, &Views::viewFurnitureRewardReveal, false},
    {IsOfKind<RewardKind::FurnitureMaterial>, &Views::viewMultiRewardReveal, true},
    {IsOfKind<RewardKind::HomeDecorToken>, &Views::viewSingleRewardReveal, false},
    {IsOfType<RewardType::PREMIUM>, &Views::viewSingleRewardReveal, false},
    {IsOfKind<RewardKind::XpBar>, &Views::viewSingleRewardReveal, false},
    {IsOfType<RewardType::RESOURCE>, &Views::viewMultiRewardReveal, true},
    {[](const Reward&) { return true; }, &Views::viewMultiRewardReveal, true},
};

/// How many cards fit above the chest.
constexpr ptrdiff_t maxCardsPerReveal = 12;

/// Returns the rewards whose type this client supports. A reward proxy represents different rewards at different times,
/// and is replaced with the current reward.
Rewards SupportedRewards(const Rewards& offered) {
    Rewards rewards = RewardService::ResolveRewards(offered, /*shouldRemoveHiddenRewards=*/false);
    std::erase_if(rewards, [](const Ref<Reward>& reward) {
        const bool isUnknown = !RewardService::HasDetailFactory(reward->rewardType);
        if (isUnknown)
            Logging::LogError("Unsupported reward type!{0}", reward->rewardType);
        return isUnknown;
    });
    return rewards;
}

/// Whether the reward can be shown as a card. Logs an error if the tables lack the reward.
bool HasCard(const Ref<Reward>& reward) {
    if (!ICloneableRewardInfoExtensions::ShouldDisplay(*reward))
        return false;
    const bool isInTables = ICloneableRewardInfoExtensions::GetDetail(*reward).has_value();
    if (!isInTables)
        Logging::LogError("There is nothing to show for reward {0} {1}.", reward->rewardType, reward->rewardId);
    return isInTables;
}

Rewards MoveMatchingOutOf(Rewards& rewards, bool (*predicate)(const Reward&)) {
    Rewards taken;
    for (const Ref<Reward>& reward : std::exchange(rewards, {}))
        (predicate(*reward) ? taken : rewards).push_back(reward);
    return taken;
}

/// Adds up the shards of each hero, so that they are revealed only once. Keeps one of several other rewards that are
/// equal, because the summary at the end lists them all.
Rewards MergeRepeatedRewards(Rewards rewards) {
    const Rewards shards = MoveMatchingOutOf(rewards, IsOfType<RewardType::HERO_SHARD>);
    // `HashSet` compares the rewards with `Reward::Equals`, and not the pointers.
    Rewards merged = HashSet<Ref<Reward>>(rewards).ToVector();
    std::ranges::copy(RewardService::MergeRewards(shards), std::back_inserter(merged));
    return merged;
}

RewardKind GetKindOfItem(const Reward& reward) {
    const auto isConsumableOf = [&](int category) {
        return SequentialFactory::IsItemRewardType(reward, CounterUnitType::Consumable, category);
    };
    // `XpBar` is the kind of items with experience for heroes, and `RazezeStar` that of consumables for heroes.
    if (SequentialFactory::IsItemRewardType(reward, CounterUnitType::HeroExperienceItem))
        return RewardKind::XpBar;
    if (isConsumableOf(SequentialFactory::RAZEZES_INVENTORY_CATEGORY_ID))
        return RewardKind::RazezeStar;
    if (isConsumableOf(SequentialFactory::HOME_DECOR_TOKEN_INVENTORY_CATEGORY_ID))
        return RewardKind::HomeDecorToken;
    if (isConsumableOf(SequentialFactory::FURNITURE_MATERIAL_INVENTORY_CATEGORY_ID))
        return RewardKind::FurnitureMaterial;
    return RewardKind::Items;
}

} // namespace

void BurstRewardRevealFactory::RevealRewards(const Rewards& rewards, const Ref<BurstRewardRevealContext>& context,
                                             Completion<> onComplete) {
    BurstRewardRevealUtility::RevealRewards(rewards, context ? context->transform : nullptr, std::move(onComplete),
                                            context ? context->renderingCamera : nullptr);
}

void SummaryRewardRevealFactory::RevealRewards(const Rewards& rewards, const Ref<BurstRewardRevealContext>&,
                                               Completion<> onComplete) {
    const auto sequence = New<ViewSequence>(std::move(onComplete));
    // The view itself leaves out the rewards without a card.
    if (const Rewards supported = SupportedRewards(rewards); std::ranges::any_of(supported, HasCard))
        sequence->AddStep(Views::Instance().viewSummaryRewardReveal,
                          std::bind_front(&SummaryRewardRevealViewPopulator::GetViewArgs, supported));
    sequence->Start();
}

ListRef SequentialFactory::RevealSequenceItem::ViewArgs(const RevealContinuation& onNextItem) const {
    return {rewardData, rewardRevealCount, chestAsset, onNextItem, isFirstItem};
}

void SequentialFactory::RevealRewards(const Rewards& rewards, const Ref<BurstRewardRevealContext>& context,
                                      Completion<> onComplete) {
    const auto sequence = New<ViewSequence>(std::move(onComplete));
    for (const RevealSequenceItem& item : BuildSequence(rewards, context))
        sequence->AddStep(item.revealView, std::bind_front(&RevealSequenceItem::ViewArgs, item));
    sequence->Start();
}

std::vector<SequentialFactory::RevealSequenceItem>
SequentialFactory::BuildSequence(const Rewards& rewards, const Ref<BurstRewardRevealContext>& context) {
    const Rewards supportedRewards = SupportedRewards(rewards);
    Rewards cardRewards = supportedRewards;
    std::erase_if(cardRewards, std::not_fn(HasCard));
    Rewards remainingRewards = MergeRepeatedRewards(cardRewards);
    const bool hasMergedRewards = remainingRewards.size() < cardRewards.size();

    std::vector<RevealSequenceItem> items;
    for (const RewardRevealConfig& config : rewardRevealConfigs) {
        const ViewLayerPair& view = Views::Instance().*config.revealView;
        const Rewards matchingRewards = MoveMatchingOutOf(remainingRewards, config.predicate);
        if (!config.revealAsGroup) {
            for (const Ref<Reward>& reward : matchingRewards)
                items.push_back({view, reward, GetSortingRewardType(*reward)});
            continue;
        }
        // Splits the group into views with at most `maxCardsPerReveal` cards.
        for (auto first = matchingRewards.begin(); first != matchingRewards.end();) {
            const auto end = first + std::min(maxCardsPerReveal, matchingRewards.end() - first);
            items.push_back({view, Rewards(first, end), GetSortingRewardType(*matchingRewards.front())});
            first = end;
        }
    }
    SortBy(items, &RevealSequenceItem::sortingRewardType);
    // A summary follows if there are several views, or if rewards were merged, because only the summary shows these one
    // by one. The summary doesn't count as a reveal.
    const int revealCount = static_cast<int>(items.size());
    if (revealCount > 1 || hasMergedRewards)
        items.push_back({Views::Instance().viewSummaryRewardReveal, supportedRewards, RewardKind::Summary});

    const auto styledContext = context.As<SequentialRewardRevealContext>();
    for (int index = 0; index < ssize(items); ++index) {
        const int remainingRevealCount = revealCount - index;
        items[index].rewardRevealCount = remainingRevealCount;
        items[index].isFirstItem = index == 0;
        if (styledContext)
            items[index].chestAsset = styledContext->style.Get(CHEST_ASSET_PROPERTY).TryAs<std::string>();
    }
    return items;
}

RewardKind SequentialFactory::GetSortingRewardType(const Reward& reward) {
    switch (reward.rewardType) {
    case RewardType::PREMIUM: return RewardKind::Gems;
    case RewardType::ITEM: return GetKindOfItem(reward);
    case RewardType::EQUIPMENT: return RewardKind::Furniture;
    case RewardType::HERO_SHARD: return IsFullHeroUnlock(reward) ? RewardKind::FullRazeze : RewardKind::RazezeShard;
    case RewardType::HERO_UNLOCK:
    case RewardType::HERO_GRANT: return RewardKind::FullRazeze;
    default: return RewardKind::Resource;
    }
}

bool SequentialFactory::IsItemRewardType(const Reward& reward, CounterUnitType type, std::optional<int> category) {
    const auto item = reward.rewardType == RewardType::ITEM ? InventoryService::GetItem(reward.rewardId) : nullptr;
    return item && item->type == type && (!category || item->inventoryCategoryId == category);
}

bool SequentialFactory::IsFullHeroUnlock(const Reward& reward) {
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(reward.rewardId);
    if (!hero)
        return reward.amount == HeroService::GetShardsRequiredForRank(reward.rewardId, 1).value_or(0);
    return hero->shards == reward.amount &&
           UserHeroExtension::GetShardsAtCurrentRank(*hero) == UserHeroExtension::GetRequiredShardsAtCurrentRank(*hero);
}

} // namespace Pellory

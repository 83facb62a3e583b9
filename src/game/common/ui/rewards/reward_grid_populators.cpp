/*
 * Turns lists of rewards into grid cells, either for a whole view or for a grid inside another
 * populator's view. The two views read their arguments in `RuntimeSetup` and write the finished
 * cells to `widgetData`. For the two child grids, the parent stores the result of
 * `PopulateWidgetData`, and `OnBaseDictionaryChangeFromParent` later takes the list out under the
 * same key and builds the cells. Both routes go through `CellsOf`, which picks the factory
 * function by the element type of the list.
 */
#include "game/common/ui/rewards/reward_grid_populators.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/records/reward.h"
#include "game/common/records/reward_description.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/core/audio/audio_controller.h"
#include "game/realm/records/world_pve.h"
#include "game/story/ui/tutorial/tutorial_controller.h"

#include <algorithm>

namespace Pellory {
namespace {

using Cells = RewardDetailWidgetDataFactory;

ListRef CellsOf(const std::vector<Ref<Reward>>& rewards) {
    return Cells::PopulateRewards(/*dataList=*/{}, rewards, {.useSubCellIdentifiers = true});
}

ListRef CellsOf(const std::vector<Ref<RewardDescription>>& descriptions) {
    return Cells::PopulateRewardDescriptions(/*dataList=*/{}, descriptions, /*shouldRemoveHiddenRewards=*/true,
                                             /*useSubCellIdentifiers=*/true);
}

} // namespace

ListRef RewardGridPopulator::BuildArgs(const std::vector<Ref<Reward>>& rewards,
                                       const std::optional<std::string>& boxName, std::optional<int> boxLevel,
                                       const Completion<>& onDismiss) {
    // The order must match the one in which `RuntimeSetup` reads the arguments. Without a
    // callback, the last one is an empty value, so `RuntimeSetup` reads it as optional.
    return {rewards, boxName, boxLevel, onDismiss ? Value::Box(onDismiss) : Value()};
}

void RewardGridPopulator::RuntimeInitialize() {
    GetViewController()->AddDidTransitionEventListener({this, &RewardGridPopulator::OnDidTransition});
}

void RewardGridPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, rewards, boxName, boxLevel, Optional(onDismiss));
}

void RewardGridPopulator::StartRuntimePopulating() {
    widgetData["box_reward_list"] = CellsOf(rewards);
    // Tests whether the values are present, not what they contain. A chest with level 0 and no
    // name gives true here, and also for "chest_level_enabled". Without a level, the number is 0
    // too, so only "chest_level_enabled" tells the two cases apart.
    widgetData["is_show_chest_info"] = boxName || boxLevel;
    widgetData["chest_name_text"] = boxName.value_or("");
    widgetData["chest_level_enabled"] = boxLevel.has_value();
    widgetData["chest_level_number"] = boxLevel.value_or(0);
    SetDirty();
}

void RewardGridPopulator::OnDidTransition(TransitionType transition) {
    if (transition == TransitionType::Present) {
        AudioController::Play("stinger.reward.open");
    } else if (transition == TransitionType::Dismiss) {
        // This must not be done in `StopRuntimePopulating`, because that function also runs when another view on the
        // same layer covers this one.
        TutorialController::SetIsRewardDisplayOpen(false);
        // Runs after the flag is cleared, so the callback already finds the reward display marked
        // as closed.
        onDismiss.RunOnce();
    }
}

void CollabRewardDetailPopulator::RuntimeSetup(const ListRef& args) {
    // In a collab, heroes work together with a rival instead of fighting. Each tier of rewards requires a certain
    // score.
    Ref<WorldPve> target;
    ReadArguments(args, target);
    const auto& tiers = target->pveRewardTiers;
    // The tiers appear by ascending key, whatever order `Keys` returns: keys 3, 1, 2 are shown as
    // 1, 2, 3. The required score has no influence on the order.
    std::vector<int> sortedKeys = tiers.Keys();
    std::ranges::sort(sortedKeys);

    // All tiers share one flat list: an info cell, then a header, the rewards and a footer for
    // each tier. Two tiers with 3 and 2 visible rewards give 1 + 5 + 4 = 10 cells.
    const CellList cells;
    cells.Add("pve_rewards_info");
    for (const int key : sortedKeys) {
        const WorldPveRewardTier& tier = *tiers.At(key);
        cells.Add("pve_rewards_header",
                  {{"reward_tier", tier.rewardTier},
                   {"required_score", LocalizationUtility::FormatDecimal(tier.requiredScore, /*shortenDecimal=*/true,
                                                                         /*shortenToKilo=*/true)}});
        cells.AddAll(CellsOf(tier.rewardDescriptions));
        cells.Add("pve_rewards_footer");
    }
    widgetData["reward_list"] = cells;
    SetDirty();
}

DictionaryRef RewardGridChildPopulator::PopulateWidgetData(const std::vector<Ref<Reward>>& rewards) {
    return {{POPULATOR_DATA_KEY, rewards}};
}

void RewardGridChildPopulator::OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) {
    // With designer data, "rewards" keeps its present content. Otherwise a missing list counts as
    // an empty one.
    if (!useDesignerData)
        widgetData["rewards"] = CellsOf(dictionary.Get(POPULATOR_DATA_KEY).AsOrDefault<std::vector<Ref<Reward>>>());
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(dictionary);
}

DictionaryRef
RewardDescriptionGridChildPopulator::PopulateWidgetData(const std::vector<Ref<RewardDescription>>& descriptions) {
    return {{POPULATOR_DATA_KEY, descriptions}};
}

// The key is the same string as in `RewardGridChildPopulator`, but the list has another element
// type. The parent must therefore call the `PopulateWidgetData` of the class that sits on the
// grid.
void RewardDescriptionGridChildPopulator::OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) {
    if (!useDesignerData)
        widgetData["rewards"] =
            CellsOf(dictionary.Get(POPULATOR_DATA_KEY).AsOrDefault<std::vector<Ref<RewardDescription>>>());
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(dictionary);
}

const Registration rewardGridPopulators([](TypeRegistry& types) {
    types.Add<RewardGridPopulator>()
        .Add<CollabRewardDetailPopulator>()
        .Add<RewardGridChildPopulator>()
        .Add<RewardDescriptionGridChildPopulator>();
});

} // namespace Pellory

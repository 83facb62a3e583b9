#pragma once

#include "game/inventory/scene/multi_reward_card_animator.h"
#include "ui/widgets/widget.h"

namespace Pellory {

/// Gives a reward's cell the card of its rarity, which covers the cell's content until it is turned over.
class RewardCardWidget final : public Widget {
public:
    /// The callback that gets the `MultiRewardCardAnimator`, or null for a cell that has to do without a card.
    static constexpr const char* ON_ITEM_INSTANTIATED = "on_item_instantiated";

    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<RewardCardWidget>& fields);

private:
    void SetUpCard(const Value& rarity);
    void OnCardLoaded(const std::string& address, const Handle<MultiRewardCardAnimator>& loaded);

    WidgetDataKey rarityKey{"reward_rarity_number"};
    /// By rarity; the last stands for all above.
    std::vector<std::string> rarityCardPaths;
    Handle<SceneNode> flippingCardParent;
    Handle<CanvasGroup> mainCanvasGroup;

    std::string cardAddress;
    Handle<MultiRewardCardAnimator> card;
};

} // namespace Pellory

#pragma once

#include "game/inventory/scene/multi_reward_card_animator.h"
#include "ui/widgets/widget.h"

namespace Pellory {

/// Adds a card to the cell of a reward. The rarity determines which card it is. The cell's content stays hidden until
/// the card is turned over.
class RewardCardWidget final : public Widget {
public:
    /// The callback that runs when the card has been loaded. Its argument is the `MultiRewardCardAnimator`, or null if
    /// the card couldn't be loaded.
    static constexpr const char* ON_ITEM_INSTANTIATED = "on_item_instantiated";

    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<RewardCardWidget>& fields);

private:
    void SetUpCard(const Value& rarity);
    void OnCardLoaded(const std::string& address, const Handle<MultiRewardCardAnimator>& loaded);

    WidgetDataKey rarityKey{"reward_rarity_number"};
    /// The asset addresses of the cards, indexed by rarity. Rarities beyond the end of the list use the last card.
    std::vector<std::string> rarityCardPaths;
    Handle<SceneNode> flippingCardParent;
    Handle<CanvasGroup> mainCanvasGroup;

    std::string cardAddress;
    Handle<MultiRewardCardAnimator> card;
};

} // namespace Pellory

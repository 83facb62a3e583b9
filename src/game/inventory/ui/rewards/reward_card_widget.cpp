#include "game/inventory/ui/rewards/reward_card_widget.h"

#include "engine/canvas/canvas_group.h"
#include "engine/data/type_registry.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {

void RewardCardWidget::Setup(const ListRef&) {
    ObserveKey<&RewardCardWidget::SetUpCard>(rarityKey);
}

void RewardCardWidget::SetUpCard(const Value& rarity) {
    const int lastIndex = static_cast<int>(rarityCardPaths.size()) - 1;
    const std::string& address = rarityCardPaths.at(std::clamp(rarity.As<int>(), 0, lastIndex));
    if (address == cardAddress)
        return;
    cardAddress = address;
    mainCanvasGroup->SetAlpha(0);
    AssetManager::Instantiate<MultiRewardCardAnimator>(
        address, /*releaseOnDestroy=*/true,
        {this, [this, address](Handle<MultiRewardCardAnimator> loaded) { OnCardLoaded(address, loaded); }},
        flippingCardParent);
}

void RewardCardWidget::OnCardLoaded(const std::string& address, const Handle<MultiRewardCardAnimator>& loaded) {
    if (IsDestroyed())
        return;
    // Releases the card that isn't needed. This is the previous card or, if the rarity has changed during the loading,
    // the card that has just been loaded.
    const bool isCurrentCard = address == cardAddress;
    const Handle<MultiRewardCardAnimator> unneededCard = isCurrentCard ? std::exchange(card, loaded) : loaded;
    if (unneededCard)
        AssetManager::ReleaseInstance(&unneededCard->Node());
    if (!isCurrentCard)
        return;
    // Without a card that turns over, the content of the cell is visible immediately.
    if (card)
        card->Setup(flippingCardParent, mainCanvasGroup);
    else
        mainCanvasGroup->SetAlpha(1);
    // Passes the card to the view's populator, which animates it.
    CallMethod(ON_ITEM_INSTANTIATED, /*argsKey=*/{}, /*extraArguments=*/{card}, /*ignoreMissing=*/true);
}

void RewardCardWidget::Describe(Fields<RewardCardWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &RewardCardWidget::rarityKey)
        .Add("rarityCardPaths", &RewardCardWidget::rarityCardPaths)
        .Add("cardParent", &RewardCardWidget::flippingCardParent)
        .Add("content", &RewardCardWidget::mainCanvasGroup);
}

const Registration rewardCardWidget([](TypeRegistry& types) { types.Add<RewardCardWidget>(); });

} // namespace Pellory

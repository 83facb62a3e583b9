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
    // Releases the loaded card if the rarity has changed in the meantime, so that another card is needed.
    if (address != cardAddress) {
        if (loaded)
            AssetManager::ReleaseInstance(&loaded->Node());
        return;
    }
    const Handle<MultiRewardCardAnimator> previousCard = std::exchange(card, loaded);
    if (previousCard)
        AssetManager::ReleaseInstance(&previousCard->Node());
    // The content appears when the view's populator animates the card. Without a card, it is shown at once.
    if (card)
        card->Setup(flippingCardParent, mainCanvasGroup);
    else
        mainCanvasGroup->SetAlpha(1);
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

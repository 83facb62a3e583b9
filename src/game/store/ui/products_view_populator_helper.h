#pragma once

#include "engine/frame/routine.h"
#include "game/store/model/catalogue/product_contents_view_adapter.h"
#include "game/store/ui/product_not_buyable_state_handler.h"
#include "observation/observation_set.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {
class AbstractWidgetPopulator;
} // namespace Nuvo

namespace Pellory {

class BuyCountInputPopulator;
struct RewardedVideoDisplaySetting;

/// The settings of the views that show and sell one product.
struct ProductViewSettings : Asset {
    /// The view that explains why a product is locked.
    ViewLayerPair requirementsViewPair;
    /// The view in which the player can buy several of one product at once.
    ViewLayerPair buyMoreViewPair;
    Ref<NotBuyableStateConfig> notBuyableStateErrors;
    Ref<RewardedVideoDisplaySetting> rewardedVideoDisplaySetting;

    static void Describe(Fields<ProductViewSettings>& fields);
};

/// Shows and sells one product for a populator. It follows the changes of the product in the catalogue, and keeps track
/// of the reasons why the player can't buy the product.
class ProductsViewPopulatorHelper : public Object {
public:
    using Adapter = Ref<StoreProductContentsViewAdapter>;

    static constexpr int64_t MIN_BUY_AMOUNT = 1;
    static constexpr int64_t REWARDED_VIDEO_BUY_AMOUNT = 1;
    static constexpr double FADE_IN_BUY_BUTTON_SECONDS = 2;

    /// Fills `widgetData`. `populate` runs whenever the product may have changed. `buyCountInput` may be null.
    ProductsViewPopulatorHelper(AbstractWidgetPopulator& populator, const DictionaryRef& widgetData,
                                const ObserverCallback<>& populate, const Ref<ProductViewSettings>& settings,
                                const Handle<BuyCountInputPopulator>& buyCountInput);

    /// Sets the product to sell. If `fadeInBuyButton` is true, the buy button can't be used in the first two seconds.
    /// Views that open by themselves need this, so that the player doesn't buy by accident.
    void SetProduct(const Adapter& viewAdapter, bool fadeInBuyButton);
    /// Calls `populate` immediately, and then whenever the product may have changed, until `Stop` is called.
    void Start();
    void Stop();

    const AbstractProductDetails& Product() const { return *adapter->productDetails; }
    int64_t GetBuyAmount() const;

    /// Fills the widget data with everything about the product except its rewards. The callback `populate` must call
    /// this.
    void PopulateProduct();

    void OnBuyClicked() { Buy(GetBuyAmount()); }
    void OnBuyMoreClicked();
    void OnWatchRewardedVideo() { Buy(REWARDED_VIDEO_BUY_AMOUNT); }

private:
    /// Takes the product's current record and price. If one of them is missing, keeps the old ones and blocks the
    /// purchase. Then observes the product again, and calls `populate`.
    void RefreshProduct();
    void ObserveProduct();
    Routine FadeInBuyButton();

    void PopulateRequirements();
    void PopulateOwnAmount();
    void PopulateBuyButton(const std::vector<Ref<Cost>>& costs);
    void PopulateMaxBuyAmount();
    void PopulateProperties();
    void CheckPromoStates();
    void SetNotBuyableState(ProductNotBuyableState state, bool isSet);

    /// Returns the product, or null if it is sold for real money.
    Ref<LocalStoreProductDetails> LocalProduct() const;
    /// Returns true if something prevents the purchase. Then also tells the player what, or helps them to get what they
    /// lack.
    bool ExplainIfNotBuyable(int64_t buyAmount) const;
    void Buy(int64_t buyAmount);

    Handle<AbstractWidgetPopulator> populator;
    DictionaryRef widgetData;
    ObserverCallback<> populate;
    Ref<ProductViewSettings> settings;
    Handle<BuyCountInputPopulator> buyCountInputPopulator;
    ProductNotBuyableStateHandler notBuyableStates;
    ObservationSet observations;

    Adapter adapter;
    bool mustFadeInBuyButton = false;
};

} // namespace Pellory

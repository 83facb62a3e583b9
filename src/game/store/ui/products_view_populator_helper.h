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

/// What all views that sell one product have in common.
struct ProductViewSettings : Asset {
    /// Explains why a product is locked.
    ViewLayerPair requirementsViewPair;
    /// Sells several of one product.
    ViewLayerPair buyMoreViewPair;
    Ref<NotBuyableStateConfig> notBuyableStateErrors;
    Ref<RewardedVideoDisplaySetting> rewardedVideoDisplaySetting;

    static void Describe(Fields<ProductViewSettings>& fields);
};

/// Shows one product and sells it, for whichever populator is on the screen. It follows its product through changes of
/// the catalogue, and knows at any time what keeps the player from buying.
class ProductsViewPopulatorHelper : public Object {
public:
    using Adapter = Ref<StoreProductContentsViewAdapter>;

    static constexpr int64_t MIN_BUY_AMOUNT = 1;
    static constexpr int64_t REWARDED_VIDEO_BUY_AMOUNT = 1;
    static constexpr double FADE_IN_BUY_BUTTON_SECONDS = 2;

    /// It writes to `widgetData`, of which `populate` runs whenever the product may have changed. The input of the
    /// count may be null.
    ProductsViewPopulatorHelper(AbstractWidgetPopulator& populator, const ValueDictionary& widgetData,
                                const ObserverCallback<>& populate, const Ref<ProductViewSettings>& settings,
                                const Handle<BuyCountInputPopulator>& buyCountInput);

    /// A view that has opened by itself fades its buy button in, lest the player buys by accident.
    void SetProduct(const Adapter& viewAdapter, bool fadeInBuyButton);
    /// Populates at once, and until the stop.
    void Start();
    void Stop();

    const AbstractProductDetails& Product() const { return *adapter->productDetails; }
    int64_t GetBuyAmount() const;

    /// All that is written here; to be called by `populate`.
    void PopulateProduct();

    void OnBuyClicked() { Sell(GetBuyAmount()); }
    void OnBuyMoreClicked();
    void OnWatchRewardedVideo() { Sell(REWARDED_VIDEO_BUY_AMOUNT); }

private:
    void Follow();
    void ObserveProduct();
    Routine FadeInBuyButton();

    void PopulateRequirements();
    void PopulateOwnAmount();
    void PopulateBuyButton(const std::vector<Ref<Cost>>& costs);
    void PopulateMaxBuyAmount();
    void PopulateProperties();
    void CheckPromoStates();
    void SetNotBuyableState(ProductNotBuyableState state, bool isSet);

    /// Null for a product that is paid in the app store.
    Ref<LocalStoreProductDetails> LocalProduct() const;
    bool IsBlocked(int64_t buyAmount) const;
    void Sell(int64_t buyAmount);

    Handle<AbstractWidgetPopulator> populator;
    ValueDictionary widgetData;
    ObserverCallback<> populate;
    Ref<ProductViewSettings> settings;
    Handle<BuyCountInputPopulator> buyCountInputPopulator;
    ProductNotBuyableStateHandler buyActionableButtonStateHandler;
    ObservationSet observations;

    Adapter adapter;
    bool fadesIn = false;
};

} // namespace Pellory

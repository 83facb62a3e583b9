#include "game/store/ui/products_view_populator_helper.h"

#include "engine/data/type_registry.h"
#include "foundation/routines/coroutine_runner.h"
#include "game/common/attributes/attribute_store.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/records/cost.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/ui/pellory_button_child_widget_populator.h"
#include "game/common/ui/prerequisites/prerequisite_list_view_populator.h"
#include "game/common/ui/rewards/cost_list_widget_data_factory.h"
#include "game/inventory/model/player_balances.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/local_store_product_details_extension.h"
#include "game/store/ui/buy_count_input_populator.h"
#include "game/store/ui/product_observations.h"
#include "game/store/ui/product_widget_data_factory.h"
#include "game/store/ui/products_view_populator_base.h"
#include "game/store/ui/ui_rewarded_video_service.h"
#include "game/store/ui/ui_store_service.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Local = LocalStoreProductDetailsExtension;
using Promo = AbstractPromoProductDetailsExtension;
using enum ProductNotBuyableState;

Value NullIfEmpty(const std::string& text) {
    return text.empty() ? Value() : Value(text);
}

} // namespace

void ProductViewSettings::Describe(Fields<ProductViewSettings>& fields) {
    fields.Add("requirementsViewPair", &ProductViewSettings::requirementsViewPair)
        .Add("buyMoreViewPair", &ProductViewSettings::buyMoreViewPair)
        .Add("notBuyableStateErrors", &ProductViewSettings::notBuyableStateErrors)
        .Add("rewardedVideoDisplaySetting", &ProductViewSettings::rewardedVideoDisplaySetting);
}

ProductsViewPopulatorHelper::ProductsViewPopulatorHelper(AbstractWidgetPopulator& populator,
                                                         const DictionaryRef& widgetData,
                                                         const ObserverCallback<>& populate,
                                                         const Ref<ProductViewSettings>& settings,
                                                         const Handle<BuyCountInputPopulator>& buyCountInput)
    : populator(&populator), widgetData(widgetData), populate(populate), settings(settings),
      buyCountInputPopulator(buyCountInput),
      // With `usesAllStates`, an error is logged for each state that is missing in the settings.
      notBuyableStates(settings->notBuyableStateErrors->states, /*usesAllStates=*/true) {
    using Button = PelloryButtonChildWidgetPopulator;
    widgetData["buy_button"] = Button::PopulateWidgetData(Button::ButtonState::DEFAULT);
}

void ProductsViewPopulatorHelper::SetProduct(const Adapter& viewAdapter, bool fadeInBuyButton) {
    adapter = viewAdapter;
    mustFadeInBuyButton = fadeInBuyButton;
}

void ProductsViewPopulatorHelper::Start() {
    RefreshProduct();
    StoreStore::Instance().seenProducts.MarkPurchasableProductAsViewed(Product().productId);
    // The state `PRODUCT_LOADING` blocks the buy button for a moment, so that the player doesn't buy by accident in a
    // view that has opened by itself.
    if (std::exchange(mustFadeInBuyButton, false)) {
        SetNotBuyableState(PRODUCT_LOADING, /*isSet=*/true);
        CoroutineRunner::Instance().StartCoroutine({this, &ProductsViewPopulatorHelper::FadeInBuyButton});
    }
}

void ProductsViewPopulatorHelper::Stop() {
    observations.Clear();
    CoroutineRunner& runner = CoroutineRunner::Instance();
    // The routine was started without an owner.
    if (!runner.IsCoroutineRunning(/*owner=*/nullptr, {this, &ProductsViewPopulatorHelper::FadeInBuyButton}))
        return;
    // The state `PRODUCT_LOADING` still blocks the buy button. Clear this state now, so that the player doesn't have to
    // wait when they return to the view.
    runner.StopCoroutine({this, &ProductsViewPopulatorHelper::FadeInBuyButton});
    SetNotBuyableState(PRODUCT_LOADING, /*isSet=*/false);
}

Routine ProductsViewPopulatorHelper::FadeInBuyButton() {
    co_await Seconds(FADE_IN_BUY_BUTTON_SECONDS);
    SetNotBuyableState(PRODUCT_LOADING, /*isSet=*/false);
}

void ProductsViewPopulatorHelper::RefreshProduct() {
    const Adapter updatedAdapter = StoreService::GetViewAdapterForProduct(Product().productId);
    SetNotBuyableState(PRODUCT_NOT_AVAILABLE, !updatedAdapter);
    if (updatedAdapter)
        adapter = updatedAdapter;
    // Replaces the earlier observations.
    ObserveProduct();
    populate();
}

void ProductsViewPopulatorHelper::ObserveProduct() {
    using Self = ProductsViewPopulatorHelper;
    observations.Clear();
    // When the record or the cooldown changes, the product may have new timers, so `RefreshProduct` replaces all
    // observers. When a timer only changes its state, the view's callback `populate` is enough.
    observations.Observe(ProductObservations::RecordOf(Product()), {this, &Self::RefreshProduct});
    observations.Observe(ProductObservations::CooldownOf(Product()), {this, &Self::RefreshProduct});
    observations.Observe(ProductObservations::CooldownTimerOf(Product()), populate);
    observations.Observe(ProductObservations::PromoTimerOf(Product()), populate);
    observations.Observe(AttributeStore::AttributeGroups, populate);
    observations.Observe(PlayerBalances, {this, &Self::PopulateOwnAmount});
    // The number of pieces to buy changes the total costs, which `PopulateOwnAmount` compares with what the player
    // owns.
    if (buyCountInputPopulator)
        observations.Observe(buyCountInputPopulator->buyAmountObservable, {this, &Self::PopulateOwnAmount});
}

int64_t ProductsViewPopulatorHelper::GetBuyAmount() const {
    return buyCountInputPopulator ? buyCountInputPopulator->GetBuyAmount() : MIN_BUY_AMOUNT;
}

Ref<LocalStoreProductDetails> ProductsViewPopulatorHelper::LocalProduct() const {
    return adapter->productDetails.As<LocalStoreProductDetails>();
}

void ProductsViewPopulatorHelper::PopulateProduct() {
    ProductWidgetDataFactory::PopulateProductDetails(widgetData, Product());
    widgetData["navigation_link_params"] = DictionaryRef{{"product_id", Product().productId}};
    PopulateRequirements();
    PopulateMaxBuyAmount();
    PopulateOwnAmount();
    // Blocks the purchase if the offer has ended, or if the product is sold out or in its cooldown.
    CheckPromoStates();
    // Writes the title and some other texts of the view.
    PopulateProperties();
}

void ProductsViewPopulatorHelper::PopulateRequirements() {
    const Ref<PrerequisiteSet> requirements = adapter->GetRequirements();
    const bool isLocked = requirements && !requirements->AreMet();
    SetNotBuyableState(PREREQUISITES_NOT_MET, isLocked);
    widgetData["enable_locked"] = isLocked;
    if (isLocked)
        widgetData["bt_requirements_params"] = ViewLayerPairExtension::ToViewParams(
            settings->requirementsViewPair,
            PrerequisiteListViewPopulator::BuildArgs(adapter->GetProductName(), requirements,
                                                     adapter->GetUnmetRequirementMessage()));
}

/// Updates the costs for the number of pieces to buy, and whether the player can pay them.
void ProductsViewPopulatorHelper::PopulateOwnAmount() {
    const Ref<LocalStoreProductDetails> local = LocalProduct();
    // Empty if the product is sold for real money. A free product can have a cost with the amount 0.
    const std::vector<Ref<Cost>> costs = adapter->GetLocalStoreProductCosts();
    const bool hasCosts = local && !Local::IsFree(*local);
    const bool canAfford = !local || Local::CanAffordProductCost(*local, GetBuyAmount());
    SetNotBuyableState(NOT_ENOUGH_COSTS, hasCosts && !canAfford);
    widgetData["is_enough"] = canAfford;
    widgetData["show_cost_you_own"] = hasCosts && !Promo::IsInCooldown(*local);
    if (hasCosts)
        widgetData["owned_costs"] = CostListWidgetDataFactory::PopulateOwnedCostListWidget(costs, GetBuyAmount());
    PopulateBuyButton(costs);
}

void ProductsViewPopulatorHelper::PopulateBuyButton(const std::vector<Ref<Cost>>& costs) {
    const auto price = LocalProduct() ? std::nullopt : std::optional(adapter->GetIAPPrice());
    widgetData["is_free"] = CostExtension::IsFree(costs);
    widgetData["is_rewarded_video_cost"] = CostExtension::ContainsRewardedVideo(costs);
    widgetData["can_skip_ads"] = RewardedVideoService::SkipAdsAllowed();
    widgetData["costs"] = CostListWidgetDataFactory::PopulateCostListWidget(costs, GetBuyAmount(), price);
}

void ProductsViewPopulatorHelper::PopulateMaxBuyAmount() {
    int64_t maxBuyAmount = MIN_BUY_AMOUNT;
    if (const Ref<LocalStoreProductDetails> local = LocalProduct())
        maxBuyAmount = std::max(MIN_BUY_AMOUNT, Local::GetMaxPurchasableCount(*local));
    if (const auto promo = adapter->productDetails.As<AbstractPromoProductDetails>()) {
        // The cooldown begins after each purchase.
        if (Promo::HasCooldown(*promo))
            maxBuyAmount = MIN_BUY_AMOUNT;
        maxBuyAmount = std::min<int64_t>(maxBuyAmount, Promo::AvailableAmount(*promo).value_or(INT32_MAX));
    }
    widgetData["max_buy_amount_number"] = maxBuyAmount;
    widgetData["buy_count_input"] = BuyCountInputPopulator::PopulateWidgetData(MIN_BUY_AMOUNT, maxBuyAmount);
}

// Updates the states that depend on the product's end date, purchase limit and cooldown.
void ProductsViewPopulatorHelper::CheckPromoStates() {
    const auto promo = adapter->productDetails.As<AbstractPromoProductDetails>();
    SetNotBuyableState(MAX_PURCHASE_REACHED, promo && Promo::IsMaxAmountPurchased(*promo));
    // The timer of a promotion that is over may have been removed, so check the end date. A running timer may end a
    // little before that date, and doesn't notify again at the date, so check the timer, too.
    const auto hasEnded = [&] {
        return !Promo::IsPromoActive(*promo) ||
               AbstractProductDetailsExtension::GetTimerTracker(*promo, TimerType::ABSTRACT_PROMO_PRODUCT)
                   ->IsReadyToComplete();
    };
    SetNotBuyableState(PROMO_ENDED, promo && hasEnded());
    SetNotBuyableState(IN_COOLDOWN, promo && Promo::IsInCooldown(*promo));
}

void ProductsViewPopulatorHelper::PopulateProperties() {
    const auto properties = Product().properties ? Product().properties : New<AbstractProductDetails::Properties>();
    const std::string& title = properties->productViewTitleText;
    widgetData["view_title"] = title.empty() ? adapter->GetProductName() : title;
    widgetData["buy_button_text"] = NullIfEmpty(properties->productViewBuyButtonText);
    widgetData["owned_text"] = NullIfEmpty(properties->productViewOwnedText);
}

void ProductsViewPopulatorHelper::SetNotBuyableState(ProductNotBuyableState state, bool isSet) {
    using Button = PelloryButtonChildWidgetPopulator;
    // The product can be bought if no such state is set any more.
    const bool isBuyable = notBuyableStates.SetNotActionableState(state, isSet);
    widgetData["buy_button_actionable"] = isBuyable;
    widgetData["buy_button"] =
        Button::PopulateWidgetData(isBuyable ? Button::ButtonState::HIGHLIGHTED : Button::ButtonState::UNACTIONABLE);
    if (populator)
        populator->SetDirty();
}

bool ProductsViewPopulatorHelper::ExplainIfNotBuyable(int64_t buyAmount) const {
    return notBuyableStates.OnActionableButtonClick(adapter->GetLocalStoreProductCosts(), buyAmount);
}

void ProductsViewPopulatorHelper::OnBuyMoreClicked() {
    if (!ExplainIfNotBuyable(GetBuyAmount()))
        ViewManager::Instance().PresentView(settings->buyMoreViewPair,
                                            ProductsViewPopulatorBase::BuildArgs(adapter, /*fadeInBuyButton=*/false));
}

void ProductsViewPopulatorHelper::Buy(int64_t buyAmount) {
    if (ExplainIfNotBuyable(buyAmount))
        return;
    const auto onBought = [this] {
        // The view may have closed during the purchase.
        if (populator)
            ViewManager::Instance().DismissAllViewsAboveLayer(PelloryViewConstants::LayerDialog());
    };
    const auto onBusyChange = [this](bool isBusy) { SetNotBuyableState(BUYING_IN_PROGRESS, isBusy); };
    UIStoreService::StartPurchase({.product = adapter,
                                   .amount = buyAmount,
                                   .caller = populator ? &populator->Node() : nullptr,
                                   .videoTexts = settings->rewardedVideoDisplaySetting,
                                   .onBusyChange = {this, onBusyChange},
                                   .onBought = {this, onBought}});
}

const Registration productsViewPopulatorHelper([](TypeRegistry& types) { types.Add<ProductViewSettings>(); });

} // namespace Pellory

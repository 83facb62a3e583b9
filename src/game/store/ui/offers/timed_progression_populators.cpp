#include "engine/data/type_registry.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/ui/products_view_populator_helper.h"
#include "runtime/fields.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {
namespace {

/// Fills the view of a timed promotion. The view has a single tab, whose page sells the product. Its arguments are
/// those of `ProductsViewPopulatorBase::BuildArgs`.
class TimedProgressionProductViewPopulator final : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<TimedProgressionProductViewPopulator>& fields);

protected:
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    std::string tabPagePrefab;
    Ref<StoreProductContentsViewAdapter> viewAdapter;
    bool fadeInBuyButton = false;
};

/// Fills the page that shows and sells the product of a timed promotion.
class TimedProgressionPromoChildWidgetPopulator final : public ChildWidgetPopulator {
public:
    static constexpr const char* POPULATOR_DATA_KEY = "promo_data";

    /// Returns the widget data that the view passes to this page.
    static DictionaryRef PopulateWidgetData(const DictionaryRef& promoData) {
        return {{POPULATOR_DATA_KEY, promoData}};
    }

    void OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) override;

    static void Describe(Fields<TimedProgressionPromoChildWidgetPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StopRuntimePopulating() override;

private:
    void PopulateProduct();

    Ref<ProductViewSettings> settings;
    Ref<ProductsViewPopulatorHelper> productsViewPopulatorHelper;
    bool isStarted = false;
};

} // namespace

using Page = TimedProgressionPromoChildWidgetPopulator;

void TimedProgressionProductViewPopulator::Describe(Fields<TimedProgressionProductViewPopulator>& fields) {
    fields.Inherit<TabMetricsViewPopulator>().Add("tabPagePrefab",
                                                  &TimedProgressionProductViewPopulator::tabPagePrefab);
}

void TimedProgressionProductViewPopulator::RuntimeSetup(const ListRef& args) {
    std::string productId;
    ReadArguments(args, productId, viewAdapter, Optional(fadeInBuyButton));
    if (!viewAdapter)
        viewAdapter = StoreService::GetViewAdapterForProduct(productId);
}

void TimedProgressionProductViewPopulator::StartRuntimePopulating() {
    // The buy button only fades in once. When the player returns to this view later, the button is available
    // immediately.
    const DictionaryRef promoData{{"product_id", viewAdapter->productDetails->productId},
                                  {"view_adapter", viewAdapter},
                                  {"fade_in_buy_button", std::exchange(fadeInBuyButton, false)}};
    const ListRef tabs{
        DictionaryRef{{"tab_page_prefab", tabPagePrefab}, {"contents", Page::PopulateWidgetData(promoData)}}};
    // The metrics also need the tabs.
    UpdateTabData(tabs);
    widgetData["tabs"] = tabs;
    SetDirty();
}

void Page::Describe(Fields<Page>& fields) {
    fields.Inherit<ChildWidgetPopulator>().Add("settings", &Page::settings);
}

void Page::RuntimeInitialize() {
    productsViewPopulatorHelper = New<ProductsViewPopulatorHelper>(
        *this, widgetData, ObserverCallback<>{this, &Page::PopulateProduct}, settings, /*buyCountInput=*/nullptr);
    AddCallback("on_buy_clicked", [this] { productsViewPopulatorHelper->OnBuyClicked(); });
    AddCallback("on_buy_more_clicked", [this] { productsViewPopulatorHelper->OnBuyMoreClicked(); });
    AddCallback("on_watch_rewarded_video", [this] { productsViewPopulatorHelper->OnWatchRewardedVideo(); });
}

// Receives the data that the view passes to this page.
void Page::OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) {
    if (const Value promoData = dictionary.Get(POPULATOR_DATA_KEY); !useDesignerData && !promoData.IsNull()) {
        const auto viewAdapter = promoData.Get("view_adapter").As<Ref<StoreProductContentsViewAdapter>>();
        // Start only if this page doesn't show the product yet. The view passes the product again with each update, and
        // the buy button could then fade in each time.
        if (!isStarted || productsViewPopulatorHelper->Product().productId != viewAdapter->productDetails->productId) {
            StopRuntimePopulating();
            productsViewPopulatorHelper->SetProduct(viewAdapter, promoData.Get("fade_in_buy_button").As<bool>());
            productsViewPopulatorHelper->Start();
            isStarted = true;
        }
    }
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(dictionary);
}

void Page::StopRuntimePopulating() {
    if (std::exchange(isStarted, false))
        productsViewPopulatorHelper->Stop();
}

void Page::PopulateProduct() {
    productsViewPopulatorHelper->PopulateProduct();
    widgetData["reward_grid"] = RewardDescriptionGridChildPopulator::PopulateWidgetData(
        AbstractProductDetailsExtension::GetDeliverableRewardDescriptions(productsViewPopulatorHelper->Product()));
    SetDirty();
}

const Registration timedProgressionPopulators([](TypeRegistry& types) {
    types.Add<TimedProgressionProductViewPopulator>().Add<TimedProgressionPromoChildWidgetPopulator>();
});

} // namespace Pellory

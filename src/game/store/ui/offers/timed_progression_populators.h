#pragma once

#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/store/ui/products_view_populator_helper.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

/// The view of an offer that came with the player's progress. What it sells is on its one page. It takes the arguments
/// of every product's view.
class TimedProgressionProductViewPopulator final : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<TimedProgressionProductViewPopulator>& fields);

protected:
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    std::string tabPagePrefab;
    Ref<StoreProductContentsViewAdapter> viewAdapter;
    bool fadeInBuyButton = false;
};

/// That page, which shows the product and sells it.
class TimedProgressionPromoChildWidgetPopulator final : public ChildWidgetPopulator {
public:
    static constexpr const char* POPULATOR_DATA_KEY = "promo_data";

    /// What the view hands to its page.
    static ValueDictionary PopulateWidgetData(const ValueDictionary& promoData) {
        return {{POPULATOR_DATA_KEY, promoData}};
    }

    void OnBaseDictionaryChangeFromParent(const ValueDictionary& dictionary) override;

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

} // namespace Pellory

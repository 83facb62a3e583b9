#include "benchmarks/running_game.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/ui/store_view_populator.h"
#include "ui/views/view_manager.h"

#include <benchmark/benchmark.h>

namespace Pellory {
namespace {

/// Adds products to a category on the second tab of the shop.
void AddProducts(int64_t count) {
    auto& products = StoreStore::Instance().localStoreProductDetails;
    const Ref<LocalStoreProductDetails> sample = products.At("pellory.coins");
    const TransactionScope transaction(products);
    for (int64_t i = 0; i < count; ++i) {
        const auto product = New<LocalStoreProductDetails>(*sample);
        product->productId = Format("sample.{0}", i);
        product->sortingCategory = 21;
        product->sortingIndex = static_cast<int>(i);
        products.Put(product->productId, product);
    }
}

/// Measures how long the open shop needs to collect the products of the visible tab and to arrange the list. The
/// argument is the number of products that are added to this tab.
void RebuildStore(benchmark::State& state) {
    RunningGame game;
    ViewManager& views = ViewManager::Instance();
    Handle<StoreViewPopulator> store;
    const ViewHash view = views.PresentView({"Store/StoreDialog", "dialog"}, StoreViewPopulator::BuildArgs(1));
    views.PerformAction(view, [&](const Handle<ViewController>& controller) {
        store = controller->GetComponent<StoreViewPopulator>();
    });
    game.Play(2);
    AddProducts(state.range());
    game.Play(1);
    for (auto _ : state) {
        store->OnProductDataUpdate();
        game.RunFrame();
    }
}

BENCHMARK(RebuildStore)->Name("Store/Rebuild")->Arg(100)->Arg(1000)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Pellory

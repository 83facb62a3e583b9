#include "benchmarks/running_game.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/ui/store_view_populator.h"
#include "ui/views/view_manager.h"

#include <benchmark/benchmark.h>

namespace Pellory {
namespace {

/// Fills a category of the second tab.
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

/// The open store, with that many products on the tab that is shown: from gathering them until the list is laid out.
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

/*
 * Turns the sets of unviewed products into badge counts. Which products are new is decided in
 * `seenProducts`, and this class only filters and adds up the ids found there. A change of the
 * player's balances isn't counted directly: it refreshes the set of local products, and that set
 * is watched.
 */
#include "game/store/model/catalogue/purchasable_local_product_badge_data_source.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/model/player_balances.h"
#include "game/inventory/model/resource_store.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/store_store.h"

namespace Pellory {

// `Observe` uses `StoreStore::Instance()` directly, so the store must exist before observing
// starts.
bool PurchasableLocalProductBadgeDataSource::CanObserve() const {
    if (StoreStore::TryInstance() && ItemStore::TryInstance() && ResourceStore::TryInstance() &&
        BankStore::TryInstance())
        return true;
    Logging::LogError(
        "One of the required stores for PurchasableLocalProductBadgeSource is null. Could not start observing.");
    return false;
}

void PurchasableLocalProductBadgeDataSource::Observe() {
    StoreStore& store = StoreStore::Instance();
    // The categories are watched too, because the tab of a product comes from its sorting
    // category.
    Watch(store.seenProducts.unviewedPurchasableProducts, store.seenProducts.unviewedIapPurchasableProducts,
          store.sortingCategories);
    observations.Observe(PlayerBalances,
                         {this, [] { StoreStore::Instance().seenProducts.RefreshPurchasableProducts(); }});
}

void PurchasableLocalProductBadgeDataSource::UpdateBadgeCount() {
    int total = 0;
    Dictionary<int, int> newProductCountsByTab;
    const auto countUnviewed = [&](const ObservableHashSet<std::string>& unviewedIds, const auto& catalogue) {
        for (const std::string& id : unviewedIds) {
            // The id can belong to a product that has left the catalogue, so the lookup may give
            // null.
            const auto product = catalogue.Get(id);
            if (!product || AbstractProductDetailsExtension::HasStyleFlag(*product, "no_badge"))
                continue;
            // Counted before the tab is looked up, so a product without a known category still
            // counts in the total. With three products, one of them without a category, the total
            // is 3 but the tabs add up to 2.
            ++total;
            if (const std::optional<int> tab = AbstractPromoProductDetailsExtension::GetDisplayTab(*product))
                ++newProductCountsByTab[*tab];
        }
    };
    const StoreStore& store = StoreStore::Instance();
    countUnviewed(store.seenProducts.unviewedPurchasableProducts, store.localStoreProductDetails);
    countUnviewed(store.seenProducts.unviewedIapPurchasableProducts, store.iapProductDetails);
    SetCount(total);
    // The type of a count is the id of the tab whose badge shows it.
    SetTypedCounts(newProductCountsByTab);
}

const Registration purchasableLocalProductBadgeDataSource([](TypeRegistry& types) {
    types.Add<PurchasableLocalProductBadgeDataSource>();
});

} // namespace Pellory

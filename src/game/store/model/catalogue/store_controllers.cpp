/*
 * Decides when the client fetches the catalogue and when it asks for the delivery of open orders.
 * One component reacts to the start, to resuming, to the connection and to the ends of promotions;
 * the other compares attribute values and fetches when one has changed. Fetches go through
 * `StoreService::Refresh`, which joins a running refresh, so triggers that coincide don't cause
 * parallel calls. A fetch that changes the catalogue notifies the observers, which then schedule
 * the next poll.
 */
#include "game/store/model/catalogue/store_controllers.h"

#include "app/base_application.h"
#include "engine/data/type_registry.h"
#include "engine/frame/scheduler.h"
#include "game/common/attributes/attribute_service.h"
#include "game/core/stores/connectivity_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/store_api.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/purchasing/base_iap_controller.h"
#include "runtime/random.h"

namespace Pellory {
namespace {

/// After a promotion has ended, each client fetches the catalogue at a random time within this period. So the server
/// doesn't get the calls of all players at once.
constexpr double pollSpreadSeconds = 60;

constexpr std::array ATTRIBUTE_GROUPS{PelloryAttributeGroups::EXTRA_CONSTRUCTION_SLOTS,
                                      PelloryAttributeGroups::EXTRA_CONCURRENT_MARCH_SLOTS,
                                      PelloryAttributeGroups::EXTRA_RESEARCH_SLOTS};

// Returns the earliest promotion end in both catalogues that isn't before `now`, or nothing if
// there is none. With `now` at 100 and ends at 90, 100 and 250, the result is 100. An end in the
// past must not count, or it would hide the later ones.
std::optional<int64_t> NextPromotionEnd(double now) {
    std::optional<int64_t> earliest;
    const auto searchCatalogue = [&](const auto& catalogue) {
        for (const auto& [id, product] : catalogue) {
            const std::optional<int64_t> end = product->promoEndDate;
            const bool isAhead = end && *end >= now;
            // `INT64_MAX` stands in while nothing has been found, so the first match is accepted.
            if (AbstractPromoProductDetailsExtension::IsPromo(*product) && isAhead &&
                *end < earliest.value_or(INT64_MAX))
                earliest = end;
        }
    };
    searchCatalogue(StoreStore::Instance().iapProductDetails);
    searchCatalogue(StoreStore::Instance().localStoreProductDetails);
    return earliest;
}

void DeliverOpenOrders() {
    // There may be no purchase controller yet. Then nothing is delivered until the next trigger.
    if (BaseIAPController* purchases = BaseIAPController::TryInstance())
        purchases->DeliverOpenOrders();
}

} // namespace

void StoreDataPreloadController::OnStart() {
    BaseApplication::Instance().OnApplicationResumed.Add(
        {this, &StoreDataPreloadController::RefreshAndDeliverOpenOrders});
    auto& isWebSocketConnected = ConnectivityStore::Instance().subscription;
    isWebSocketConnected.Observe({this, &StoreDataPreloadController::OnConnectionUpdate});
    RefreshAndDeliverOpenOrders();
    SharedStoreManager::Instance().FetchIAPPurchaseHistory();
    // New records can bring an earlier end or remove the one that the poll was waiting for, so a
    // change to either catalogue schedules the poll again. The direct call below covers records
    // that are already there.
    const ObserverCallback<> reschedule{this, &StoreDataPreloadController::ScheduleNextPromotionPoll};
    StoreStore::Instance().iapProductDetails.Observe(reschedule);
    StoreStore::Instance().localStoreProductDetails.Observe(reschedule);
    ScheduleNextPromotionPoll();
}

void StoreDataPreloadController::RefreshAndDeliverOpenOrders() {
    // Delivers open orders only after the refresh, because showing what an order contains needs the product's record
    // from the catalogue.
    StoreService::Refresh(&DeliverOpenOrders);
}

// Also runs when the connection is lost, hence the first check. Before the first catalogue has
// arrived, the delivery is left to `RefreshAndDeliverOpenOrders`, which waits for the records.
void StoreDataPreloadController::OnConnectionUpdate() {
    if (ConnectivityStore::Instance().SubscriptionConnected() && StoreStore::Instance().hasCatalogue)
        DeliverOpenOrders();
}

void StoreDataPreloadController::Refresh() {
    StoreService::Refresh();
}

void StoreDataPreloadController::ScheduleNextPromotionPoll() {
    const Callback<> refresh{this, &StoreDataPreloadController::Refresh};
    // Without this, each change to the catalogue would leave another poll behind.
    Scheduler::Cancel(refresh);
    const double now = TimeSyncStore::Instance().CurrentServerTimestamp();
    // With an end at 1000, the time at 940 and a random 25, the fetch starts in 85 seconds, which
    // is 25 seconds after the end. The random part is only added, so the fetch isn't planned
    // before the promotion is over.
    if (const std::optional<int64_t> end = NextPromotionEnd(now))
        Scheduler::After(*end - now + Random::Shared().Range(0.0, pollSpreadSeconds), refresh);
}

void StorePrerequisiteController::OnStart() {
    for (const char* group : ATTRIBUTE_GROUPS) {
        // Stores the starting value before observing, so the first notification has something to
        // compare with.
        attributeGroupValues.Set(group, AttributeService::Query(group));
        AttributeService::Observe(group, {this, &StorePrerequisiteController::OnAttributeGroupsUpdated});
    }
}

void StorePrerequisiteController::OnAttributeGroupsUpdated(const std::string& group) {
    const float value = AttributeService::Query(group);
    // Stores the new value and returns the old one in a single step. A notification that leaves
    // the value at 1 causes no fetch, but a change from 1 to 2 does.
    const float previousValue = std::exchange(attributeGroupValues[group], value);
    // The server may offer other products when the player gets or loses a slot.
    if (value != previousValue)
        StoreService::Refresh();
}

const Registration storeControllers([](TypeRegistry& types) {
    types.Add<StoreDataPreloadController>().Add<StorePrerequisiteController>();
});

} // namespace Pellory

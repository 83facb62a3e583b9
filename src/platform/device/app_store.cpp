#include "platform/device/app_store.h"

#include "platform/storage/device_storage.h"
#include "platform/storage/json_file.h"
#include "runtime/console.h"
#include "runtime/files.h"
#include "runtime/format.h"
#include "runtime/json.h"
#include "runtime/random.h"

#include <algorithm>

namespace Engine {
namespace {

AppStore* current = nullptr;
// Its constructor makes it the current store.
AppStore defaultStore;

/// Runs `request`. If it throws, for example because the orders can't be read or saved, passes the error message to
/// `refuse`.
template <class Request, class Refuse>
void Attempt(Request request, Refuse refuse) {
    try {
        request();
    } catch (const std::exception& error) {
        refuse(error.what());
    }
}

/// Returns the file with all orders, in which the keys are the orders' ids. There is one file for each server, because
/// an order that was paid on one server must not be delivered by another.
JsonFile OrdersFile() {
    return {DeviceStorage::DataFolder() / DeviceStorage::ServerKey("app_store_orders.json"), FileAccess::OwnerOnly};
}

/// Returns the price from the local server's price list, or nothing if the product isn't on it.
std::optional<ProductPrice> ListPrice(const std::string& productId) {
    static const Value cents = Json::Parse(ReadFile(ShippedDataFolder() / "server/prices.json"), "prices");
    const auto price = cents.Get(productId).TryAs<int>();
    if (!price)
        return std::nullopt;
    return ProductPrice{Format("${0}.{1:00}", *price / 100, *price % 100), *price / 100.0, "USD"};
}

} // namespace

AppStore::AppStore() : previous(std::exchange(current, this)) {}

AppStore::~AppStore() {
    current = previous;
}

AppStore& AppStore::Current() {
    return *current;
}

template <class Method, class... Args>
void AppStore::NotifyListener(Method method, Args... arguments) {
    if (listener)
        queuedCallbacks.emplace_back(listener.GetObject(),
                                     [=, recipient = listener] { (*recipient.*method)(arguments...); });
}

void AppStore::InitializeServices(const std::string& environmentName, Callback<void(bool)> onDone) {
    environment = environmentName;
    listener = nullptr;
    productAwaitingApproval = nullptr;
    products.Clear();
    reportedOrderIds.Clear();
    // This also drops the callbacks that are still waiting.
    queuedCallbacks = {[onDone, success = canServicesStart] { onDone(success); }};
}

void AppStore::Connect(const Handle<IAppStoreListener>& newListener) {
    listener = newListener;
    if (outage == Outage::None)
        NotifyListener(&IAppStoreListener::OnStoreConnected);
    else
        NotifyListener(&IAppStoreListener::OnStoreDisconnected, "The store cannot be reached",
                       /*isRetryable=*/outage == Outage::Temporary);
}

void AppStore::DispatchEvents() {
    for (const Callback<>& callback : std::exchange(queuedCallbacks, {}))
        RunAndLogErrors(/*context=*/nullptr, callback);
}

void AppStore::FetchProducts(const std::vector<ProductDefinition>& definitions) {
    std::vector<Ref<PlatformProduct>> fetched;
    std::vector<ProductDefinition> failed;
    for (const ProductDefinition& definition : definitions) {
        if (unlisted.Contains(definition.id)) {
            failed.push_back(definition);
        } else {
            fetched.push_back(New<PlatformProduct>(definition, PriceOf(definition.id)));
            products.Set(definition.id, fetched.back());
        }
    }
    if (!fetched.empty())
        NotifyListener(&IAppStoreListener::OnProductsFetched, fetched);
    if (!failed.empty())
        NotifyListener(&IAppStoreListener::OnProductsFetchFailed, failed, "Not listed");
}

ProductPrice AppStore::PriceOf(const std::string& productId) const {
    return prices.Get(productId, ListPrice(productId).value_or(standardPrice));
}

void AppStore::Purchase(const Ref<PlatformProduct>& product) {
    Attempt([&] { StartPurchase(product); },
            [&](const std::string& reason) {
                NotifyListener(&IAppStoreListener::OnPurchaseFailed,
                               FailedOrder{product, PurchaseFailureReason::Unknown, reason});
            });
}

void AppStore::StartPurchase(const Ref<PlatformProduct>& product) {
    // No real app store is asked. Tests can set `nextFailure` or `needsApproval` to change how the purchase ends.
    const auto isOfProduct = [&](const Order& order) { return order.product->definition.id == product->definition.id; };
    if (const std::optional<PurchaseFailureReason> reason = std::exchange(nextFailure, std::nullopt)) {
        NotifyListener(&IAppStoreListener::OnPurchaseFailed, FailedOrder{product, *reason, /*details=*/{}});
    } else if (std::ranges::any_of(LoadOrders(/*confirmed=*/false), isOfProduct) ||
               std::ranges::any_of(LoadOrders(/*confirmed=*/true), isOfProduct)) {
        // Consumable products can be bought again after the order was confirmed, because `MarkConfirmed` removes it.
        NotifyListener(&IAppStoreListener::OnPurchaseFailed,
                       FailedOrder{product, PurchaseFailureReason::DuplicateTransaction, alreadyOwnedDetails});
    } else if (needsApproval) {
        productAwaitingApproval = product;
        NotifyListener(&IAppStoreListener::OnPurchaseDeferred, product->definition);
    } else {
        Sell(product);
    }
}

void AppStore::DecideApproval(bool approved) {
    const Ref<PlatformProduct> product = std::exchange(productAwaitingApproval, nullptr);
    const auto refuse = [&](PurchaseFailureReason why, const std::string& details) {
        NotifyListener(&IAppStoreListener::OnPurchaseFailed, FailedOrder{product, why, details});
    };
    if (product && approved)
        Attempt([&] { Sell(product); },
                [&](const std::string& reason) { refuse(PurchaseFailureReason::Unknown, reason); });
    else if (product)
        refuse(PurchaseFailureReason::OrderCancelled, /*details=*/{});
}

void AppStore::Sell(const Ref<PlatformProduct>& product) {
    const std::string orderId = Random::Shared().NextUuid();
    const DictionaryRef record{{"product_id", product->definition.id}, {"kind", product->definition.kind}};
    const DictionaryRef orders = OrdersFile().Load();
    orders.Set(orderId, record);
    OrdersFile().Save(orders);
    // The order stays pending until the game has delivered the product, and calls `Confirm`. `ReportOrders` doesn't
    // pass it to `OnPurchasePending` again before the next `InitializeServices`.
    reportedOrderIds.Add(orderId);
    NotifyListener(&IAppStoreListener::OnPurchasePending, ToOrder(orderId, record));
}

void AppStore::Confirm(const Order& order) {
    Attempt([&] { MarkConfirmed(order); },
            [&](const std::string& reason) {
                NotifyListener(&IAppStoreListener::OnPurchaseConfirmed, order,
                               std::optional(FailedOrder{order.product, PurchaseFailureReason::Unknown, reason}));
            });
}

void AppStore::MarkConfirmed(const Order& order) {
    const DictionaryRef orders = OrdersFile().Load();
    const bool canBeBoughtAgain = order.product->definition.kind == ProductKind::Consumable;
    std::optional<FailedOrder> failure;
    if (!orders.Contains(order.orderId))
        failure = FailedOrder{order.product, PurchaseFailureReason::PurchaseMissing, "No such order"};
    else if (canBeBoughtAgain)
        orders.Remove(order.orderId);
    else
        orders.At(order.orderId).AsDictionary().Set("confirmed", true);
    OrdersFile().Save(orders);
    NotifyListener(&IAppStoreListener::OnPurchaseConfirmed, order, failure);
}

void AppStore::FetchPurchases() {
    if (outage != Outage::None)
        return NotifyListener(&IAppStoreListener::OnPurchasesFetchFailed, "StoreNotConnected",
                              "The store cannot be reached");
    Attempt([&] { ReportOrders(); },
            [&](const std::string& reason) {
                NotifyListener(&IAppStoreListener::OnPurchasesFetchFailed, "Unknown", reason);
            });
}

void AppStore::ReportOrders() {
    const std::vector<Order> pending = LoadOrders(/*confirmed=*/false);
    for (const Order& order : pending) {
        const bool isNew = reportedOrderIds.Add(order.orderId);
        if (isNew)
            NotifyListener(&IAppStoreListener::OnPurchasePending, order);
    }
    NotifyListener(&IAppStoreListener::OnPurchasesFetched, pending, LoadOrders(/*confirmed=*/true));
}

std::vector<Order> AppStore::LoadOrders(bool confirmed) const {
    std::vector<Order> found;
    for (const auto& [orderId, record] : OrdersFile().Load()) {
        if (record.IsDictionary() && record.AsDictionary().Get("confirmed").AsOr(false) == confirmed)
            found.push_back(ToOrder(orderId, record));
    }
    return found;
}

Order AppStore::ToOrder(const std::string& orderId, const Value& record) const {
    const DictionaryRef members = record.AsDictionary();
    const ProductDefinition definition{members.Get("product_id").AsOrDefault<std::string>(),
                                       members.Get("kind").AsOrDefault<ProductKind>()};
    const DictionaryRef purchase{{"order_id", orderId}, {"product_id", definition.id}, {"environment", environment}};
    const DictionaryRef payload{{"json", Json::Write(purchase)}, {"signature", "pretend"}};
    // The game's shop reads receipts of this form. This local stand-in for an app store can't sign them.
    const std::string receipt = garblesReceipts ? "?" : Json::Write(DictionaryRef{{"payload", Json::Write(payload)}});
    return {orderId, products.Get(definition.id, New<PlatformProduct>(definition)), receipt};
}

} // namespace Engine

#include "game/core/stores/config_store.h"

#include "app/base_application.h"
#include "foundation/logging/logging.h"
#include "game/core/stores/time_sync_store.h"
#include "net/remote_client.h"
#include "net/remote_client_configuration.h"
#include "platform/runtime_platform.h"
#include "runtime/numeric.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Sorts the points of each price curve by time, because `ConfigStore::EvaluateCurve` requires this.
void SortCurves(PricingConfig& pricing) {
    const auto seconds = [](const TimePricePoint& point) { return point.seconds; };
    SortBy(pricing.timePointPrices, seconds);
    for (auto& [type, curve] : pricing.timeResourcePrices)
        SortBy(curve, seconds);
}

constexpr int noPrice = -1;

template <class V>
void RemoveKeysThatAreNoNumbers(Dictionary<std::string, V>& map) {
    map.RemoveWhere([](const std::string& key, const V&) { return !TryParse<int32_t>(key); });
}

} // namespace

ConfigStore::ConfigStore() {
    // The server can send a configuration without prices, so the store keeps the latest one that has some. At first,
    // there are no prices.
    latestConfigWithPrices->pricing = New<PricingConfig>();
    // If answers change the configuration, the store's transaction notifies the observers at most once a frame.
    storeTrx.Add(gameConfig);
    AddResponseHook("cluster_id", {this, &ConfigStore::UpdateClusterId});
    AddResponseHook("config", {this, &ConfigStore::UpdateConfig});
    KeepLatest("device_config", deviceConfig);
    KeepLatest("asset_bundle_config", assetResolutionConfig);
    KeepLatest("user_config", userConfig);
}

template <class Record>
void ConfigStore::KeepLatest(const std::string& key, Ref<Record>& target) {
    AddResponseHook(key, {this, [&target](const Ref<Record>& record) {
                              if (record)
                                  target = record;
                          }});
}

int ConfigStore::Limit(int GameConfig::* limitField) {
    const int configuredLimit = Config().*limitField;
    return configuredLimit > 0 ? configuredLimit : INT32_MAX;
}

void ConfigStore::UpdateClusterId(int id) {
    clusterId = id;
    BaseApplication::Instance().GetRemoteClient().SetClusterId(id);
}

void ConfigStore::UpdateConfig(const Ref<GameConfig>& config) {
    if (!config)
        return;
    currentConfig = config;
    if (config->pricing) {
        SortCurves(*config->pricing);
        latestConfigWithPrices = config;
    }
    CompileUsernamePattern();
    UpdatePurchaseFlags();
    // The keys of these two dictionaries must be numbers.
    RemoveKeysThatAreNoNumbers(config->battleFuryDurations);
    RemoveKeysThatAreNoNumbers(config->localPushCountLimits);
    gameConfig.SetVal(config); // For observers of the configuration.
}

// Compiles the pattern for the characters of player names. An invalid pattern is ignored, because the server also
// checks the names.
void ConfigStore::CompileUsernamePattern() {
    usernameAllowedCharRegex.reset();
    if (currentConfig->usernameAllowedCharRegexString.empty())
        return;
    try {
        usernameAllowedCharRegex.emplace(currentConfig->usernameAllowedCharRegexString);
    } catch (const ArgumentError& error) {
        Logging::LogError("{0}: Ignoring the pattern for user names: {1}", Logging::GetLogPrefix(this), error.what());
    }
}

void ConfigStore::UpdatePurchaseFlags() {
    // Without `IAPEnabled`, the server's values of these two flags don't count. Purchases with money are then only
    // enabled on Android.
    const bool serverDecides = BaseApplication::Instance().ServerConfiguration()->IAPEnabled;
    storeIapPurchasesEnabled =
        serverDecides ? currentConfig->storeIapPurchasesEnabled : CurrentPlatform() == RuntimePlatform::Android;
    storePointsPurchasesEnabled = !serverDecides || currentConfig->storePointsPurchasesEnabled;
}

int ConfigStore::EvaluateCurve(const std::vector<TimePricePoint>& curve, int64_t seconds) {
    if (curve.empty())
        return noPrice;
    if (seconds < 0)
        return 0;
    // `TimePricePoint::points` is the price, even if it is an amount of a resource.
    const auto next = std::ranges::upper_bound(curve, seconds, {}, &TimePricePoint::seconds);
    if (next == curve.begin())
        return curve.front().points;
    if (next == curve.end())
        return curve.back().points;

    // Interpolates between the two prices. Calculates in single precision and in this order, so that the result is
    // normally the same as the server's.
    const TimePricePoint& previous = *(next - 1);
    const float slope = static_cast<float>(WrappingSubtract(next->points, previous.points)) /
                        static_cast<float>(WrappingSubtract(next->seconds, previous.seconds));
    return CeilToInt(slope * static_cast<float>(WrappingSubtract(seconds, previous.seconds)) +
                     static_cast<float>(previous.points));
}

int ConfigStore::GetSpeedupPrice(int64_t seconds, bool allowFreeSpeedup) const {
    if (seconds == 0)
        return 0;
    // With `allowFreeSpeedup`, a negative time costs as much as the curve says for 0 seconds.
    return ConvertSecondsToPoints(allowFreeSpeedup ? std::max<int64_t>(seconds, 0) : seconds);
}

int ConfigStore::GetSpeedupPrice(DateTime completionDateTime, bool allowFreeSpeedup) const {
    const auto seconds = static_cast<float>(TimeSyncStore::Instance().TimeRemained(completionDateTime).TotalSeconds());
    return GetSpeedupPrice(SaturatingCast<int64_t>(std::max(seconds, 0.0f)), allowFreeSpeedup);
}

ConfigStore::ResourcePrice ConfigStore::ConvertSecondsToResources(int64_t seconds) const {
    using enum ResourceInfo::Type;
    ResourcePrice price;
    for (const ResourceInfo::Type type : {RES1, RES2, RES3}) {
        // A resource without a curve costs nothing.
        const std::vector<TimePricePoint>* curve = Pricing().timeResourcePrices.Find(type);
        price.Add(type, curve && seconds > 0 ? EvaluateCurve(*curve, seconds) : 0);
    }
    return price;
}

} // namespace Pellory

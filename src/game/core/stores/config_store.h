#pragma once

#include "app/stores/base_store.h"
#include "game/core/records/client_configs.h"
#include "game/core/records/game_config.h"
#include "game/core/records/pricing_config.h"
#include "runtime/regex.h"

namespace Pellory {

/// The configuration with which the server controls the client, and the prices of speed-ups.
class ConfigStore : public BaseStore<ConfigStore> {
public:
    using ResourcePrice = Dictionary<ResourceInfo::Type, int>;

    ConfigStore();

    /// Returns the latest configuration, or the default values until the server has sent one. Don't keep the reference,
    /// because the next configuration replaces the object.
    static const GameConfig& Config() { return *Instance().currentConfig; }

    // The next four functions read the latest configuration that contained prices.

    /// Returns the prices of speed-ups and of some other services. Each list of `TimePricePoint`s is sorted by time.
    const PricingConfig& Pricing() const { return *latestConfigWithPrices->pricing; }
    const std::vector<int>& CreateGroupPrice() const { return Pricing().createGroupResources; }
    const std::optional<std::vector<int>>& PostGroupCommentPrice() const {
        return Pricing().postGroupCommentResourcesCost;
    }
    const Dictionary<EquipmentProgressionType, int>& EquipmentProgressionVectorXpResourceTypes() const {
        return latestConfigWithPrices->equipmentProgressionVectorXpResourceTypes;
    }

    /// Returns a limit of the configuration. If the server has left it out or sent 0, there is no limit, and this
    /// returns the largest `int`.
    static int Limit(int GameConfig::* limitField);

    int StartingLandId() const { return currentConfig->startLandId; }
    bool StoreEnabled() const { return currentConfig->iapEnabled; }
    /// Use this and the next function instead of the members of `GameConfig`, because the client's own configuration
    /// can override these members.
    bool StoreIapPurchasesEnabled() const { return storeIapPurchasesEnabled; }
    bool StorePointsPurchasesEnabled() const { return storePointsPurchasesEnabled; }
    /// The pattern for the characters that player names may contain. Null if the client doesn't check them.
    const std::optional<Regex>& UsernameAllowedCharRegex() const { return usernameAllowedCharRegex; }

    int ClusterId() const { return clusterId; }
    /// This and the next function return null until the server has sent the record.
    const Ref<DeviceConfig>& GetDeviceConfig() const { return deviceConfig; }
    const Ref<AssetResolutionConfig>& GetAssetResolutionConfig() const { return assetResolutionConfig; }
    const UserConfig& GetUserConfig() const { return *userConfig; }

    /// Returns the price of skipping this time, according to the curve. Returns -1 if the curve is empty, and
    /// otherwise 0 if `seconds` is negative.
    static int EvaluateCurve(const std::vector<TimePricePoint>& curve, int64_t seconds);
    int ConvertSecondsToPoints(int64_t seconds) const { return EvaluateCurve(Pricing().timePointPrices, seconds); }
    int GetSpeedupPrice(int64_t seconds, bool allowFreeSpeedup) const;
    int GetSpeedupPrice(DateTime completionDateTime, bool allowFreeSpeedup) const;
    /// Returns the price of skipping `seconds` of waiting time, as amounts of the first three resources.
    ResourcePrice ConvertSecondsToResources(int64_t seconds) const;
    ResourcePrice GetSpeedupResourcePrice(int64_t seconds) const { return ConvertSecondsToResources(seconds); }

    /// Null until the server has sent a configuration.
    ObservableObject<Ref<GameConfig>> gameConfig;

private:
    template <class Record>
    void KeepLatest(const std::string& key, Ref<Record>& target);

    void UpdateClusterId(int id);
    void UpdateConfig(const Ref<GameConfig>& config);
    void CompileUsernamePattern();
    void UpdatePurchaseFlags();

    Ref<GameConfig> currentConfig = New<GameConfig>();
    /// The latest configuration that contained prices, since the server can leave them out. Has the default values
    /// until the server has sent prices.
    Ref<GameConfig> latestConfigWithPrices = New<GameConfig>();
    Ref<DeviceConfig> deviceConfig;
    Ref<AssetResolutionConfig> assetResolutionConfig;
    Ref<UserConfig> userConfig = New<UserConfig>();
    std::optional<Regex> usernameAllowedCharRegex;
    int clusterId = 0;
    bool storeIapPurchasesEnabled = false;
    bool storePointsPurchasesEnabled = false;
};

} // namespace Pellory

#pragma once

#include "app/stores/base_store.h"
#include "game/core/records/client_configs.h"
#include "game/core/records/game_config.h"
#include "game/core/records/pricing_config.h"
#include "runtime/regex.h"

namespace Pellory {

/// The configuration by which the server steers the client, and the prices of speed-ups.
class ConfigStore : public BaseStore<ConfigStore> {
public:
    using ResourcePrice = Dictionary<ResourceInfo::Type, int>;

    ConfigStore();

    /// The last one received, or the defaults before that: `ConfigStore::Config().pingPeriod`.
    /// Not to be kept, since each answer replaces it.
    static const GameConfig& Config() { return *Instance().current; }

    // These four outlast a configuration that has no pricing.

    /// Its curves are sorted.
    const PricingConfig& Pricing() const { return *priced->pricing; }
    const std::vector<int>& CreateGroupPrice() const { return Pricing().createGroupResources; }
    const std::optional<std::vector<int>>& PostGroupCommentPrice() const {
        return Pricing().postGroupCommentResourcesCost;
    }
    const Dictionary<EquipmentProgressionType, int>& EquipmentProgressionVectorXpResourceTypes() const {
        return priced->equipmentProgressionVectorXpResourceTypes;
    }

    /// One of the configuration's limits. One that the server left out, or sent as 0, is none.
    static int Limit(int GameConfig::* limit);

    int StartingLandId() const { return current->startLandId; }
    bool StoreEnabled() const { return current->iapEnabled; }
    /// Ask these two rather than the record, which the client's own configuration may overrule.
    bool StoreIapPurchasesEnabled() const { return storeIapPurchasesEnabled; }
    bool StorePointsPurchasesEnabled() const { return storePointsPurchasesEnabled; }
    /// Nothing when every character is allowed.
    const std::optional<Regex>& UsernameAllowedCharRegex() const { return usernameAllowedCharRegex; }

    int ClusterId() const { return clusterId; }
    /// These two are null until the server has sent them.
    const Ref<DeviceConfig>& GetDeviceConfig() const { return deviceConfig; }
    const Ref<AssetResolutionConfig>& GetAssetResolutionConfig() const { return assetResolutionConfig; }
    const UserConfig& GetUserConfig() const { return *userConfig; }

    /// The price of `key` seconds, rounded up: -1 without a curve, and level beyond its ends.
    static int EvaluateCurve(const std::vector<TimePricePoint>& curve, int64_t key);
    int ConvertSecondsToPoints(int64_t seconds) const { return EvaluateCurve(Pricing().timePointPrices, seconds); }
    int GetSpeedupPrice(int64_t seconds, bool allowFreeSpeedup) const;
    int GetSpeedupPrice(DateTime completionDateTime, bool allowFreeSpeedup) const;
    /// Always of the first three resources.
    ResourcePrice ConvertSecondsToResources(int64_t seconds) const;
    ResourcePrice GetSpeedupResourcePrice(int64_t seconds) const { return ConvertSecondsToResources(seconds); }

    /// Null until the first one arrives.
    ObservableObject<Ref<GameConfig>> gameConfig;

private:
    template <class Record>
    void KeepLatest(const std::string& key, Ref<Record>& target);

    void UpdateClusterId(int id);
    void UpdateConfig(const Ref<GameConfig>& config);
    void CompileUsernamePattern();
    void UpdatePurchaseFlags();

    Ref<GameConfig> current = New<GameConfig>();
    /// The last configuration that had a pricing.
    Ref<GameConfig> priced = New<GameConfig>();
    Ref<DeviceConfig> deviceConfig;
    Ref<AssetResolutionConfig> assetResolutionConfig;
    Ref<UserConfig> userConfig = New<UserConfig>();
    std::optional<Regex> usernameAllowedCharRegex;
    int clusterId = 0;
    bool storeIapPurchasesEnabled = false;
    bool storePointsPurchasesEnabled = false;
};

} // namespace Pellory

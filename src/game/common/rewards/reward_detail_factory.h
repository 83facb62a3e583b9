#pragma once

#include "game/common/records/reward.h"
#include "game/common/records/reward_model_utility.h"
#include "game/research/records/attribute_source.h"

namespace Pellory {

using AmountObserver = Callback<void(int64_t oldAmount, int64_t newAmount)>;

/// Knows the rewards of one type by their ids. A factory stays registered across restarts, so it reaches
/// its store through `Instance()` and keeps no reference to it.
class IRewardDetailFactory {
public:
    virtual ~IRewardDetailFactory() = default;

    virtual bool ShouldDisplayReward(int rewardId) const = 0;
    /// Nothing for an id that is not in the tables.
    virtual std::optional<Reward::Detail> GetDetail(int rewardId) const = 0;
    /// Further texts for the detail view, by name.
    virtual Dictionary<std::string, std::string> GetDisplayProperties(int rewardId) const = 0;
    virtual RewardSortKey GetSortKey(int rewardId) const = 0;
    /// `reward` may be null.
    virtual std::optional<int> GetRarity(int rewardId, const ICloneableRewardInfo* reward) const = 0;
    virtual std::optional<float> GetValue(int rewardId) const = 0;

    /// What the player owns, less the offset.
    virtual int64_t GetOwnedAmount(int rewardId, int offsetAmount) const = 0;
    /// Below 1 there is no cap.
    virtual int64_t GetOwnedCap(int rewardId, int offsetAmount) const = 0;
    /// How much is safe from looting; see `RewardService::GetProtectedCapContext`.
    virtual float GetProtectedCap(int rewardId, const ValueDictionary& context,
                                  const AttributeSourceFilter& sourceFilterFn) const = 0;
    virtual bool IsLootable(int rewardId) const = 0;
    virtual bool IsGiftable(int rewardId) const = 0;

    /// Returns what ends the observation, which may be unset. Throws `NotImplementedError` for amounts that
    /// cannot be observed.
    virtual Callback<> AddObservationOnAmountChange(int rewardId, const AmountObserver& callback) const = 0;
    /// A link to where more can be had.
    virtual std::optional<ValueDictionary> GetDeepLinkWidgetData(int rewardId) const = 0;
};

/// Base of the factories, which need give only `GetDetail` and `GetSortKey`. Unless they say otherwise, a reward
/// is shown when it has a detail, and the player owns none.
class AbstractRewardDetailFactory : public Object, public IRewardDetailFactory {
public:
    bool ShouldDisplayReward(int rewardId) const override { return GetDetail(rewardId).has_value(); }
    Dictionary<std::string, std::string> GetDisplayProperties(int) const override { return {}; }
    std::optional<int> GetRarity(int, const ICloneableRewardInfo*) const override { return std::nullopt; }
    std::optional<float> GetValue(int) const override { return std::nullopt; }
    int64_t GetOwnedAmount(int, int) const override { return 0; }
    int64_t GetOwnedCap(int, int) const override { return 0; }
    float GetProtectedCap(int, const ValueDictionary&, const AttributeSourceFilter&) const override { return 0; }
    bool IsLootable(int) const override { return false; }
    bool IsGiftable(int) const override { return false; }
    Callback<> AddObservationOnAmountChange(int rewardId, const AmountObserver& callback) const override;
    std::optional<ValueDictionary> GetDeepLinkWidgetData(int) const override { return std::nullopt; }

protected:
    /// `AddObservationOnAmountChange` for an amount that is one entry of an observable dictionary. `amountOf` takes
    /// the entry, and may be a pointer to a member; an absent entry counts as 0.
    template <class Source, class AmountOf>
    static Callback<> ObserveAmount(Source& source, typename Source::Key key, AmountOf amountOf,
                                    const AmountObserver& callback) {
        using Entry = typename Source::Mapped;
        const auto amount = [amountOf](const Entry& entry) {
            return entry ? static_cast<int64_t>(std::invoke(amountOf, entry)) : 0;
        };
        const auto relay = [=](const Entry& before, const Entry& after) { callback(amount(before), amount(after)); };
        // With the caller's owner, the observation goes when the caller does.
        const Ref<Object> owner = callback.Owner();
        using Observer = typename Source::KeyObserver;
        const Observer observer = owner ? Observer(owner, relay) : Observer(relay);
        source.ObserveKey(key, observer);
        return {&source, [&source, key, observer] { source.RemoveObservationOnKey(key, observer); }};
    }
};

} // namespace Pellory

#pragma once

#include "game/common/records/reward.h"
#include "game/common/records/reward_model_utility.h"
#include "game/research/records/attribute_source.h"

namespace Pellory {

using AmountObserver = Callback<void(int64_t oldAmount, int64_t newAmount)>;

/// Describes all rewards of one type, such as items. A factory stays registered when the game restarts. So it must get
/// its store from `Instance()` each time, and not keep a reference to it.
class IRewardDetailFactory {
public:
    virtual ~IRewardDetailFactory() = default;

    virtual bool ShouldDisplayReward(int rewardId) const = 0;
    /// May return null, for example if the tables don't contain the id.
    virtual std::optional<Reward::Detail> GetDetail(int rewardId) const = 0;
    /// Returns further texts for the detail view, such as "where_to_get".
    virtual Dictionary<std::string, std::string> GetDisplayProperties(int rewardId) const = 0;
    virtual RewardSortKey GetSortKey(int rewardId) const = 0;
    /// Returns the rarity of the reward, or null if it has none. `reward` may be null.
    virtual std::optional<int> GetRarity(int rewardId, const ICloneableRewardInfo* reward) const = 0;
    virtual std::optional<float> GetValue(int rewardId) const = 0;

    /// Returns how much of the reward the player owns, minus `offsetAmount`. Some types of rewards ignore
    /// `offsetAmount`.
    virtual int64_t GetOwnedAmount(int rewardId, int offsetAmount) const = 0;
    /// Returns the cap for the player's amount. A result below 1 means that there is none.
    virtual int64_t GetOwnedCap(int rewardId, int offsetAmount) const = 0;
    /// Returns how much of this reward is protected from attackers. The player may own less. Use
    /// `RewardService::GetProtectedCapContext` for `context`.
    virtual float GetProtectedCap(int rewardId, const DictionaryRef& context,
                                  const AttributeSourceFilter& sourceFilterFn) const = 0;
    virtual bool IsLootable(int rewardId) const = 0;
    virtual bool IsGiftable(int rewardId) const = 0;

    /// Calls `callback` whenever the player's amount changes. Returns a callback that ends this observation. If amounts
    /// of this type can't be observed, throws `NotImplementedError` or returns an unset callback.
    virtual Callback<> AddObservationOnAmountChange(int rewardId, const AmountObserver& callback) const = 0;
    /// Returns the widget data of a link for the detail view, such as a link to the hero whose shards the player gets.
    /// Null if there is no link.
    virtual std::optional<DictionaryRef> GetDeepLinkWidgetData(int rewardId) const = 0;
};

/// Base class for detail factories. Subclasses only have to implement `GetDetail` and `GetSortKey`.
class AbstractRewardDetailFactory : public Object, public IRewardDetailFactory {
public:
    bool ShouldDisplayReward(int rewardId) const override { return GetDetail(rewardId).has_value(); }
    Dictionary<std::string, std::string> GetDisplayProperties(int) const override { return {}; }
    std::optional<int> GetRarity(int, const ICloneableRewardInfo*) const override { return std::nullopt; }
    std::optional<float> GetValue(int) const override { return std::nullopt; }
    int64_t GetOwnedAmount(int, int) const override { return 0; }
    int64_t GetOwnedCap(int, int) const override { return 0; }
    float GetProtectedCap(int, const DictionaryRef&, const AttributeSourceFilter&) const override { return 0; }
    bool IsLootable(int) const override { return false; }
    bool IsGiftable(int) const override { return false; }
    Callback<> AddObservationOnAmountChange(int rewardId, const AmountObserver& callback) const override;
    std::optional<DictionaryRef> GetDeepLinkWidgetData(int) const override { return std::nullopt; }

protected:
    /// Implements `AddObservationOnAmountChange` for an amount in an observable dictionary. `amountOf` returns the
    /// amount of an entry, and may be a pointer to a member. A missing entry counts as 0.
    template <class Source, class AmountOf>
    static Callback<> ObserveAmount(Source& source, typename Source::Key key, AmountOf amountOf,
                                    const AmountObserver& callback) {
        using Entry = typename Source::Mapped;
        const auto amountOrZero = [amountOf](const Entry& entry) {
            return entry ? static_cast<int64_t>(std::invoke(amountOf, entry)) : 0;
        };
        const auto onEntryChanged = [=](const Entry& before, const Entry& after) {
            callback(amountOrZero(before), amountOrZero(after));
        };
        // The observer has the same owner as `callback`, so the observation ends when that owner is destroyed.
        const Ref<Object> owner = callback.Owner();
        using Observer = typename Source::KeyObserver;
        const Observer observer = owner ? Observer(owner, onEntryChanged) : Observer(onEntryChanged);
        source.ObserveKey(key, observer);
        return {&source, [&source, key, observer] { source.RemoveObservationOnKey(key, observer); }};
    }
};

} // namespace Pellory

#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/realm/ui/transfer/transfer_rules.h"

namespace Pellory {

struct RealmTransferMessaging;

/// The cities that the player can move to, and what each asks of them. After a move the game starts again.
class ViewCitiesPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<ViewCitiesPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { ticks.Clear(); }

private:
    using Item = TransferRules::Item;

    void LoadShards();
    void OnShards(const std::vector<Ref<Shard>>& answer);
    void SortTransferItems();

    void Refill();
    ValueDictionary GetOwnRow() const;
    ValueDictionary GetShardRow(const Ref<Shard>& shard) const;
    ValueList GetTransferButtons(const Ref<Shard>& shard) const;
    static std::string GetCooldownText(const Item& item);
    void StartCooldown();
    void UpdateCooldown();

    void OnTransfer(const Ref<Shard>& shard, const Item& item);
    void ExplainMarches() const;
    void ExplainCrew() const;
    void OfferItems(const RealmTransferCounterUnit& item);
    void ConfirmTransfer(const Shard& shard, const RealmTransferCounterUnit& item);
    void SendTransfer(int shardId, int itemId);
    static void OnTransferred(const RealmTransferMessaging& texts);

    Ref<RealmTransferMessaging> realmTransferMessaging;
    /// The cell that stands for them while there are none.
    const ValueDictionary noCities{{"cell_identifier", "no_cities"}};
    AwaitedList list{*this, noCities};
    /// The player's own comes first.
    std::vector<Ref<Shard>> shards;
    std::vector<Item> sortedTransferCounterUnits;
    /// The one that leads anywhere, if there is one.
    Item genericCounterUnit;
    ObservationSet ticks;
    bool isTransferring = false;
};

} // namespace Pellory

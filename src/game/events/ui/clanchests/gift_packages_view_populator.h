#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct ClanChestGroup;
struct ClanChestRewardStats;
struct UserClanChest;

/// The chests that have reached the player through the group, a tab for each of their kinds, beneath the loyalty gift.
class GiftPackagesViewPopulator final : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<GiftPackagesViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void UpdateCanJoinGroup();
    void FillLoyaltyGiftStats(const ClanChestRewardStats& stats) const;
    ValueDictionary BuildTab(const ClanChestGroup& group) const;
    static ValueDictionary BuildCell(const UserClanChest& chest);

    void OnOpenLoyaltyGift(int64_t instanceId);
    void OnOpenAll(int groupId, const ValueList& instanceIds);
    void OnJoinGroup();

    LocalizedString maxString = "MAX";
    Ref<ViewLayerPairAsset> loyaltyGiftDetailsView;
    ViewLayerPair joinGroupView;
    /// Every tab's. After the player has left the crew, what it held last.
    ValueDictionary loyaltyGiftStats;
};

} // namespace Pellory

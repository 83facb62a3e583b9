#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/records/cloneable_reward.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Explains one cost, shows how much of it the player owns, and offers to get more. Present this view as
/// `PelloryViewConstants::viewCostDetailPopup`.
class CostDetailViewPopulator : public ViewWidgetPopulator {
public:
    /// Returns the arguments of this view. Set `fromConsumptionCheck` if the player has just tried to pay the cost. The
    /// title then says so if they have too little.
    static ListRef BuildArgs(RewardType costType, int costId, int64_t amount, bool fromConsumptionCheck = false,
                             bool fromStore = false);
    static ListRef BuildArgs(const ICloneableReward& cost, bool fromConsumptionCheck = false, bool fromStore = false);

    static void Describe(Fields<CostDetailViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void Populate();
    void OnGetMore();

    ViewLayerPair storeDialog;
    /// `{0}` is the name of the cost, and `{1}` the amount that is required.
    LocalizedString notEnoughTitleFormat;

    RewardType costType = RewardType::NONE;
    int costId = 0;
    int64_t amount = 0;
    bool hasTriedToPay = false;
    bool fromStore = false;
};

} // namespace Pellory

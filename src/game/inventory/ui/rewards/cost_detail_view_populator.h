#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/records/cloneable_reward.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Explains one cost, keeps what the player has of it current, and leads to more. Present it as
/// `PelloryViewConstants::viewCostDetailPopup`.
class CostDetailViewPopulator : public ViewWidgetPopulator {
public:
    /// `fromConsumptionCheck` says that the player has just tried to spend it.
    static ValueList BuildArgs(RewardType costType, int costId, int64_t amount, bool fromConsumptionCheck = false,
                               bool fromStore = false);
    static ValueList BuildArgs(const ICloneableReward& cost, bool fromConsumptionCheck = false, bool fromStore = false);

    static void Describe(Fields<CostDetailViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnGetMore();

    ViewLayerPair storeDialog;
    /// Takes the cost's name and the required amount.
    LocalizedString notEnoughTitleFormat;

    RewardType costType = RewardType::NONE;
    int costId = 0;
    int64_t amount = 0;
    bool fromConsumptionCheck = false;
    bool fromStore = false;
};

} // namespace Pellory

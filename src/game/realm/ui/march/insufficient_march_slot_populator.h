#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/research/model/research_from_attribute_utils.h"
#include "game/store/ui/purchase_attribute_group_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Offers more march slots: the research and the products that bring them, or the way to the marches that are out.
class InsufficientMarchSlotPopulator final : public PurchaseAttributeGroupPopulator {
public:
    /// The group of attributes whose products it sells, the context of those, and the two flags. Opened from the list
    /// of marches it leaves out the way there.
    static ValueList BuildArgs(bool isRaid, bool hideViewMarches) {
        return {PelloryAttributeGroups::EXTRA_CONCURRENT_MARCH_SLOTS, nullptr, isRaid, hideViewMarches};
    }

    static void Describe(Fields<InsufficientMarchSlotPopulator>& fields);

protected:
    void AddCallbacks() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;
    void Populate() override;

private:
    std::string GetHintText(bool canResearch, bool canPurchase, bool slotsMaxed) const;
    void OnViewResearch();
    void OnViewMarches();

    ViewLayerPair researchUpgradeViewLayerPair;
    ViewLayerPair marchOverlayViewLayerPair;
    LocalizedString moreMarchesNeededBuyProductHint;
    LocalizedString moreMarchesNeededResearchHint;
    LocalizedString moreMarchesNeededResearchOrBuyProductHint;
    LocalizedString buyProductHint;
    LocalizedString researchHint;
    LocalizedString researchOrBuyProductHint;

    bool hideViewMarches = false;
    /// What grants the next slot, if anything does.
    std::optional<RequirementAttributeProcessed> selectedResearch;
};

} // namespace Pellory

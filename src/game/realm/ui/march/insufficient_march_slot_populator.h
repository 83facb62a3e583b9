#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/research/model/research_from_attribute_utils.h"
#include "game/store/ui/purchase_attribute_group_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Offers research and products with which the player gets more march slots. A button opens the list of the player's
/// marches.
class InsufficientMarchSlotPopulator final : public PurchaseAttributeGroupPopulator {
public:
    /// Builds the arguments of the view. `hideViewMarchesButton` hides the button for the list of marches. Use it if
    /// that list is already open.
    static ListRef BuildArgs(bool isRaid, bool hideViewMarchesButton) {
        return {PelloryAttributeGroups::EXTRA_CONCURRENT_MARCH_SLOTS, nullptr, isRaid, hideViewMarchesButton};
    }

    static void Describe(Fields<InsufficientMarchSlotPopulator>& fields);

protected:
    void AddCallbacks() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void Populate() override;

private:
    std::string GetHintText(bool canResearch, bool canPurchase, bool areAllSlotsTaken) const;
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

    bool hideViewMarchesButton = false;
    /// The research that would add a march slot, or null if there is none.
    std::optional<RequirementAttributeProcessed> selectedResearch;
};

} // namespace Pellory

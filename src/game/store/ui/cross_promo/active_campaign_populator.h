#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// The player's promo code for another game. A dictionary that it is opened with lies over its data.
class ActiveCampaignPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<ActiveCampaignPopulator>& fields);

private:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

    void Populate();
    void OnCopy() const;

    LocalizedString copyText = "Copy";
    LocalizedString activatedText = "Activated";
    LocalizedString promoCodeCopiedToast = "Promo code copied!";

    ValueDictionary style;
};

} // namespace Pellory

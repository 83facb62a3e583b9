/*
 * Shows the promo code of the campaign held in the cross-promo store and lets the player copy it.
 * Setup keeps the argument dictionary, and populating merges it into the widget data before the
 * campaign is observed. From then on, Populate rewrites its three keys at once and after each
 * change of the campaign. The request for a missing code has no handlers, so a new code reaches
 * this view only through the store.
 */
#include "engine/data/type_registry.h"
#include "engine/input/input.h"
#include "foundation/collections/dictionary_extension.h"
#include "foundation/localization/localized_string.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/store/model/cross_promo/cross_promo_api.h"
#include "game/store/model/cross_promo/cross_promo_store.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Shows the player's promo code for another game. The view's argument is a dictionary that is merged into the widget
/// data.
class ActiveCampaignPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<ActiveCampaignPopulator>& fields);

private:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

    void Populate();
    void OnCopy() const;

    LocalizedString copyText = "Copy";
    LocalizedString activatedText = "Activated";
    LocalizedString promoCodeCopiedToast = "Promo code copied!";

    DictionaryRef style;
};

const Ref<ActiveCampaign>& Campaign() {
    return CrossPromoStore::Instance().activeCampaign;
}

/// Returns the promo code, or an empty text until the server has issued it.
std::string Token() {
    // A missing campaign gives the same empty text as a campaign without a code. Callers that must
    // tell these apart also check Campaign().
    return Campaign() ? Campaign()->token.value_or("") : "";
}

} // namespace

void ActiveCampaignPopulator::RuntimeInitialize() {
    AddCallback("on_copy", [this] { OnCopy(); });
}

void ActiveCampaignPopulator::RuntimeSetup(const ListRef& args) {
    style = args.Get(0).AsOrDefault<DictionaryRef>();
}

void ActiveCampaignPopulator::StartRuntimePopulating() {
    // The merge comes before the first Populate call, so the keys written there win over equal
    // keys in the argument.
    DictionaryExtension::Merge(widgetData, style);
    CallNowAndOnChange(&ActiveCampaignPopulator::Populate, CrossPromoStore::Instance().activeCampaign);
    if (Campaign() && Token().empty())
        CrossPromoAPI::GetCrossPromoCode(/*success=*/{}, /*failure=*/{}, /*retry=*/true);
}

void ActiveCampaignPopulator::Populate() {
    const bool isLinked = Campaign() && Campaign()->linked;
    widgetData["token_text"] = Token();
    widgetData["copy_text"] = isLinked ? activatedText : copyText;
    // With a code and no link, the label is the copy text and this is true. Once linked, the label
    // is the activated text and this is false, although the code stays visible.
    widgetData["can_copy"] = !Token().empty() && !isLinked;
}

void ActiveCampaignPopulator::OnCopy() const {
    if (Token().empty())
        return;
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic, promoCodeCopiedToast);
    Input::SetClipboard(Token());
}

void ActiveCampaignPopulator::Describe(Fields<ActiveCampaignPopulator>& fields) {
    using Self = ActiveCampaignPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("copyText", &Self::copyText)
        .Add("activatedText", &Self::activatedText)
        .Add("promoCodeCopiedToast", &Self::promoCodeCopiedToast);
}

const Registration activeCampaignPopulator([](TypeRegistry& types) { types.Add<ActiveCampaignPopulator>(); });

} // namespace Pellory

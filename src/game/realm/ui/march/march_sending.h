#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/rewards/cost_button_data_key_populator.h"
#include "game/realm/ui/march/march_target.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct MarchDisplaySetting;
struct UserHero;
struct UserMarchPacket;

/// Sends a hero to a target, or moves a hero who is already out. Before that, this checks the cost and the march slots,
/// and asks the player about risks.
class MarchSending : public Object {
public:
    struct Settings {
        static void Describe(Fields<Settings>& fields);

        ViewLayerPair rallyDurationSetupViewLayerPair;
        ViewLayerPair razezeHealViewLayerPair;
        ViewLayerPair insufficientMarchSlotViewLayerPair;
        Ref<MarchDisplaySetting> marchSettings;
        LocalizedString lateForRallyErrorMessage = "You won't make it to the rally in time!";
    };

    /// `onSent` or `onFailed` runs after the server's answer, unless the screen that owns the callback has closed.
    MarchSending(const Ref<MarchTarget>& target, const Settings& settings, Callback<> onSent, Callback<> onFailed);

    /// Selects the hero who will be sent, or nobody if `selected` is null.
    void SelectHero(const Ref<UserHero>& selected);
    /// Returns what the button that sends the hero shows. Null if the client doesn't know the intent of `target`, which
    /// is what the hero will do there.
    std::optional<CostButtonDataKeyPopulator::State> GetButtonState() const;
    void OnCostButtonClicked();
    /// Whether a hero is being sent. After a success this stays true, because the screen then closes.
    bool IsUnderway() const { return isSending; }

private:
    std::optional<std::string> ActionName() const;
    Ref<Cost> GetCost() const;
    Ref<Cost> GetEnergyCost() const;
    bool CanSendOrMoveMarch() const;
    void CheckHealthAndSendMarch(std::optional<uint64_t> rallyDuration);
    void OfferToDestress() const;
    void SendMarch(std::optional<uint64_t> rallyDuration);
    bool ValidateOrShowToast() const;
    void OnSendMarchSuccess(const Ref<UserMarchPacket>& packet);
    void OnSendMarchFailure(const Value& data, const std::string& message);

    Ref<MarchTarget> target;
    Settings settings;
    Callback<> onSent;
    Callback<> onFailed;
    Ref<UserHero> hero;
    Ref<Cost> marchCost;
    bool isSending = false;
};

} // namespace Pellory

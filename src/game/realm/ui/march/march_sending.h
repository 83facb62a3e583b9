#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/rewards/cost_button_data_key_populator.h"
#include "game/realm/ui/march/march_target.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct MarchDisplaySetting;
struct UserHero;
struct UserMarchPacket;

/// Sends a hero to a target, or one who is out already on to it. Before that it sees to the cost, to what the player
/// must decide or know, and to a free slot.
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

    /// `onSent` and `onFailed` hear the answer, as long as their screen is there.
    MarchSending(const Ref<MarchTarget>& target, const Settings& settings, Callback<> onSent, Callback<> onFailed);

    /// What the button shows for the hero, whom it will send. Null stands for nobody. Nothing if the intent is unknown.
    std::optional<CostButtonDataKeyPopulator::State> ButtonFor(const Ref<UserHero>& selected);
    void OnCostButtonClicked();
    /// Nothing else is sent meanwhile.
    bool IsUnderway() const { return isSending; }

private:
    std::optional<std::string> ActionName() const;
    Ref<Cost> GetCost() const;
    Ref<Cost> GetEnergyCost() const;
    bool CanSendOrMoveMarch() const;
    void CheckHealthAndSendMarch(std::optional<uint64_t> rallyDuration);
    void OfferRest() const;
    void SendMarch(std::optional<uint64_t> rallyDuration);
    bool IsValidToSend() const;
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

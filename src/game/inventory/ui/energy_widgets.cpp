#include "engine/data/type_registry.h"
#include "foundation/collections/dictionary_extension.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/records/reward_model_utility.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/ui/common_widget_data_factory.h"
#include "game/common/ui/subview_widget_populator.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/user_energy_extension.h"
#include "game/inventory/records/energy.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"

#include <functional>

namespace Pellory {
namespace {

class EnergyWidgetDataFactory {
public:
    using ProgressTextFormatter = std::function<std::string(int amount, int cap)>;

    /// Returns widget data with the keys "name", "icon", "progress", "progress_text", "is_energy" and "is_overcap".
    static DictionaryRef PopulateUserEnergyWidgetData(const UserEnergy& energy,
                                                      const ProgressTextFormatter& formatProgress = {});
};

/// Base of the widgets that show one type of energy. They are updated every second, because energy refills without a
/// message from the server.
class EnergyWidgetPopulator : public SubviewWidgetPopulator {
public:
    static void Describe(Fields<EnergyWidgetPopulator>& fields);

protected:
    void StartRuntimePopulating() override;

    /// `energy` is null until the server has sent the player's energy.
    virtual void Populate(const Ref<UserEnergy>& energy) = 0;

private:
    void OnEnergyUpdate();

    int energyType = static_cast<int>(Energy::Type::PVE);
};

/// Shows how much energy the player has. Besides the keys of `EnergyWidgetDataFactory`, the widget data contains
/// "btn_params", which are the parameters for opening the details of the energy.
class EnergyGaugePopulator final : public EnergyWidgetPopulator {
public:
    static void Describe(Fields<EnergyGaugePopulator>& fields);

private:
    void Populate(const Ref<UserEnergy>& energy) override;

    std::optional<ViewLayerPair> rewardDetailView;
};

/// Counts down to the next increase of the energy. The widget data contains "icon", "is_visible" and "countdown_text".
class EnergyRegenCountdownPopulator final : public EnergyWidgetPopulator {
private:
    void Populate(const Ref<UserEnergy>& energy) override;
};

Value IconOf(const Ref<Energy>& kind) {
    return kind ? Value(kind->displayedAsset) : Value();
}

bool IsFull(const UserEnergy& energy) {
    return UserEnergyExtension::GetDisplayedAmount(energy) >=
           EnergyExtension::GetOwnedCap(UserEnergyExtension::GetEnergy(energy));
}

} // namespace

DictionaryRef EnergyWidgetDataFactory::PopulateUserEnergyWidgetData(const UserEnergy& energy,
                                                                    const ProgressTextFormatter& formatProgress) {
    const Ref<Energy> kind = UserEnergyExtension::GetEnergy(energy);
    const int amount = UserEnergyExtension::GetDisplayedAmount(energy);
    const int cap = EnergyExtension::GetOwnedCap(kind);
    const bool isFull = amount >= cap;
    return {
        {"name", kind ? Value(kind->name) : Value()},
        {"icon", IconOf(kind)},
        {"progress", CommonWidgetDataFactory::Progress(amount, cap)},
        {"progress_text", formatProgress ? Value(formatProgress(amount, cap)) : Value()},
        {"is_energy", true},
        // Despite the key's name, this is also true at exactly the cap.
        {"is_overcap", isFull},
    };
}

void EnergyWidgetPopulator::Describe(Fields<EnergyWidgetPopulator>& fields) {
    fields.Inherit<SubviewWidgetPopulator>().Add("energyType", &EnergyWidgetPopulator::energyType);
}

void EnergyWidgetPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&EnergyWidgetPopulator::OnEnergyUpdate, TimerObservations::Ticks);
}

void EnergyWidgetPopulator::OnEnergyUpdate() {
    const ResourceStore* store = ResourceStore::TryInstance();
    Populate(store ? store->userEnergy.Get(energyType) : nullptr);
}

void EnergyGaugePopulator::Describe(Fields<EnergyGaugePopulator>& fields) {
    fields.Inherit<EnergyWidgetPopulator>().Add("rewardDetailPair", &EnergyGaugePopulator::rewardDetailView);
}

void EnergyGaugePopulator::Populate(const Ref<UserEnergy>& energy) {
    if (!energy)
        return;
    const auto formatAmount = [](int amount, int /*cap*/) {
        return LocalizationUtility::FormatDecimal(amount, /*shortenDecimal=*/true);
    };
    DictionaryExtension::Merge(widgetData,
                               EnergyWidgetDataFactory::PopulateUserEnergyWidgetData(*energy, formatAmount));
    const ViewLayerPair* detailView = rewardDetailView ? &*rewardDetailView : nullptr;
    // The views only show this gauge for energy of the type `PVE`.
    widgetData["btn_params"] = RewardModelUtility::BuildRewardDetailArgs(
        RewardType::ENERGY, static_cast<int>(Energy::Type::PVE), /*amount=*/std::nullopt, /*showOwnedCount=*/true,
        detailView, /*showInventory=*/true);
}

void EnergyRegenCountdownPopulator::Populate(const Ref<UserEnergy>& energy) {
    const bool isGrowing = energy && !IsFull(*energy);
    widgetData["is_visible"] = isGrowing;
    if (energy)
        widgetData["icon"] = IconOf(UserEnergyExtension::GetEnergy(*energy));
    if (!isGrowing)
        return;
    const TimeSpan timeToNextIncrease = UserEnergyExtension::GetTimeToRefresh(*energy);
    widgetData["countdown_text"] = LocalizationUtility::FormatTimeSpan(timeToNextIncrease, /*alwaysShowsHours=*/false,
                                                                       /*shorten=*/false, /*roundUp=*/true);
}

const Registration energyWidgets([](TypeRegistry& types) {
    types.Add<EnergyGaugePopulator>().Add<EnergyRegenCountdownPopulator>();
});

} // namespace Pellory

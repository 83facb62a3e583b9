#include "game/inventory/ui/energy_widgets.h"

#include "foundation/collections/dictionary_extension.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/records/reward_model_utility.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/ui/common_widget_data_factory.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/user_energy_extension.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

Value IconOf(const Ref<Energy>& kind) {
    return kind ? Value(kind->displayedAsset) : Value();
}

bool IsFull(const UserEnergy& energy) {
    return UserEnergyExtension::GetDisplayedAmount(energy) >=
           EnergyExtension::GetOwnedCap(UserEnergyExtension::GetEnergy(energy));
}

} // namespace

ValueDictionary EnergyWidgetDataFactory::PopulateUserEnergyWidgetData(const UserEnergy& energy,
                                                                      const ProgressTextFormatter& formatProgress) {
    const Ref<Energy> kind = UserEnergyExtension::GetEnergy(energy);
    const int amount = UserEnergyExtension::GetDisplayedAmount(energy);
    const int cap = EnergyExtension::GetOwnedCap(kind);
    return {
        {"name", kind ? Value(kind->name) : Value()},
        {"icon", IconOf(kind)},
        {"progress", CommonWidgetDataFactory::Progress(amount, cap)},
        {"progress_text", formatProgress ? Value(formatProgress(amount, cap)) : Value()},
        {"is_energy", true},
        {"is_overcap", amount >= cap},
    };
}

void EnergyWidgetPopulator::Describe(Fields<EnergyWidgetPopulator>& fields) {
    fields.Inherit<SubviewWidgetPopulator>().Add("energyType", &EnergyWidgetPopulator::energyType);
}

void EnergyWidgetPopulator::StartRuntimePopulating() {
    KeepFilled(&EnergyWidgetPopulator::OnEnergyUpdate, TimerObservations::Ticks);
}

void EnergyWidgetPopulator::OnEnergyUpdate() {
    const ResourceStore* store = ResourceStore::TryInstance();
    Populate(store ? store->userEnergy.Get(energyType) : nullptr);
}

void EnergyGaugePopulator::Describe(Fields<EnergyGaugePopulator>& fields) {
    fields.Inherit<EnergyWidgetPopulator>().Add("rewardDetailPair", &EnergyGaugePopulator::rewardDetailPair);
}

void EnergyGaugePopulator::Populate(const Ref<UserEnergy>& energy) {
    if (!energy)
        return;
    const auto formatAmount = [](int amount, int) { return LocalizationUtility::FormatDecimal(amount, true); };
    DictionaryExtension::Merge(widgetData,
                               EnergyWidgetDataFactory::PopulateUserEnergyWidgetData(*energy, formatAmount));
    widgetData["btn_params"] = RewardModelUtility::BuildRewardDetailArgs(
        RewardType::ENERGY, static_cast<int>(Energy::Type::PVE), std::nullopt, /*showOwnedCount=*/true,
        rewardDetailPair ? &*rewardDetailPair : nullptr, /*showInventory=*/true);
}

void EnergyRegenCountdownPopulator::Populate(const Ref<UserEnergy>& energy) {
    const bool isGrowing = energy && !IsFull(*energy);
    widgetData["is_visible"] = isGrowing;
    if (energy)
        widgetData["icon"] = IconOf(UserEnergyExtension::GetEnergy(*energy));
    if (isGrowing)
        widgetData["countdown_text"] = LocalizationUtility::FormatTimeSpan(
            UserEnergyExtension::GetTimeToRefresh(*energy), /*zeroPadding=*/false, /*shorten=*/false, /*roundUp=*/true);
}

} // namespace Pellory

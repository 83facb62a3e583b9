#pragma once

#include "game/common/ui/subview_widget_populator.h"
#include "game/inventory/records/energy.h"
#include "ui/views/view_layer_pair.h"

#include <functional>

namespace Pellory {

class EnergyWidgetDataFactory {
public:
    using ProgressTextFormatter = std::function<std::string(int amount, int cap)>;

    /// "name", "icon", "progress", "progress_text", "is_energy" and "is_overcap".
    static ValueDictionary PopulateUserEnergyWidgetData(const UserEnergy& energy,
                                                        const ProgressTextFormatter& formatProgress = {});
};

/// Shows one kind of energy afresh every second, since it grows without a word from the server.
class EnergyWidgetPopulator : public SubviewWidgetPopulator {
public:
    static void Describe(Fields<EnergyWidgetPopulator>& fields);

protected:
    void StartRuntimePopulating() override;

    /// `energy` is null until the server has reported it.
    virtual void Populate(const Ref<UserEnergy>& energy) = 0;

private:
    void OnEnergyUpdate();

    int energyType = static_cast<int>(Energy::Type::PVE);
};

/// The factory's keys, and in "btn_params" the view parameters of the energy's detail.
class EnergyGaugePopulator final : public EnergyWidgetPopulator {
public:
    static void Describe(Fields<EnergyGaugePopulator>& fields);

private:
    void Populate(const Ref<UserEnergy>& energy) override;

    std::optional<ViewLayerPair> rewardDetailPair;
};

/// "icon", and in "countdown_text" the time to the next unit while "is_visible".
class EnergyRegenCountdownPopulator final : public EnergyWidgetPopulator {
private:
    void Populate(const Ref<UserEnergy>& energy) override;
};

} // namespace Pellory

#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

struct RecycleSelection;

/// Asks the player to confirm before the chosen furniture is recycled. Afterwards, the rewards for it are revealed.
class MassRecycleConfirmationPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const Ref<RecycleSelection>& selectedEquipment, const std::string& equipmentType);

protected:
    void RuntimeInitialize() override { AddCallback("on_recycle", &MassRecycleConfirmationPopulator::OnRecycle); }
    void RuntimeSetup(const ListRef& args) override {
        ReadArguments(args, selectedEquipment, chooseAmount, equipmentType);
    }
    void StartRuntimePopulating() override { widgetData["choose_amount"] = chooseAmount; }

private:
    void OnRecycle();

    Ref<RecycleSelection> selectedEquipment;
    int chooseAmount = 0;
    std::string equipmentType;
};

} // namespace Pellory

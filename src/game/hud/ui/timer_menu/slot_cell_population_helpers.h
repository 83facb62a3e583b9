#pragma once

#include "game/hud/ui/timer_menu/base_timer_menu_cell_population_helper.h"

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

/// A row for one of the slots that each run a timer. The player must earn, buy or rent all but the first.
class BaseSlotTimerMenuCellPopulationHelper : public BaseTimerMenuCellPopulationHelper {
protected:
    /// How many slots the player has, and how to get the second.
    struct ExtraSlot {
        int count;
        bool isOnSale;
        bool isSubscribed;
        const char* attributeGroup;
        const ViewLayerPair& purchaseView;
    };

    /// `order` counts from 1.
    BaseSlotTimerMenuCellPopulationHelper(TimerType timerType, int order, CellProperties properties,
                                          std::string unfoldingStep = {})
        : BaseTimerMenuCellPopulationHelper(timerType, order, std::move(properties), std::move(unfoldingStep)),
          order(order) {}

    /// An override adds the store of its timers.
    void Observe() override;

    virtual ExtraSlot GetExtraSlot() const = 0;
    /// False when fewer are running.
    virtual bool ShowOngoing(TimerMenuCell& cell, int index) = 0;
    /// The view in which to start the next; nothing when all is done.
    virtual std::optional<ValueList> GetNextViewParams() const = 0;

private:
    bool Populate(TimerMenuCell& cell) final;
    bool PopulateExtraSlot(TimerMenuCell& cell);
    bool ShowIdle(TimerMenuCell& cell) const;

    const int order;
};

class ConstructionTimerMenuCellPopulationHelper final : public BaseSlotTimerMenuCellPopulationHelper {
public:
    ConstructionTimerMenuCellPopulationHelper(int order, CellProperties properties);

    void OnCompleteClicked(int landId) override;
    void OnRequestHelpClicked(int landId) override;

private:
    void Observe() override;
    ExtraSlot GetExtraSlot() const override;
    bool ShowOngoing(TimerMenuCell& cell, int index) override;
    std::optional<ValueList> GetNextViewParams() const override;
};

class ResearchTimerMenuCellPopulationHelper final : public BaseSlotTimerMenuCellPopulationHelper {
public:
    ResearchTimerMenuCellPopulationHelper(int order, CellProperties properties);

    void OnCompleteClicked(int researchId) override;
    void OnRequestHelpClicked(int researchId) override;

private:
    void Observe() override;
    ExtraSlot GetExtraSlot() const override;
    bool ShowOngoing(TimerMenuCell& cell, int index) override;
    std::optional<ValueList> GetNextViewParams() const override;
};

} // namespace Pellory

#pragma once

#include "game/hud/ui/timer_menu/base_timer_menu_cell_population_helper.h"

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

/// Fills the line of the timer menu for one slot in which a construction or a research can run. The player has the
/// first slot from the beginning, and must earn, buy or rent the others.
class BaseSlotTimerMenuCellPopulationHelper : public BaseTimerMenuCellPopulationHelper {
protected:
    /// How many constructions, or how many researches, can run at the same time, and how the player can get a second
    /// slot for them.
    struct SlotInfo {
        int ownedCount;
        bool isOnSale;
        bool isSubscribed;
        const char* attributeGroup;
        const ViewLayerPair& purchaseView;
    };

    /// `slotNumber` counts from 1.
    BaseSlotTimerMenuCellPopulationHelper(TimerType timerType, int slotNumber, CellProperties properties,
                                          std::string unfoldingStep = {})
        : BaseTimerMenuCellPopulationHelper(timerType, slotNumber, std::move(properties), std::move(unfoldingStep)),
          slotNumber(slotNumber) {}

    /// Overrides must call this function, and also watch the store of their timers.
    void Observe() override;

    virtual SlotInfo GetSlotInfo() const = 0;
    /// Shows the running timer with this index, from 0 on. Returns false if there is none.
    virtual bool ShowOngoing(TimerMenuCell& cell, int index) = 0;
    /// Returns the parameters of the view in which the player can start another construction or research. Returns
    /// nothing only if none is left to start.
    virtual std::optional<ListRef> GetStartViewParams() const = 0;

private:
    bool Populate(TimerMenuCell& cell) final;
    bool PopulateExtraSlot(TimerMenuCell& cell);
    bool ShowStartLink(TimerMenuCell& cell) const;

    const int slotNumber;
};

class ConstructionTimerMenuCellPopulationHelper final : public BaseSlotTimerMenuCellPopulationHelper {
public:
    ConstructionTimerMenuCellPopulationHelper(int slotNumber, CellProperties properties);

    void OnCompleteClicked(int landId) override;
    void OnRequestHelpClicked(int landId) override;

private:
    void Observe() override;
    SlotInfo GetSlotInfo() const override;
    bool ShowOngoing(TimerMenuCell& cell, int index) override;
    std::optional<ListRef> GetStartViewParams() const override;
};

class ResearchTimerMenuCellPopulationHelper final : public BaseSlotTimerMenuCellPopulationHelper {
public:
    ResearchTimerMenuCellPopulationHelper(int slotNumber, CellProperties properties);

    void OnCompleteClicked(int researchId) override;
    void OnRequestHelpClicked(int researchId) override;

private:
    void Observe() override;
    SlotInfo GetSlotInfo() const override;
    bool ShowOngoing(TimerMenuCell& cell, int index) override;
    std::optional<ListRef> GetStartViewParams() const override;
};

} // namespace Pellory

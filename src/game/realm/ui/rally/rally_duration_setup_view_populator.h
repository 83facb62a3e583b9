#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

struct Site;

/// Lets the player who starts a rally choose for how long others can join it.
class RallyDurationSetupViewPopulator final : public ViewWidgetPopulator {
public:
    /// Receives the chosen duration in seconds.
    using OnChoose = Callback<void(uint64_t)>;

    static ListRef BuildArgs(const Ref<Site>& targetSite, const OnChoose& onChoose);

protected:
    void AddCallbacks() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    /// Returns the durations, in seconds, that the player has unlocked for this target. The shortest comes first.
    std::vector<uint64_t> GetRallyDurations() const;
    void OnSelect(int index);
    void OnChooseClicked();

    Ref<Site> rallyTargetSite;
    OnChoose onChooseAction;
    std::vector<uint64_t> rallyDurations;
    int selectedIndex = 0;
};

} // namespace Pellory

#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct UserHero;

/// The controls of a bedroom that has the focus, which it gives up when they are closed. Its argument is the type of
/// the hero who lives there.
class RazezeRoomOverlayPopulator final : public ViewWidgetPopulator {
public:
    void DismissAllViewsAndReleaseCamera();

    static void Describe(Fields<RazezeRoomOverlayPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    /// Null when the player does not have the hero.
    Ref<UserHero> Resident() const;
    void Populate();
    void ToggleActionMenu();
    void OnPowerBreakdown(const Ref<UserHero>& hero);
    void OnSendHome();

    std::string heroActionMenuChildView;
    ViewLayerPair roomyPowerBreakdownViewPair;

    int heroType = -1;
    std::optional<ViewHash> heroActionMenuChildViewHash;
};

} // namespace Pellory

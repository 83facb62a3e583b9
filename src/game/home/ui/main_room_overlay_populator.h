#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// The controls of a main room that has the focus, which it gives up when they are closed. Its argument is the
/// land's id.
class MainRoomOverlayPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<MainRoomOverlayPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void PopulateRoom();
    void OnRequirementsChanged();
    void PopulateUnfoldings();
    void PopulateHealing();

    Handle<SceneNode> rewardBurstingPosition;
    LocalizedString upgradeText = "Upgrade";
    LocalizedString renovateText = "Renovate";
    bool isHealingRoom = false;

    int landId = -1;
};

} // namespace Pellory

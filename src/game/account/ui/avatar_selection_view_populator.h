#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// The player's choice of a picture. Closing it keeps the one that is selected.
class AvatarSelectionViewPopulator final : public ViewWidgetPopulator {
public:
    static ValueList BuildArgs(int preselectedAvatarId) { return {preselectedAvatarId}; }

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void Refill();
    void OnAvatarClicked(int avatarId);
    void OnConfirm();

    int selectedAvatarId = 0;
};

} // namespace Pellory

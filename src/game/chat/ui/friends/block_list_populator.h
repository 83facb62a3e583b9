#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// The players whom the player has blocked, by name.
class BlockListPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void FetchBlockedUsers();
    void OnBlockedUsersUpdate();

    AwaitedList list{*this, widgetData};
};

} // namespace Pellory

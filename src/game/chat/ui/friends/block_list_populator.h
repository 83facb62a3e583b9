#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

struct User;

/// The players whom the player has blocked, by name.
class BlockListPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void FetchBlockedUsers();
    void OnBlockedUsersUpdate();
    void OnUnblock(const Ref<User>& user);

    AwaitedList list{*this, widgetData};
};

} // namespace Pellory

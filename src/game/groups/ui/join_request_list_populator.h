#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

struct User;

/// The players who have asked to join the player's group.
class JoinRequestListPopulator final : public ViewWidgetPopulator {
public:
    void OnJoinRequestsUpdate(const std::vector<Ref<User>>& users);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void FetchRequests();
    void OnAccept(const Ref<User>& user);
    void OnReject(const Ref<User>& user);
    void Remove(const User& user);

    AwaitedList list{*this, widgetData};
    std::vector<Ref<User>> joinRequests;
    /// A rejection changes the group, but its answer does not say how.
    bool shouldPollGroupStatus = false;
};

} // namespace Pellory

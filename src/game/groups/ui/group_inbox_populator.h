#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "net/remote_callbacks.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct Group;
struct ReceivedGroupInvitation;

/// The groups that have invited the player.
class GroupInboxPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<GroupInboxPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void FetchInvites();
    void Refill();
    void OnAccept(const Ref<Group>& group, int inviteId);
    void OnReject(const Ref<Group>& group, int inviteId);
    /// For an invitation that may have run out.
    RemoteFailureCallback<> ExplainAndReload();

    ViewLayerPair groupInfoView;
    AwaitedList list{*this, widgetData};
    std::vector<Ref<ReceivedGroupInvitation>> groupInvites;
};

} // namespace Pellory

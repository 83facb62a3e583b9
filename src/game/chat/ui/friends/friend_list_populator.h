#pragma once

#include "engine/frame/routine.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// What the screens that list friends have in common: what their cells' buttons do, and who is online while they
/// show. `Base` is the populator that they would derive from otherwise.
template <class Base>
class FriendListPopulator : public Base {
public:
    static void Describe(Fields<FriendListPopulator>& fields);

protected:
    // An override of these calls the one here.
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

    virtual void OnFindFriend();

    ViewLayerPair privateChatView;
    ViewLayerPair profileMiniView;
    ViewLayerPair chatDialogView;

private:
    void OnAvatarClicked(int avatarId, const Ref<Object>& context);
    void OnChat(int userId);

    Ref<RunningRoutine> onlinePoll;
};

extern template class FriendListPopulator<TabMetricsViewPopulator>;
extern template class FriendListPopulator<ViewWidgetPopulator>;

} // namespace Pellory

#pragma once

#include "engine/frame/routine.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Base of the screens that list friends. Handles the buttons in their cells, and keeps requesting who is online while
/// the screen is shown. `Base` is the populator class from which this class is derived.
template <class Base>
class FriendListPopulator : public Base {
public:
    static void Describe(Fields<FriendListPopulator>& fields);

protected:
    // An override of one of the next four functions must call the function of this class.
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

/*
 * Declares a menu that works on one group id and holds the views it can lead to. `LeaveTo` takes
 * such a view together with its arguments, which default to an empty list for views that need
 * none.
 */
#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class GroupDisplaySetting;

/// The menu over a group's card. Its argument is the group's id.
class GroupInfoMenuChildPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<GroupInfoMenuChildPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void LeaveTo(const ViewLayerPair& view, const ValueList& args = {});
    void OnLeave();

    Ref<GroupDisplaySetting> settings;
    ViewLayerPair editView;
    ViewLayerPair groupInviteView;
    ViewLayerPair joinRequestView;
    ViewLayerPair groupListView;
    int groupId = 0;
};

} // namespace Pellory

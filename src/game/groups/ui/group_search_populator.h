#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class GroupDisplaySetting;
struct Group;

/// Finds groups by name.
class GroupSearchPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<GroupSearchPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnUsernameEndEdit(const std::string& name);
    void OnUsernameClear();
    void OnViewClicked(const Ref<Group>& group);
    void OnRequestJoinClicked(const Ref<Group>& group);

    ViewLayerPair groupInfoView;
    Ref<GroupDisplaySetting> settings;
    std::vector<Ref<Group>> matchingGroups;
    std::string searchQuery;
};

} // namespace Pellory

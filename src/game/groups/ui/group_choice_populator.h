#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class CellList;
class GroupDisplaySetting;
struct Group;

/// Base of the views that list groups, so that the player can choose one to join.
class GroupChoicePopulator : public ViewWidgetPopulator {
public:
    static void Describe(Fields<GroupChoicePopulator>& fields);

protected:
    void RuntimeInitialize() override;

    static DictionaryRef AddGroup(const CellList& cells, const Ref<Group>& group);

    Ref<GroupDisplaySetting> settings;

private:
    void OnRequestJoin(const Ref<Group>& group);

    ViewLayerPair groupInfoView;
};

} // namespace Pellory

#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/groups/records/ally.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct AllyDisplaySetting;

/// All about one ally, and about the player who offers it. Its layer must be above that of the ally dialog, which keeps
/// other players' allies in the store only for as long as it shows.
class AllyDetailPopulator final : public ViewWidgetPopulator {
public:
    /// The view looks for the ally, in the store and then on the server.
    static ValueList BuildArgs(int allyUserId, int allyId) { return {Value::Box(AllyKey{allyUserId, allyId})}; }
    static ValueList BuildArgs(const Ref<Ally>& ally) { return {Value::Box(AllyExtension::GetKey(*ally)), ally}; }

    static void Describe(Fields<AllyDetailPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void FetchAlly();
    void SetupAlly(const Ref<Ally>& received);
    void StartObserving();
    void OnAllyUpdate();
    void OnBlockedUpdate();
    void OnRelationshipUpdate();

    ViewLayerPair profileMiniView;
    ViewLayerPair privateChatView;
    Ref<AllyDisplaySetting> allyDisplaySetting;
    AllyKey allyKey;
    AwaitedList details{*this, widgetData};
    /// Null until it is known.
    Ref<Ally> ally;
    bool initiallyHiredByMe = false;
};

} // namespace Pellory

#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/groups/records/ally.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct AllyDisplaySetting;

/// Shows an ally, and the player who offers it. Open this view on a layer above the ally dialog. On the same layer, it
/// would hide the dialog, and `AllyStore` only keeps other players' allies while the dialog is visible.
class AllyDetailPopulator final : public ViewWidgetPopulator {
public:
    /// This and the next function return the arguments for showing an ally. With only the ids, the view takes the ally
    /// from `AllyStore` or, if it isn't there, requests it from the server.
    static ListRef BuildArgs(int allyUserId, int allyId) { return {Value::Box(AllyKey{allyUserId, allyId})}; }
    static ListRef BuildArgs(const Ref<Ally>& ally) { return {Value::Box(AllyExtension::GetKey(*ally)), ally}; }

    static void Describe(Fields<AllyDetailPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void FetchAlly();
    void SetupAlly(const Ref<Ally>& receivedAlly);
    void StartObserving();
    void OnAllyUpdate();
    void OnBlockedUpdate();
    void OnRelationshipUpdate();

    ViewLayerPair profileMiniView;
    ViewLayerPair privateChatView;
    Ref<AllyDisplaySetting> allyDisplaySetting;
    AllyKey allyKey;
    AwaitedList detailsStatus{*this, widgetData};
    /// Null until the client has received the ally.
    Ref<Ally> ally;
    bool initiallyHiredByMe = false;
};

} // namespace Pellory

#pragma once

#include "game/chat/model/notice_store.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

struct AllyDisplaySetting;

/// What others did with the player's allies and heroes, newest first, and what that has earned. Whoever looks at it has
/// read it.
class AllyActivityPopulator final : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<AllyActivityPopulator>& fields);

protected:
    void RegisterCallbacks() override;
    void StartRuntimePopulating() override;

private:
    void LoadEarnings();
    /// With what the changed notices were before.
    void OnNoticesChanged(const NoticeStore::Notices::Map& diff);
    void Refill();
    void OnCollectableAmountUpdate();

    void OnView(const Ref<Notice>& notice);
    void OnAvatarClicked(int avatarId, std::optional<int> userId);
    void OnCollect();

    ViewLayerPair allyView;
    ViewLayerPair profileMiniView;
    Ref<AllyDisplaySetting> allyDisplaySetting;
};

} // namespace Pellory

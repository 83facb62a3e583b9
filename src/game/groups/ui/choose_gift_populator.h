#pragma once

#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/core/records/other_user.h"
#include "ui/views/view_hash.h"

namespace Pellory {

struct UserEquipmentInstance;

/// Lets the player choose a gift for another player. The data under "tabs" has the same structure as on the storage
/// screen.
class ChooseGiftPopulator final : public TabMetricsViewPopulator {
public:
    static ListRef BuildArgs(const Ref<OtherUser>& targetUser) { return {targetUser}; }

    static void Describe(Fields<ChooseGiftPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void PopulateTopLevelTabs();
    void OnMainTabPageChanged(int index);
    void OnFurnitureSelected(const Value& argument, const Handle<SceneNode>& tile);
    void ShowInventoryEquipmentChildView(const Ref<UserEquipmentInstance>& piece, const SceneNode& tile);
    void ClearChildView();

    std::string furnitureChildView;

    Ref<OtherUser> targetUser;
    std::optional<ViewHash> currentChildView;
};

} // namespace Pellory

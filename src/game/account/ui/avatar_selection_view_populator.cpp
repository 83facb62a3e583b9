#include "engine/data/type_registry.h"
#include "foundation/collections/list_extension.h"
#include "game/common/player_facing_errors.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/core/api/user_api.h"
#include "game/core/records/user.h"
#include "game/core/stores/user_store.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/item_store.h"

namespace Pellory {
namespace {

/// Lets the player choose their avatar. The selected avatar is saved even if the player closes the view without
/// confirming it.
class AvatarSelectionViewPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(int preselectedAvatarId) { return {preselectedAvatarId}; }

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void Refill();
    void OnAvatarClicked(int avatarId);
    void OnConfirm();

    int selectedAvatarId = 0;
};

constexpr int itemAvatarType = 1;

int CurrentAvatarId() {
    return UserStore::Instance().GetGameUser()->avatarId;
}

int RandomAvatarId() {
    const std::vector<Ref<AvatarCounterUnit>> avatars = InventoryService::GetAvailableAvatars();
    return avatars.empty() ? 0 : ListExtension::GetRandomElement(avatars)->id;
}

} // namespace

void AvatarSelectionViewPopulator::RuntimeInitialize() {
    AddCallback("on_avatar_clicked", &AvatarSelectionViewPopulator::OnAvatarClicked);
    AddCallback("on_confirm", &AvatarSelectionViewPopulator::OnConfirm);
}

void AvatarSelectionViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, Optional(selectedAvatarId));
    if (CurrentAvatarId() != 0)
        selectedAvatarId = CurrentAvatarId();
    else if (selectedAvatarId <= 0)
        selectedAvatarId = RandomAvatarId();
}

void AvatarSelectionViewPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&AvatarSelectionViewPopulator::Refill, ItemStore::Instance().userItems);
}

void AvatarSelectionViewPopulator::StopRuntimePopulating() {
    if (selectedAvatarId != CurrentAvatarId())
        UserAPI::SelectAvatar(itemAvatarType, selectedAvatarId, /*success=*/{}, /*failure=*/{}, /*retry=*/true);
}

void AvatarSelectionViewPopulator::Refill() {
    const CellList cells;
    for (const Ref<AvatarCounterUnit>& avatar : InventoryService::GetAvailableAvatars())
        cells.Add(AvatarWidgetPopulator::PopulateWidgetData(avatar->id, /*context=*/{},
                                                            /*selected=*/avatar->id == selectedAvatarId));
    widgetData["avatar_list"] = cells;
}

void AvatarSelectionViewPopulator::OnAvatarClicked(int avatarId) {
    selectedAvatarId = avatarId;
    Refill();
    SetDirty();
}

void AvatarSelectionViewPopulator::OnConfirm() {
    if (selectedAvatarId == CurrentAvatarId())
        return DismissView();
    UserAPI::SelectAvatar(itemAvatarType, selectedAvatarId, {this, [this](const Value&) { DismissView(); }},
                          GetPlayerFacingFailureCallback(), /*retry=*/true);
}

const Registration avatarSelectionViewPopulator([](TypeRegistry& types) { types.Add<AvatarSelectionViewPopulator>(); });

} // namespace Pellory

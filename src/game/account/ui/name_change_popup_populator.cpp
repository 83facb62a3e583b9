#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/api/user_api.h"
#include "game/core/stores/config_store.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/item_store.h"

namespace Pellory {
namespace {

/// Lets the player spend a rename token on a new name. The server checks whether the name is allowed.
class NameChangePopupPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnInputReceived(const std::string& text);
    void OnChangeClicked(const std::string& text);
    void OnRenamed();

    std::string currentNameInput;
};

std::optional<int> RenameTokenId() {
    return ConfigStore::Config().tutorialRenameTokenId;
}

bool OwnsRenameToken() {
    return RenameTokenId() && InventoryService::GetOwnedCount(*RenameTokenId()) > 0;
}

} // namespace

void NameChangePopupPopulator::RuntimeInitialize() {
    AddCallback("on_input_received", &NameChangePopupPopulator::OnInputReceived);
    AddCallback("on_change_clicked", &NameChangePopupPopulator::OnChangeClicked);
    widgetData["page_title"] = LocalizedString("Name Change");
}

void NameChangePopupPopulator::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    AddCallback("on_input_received", [] {});
    AddCallback("on_change_clicked", [] {});
}

void NameChangePopupPopulator::StartRuntimePopulating() {
    if (RenameTokenId())
        CallNowAndOnChange(&NameChangePopupPopulator::Refill, KeyIn(ItemStore::Instance().userItems, *RenameTokenId()));
    else
        Refill();
}

void NameChangePopupPopulator::Refill() {
    widgetData["change_enabled"] = OwnsRenameToken();
    widgetData["has_name"] = !currentNameInput.empty();
}

void NameChangePopupPopulator::OnInputReceived(const std::string& text) {
    currentNameInput = text;
    Refill();
    SetDirty();
}

void NameChangePopupPopulator::OnChangeClicked(const std::string& text) {
    currentNameInput = text;
    if (!OwnsRenameToken())
        return ShowErrorMessageToPlayer(
            LocalizedString("You don't own a rename token! Perhaps you've already used yours?"));
    UserAPI::ConsumeRenameToken(*RenameTokenId(), currentNameInput, {this, [this](const Value&) { OnRenamed(); }},
                                GetPlayerFacingFailureCallback(), /*retry=*/true);
}

void NameChangePopupPopulator::OnRenamed() {
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic, LocalizedString("Rename Success!"));
    DismissView();
}

const Registration nameChangePopupPopulator([](TypeRegistry& types) { types.Add<NameChangePopupPopulator>(); });

} // namespace Pellory

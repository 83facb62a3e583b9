#include "game/account/ui/name_change_popup_populator.h"

#include "foundation/localization/localized_string.h"
#include "game/boot/pellory_application.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/api/user_api.h"
#include "game/core/stores/config_store.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/item_store.h"

namespace Pellory {
namespace {

using Self = NameChangePopupPopulator;

std::optional<int> TokenId() {
    return ConfigStore::Config().tutorialRenameTokenId;
}

bool OwnsToken() {
    return TokenId() && InventoryService::GetOwnedCount(*TokenId()) > 0;
}

} // namespace

void Self::RuntimeInitialize() {
    AddCallback("on_input_received", &Self::OnInputReceived);
    AddCallback("on_change_clicked", &Self::OnChangeClicked);
    widgetData["page_title"] = LocalizedString("Name Change");
}

void Self::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    AddCallback("on_input_received", [] {});
    AddCallback("on_change_clicked", [] {});
}

void Self::StartRuntimePopulating() {
    if (TokenId())
        KeepFilled(&Self::Refill, KeyIn(ItemStore::Instance().userItems, *TokenId()));
    else
        Refill();
}

void Self::Refill() {
    widgetData["change_enabled"] = OwnsToken();
}

void Self::OnInputReceived(const std::string& text) {
    currentNameInput = text;
    Refill();
    SetDirty();
}

void Self::OnChangeClicked(const std::string& text) {
    currentNameInput = text;
    if (!OwnsToken())
        return PelloryApplication::ShowErrorMessageToPlayer(
            LocalizedString("You don't own a rename token! Perhaps you've already used yours?"));
    UserAPI::ConsumeRenameToken(*TokenId(), currentNameInput, {this, [this](const Value&) { OnRenamed(); }},
                                PelloryApplication::GetPlayerFacingFailureCallback(), /*retry=*/true);
}

void Self::OnRenamed() {
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic, LocalizedString("Rename Success!"));
    DismissView();
}

} // namespace Pellory

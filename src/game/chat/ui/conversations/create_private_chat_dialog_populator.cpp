#include "game/chat/ui/conversations/create_private_chat_dialog_populator.h"

#include "foundation/localization/localization_service.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/player_facing_errors.h"
#include "game/common/ui/user_widget_data_factory.h"
#include "game/core/api/user_api.h"
#include "game/core/records/other_user.h"
#include "game/core/records/user.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "runtime/fields.h"
#include "ui/text/native_input_field.h"
#include "ui/views/view_manager.h"

namespace Pellory {
void CreatePrivateChatDialogPopulator::Describe(Fields<CreatePrivateChatDialogPopulator>& fields) {
    using Self = CreatePrivateChatDialogPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("privateChatView", &Self::privateChatView)
        .Add("profileMiniView", &Self::profileMiniView)
        .Add("usernameInput", &Self::usernameInput);
}

void CreatePrivateChatDialogPopulator::RuntimeInitialize() {
    using Self = CreatePrivateChatDialogPopulator;
    AddCallback("on_avatar_clicked", [this](const ValueList& args) {
        if (const auto user = args.Get(1).AsOr<Ref<User>>())
            ViewManager::Instance().PresentView(profileMiniView, ProfileMiniPopulator::BuildArgs(user));
    });
    AddCallback("on_private_chat",
                [this](const ValueList& args) { ViewManager::Instance().PresentView(privateChatView, args); });
    AddCallback("on_username_changed", &Self::OnUsernameChanged);
    AddCallback("on_username_entered", &Self::OnUsernameEntered);
    AddCallback("on_username_clear", &Self::OnUsernameClear);
    OnUsernameChanged("");
    Refill();
}

void CreatePrivateChatDialogPopulator::OnUsernameChanged(const std::string& username) {
    widgetData["has_username"] = !username.empty();
    SetDirty();
}

void CreatePrivateChatDialogPopulator::OnUsernameEntered(const std::string& username) {
    if (username.empty())
        return;
    lastUsername = username;
    UserAPI::SearchByName(
        username, {this, [this, username](const Ref<OtherUsersPacket>& answer) { OnUsersFound(username, answer); }},
        GetPlayerFacingFailureCallback(), /*retry=*/true);
}

void CreatePrivateChatDialogPopulator::OnUsernameClear() {
    usernameInput->SetText("");
    lastUsername.clear();
    otherUsers.clear();
    Refill();
}

void CreatePrivateChatDialogPopulator::OnUsersFound(const std::string& username, const Ref<OtherUsersPacket>& answer) {
    if (username != lastUsername)
        return;
    otherUsers = answer->otherUsers.Values();
    std::erase_if(otherUsers, [](const Ref<OtherUser>& found) { return !found || !found->user; });
    Sort(otherUsers, [](const Ref<OtherUser>& a, const Ref<OtherUser>& b) {
        return LocalizationService::CurrentCultureInfo().Compare(a->user->username, b->user->username);
    });
    Refill();
}

void CreatePrivateChatDialogPopulator::Refill() {
    const CellList rows;
    for (const Ref<OtherUser>& found : otherUsers) {
        const ValueDictionary row = rows.Add(
            {{"data_identifier", found->user->userId}, {"private_chat_params", ValueList{found->user->userId}}});
        UserWidgetDataFactory::PopulateUserPreview(row, found->user);
    }
    widgetData["search_list"] = rows;
    SetDirty();
}

} // namespace Pellory

/*
 * Runs a search for players by name and lists those found, each with what is needed to open a
 * private chat. Typing only updates the state of the input, while entering a name starts the
 * search. PlayerSearch has Refill as its callback, and Refill rebuilds the whole list from what
 * the search has found. A cell's parameters then come back through a callback and are passed to
 * the view that opens.
 */
#include "engine/data/type_registry.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/player_search.h"
#include "game/common/ui/user_widget_data_factory.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/records/other_user.h"
#include "game/core/records/user.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "runtime/fields.h"
#include "ui/text/native_input_field.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Lets the player search for other players by name, and open a private chat with them.
class CreatePrivateChatDialogPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<CreatePrivateChatDialogPopulator>& fields);

private:
    void RuntimeInitialize() override;

    void OnUsernameChanged(const std::string& username);
    void OnUsernameClear();
    void Refill();

    ViewLayerPair privateChatView;
    ViewLayerPair profileMiniView;
    Handle<NativeInputField> usernameInput;
    // Must stay above `search`, whose initializer uses it, because members are initialized in the
    // order of their declaration.
    AwaitedList searchStatus{*this, widgetData};
    PlayerSearch search{searchStatus, {this, &CreatePrivateChatDialogPopulator::Refill}};
};

} // namespace

void CreatePrivateChatDialogPopulator::Describe(Fields<CreatePrivateChatDialogPopulator>& fields) {
    using Self = CreatePrivateChatDialogPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("privateChatView", &Self::privateChatView)
        .Add("profileMiniView", &Self::profileMiniView)
        .Add("usernameInput", &Self::usernameInput);
}

void CreatePrivateChatDialogPopulator::RuntimeInitialize() {
    using Self = CreatePrivateChatDialogPopulator;
    AddCallback("on_avatar_clicked", [this](int /*avatarId*/, const Ref<User>& user) {
        // An avatar without a user opens no profile.
        if (user)
            ViewManager::Instance().PresentView(profileMiniView, ProfileMiniPopulator::BuildArgs(user));
    });
    AddCallback("on_private_chat",
                [this](const ListRef& args) { ViewManager::Instance().PresentView(privateChatView, args); });
    AddCallback("on_username_changed", &Self::OnUsernameChanged);
    AddCallback("on_username_entered", [this](const ListRef& args) { search.Search(args[0].As<std::string>()); });
    AddCallback("on_username_clear", &Self::OnUsernameClear);
    // These two calls give the view its first state, with has_username false and a list built
    // before any name is entered.
    OnUsernameChanged("");
    Refill();
}

void CreatePrivateChatDialogPopulator::OnUsernameChanged(const std::string& username) {
    widgetData["has_username"] = !username.empty();
    search.OnNameChanged();
    SetDirty();
}

void CreatePrivateChatDialogPopulator::OnUsernameClear() {
    usernameInput->SetText("");
    search.Clear();
}

void CreatePrivateChatDialogPopulator::Refill() {
    // A new list is built each time, so players from an earlier search can't remain in it.
    const CellList rows;
    for (const Ref<OtherUser>& found : search.Found()) {
        // The user's id serves both as the identity of the cell and as the argument for opening
        // the chat.
        const DictionaryRef row =
            rows.Add({{"data_identifier", found->user->userId}, {"private_chat_params", ListRef{found->user->userId}}});
        UserWidgetDataFactory::PopulateUserPreview(row, found->user);
    }
    widgetData["search_list"] = rows;
    // Comes after the loop, because only then is it known whether the search has found anyone.
    searchStatus.SetIsEmpty(rows.IsEmpty());
    SetDirty();
}

const Registration createPrivateChatDialogPopulator([](TypeRegistry& types) {
    types.Add<CreatePrivateChatDialogPopulator>();
});

} // namespace Pellory

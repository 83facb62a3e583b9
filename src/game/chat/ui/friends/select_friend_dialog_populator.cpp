#include "game/chat/ui/friends/select_friend_dialog_populator.h"

#include "engine/text/input_field.h"
#include "game/chat/model/relationship_store.h"
#include "game/chat/ui/friends/relationship_widget_data_factory.h"
#include "runtime/fields.h"
#include "runtime/text.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void SelectFriendDialogPopulator::Describe(Fields<SelectFriendDialogPopulator>& fields) {
    fields.Inherit<FriendListPopulator<ViewWidgetPopulator>>().Add("usernameInput",
                                                                   &SelectFriendDialogPopulator::usernameInput);
}

void SelectFriendDialogPopulator::RuntimeInitialize() {
    FriendListPopulator::RuntimeInitialize();
    widgetData["friend_list"] = friendList;
    widgetData["has_username"] = false;
}

void SelectFriendDialogPopulator::AddCallbacks() {
    // The field then reports that it is empty.
    AddCallback("on_username_clear", [this] { usernameInput->SetText(""); });
}

void SelectFriendDialogPopulator::StartRuntimePopulating() {
    FriendListPopulator::StartRuntimePopulating();
    RelationshipStore& relationships = RelationshipStore::Instance();
    KeepFilled(&SelectFriendDialogPopulator::Refill, relationships.followed, relationships.onlineFriendIds);
}

void SelectFriendDialogPopulator::Refill() {
    const std::string wanted = ToLower(usernameQuery);
    friendList.Clear();
    for (const auto& [userId, other] : RelationshipStore::Instance().followed) {
        if (!RelationshipExtension::IsFriend(*other) || !Contains(ToLower(other->username), wanted))
            continue;
        const ValueDictionary cell = cells[userId];
        RelationshipWidgetDataFactory::PopulateFriendWidgetData(cell, other);
        cell["is_online"] = RelationshipExtension::IsOnline(*other);
        friendList.Add(cell);
    }
    widgetData["has_no_friend"] = usernameQuery.empty() && friendList.IsEmpty();
}

void SelectFriendDialogPopulator::OnFindFriend() {
    ViewManager::Instance().DismissAllViewsInLayer(CurrentLayer());
    FriendListPopulator::OnFindFriend();
}

void SelectFriendDialogPopulator::OnUsernameChanged(const std::string& text) {
    if (useDesignerData)
        return;
    usernameQuery = text;
    widgetData["has_username"] = !text.empty();
    Refill();
    SetDirty();
}

} // namespace Pellory

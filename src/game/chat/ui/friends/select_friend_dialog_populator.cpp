#include "engine/data/type_registry.h"
#include "engine/text/input_field.h"
#include "game/chat/model/relationship_store.h"
#include "game/chat/ui/friends/friend_list_populator.h"
#include "game/chat/ui/friends/relationship_widget_data_factory.h"
#include "runtime/fields.h"
#include "runtime/text.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Lists the player's friends, so that the player can choose one to write to. The list can be filtered by name.
class SelectFriendDialogPopulator final : public FriendListPopulator<ViewWidgetPopulator> {
public:
    /// The input field calls this whenever its text changes.
    void OnUsernameChanged(const std::string& text);

    static void Describe(Fields<SelectFriendDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void StartRuntimePopulating() override;
    void OnFindFriend() override;

private:
    void Refill();

    Handle<InputField> usernameInput;
    std::string usernameQuery;
    ListRef friendList;
    /// Maps user ids to the widget data of their cells, which is reused when the list is refreshed.
    Dictionary<int, DictionaryRef> cells;
};

} // namespace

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
    // Clearing the input field also runs `OnUsernameChanged`, which then lists all friends again.
    AddCallback("on_username_clear", [this] { usernameInput->SetText(""); });
}

void SelectFriendDialogPopulator::StartRuntimePopulating() {
    FriendListPopulator::StartRuntimePopulating();
    RelationshipStore& relationships = RelationshipStore::Instance();
    CallNowAndOnChange(&SelectFriendDialogPopulator::Refill, relationships.followed, relationships.onlineFriendIds);
}

void SelectFriendDialogPopulator::Refill() {
    const std::string lowerCaseQuery = ToLower(usernameQuery);
    friendList.Clear();
    for (const auto& [userId, relationship] : RelationshipStore::Instance().followed) {
        if (!RelationshipExtension::IsFriend(*relationship) ||
            !Contains(ToLower(relationship->username), lowerCaseQuery))
            continue;
        const DictionaryRef cell = cells[userId];
        RelationshipWidgetDataFactory::PopulateFriendWidgetData(cell, relationship);
        cell["is_online"] = RelationshipExtension::IsOnline(*relationship);
        friendList.Add(cell);
    }
    widgetData["has_no_friend"] = usernameQuery.empty() && friendList.IsEmpty();
}

void SelectFriendDialogPopulator::OnFindFriend() {
    ViewManager::Instance().DismissAllViewsInLayer(CurrentLayer());
    FriendListPopulator::OnFindFriend();
}

void SelectFriendDialogPopulator::OnUsernameChanged(const std::string& text) {
    // A preview of the view shows sample data instead of the player's friends.
    if (useDesignerData)
        return;
    usernameQuery = text;
    widgetData["has_username"] = !text.empty();
    Refill();
    SetDirty();
}

const Registration selectFriendDialogPopulator([](TypeRegistry& types) {
    types.Add<SelectFriendDialogPopulator>().Method("OnUsernameChanged",
                                                    &SelectFriendDialogPopulator::OnUsernameChanged);
});

} // namespace Pellory

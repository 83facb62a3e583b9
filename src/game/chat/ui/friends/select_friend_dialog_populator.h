#pragma once

#include "game/chat/ui/friends/friend_list_populator.h"

namespace Engine {
class InputField;
}

namespace Pellory {

/// The player's friends, to choose one to write to. Typing filters them.
class SelectFriendDialogPopulator final : public FriendListPopulator<ViewWidgetPopulator> {
public:
    /// The input field reports its text here.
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
    ValueList friendList;
    /// By user id; a refresh writes to those that are there.
    Dictionary<int, ValueDictionary> cells;
};

} // namespace Pellory

#include "app/stores/base_user_store.h"

namespace Nuvo {

BaseUserStore::BaseUserStore() {
    storeTrx.Add(observableGameUser);
    AddResponseHook("user", {this, &BaseUserStore::OnUserUpdate});
}

void BaseUserStore::OnUserUpdate(const Ref<GameUser>& user) {
    // A null one says nothing, while everything reads who plays.
    if (user)
        observableGameUser.SetVal(user);
}

} // namespace Nuvo

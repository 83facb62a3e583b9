#include "app/stores/base_user_store.h"

namespace Nuvo {

BaseUserStore::BaseUserStore() {
    storeTrx.Add(observableGameUser);
    AddResponseHook("user", {this, &BaseUserStore::OnUserUpdate});
}

void BaseUserStore::OnUserUpdate(const Ref<GameUser>& user) {
    // A null user is ignored, because many parts of the game need to know the player.
    if (user)
        observableGameUser.SetVal(user);
}

} // namespace Nuvo

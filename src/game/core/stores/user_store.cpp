/*
 * Hands each "user" answer to the base store, and registers the factory that evaluates "user_meta"
 * prerequisites.
 */
#include "game/core/stores/user_store.h"

#include "game/core/stores/user_meta_prerequisite_group_factory.h"
#include "observation/prerequisites/prerequisite_service.h"

namespace Pellory {

UserStore::UserStore() {
    AddResponseHook("user", {this, [this](const Ref<User>& user) { OnUserUpdate(user); }});
    PrerequisiteService::RegisterPrerequisiteGroupFactory("user_meta", New<UserMetaPrerequisiteGroupFactory>());
}

int UserStore::UserId() const {
    // The base class's record already has the id, so no cast to `User` is needed.
    const Ref<GameUser>& user = BaseUserStore::GetGameUser();
    return user ? user->userId : 0;
}

} // namespace Pellory

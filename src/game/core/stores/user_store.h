#pragma once

#include "app/stores/base_user_store.h"
#include "foundation/singletons/derived_singleton.h"
#include "game/core/records/user.h"

namespace Pellory {

/// Stores the record of the logged-in player.
class UserStore : public DerivedSingleton<UserStore, BaseUserStore> {
public:
    UserStore();

    /// Null before the login.
    Ref<User> GetGameUser() const { return BaseUserStore::GetGameUser().As<User>(); }
    /// 0 before the login.
    int UserId() const;
};

} // namespace Pellory

#pragma once

#include "app/stores/base_records.h"
#include "app/stores/base_store.h"

namespace Nuvo {

/// The logged-in player. The server sends the member "user" in answers and pushes.
class BaseUserStore : public BaseStore<BaseUserStore> {
public:
    BaseUserStore();

    /// Null until the server has sent the member "user".
    const Ref<GameUser>& GetGameUser() const { return observableGameUser.Val(); }
    virtual void OnUserUpdate(const Ref<GameUser>& user);

    ObservableObject<Ref<GameUser>> observableGameUser;
};

} // namespace Nuvo

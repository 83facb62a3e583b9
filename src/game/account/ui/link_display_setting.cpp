#include "game/account/ui/link_display_setting.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void LinkDisplaySetting::Describe(Fields<LinkDisplaySetting>& fields) {
    fields.Add("linkConfirmTitle", &LinkDisplaySetting::linkConfirmTitle)
        .Add("linkConfirmMessage", &LinkDisplaySetting::linkConfirmMessage)
        .Add("swapConfirmTitle", &LinkDisplaySetting::swapConfirmTitle)
        .Add("swapConfirmMessage", &LinkDisplaySetting::swapConfirmMessage)
        .Add("noUsersToLinkErrorMessage", &LinkDisplaySetting::noUsersToLinkErrorMessage);
}

const Registration linkDisplaySetting([](TypeRegistry& types) { types.Add<LinkDisplaySetting>(); });

} // namespace Pellory

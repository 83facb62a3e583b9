#pragma once

#include "runtime/callback.h"
#include "runtime/value.h"

namespace Pellory {

struct UserHero;

/// Lets the player pick one of their heroes.
// TODO(HeroSelectionDialogPopulator): the dialog itself.
class HeroSelectionDialogPopulator {
public:
    using HeroAction = Callback<void(const Ref<UserHero>&)>;
    using HeroPredicate = Callback<bool(const Ref<UserHero>&)>;

    static ValueList BuildArgs(const HeroAction& onSelect, const HeroPredicate& isDisabled,
                               const HeroPredicate& isBadged) {
        return {onSelect, isDisabled, isBadged};
    }
};

} // namespace Pellory

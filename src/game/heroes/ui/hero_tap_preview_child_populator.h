#pragma once

#include "runtime/callback.h"
#include "runtime/value.h"

namespace Pellory {

struct UserHero;

/// The bubble beside a hero's card, in which the player confirms the choice.
// TODO(HeroTapPreviewChildPopulator): the bubble itself.
class HeroTapPreviewChildPopulator {
public:
    /// `onConfirm` gets the index back.
    static ValueList BuildArgs(int index, const Ref<UserHero>& hero, const std::string& confirmText,
                               const Callback<void(int, const Ref<UserHero>&)>& onConfirm, bool isDisabled,
                               const Callback<bool(const Ref<UserHero>&)>& isBadged) {
        return {index, hero, confirmText, onConfirm, isDisabled, isBadged};
    }
};

} // namespace Pellory

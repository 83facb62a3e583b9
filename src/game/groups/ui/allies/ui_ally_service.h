#pragma once

#include "runtime/ref.h"

namespace Pellory {

struct Ally;
struct AllyDisplaySetting;

/// Hires and drops allies for every screen that shows some, with the questions and messages that go with it.
class UIAllyService {
public:
    /// At the price that the ally shows. If it has risen meanwhile, the player is asked again.
    static void BuyAlly(const Ref<Ally>& ally, const Ref<AllyDisplaySetting>& settings);
    /// Asks first, and says what the player would get back.
    static void DropAlly(const Ref<Ally>& ally, const Ref<AllyDisplaySetting>& settings);
};

} // namespace Pellory

#pragma once

#include "runtime/ref.h"

namespace Pellory {

struct Ally;
struct AllyDisplaySetting;

/// Hires and drops allies for all screens. Shows the questions, messages and errors that belong to these actions.
class UIAllyService {
public:
    /// Hires the ally for at most the cost that `ally` contains. If the ally costs more by now, asks the player whether
    /// to hire it at the new cost.
    static void BuyAlly(const Ref<Ally>& ally, const Ref<AllyDisplaySetting>& settings);
    /// Asks the player to confirm, and then drops the ally. The question says how much the player gets back.
    static void DropAlly(const Ref<Ally>& ally, const Ref<AllyDisplaySetting>& settings);
};

} // namespace Pellory

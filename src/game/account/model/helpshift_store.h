#pragma once

#include "app/stores/base_store.h"

namespace Pellory {

struct GameState;
struct HelpshiftContext;

/// The player's spending and the age of their account, which the support staff can see.
class HelpshiftStore : public BaseStore<HelpshiftStore> {
public:
    HelpshiftStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// The player's total spending in units of the currency, such as dollars. `StoreStore::lifetimeSpend` is in
    /// hundredths, such as cents.
    static double CurrentLifetimeSpend();

    /// The player's recent spending: the amount that the server has last sent, plus all purchases since then.
    double recentSpend = -1;
    int daysSinceUserCreation = -1;

private:
    void OnHelpShiftContextUpdate(const Ref<HelpshiftContext>& context);
    void OnLifetimeSpendUpdate();

    std::optional<double> lifetimeSpend;
};

} // namespace Pellory

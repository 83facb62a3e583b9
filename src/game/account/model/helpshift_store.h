#pragma once

#include "app/stores/base_store.h"

namespace Pellory {

struct GameState;
struct HelpshiftContext;

/// What the help desk is told of the player's spending and age. Each figure is -1 until it is known.
class HelpshiftStore : public BaseStore<HelpshiftStore> {
public:
    HelpshiftStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// In whole units of money.
    static double CurrentLifetimeSpend();

    /// The server's last figure, with what has been bought since.
    double recentSpend = -1;
    int daysSinceUserCreation = -1;

private:
    void OnHelpShiftContextUpdate(const Ref<HelpshiftContext>& context);
    void OnLifetimeSpendUpdate();

    std::optional<double> lifetimeSpend;
};

} // namespace Pellory

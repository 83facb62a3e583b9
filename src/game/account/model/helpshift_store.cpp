/*
 * Keeps the spending figures for the help desk, combining the server's context with purchases seen
 * in `StoreStore`.
 */
#include "game/account/model/helpshift_store.h"

#include "game/core/records/game_state.h"
#include "game/core/records/helpshift_context.h"
#include "game/store/model/catalogue/store_store.h"

namespace Pellory {

HelpshiftStore::HelpshiftStore() {
    AddResponseHook("helpshift_context", {this, &HelpshiftStore::OnHelpShiftContextUpdate});
    StoreStore::Instance().lifetimeSpend.Observe({this, &HelpshiftStore::OnLifetimeSpendUpdate});
}

void HelpshiftStore::OnGameStateUpdate(const GameState& gameState) {
    OnHelpShiftContextUpdate(gameState.helpshiftContext);
}

double HelpshiftStore::CurrentLifetimeSpend() {
    constexpr double centsPerUnit = 100;
    return StoreStore::Instance().lifetimeSpend.Val() / centsPerUnit;
}

void HelpshiftStore::OnHelpShiftContextUpdate(const Ref<HelpshiftContext>& context) {
    // An update without a context keeps the earlier figures.
    if (!context)
        return;
    recentSpend = context->recentSpend;
    daysSinceUserCreation = context->daysSinceUserCreation;
}

void HelpshiftStore::OnLifetimeSpendUpdate() {
    const double newLifetimeSpend = CurrentLifetimeSpend();
    // The first notification only sets the baseline, because there is nothing to subtract yet. If
    // the total then rises from 100 to 104.99, a `recentSpend` of 20 becomes 24.99.
    if (lifetimeSpend)
        recentSpend += newLifetimeSpend - *lifetimeSpend;
    lifetimeSpend = newLifetimeSpend;
}

} // namespace Pellory

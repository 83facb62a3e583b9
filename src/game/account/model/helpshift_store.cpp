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
    return StoreStore::Instance().lifetimeSpend.Val() / 100.0;
}

void HelpshiftStore::OnHelpShiftContextUpdate(const Ref<HelpshiftContext>& context) {
    if (!context)
        return;
    recentSpend = context->recentSpend;
    daysSinceUserCreation = context->daysSinceUserCreation;
}

void HelpshiftStore::OnLifetimeSpendUpdate() {
    const double spend = CurrentLifetimeSpend();
    if (lifetimeSpend)
        recentSpend += spend - *lifetimeSpend;
    lifetimeSpend = spend;
}

} // namespace Pellory

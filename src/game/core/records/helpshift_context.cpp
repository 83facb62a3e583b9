/*
 * Links the two help desk facts to their keys; both members start at 0.
 */
#include "game/core/records/helpshift_context.h"

#include "runtime/fields.h"

namespace Pellory {

void HelpshiftContext::Describe(Fields<HelpshiftContext>& fields) {
    fields.Add("recent_spend", &HelpshiftContext::recentSpend)
        .Add("days_since_user_creation", &HelpshiftContext::daysSinceUserCreation);
}

} // namespace Pellory

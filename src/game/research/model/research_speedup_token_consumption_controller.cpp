/*
 * Spends speedup tokens on a running research. It looks the research up in the store by the
 * tracker's id and sends the request with the level and the tracker's finish time.
 */
#include "game/research/model/research_speedup_token_consumption_controller.h"

#include "foundation/localization/localized_string.h"
#include "game/research/model/requirement_api.h"
#include "game/research/model/requirement_store.h"

namespace Pellory {

void ResearchSpeedupTokenConsumptionController::Consume(const CounterUnit& item, int64_t amount,
                                                        const ResearchTimerTracker& tracker,
                                                        RemoteSuccessCallback<> success,
                                                        RemoteFailureCallback<> failure) {
    const Ref<Research> research = RequirementStore::Instance().researches.Get(tracker.Id());
    // The tracker can outlive the store's record. In that case no request is sent, and `failure`
    // runs before `Consume` returns, with null data and a message.
    if (!research) {
        failure(/*data=*/nullptr, LocalizedString("This research is no longer running."));
        return;
    }
    // The request is made with `retry` off, and `failure` is handed on unchanged, so it must cope
    // with both this call's errors and the null data above.
    RequirementAPI::SpeedupResearchWithTokens(
        research->researchId, research->level, item.id, amount, tracker.FinishTime(),
        [success](const Ref<ResearchResponsePacket>& packet) { success(packet); }, failure, /*retry=*/false);
}

} // namespace Pellory

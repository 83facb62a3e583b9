/*
 * Sends the player's research actions to the server, each as one remote call with named arguments.
 * The functions themselves read and change no store, and the result comes back through `success`
 * or `failure`. Calls that spend resources, points or speed-up items set `mustTakeEffectOnce`,
 * while plain completion and the rewarded video take their options from `OverSocket`.
 */
#include "game/research/model/requirement_api.h"

#include "game/research/records/user_requirement.h"

namespace Pellory {

// The caller works out the costs and passes them in, and nothing is checked here. Unlike the other
// calls, `success` receives no response packet.
void RequirementAPI::StartResearch(int researchId, int level, const Dictionary<int, int>& resources, int points,
                                   const Dictionary<int, int>& counterUnits, RemoteSuccessCallback<> success,
                                   RemoteFailureCallback<> failure, bool retry) {
    // The call pays the costs, so a retry must not charge the player a second time.
    Call("game/requirement/start_research/",
         {{"research_id", researchId},
          {"level", level},
          {"resources", ToJson(resources)},
          {"points", points},
          {"counter_units", ToJson(counterUnits)}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

// Sends no cost. The arguments name the level to reach, not "the next level", so a repeated call
// asks for the same result.
void RequirementAPI::CompleteResearch(int researchId, int level, Success success, RemoteFailureCallback<> failure,
                                      bool retry) {
    Call("game/requirement/complete_research/", {{"research_id", researchId}, {"level", level}}, success, failure,
         OverSocket(retry));
}

// The number of points isn't sent, unlike in `StartResearch`.
void RequirementAPI::CompleteResearchWithPoints(int researchId, int level, Success success,
                                                RemoteFailureCallback<> failure, bool retry) {
    // Points are spent here, so a retry must not take effect twice, in contrast to
    // `CompleteResearch`.
    Call("game/requirement/complete_research_with_points/", {{"research_id", researchId}, {"level", level}}, success,
         failure, {.retry = retry, .mustTakeEffectOnce = true});
}

void RequirementAPI::SpeedupResearchWithTokens(int researchId, int level, int speedupTokenId, int64_t amount,
                                               int64_t expectedCompletionDate, Success success,
                                               RemoteFailureCallback<> failure, bool retry) {
    // A repeated call must not use the speed-up items twice. The server also refuses the call if the research no longer
    // ends at the expected time.
    Call("game/requirement/speedup_research_with_tokens/",
         {{"research_id", researchId},
          {"level", level},
          {"speedup_token_id", speedupTokenId},
          {"amount", amount},
          {"expected_completion_date", expectedCompletionDate}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

void RequirementAPI::SpeedupResearchRewardedVideo(const std::string& videoTicketId, int researchId, int level,
                                                  int64_t expectedCompletionDate, Success success,
                                                  RemoteFailureCallback<> failure, bool retry) {
    // A ticket can only be used once, so a repeated call can't shorten the timer twice.
    Call("game/item/speedup_research_rewarded_video/",
         {{"ticket_id", videoTicketId},
          {"research_id", researchId},
          {"level", level},
          {"expected_completion_date", expectedCompletionDate}},
         success, failure, OverSocket(retry));
}

} // namespace Pellory

/*
 * Registers the fields of the player's requirements, the running researches and the server's
 * response to research requests.
 */
#include "game/research/records/user_requirement.h"

#include "game/common/records/reward.h"
#include "runtime/fields.h"

namespace Pellory {

// `expiry_date` is optional, and `UserRequirementExtension::NotExpired` treats a record without
// one as lasting forever.
void UserRequirement::Describe(Fields<UserRequirement>& fields) {
    fields.Add("requirement_id", &UserRequirement::requirementId)
        .Add("level", &UserRequirement::level)
        .Add("last_updated", &UserRequirement::lastUpdated)
        .Add("expiry_date", &UserRequirement::expiryDate);
}

// `research_id` holds a requirement's id and is used to look up both the tables and the player's
// record. The notification for the research is scheduled by `completion_date`.
void Research::Describe(Fields<Research>& fields) {
    fields.Add("research_id", &Research::researchId)
        .Add("level", &Research::level)
        .Add("start_date", &Research::startDate)
        .Add("completion_date", &Research::completionDate)
        .Add("help_requested", &Research::helpRequested)
        .Add("rewarded_video_watch_count", &Research::rewardedVideoWatchCount);
}

void ResearchResponsePacket::Describe(Fields<ResearchResponsePacket>& fields) {
    fields.Add("user_requirements", &ResearchResponsePacket::userRequirements)
        .Add("rewards", &ResearchResponsePacket::rewards);
}

} // namespace Pellory

/*
 * Turns what the client already has into the parameters of a request, one request for each kind of
 * data. The methods keep no state, so the caller passes the current ids and dates with each poll
 * and decides by `retry` whether a failed request is repeated. A date that is null is left out of
 * the request.
 */
#include "game/core/api/poll_api.h"

namespace Pellory {

void PollAPI::PollNotices(const Dictionary<int, int>& noticesLastIdMap, RemoteSuccessCallback<> success,
                          RemoteFailureCallback<> failure, bool retry) {
    // The dictionary goes through `ToJson` first, as the announcement ids in `PollChat` do.
    Call("game/poll/notices/", {{"notices_last_id_map", ToJson(noticesLastIdMap)}}, success, failure, {.retry = retry});
}

// Global messages are those of the player's city, and cross-global ones those of all cities.
void PollAPI::PollChat(int globalMessagesLastId, int crossGlobalMessagesLastId, int groupChatLastId,
                       const Dictionary<int, int>& groupAnnouncementsLastIds, int globalAnnouncementLastId,
                       int64_t groupCommentLastModifyTime, RemoteSuccessCallback<> success,
                       RemoteFailureCallback<> failure, bool retry) {
    // Each kind of message has its own last id, so that one request can cover them all. Group
    // comments go by the time of the last change instead of an id.
    Call(chatPath,
         {{"global_messages_last_id", globalMessagesLastId},
          {"cross_global_messages_last_id", crossGlobalMessagesLastId},
          {"group_chat_last_id", groupChatLastId},
          {"group_comment_last_modify_time", groupCommentLastModifyTime},
          {"group_announcements_last_ids", ToJson(groupAnnouncementsLastIds)},
          {"global_announcement_last_id", globalAnnouncementLastId}},
         success, failure, {.retry = retry});
}

void PollAPI::PollStoryQuests(std::optional<int64_t> lastUpdatedDate, RemoteSuccessCallback<> success,
                              RemoteFailureCallback<> failure, bool retry) {
    RemoteParameters data;
    // Only null leaves the date out: 0 is sent, unlike in `PollCompetitions`.
    if (lastUpdatedDate)
        data = {{"last_updated_date", *lastUpdatedDate}};
    Call("game/poll/story_quests/", data, success, failure, {.retry = retry});
}

void PollAPI::PollCompetitions(const std::vector<int64_t>& existingCompetitionInstanceIds,
                               std::optional<int64_t> lastUpdatedDate, RemoteSuccessCallback<> success,
                               RemoteFailureCallback<> failure, bool retry) {
    // The reference is constant, but the dictionary behind it can still be filled.
    const DictionaryRef data;
    if (!existingCompetitionInstanceIds.empty())
        data.Set("existing_competition_instance_ids", ToValue(existingCompetitionInstanceIds));
    // A null optional compares as less than any number, so null, 0 and negative dates are all left
    // out, and the date is dereferenced only if it has a value.
    if (lastUpdatedDate > 0)
        data.Set("last_updated_date", *lastUpdatedDate);
    data.Set("include_competition_winners", true);
    Call("game/poll/competitions/", data, success, failure, {.retry = retry});
}

void PollAPI::PollResearch(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/poll/research/", {}, success, failure, {.retry = retry});
}

void PollAPI::PollMail(int lastId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call(mailPath, {{"last_id", lastId}}, success, failure, {.retry = retry});
}

void PollAPI::PollEntityActionRecords(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/poll/entity_action_records/", DictionaryRef(), success, failure, {.retry = retry});
}

void PollAPI::PollIapSubscriptions(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/poll/iap_subscriptions/", {}, success, failure, {.retry = retry});
}

} // namespace Pellory

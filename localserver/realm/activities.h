#pragma once

#include "localserver/realm/marches.h"

namespace LocalServer {

/// Adds an activity, such as a fight, for a march at a site. A rally has two activities, of the types `Fight` and
/// `RallyMeeting`, which must have the same id. So the meeting gets `idOfFight`. Any other activity gets a new id.
DictionaryRef AddActivity(const Player& owner, const DictionaryRef& march, const DictionaryRef& site, ActivityType type,
                          std::optional<int64_t> idOfFight = {});
/// Stations the march at the activity. After the given number of seconds, the event `activityEndEvent` ends the
/// activity, unless it has already ended.
void StartActivity(const Player& owner, const DictionaryRef& march, const DictionaryRef& activity, int seconds);

constexpr const char* activityEndEvent = "activity_ends";

} // namespace LocalServer

#pragma once

#include "localserver/realm/marches.h"

namespace LocalServer {

/// Adds what a march does at a site for a while, such as a fight. A rally has a second activity with the same id, where
/// the marches that join it gather.
ValueDictionary AddActivity(const Player& owner, const ValueDictionary& march, const ValueDictionary& site,
                            ActivityType type, std::optional<int64_t> id = {});
/// Stations the march at the activity and schedules `activityEndEvent`, whose handler ends the activity.
void StartActivity(const Player& owner, const ValueDictionary& march, const ValueDictionary& activity, int seconds);

constexpr const char* activityEndEvent = "activity_ends";

} // namespace LocalServer

#pragma once

#include "localserver/realm/marches.h"

namespace LocalServer {

/// What a march does at a site for a while. A rally's has a second one with the same id, where its joiners gather.
ValueDictionary AddActivity(const Player& owner, const ValueDictionary& march, const ValueDictionary& site,
                            ActivityType type, std::optional<int64_t> id = {});
/// The march is busy with it from now on. Its end is up to whoever handles `activityEndEvent`.
void StartActivity(const Player& owner, const ValueDictionary& march, const ValueDictionary& activity, int seconds);

constexpr const char* activityEndEvent = "activity_ends";

} // namespace LocalServer

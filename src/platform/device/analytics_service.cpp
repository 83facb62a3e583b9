/*
 * Keeps up to 100 reported events in memory, and ignores events while collection is off.
 */
#include "platform/device/analytics_service.h"

namespace Engine {
namespace {

constexpr size_t maxEvents = 100;

} // namespace

void AnalyticsService::LogEvent(std::string name, const DictionaryRef& parameters) {
    if (!isCollecting)
        return;
    // The 101st event pushes out the first.
    if (events.size() == maxEvents)
        events.pop_front();
    events.push_back({std::move(name), parameters});
}

} // namespace Engine

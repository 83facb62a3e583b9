#include "platform/device/crash_reporter.h"

#include <utility>

namespace Engine {
namespace {

constexpr size_t mostKept = 100;

} // namespace

CrashReporter& CrashReporter::Instance() {
    static CrashReporter reporter;
    return reporter;
}

void CrashReporter::RecordException(std::string message) {
    const std::lock_guard lock(mutex);
    if (exceptions.size() == mostKept)
        exceptions.erase(exceptions.begin());
    exceptions.push_back(std::move(message));
}

std::vector<std::string> CrashReporter::TakeExceptions() {
    const std::lock_guard lock(mutex);
    return std::exchange(exceptions, {});
}

} // namespace Engine

#include "platform/device/crash_reporter.h"

#include <utility>

namespace Engine {
namespace {

constexpr size_t maxTexts = 100;

void KeepLatest(std::vector<std::string>& texts, std::string text) {
    if (texts.size() == maxTexts)
        texts.erase(texts.begin());
    texts.push_back(std::move(text));
}

} // namespace

CrashReporter& CrashReporter::Instance() {
    static CrashReporter reporter;
    return reporter;
}

void CrashReporter::SetUserId(std::string id) {
    const std::lock_guard lock(mutex);
    userId = std::move(id);
}

void CrashReporter::SetCustomKey(const std::string& key, std::string value) {
    const std::lock_guard lock(mutex);
    customKeys.Set(key, std::move(value));
}

void CrashReporter::Log(std::string line) {
    const std::lock_guard lock(mutex);
    KeepLatest(lines, std::move(line));
}

void CrashReporter::RecordException(std::string message) {
    const std::lock_guard lock(mutex);
    KeepLatest(exceptions, std::move(message));
}

std::string CrashReporter::UserId() const {
    const std::lock_guard lock(mutex);
    return userId;
}

std::optional<std::string> CrashReporter::CustomKey(const std::string& key) const {
    const std::lock_guard lock(mutex);
    const std::string* value = customKeys.Find(key);
    return value ? std::optional(*value) : std::nullopt;
}

std::vector<std::string> CrashReporter::LatestLines() const {
    const std::lock_guard lock(mutex);
    return lines;
}

std::vector<std::string> CrashReporter::TakeLines() {
    const std::lock_guard lock(mutex);
    return std::exchange(lines, {});
}

std::vector<std::string> CrashReporter::TakeExceptions() {
    const std::lock_guard lock(mutex);
    return std::exchange(exceptions, {});
}

} // namespace Engine

/*
 * Swaps in a console writer that sorts logged lines by type, and on destruction puts the earlier
 * writer back and fails the test for errors that weren't taken.
 */
#include "tests/support/log_capture.h"

#include <gtest/gtest.h>

#include <utility>

namespace Engine {

LogCapture::LogCapture() {
    previous = Console::SetWriter([this](LogType type, const std::string& line) {
        const std::lock_guard lock(mutex);
        (type == LogType::Log ? messages : type == LogType::Warning ? warnings : errors).push_back(line);
    });
}

LogCapture::~LogCapture() {
    // The writer captures this object, so it has to be replaced before the lists go and before
    // errors is read without the lock.
    Console::SetWriter(std::move(previous));
    for (const std::string& line : errors)
        ADD_FAILURE() << "Unexpected error in the log: " << line;
}

std::vector<std::string> LogCapture::TakeErrors() {
    return Take(errors);
}

std::vector<std::string> LogCapture::TakeWarnings() {
    return Take(warnings);
}

std::vector<std::string> LogCapture::TakeMessages() {
    return Take(messages);
}

std::vector<std::string> LogCapture::Take(std::vector<std::string>& lines) {
    const std::lock_guard lock(mutex);
    return std::exchange(lines, {});
}

} // namespace Engine

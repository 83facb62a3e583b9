#include "platform/device/url_opener.h"

#include "runtime/console.h"
#include "runtime/text.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <thread>

namespace Engine {
namespace {

constinit UrlOpener* current = nullptr;

bool IsWebAddress(const std::string& url) {
    const std::string lower = ToLower(url);
    return (lower.starts_with("http://") || lower.starts_with("https://")) &&
           std::ranges::none_of(url, [](unsigned char c) { return c < ' '; });
}

} // namespace

UrlOpener::UrlOpener() : previous(std::exchange(current, this)) {}

UrlOpener::~UrlOpener() {
    current = previous;
}

void UrlOpener::Open(const std::string& url) {
    if (!IsWebAddress(url))
        Console::LogWarning("Not opening an address that is neither http nor https");
    else if (current)
        current->Launch(url);
    else
        UrlOpener().Launch(url);
}

void UrlOpener::Launch(const std::string& url) {
    std::string program = "xdg-open";
    std::string address = url;
    char* const arguments[] = {program.data(), address.data(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, program.c_str(), nullptr, nullptr, arguments, environ) != 0) {
        Console::LogWarning("Cannot open a browser: xdg-open did not start");
        return;
    }
    // It may run for as long as the browser does.
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
}

} // namespace Engine

#include "platform/device/url_opener.h"

#include "platform/network/url.h"
#include "runtime/console.h"
#include "runtime/text.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <optional>
#include <thread>
#include <utility>

namespace Engine {
namespace {

/// The object that tests use instead of the system's browser. Null if there is none.
constinit UrlOpener* testBrowser = nullptr;

bool IsWebAddress(const std::string& url) {
    const std::string lower = ToLower(url);
    return (lower.starts_with("http://") || lower.starts_with("https://")) &&
           std::ranges::none_of(url, [](unsigned char c) { return c < ' '; });
}

bool IsExample(const std::string& url) {
    const std::optional<Url> address = Url::TryParse(url);
    const std::string host = address ? "." + ToLower(address->host) : "";
    return std::ranges::any_of(std::array{".example.org", ".example.com", ".example.net", ".example", ".invalid"},
                               [&](const char* domain) { return host.ends_with(domain); });
}

/// Starts the program that opens the browser. Returns its process id, or nothing if it can't be started. The program's
/// output is discarded, because its error messages contain the address, which may include a token.
std::optional<pid_t> StartLauncher(std::string address) {
    std::string program = "xdg-open";
    char* const arguments[] = {program.data(), address.data(), nullptr};
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    for (const int output : {STDOUT_FILENO, STDERR_FILENO})
        posix_spawn_file_actions_addopen(&actions, output, "/dev/null", O_WRONLY, 0);
    pid_t child = 0;
    const int error = posix_spawnp(&child, program.c_str(), &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    return error == 0 ? std::optional(child) : std::nullopt;
}

} // namespace

UrlOpener::UrlOpener() : previous(std::exchange(testBrowser, this)) {}

UrlOpener::~UrlOpener() {
    testBrowser = previous;
}

void UrlOpener::Open(const std::string& url) {
    if (!IsWebAddress(url))
        Console::LogWarning("Not opening an address that is neither http nor https");
    else if (testBrowser)
        testBrowser->Launch(url);
    else
        UrlOpener().Launch(url);
}

bool UrlOpener::HasPage(const std::string& url) {
    return IsWebAddress(url) && (testBrowser ? testBrowser->IsRealAddress(url) : UrlOpener().IsRealAddress(url));
}

bool UrlOpener::IsRealAddress(const std::string& url) const {
    return !IsExample(url);
}

void UrlOpener::Launch(const std::string& url) {
    // The game's settings contain examples such as "https://example.org", which aren't pages of the game.
    if (!IsRealAddress(url))
        return onNoPage();
    const std::optional<pid_t> child = StartLauncher(url);
    if (!child) {
        Console::LogWarning("Cannot open a browser: xdg-open did not start");
        return onNoBrowser();
    }
    // Waits for the program on another thread, because it may run until the browser is closed.
    std::thread([child, onFailure = onNoBrowser] {
        if (int status = 0; waitpid(*child, &status, 0) == *child && status != 0)
            onFailure();
    }).detach();
}

} // namespace Engine

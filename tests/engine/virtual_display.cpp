/*
 * Starts an Xvfb server as a child process, points the environment of this process at it, and
 * sends input to it with command line tools. The constructor returns only once the server has told
 * its display number, so a window opened afterwards finds it. The destructor takes the variables
 * back and ends the server.
 */
#include "tests/engine/virtual_display.h"

#include "runtime/error.h"
#include "runtime/format.h"

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

namespace Engine {
namespace {

/// Environment variables that make SDL use the X server, draw without a graphics driver, and stay away from the
/// desktop's session bus.
constexpr std::pair<const char*, const char*> environment[]{{"SDL_VIDEODRIVER", "x11"},
                                                            {"SDL_RENDER_DRIVER", "software"},
                                                            {"SDL_FRAMEBUFFER_ACCELERATION", "0"},
                                                            {"DBUS_SESSION_BUS_ADDRESS", "disabled:"}};

// Reads byte by byte up to a newline, the end of the pipe or an error. The result is empty if the
// server ended without a word.
std::string ReadLine(int descriptor) {
    std::string line;
    for (char character = 0; read(descriptor, &character, 1) == 1 && character != '\n';)
        line += character;
    return line;
}

} // namespace

VirtualDisplay::VirtualDisplay(Vector2Int size) {
    int ends[2];
    if (pipe(ends) != 0)
        throw IoError("Cannot make a pipe for Xvfb");
    // Both strings are made before the fork, so that the child has little left to do before it
    // becomes the server.
    const std::string writeEnd = std::to_string(ends[1]);
    const std::string screen = Format("{0}x{1}x24", size.x, size.y);
    server = fork();
    if (server == 0) {
        // Ends the X server if the test crashes.
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        // With `-displayfd` the server picks a free display and writes its number to the pipe.
        // `-noreset` keeps it from starting over when its last client leaves.
        execlp("Xvfb", "Xvfb", "-displayfd", writeEnd.c_str(), "-screen", "0", screen.c_str(), "-noreset", nullptr);
        // Leaves the failed child without running the exit handlers that it shares with the test.
        _exit(EXIT_FAILURE);
    }
    // While the parent held this end open, the pipe would never end, and a server that fails to
    // start would leave `ReadLine` waiting.
    close(ends[1]);
    const std::string number = ReadLine(ends[0]);
    close(ends[0]);
    if (number.empty()) {
        // The destructor doesn't run for a constructor that throws, so the child is collected
        // here.
        Stop();
        throw IoError("Xvfb did not start");
    }
    setenv("DISPLAY", (":" + number).c_str(), 1);
    for (const auto& [name, value] : environment)
        setenv(name, value, 1);
}

VirtualDisplay::~VirtualDisplay() {
    unsetenv("DISPLAY");
    for (const auto& [name, value] : environment)
        unsetenv(name);
    Stop();
}

void VirtualDisplay::Act(const std::string& windowTitle, const std::string& commands) const {
    // The search fills in `%1` in the commands with the window that it found.
    const std::string line = Format("xdotool search --name '{0}' {1}", windowTitle, commands);
    if (std::system(line.c_str()) != 0)
        throw IoError("Failed: " + line);
}

// Puts the characters on the keys of the digit row, from the left, in place of what these typed
// before. U+2013 as the first gives `key <AE01> {[U2013]};`; the doubled braces stand for single
// ones in the format.
void VirtualDisplay::AddKeys(std::u32string_view characters) const {
    std::string keys;
    for (int i = 0; i < std::ssize(characters); ++i)
        keys += Format("key <AE{0:00}> {{[U{1:X}]}};", i + 1, static_cast<int>(characters[i]));
    const std::string line = R"(echo 'xkb_keymap { xkb_keycodes {include "evdev"}; xkb_types {include "complete"};
                                      xkb_compat {include "complete"}; xkb_symbols {include "pc+us" )" +
                             keys + "}; };' | xkbcomp -w 0 - $DISPLAY";
    if (std::system(line.c_str()) != 0)
        throw IoError("Failed: " + line);
}

void VirtualDisplay::Stop() const {
    // After a failed fork `server` is -1, and `kill` would take that as every process it may
    // signal.
    if (server > 0) {
        kill(server, SIGTERM);
        // Waits for the end of the server, so that no zombie process stays behind.
        waitpid(server, nullptr, 0);
    }
}

} // namespace Engine

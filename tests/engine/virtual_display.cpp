#include "tests/engine/virtual_display.h"

#include "runtime/error.h"
#include "runtime/format.h"

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

namespace Engine {
namespace {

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
    const std::string writeEnd = std::to_string(ends[1]);
    const std::string screen = Format("{0}x{1}x24", size.x, size.y);
    server = fork();
    if (server == 0) {
        // A test that crashes takes its server with it.
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        execlp("Xvfb", "Xvfb", "-displayfd", writeEnd.c_str(), "-screen", "0", screen.c_str(), "-noreset", nullptr);
        _exit(EXIT_FAILURE);
    }
    close(ends[1]);
    const std::string number = ReadLine(ends[0]);
    close(ends[0]);
    if (number.empty()) {
        Stop();
        throw IoError("Xvfb did not start");
    }
    setenv("DISPLAY", (":" + number).c_str(), 1);
    setenv("SDL_VIDEODRIVER", "x11", 1);
    // Keeps graphics drivers, and what the leak checker finds in them, out of the test.
    setenv("SDL_RENDER_DRIVER", "software", 1);
    setenv("SDL_FRAMEBUFFER_ACCELERATION", "0", 1);
}

VirtualDisplay::~VirtualDisplay() {
    for (const char* name : {"DISPLAY", "SDL_VIDEODRIVER", "SDL_RENDER_DRIVER", "SDL_FRAMEBUFFER_ACCELERATION"})
        unsetenv(name);
    Stop();
}

void VirtualDisplay::Act(const std::string& windowTitle, const std::string& commands) const {
    const std::string line = Format("xdotool search --name '{0}' {1}", windowTitle, commands);
    if (std::system(line.c_str()) != 0)
        throw IoError("Failed: " + line);
}

void VirtualDisplay::Stop() const {
    if (server > 0) {
        kill(server, SIGTERM);
        waitpid(server, nullptr, 0);
    }
}

} // namespace Engine

/// SDL's video start-up looks for a session bus, and the bus library never frees what that takes.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libdbus-1.so\n";
}

/*
 * Stores debug lines with their end times, and invalidates the screen whenever a line is added or
 * expires, so that the picture is made again.
 */
#include "engine/render/debug_lines.h"

#include "engine/frame/deadline.h"
#include "engine/frame/frame_loop.h"
#include "engine/render/screen.h"

namespace Engine {
namespace {

struct TimedLine {
    DebugLine line;
    Deadline end;
};

std::vector<TimedLine> lines;

// Runs in the input phase, so a line with a duration of 0 stays until that phase comes round
// again.
void DropExpired() {
    if (std::erase_if(lines, [](const TimedLine& each) { return each.end.HasPassed(); }) > 0)
        Screen::Invalidate();
}

} // namespace

void DebugLines::Draw(Vector3 from, Vector3 to, Color color, float seconds) {
    FrameLoop::On(FramePhase::Input).Add(&DropExpired);
    FrameLoop::OnShutdown().Add(+[] { lines.clear(); });
    lines.push_back({{from, to, color}, Deadline::In(seconds, TimeBase::Real)});
    Screen::Invalidate();
}

std::vector<DebugLine> DebugLines::Current() {
    std::vector<DebugLine> current;
    for (const TimedLine& each : lines)
        current.push_back(each.line);
    return current;
}

} // namespace Engine

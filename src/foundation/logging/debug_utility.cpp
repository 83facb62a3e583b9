/*
 * Turns debugging requests into engine calls: shapes become separate lines, and coloured text
 * becomes a tagged console message.
 */
#include "foundation/logging/debug_utility.h"

#include "engine/render/debug_lines.h"
#include "engine/scene/scene_node.h"
#include "runtime/console.h"

namespace Nuvo {

std::string DebugUtility::GetPathInHierarchy(const SceneNode& node) {
    return "/" + node.Path("/");
}

void DebugUtility::DrawDebugQuad(Vector3 bl, Vector3 br, Vector3 tl, Vector3 tr, Color col, float debugDrawInterval) {
    // Goes around the outline, so that no line is a diagonal. The parameters have another order,
    // with tl before tr.
    for (const auto& [from, to] : {std::pair(bl, br), {br, tr}, {tr, tl}, {tl, bl}})
        DebugLines::Draw(from, to, col, debugDrawInterval);
}

void DebugUtility::Debug3DAsterisk(Vector3 origin, float radius, Color col, float debugDrawInterval) {
    // Each line has its middle at the origin and is twice the radius long.
    for (const Vector3 direction : {Vector3::Up(), -Vector3::Right(), Vector3::Forward()})
        DebugLines::Draw(origin + direction * radius, origin - direction * radius, col, debugDrawInterval);
}

void DebugUtility::DebugLogColored(std::string_view msg, std::string_view color) {
    Console::Log(Format("<color={0}>{1}</color>", color, msg));
}

} // namespace Nuvo

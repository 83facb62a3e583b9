#pragma once

#include "engine/math/color.h"

#include <cstdint>

namespace Engine {

class MeshBuilder;
class TextLayout;

struct TextMeshSettings {
    /// Of the text outside colour tags. Its alpha holds for everything.
    Color color;
    float pixelsPerUnit = 1;
    int visibleCharacters = INT32_MAX;
};

/// Adds a quad for each glyph that has ink, in the order of the text. Their edges lie on whole
/// pixels, counted from the origin.
void AddTextToMesh(MeshBuilder& mesh, const TextLayout& layout, const TextMeshSettings& settings);

} // namespace Engine

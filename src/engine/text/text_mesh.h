#pragma once

#include "engine/math/color.h"

#include <cstdint>

namespace Engine {

class MeshBuilder;
class TextLayout;

struct TextMeshSettings {
    /// The colour of text that has no colour tag. Its alpha applies to the whole text.
    Color color;
    float pixelsPerUnit = 1;
    int visibleCharacters = INT32_MAX;
};

/// Adds a quad for each visible glyph, in the order of the text. Except in very large text, each edge of a quad is a
/// whole number of pixels away from the origin of the mesh.
void AddTextToMesh(MeshBuilder& mesh, const TextLayout& layout, const TextMeshSettings& settings);

} // namespace Engine

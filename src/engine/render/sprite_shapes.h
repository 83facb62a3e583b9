#pragma once

#include "engine/render/mesh_builder.h"

#include <optional>

namespace Engine {

class Sprite;

/// Adds a sprite as up to nine quads, so that its borders keep their width when it is stretched. `borderScale` is how
/// wide one pixel of the sprite's borders is drawn, in the units of `rect`. If the borders don't fit into `rect`, they
/// shrink. If `pixelsPerUnit` is given, they are then rounded to whole pixels, as far as there is room.
void AddSlicedSprite(MeshBuilder& mesh, const Sprite& sprite, const Rect& rect, Color32 color, float borderScale,
                     std::optional<float> pixelsPerUnit = {});

/// Adds a sector of a picture, like the area that a clock hand sweeps over. Both angles are clockwise, and
/// `startDegrees` is measured from the top.
void AddSector(MeshBuilder& mesh, const Rect& rect, Color32 color, float startDegrees, float sweepDegrees);

/// Adds a rectangular part of a picture. `rect` is the area that the whole picture would cover, and `part` is given in
/// fractions of the picture.
void AddPartOfPicture(MeshBuilder& mesh, const Rect& rect, Color32 color, const Rect& part);

} // namespace Engine

#pragma once

#include "engine/render/mesh_builder.h"

namespace Engine {

class Sprite;

/// Nine quads, of which the corners keep `borderScale` units to a pixel of the sprite. Borders that
/// do not fit shrink together, so a round corner stays round.
void AddSlicedSprite(MeshBuilder& mesh, const Sprite& sprite, const Rect& rect, Color32 color, float borderScale);

/// The part of a picture that a clock's hand sweeps from `startDegrees` through `sweepDegrees`;
/// both count clockwise, from the top.
void AddSector(MeshBuilder& mesh, const Rect& rect, Color32 color, float startDegrees, float sweepDegrees);

/// The part of a picture that lies in `part`, which is in fractions of it.
void AddPartOfPicture(MeshBuilder& mesh, const Rect& rect, Color32 color, const Rect& part);

} // namespace Engine

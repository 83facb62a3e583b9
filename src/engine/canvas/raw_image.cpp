/*
 * Draws a texture as one quad that covers the whole rectangle, in the graphic's colour.
 */
#include "engine/canvas/raw_image.h"

#include "runtime/fields.h"

namespace Engine {

void RawImage::FillMesh(MeshBuilder& mesh) {
    mesh.AddQuad(LocalRect(), Color32::From(GetColor()));
}

void RawImage::Describe(Fields<RawImage>& fields) {
    fields.Inherit<Graphic>().Add("texture", &RawImage::texture);
}

} // namespace Engine

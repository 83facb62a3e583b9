/*
 * Makes the types and picture loaders of the renderer known to a `TypeRegistry`, in a single call
 * that chains the registrations.
 */
#include "engine/render/render_registration.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "engine/render/line_renderer.h"
#include "engine/render/material.h"
#include "engine/render/picture_file.h"
#include "engine/render/quad_renderer.h"
#include "engine/render/sprite_atlas.h"
#include "engine/render/sprite_renderer.h"

namespace Engine {

void RegisterRenderTypes(TypeRegistry& registry) {
    registry.Add<Camera>().Add<SpriteRenderer>().Add<QuadRenderer>().Add<LineRenderer>().Add<Material>();
    // Each extension gets two loaders, one that returns a sprite and one that returns its texture.
    for (const char* extension : {".png", ".svg"})
        registry.FileType(extension, &PictureFile::LoadSprite).FileType(extension, &PictureFile::LoadTexture);
    registry.Add<SpriteAtlas>();
}

} // namespace Engine

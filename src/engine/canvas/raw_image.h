#pragma once

#include "engine/canvas/graphic.h"

namespace Engine {

/// Shows a texture, such as the picture of a camera or a downloaded picture.
class RawImage : public Graphic {
public:
    const Ref<Texture>& GetTexture() const { return texture; }
    void SetTexture(Ref<Texture> value) { ChangeMesh(texture, std::move(value)); }

    static void Describe(Fields<RawImage>& fields);

protected:
    void FillMesh(MeshBuilder& mesh) override;
    Ref<Texture> MainTexture() const override { return texture; }

private:
    Ref<Texture> texture;
};

} // namespace Engine

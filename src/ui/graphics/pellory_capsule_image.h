#pragma once

#include "ui/graphics/capsule_image.h"

namespace Pellory::UI {

/// The game's own kind of `CapsuleImage`. In XML, its name is `PelloryCapsuleImage`. Without a sprite, it is drawn like
/// an ordinary `Image`.
class CapsuleImage : public Nuvo::CapsuleImage {
protected:
    void FillMesh(MeshBuilder& mesh) override {
        if (ShownSprite())
            Nuvo::CapsuleImage::FillMesh(mesh);
        else
            Image::FillMesh(mesh);
    }

    bool CutsCaps() const override { return false; }
};

} // namespace Pellory::UI

#pragma once

#include "ui/graphics/capsule_image.h"

namespace Pellory::UI {

/// The game's own capsule, `PelloryCapsuleImage` in data. It squeezes its caps whole, and is a
/// common image while it has no sprite.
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

#pragma once

#include "engine/canvas/image.h"

namespace Nuvo {

/// A sliced sprite whose left and right ends, the caps, are scaled with the height of the image. So the same sprite
/// suits every size.
class CapsuleImage : public Image {
protected:
    void FillMesh(MeshBuilder& mesh) override;

    virtual Rect GetImageRect() const { return LocalRect(); }
    /// Whether the inner parts of the caps are cut off if the image is too narrow for both caps. If false, the caps are
    /// squeezed.
    virtual bool CutsCaps() const { return true; }

private:
    void FillSlices(MeshBuilder& mesh, const Sprite& sprite, const Rect& rect) const;
};

} // namespace Nuvo

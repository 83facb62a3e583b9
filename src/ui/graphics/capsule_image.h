#pragma once

#include "engine/canvas/image.h"

namespace Nuvo {

/// A sliced sprite whose left and right ends, the caps, are scaled with the height of the image. So the same sprite
/// suits every size.
class CapsuleImage : public Image {
protected:
    void FillMesh(MeshBuilder& mesh) override;

    virtual Rect GetImageRect() const { return LocalRect(); }
    /// What happens if the image is too narrow for the left and the right end of the sprite. If true, their inner parts
    /// are cut off. If false, both ends are squeezed.
    virtual bool CutsCaps() const { return true; }

private:
    void FillSlices(MeshBuilder& mesh, const Sprite& shown, const Rect& rect) const;
};

} // namespace Nuvo

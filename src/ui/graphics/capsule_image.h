#pragma once

#include "engine/canvas/image.h"

namespace Nuvo {

/// A sliced sprite whose left and right caps scale with the height, so that one pill serves every
/// size. Its `uv1` is the place within it, in heights across and from 0 to 1 upward.
class CapsuleImage : public Image {
protected:
    void FillMesh(MeshBuilder& mesh) override;

    virtual Rect GetImageRect() const { return LocalRect(); }
    /// Whether caps that do not fit lose their inner part, instead of being squeezed whole.
    virtual bool CutsCaps() const { return true; }

private:
    void FillSlices(MeshBuilder& mesh, const Sprite& shown, const Rect& rect) const;
};

} // namespace Nuvo

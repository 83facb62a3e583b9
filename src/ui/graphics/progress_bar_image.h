#pragma once

#include "ui/graphics/capsule_image.h"

namespace Nuvo {

/// A capsule that shows a progress by its width. Its left edge stays in place.
class ProgressBarImage : public CapsuleImage {
public:
    /// The part of the full width that is drawn. Values below 0 are drawn like 0, and values above 1 like 1.
    float FillRatio() const { return fillRatio; }
    void SetFillRatio(float value);

    static void Describe(Fields<ProgressBarImage>& fields);

protected:
    void FillMesh(MeshBuilder& mesh) override;
    Rect GetImageRect() const override;

private:
    float fillRatio = 1;
    float drawnRatio = 1;
};

} // namespace Nuvo

#pragma once

#include "ui/graphics/capsule_image.h"

namespace Nuvo {

/// A capsule that shortens towards its left edge.
class ProgressBarImage : public CapsuleImage {
public:
    /// Drawn as if it were from 0 to 1.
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

#pragma once

#include "engine/canvas/graphic.h"

namespace Nuvo {

/// A rectangle in a single colour, with some or all of its corners rounded.
///
///     <RoundedRectGraphic color="#FFF" radius="24" corners="top_left, top_right"/>
class RoundedRectGraphic : public Graphic {
public:
    /// Flags that can be combined.
    enum Corners { None = 0, TopLeft = 1, TopRight = 2, BottomRight = 4, BottomLeft = 8, All = 15 };

    int Radius() const { return cornerRadius; }
    void SetRadius(int value) { ChangeMesh(cornerRadius, value); }
    int RoundedCorners() const { return roundedCorners; }
    void SetRoundedCorners(int corners) { ChangeMesh(roundedCorners, corners); }

    static void Describe(Fields<RoundedRectGraphic>& fields);

protected:
    void FillMesh(MeshBuilder& mesh) override;

private:
    void FillPolygon(MeshBuilder& mesh) const;

    int cornerRadius = 10;
    int roundedCorners = All;
    /// If true, the corners are anti-aliased, and the radius is limited to half the shorter side. If false, the shape
    /// is a plain polygon, with `pointsPerArc` points, but at least one, between the ends of each arc.
    bool smooth = true;
    int pointsPerArc = 20;
};

} // namespace Nuvo

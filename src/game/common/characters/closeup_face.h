#pragma once

#include "engine/render/renderer.h"

namespace Pellory {

/// How far a face is from a calm one. Most parts run from 0 to 1, and some also to -1.
struct FacePose {
    float eyesClosed = 0;
    /// The lower lids push up, until the eyes are two arches.
    float eyesLaugh = 0;
    float eyesWide = 0;
    /// Lowers the inner end of the upper lids, or below 0 the outer.
    float lidSlant = 0;
    float browLift = 0;
    /// Lowers the inner end of the brows, or below 0 raises it.
    float browFrown = 0;
    /// Raises one brow and lowers the other.
    float browDoubt = 0;
    float mouthWidth = 0;
    /// Raises the corners, or below 0 lowers them.
    float mouthCurve = 0;
    float mouthOpen = 0;
    /// Makes the open mouth an O.
    float mouthRound = 0;
    /// Raises one corner.
    float mouthSlant = 0;
    float blush = 0;

    FacePose& operator+=(const FacePose& other);
    FacePose operator*(float weight) const;

    static void Describe(Fields<FacePose>& fields);
};

/// Draws the eyes, brows, nose and mouth of a close-up, as smooth shapes that its blend shapes bend.
/// It blinks by itself.
class CloseupFace final : public Renderer {
public:
    /// The pose is that at full weight.
    struct BlendShape : FacePose {
        std::string name;
        /// Its local y, from 0 to 1, adds to the weight, so that an animation can move the face too.
        Handle<SceneNode> driver;
        float weight = 0;

        static void Describe(Fields<BlendShape>& fields);
    };

    int BlendShapeCount() const { return static_cast<int>(blendShapes.size()); }
    const std::string& BlendShapeName(int index) const { return blendShapes.at(index).name; }
    /// From 0 to 100.
    float BlendShapeWeight(int index) const { return blendShapes.at(index).weight; }
    void SetBlendShapeWeight(int index, float weight) { ChangeVisibly(blendShapes.at(index).weight, weight); }

    void FillMesh(MeshBuilder& mesh, const Camera& camera) override;

    static void Describe(Fields<CloseupFace>& fields);

    Color ink;
    Color iris;
    Color brow;
    /// The skin in the shade.
    Color nose;
    /// How long they are, from 0 to 1.
    float lashes = 0;

private:
    void OnUpdate() override;

    FacePose Pose() const;

    std::vector<BlendShape> blendShapes;
    float secondsToBlink = 2;
    float blink = 0;
};

} // namespace Pellory

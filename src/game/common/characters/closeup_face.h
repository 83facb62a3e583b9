#pragma once

#include "engine/render/renderer.h"

namespace Pellory {

/// A facial expression, described by its differences from a calm face. Most values are between 0 and 1, or between -1
/// and 1.
struct FacePose {
    float eyesClosed = 0;
    /// Raises the lower lids. At 1, each eye is drawn as an arch.
    float eyesLaugh = 0;
    float eyesWide = 0;
    /// Lowers the inner end of the upper lids. A negative value lowers the outer end.
    float lidSlant = 0;
    float browLift = 0;
    /// Lowers the inner end of the eyebrows. A negative value raises it.
    float browFrown = 0;
    /// Raises one eyebrow and lowers the other.
    float browDoubt = 0;
    float mouthWidth = 0;
    /// Raises the corners of the mouth. A negative value lowers them.
    float mouthCurve = 0;
    float mouthOpen = 0;
    /// Makes an open mouth round, like the letter O.
    float mouthRound = 0;
    /// Raises one corner of the mouth and lowers the other.
    float mouthSlant = 0;
    float blush = 0;

    FacePose& operator+=(const FacePose& other);
    FacePose operator*(float weight) const;

    static void Describe(Fields<FacePose>& fields);
};

/// Draws the eyes, eyebrows, nose, mouth and cheeks of a character in close-up. The blend shapes change the facial
/// expression. The face blinks by itself.
class CloseupFace final : public Renderer {
public:
    /// A facial expression that can be shown weakly or strongly, and together with others. The members of `FacePose`
    /// describe it at full strength.
    struct BlendShape : FacePose {
        std::string name;
        /// Animations move this node up to show the expression more strongly. A local y of 1 has the same effect as a
        /// `weight` of 100.
        Handle<SceneNode> driver;
        float weight = 0;

        static void Describe(Fields<BlendShape>& fields);
    };

    int BlendShapeCount() const { return static_cast<int>(blendShapes.size()); }
    const std::string& BlendShapeName(int index) const { return blendShapes.at(index).name; }
    /// The weight is from 0 to 100.
    float BlendShapeWeight(int index) const { return blendShapes.at(index).weight; }
    void SetBlendShapeWeight(int index, float weight) { SetAndRedraw(blendShapes.at(index).weight, weight); }

    void FillMesh(MeshBuilder& mesh, const Camera& camera) override;

    static void Describe(Fields<CloseupFace>& fields);

    Color ink;
    Color iris;
    Color browColor;
    /// A darker tone of the skin.
    Color nose;
    /// The length of the eyelashes, from 0 to 1.
    float lashes = 0;

private:
    void OnUpdate() override;

    FacePose Pose() const;

    std::vector<BlendShape> blendShapes;
    float secondsToBlink = 2;
    float blink = 0;
};

} // namespace Pellory

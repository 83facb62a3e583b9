#include "game/common/characters/closeup_face.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_time.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "runtime/random.h"

namespace Pellory {
namespace {

// The origin of a face's coordinates is the point between the eyes. A head is about 250 units wide.
constexpr float eyeDistance = 47;
constexpr Vector2 eyeRadii{17, 25};
constexpr float browY = 49;
constexpr float mouthY = -50;
constexpr float blinkSeconds = 0.16f;
constexpr int segmentCount = 20;
constexpr Color mouthInside{0.5f, 0.13f, 0.25f};
constexpr Color tongue{1, 0.5f, 0.55f};
constexpr Color cheek{1, 0.4f, 0.45f};

constexpr float FacePose::* poseParts[]{
    &FacePose::eyesClosed, &FacePose::eyesLaugh,  &FacePose::eyesWide,   &FacePose::lidSlant,   &FacePose::browLift,
    &FacePose::browFrown,  &FacePose::browDoubt,  &FacePose::mouthWidth, &FacePose::mouthCurve, &FacePose::mouthOpen,
    &FacePose::mouthRound, &FacePose::mouthSlant, &FacePose::blush};

/// Draws shapes and lines whose edges fade out over one pixel, since the rasteriser has no antialiasing.
class Brush {
public:
    Brush(MeshBuilder& mesh, float pixelSize) : mesh(mesh), pixelSize(pixelSize) {}

    /// Fills the area between two curves. `edgesAt` receives an `x` from -1 (left) to 1 (right), and returns a point of
    /// the lower curve and a point of the upper curve.
    template <class Edges>
    void Fill(Edges edgesAt, Color lowerColor, Color upperColor) {
        std::vector<Vector2> lower;
        std::vector<Vector2> upper;
        for (int i = 0; i <= segmentCount; ++i) {
            // The sampled points are closer together near both ends of the curves, because the outlines of the eyes and
            // the mouth bend most there.
            const auto [under, over] = edgesAt(-std::cos(std::numbers::pi_v<float> * i / segmentCount));
            lower.push_back(under);
            upper.push_back({over.x, std::fmax(over.y, under.y)});
        }
        AddStrip(lower, upper, lowerColor, upperColor);
        // Adds the two edges that fade out.
        AddStrip(MovedOutwards(lower, -1), lower, lowerColor.WithAlpha(0), lowerColor);
        AddStrip(upper, MovedOutwards(upper, 1), upperColor, upperColor.WithAlpha(0));
    }

    template <class Edges>
    void Fill(Edges edgesAt, Color color) {
        Fill(edgesAt, color, color);
    }

    /// Draws a line with round ends along a curve.
    template <class Curve>
    void Stroke(Curve curve, float thickness, Color color) {
        Fill(
            [&](float x) {
                const Vector2 halfThickness{0, thickness / 2 * std::sqrt(std::fmax(1 - x * x * x * x, 0.0f))};
                return std::pair(curve(x) - halfThickness, curve(x) + halfThickness);
            },
            color);
    }

    void Ellipse(Vector2 center, Vector2 radii, Color color) {
        Fill(
            [&](float x) {
                const Vector2 halfHeight{0, radii.y * std::sqrt(std::fmax(1 - x * x, 0.0f))};
                const Vector2 middle = center + Vector2{radii.x * x, 0};
                return std::pair(middle - halfHeight, middle + halfHeight);
            },
            color);
    }

    /// Draws an ellipse that fades out from its centre to its edge.
    void Glow(Vector2 center, Vector2 radii, Color color) {
        const int middle = mesh.AddVertex(Vector3::FromXY(center), Color32::From(color));
        for (int i = 0; i <= segmentCount; ++i) {
            const float angle = 2 * std::numbers::pi_v<float> * i / segmentCount;
            const Vector2 rim = center + radii.Scaled({std::cos(angle), std::sin(angle)});
            const int index = mesh.AddVertex(Vector3::FromXY(rim), Color32::From(color.WithAlpha(0)));
            if (i > 0)
                mesh.AddTriangle(middle, index - 1, index);
        }
    }

private:
    void AddStrip(const std::vector<Vector2>& lower, const std::vector<Vector2>& upper, Color lowerColor,
                  Color upperColor) {
        const int first = mesh.VertexCount();
        for (size_t i = 0; i < lower.size(); ++i) {
            mesh.AddVertex(Vector3::FromXY(lower[i]), Color32::From(lowerColor));
            mesh.AddVertex(Vector3::FromXY(upper[i]), Color32::From(upperColor));
        }
        for (int i = first; i < mesh.VertexCount() - 2; i += 2) {
            mesh.AddTriangle(i, i + 1, i + 3);
            mesh.AddTriangle(i, i + 3, i + 2);
        }
    }

    /// Returns the curve, moved outwards by one pixel. `side` is 1 for an upper curve and -1 for a lower one.
    std::vector<Vector2> MovedOutwards(const std::vector<Vector2>& curve, float side) const {
        std::vector<Vector2> moved = curve;
        for (size_t i = 0; i < curve.size(); ++i) {
            const Vector2 next = curve[std::min(i + 1, curve.size() - 1)];
            const Vector2 previous = curve[i == 0 ? 0 : i - 1];
            const Vector2 direction = next - previous;
            const Vector2 perpendicular = Vector2{-direction.y, direction.x}.Normalized();
            moved[i] += perpendicular * (side * pixelSize);
        }
        return moved;
    }

    MeshBuilder& mesh;
    float pixelSize;
};

/// Returns the height of a rounded shape at `x`, which is from -1 to 1. The shape is a circle at power 2, and more like
/// a square at greater powers.
float HeightOfOvalAt(float x, int power = 2) {
    return std::sqrt(std::fmax(1 - std::pow(std::abs(x), static_cast<float>(power)), 0.0f));
}

struct Eye {
    Eye(const FacePose& pose, float side) : pose(pose), side(side) {
        closedAmount = Clamp01(pose.eyesClosed);
        laughAmount = Clamp01(pose.eyesLaugh);
        radii = eyeRadii * (1 + 0.1f * pose.eyesWide);
        radii.x *= 1 + 0.35f * std::max(closedAmount, laughAmount);
        center = {side * eyeDistance, 0};
    }

    /// Returns a point of the lower lid and a point of the upper lid. `x` is from -1 (left) to 1 (right).
    std::pair<Vector2, Vector2> LidsAt(float x) const {
        // An open eye is an ellipse. A slanted upper lid cuts off a part of it.
        const float towardsLowEnd = -side * x * std::copysign(1.0f, pose.lidSlant);
        const float lidHeight = radii.y * (1 - std::abs(pose.lidSlant) * (0.55f + 0.45f * towardsLowEnd));
        float lower = -radii.y * HeightOfOvalAt(x);
        float upper = std::fmin(radii.y * HeightOfOvalAt(x), lidHeight);
        // A laughing eye is a thick line that bulges upwards, and a closed eye one that bulges downwards.
        const float halfThickness = 3.6f * HeightOfOvalAt(x, 6);
        const float laughingLine = 10 * (1 - x * x) - 6;
        const float closedLine = -8 * (1 - x * x) - 5;
        lower = Lerp(Lerp(lower, laughingLine - halfThickness, laughAmount), closedLine - halfThickness, closedAmount);
        upper = Lerp(Lerp(upper, laughingLine + halfThickness, laughAmount), closedLine + halfThickness, closedAmount);
        const float horizontal = center.x + radii.x * x;
        return {{horizontal, lower}, {horizontal, upper}};
    }

    const FacePose& pose;
    float side;
    float closedAmount;
    float laughAmount;
    Vector2 radii;
    Vector2 center;
};

void DrawEye(Brush& brush, const CloseupFace& face, const FacePose& pose, float side) {
    // `side` is -1 for the left eye and 1 for the right one. In each curve, `x` is from -1 (left) to 1 (right).
    const Eye eye(pose, side);
    const auto [lowerLid, upperLid] = eye.LidsAt(/*x=*/0);
    const Vector2 middle = (lowerLid + upperLid) / 2;
    // Usually, the iris fills the whole eye. The white only shows around it if the eye is wide open, and becomes
    // flatter as the lids close.
    const float whiteHeight = (1 - eye.closedAmount) * (1 - eye.laughAmount);
    if (pose.eyesWide > 0 && whiteHeight > 0)
        brush.Ellipse(middle, eye.radii.Scaled({1.32f, 1.32f * whiteHeight}),
                      Color::White().WithAlpha(Clamp01(pose.eyesWide)));
    brush.Fill([&](float x) { return eye.LidsAt(x); },
               /*lowerColor=*/Color::Lerp(face.iris, face.ink, std::max(eye.closedAmount, eye.laughAmount)),
               /*upperColor=*/face.ink);

    const float openness = (upperLid.y - lowerLid.y) / (2 * eye.radii.y);
    const float reflectionSize = Clamp01(openness * 1.4f - 0.4f);
    brush.Ellipse(middle + Vector2{-5, 9} * reflectionSize, Vector2{6.5f, 7.5f} * reflectionSize, Color::White());
    brush.Ellipse(middle + Vector2{6, -9} * reflectionSize, Vector2{3.2f, 3.6f} * reflectionSize,
                  Color::White().WithAlpha(0.8f));

    const float lashLength = 9 * face.lashes;
    brush.Stroke(
        [&](float x) {
            const Vector2 upperLidPoint = eye.LidsAt(x * 0.94f).second;
            const float towardsOuterCorner = std::fmax(side * x - 0.55f, 0.0f) / 0.45f;
            return upperLidPoint + Vector2{side * lashLength, lashLength * 0.9f} * towardsOuterCorner;
        },
        /*thickness=*/5.5f + 1.5f * face.lashes, face.ink);
}

void DrawBrow(Brush& brush, const CloseupFace& face, const FacePose& pose, float side) {
    // Doubt raises the right brow and lowers the left one. A frown lowers the brow, and tilts its inner end down. A
    // negative frown is a worried look, which only tilts the inner end up.
    const float height = browY + 13 * pose.browLift + 9 * side * pose.browDoubt - 7 * std::fmax(pose.browFrown, 0.0f);
    // `side` is -1 for the left brow and 1 for the right one. `x` is from -1 (left) to 1 (right).
    brush.Stroke(
        [&](float x) {
            const float inward = -side * x;
            return Vector2{side * (eyeDistance + 2) + 21 * x, height + 6 * (1 - x * x) - 9 * pose.browFrown * inward};
        },
        /*thickness=*/8, face.browColor);
}

void DrawMouth(Brush& brush, const CloseupFace& face, const FacePose& pose) {
    const float open = Clamp01(pose.mouthOpen);
    const float roundedLips = Clamp01(pose.mouthRound);
    const float halfWidth = 25 * (1 + pose.mouthWidth) * (1 - 0.5f * roundedLips);
    const float curve = (0.65f + pose.mouthCurve) * (1 - roundedLips);
    // Returns a point of the lower lip and a point of the upper lip, both moved outwards by `margin`. `x` is -1 and 1
    // in the corners of the mouth. An open mouth lowers the lower lip, and only raises the upper one if it is rounded.
    const auto lipsAt = [&](float x, float margin) {
        const Vector2 closedMouth{halfWidth * x + 5 * pose.mouthSlant,
                                  mouthY + 13 * curve * (x * x - 0.6f) + 8 * pose.mouthSlant * x};
        const Vector2 lowerOffset{0, -open * (34 - 8 * roundedLips) * HeightOfOvalAt(x) - margin};
        const Vector2 upperOffset{0, open * roundedLips * 13 * HeightOfOvalAt(x) + margin};
        return std::pair(closedMouth + lowerOffset, closedMouth + upperOffset);
    };
    // Fills the whole mouth with the colour of its outline. If it is open, the inside, the tongue and the teeth are
    // painted over it. They are narrower, because their curves shrink `x`.
    const auto outlineAt = [&](float x) { return lipsAt(x, /*margin=*/2.8f * HeightOfOvalAt(x, /*power=*/8)); };
    const Color outlineColor = Color::Lerp(face.ink, mouthInside, 0.35f);
    brush.Fill(outlineAt, outlineColor);
    if (open < 0.02f)
        return;
    const auto insideAt = [&](float x) { return lipsAt(x * 0.96f, /*margin=*/-1.5f * open * HeightOfOvalAt(x)); };
    brush.Fill(insideAt, mouthInside);
    const auto tongueAt = [&](float x) {
        const auto [lower, upper] = insideAt(x * 0.72f);
        return std::pair(lower, Vector2{lower.x, std::fmin(upper.y, lower.y + 13 * open * HeightOfOvalAt(x))});
    };
    brush.Fill(tongueAt, tongue);
    const auto teethAt = [&](float x) {
        const auto [lower, upper] = insideAt(x * 0.9f);
        const float height = 8 * open * HeightOfOvalAt(x, /*power=*/6);
        return std::pair(Vector2{upper.x, std::fmax(lower.y, upper.y - height)}, upper);
    };
    const Color teeth = Color::White().WithAlpha(1 - roundedLips);
    brush.Fill(teethAt, teeth);
}

} // namespace

FacePose& FacePose::operator+=(const FacePose& other) {
    for (const auto part : poseParts)
        this->*part += other.*part;
    return *this;
}

FacePose FacePose::operator*(float weight) const {
    FacePose result;
    for (const auto part : poseParts)
        result.*part = this->*part * weight;
    return result;
}

void FacePose::Describe(Fields<FacePose>& fields) {
    fields.Add("eyesClosed", &FacePose::eyesClosed)
        .Add("eyesLaugh", &FacePose::eyesLaugh)
        .Add("eyesWide", &FacePose::eyesWide)
        .Add("lidSlant", &FacePose::lidSlant)
        .Add("browLift", &FacePose::browLift)
        .Add("browFrown", &FacePose::browFrown)
        .Add("browDoubt", &FacePose::browDoubt)
        .Add("mouthWidth", &FacePose::mouthWidth)
        .Add("mouthCurve", &FacePose::mouthCurve)
        .Add("mouthOpen", &FacePose::mouthOpen)
        .Add("mouthRound", &FacePose::mouthRound)
        .Add("mouthSlant", &FacePose::mouthSlant)
        .Add("blush", &FacePose::blush);
}

FacePose CloseupFace::Pose() const {
    FacePose pose;
    for (const BlendShape& shape : blendShapes) {
        // Animations show an expression by moving its `driver` node up.
        const float animatedWeight = shape.driver ? shape.driver->LocalPosition().y : 0;
        pose += shape * Clamp01(shape.weight / 100 + animatedWeight);
    }
    pose.eyesClosed += blink;
    return pose;
}

void CloseupFace::OnUpdate() {
    // While the eyes are blinking, `secondsToBlink` is negative.
    secondsToBlink -= Time::DeltaTime();
    if (secondsToBlink < -blinkSeconds)
        secondsToBlink = Random::Shared().Range(1.5f, 5.0f);
    const float blinkProgress = Clamp01(-secondsToBlink / blinkSeconds);
    SetAndRedraw(blink, std::sin(std::numbers::pi_v<float> * blinkProgress));
}

void CloseupFace::FillMesh(MeshBuilder& mesh, const Camera& camera) {
    const float distance = camera.WorldToView().MapPoint(Node().Position()).z;
    // The size of a pixel in the units of the face. The brush needs it for soft edges, which are one pixel wide.
    const float pixelSize = camera.ViewHeightAt(distance) / camera.PixelHeight() / Node().WorldScale().y;
    Brush brush(mesh, pixelSize);
    const FacePose pose = Pose();
    for (const float side : {-1.0f, 1.0f}) {
        brush.Glow({side * 76, -32}, {28, 19}, cheek.WithAlpha(Clamp01(0.36f + 0.34f * pose.blush)));
        DrawEye(brush, *this, pose, side);
        DrawBrow(brush, *this, pose, side);
    }
    // `x` is from -1 (left) to 1 (right).
    brush.Stroke([](float x) { return Vector2{x * 8, -24 + 5 * x * x}; }, /*thickness=*/8, nose);
    DrawMouth(brush, *this, pose);
}

void CloseupFace::Describe(Fields<CloseupFace>& fields) {
    fields.Inherit<Renderer>()
        .Add("blendShapes", &CloseupFace::blendShapes)
        .Add("ink", &CloseupFace::ink)
        .Add("iris", &CloseupFace::iris)
        .Add("brow", &CloseupFace::browColor)
        .Add("nose", &CloseupFace::nose)
        .Add("lashes", &CloseupFace::lashes);
}

void CloseupFace::BlendShape::Describe(Fields<BlendShape>& fields) {
    fields.Inherit<FacePose>().Add("name", &BlendShape::name).Add("driver", &BlendShape::driver);
}

const Registration closeupFace([](TypeRegistry& types) { types.Add<CloseupFace>(); });

} // namespace Pellory

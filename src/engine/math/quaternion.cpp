#include "engine/math/quaternion.h"

#include "runtime/format.h"
#include "runtime/numeric.h"

#include <glm/gtc/quaternion.hpp>

namespace Engine {
namespace {

glm::quat ToGlm(Quaternion q) {
    return {q.w, q.x, q.y, q.z};
}

Quaternion FromGlm(glm::quat q) {
    return {q.x, q.y, q.z, q.w};
}

float PositiveDegrees(float radians) {
    const float degrees = radians * radiansToDegrees;
    return degrees < -1e-4f ? degrees + 360 : std::fmax(degrees, 0.0f);
}

} // namespace

Quaternion Quaternion::Euler(Vector3 degrees) {
    return AngleAxis(degrees.y, Vector3::Up()) * AngleAxis(degrees.x, Vector3::Right()) *
           AngleAxis(degrees.z, Vector3::Forward());
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    const float half = degrees * degreesToRadians / 2;
    const Vector3 part = axis.Normalized() * std::sin(half);
    return {part.x, part.y, part.z, std::cos(half)};
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
    const Vector3 z = forward.Normalized();
    if (z == Vector3::Zero())
        return {};
    Vector3 x = up.Cross(z).Normalized();
    // If `forward` is parallel to `up`, any axis will do that is perpendicular to them. This is `Right` without its
    // part along `z`, unless `z` itself points roughly to the right or left.
    if (x == Vector3::Zero())
        x = (std::abs(z.x) < 0.9f ? Vector3::Right() - z * z.x : Vector3::Up().Cross(z)).Normalized();
    const Vector3 y = z.Cross(x);
    return FromGlm(glm::quat_cast(glm::mat3(x.x, x.y, x.z, y.x, y.y, y.z, z.x, z.y, z.z)));
}

Quaternion Quaternion::Slerp(Quaternion from, Quaternion to, float t) {
    return FromGlm(glm::slerp(ToGlm(from), ToGlm(to), Clamp01(t)));
}

Vector3 Quaternion::EulerAngles() const {
    // The result stands for a rotation about z, then about x, and then about y.
    const float sinPitch = 2 * (w * x - y * z);
    // If the rotation turns the z axis straight up or down, a rotation about y can replace the one about z. So the
    // angle about z is 0 in this case.
    if (std::abs(sinPitch) > 0.999999f)
        return {sinPitch > 0 ? 90.0f : 270.0f,
                PositiveDegrees(std::atan2(2 * (w * y - x * z), 1 - 2 * (y * y + z * z))), 0};
    return {PositiveDegrees(std::asin(sinPitch)),
            PositiveDegrees(std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y))),
            PositiveDegrees(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)))};
}

Quaternion Quaternion::operator*(Quaternion other) const {
    return FromGlm(ToGlm(*this) * ToGlm(other));
}

Vector3 Quaternion::operator*(Vector3 vector) const {
    // This gives the same result as multiplying with the quaternion and its inverse, but is faster.
    const Vector3 axis{x, y, z};
    const Vector3 twice = axis.Cross(vector) * 2;
    return vector + twice * w + axis.Cross(twice);
}

std::string Quaternion::ToString() const {
    return Format("({0:F5}, {1:F5}, {2:F5}, {3:F5})", x, y, z, w);
}

} // namespace Engine

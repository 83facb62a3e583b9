/*
 * Holds the vector functions that need formatting, clamping or field tables. Both `Normalized`
 * methods share one template, and both `Lerp` methods limit `t` before they call `LerpUnclamped`.
 * Each `Describe` registers the coordinates as keys, to which `ReadShortForm` then assigns the
 * numbers of a text by position.
 */
#include "engine/math/vector.h"

#include "engine/math/short_form.h"
#include "runtime/format.h"
#include "runtime/numeric.h"

namespace Engine {
namespace {

template <class Vector>
Vector NormalizedOrZero(Vector vector) {
    const float magnitude = vector.Magnitude();
    // The threshold avoids dividing by zero or by a tiny length that is mostly rounding error. A
    // NaN length fails the comparison too and gives zero.
    return magnitude > 1e-5f ? vector / magnitude : Vector();
}

} // namespace

Vector2 Vector2::Normalized() const {
    return NormalizedOrZero(*this);
}

Vector2 Vector2::Lerp(Vector2 a, Vector2 b, float t) {
    return LerpUnclamped(a, b, Clamp01(t));
}

std::string Vector2::ToString() const {
    return Format("({0:F2}, {1:F2})", x, y);
}

void Vector2::Describe(Fields<Vector2>& fields) {
    fields.Add("x", &Vector2::x).Add("y", &Vector2::y).ReadWith(ReadShortForm);
}

Vector3 Vector3::Normalized() const {
    return NormalizedOrZero(*this);
}

Vector3 Vector3::Lerp(Vector3 a, Vector3 b, float t) {
    return LerpUnclamped(a, b, Clamp01(t));
}

std::string Vector3::ToString() const {
    return Format("({0:F2}, {1:F2}, {2:F2})", x, y, z);
}

void Vector3::Describe(Fields<Vector3>& fields) {
    fields.Add("x", &Vector3::x).Add("y", &Vector3::y).Add("z", &Vector3::z).ReadWith(ReadShortForm);
}

std::string Vector4::ToString() const {
    return Format("({0:F2}, {1:F2}, {2:F2}, {3:F2})", x, y, z, w);
}

void Vector4::Describe(Fields<Vector4>& fields) {
    // With four keys, "1 2 3" is accepted without a number for w, while "1" sets all four.
    fields.Add("x", &Vector4::x).Add("y", &Vector4::y).Add("z", &Vector4::z).Add("w", &Vector4::w);
    fields.ReadWith(ReadShortForm);
}

std::string Vector2Int::ToString() const {
    return Format("({0}, {1})", x, y);
}

void Vector2Int::Describe(Fields<Vector2Int>& fields) {
    fields.Add("x", &Vector2Int::x).Add("y", &Vector2Int::y).ReadWith(ReadShortForm);
}

} // namespace Engine

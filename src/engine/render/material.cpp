/*
 * Stores the properties of a material in one dictionary for each value type, with getters that
 * fall back to a default. The public setters also call `Screen::Invalidate`, so that a change
 * becomes visible. The scene tint is a single value outside the materials, shared by all of them.
 */
#include "engine/render/material.h"

#include "engine/render/screen.h"
#include "runtime/fields.h"

namespace Engine {
namespace {

Color sceneTint = Color::White();

template <class T>
T Get(const Dictionary<std::string, T>& values, const std::string& property, T absent = {}) {
    const T* found = values.Find(property);
    return found ? *found : absent;
}

template <class T>
void Set(Dictionary<std::string, T>& values, const std::string& property, T value) {
    // Setting a value that is already present ends here, so code that sets the same value
    // repeatedly causes no redraw.
    if (const T* present = values.Find(property); present && *present == value)
        return;
    values.Set(property, std::move(value));
    Screen::Invalidate();
}

// Writes straight to the dictionary, without `Screen::Invalidate`. That is enough because
// `WithOverrides` only passes the dictionaries of a fresh clone, which nothing draws yet.
template <class T>
void Override(Dictionary<std::string, T>& values, const Dictionary<std::string, T>& overrides) {
    for (const auto& [property, value] : overrides)
        values.Set(property, value);
}

} // namespace

Color Material::SceneTint() {
    return sceneTint;
}

void Material::SetSceneTint(Color value) {
    sceneTint = value;
    Screen::Invalidate();
}

Ref<Material> Material::Clone() const {
    return New<Material>(*this);
}

Ref<Material> Material::WithOverrides(const Material& other) const {
    const Ref<Material> merged = Clone();
    Override(merged->floats, other.floats);
    Override(merged->colors, other.colors);
    Override(merged->vectors, other.vectors);
    Override(merged->textures, other.textures);
    Override(merged->textureOffsets, other.textureOffsets);
    return merged;
}

// A texture offset alone doesn't count as a property here.
bool Material::HasProperty(const std::string& property) const {
    return floats.Find(property) || colors.Find(property) || vectors.Find(property) || textures.Find(property);
}

float Material::GetFloat(const std::string& property) const {
    return Get(floats, property);
}

Color Material::GetColor(const std::string& property) const {
    return Get(colors, property, Color::White());
}

Vector4 Material::GetVector(const std::string& property) const {
    return Get(vectors, property);
}

Ref<Texture> Material::GetTexture(const std::string& property) const {
    return Get(textures, property);
}

Vector2 Material::GetTextureOffset(const std::string& property) const {
    return Get(textureOffsets, property);
}

void Material::SetFloat(const std::string& property, float value) {
    Set(floats, property, value);
}

void Material::SetColor(const std::string& property, Color value) {
    Set(colors, property, value);
}

void Material::RemoveColor(const std::string& property) {
    // Removing a colour that isn't set changes nothing, so it needs no redraw.
    if (colors.Remove(property))
        Screen::Invalidate();
}

void Material::SetVector(const std::string& property, Vector4 value) {
    Set(vectors, property, value);
}

void Material::SetTextureOffset(const std::string& property, Vector2 value) {
    Set(textureOffsets, property, value);
}

void Material::SetKeyword(const std::string& keyword, bool enabled) {
    if (enabled)
        keywords.Add(keyword);
    else
        keywords.Remove(keyword);
    // Unlike the property setters, this requests a redraw even if the keyword already had this
    // state.
    Screen::Invalidate();
}

Color Material::Tint() const {
    const Color color = GetColor();
    // A missing alpha property must count as 1 here. `GetFloat` would return 0 and make the
    // material invisible. For example, a colour with alpha 0.5 and an alpha property of 0.5 give
    // 0.25.
    return color.WithAlpha(color.a * Get(floats, alphaProperty, 1.0f));
}

void Material::Describe(Fields<Material>& fields) {
    fields.Add("floats", &Material::floats)
        .Add("colors", &Material::colors)
        .Add("vectors", &Material::vectors)
        .Add("textures", &Material::textures)
        .Add("keywords", &Material::keywords);
}

} // namespace Engine

#pragma once

#include "engine/math/color.h"
#include "engine/render/texture.h"
#include "runtime/dictionary.h"
#include "runtime/hash_set.h"

namespace Engine {

/// Named properties of a surface. Drawing honours those named below; the others are only kept.
class Material : public Asset {
public:
    static constexpr const char* colorProperty = "_Color";
    static constexpr const char* alphaProperty = "_Alpha";
    static constexpr const char* grayscaleProperty = "_GrayscaleAmount";
    static constexpr const char* mainTextureProperty = "_MainTex";
    /// A renderer is cut to this rectangle, given by two corners in the world, while the keyword is on.
    static constexpr const char* clipRectProperty = "_ClipRect";
    static constexpr const char* clipKeyword = "UI_CLIP_RECT";
    /// Counts for a renderer in place of `SceneTint`.
    static constexpr const char* sceneTintProperty = "_GlobalHighlightColor";

    /// Multiplies every renderer in the world, but no canvas. White at first.
    static Color SceneTint();
    static void SetSceneTint(Color value);

    Ref<Material> Clone() const;
    /// A copy in which the properties of `other` have replaced its own.
    Ref<Material> WithOverrides(const Material& other) const;

    bool HasProperty(const std::string& property) const;

    /// A property that was never set reads as 0, white or null.
    float GetFloat(const std::string& property) const;
    Color GetColor(const std::string& property = colorProperty) const;
    Vector4 GetVector(const std::string& property) const;
    Ref<Texture> GetTexture(const std::string& property = mainTextureProperty) const;
    Vector2 GetTextureOffset(const std::string& property = mainTextureProperty) const;

    void SetFloat(const std::string& property, float value);
    void SetColor(const std::string& property, Color value);
    void RemoveColor(const std::string& property);
    void SetVector(const std::string& property, Vector4 value);
    void SetTextureOffset(const std::string& property, Vector2 value);

    bool IsKeywordEnabled(const std::string& keyword) const { return keywords.Contains(keyword); }
    void SetKeyword(const std::string& keyword, bool enabled);

    /// Its colour with its alpha.
    Color Tint() const;

    static void Describe(Fields<Material>& fields);

private:
    Dictionary<std::string, float> floats;
    Dictionary<std::string, Color> colors;
    Dictionary<std::string, Vector4> vectors;
    Dictionary<std::string, Ref<Texture>> textures;
    Dictionary<std::string, Vector2> textureOffsets;
    HashSet<std::string> keywords;
};

} // namespace Engine

#pragma once

#include "engine/math/color.h"
#include "engine/render/texture.h"
#include "runtime/dictionary.h"
#include "runtime/hash_set.h"

namespace Engine {

/// A set of named properties that say how a surface looks. Only the properties for which there is a constant here
/// affect the drawing.
class Material : public Asset {
public:
    static constexpr const char* colorProperty = "_Color";
    static constexpr const char* alphaProperty = "_Alpha";
    static constexpr const char* grayscaleProperty = "_GrayscaleAmount";
    static constexpr const char* mainTextureProperty = "_MainTex";
    /// The property with the rectangle to which renderers are clipped while `clipKeyword` is enabled. It contains the
    /// lowest x, the lowest y, the highest x and the highest y, in world coordinates.
    static constexpr const char* clipRectProperty = "_ClipRect";
    static constexpr const char* clipKeyword = "UI_CLIP_RECT";
    /// The property with the colour that replaces `SceneTint` for the renderers of the material.
    static constexpr const char* sceneTintProperty = "_GlobalHighlightColor";

    /// The colour by which the renderers in the world are multiplied. It doesn't affect canvases. The default is white.
    static Color SceneTint();
    static void SetSceneTint(Color value);

    Ref<Material> Clone() const;
    /// Returns a copy of this material, to which the properties of `other` are added. They replace properties with the
    /// same name. The keywords of `other` are ignored.
    Ref<Material> WithOverrides(const Material& other) const;

    bool HasProperty(const std::string& property) const;

    /// This and the next four functions return 0, white or null if the property isn't set.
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

    /// Returns the colour of the material. Its alpha is multiplied by the property `alphaProperty`.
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

#pragma once

#include "engine/canvas/graphic.h"
#include "engine/layout/alignment.h"
#include "engine/layout/layout_interfaces.h"
#include "engine/text/text_layout.h"
#include "runtime/event.h"

namespace Engine {

/// A label, which draws colour emoji too. Only as rich text does it read the tags that `Markup` lists.
class Text : public Graphic, public ILayoutElement {
public:
    const std::string& GetText() const { return text; }
    virtual void SetText(std::string value);
    bool IsRichText() const { return richText; }
    void SetRichText(bool value);

    FontStyle GetFontStyle() const { return fontStyle; }
    void SetFontStyle(FontStyle value);
    float FontSize() const { return fontSize; }
    /// Above 0, a text that does not fit its rectangle shrinks, at most to this size.
    void SetMinFontSize(float value);

    Alignment GetAlignment() const { return alignment; }
    void SetAlignment(Alignment value);
    void SetWraps(bool value);
    void SetOverflow(TextOverflow value);

    /// Only so many characters are drawn, each where it stands in the whole text.
    void SetMaxVisibleCharacters(int value) { ChangeMesh(maxVisibleCharacters, value); }

    /// Its lines, characters and links in its rectangle as that is now. Valid until the label next changes.
    const TextLayout& Layout() const;
    /// What it lays out with, before any shrinking.
    TextLayoutSettings LayoutSettings() const;
    /// Another text in its font.
    Ref<ShapedText> Shape(std::string_view other) const;
    std::optional<TextLink> LinkAt(Vector2 screenPoint, const Handle<Camera>& camera) const;

    /// Without wrapping.
    float PreferredWidth() const { return PreferredWidthOf(*Shaped()); }
    float PreferredWidthOf(const ShapedText& shapedText) const;
    /// At the width that it has now.
    float PreferredHeight() const;
    LayoutSizes Measure(int axis) override;

    static void Describe(Fields<Text>& fields);

    /// Raised whenever its mesh is filled, just before it is drawn.
    Event<> onPreRender;

protected:
    void FillMesh(MeshBuilder& mesh) override;

private:
    const Ref<ShapedText>& Shaped() const;
    void Reshape();

    std::string text;
    bool richText = false;
    /// Of a `FontFamily`.
    std::string fontName{FontFamily::defaultName};
    FontStyle fontStyle = FontStyle::Normal;
    float fontSize = 28;
    float minFontSize = 0;
    Alignment alignment = Alignment::Left;
    bool wraps = true;
    TextOverflow overflow = TextOverflow::Overflow;
    int maxVisibleCharacters = INT32_MAX;

    mutable Ref<ShapedText> shaped;
    mutable std::optional<TextLayout> layout;
    /// What `layout` was asked for with.
    mutable TextLayoutSettings layoutSettings;
};

} // namespace Engine

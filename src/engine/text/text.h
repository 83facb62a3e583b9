#pragma once

#include "engine/canvas/graphic.h"
#include "engine/layout/alignment.h"
#include "engine/layout/layout_interfaces.h"
#include "engine/text/text_layout.h"
#include "runtime/event.h"

namespace Engine {

/// A label, which can also contain emoji. If rich text is enabled, the label interprets the tags that are listed at
/// `Markup`.
class Text : public Graphic, public ILayoutElement {
public:
    const std::string& GetText() const { return text; }
    virtual void SetText(std::string value);
    bool IsRichText() const { return richText; }
    void SetRichText(bool value);

    FontStyle GetFontStyle() const { return fontStyle; }
    void SetFontStyle(FontStyle value);
    float FontSize() const { return fontSize; }
    /// Sets the smallest font size to which the text may shrink if it doesn't fit into the label's rectangle. At 0, the
    /// text never shrinks.
    void SetMinFontSize(float value);

    Alignment GetAlignment() const { return alignment; }
    void SetAlignment(Alignment value);
    void SetWraps(bool value);
    void SetOverflow(TextOverflow value);

    /// Limits how many UTF-16 units are drawn, not counting tags. Their positions are the same as in the whole text.
    void SetMaxVisibleCharacters(int value) { ChangeMesh(maxVisibleCharacters, value); }

    /// Returns the positions of the lines, characters and links in the label's current rectangle. The reference is
    /// valid until the label changes.
    const TextLayout& Layout() const;
    /// Returns the settings for the layout. Their font size is the one that was set, even if the text is shrunk to fit.
    TextLayoutSettings LayoutSettings() const;
    /// Converts another text to glyphs in the font of this label.
    Ref<ShapedText> Shape(std::string_view other) const;
    std::optional<TextLink> LinkAt(Vector2 screenPoint, const Handle<Camera>& camera) const;

    /// Returns the width that the text has without wrapping.
    float PreferredWidth() const { return PreferredWidthOf(*Shaped()); }
    float PreferredWidthOf(const ShapedText& shapedText) const;
    /// Returns the height that the text has at the label's current width.
    float PreferredHeight() const;
    LayoutSizes Measure(int axis) override;

    static void Describe(Fields<Text>& fields);

    /// Raised whenever the label's mesh was rebuilt, before it is drawn.
    Event<> onPreRender;

protected:
    void FillMesh(MeshBuilder& mesh) override;

private:
    const Ref<ShapedText>& Shaped() const;
    void Reshape();

    std::string text;
    bool richText = false;
    /// The name of a `FontFamily`.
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
    /// The settings for which `layout` was made.
    mutable TextLayoutSettings layoutSettings;
};

} // namespace Engine

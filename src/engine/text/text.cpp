/*
 * Keeps a label's text in two cached stages. The glyphs depend on the text, the font and the rich
 * text flag, and the layout also depends on the rectangle and the size settings. Setters drop what
 * they make stale, and `Shaped()` and `Layout()` rebuild it on the next request.
 */
#include "engine/text/text.h"

#include "engine/text/text_mesh.h"
#include "runtime/fields.h"

namespace Engine {

void Text::SetText(std::string value) {
    if (ChangeMesh(text, std::move(value)))
        Reshape();
}

void Text::SetRichText(bool value) {
    if (ChangeMesh(richText, value))
        Reshape();
}

void Text::SetFontStyle(FontStyle value) {
    if (ChangeMesh(fontStyle, value))
        Reshape();
}

// The minimum isn't part of `TextLayoutSettings`, so `Layout()` can't notice its change by
// comparison. The layout must be dropped here.
void Text::SetMinFontSize(float value) {
    if (ChangeMesh(minFontSize, value))
        layout.reset();
}

void Text::SetAlignment(Alignment value) {
    ChangeMesh(alignment, value);
}

// Wrapping changes the preferred height. Alignment and overflow don't affect measuring, so their
// setters need no `SetLayoutDirty()`.
void Text::SetWraps(bool value) {
    if (ChangeMesh(wraps, value))
        SetLayoutDirty();
}

void Text::SetOverflow(TextOverflow value) {
    ChangeMesh(overflow, value);
}

const TextLayout& Text::Layout() const {
    TextLayoutSettings settings = LayoutSettings();
    if (!layout || settings != layoutSettings) {
        // Stored before the font size is reduced. If 28 shrinks to 20, 28 is kept; storing 20
        // would make the comparison fail and rebuild the layout on each call.
        layoutSettings = settings;
        if (minFontSize > 0)
            settings.fontSize = TextLayout::FitFontSize(*Shaped(), settings, minFontSize);
        layout.emplace(Shaped(), settings);
    }
    return *layout;
}

TextLayoutSettings Text::LayoutSettings() const {
    // The vertical fraction is flipped because the layout counts from the bottom: 0 becomes 1, the
    // top edge.
    return {.bounds = LocalRect(),
            .fontSize = fontSize,
            .alignment = {AlignmentAlong(alignment, 0), 1 - AlignmentAlong(alignment, 1)},
            .wraps = wraps,
            .overflow = overflow};
}

Ref<ShapedText> Text::Shape(std::string_view other) const {
    return ShapedText::Of(other, FontFamily::Find(fontName), fontStyle, richText);
}

std::optional<TextLink> Text::LinkAt(Vector2 screenPoint, const Handle<Camera>& camera) const {
    const std::optional<Vector2> point = GetRectTransform().ScreenPointToLocal(screenPoint, camera);
    return point ? Layout().LinkAt(*point) : std::nullopt;
}

float Text::PreferredWidthOf(const ShapedText& shapedText) const {
    return TextLayout::Measure(shapedText, {.fontSize = fontSize, .wraps = false}).x;
}

// Uses the unshrunk font size, and depends on the current width if the text wraps.
float Text::PreferredHeight() const {
    return TextLayout::Measure(*Shaped(), LayoutSettings()).y;
}

LayoutSizes Text::Measure(int axis) {
    return {.min = 0, .preferred = axis == 0 ? PreferredWidth() : PreferredHeight()};
}

void Text::FillMesh(MeshBuilder& mesh) {
    AddTextToMesh(mesh, Layout(), {GetColor(), CanvasPixelsPerUnit(), maxVisibleCharacters});
    onPreRender.InvokeAndLogErrors();
}

const Ref<ShapedText>& Text::Shaped() const {
    if (!shaped)
        shaped = Shape(text);
    return shaped;
}

void Text::Reshape() {
    shaped = nullptr;
    layout.reset();
    SetLayoutDirty();
}

// Fields are read straight into the members, bypassing the setters, so `Reshape` must drop both
// caches afterwards.
void Text::Describe(Fields<Text>& fields) {
    fields.Inherit<Graphic>()
        .Add("text", &Text::text)
        .Add("richText", &Text::richText)
        .Add("font", &Text::fontName)
        .Add("fontStyle", &Text::fontStyle)
        .Add("fontSize", &Text::fontSize)
        .Add("minFontSize", &Text::minFontSize)
        .Add("align", &Text::alignment)
        .Add("wrap", &Text::wraps)
        .Add("overflow", &Text::overflow)
        .AfterRead(&Text::Reshape);
}

} // namespace Engine

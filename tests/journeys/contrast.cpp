#include "tests/journeys/contrast.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_content.h"
#include "engine/controls/selectable.h"
#include "engine/text/text.h"
#include "engine/window/screenshot.h"

#include <algorithm>
#include <cmath>

namespace Pellory {
namespace {

/// Returns the colour in which the test draws the text with this index, so that it can find the text's pixels in a
/// screenshot. Red and green encode the index. Blue is a check: if it doesn't fit the index, the pixel is at the edge
/// of a letter, and mixed with the background.
Color32 MarkOf(size_t index) {
    return {static_cast<uint8_t>(index % 16 * 12), static_cast<uint8_t>(index / 16 * 12),
            static_cast<uint8_t>(index * 37)};
}

struct SeenText {
    Color ShownColor() const { return color * tint; }

    Handle<Text> label;
    Color color = label->GetColor();
    Color tint = label->Tint();
    /// The colours of the background behind each pixel of the text's letters.
    std::vector<Color> grounds = {};
};

/// Whether players should be able to read this text. They needn't read a text on a disabled control, or one in a
/// translucent group, for example because it is fading in.
bool IsToBeRead(const CanvasItem& item, const Text& label) {
    const Handle<Selectable> control = label.GetComponentInParent<Selectable>();
    return item.alpha == 1 && label.Alpha() * label.Tint().a > 0 && (!control || control->IsUsable());
}

std::vector<SeenText> SeenTexts() {
    Canvas::UpdateLayouts();
    std::vector<SeenText> texts;
    for (const CanvasContent::ItemList& itemList : CanvasContent::ItemLists()) {
        for (const CanvasItem& item : itemList->items) {
            if (const Handle<Text> label = item.graphic.As<Text>(); label && IsToBeRead(item, *label))
                texts.push_back({label});
        }
    }
    return texts;
}

float Luminance(Color color) {
    const auto linear = [](float part) {
        return part <= 0.04045f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b);
}

float Ratio(Color text, Color ground) {
    const auto [darker, lighter] = std::minmax({Luminance(Color::Lerp(ground, text, text.a)), Luminance(ground)});
    return (lighter + 0.05f) / (darker + 0.05f);
}

} // namespace

std::vector<Contrast> Contrast::Measure() {
    std::vector<SeenText> texts = SeenTexts();
    // Each text gets a colour of its own. So the screenshot shows which pixels belong to its letters.
    for (size_t i = 0; i < texts.size(); ++i) {
        texts[i].label->SetTint(Color::White());
        texts[i].label->SetColor(MarkOf(i).ToColor());
    }
    const Bitmap marked = Screenshot::Capture();
    for (const SeenText& text : texts)
        text.label->SetColor(Color::Clear());
    const Bitmap ground = Screenshot::Capture();
    for (const SeenText& text : texts) {
        text.label->SetColor(text.color);
        text.label->SetTint(text.tint);
    }

    for (size_t pixel = 0; pixel < ground.pixels.size(); ++pixel) {
        const Color32 mark = marked.pixels[pixel];
        const size_t index = mark.r / 12 + mark.g / 12 * 16;
        if (mark != ground.pixels[pixel] && index < texts.size() && mark == MarkOf(index))
            texts[index].grounds.push_back(ground.pixels[pixel].ToColor());
    }

    std::vector<Contrast> contrasts;
    for (const SeenText& text : texts) {
        // Skips a text if fewer than ten pixels were found for it. So few pixels may have the text's colour by chance.
        if (text.grounds.size() < 10)
            continue;
        std::vector<float> ratios;
        for (const Color color : text.grounds)
            ratios.push_back(Ratio(text.ShownColor(), color));
        // Uses the contrast that 90 % of the text's pixels reach. The other pixels may lie on an edge in the
        // background, where the text is still legible.
        const auto tenth = ratios.begin() + std::ssize(ratios) / 10;
        std::ranges::nth_element(ratios, tenth);
        contrasts.push_back({text.label->GetText(), text.label->FontSize(), *tenth});
    }
    return contrasts;
}

} // namespace Pellory

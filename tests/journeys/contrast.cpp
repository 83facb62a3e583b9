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

/// The blue tells it from the edge of a letter, where its colour mixes with the ground.
Color32 MarkOf(size_t index) {
    return {static_cast<uint8_t>(index % 16 * 12), static_cast<uint8_t>(index / 16 * 12),
            static_cast<uint8_t>(index * 37)};
}

struct SeenText {
    Color ShownColor() const { return color * tint; }

    Handle<Text> label;
    Color color = label->GetColor();
    Color tint = label->Tint();
    /// Of each pixel of its letters.
    std::vector<Color> grounds = {};
};

/// Neither comes nor goes just now, nor stands on a control that is disabled.
bool IsToBeRead(const CanvasItem& item, const Text& label) {
    const Handle<Selectable> control = label.GetComponentInParent<Selectable>();
    return item.alpha == 1 && label.Alpha() * label.Tint().a > 0 && (!control || control->IsUsable());
}

std::vector<SeenText> SeenTexts() {
    Canvas::ForceUpdate();
    std::vector<SeenText> texts;
    for (const CanvasContent::Sheet& sheet : CanvasContent::Sheets()) {
        for (const CanvasItem& item : sheet->items) {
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
    // Each in a colour of its own shows where its letters can be seen.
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
        // A few pixels are chance.
        if (text.grounds.size() < 10)
            continue;
        std::vector<float> ratios;
        for (const Color color : text.grounds)
            ratios.push_back(Ratio(text.ShownColor(), color));
        // An edge that a letter crosses does not make it illegible.
        const auto tenth = ratios.begin() + std::ssize(ratios) / 10;
        std::ranges::nth_element(ratios, tenth);
        contrasts.push_back({text.label->GetText(), text.label->FontSize(), *tenth});
    }
    return contrasts;
}

} // namespace Pellory

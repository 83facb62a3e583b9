#include "engine/text/input_caret.h"
#include "engine/text/input_field.h"
#include "engine/text/text.h"
#include "runtime/unicode.h"

namespace Engine {

std::u16string InputField::WholeShownText() const {
    std::u16string units = editor.Units();
    units.insert(editor.Caret(), composition);
    return masked ? std::u16string(units.size(), asteriskChar) : units;
}

TextLayout InputField::LayOutWholeText() const {
    return {label->Shape(FromUtf16(WholeShownText())), label->LayoutSettings()};
}

void InputField::UpdateLabel() {
    if (!IsCreated() || IsDestroyed())
        return;
    const std::u16string wholeText = WholeShownText();
    if (placeholder)
        placeholder->SetEnabled(wholeText.empty());
    if (!label)
        return;
    // The label must not shrink or cut the text, because the field itself chooses the part to show.
    label->SetRichText(false);
    label->SetWraps(IsMultiLine());
    label->SetOverflow(TextOverflow::Overflow);
    label->SetMinFontSize(0);

    labelSizeAtLastUpdate = label->LocalRect().Size();
    visibleRange.ScrollToCaret(LayOutWholeText(), isFocused ? CaretInWholeText() : 0);
    label->SetText(FromUtf16(wholeText.substr(visibleRange.start, visibleRange.end - visibleRange.start)));
    blinkStart = Time::UnscaledTime();
    UpdateCaret();
    OnLabelUpdated();
}

void InputField::UpdateCaret() {
    if (!isFocused || !label) {
        if (caret)
            caret->SetBoxes({});
        return;
    }
    if (!caret)
        caret = InputCaret::Create(Name() + " Input Caret", label->Node());
    caret->CopyPlacementOf(label->GetRectTransform());

    const TextLayout& layout = label->Layout();
    const auto labelIndexOf = [&](int position) { return ToLabelIndex(position - visibleRange.start); };
    if (editor.HasSelection() && composition.empty()) {
        // The caret's object draws the selection instead of the caret.
        caret->SetColor(selectionColor);
        caret->SetBoxes(layout.BoxesOf(labelIndexOf(editor.SelectionStart()), labelIndexOf(editor.SelectionEnd())));
        return;
    }
    Rect bar = layout.CaretBox(labelIndexOf(CaretInWholeText()));
    bar.width = std::max(caretWidth, 1 / label->CanvasPixelsPerUnit());
    // Spaces in wrapped text can extend beyond the label. The caret then stays at the label's edge.
    bar.x = std::min(bar.x, label->LocalRect().XMax());
    const bool isLit = std::fmod((Time::UnscaledTime() - blinkStart) * caretBlinkRate, 1) < 0.5;
    caret->SetColor(caretColor.value_or(label->GetColor()));
    caret->SetBoxes(isLit ? std::vector{bar} : std::vector<Rect>());
}

} // namespace Engine

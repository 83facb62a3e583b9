#include "ui/text/emoji_text.h"

#include "engine/canvas/image.h"
#include "engine/render/material.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "ui/text/emoji_data.h"

namespace Nuvo {

void EmojiText::SetText(std::string value) {
    if (value == rawText)
        return;
    rawText = std::move(value);
    display = EmojiUtility::ParseForStandardText(rawText);
    Text::SetText(display.text);
    // Requests that the images are placed again. `Text::SetText` doesn't do so if only an emoji has changed, because
    // the display text is then still the same.
    needsPlacement = true;
}

void EmojiText::SetVerticesDirty() {
    Text::SetVerticesDirty();
    needsPlacement = true;
}

void EmojiText::OnDisable() {
    HideImagesFrom(0);
    needsPlacement = true;
    Text::OnDisable();
}

void EmojiText::OnLateUpdate() {
    if (!needsPlacement)
        return;
    needsPlacement = false;
    const int placedCount = PlaceEmojis();
    HideImagesFrom(placedCount);
    onLayoutComplete.Invoke(&GetRectTransform());
}

int EmojiText::PlaceEmojis() {
    int placedCount = 0;
    for (const auto& [pos, emoji] : display.emojis) {
        // The layout has fewer characters than the text if the label has cut the text off.
        if (pos >= Layout().CharacterCount()) {
            if (!Layout().IsTruncated())
                Logging::LogError("EmojiText: Error displaying string \"{0}\".", rawText);
            break;
        }
        const Vector2 center = Layout().CharacterBox(pos).Center();
        Image& image = ImageAt(placedCount++);
        image.SetSprite(EmojiData::GetSprite(emoji));
        image.GetRectTransform().SetSizeDelta(Vector2::One() * Layout().FontSizeAt(pos));
        image.Node().SetPosition(Node().TransformPoint(Vector3::FromXY(center)));
        image.Node().SetActive(true);
    }
    return placedCount;
}

Image& EmojiText::ImageAt(int index) {
    SceneNode& parent = ImageParent();
    // The images are requested in order, so at most one is missing.
    if (index == parent.ChildCount()) {
        const Handle<Image> image = RectTransform::Create("emoji", &parent)->Node().AddComponent<Image>();
        image->Node().SetLayer(Node().Layer());
        image->SetMaterial(emojiMaterial);
        image->SetRaycastTarget(false);
        image->GetRectTransform().SetAnchors(/*min=*/{}, /*max=*/{});
    }
    // A node from the XML may have no image yet.
    return *parent.Child(index).GetOrAddComponent<Image>();
}

void EmojiText::HideImagesFrom(int index) {
    for (; index < ImageParent().ChildCount(); ++index)
        ImageParent().Child(index).SetActive(false);
}

void EmojiText::Describe(Fields<EmojiText>& fields) {
    fields.Inherit<Text>()
        .Property("text", &EmojiText::RawText, &EmojiText::SetText)
        .Add("emojiTransform", &EmojiText::emojiTransform)
        .Add("emojiMaterial", &EmojiText::emojiMaterial)
        .Add("onLayoutComplete", &EmojiText::onLayoutComplete);
}

} // namespace Nuvo

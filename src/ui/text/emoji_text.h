#pragma once

#include "engine/scene/scene_event.h"
#include "engine/text/text.h"
#include "ui/text/emoji_utility.h"

namespace Engine {
class Image;
}

namespace Nuvo {

/// A label that shows emoji as images. `SetText` takes the raw text. `GetText` returns the display text, which has a
/// placeholder for each image.
class EmojiText final : public Text {
public:
    void SetText(std::string value) override;
    const std::string& RawText() const { return rawText; }
    const DisplayText& Display() const { return display; }

    void SetVerticesDirty() override;

    static void Describe(Fields<EmojiText>& fields);

    /// Raised when the text has been arranged and the images have been placed.
    SceneEvent<Handle<RectTransform>> onLayoutComplete{this};

protected:
    void OnDisable() override;

private:
    void OnLateUpdate() override;

    /// Places the images of the emoji, and returns how many are visible.
    int PlaceEmojis();
    Image& ImageAt(int index);
    void HideImagesFrom(int index);
    SceneNode& ImageParent() const { return emojiTransform ? emojiTransform->Node() : Node(); }

    /// The parent of the images. It must not have any other children. Null stands for the label's own node.
    Handle<RectTransform> emojiTransform;
    Ref<Material> emojiMaterial;
    std::string rawText;
    DisplayText display;
    bool needsPlacement = true;
};

} // namespace Nuvo

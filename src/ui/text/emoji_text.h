#pragma once

#include "engine/scene/scene_event.h"
#include "engine/text/text.h"
#include "ui/text/emoji_utility.h"

namespace Engine {
class Image;
}

namespace Nuvo {

/// A plain label that shows each emoji as an image over a placeholder. It is given the raw text,
/// and `GetText` answers the display text.
class EmojiText final : public Text {
public:
    void SetText(std::string value) override;
    const std::string& RawText() const { return rawText; }
    const DisplayText& Display() const { return display; }

    void SetVerticesDirty() override;

    static void Describe(Fields<EmojiText>& fields);

    /// After the text and its images have found their places.
    SceneEvent<Handle<RectTransform>> onLayoutComplete{this};

protected:
    void OnDisable() override;

private:
    void OnLateUpdate() override;

    /// Returns how many found a place.
    int PlaceEmojis();
    Image& ImageAt(int index);
    void HideImagesFrom(int index);
    SceneNode& ImageParent() const { return emojiTransform ? emojiTransform->Node() : Node(); }

    /// Holds the images, which are reused, and nothing else. Without one, the label's own node does.
    Handle<RectTransform> emojiTransform;
    Ref<Material> emojiMaterial;
    std::string rawText;
    DisplayText display;
    bool needsPlacement = true;
};

} // namespace Nuvo

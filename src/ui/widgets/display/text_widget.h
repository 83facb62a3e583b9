#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Text;
}

namespace Nuvo {

/// Shows one value from the widget data as text. Updates the text only while the widget is enabled.
class AbstractTextWidget : public Widget {
public:
    virtual void SetText(const std::string& text) = 0;

    static void Describe(Fields<AbstractTextWidget>& fields);

    WidgetDataKey textDataKey;
    bool skipLoggingOnMissingData = false;
    /// Invoked with the old and the new text after each update, even if they are the same.
    SceneEvent<std::string, std::string> onTextUpdate{this};

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void UpdateText();

    std::string oldTextString;
};

class PlainTextWidget : public AbstractTextWidget {
public:
    const Handle<Text>& TextComponent() const { return textComponent; }
    void SetText(const std::string& text) override;

    static void Describe(Fields<PlainTextWidget>& fields);
    static void Wire(PlainTextWidget& widget);

private:
    Handle<Text> textComponent;
};

} // namespace Nuvo

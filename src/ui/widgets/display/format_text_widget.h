#pragma once

#include "foundation/localization/localized_string.h"
#include "ui/widgets/widget.h"

namespace Engine {
class Text;
}

namespace Nuvo {

/// Shows several values in one text with a format such as "{0} / {1}". Updates the text only while the widget is
/// enabled.
class AbstractFormatTextWidget : public Widget {
public:
    virtual void SetText(const std::string& text) = 0;

    static void Describe(Fields<AbstractFormatTextWidget>& fields);

    std::vector<WidgetDataKey> textDataKeys;
    LocalizedString outputText;
    bool skipLoggingOnMissingData = false;
    /// Invoked with the old and the new text when the text has changed.
    SceneEvent<std::string, std::string> onTextUpdate{this};

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    bool HasAllKeys() const;
    void UpdateText();

    std::optional<std::string> shownText;
};

class FormatPlainTextWidget : public AbstractFormatTextWidget {
public:
    const Handle<Text>& TextComponent() const { return textComponent; }
    void SetText(const std::string& text) override;

    static void Describe(Fields<FormatPlainTextWidget>& fields);
    static void Wire(FormatPlainTextWidget& widget);

private:
    Handle<Text> textComponent;
};

} // namespace Nuvo

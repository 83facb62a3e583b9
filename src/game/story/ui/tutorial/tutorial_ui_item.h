#pragma once

#include "ui/widgets/widget.h"

namespace Pellory {

/// Gives a name to an element of a view, so that the tutorial can highlight the element.
class TutorialUIItem : public Component {
public:
    const std::string& TutorialItemName() const { return tutorialItemName; }
    /// Changes the name. Does nothing if the tutorial isn't running.
    void SetTutorialItemName(const std::string& name);
    /// Whether the element is active and belongs to a view.
    bool CanBeHighlighted() const;

    static void Describe(Fields<TutorialUIItem>& fields);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    std::string tutorialItemName;
};

/// Sets the name of a `TutorialUIItem` from the widget data.
class TutorialUIItemWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<TutorialUIItemWidget>& fields);
    static void Wire(TutorialUIItemWidget& widget);

private:
    void UpdateName();

    WidgetDataKey tutorialItemNameDataKey;
    Handle<TutorialUIItem> tutorialUIItem;
};

} // namespace Pellory

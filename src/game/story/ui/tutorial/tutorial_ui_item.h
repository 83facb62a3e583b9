#pragma once

#include "ui/widgets/widget.h"

namespace Pellory {

/// Names an element of a view, so that the tutorial can highlight it.
class TutorialUIItem : public Component {
public:
    const std::string& TutorialItemName() const { return tutorialItemName; }
    /// Only the running tutorial takes a name.
    void SetTutorialItemName(const std::string& name);
    /// Whether it can be seen, and is in a view.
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

/// Takes the name of its `TutorialUIItem` from the data.
class TutorialUIItemWidget : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<TutorialUIItemWidget>& fields);
    static void Wire(TutorialUIItemWidget& widget);

private:
    void UpdateName();

    WidgetDataKey tutorialItemNameDataKey;
    Handle<TutorialUIItem> tutorialUIItem;
};

} // namespace Pellory

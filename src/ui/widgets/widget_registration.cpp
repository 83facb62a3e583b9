/*
 * Tells the type registry which widgets, controls and populators exist, which `Wire` functions set
 * up their references, and which of their methods data files can call by name.
 * `RegisterWidgetTypes` is the entry point and passes the same registry to one helper for each
 * group of types. A type with its own `Wire` goes through `AddWired`, while a type that has none,
 * or only inherits one, is added with a plain `Add`. Functions of a base class are registered
 * once, with a pointer that names the base class.
 */
#include "ui/widgets/widget_registration.h"

#include "engine/data/type_registry.h"
#include "engine/render/sprite.h"
#include "ui/controls/actionable_button.h"
#include "ui/controls/custom_slider_button.h"
#include "ui/controls/custom_slider_view.h"
#include "ui/controls/input_field_submit_only.h"
#include "ui/controls/multi_tint_toggle.h"
#include "ui/widgets/child_widget_populator.h"
#include "ui/widgets/collections/enhanced_grid_cell_widget.h"
#include "ui/widgets/collections/enhanced_grid_row.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"
#include "ui/widgets/collections/list_widget.h"
#include "ui/widgets/collections/prefab_widget.h"
#include "ui/widgets/collections/tab_group_widget.h"
#include "ui/widgets/collections/widget_data_sorter.h"
#include "ui/widgets/collections/widget_data_sorter_config.h"
#include "ui/widgets/display/animated_image_progress_widget.h"
#include "ui/widgets/display/canvas_group_widget.h"
#include "ui/widgets/display/color_widgets.h"
#include "ui/widgets/display/complex_enable_widget.h"
#include "ui/widgets/display/conditional_image_widget.h"
#include "ui/widgets/display/format_text_widget.h"
#include "ui/widgets/display/horizontal_flip_widget.h"
#include "ui/widgets/display/image_progress_widget.h"
#include "ui/widgets/display/image_widget.h"
#include "ui/widgets/display/image_widget_fade_animation.h"
#include "ui/widgets/display/interface_particle_widget.h"
#include "ui/widgets/display/material_swap_widget.h"
#include "ui/widgets/display/percent_layout_element_widget.h"
#include "ui/widgets/display/progress_widget.h"
#include "ui/widgets/display/segmented_progress_widget.h"
#include "ui/widgets/display/sprite_widget.h"
#include "ui/widgets/display/text_widget.h"
#include "ui/widgets/display/transition_widget.h"
#include "ui/widgets/display/visibility_widget.h"
#include "ui/widgets/input/actionable_button_widget.h"
#include "ui/widgets/input/callback_widget.h"
#include "ui/widgets/input/input_widget.h"
#include "ui/widgets/input/long_press_button_widget.h"
#include "ui/widgets/input/pellory_long_press_button_widget.h"
#include "ui/widgets/input/slider_widget.h"
#include "ui/widgets/input/toggle_widget.h"
#include "ui/widgets/on_enable_widget_populator.h"
#include "ui/widgets/text/cross_fading_texts_widget.h"
#include "ui/widgets/text/formatted_number_widget.h"
#include "ui/widgets/text/rich_text_widgets.h"
#include "ui/widgets/text/text_widget_animation.h"
#include "ui/widgets/widget_settings.h"

namespace Nuvo {
namespace {

/// Registers types that have their own `Wire` function.
template <class... Types>
void AddWired(TypeRegistry& registry) {
    (registry.Add<Types>().template Wire<Types>(&Types::Wire), ...);
}

void RegisterControls(TypeRegistry& registry) {
    registry.Add<ActionableButton>().Add<MultiTintToggle>().Add<InputFieldSubmitOnly>().Add<CustomSliderButton>();
    // The strings are the names that data files use. A C++ function can be renamed without
    // changing its string, but changing the string breaks the files that contain the old one.
    registry.Add<CustomSliderView>()
        .Method("OnIncreaseButtonClicked", &CustomSliderView::OnIncreaseButtonClicked)
        .Method("OnDecreaseButtonClicked", &CustomSliderView::OnDecreaseButtonClicked);
}

// `Wire` applies to the class that has the function, and to all its subclasses, wherever they are added.
void RegisterDisplayWidgets(TypeRegistry& registry) {
    AddWired<PlainTextWidget, FormatPlainTextWidget, ImageWidget, ConditionalImageWidget, SpriteWidget>(registry);
    AddWired<ImageProgressWidget, SegmentedProgressWidget>(registry);
    AddWired<MaterialSwapWidget, CanvasGroupWidget, TransitionWidget>(registry);
    // The pointer decides where `Wire` applies, not the position in the chain. So this call covers
    // the subclasses of `AbstractEnableWidget`, and not just `ComplexEnableWidget`, which is added
    // right before it.
    registry.Add<EnableWidget>().Add<ComplexEnableWidget>().Wire(&AbstractEnableWidget::Wire);
    // A plain `Add` doesn't mean that a type goes without wiring, because it still gets the `Wire`
    // of a base class that has one.
    registry.Add<VisibilityWidget>();
    // Works like the enable widgets above: the shared `Wire` belongs to the abstract class, so
    // `AddWired` isn't used for the two concrete ones.
    registry.Add<ColorWidget>().Add<ColorConditionWidget>().Wire(&AbstractColorWidget::Wire);
    registry.Add<ColorMultipleConditionWidget>().Add<HorizontalFlipWidget>();
}

// `Method` adds a function that data files can connect to an event. `Wire` and `Method` apply to the class that has the
// function, and to its subclasses.
void RegisterGameWidgets(TypeRegistry& registry) {
    AddWired<RichTextStyleWidget, FormattedNumberWidget>(registry);
    registry.Add<RichTextWidget>().Add<RichFormatTextWidget>().Add<RichTextInputWidget>().Add<CrossFadingTextsWidget>();
    // Both `Wire` and `OnTextUpdate` come from `TextWidgetAnimation`, so one registration of each
    // is enough for the count and the matrix animation. Another subclass would only need its own
    // `Add`.
    registry.Add<TextWidgetCountAnimation>()
        .Add<TextWidgetMatrixAnimation>()
        .Wire(&TextWidgetAnimation::Wire)
        .Method("OnTextUpdate", &TextWidgetAnimation::OnTextUpdate);

    AddWired<ProgressWidget, PercentLayoutElementWidget, ImageWidgetFadeAnimation>(registry);
    // `AddWired` returns nothing that a call could be chained to, so methods of the types that it
    // adds are registered in a separate statement. The member pointer tells the registry which
    // class is meant.
    registry.Method("OnSpriteUpdated", &ImageWidgetFadeAnimation::OnSpriteUpdated);
    registry.Add<AnimatedImageProgressWidget>().Add<PelloryLongPressButtonWidget>().Add<InterfaceParticleWidget>();
}

void RegisterInputWidgets(TypeRegistry& registry) {
    AddWired<ButtonWidget, InputWidget, ToggleWidget, SliderWidget>(registry);
    registry.Add<ActionableButtonWidget>().Add<LongPressButtonWidget>().Add<CallbackWidget>();
    // These two names also work on subclasses of `ButtonWidget`, which therefore don't have to
    // register them again.
    registry.Method("OnButtonClick", &ButtonWidget::OnButtonClick).Method("Trigger", &ButtonWidget::Trigger);
    // `AbstractInputWidget` itself isn't added here. Only its function is registered, for the
    // input widgets that derive from it.
    registry.Method("OnInputSubmitted", &AbstractInputWidget::OnInputSubmitted);
}

void RegisterCollectionWidgets(TypeRegistry& registry) {
    // `CollectionWidget` isn't added as a type, but its `Wire` reaches the subclasses that are
    // added later, because the order of `Wire` and `Add` doesn't matter.
    registry.Wire(&CollectionWidget::Wire).Add<WidgetDataSorter>().Add<WidgetDataSorterConfig>();
    AddWired<ListWidget, EnhancedGridWidget, EnhancedGridRow, EnhancedGridCellWidget, TabGroupWidget>(registry);
    registry.Add<PrefabWidget>().Add<TabWidget>().Add<TabPageWidget>();
    registry.Method("OnSelected", &EnhancedGridCellWidget::OnSelected);
    registry.Method("CallMethodForGridRow", &EnhancedGridRow::CallMethodForGridRow);
}

} // namespace

// The order of the helper calls doesn't decide which types a `Wire` reaches. The one of `Widget`
// applies to its subclasses in all of the groups below.
void RegisterWidgetTypes(TypeRegistry& registry) {
    AddWired<WidgetModel, Widget>(registry);
    // `WidgetModel::Wire` looks for a populator on the model's own node. If it finds a
    // `ChildWidgetPopulator` there and uses it, the model also looks for a parent model, even
    // without a `listenPath` or `listenKey`.
    registry.Add<GenericWidgetPopulator>().Add<ChildWidgetPopulator>().Add<OnEnableWidgetPopulator>();
    registry.Add<WidgetSettings>();
    RegisterControls(registry);
    RegisterDisplayWidgets(registry);
    RegisterInputWidgets(registry);
    RegisterCollectionWidgets(registry);
    RegisterGameWidgets(registry);
}

} // namespace Nuvo

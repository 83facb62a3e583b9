/*
 * Adds the widget types to a registry that the caller passes in. `PresentViewWidget` is the only
 * one that also gets a method here. That method is bound to the text "OnPresentView", so renaming
 * it in C++ must leave this text alone for lookups by name to keep working.
 */
#include "game/common/ui/widgets/game_widget_types.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/common/ui/widgets/callback_populator.h"
#include "game/common/ui/widgets/color_asset_container.h"
#include "game/common/ui/widgets/present_view_widget.h"
#include "game/common/ui/widgets/rich_text_links.h"
#include "game/common/ui/widgets/scroll_to_start_grid_widget_populator.h"

namespace Pellory {

void RegisterGameWidgetTypes(TypeRegistry& registry) {
    registry.Add<AvatarWidgetPopulator>().Add<HalfBodyAvatarWidgetPopulator>();
    registry.Add<ScrollToStartGridWidgetPopulator>().Add<CallbackPopulator>().Add<RichTextHtmlLinkInterpreter>();
    registry.Add<PresentViewWidget>().Method("OnPresentView", &PresentViewWidget::OnPresentView);
    registry.Add<ColorAssetContainer>().Add<UIConfiguration>();
}

} // namespace Pellory

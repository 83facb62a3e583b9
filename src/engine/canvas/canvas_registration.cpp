/*
 * Adds the component types of the canvas and layout code to the registry that the caller passes
 * in.
 */
#include "engine/canvas/canvas_registration.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/canvas_scaler.h"
#include "engine/canvas/image.h"
#include "engine/canvas/raw_image.h"
#include "engine/canvas/rect_mask.h"
#include "engine/data/type_registry.h"
#include "engine/layout/aspect_ratio_fitter.h"
#include "engine/layout/content_size_fitter.h"
#include "engine/layout/grid_layout_group.h"
#include "engine/layout/layout_element.h"
#include "engine/layout/linear_layout_group.h"

namespace Engine {

void RegisterCanvasTypes(TypeRegistry& registry) {
    // Calls to `Add` can be chained, so each line holds types that belong together. A new
    // component of this kind needs an entry in this function too.
    registry.Add<RectTransform>().Add<Canvas>().Add<CanvasScaler>().Add<CanvasGroup>().Add<RectMask>();
    registry.Add<Image>().Add<RawImage>();
    registry.Add<HorizontalLayoutGroup>().Add<VerticalLayoutGroup>().Add<GridLayoutGroup>();
    registry.Add<LayoutElement>().Add<ContentSizeFitter>().Add<AspectRatioFitter>();
}

} // namespace Engine

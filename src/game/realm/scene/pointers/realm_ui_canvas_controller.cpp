/*
 * Gives the canvas the shared user interface camera at creation, and lists the handles to the
 * canvas, pools and marker layers by name for the type registered at the end.
 */
#include "game/realm/scene/pointers/realm_ui_canvas_controller.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/data/type_registry.h"
#include "foundation/pools/base_object_pool.h"
#include "game/common/scenes/persistent_reference_singleton.h"
#include "runtime/fields.h"

namespace Pellory {

void RealmUICanvasController::OnCreate() {
    // Runs once, so if the singleton doesn't exist yet, the canvas keeps the camera it had.
    // `canvas` must already be set here.
    if (const PersistentReferenceSingleton* references = PersistentReferenceSingleton::TryInstance())
        canvas->SetWorldCamera(references->uiCamera);
}

void RealmUICanvasController::Describe(Fields<RealmUICanvasController>& fields) {
    using Self = RealmUICanvasController;
    // The names are separate from the members: "minimapPins" stands for
    // `minimapBookmarkObjectPool`. Renaming a member therefore leaves its name here unchanged.
    fields.Add("canvas", &Self::canvas)
        .Add("realmPointers", &Self::realmPointerObjectPool)
        .Add("minimapSites", &Self::minimapSitePointerObjectPool)
        .Add("minimapMarches", &Self::minimapMarchPointerObjectPool)
        .Add("minimapMembers", &Self::minimapGroupMemberPointerObjectPool)
        .Add("minimapPins", &Self::minimapBookmarkObjectPool)
        .Add("zoneLabels", &Self::zoneLabelObjectPool)
        .Add("minimapIndicators", &Self::minimapIndicatorArea)
        .Add("marchLayer", &Self::marchCanvasGroup)
        .Add("zoneLayer", &Self::zoneCanvasGroup)
        .Add("groupLayer", &Self::groupCanvasGroup);
}

// Constructed during static initialization, whose order across source files is unspecified, so the
// lambda shouldn't rely on other registrations.
const Registration realmUiCanvasController([](TypeRegistry& types) { types.Add<RealmUICanvasController>(); });

} // namespace Pellory

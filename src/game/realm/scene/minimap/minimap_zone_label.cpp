/*
 * Writes a zone's name into the text of a pooled marker. `SetLabelText` uses `label` directly, so
 * that field must be assigned before the call.
 */
#include "game/realm/scene/minimap/minimap_zone_label.h"

#include "engine/data/type_registry.h"
#include "engine/text/text.h"
#include "runtime/fields.h"

namespace Pellory {

void MinimapZoneLabel::SetLabelText(const std::string& text) {
    label->SetText(text);
}

void MinimapZoneLabel::Describe(Fields<MinimapZoneLabel>& fields) {
    fields.Inherit<PoolableUIObject>().Add("label", &MinimapZoneLabel::label);
}

const Registration minimapZoneLabel([](TypeRegistry& types) { types.Add<MinimapZoneLabel>(); });

} // namespace Pellory

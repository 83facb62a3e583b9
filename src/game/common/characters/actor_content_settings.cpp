#include "game/common/characters/actor_content_settings.h"

#include "runtime/fields.h"

namespace Pellory {

void ActorContentSettings::Describe(Fields<ActorContentSettings>& fields) {
    fields.Add("animations", &ActorContentSettings::animations).Add("expressions", &ActorContentSettings::expressions);
}

} // namespace Pellory

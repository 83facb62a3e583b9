/*
 * Describes both lists under fixed field names, and registers the type through a namespace-scope
 * constant whose initialiser takes the function that adds it.
 */
#include "game/common/characters/actor_content_settings.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void ActorContentSettings::Describe(Fields<ActorContentSettings>& fields) {
    fields.Add("animations", &ActorContentSettings::animations).Add("expressions", &ActorContentSettings::expressions);
}

const Registration actorContentSettings([](TypeRegistry& types) { types.Add<ActorContentSettings>(); });

} // namespace Pellory

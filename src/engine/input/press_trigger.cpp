#include "engine/input/press_trigger.h"

#include "runtime/fields.h"

namespace Engine {

void PressTrigger::Describe(Fields<PressTrigger>& fields) {
    fields.Add("onPress", &PressTrigger::onPress).Add("onRelease", &PressTrigger::onRelease);
}

} // namespace Engine

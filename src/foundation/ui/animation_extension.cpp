/*
 * Compares the name with each parameter of the animator; an empty name gives false before the
 * parameters are read.
 */
#include "foundation/ui/animation_extension.h"

#include "engine/animation/animator.h"

#include <algorithm>

namespace Nuvo {

bool AnimatorExtension::AnimatorParamExists(const Handle<Animator>& animator, std::string_view name) {
    return animator && !name.empty() && std::ranges::count(animator->Parameters(), name, &AnimatorParameter::name) > 0;
}

} // namespace Nuvo

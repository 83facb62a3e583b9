/*
 * Adds the effect components and some related types to a type registry, and gives some of their
 * methods a name there. Types without a `Method` call are registered without named methods.
 */
#include "ui/effects/effect_registration.h"

#include "engine/data/type_registry.h"
#include "ui/effects/arc_mesh_effect.h"
#include "ui/effects/button_effect_controller.h"
#include "ui/effects/button_mesh_effect.h"
#include "ui/effects/gradient_mesh_effect.h"
#include "ui/effects/particle_animation_hooks.h"
#include "ui/effects/particle_system_wrapper.h"
#include "ui/effects/scrolling_clipped_image.h"
#include "ui/effects/sorting_components.h"
#include "ui/effects/sprite_overlay_mesh_effect.h"
#include "ui/effects/state_machine_behaviours.h"
#include "ui/effects/uv2_mapper.h"

namespace Nuvo {

void RegisterEffectTypes(TypeRegistry& registry) {
    registry.Add<ArcMeshEffect>()
        .Add<GradientMeshEffect>()
        .Add<SpriteOverlayMeshEffect>()
        .Add<ButtonEffectController>();
    // `Method` directly follows the `Add` of the class that its member pointer belongs to. Keep
    // such pairs together when you insert a type.
    registry.Add<ButtonMeshEffect>().Method("SetGrayscale", &ButtonMeshEffect::SetGrayscale);
    registry.Add<UV2Mapper>().Method("SetAnimationSpeed", &UV2Mapper::SetAnimationSpeed);
    registry.Add<ScrollingClippedImageController>().Add<ScrollingClippedImageInstance>();
    registry.Add<ParticleSystemWrapper>();
    // The names are plain strings. If a C++ method is renamed, the compiler demands a new pointer
    // here, but the registered name stays the same until the string is changed too.
    registry.Add<ParticleAnimationHooks>()
        .Method("PlayParticles", &ParticleAnimationHooks::PlayParticles)
        .Method("PauseParticles", &ParticleAnimationHooks::PauseParticles)
        .Method("ClearParticles", &ParticleAnimationHooks::ClearParticles)
        .Method("StopParticles", &ParticleAnimationHooks::StopParticles)
        .Method("EmitParticles", &ParticleAnimationHooks::EmitParticles);
    registry.Add<CanvasSortingLayer>().Add<SetSortOrder>().Add<RuntimeMeshMerger>();
    registry.Add<StateMachineParameterReset>().Add<StateMachineRandomBehaviour>();
}

} // namespace Nuvo

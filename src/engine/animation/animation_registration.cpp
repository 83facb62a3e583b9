/*
 * Adds the types to the registry through chained `Add` calls, without listing methods as callable
 * by name. A new component of this kind needs its own `Add` before data files can use it.
 */
#include "engine/animation/animation_registration.h"

#include "engine/animation/animator.h"
#include "engine/data/type_registry.h"
#include "engine/navigation/path_finder.h"
#include "engine/navigation/path_mover.h"
#include "engine/particles/interface_particles.h"
#include "engine/particles/particle_renderer.h"
#include "engine/particles/particle_system.h"

namespace Engine {

void RegisterAnimationTypes(TypeRegistry& registry) {
    registry.Add<Animator>();
    registry.Add<ParticleSystem>().Add<ParticleRenderer>().Add<InterfaceParticles>();
    registry.Add<Footway>().Add<PathFinder>().Add<PathMover>();
}

} // namespace Engine

#include "engine/sound/sound_registration.h"

#include "engine/data/type_registry.h"
#include "engine/sound/sound_bank.h"

namespace Engine {

void RegisterSoundTypes(TypeRegistry& registry) {
    registry.Add<SoundBank>().FileType(".wav", &SoundClip::Load);
}

} // namespace Engine

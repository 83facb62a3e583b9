/*
 * Registers `SoundBank` as a data type and `SoundClip::Load` as the loader for ".ogg" files.
 */
#include "engine/sound/sound_registration.h"

#include "engine/data/type_registry.h"
#include "engine/sound/sound_bank.h"
#include "engine/sound/sound_clip.h"

namespace Engine {

void RegisterSoundTypes(TypeRegistry& registry) {
    registry.Add<SoundBank>().FileType(".ogg", &SoundClip::Load);
}

} // namespace Engine

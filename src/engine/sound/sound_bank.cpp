/*
 * Binds the names used in data files to the members of banks and their sound events, so a member
 * that isn't listed here keeps its default when a bank is read.
 */
#include "engine/sound/sound_bank.h"

#include "runtime/fields.h"

namespace Engine {

void SoundEvent::Describe(Fields<SoundEvent>& fields) {
    fields.Add("path", &SoundEvent::path)
        .Add("clips", &SoundEvent::clips)
        .Add("parameter", &SoundEvent::parameter)
        .Add("volume", &SoundEvent::volume)
        .Add("loop", &SoundEvent::loop)
        .Add("sustain", &SoundEvent::sustain)
        .Add("tail", &SoundEvent::tail)
        .Add("fadeOut", &SoundEvent::fadeOut);
}

void SoundBank::Describe(Fields<SoundBank>& fields) {
    fields.Add("bus", &SoundBank::bus).Add("events", &SoundBank::events);
}

} // namespace Engine

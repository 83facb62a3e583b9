"""The voices of characters who talk. They sing syllables without meaning, in the keys of the music."""

from dataclasses import dataclass
from random import Random

import numpy

from instruments import RATE
from notation import pitch_of

# The sounds from which syllables are made. Each has three resonances of the mouth in hertz, and how far the mouth is open.
SOUNDS = {
    "a": (730, 1090, 2440, 1.0), "e": (530, 1840, 2480, 0.9), "i": (280, 2250, 3000, 0.8), "o": (570, 840, 2410, 0.9),
    "u": (310, 870, 2240, 0.7), "m": (250, 1000, 2200, 0.25), "n": (280, 1500, 2500, 0.25), "y": (260, 2300, 3000, 0.4),
    "w": (290, 700, 2200, 0.3),
}


@dataclass(frozen=True)
class Voice:
    """A syllable such as "ya/a3" has two of SOUNDS and a pitch. "-" is a pause."""

    syllables: str
    seconds: float
    # The size of the mouth. A smaller mouth sounds brighter.
    size: float = 1
    # How many semitones each syllable rises before it falls again.
    temper: float = 1


VOICES = {
    # Quick and bright, with large changes of pitch.
    "voices/mabel": Voice("ya/a3 na/c4 we/d4 mi/a3 - wa/g3 yo/a3 ne/c4"
                          " - mo/d4 wi/f4 ya/d4 na/c4 me/a3 - yu/g3 wa/c4 -"
                          " ne/f4 ma/d4 yo/c4 - wi/a3 na/c4 ya/d4 wo/c4 - yi/g3 me/a3 - na/c4 wa/f4 mo/d4 yu/c4 ne/a3 -", 5, 0.84, 2),
    # Slow and low, with small changes of pitch.
    "voices/otto": Voice("mo/f2 na/a2 - wo/g2 mu/f2 ma/d2 - ne/f2 wo/a2 mo/c3 - mu/g2 no/f2 -"
                         " wa/a2 mo/g2 na/f2 - mu/d2 wo/f2 - no/a2 ma/c3 we/a2 nu/g2 - mo/f2 -", 5.8, 1.1, 0.7),
    # The voice of any other character.
    "voices/neighbour": Voice("na/c3 we/d3 mo/c3 - ya/f3 ne/d3 wa/c3 mi/d3 - no/a2 wa/c3 ye/d3 na/c3 -"
                              " we/f3 na/d3 - mo/c3 yi/d3 wa/a2 ne/c3 - ya/d3 no/f3 me/d3 - wa/c3 -", 5.2, 1, 1.2),
}


def speak(voice):
    """Returns the samples of all syllables. They can be repeated as a loop."""
    chance = Random(1)
    syllables = voice.syllables.split()
    step = voice.seconds / len(syllables)
    samples = numpy.zeros(round(RATE * voice.seconds))
    for index, syllable in enumerate(syllables):
        if syllable != "-":
            sounds, pitch = syllable.split("/")
            sound = chance.uniform(0.85, 1) * say(voice, sounds, pitch_of(pitch), step * chance.uniform(0.9, 1.1))
            start = round(RATE * step * index)
            samples[start:start + len(sound)] += sound[:len(samples) - start]
    # Adds an echo, which comes a little later on the right side.
    return numpy.stack([samples + 0.2 * numpy.roll(samples, round(RATE * delay)) for delay in (0.013, 0.019)], axis=1)


def say(voice, sounds, pitch, seconds):
    """Returns the samples of one syllable. They are the sum of the vocal cords' harmonics."""
    time = numpy.linspace(0, 1, round(RATE * seconds))
    pitch = pitch + voice.temper * numpy.sin(numpy.pi * time ** 0.7) - 0.5
    hertz = 440 * 2 ** ((pitch - 69) / 12)
    phase = 2 * numpy.pi * numpy.cumsum(hertz) / RATE
    # Within the first third of the syllable, the mouth changes from the first sound to the second.
    opening = numpy.clip(3 * time, 0, 1) ** 2
    *resonances, openness = [first + opening * (last - first) for first, last in zip(*(SOUNDS[sound] for sound in sounds))]
    sound = sum(strength(number * hertz * voice.size, resonances) / number ** 0.7 * numpy.sin(number * phase)
                for number in range(1, int(5000 / hertz.min())))
    return openness * sound * numpy.minimum(1, numpy.minimum(time * 12, (1 - time) * 5))


def strength(hertz, resonances):
    """Returns how strongly a mouth with the given resonances amplifies a frequency."""
    return sum(weight / (1 + ((hertz - centre) / width) ** 2)
               for centre, width, weight in zip(resonances, (90, 120, 180), (1, 0.8, 0.5)))

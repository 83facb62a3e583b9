"""Reads music from text.

A line has the notes of one instrument. "|" separates its bars, and the signs of a bar divide it into equal steps:

    c5 . bb4 . - - f4+a4 g4   notes; "." holds the last note, "-" is a rest, and "+" joins notes that sound together
    x                         the chord
    ~                         each chord of the bar, held until the next; this is the only sign of its bar
    1 2 3 4                   one note of the chord, counted from the lowest
    R T F <                   for the bass: the root, third or fifth of the chord, or a step towards the next root
    k s tap                   drums; DRUMS has all names

A line is repeated until its section ends. Chords are written in the same way, as in "Gm7 C7 | F/A".
"""

import re
from dataclasses import dataclass

TONES = {"c": 0, "d": 2, "e": 4, "f": 5, "g": 7, "a": 9, "b": 11}
CHORDS = {
    "": (0, 4, 7), "m": (0, 3, 7), "6": (0, 4, 7, 9), "m6": (0, 3, 7, 9), "7": (0, 4, 7, 10), "m7": (0, 3, 7, 10),
    "maj7": (0, 4, 7, 11), "m7b5": (0, 3, 6, 10), "7sus4": (0, 5, 7, 10),
}
DRUMS = {
    "k": 36, "s": 38, "tap": 37, "clap": 39, "swish": 40, "splash": 55, "shake": 70, "block": 76, "low": 77, "ting": 81,
    "knock": 75, "thud": 64, "conga": 63, "latch": 85, "hammer": 31, "swipe": 29, "scrape": 73, "tick": 33, "bell": 34,
    "coin": 80, "jingle": 54, "belltree": 84,
}
BASS = range(29, 51)


@dataclass(frozen=True)
class Chord:
    tones: tuple
    bass: int

    @staticmethod
    def read(name):
        root, kind, bass = re.fullmatch(r"([A-G][b#]?)([^/]*)/?([A-G][b#]?)?", name).groups()
        return Chord(tuple((tone_of(root) + step) % 12 for step in CHORDS[kind]), tone_of(bass or root))

    def around(self, centre):
        """Returns three notes of the chord, as close as possible to the pitch `centre`.

        If the chord has four notes, the root is left to the bass.
        """
        tones = self.tones[-3:]
        lowest = [pitch for pitch in range(centre - 12, centre + 6) if pitch % 12 in tones]
        positions = [[pitch for pitch in range(low, low + 12) if pitch % 12 in tones] for low in lowest]
        return min(positions, key=lambda position: abs(sum(position) / 3 - centre))

    def suits(self, pitch):
        """Returns whether the pitch belongs to the chord, or at least isn't a semitone away from one of its notes."""
        return pitch % 12 in self.tones or not {(pitch + 1) % 12, (pitch - 1) % 12} & set(self.tones)


def tone_of(name):
    return (TONES[name[0].lower()] + name[1:].count("#") - name[1:].count("b")) % 12


def pitch_of(name):
    """Returns the MIDI number of a pitch, such as 60 for "c4"."""
    return 12 * int(name[-1]) + 12 + TONES[name[0]] + name.count("#") - name[1:].count("b")


def bass_note(sign, chord, next_chord, previous):
    def low(tone):
        return min((pitch for pitch in BASS if pitch % 12 == tone), key=lambda pitch: abs(pitch - previous) + abs(pitch - 38) / 2)

    if sign == "<":
        root = low(next_chord.bass)
        return next((root + step for step in (-1, -2, 1, 2) if chord.suits(root + step)), root)
    return low({"R": chord.bass, "T": chord.tones[1], "F": chord.tones[2]}[sign])


def bars_of(line):
    return [bar.split() for bar in line.split("|")]

"""A piece of music. Each of its sections has chords, and a line of notes for each instrument."""

from dataclasses import dataclass
from itertools import cycle, islice
from math import pi, sin
from random import Random

from instruments import Note
from notation import DRUMS, Chord, bars_of, bass_note, pitch_of

STRUM_SECONDS = 0.012
UNSTEADY_SECONDS = 0.006


@dataclass
class Section:
    chords: str
    lines: dict
    level: float = 1


@dataclass
class Piece:
    tempo: float
    beats: int
    sections: list
    # The part of a beat after which its second half begins: 0.5 for an even rhythm, and 0.67 for swing.
    lilt: float = 0.5

    @property
    def seconds(self):
        return self.time_of(sum(len(bars_of(section.chords)) for section in self.sections))

    def time_of(self, bar):
        beat, part = divmod(round(bar * self.beats, 6), 1)
        part = part * 2 * self.lilt if part < 0.5 else 1 - (1 - part) * 2 * (1 - self.lilt)
        return (beat + part) * 60 / self.tempo

    def notes(self):
        chance = Random(1)
        first_bar = 0
        harmonies = [[[Chord.read(name) for name in bar] for bar in bars_of(section.chords)] for section in self.sections]
        for section, chords, following in zip(self.sections, harmonies, harmonies[1:] + harmonies[:1]):
            for player, line in section.lines.items():
                for place, length, pitches in read_line(line, player, chords, following):
                    start = self.time_of(first_bar + place)
                    seconds = self.time_of(first_bar + place + length) - start
                    velocity = player.velocity * section.level * self.accent(place) * swell(place) * chance.uniform(0.94, 1.06)
                    start += chance.gauss(0, UNSTEADY_SECONDS)
                    for index, pitch in enumerate(pitches):
                        struck = max(start + index * STRUM_SECONDS, 0)
                        yield Note(player, struck, 0.96 * seconds, pitch, min(round(velocity), 127))
            first_bar += len(chords)

    def accent(self, place):
        """Returns a factor for the loudness of a note: highest on the first beat of a bar, and lowest between the beats."""
        beat = place % 1 * self.beats
        return 1.06 if beat < 0.01 else 1 if abs(beat - round(beat)) < 0.01 else 0.88


def swell(place):
    """Returns a factor for the loudness of a note. In every four bars, it rises until the middle and then falls."""
    return 0.96 + 0.08 * sin(pi * (place % 4) / 4)


def read_line(line, player, chords, following):
    """Yields the start, the length and the pitches of each note or chord in a line. Start and length are in bars."""
    signs = []
    for bar, row in enumerate(islice(cycle(bars_of(line)), len(chords))):
        row = ["x"] * len(chords[bar]) if row == ["~"] else row
        signs += [(bar + step / len(row), sign) for step, sign in enumerate(row)]
    struck = [(place, sign) for place, sign in signs if sign != "."] + [(len(chords), "-")]
    bass = pitch_of("b1")
    for (place, sign), (end, _) in zip(struck, struck[1:]):
        chord = chord_at(chords, place)
        hand = chord.around(pitch_of(player.register))
        if sign in ("R", "T", "F", "<"):
            bass = bass_note(sign, chord, chord_at(chords + following, end), bass)
            yield place, end - place, [bass]
        elif sign == "x":
            yield place, end - place, hand
        elif sign.isdigit():
            yield place, end - place, [hand[(int(sign) - 1) % len(hand)] + 12 * ((int(sign) - 1) // len(hand))]
        elif sign != "-":
            yield place, end - place, [DRUMS.get(name) or pitch_of(name) for name in sign.split("+")]


def chord_at(chords, place):
    bar = chords[int(place) % len(chords)]
    return bar[int(place % 1 * len(bar) + 1e-6)]

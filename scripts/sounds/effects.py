"""The short sound effects of the game and its interface.

They mostly use the notes C, D, F, G and A, which fit the keys of all pieces of music. Wooden instruments and plucked strings
stand for the home, clarinet and flute for people, and small bells for valuable things. Some of the longest effects begin with
the same four notes as the music.
"""

import numpy

from band import (
    BELLS, BRUSHES, CELESTA, CLARINET, FLUTE, GLOCKENSPIEL, GUITAR, HARP, KALIMBA, MARIMBA, MUTED_TRUMPET, PERCUSSION, PIZZICATO,
    STEEL_DRUMS, STRINGS, TUBA, VIBRAPHONE, WHISTLE, XYLOPHONE,
)
from instruments import RATE, perform
from piece import Piece, Section

# The three kinds of effects, from frequent to special. Each has its loudness in LUFS and its longest duration in seconds. For
# comparison, the music has -23 LUFS.
OFTEN, DEED, MOMENT = (-31, 0.4), (-26, 0.95), (-21, 3)

# Maps the name of a clip to its kind, the seconds until its last note ends, and the notes of each instrument.
EFFECTS = {
    "interface/tap": (OFTEN, 0.05, {KALIMBA: "g4"}),
    "interface/page": (OFTEN, 0.12, {BRUSHES: "swish s"}),
    "interface/toast": (OFTEN, 0.2, {VIBRAPHONE: "g4 c5+g5 ."}),
    "interface/slide_in": (OFTEN, 0.14, {MARIMBA: "c4 g4 d5 g5", BRUSHES: "swish - - -"}),
    "interface/slide_out": (OFTEN, 0.12, {PIZZICATO: "d5 g4 c4", BRUSHES: "- - s"}),
    "home/elastic": (OFTEN, 0.3, {PIZZICATO: "c3 g3 c3 g3 c3"}),
    "home/floor": (OFTEN, 0.2, {MARIMBA: "g3 d4", PERCUSSION: "conga conga"}),
    "home/zoom_in": (OFTEN, 0.2, {GUITAR: "- g4 d5 g5", PERCUSSION: "latch - - -"}),
    "home/zoom_out": (OFTEN, 0.2, {GUITAR: "d4 g3 -", PERCUSSION: "- - thud+latch"}),

    "furniture/place": (DEED, 0.3, {PERCUSSION: "thud - knock", MARIMBA: "f3 - c4+f4"}),
    "furniture/store": (DEED, 0.4, {PERCUSSION: "swipe swipe - thud", MARIMBA: "f4 c4 . f3"}),
    "furniture/sell": (DEED, 0.45, {GLOCKENSPIEL: "g6 d6 a6 g6 c6 d6", PERCUSSION: "coin - coin coin - jingle"}),
    "furniture/level_up": (DEED, 0.45, {MARIMBA: "f4 a4 c5 f5 .", GLOCKENSPIEL: "- - - f6 ."}),
    "furniture/tier_up": (MOMENT, 1.4, {
        MARIMBA: "c5 a4 c5 d5 f5 . . . . .", HARP: "f3+c4 - a4 c5 f5 a5 c6 . . .", GLOCKENSPIEL: "- - - - f6 c6 f6 . . .",
        STRINGS: "- - - - a4+c5+f5 . . . . ."}),

    "room/start": (DEED, 0.7, {PERCUSSION: "hammer+low - hammer+low hammer+low - hammer+low", PIZZICATO: "f3 - c4 c4 - f4"}),
    "room/complete": (MOMENT, 1.8, {
        MUTED_TRUMPET: "c5 . a4 c5 . d5 f5 . . . . .", CLARINET: "a4 . f4 a4 . bb4 c5 . . . . .",
        TUBA: "f2 . . c2 . . f2 . . - - -",
        GLOCKENSPIEL: "- - - - - - f6 a6 c7 . . .", PERCUSSION: "s - s s - s splash - - - - -"}),

    "people/choose": (DEED, 0.24, {CLARINET: "c5 f5 ."}),
    "people/move_in": (DEED, 0.75, {BELLS: "a5 . f5 . . .", CLARINET: "- - - c5 d5 f5"}),
    "people/move_out": (DEED, 0.75, {CLARINET: "f5 d5 c5 . a4 .", PERCUSSION: "- - - - - thud+latch"}),
    "people/level_up": (DEED, 0.5, {FLUTE: "f5 g5 a5 c6 . .", PIZZICATO: "f4 - - a4+c5 - -"}),
    "people/skill_up": (DEED, 0.7, {CLARINET: "c5 a4 c5 d5 . . . .", FLUTE: "- - - - a5 c6 a5 c6",
                                    VIBRAPHONE: "f4+a4 . . . a4+d5 . . ."}),
    "people/tier_up": (MOMENT, 1.8, {
        FLUTE: "c5 a4 c5 d5 f5 g5 a5 . c6 . . .", CLARINET: "a4 f4 a4 bb4 c5 . f5 . a5 . . .",
        HARP: "f3 a3 c4 f4 a4 c5 f5 a5 c6 f6 . .",
        STRINGS: "- - - - f4+a4+c5 . . . . . . .", PERCUSSION: "- - - - - - - - belltree . . ."}),

    "outing/send": (DEED, 0.8, {PERCUSSION: "low block low block low block", WHISTLE: "c5 g4 c5 f5 . -"}),
    "outing/cancel": (DEED, 0.55, {PERCUSSION: "low block low - -", TUBA: "- - - c3 g2"}),
    "outing/recall": (DEED, 0.7, {WHISTLE: "g5 . c5 . g5 . . ."}),

    "research/start": (DEED, 0.6, {VIBRAPHONE: "d4 g4 c5 f5 . .", PERCUSSION: "tick - tap - tick -"}),
    "research/complete": (MOMENT, 1.2, {VIBRAPHONE: "d4 g4 c5 f5+a5 . . . .", CELESTA: "- - - f6 a6 c7 . .",
                                        BELLS: "- - - f5 . . . ."}),

    "reward/open": (MOMENT, 1.2, {
        HARP: "f3 a3 c4 f4 a4 c5 f5 a5 c6 f6 . .", CELESTA: "- - - - - - - - c6 f6 a6 c7",
        PERCUSSION: "latch - - - - - - - belltree . . ."}),

    "store/open": (DEED, 0.5, {BELLS: "c6 g5 c6 . .", PERCUSSION: "ting - - - -"}),
    "store/purchase": (DEED, 0.4, {PERCUSSION: "thud+latch - bell - coin jingle", GLOCKENSPIEL: "- - c6+g6 . . ."}),
    "store/real_money": (MOMENT, 1.5, {
        PERCUSSION: "thud+latch - bell - coin - coin - jingle - -", GLOCKENSPIEL: "- - c6+g6 . a5 c6 d6 f6 a6 . .",
        HARP: "- - f3 c4 f4 a4 c5 f5 a5 . .", STRINGS: "- - a4+c5+f5 . . . . . . . ."}),

    "stream/item": (OFTEN, 0.05, {XYLOPHONE: "d6"}),
    "stream/bad_item": (DEED, 0.24, {TUBA: "d3 g2 .", PERCUSSION: "scrape - -"}),
    "stream/special_item": (DEED, 0.28, {XYLOPHONE: "c5 d5 g5 c6", GLOCKENSPIEL: "- - - c7"}),
    "stream/bonus_tap": (OFTEN, 0.08, {STEEL_DRUMS: "c5", PERCUSSION: "knock"}),
    "stream/bonus_item": (DEED, 0.5, {STEEL_DRUMS: "g4 c5 d5 g5 . .", PERCUSSION: "knock - - splash - -"}),
    "stream/bonus_mode": (MOMENT, 1.3, {
        XYLOPHONE: "g5 - e5 g5 - a5 - g5 c6 .", MUTED_TRUMPET: "e5 - c5 e5 - f5 - e5 g5 .", TUBA: "c2 - - g2 - - - g2 c2 .",
        PERCUSSION: "k clap - k clap - clap clap splash ."}),
    "stream/score": (OFTEN, 0.04, {CELESTA: "c6"}),
}


def play_effect(longest, seconds, lines):
    """Returns the samples of an effect. They fade out, and end after `longest` seconds or earlier."""
    effect = Piece(tempo=60, beats=seconds, sections=[Section("F", lines)])
    samples = perform(list(effect.notes()), longest)
    loudness = numpy.abs(samples).max(axis=1)
    samples = samples[:numpy.flatnonzero(loudness > 0.01 * loudness.max())[-1]]
    fading = min(longest - seconds, longest / 2)
    fade = numpy.clip((longest - numpy.arange(len(samples)) / RATE) / fading, 0, 1) ** 2
    return samples * fade[:, None]

"""The music of the player's home: a relaxed tune with clarinet, flute and guitar."""

from band import BASS, BRUSHES, CELESTA, CLARINET, FLUTE, GUITAR, HARP, MARIMBA, PIZZICATO, STRINGS, VIBRAPHONE
from piece import Piece, Section

VERSE = "F | Dm7 | Gm7 | C7 | Bb6 | F/A D7 | Gm7 C7 | "
TUNE = """c5 . . a4 c5 . d5 . | a4 . . . - - f4 g4 | bb4 . . g4 bb4 . c5 . | g4 . . . - - e4 g4 |
          d5 . . bb4 d5 . f5 . | c5 . . a4 f#4 . a4 c5 | bb4 . a4 g4 e4 . g4 . | """
OPEN, CLOSED = "a4 . . . g4 . - -", "f4 . . . . - - -"
ANSWER = """- - - - - - - - | - - c4 . d4 . - - | - - - - - - - - | - - c4 . bb3 . - - |
            f4 . . . d4 . . . | f4 . . . d4 . c4 . | d4 . . . bb3 . . . | a3 . . . . . - -"""
WALK = """R . . . F . . < | R . . . F . . < | R . . . F . . < | R . . . F . . < |
          R . . . F . . < | R . . < R . . < | R . . < R . . < | """

SUNNY = "Bb6 | Gm7 | Cm7 | F7 | Bb6 | Ebmaj7 | Gm7 | C7sus4 C7"
SUNNY_TUNE = """f5 . d5 . bb4 . . . | d5 . . c5 bb4 . - - | eb5 . c5 . g4 . . . | c5 . . bb4 a4 . - - |
                d5 . f5 . bb5 . a5 . | g5 . . . - - f5 eb5 | d5 . . bb4 g4 . a4 bb4 | c5 . . . e5 . . ."""
SUNNY_WALK = """R . . . F . . . | R . . . T . . < | R . . . F . . . | R . . . T . . < |
                R . . . F . . . | R . . . F . . < | R . . . T . . < | R . . . R . . <"""

# A variant of the section with the same name in loading.py.
DUSK = "Dm7 | A7/C# | F/C | G7/B | Bb6 | F/A | Gm7 | C7sus4 C7"
DUSK_TUNE = """f5 . . e5 d5 . a4 . | e5 . . . c#5 . - - | c5 . . d5 c5 . a4 . | b4 . . . d5 . - - |
               d5 . f5 . d5 . bb4 . | c5 . f5 . . . c5 . | bb4 . d5 . f5 . d5 . | c5 . . . - - e5 g5"""

VARIED = """c5 . d5 c5 a4 . c5 d5 | f5 . d5 . a4 . f4 g4 | bb4 . c5 bb4 g4 . bb4 c5 | e5 . d5 . c5 . e4 g4 |
            d5 . f5 d5 bb4 . d5 f5 | c5 . a4 c5 f#4 . a4 c5 | bb4 . a4 g4 e4 . g4 . | f4 . . . . - - -"""

STRUM = "- - x . - - x ."
THUMB = "1 . x . 2 . x ."
SOFT_BRUSH = "swish . s . swish . s ."
BRUSH = "swish . s swish swish . s ."

PIECE = Piece(tempo=96, beats=4, lilt=0.6, sections=[
    Section(VERSE + "F C7", {CLARINET: TUNE + OPEN, GUITAR: THUMB, BASS: WALK + "R . . < R . . <"}, level=0.92),
    Section(VERSE + "F", {FLUTE: TUNE + CLOSED, CLARINET: ANSWER, GUITAR: STRUM, PIZZICATO: "1 - - - 3 - 2 -",
                          BASS: WALK + "R . . . F . . <", BRUSHES: SOFT_BRUSH}),
    Section(SUNNY, {FLUTE: SUNNY_TUNE, STRINGS: "~", GUITAR: "1 2 3 4 3 2 3 2", BASS: SUNNY_WALK,
                    BRUSHES: SOFT_BRUSH}, level=0.95),
    Section(VERSE + "F", {CLARINET: TUNE + CLOSED, MARIMBA: "- 1 3 - - 2 4 -", GUITAR: STRUM, BASS: WALK + "R . . . F . . <",
                          CELESTA: "- - - - - - - - | - - - - 4 3 2 1", BRUSHES: BRUSH}),
    Section(DUSK, {VIBRAPHONE: DUSK_TUNE, HARP: "1 2 3 4 3 2 3 2", STRINGS: "~", BASS: "R . . . . . . <"}, level=0.9),
    Section(VERSE + "F", {FLUTE: VARIED, CLARINET: ANSWER, GUITAR: STRUM, PIZZICATO: "1 - - - 3 - 2 -",
                          BASS: WALK + "R . . . F . . <", BRUSHES: BRUSH}),
    # A quiet passage before the piece starts again.
    Section("Bb6 | F/A | Gm7 | C7sus4 C7", {
        CELESTA: "- - f5 . d5 . f5 . | a5 . . . - - - - | - - d5 . bb4 . d5 . | f5 . . . e5 . . .", GUITAR: "1 2 3 4 3 2 3 2",
        BASS: "R . . . . . . . | R . . . . . . < | R . . . . . . < | R . . . R . . <", STRINGS: "~"}, level=0.85),
])

"""The music of the loading screen: a waltz with music box and harp."""

from band import BASS, CELESTA, CLARINET, FLUTE, HARP, MUSIC_BOX, PIZZICATO, STRINGS
from piece import Piece, Section

VERSE = "F | C/E | Dm7 | F/C | Bb | F/A | "
TUNE = """c5 . . . a4 . | c5 . . . g4 . | d5 . . . a4 . | c5 . . . - - |
          bb4 . d5 . f5 . | a4 . c5 . f5 . | """
OPEN, CLOSED = "bb4 . . . d5 . | c5 . bb4 . g4 .", "bb4 . g4 . e4 . | f4 . . . . -"
WALK = "R . . . . . | R . . . . . | R . . . . . | R . . . . . | R . . . . . | R . . . . . | "

DUSK = "Dm | A7/C# | F/C | G7/B | Bb | F/A | Gm7 | C7"
DUSK_TUNE = """f5 . . . e5 d5 | e5 . . . - - | c5 . . . d5 c5 | b4 . . . d5 . |
               d5 . . . c5 bb4 | c5 . . . a4 . | bb4 . a4 . g4 . | c5 . . . - -"""

DREAM = """- - f5 . d5 . | f5 . . . - - | - - d5 . bb4 . | c5 . . . - - |
           - - f5 . d5 . | a5 . . . f5 . | d5 . . . - - | c5 . . e5 . ."""

RIPPLE = "1 2 3 4 3 2"
DANCE = "- - x . x ."

PIECE = Piece(tempo=88, beats=3, sections=[
    Section(VERSE + "Gm7 | C7", {MUSIC_BOX: TUNE + OPEN, HARP: RIPPLE}, level=0.9),
    Section(VERSE + "Gm7 C7 | F", {MUSIC_BOX: TUNE + CLOSED, HARP: RIPPLE, BASS: WALK + "R . . R . . | R . . F . <",
                                   STRINGS: "~"}),
    Section(DUSK, {CLARINET: DUSK_TUNE, PIZZICATO: DANCE, BASS: "R . . . . .", STRINGS: "~"}),
    Section(VERSE + "Gm7 C7 | F", {FLUTE: TUNE + CLOSED, HARP: RIPPLE, PIZZICATO: DANCE,
                                   BASS: WALK + "R . . R . . | R . . F . <", CELESTA: "- - - - - - | - - 4 3 2 1"}),
    Section("Bb | F/A | Gm7 | C7 | Bb | F/A | Gm7 | C7sus4 C7", {
        MUSIC_BOX: DREAM,
        HARP: RIPPLE, BASS: "R . . . . .", STRINGS: "~"}, level=0.9),
])

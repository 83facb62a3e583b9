"""The music of the city, with accordion and clarinet."""

from band import ACCORDION, BASS, BRUSHES, CLARINET, GLOCKENSPIEL, GUITAR, MUTED_TRUMPET, PIZZICATO, STRINGS, XYLOPHONE
from piece import Piece, Section

VERSE = "Bb | Gm7 | Cm7 | F7 | Dm7 | G7 | Cm7 F7 | "
TUNE = """f5 . d5 f5 . g5 . f5 | d5 . . . - - bb4 c5 | eb5 . c5 eb5 . f5 . eb5 | c5 . . . - - a4 c5 |
          d5 . f5 . a5 . f5 d5 | b4 . d5 . f5 . . d5 | eb5 . d5 c5 a4 . c5 . | """
OPEN, CLOSED = "d5 . . . c5 . - -", "bb4 . . . - - - -"
ANSWER = """- - - - - - - - | - - f4 g4 bb4 . - - | - - - - - - - - | - - eb4 f4 a4 . - - |
            f4 . . . a4 . . . | g4 . . . b4 . . . | g4 . . . eb4 . . . | d4 . . f4 bb4 . - -"""
WALK = """R . F . R . T < | R . F . R . T < | R . F . R . T < | R . F . R . T < |
          R . F . R . T < | R . F . R . T < | R . T < R . T < | """

BRIDGE = "Eb6 | Dm7 | Cm7 | Bb | Eb6 | Dm7 | C7 | F7"
BRIDGE_TUNE = """g5 . . f5 eb5 . d5 . | f5 . . . d5 . - - | eb5 . . d5 c5 . bb4 . | d5 . . . bb4 . - - |
                 g4 . bb4 . d5 . eb5 . | f5 . . . a5 . f5 . | e5 . . . g5 . e5 . | f5 . eb5 . c5 . - -"""
STEPS = "R . . . F . . <"

CORNER = "Gm | Gm/F | Eb6 | F7 | Gm | Gm/F | Cm7 | F7"
CALLS = """d5 . bb4 d5 . f5 . d5 | - - - - - - - - | g4 . bb4 . d5 . . . | - - - - - - - - |
           d5 . bb4 d5 . f5 . d5 | - - - - - - - - | g4 . bb4 . eb5 . . . | - - - - - - - -"""
REPLIES = """- - - - - - - - | - - g4 bb4 d5 . - - | - - - - - - - - | - - a4 c5 eb5 . - - |
             - - - - - - - - | - - g4 bb4 d5 . - - | - - - - - - - - | f4 . a4 . c5 . eb5 ."""

OFFBEAT = "- - x - - - x -"
CHUG = "- - x . - x x ."
BRUSH = "swish . s . swish . s s"

PIECE = Piece(tempo=116, beats=4, lilt=0.58, sections=[
    Section(VERSE + "Bb F7", {ACCORDION: TUNE + OPEN, PIZZICATO: OFFBEAT, BASS: WALK + "R . . < R . . <",
                              BRUSHES: BRUSH}, level=0.94),
    Section(VERSE + "Bb", {ACCORDION: TUNE + CLOSED, CLARINET: ANSWER, GUITAR: CHUG, BASS: WALK + "R . F . R . . <",
                           BRUSHES: BRUSH}),
    Section(BRIDGE, {MUTED_TRUMPET: BRIDGE_TUNE, STRINGS: "~", GUITAR: OFFBEAT, BASS: STEPS, BRUSHES: BRUSH}, level=0.95),
    Section(CORNER, {XYLOPHONE: CALLS, CLARINET: REPLIES, PIZZICATO: OFFBEAT, BASS: STEPS,
                     BRUSHES: "swish . s . swish . s ."}, level=0.92),
    Section(VERSE + "Bb", {CLARINET: TUNE + CLOSED, ACCORDION: "- - x . - - x .",
                           GLOCKENSPIEL: "- - - - - - - - | - - - - 3 2 1 -",
                           GUITAR: CHUG, BASS: WALK + "R . F . R . . <", BRUSHES: BRUSH}),
])

"""The music of the shop: a bossa nova."""

from band import BASS, CELESTA, ELECTRIC_PIANO, FLUTE, GUITAR, STICKS, STRINGS, VIBRAPHONE
from piece import Piece, Section

VERSE = "Fmaj7 | Em7 | Dm7 G7 | Cmaj7 | Fmaj7 | Em7 A7 | "
OPEN, CLOSED = "Dm7 | G7sus4 G7", "Dm7 G7 | C6"
TUNE = """g5 . e5 . . g5 . a5 | g5 . . . . . - - | f5 . d5 . . f5 . g5 | e5 . . . . . - - |
          a4 . c5 . . e5 . g5 | g5 . . e5 c#5 . e5 . | """
OPEN_TUNE, CLOSED_TUNE = "f5 . . e5 . . d5 . | c5 . . . b4 . - -", "f5 . . e5 d5 . b4 . | c5 . . . . . - -"
SWAY, TURN = "R . . F F . . < | ", "R . . < R . . < | "
WALK = SWAY + SWAY + TURN + SWAY + SWAY + TURN
OPEN_WALK, CLOSED_WALK = SWAY + "R . . . R . . <", TURN + "R . . F F . . <"

AISLE = "Am7 | Dm7 | Bm7b5 | E7 | Am7 | D7 | Dm7 | G7sus4 G7"
AISLE_TUNE = """e5 . . . c5 . a4 . | f5 . . . - - e5 d5 | d5 . . . b4 . a4 . | g#4 . . . - - b4 d5 |
                c5 . e5 . a5 . . g5 | f#5 . . . - - e5 d5 | f5 . . . e5 . d5 . | c5 . . . d5 . . ."""

SHELVES = "Fmaj7 | Fm6 | Em7 | A7 | Dm7 | G7 | Em7 A7 | Dm7 G7"
SHELVES_TUNE = """- - a5 g5 e5 . c5 . | d5 . . . - - - - | - - g5 e5 d5 . b4 . | c#5 . . . - - - - |
                  - - f5 . a5 . f5 . | d5 . . . b4 . - - | d5 . e5 . c#5 . e5 . | f5 . . . d5 . - -"""

STRUM = "x . - x - - x . | - - x . - x . ."
CLAVE = "tap - shake tap - shake tap - | shake - tap - shake tap - shake"
BLINK = "- - - - - - - - | - - - - 4 3 2 1"

PIECE = Piece(tempo=120, beats=4, sections=[
    Section("Dm7 | G7 | Em7 A7 | Dm7 G7", {
        CELESTA: BLINK, GUITAR: STRUM, BASS: SWAY + SWAY + TURN + "R . . < R . . <", STICKS: CLAVE}, level=0.88),
    Section(VERSE + OPEN, {VIBRAPHONE: TUNE + OPEN_TUNE, GUITAR: STRUM, BASS: WALK + OPEN_WALK, STICKS: CLAVE}),
    Section(VERSE + CLOSED, {
        FLUTE: TUNE + CLOSED_TUNE, VIBRAPHONE: "- - - - - - - - | - - - 4 . . 2 .", GUITAR: STRUM,
        ELECTRIC_PIANO: "~", BASS: WALK + CLOSED_WALK, STICKS: CLAVE}),
    Section(AISLE, {
        FLUTE: AISLE_TUNE, STRINGS: "~", GUITAR: STRUM, BASS: SWAY * 7 + "R . . . R . . <", STICKS: CLAVE}, level=0.95),
    Section(SHELVES, {
        VIBRAPHONE: SHELVES_TUNE, ELECTRIC_PIANO: "~", BASS: SWAY * 6 + TURN + "R . . < R . . <", STICKS: CLAVE}, level=0.92),
    Section(VERSE + CLOSED, {
        VIBRAPHONE: TUNE + CLOSED_TUNE, CELESTA: BLINK, GUITAR: STRUM, STRINGS: "~", BASS: WALK + CLOSED_WALK,
        STICKS: CLAVE}),
])

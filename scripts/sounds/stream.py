"""The music of the minigame, in which a hero streams: fast and lively."""

from band import BASS, CLARINET, FLUTE, GUITAR, MARIMBA, MUTED_TRUMPET, PERCUSSION, PIZZICATO, TUBA, XYLOPHONE
from piece import Piece, Section

VERSE = "C | Bb | F | C | C | Bb | "
OPEN, CLOSED = "F | G7", "F G7 | C"
TUNE = """g5 - e5 g5 - a5 - g5 | f5 - d5 f5 - g5 - f5 | a4 c5 f5 - a5 . g5 f5 | g5 . . - - - - - |
          g5 - e5 g5 - a5 - c6 | bb5 . a5 g5 f5 - d5 - | """
OPEN_TUNE, CLOSED_TUNE = "c5 f5 a5 - g5 - f5 - | d5 . g5 . b5 . - -", "c5 f5 a5 - b5 - g5 - | c6 . . - g5 - - -"

SIDE = "Am | F | C | G | Am | F | Dm7 | G7"
SIDE_TUNE = """e5 . . d5 c5 . a4 . | c5 . . . - - a4 c5 | e5 . . d5 c5 . g4 . | d5 . . . - - b4 d5 |
               e5 . . d5 e5 . a5 . | a5 . . g5 f5 . c5 . | d5 . f5 . a5 . f5 . | g5 . f5 . d5 . b4 ."""

CALL = "C | C | Bb | Bb | F | F | C | G7"
CALL_TUNE = """g5 - e5 g5 - a5 - g5 | - - - - - - - - | f5 - d5 f5 - g5 - f5 | - - - - - - - - |
               c5 - a4 c5 - d5 - c5 | - - - - - - - - | e5 - g5 - c6 - g5 - | b5 . g5 . d5 . - -"""
REPLY = """- - - - - - - - | - - e4 g4 c5 . g4 - | - - - - - - - - | - - d4 f4 bb4 . f4 - |
           - - - - - - - - | - - c4 f4 a4 . f4 - | - - - - - - - - | g4 . b4 . d5 . f5 ."""

HOP = "R - F - R - F <"
BOUNCE = "- - x - - - x -"
RIFF = "1 - 2 3 - 2 4 -"
CLAPS = "k - clap - k k clap -"
TICKING = "k - tap - k - tap shake"

PIECE = Piece(tempo=132, beats=4, lilt=0.54, sections=[
    Section(VERSE + OPEN, {XYLOPHONE: TUNE + OPEN_TUNE, PIZZICATO: BOUNCE, BASS: HOP, PERCUSSION: TICKING}, level=0.92),
    Section(VERSE + CLOSED, {CLARINET: TUNE + CLOSED_TUNE, MARIMBA: RIFF, GUITAR: BOUNCE, BASS: HOP, PERCUSSION: CLAPS}),
    Section(SIDE, {FLUTE: SIDE_TUNE, GUITAR: "1 2 3 2 4 2 3 2", BASS: "R . . . F . . <", PERCUSSION: TICKING}, level=0.92),
    Section(CALL, {MUTED_TRUMPET: CALL_TUNE, CLARINET: REPLY, PIZZICATO: BOUNCE, TUBA: HOP, PERCUSSION: CLAPS}, level=0.95),
    Section(SIDE, {CLARINET: SIDE_TUNE, FLUTE: "- - - - - - - - | - - - - 4 3 4 -", MARIMBA: RIFF, PIZZICATO: BOUNCE,
                   BASS: "R . F . R . F <", PERCUSSION: CLAPS}),
    Section(VERSE + CLOSED, {XYLOPHONE: TUNE + CLOSED_TUNE, MARIMBA: RIFF, GUITAR: BOUNCE, TUBA: HOP, PERCUSSION: CLAPS}),
])

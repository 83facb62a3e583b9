"""Plays notes on the instruments of Debian's General MIDI sound font."""

import struct
import subprocess
import tempfile
from dataclasses import dataclass, replace
from pathlib import Path

import numpy

RATE = 44100
SOUND_FONT = "/usr/share/sounds/sf2/FluidR3_GM.sf2"
DRUM_CHANNEL = 9
TICKS_PER_SECOND = 20000


@dataclass(frozen=True)
class Player:
    """An instrument: its General MIDI program, counted from 0, how it is played, and its place in the room."""

    program: int
    volume: int = 90
    pan: int = 64
    room: int = 40
    velocity: int = 80
    register: str = "c4"
    is_drummer: bool = False
    # The sound font plays notes from this pitch upwards 8 dB too quietly. `perform` makes them louder.
    faint_from: int = 128


@dataclass(frozen=True)
class Note:
    player: Player
    start: float
    seconds: float
    pitch: int
    velocity: int


def perform(notes, seconds):
    """Returns the samples of the notes, nominally from -1 to 1. Each row has a left and a right sample."""
    faint = [note for note in notes if note.pitch >= note.player.faint_from]
    samples = play([note for note in notes if note.pitch < note.player.faint_from], seconds)
    return samples + 2.5 * play(faint, seconds) if faint else samples


def play(notes, seconds):
    with tempfile.TemporaryDirectory() as folder:
        score, recording = Path(folder) / "score.mid", Path(folder) / "recording.raw"
        score.write_bytes(midi_file(notes, seconds))
        subprocess.run(["fluidsynth", "-niq", "-T", "raw", "-O", "float", "-r", str(RATE), "-g", "0.5", "-F", recording,
                        "-o", "synth.cpu-cores=1", "-o", "synth.chorus.active=0", "-o", "synth.reverb.room-size=0.55",
                        "-o", "synth.reverb.damp=0.4", "-o", "synth.reverb.width=0.8", "-o", "synth.reverb.level=0.6",
                        SOUND_FONT, score], check=True, stdout=subprocess.DEVNULL)
        samples = numpy.fromfile(recording, "float32").reshape(-1, 2)
    length = round(RATE * seconds)
    return numpy.pad(samples[:length], ((0, max(length - len(samples), 0)), (0, 0)))


def perform_loop(notes, seconds):
    """Returns samples that can be repeated without a gap.

    The notes are played twice, and only the second time is returned. At its beginning, the last notes of the first time still
    ring.
    """
    again = [replace(note, start=note.start + seconds) for note in notes]
    first, loop = numpy.split(perform(notes + again, 2 * round(RATE * seconds) / RATE), 2)
    # The loop's beginning continues the end of the first time. So the loop's last 20 milliseconds fade into those of the
    # first time.
    share = numpy.linspace(0, 1, RATE // 50)[:, None]
    loop[-len(share):] += share * (first[-len(share):] - loop[-len(share):])
    return loop


def midi_file(notes, seconds):
    channels, events, struck_again = {}, [], {}
    # Goes from the last note to the first. A note ends at the latest when the same pitch is struck again. Otherwise, its end
    # would silence the new note.
    for note in sorted(notes, key=lambda note: note.start, reverse=True):
        if note.player not in channels:
            free = [channel for channel in range(16) if channel != DRUM_CHANNEL and channel not in channels.values()]
            channel = channels[note.player] = DRUM_CHANNEL if note.player.is_drummer else free[0]
            events.append((0, 0, bytes([0xC0 | channel, note.player.program])))
            for control, value in (7, note.player.volume), (10, note.player.pan), (91, note.player.room):
                events.append((0, 1, bytes([0xB0 | channel, control, value])))
        channel = channels[note.player]
        events.append((note.start, 3, bytes([0x90 | channel, note.pitch, note.velocity])))
        end = min(note.start + note.seconds, struck_again.get((channel, note.pitch), seconds))
        events.append((end, 2, bytes([0x80 | channel, note.pitch, 0])))
        struck_again[channel, note.pitch] = note.start
    events.append((seconds, 4, b"\xff\x2f\x00"))

    track, now = b"", 0
    for start, _, message in sorted(events, key=lambda event: event[:2]):
        tick = round(start * TICKS_PER_SECOND)
        track += variable_length(tick - now) + message
        now = tick
    half_second = TICKS_PER_SECOND // 2
    return (b"MThd" + struct.pack(">IHHH", 6, 0, 1, half_second) + b"MTrk" + struct.pack(">I", len(track)) + track)


def variable_length(number):
    groups = [number & 0x7F]
    while number := number >> 7:
        groups.append(number & 0x7F | 0x80)
    return bytes(reversed(groups))

"""Writes samples as the Ogg Vorbis files that the game plays."""

import re
import subprocess

from instruments import RATE

HIGHEST_PEAK = -3.5


def write_clip(file, samples, loudness):
    """With that loudness in LUFS, or less where its peaks would be too high."""
    def ffmpeg(*arguments):
        command = ["ffmpeg", "-hide_banner", "-nostdin", "-y", "-f", "f32le", "-ar", str(RATE), "-ac", "2", "-i", "pipe:"]
        sound = samples.astype("float32").tobytes()
        return subprocess.run(command + list(arguments), input=sound, capture_output=True, check=True).stderr.decode()

    # Loudness is defined over 0.4 seconds and more, so silence follows what is shorter.
    report = ffmpeg("-af", "apad=whole_dur=1,ebur128=peak=sample:framelog=verbose", "-f", "null", "-")
    measured, peak = (float(re.findall(rf"{name}: +(\S+) (?:LUFS|dBFS)", report)[-1]) for name in ("I", "Peak"))
    gain = min(loudness - measured, HIGHEST_PEAK - peak)
    file.parent.mkdir(parents=True, exist_ok=True)
    # Without the encoder's own marks, the same score makes the same file.
    ffmpeg("-af", f"volume={gain:.2f}dB", "-c:a", "libvorbis", "-q:a", "2", "-fflags", "+bitexact", "-flags:a", "+bitexact",
           str(file))

"""Writes samples as the Ogg Vorbis files that the game plays."""

import re
import subprocess

from instruments import RATE

HIGHEST_PEAK = -3.5


def write_clip(file, samples, loudness):
    """Writes the samples with the given loudness in LUFS, or less if their peaks would exceed HIGHEST_PEAK."""
    def ffmpeg(*arguments):
        command = ["ffmpeg", "-hide_banner", "-nostdin", "-y", "-f", "f32le", "-ar", str(RATE), "-ac", "2", "-i", "pipe:"]
        sound = samples.astype("float32").tobytes()
        return subprocess.run(command + list(arguments), input=sound, capture_output=True, check=True).stderr.decode()

    # The loudness of less than 0.4 seconds can't be measured. So silence is added to clips shorter than a second.
    report = ffmpeg("-af", "apad=whole_dur=1,ebur128=peak=sample:framelog=verbose", "-f", "null", "-")
    measured, peak = (float(re.findall(rf"{name}: +(\S+) (?:LUFS|dBFS)", report)[-1]) for name in ("I", "Peak"))
    gain = min(loudness - measured, HIGHEST_PEAK - peak)
    file.parent.mkdir(parents=True, exist_ok=True)
    # With +bitexact, the same samples always make the same file, byte by byte.
    ffmpeg("-af", f"volume={gain:.2f}dB", "-c:a", "libvorbis", "-q:a", "2", "-fflags", "+bitexact", "-flags:a", "+bitexact",
           str(file))

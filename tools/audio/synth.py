"""Voices, drums and room: everything is added up from sines and noise, in arrays of samples from -1 to 1."""
import functools

import numpy as np

RATE = 48000  # that of the device: the mixer's readers lose the end of what they convert
_random = np.random.default_rng(7)


def seconds_of(length):
    return np.arange(int(length * RATE)) / RATE


class Voice:
    """An instrument. `partials` maps factors of the pitch to strengths; `damping` lets the higher ones die sooner."""

    def __init__(self, partials, attack=0.004, decay=3.0, damping=0.5, release=0.15, vibrato=0.0, chorus=0.0):
        self.partials, self.attack, self.decay, self.damping = partials, attack, decay, damping
        self.release, self.vibrato, self.chorus = release, vibrato, chorus

    @functools.cached_property
    def _gain(self):
        """Makes all voices equally loud."""
        return 10 ** ((-16 - loudness(self._wave(69, 0.4), 0.4)) / 20)

    @functools.cache
    def note(self, key, length):
        """`key` counts semitones (69 is 440 Hz); it sounds for `length` seconds and then fades."""
        return self._gain * self._wave(key, length)

    def _wave(self, key, length):
        t = seconds_of(length + self.release)
        wave = np.zeros(len(t))
        for detune in (-self.chorus, 0, self.chorus) if self.chorus else (0,):
            pitch = 440 * 2 ** ((key - 69 + detune) / 12)
            sway = self.vibrato * np.minimum(1, t / 0.4) * np.sin(2 * np.pi * 5.2 * t)
            phase = 2 * np.pi * pitch * np.cumsum(1 + sway) / RATE
            for factor, strength in self.partials.items():
                if pitch * factor < 14000:
                    wave += strength * np.sin(phase * factor + detune * 40) * np.exp(-self.damping * (factor - 1) * t)
        wave *= np.exp(-self.decay * t) * np.minimum(1, t / self.attack)
        wave *= np.clip((length + self.release - t) / self.release, 0, 1) ** 2
        return wave


def harmonics(count, slope, step=1):
    return {n: n ** -slope for n in range(1, count + 1, step)}


VOICES = {
    # They die away by themselves.
    "guitar": Voice(harmonics(12, 1.3), decay=3, damping=1.2, release=0.3),
    "harp": Voice(harmonics(8, 1.7), decay=2.2, damping=1.0, release=0.6),
    "lute": Voice(harmonics(16, 0.9), decay=5, damping=1.0, release=0.15),
    "marimba": Voice({1: 1, 3.93: 0.3, 9.2: 0.08}, decay=7, damping=3, release=0.2),
    "glass": Voice({1: 1, 2: 0.25, 4: 0.2, 6.1: 0.08}, decay=2.6, damping=0.8, release=0.6),
    "bell": Voice({0.5: 0.3, 1: 1, 1.19: 0.25, 2: 0.5, 3.01: 0.25, 4.1: 0.12}, decay=2, damping=0.9, release=0.8),
    "steel": Voice({1: 1, 2: 0.7, 3.02: 0.3, 4.1: 0.12}, decay=4.5, damping=1.2, release=0.25),
    # They last.
    "flute": Voice({1: 1, 2: 0.4, 3: 0.16, 4: 0.06}, attack=0.04, decay=0.4, damping=0, vibrato=0.004, release=0.12),
    "reed": Voice(harmonics(11, 0.8, 2) | {2: 0.2, 4: 0.15}, attack=0.03, decay=0.4, damping=0.1, vibrato=0.005),
    "clarinet": Voice(harmonics(9, 1.4, 2), attack=0.03, decay=0.3, damping=0, vibrato=0.003),
    "brass": Voice(harmonics(10, 1.1), attack=0.035, decay=0.9, damping=0.35, vibrato=0.002, chorus=0.04),
    "strings": Voice(harmonics(9, 1.25), attack=0.12, decay=0.1, damping=0, vibrato=0.003, release=0.3, chorus=0.09),
    "organ": Voice({1: 1, 2: 0.7, 3: 0.4, 4: 0.35, 6: 0.2, 8: 0.15}, attack=0.01, decay=0.1, damping=0, release=0.1,
                   chorus=0.05),
    # Enough overtones to be heard from a phone.
    "bass": Voice(harmonics(8, 1.0), decay=2.2, damping=0.9, release=0.08),
}


def _burst(length, decay, low, high):
    """Noise between two pitches that dies away."""
    t = seconds_of(length)
    spectrum = np.fft.rfft(_random.uniform(-1, 1, len(t)))
    pitch = np.fft.rfftfreq(len(t), 1 / RATE)
    spectrum *= 1 / (1 + (low / np.maximum(pitch, 1)) ** 4) / (1 + (pitch / high) ** 4)
    wave = np.fft.irfft(spectrum, len(t))
    return wave / np.abs(wave).max() * np.exp(-decay * t) * np.minimum(1, (length - t) / 0.01) * np.minimum(1, t / 0.001)


def _skin(length, pitch, drop, decay):
    t = seconds_of(length)
    phase = 2 * np.pi * np.cumsum(pitch * (1 + drop * np.exp(-30 * t))) / RATE
    return np.sin(phase) * np.exp(-decay * t) * np.minimum(1, (length - t) / 0.01)


def _both(one, other):
    short, long = sorted((one, other), key=len)
    return long + np.pad(short, (0, len(long) - len(short)))


DRUMS = {
    "k": 0.75 * _both(_skin(0.3, 58, 2.5, 13), 0.25 * _burst(0.03, 90, 800, 5000)),
    "s": 0.42 * _both(_skin(0.12, 190, 0.4, 30), _burst(0.2, 20, 1200, 7500)),
    "h": 0.13 * _burst(0.06, 60, 6000, 14000),
    "o": 0.13 * _burst(0.25, 14, 5500, 14000),
    "t": 0.65 * _skin(0.35, 95, 0.8, 10),
    "T": 0.75 * _both(_skin(0.6, 62, 0.9, 6), 0.2 * _burst(0.08, 40, 300, 2500)),
    "r": 0.28 * _both(_skin(0.06, 1050, 0, 60), 0.5 * _skin(0.06, 1630, 0, 80)),
    "c": 0.35 * _burst(0.16, 24, 900, 3500),
    "x": 0.09 * _burst(0.09, 30, 4000, 9000),
}


def room(mix, length, share):
    """Adds the answer of a room to a stereo loop; what rings on after its end sounds at its start."""
    t, chance = seconds_of(length), np.random.default_rng(3)
    for side in mix:
        answer = np.zeros(len(side))
        answer[:len(t)] = chance.normal(0, 1, len(t)) * np.exp(-6.9 * t / length) * np.minimum(1, t / 0.02)
        spectrum = np.fft.rfft(answer)
        pitch = np.fft.rfftfreq(len(side), 1 / RATE)
        spectrum *= 1 / (1 + (250 / np.maximum(pitch, 1)) ** 2) / (1 + (pitch / 3500) ** 2)
        spectrum /= np.sqrt(np.mean(np.abs(spectrum) ** 2))
        side += share * np.fft.irfft(np.fft.rfft(side) * spectrum, len(side))


def _heard(wave):
    """Power over time, as the ear weighs it (ITU-R BS.1770). One channel is heard from both sides."""
    spectrum = np.fft.rfft(wave)
    pitch = np.fft.rfftfreq(wave.shape[-1], 1 / RATE)
    high = (pitch / 1500) ** 2
    spectrum *= pitch ** 2 / (pitch ** 2 + 38 ** 2) * (1 + 1.58 * high) / (1 + high)
    return np.atleast_2d(np.fft.irfft(spectrum, wave.shape[-1]) ** 2).sum(axis=0) * (2 if wave.ndim == 1 else 1)


def _averages(power, window):
    """Over each `window` seconds."""
    count = int(window * RATE)
    total = np.cumsum(np.concatenate(([0], power)))
    return (total[count:] - total[:-count]) / count


def loudness(wave, window=None):
    """In decibels below full scale: of the whole, or of its loudest `window` seconds."""
    power = _heard(wave)
    if window:
        power = _averages(np.pad(power, (0, max(0, int(window * RATE) - len(power)))), window).max()
    return 10 * np.log10(np.mean(power) + 1e-12) - 0.7


def evened(loop):
    """Brings loud and quiet moments nearer to each other."""
    power, half = _heard(loop), int(0.2 * RATE)
    around = _averages(np.concatenate((power[-half:], power, power[:half])), 2 * half / RATE)[:len(power)]
    return loop * (around / around.mean() + 0.05) ** -0.25


def leveled(wave, level, window=None):
    """At that loudness; what would come too near to full scale is rounded off."""
    for _ in range(3):
        wave = wave * 10 ** ((level - loudness(wave, window)) / 20)
        loud = np.abs(wave) > 0.6
        if not loud.any():
            break
        wave[loud] = np.sign(wave[loud]) * (0.6 + 0.25 * np.tanh((np.abs(wave[loud]) - 0.6) / 0.25))
    return wave

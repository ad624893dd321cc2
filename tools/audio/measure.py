"""How loud sounds are: as the ear weighs them (ITU-R BS.1770), from headphones and from a phone."""
import numpy as np

from synth import RATE

WINDOW = int(0.4 * RATE)  # in which the ear takes a loudness
SILENCE = 1e-12


def _weights(pitch):
    """Of power: the ear's, and the same from a speaker that loses 12 dB an octave below 500 Hz."""
    high = (pitch / 1500) ** 2
    ear = (pitch ** 2 / (pitch ** 2 + 38 ** 2) * (1 + 1.58 * high) / (1 + high)) ** 2
    return np.stack((ear, ear / (1 + (500 / np.maximum(pitch, 1)) ** 4)))


WEIGHTS = _weights(np.fft.rfftfreq(WINDOW, 1 / RATE))


def decibels(power):
    return 10 * np.log10(np.maximum(power, SILENCE)) - 0.7


def powers(wave, hop):
    """Of each window, by ear and from a phone. One channel is heard from both sides."""
    if wave.shape[1] < WINDOW:
        wave = np.pad(wave, ((0, 0), (0, WINDOW - wave.shape[1])))
    windows = np.lib.stride_tricks.sliding_window_view(wave, WINDOW, axis=1)[:, ::hop]
    found = [np.tensordot(np.abs(np.fft.rfft(windows[:, i:i + 50])) ** 2, WEIGHTS.T, 1).sum(axis=0)
             for i in range(0, windows.shape[1], 50)]
    return np.concatenate(found).T * 2 / WINDOW ** 2 * (2 if len(wave) == 1 else 1)


def integrated(power):
    """The loudness of the whole, for which silence doesn't count."""
    loud = power[decibels(power) > -70]
    return decibels(loud[decibels(loud) > decibels(loud.mean()) - 10].mean()) if len(loud) else -70


def peak(wave):
    """In decibels, also between the samples."""
    highest = 0
    for side in wave:
        at = int(np.abs(side).argmax())
        near = side[max(0, at - 2048):at + 2048]
        spectrum = np.fft.rfft(near * np.hanning(len(near)) if len(near) == 4096 else near)
        highest = max(highest, np.abs(side).max(), np.abs(np.fft.irfft(spectrum, 4 * len(near)) * 4).max())
    return 20 * np.log10(highest + 1e-6)

"""What the sound makers of this folder share: notes, noises, mixing, and WAV files."""
import os
import wave

import numpy as np

RATE = 44100


def tone(seconds, start, end, fade, bright=0.0):
    """A note that glides and dies away."""
    time = np.arange(int(seconds * RATE)) / RATE
    pitch = start * (end / start) ** (time / seconds)
    phase = 2 * np.pi * np.cumsum(pitch) / RATE
    return (np.sin(phase) + bright * np.sin(2 * phase) * np.exp(-time * 60)) * np.exp(-time * fade)


def noise(seconds, seed, dullness=24):
    """An even rush; the duller the softer."""
    raw = np.random.default_rng(seed).normal(0, 1, int(seconds * RATE))
    return np.convolve(raw, np.hanning(dullness) / dullness * 2, "same")


def knock(seconds, fade, seed, dullness=24):
    """A short dull noise, as of a switch."""
    rush = noise(seconds, seed, dullness)
    return rush * np.exp(-np.arange(len(rush)) / RATE * fade)


def mix(*parts):
    """Each part is its begin in seconds, its loudness and its samples."""
    length = max(int(begin * RATE) + len(samples) for begin, _, samples in parts)
    total = np.zeros(length)
    for begin, loudness, samples in parts:
        first = int(begin * RATE)
        total[first : first + len(samples)] += samples * loudness
    return total


def save(folder, name, samples, is_loop=False):
    """Below data/Sounds. What does not go on for ever begins and ends in silence, or it clicks."""
    folder = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..", "data", "Sounds", folder)
    os.makedirs(folder, exist_ok=True)
    if not is_loop:
        samples = samples * np.minimum(np.minimum(np.arange(len(samples)), np.arange(len(samples))[::-1]) / 60, 1)
    samples = samples / np.abs(samples).max() * 0.7
    with wave.open(os.path.join(folder, name + ".wav"), "wb") as file:
        file.setnchannels(1)
        file.setsampwidth(2)
        file.setframerate(RATE)
        file.writeframes((samples * 32767).astype("<i2").tobytes())

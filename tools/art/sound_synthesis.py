"""Shared by the sound scripts: synthesis, filters, mixing, loudness and files."""
import os
import subprocess
import wave

import numpy as np

RATE = 44100
SOUNDS = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..", "data", "Sounds")
HIGHEST_PEAK = 0.86 # -1.3 dB; lossy compression can raise peaks a little


# --- Sources ---


def clock(seconds, rate=RATE):
    return np.arange(int(seconds * rate)) / rate


def tone(seconds, start, end, fade, bright=0.0):
    """A decaying tone with a pitch glide."""
    time = clock(seconds)
    pitch = start * (end / start) ** (time / seconds)
    phase = 2 * np.pi * np.cumsum(pitch) / RATE
    return (np.sin(phase) + bright * np.sin(2 * phase) * np.exp(-time * 60)) * np.exp(-time * fade)


def noise(seconds, seed, dullness=24):
    """Low-pass filtered noise; `dullness` lowers the cutoff."""
    raw = np.random.default_rng(seed).normal(0, 1, int(seconds * RATE))
    return np.convolve(raw, np.hanning(dullness) / dullness * 2, "same")


def knock(seconds, fade, seed, dullness=24):
    """A short dull click, like a switch."""
    rush = noise(seconds, seed, dullness)
    return rush * np.exp(-np.arange(len(rush)) / RATE * fade)


def hiss(seconds, seed, low, high, rate=RATE):
    """Band-pass filtered white noise."""
    return band(np.random.default_rng(seed).normal(0, 1, int(seconds * rate)), low, high, rate)


def modes(seconds, pitches, fade, seed=0, spread=0.0):
    """Modal synthesis of a solid object: decaying (frequency, loudness) partials. Higher ones decay faster."""
    draw = np.random.default_rng(seed)
    time = clock(seconds)
    ringing = np.zeros(len(time))
    for pitch, loudness in pitches:
        at = pitch * (1 + draw.uniform(-spread, spread))
        ringing += loudness * np.sin(2 * np.pi * at * time + draw.uniform(0, 6)) * np.exp(-time * fade * (at / pitches[0][0]) ** 0.6)
    return ringing * np.minimum(1, time * 4000)


def periodic(seconds, seed, low, high):
    """Seamlessly looping noise."""
    return band(np.random.default_rng(seed).normal(0, 1, int(seconds * RATE)), low, high)


def motor(seconds, pitch, load, harmonics=14):
    """A small motor with gears. For a seamless loop, pitch and load must complete whole cycles."""
    time = clock(seconds)
    phase = 2 * np.pi * pitch * time + 0.5 * np.sin(2 * np.pi * load * time)
    return sum(np.sin(phase * step + step) / step**0.8 for step in range(1, harmonics)) * (1 + 0.25 * np.sin(2 * np.pi * load * time))


def drill():
    """A two-second loop of a drill in steel: motor, grinding and squealing."""
    time = clock(2)
    grinding = periodic(2, 5, 1500, 7500)
    squeal = np.sin(2 * np.pi * 2310 * time + 6 * np.sin(2 * np.pi * 3 * time)) * (0.5 + 0.5 * np.sin(2 * np.pi * 1.5 * time)) ** 2
    return 0.25 * motor(2, 96, 4) + 0.8 * grinding / grinding.std() * 0.3 * (1 + 0.8 * np.sin(2 * np.pi * 32 * time)) + 0.16 * squeal


# --- Processing ---


def band(samples, low, high, rate=RATE, slope=2):
    """Band-pass filter with soft slopes."""
    pitch = np.maximum(np.fft.rfftfreq(len(samples), 1 / rate), 1)
    keep = 1 / np.sqrt(1 + (low / pitch) ** (2 * slope)) / np.sqrt(1 + (pitch / high) ** (2 * slope))
    return np.fft.irfft(np.fft.rfft(samples) * keep, len(samples))


def mix(*parts):
    """Mixes parts, each (start in seconds, gain, samples)."""
    length = max(int(begin * RATE) + len(samples) for begin, _, samples in parts)
    total = np.zeros(length)
    for begin, loudness, samples in parts:
        first = int(begin * RATE)
        total[first : first + len(samples)] += samples * loudness
    return total


def room(samples, seconds, seed, wet, low=150, high=3500, rate=RATE):
    """Adds reverb: convolution with decaying noise that loses its high frequencies first."""
    length = int(seconds * rate)
    time = np.arange(length) / rate
    walls = np.random.default_rng(seed).normal(0, 1, length) * np.exp(-time * 6.9 / seconds) * np.minimum(1, time / 0.012)
    walls = 0.5 * band(walls, low, high, rate) + 0.5 * band(walls, low, high / 3, rate) * np.minimum(1, time / (0.25 * seconds))
    walls /= np.sqrt((walls**2).sum())
    size = len(samples) + length
    tail = np.fft.irfft(np.fft.rfft(samples, size) * np.fft.rfft(walls, size), size)
    return np.pad(samples, (0, length)) + wet * tail


# --- Loudness ---


def loudness(samples, rate=RATE):
    """Returns the loudness of the loudest 0.2 s in dBFS. Low frequencies count less, as in human hearing."""
    heard = band(np.pad(samples, (0, int(0.2 * rate))), 150, 9000, rate, 1) ** 2
    window = int(0.2 * rate)
    sums = np.cumsum(np.concatenate(([0.0], heard)))
    return 10 * np.log10(max((sums[window:] - sums[:-window]).max() / window, 1e-12))


def master(samples, wanted, rate=RATE):
    """Normalizes to the wanted loudness and soft-clips peaks."""
    samples = samples - samples.mean()
    for _ in range(6):
        samples = samples * 10 ** ((wanted - loudness(samples, rate)) / 20)
        over = np.abs(samples) > HIGHEST_PEAK * 0.7
        soft = HIGHEST_PEAK * (0.7 + 0.3 * np.tanh((np.abs(samples) / HIGHEST_PEAK - 0.7) / 0.3))
        samples = np.where(over, np.sign(samples) * soft, samples)
    return samples


def without_silence(samples):
    """Trims inaudible samples from the end."""
    heard = np.nonzero(np.abs(samples) > 0.0015 * np.abs(samples).max())[0]
    return samples[: heard[-1] + 1]


def edges(samples, rate=RATE, begin=0.0015, end=0.012):
    """Short fade-in and fade-out, which avoid clicks. Not for loops."""
    rise, fall = int(begin * rate), int(end * rate)
    samples = samples.copy()
    samples[:rise] *= np.linspace(0, 1, rise)
    samples[-fall:] *= np.linspace(1, 0, fall)
    return samples


# --- Files ---


def path(name, ending):
    file = os.path.join(SOUNDS, name + ending)
    os.makedirs(os.path.dirname(file), exist_ok=True)
    return file


def write_wav(file, samples, rate=RATE):
    """Writes samples; the columns of a 2D array are channels."""
    with wave.open(file, "wb") as out:
        out.setnchannels(1 if samples.ndim == 1 else samples.shape[1])
        out.setsampwidth(2)
        out.setframerate(rate)
        out.writeframes((np.clip(samples, -1, 1) * 32767).astype("<i2").tobytes())


def save(folder, name, samples, wanted=-18.0, is_loop=False, seconds=0):
    """Writes data/Sounds/FOLDER/NAME.wav, padded with silence to `seconds`."""
    samples = master(samples, wanted)
    if not is_loop:
        samples = edges(without_silence(samples))
        samples = np.pad(samples, (0, max(int(seconds * RATE) - len(samples), 0)))
    write_wav(path(os.path.join(folder, name), ".wav"), samples)


def save_ogg(name, samples, rate=RATE, quality=2):
    """Writes data/Sounds/NAME.ogg. The fixed serial number makes the output reproducible."""
    file = path(name, ".ogg")
    write_wav(file + ".wav", samples, rate)
    subprocess.run(["oggenc", "-Q", "-q", str(quality), "--serial", "1", "-o", file, file + ".wav"], check=True)
    os.remove(file + ".wav")

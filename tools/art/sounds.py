"""Makes all sounds: effects in mono, music loops in stereo. Needs python3-numpy and vorbis-tools.

    sounds.py [NAME ...]    only these, else all
"""
import pathlib
import subprocess
import sys
import wave

import numpy as np

rate = 44100
mixer = 1.9  # dB that the game takes off effects
key_peak = 0.36  # not higher, because clicks overlap
key_loudness = -16.2 + mixer  # LUFS at a fast run, four and a half above the music
clicks_a_second = 11
folder = pathlib.Path(__file__).resolve().parents[2] / "content" / "sounds"
notes = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}


def pitch(name):
    """'F#4' -> Hz"""
    step = notes[name[0]] + name.count("#") - name.count("b")
    return 440 * 2 ** ((step + 12 * int(name[-1]) - 57) / 12)


def span(seconds):
    return np.arange(int(seconds * rate)) / rate


def noise(seconds, seed=1):
    return np.random.default_rng(seed).uniform(-1, 1, int(seconds * rate))


def band(signal, low, high, soft=0.3):
    """Keeps what lies between two frequencies, with soft edges."""
    spectrum = np.fft.rfft(signal, len(signal) * 2)
    f = np.maximum(np.fft.rfftfreq(len(signal) * 2, 1 / rate), 1e-3)
    gain = 1 / (1 + (low / f) ** (2 / soft)) if low else 1
    gain = gain / (1 + (f / high) ** (2 / soft))
    return np.fft.irfft(spectrum * gain)[: len(signal)]


def glide(start, end, seconds, speed=5.0):
    """The phase of a tone that slides from one frequency to another."""
    t = span(seconds)
    f = end + (start - end) * np.exp(-t * speed / seconds)
    return 2 * np.pi * np.cumsum(f) / rate


def fade(signal, start=0.001, end=0.01):
    signal = signal.copy()
    a, b = int(start * rate), int(end * rate)
    shape = np.ones(signal.shape[0])
    shape[:a] = np.linspace(0, 1, a)
    shape[-b:] *= np.linspace(1, 0, b)
    return signal * (shape if signal.ndim == 1 else shape[:, None])


def mix(*pieces):
    """(seconds from the start, signal) added up."""
    out = np.zeros(max(int(at * rate) + len(s) for at, s in pieces))
    for at, s in pieces:
        out[int(at * rate) : int(at * rate) + len(s)] += s
    return out


def heard(signal):
    """The power of a signal as an ear hears it (BS.1770), from both sides."""
    s = 1j * np.maximum(np.fft.rfftfreq(len(signal), 1 / rate), 1)
    head, low = s / 1682, s / 38.14
    head = (1.585 * head**2 + 1.779 * head + 1) / (head**2 + 1.414 * head + 1)
    low = low**2 / (low**2 + 1.999 * low + 1)
    return 2 * np.fft.irfft(np.fft.rfft(signal) * head * low, len(signal)) ** 2


def lufs(power):
    return -0.691 + 10 * np.log10(power)


def rounded(signal, most, wanted, power):
    """(signal, peak) of a sound that gets its loudness by rounding off what is too high for that."""
    for _ in range(60):
        signal = signal * 10 ** ((wanted - lufs(power(np.tanh(signal) * most))) / 20)
    signal = np.tanh(signal) * most
    return signal, np.abs(signal).max()


def loud(signal, level):
    """(signal, peak) of an effect whose loudest 0.4 s are so loud in the game, in LUFS. The music has -21."""
    def power(signal):
        window = int(0.4 * rate)
        total = np.cumsum(np.concatenate([np.zeros(1), heard(np.pad(signal, (0, window)))]))
        return (total[window:] - total[:-window]).max() / window

    signal = signal / np.abs(signal).max()
    peak = 10 ** ((level + mixer - lufs(power(signal))) / 20)
    return (signal, peak) if peak < 0.9 else rounded(signal, 0.95, level + mixer, power)


def typed(signal):
    """(signal, peak) of a click that is as loud as all others at a fast run."""
    signal = fade(signal, 0.0005, 0.015)
    return rounded(signal, key_peak, key_loudness, lambda s: heard(s).sum() / rate * clicks_a_second)


# ---- Instruments: (frequency, seconds) -> signal


def mallet(f, seconds=0.5):
    t = span(max(seconds, 0.45))
    return (np.sin(2 * np.pi * f * t) * np.exp(-t * 7) + 0.3 * np.sin(2 * np.pi * 4 * f * t) * np.exp(-t * 22)
            + 0.06 * np.sin(2 * np.pi * 9.2 * f * t) * np.exp(-t * 60))


def bell(f, seconds=0.9):
    t = span(max(seconds, 0.9))
    swing = np.sin(2 * np.pi * f * 3.5 * t) * 1.1 * np.exp(-t * 9)
    return np.sin(2 * np.pi * f * t + swing) * np.exp(-t * 5)


def pluck(f, seconds=0.4):
    t = span(max(seconds, 0.35))
    out = sum(np.sin(2 * np.pi * f * k * t) / k**1.3 * np.exp(-t * (5 + 3.5 * k)) for k in range(1, 8) if f * k < 9000)
    return out * 0.8


def flute(f, seconds):
    t = span(seconds + 0.12)
    wobble = 0.004 * np.sin(2 * np.pi * 5.2 * t) * np.clip((t - 0.18) * 4, 0, 1)
    p = 2 * np.pi * np.cumsum(f * (1 + wobble)) / rate
    body = np.sin(p) + 0.22 * np.sin(2 * p) + 0.12 * np.sin(3 * p) + 0.03 * np.sin(5 * p)
    return body * np.clip(t / 0.03, 0, 1) * np.clip((seconds + 0.12 - t) / 0.12, 0, 1) * (0.8 + 0.2 * np.exp(-t * 6)) * 0.7


def reed(f, seconds):
    t = span(seconds + 0.08)
    wobble = 0.007 * np.sin(2 * np.pi * 5.8 * t) * np.clip((t - 0.1) * 5, 0, 1)
    p = 2 * np.pi * np.cumsum(f * (1 + wobble - 0.03 * np.exp(-t * 40))) / rate
    body = np.sin(p) + 0.5 * np.sin(3 * p) + 0.28 * np.sin(5 * p) + 0.12 * np.sin(2 * p) + 0.1 * np.sin(7 * p)
    return body * np.clip(t / 0.025, 0, 1) * np.clip((seconds + 0.08 - t) / 0.08, 0, 1) * 0.5


def bass(f, seconds):
    t = span(seconds + 0.05)
    p = 2 * np.pi * f * t
    body = np.sin(p) + 0.45 * np.sin(2 * p) * np.exp(-t * 5) + 0.2 * np.sin(3 * p) * np.exp(-t * 9)
    return np.tanh(body * 1.2) * np.clip(t / 0.006, 0, 1) * np.clip((seconds + 0.05 - t) / 0.05, 0, 1) * np.exp(-t * 1.2)


def growl(f, seconds):
    t = span(seconds + 0.04)
    body = sum(np.sin(2 * np.pi * f * k * t) / k * np.exp(-t * k * 1.6) for k in range(1, 12))
    return np.tanh(body * 0.9) * np.clip(t / 0.004, 0, 1) * np.clip((seconds + 0.04 - t) / 0.04, 0, 1)


def pad(f, seconds):
    t = span(seconds + 0.5)
    out = 0
    for detune in (0.997, 1.0, 1.0035):
        p = 2 * np.pi * f * detune * t
        out = out + np.sin(p + detune * 40) + 0.35 * np.sin(2 * p) + 0.14 * np.sin(3 * p) + 0.05 * np.sin(4 * p)
    return out / 3 * np.clip(t / 0.25, 0, 1) * np.clip((seconds + 0.5 - t) / 0.5, 0, 1)


def kick(_=0, seconds=0.28):
    t = span(seconds)
    return np.sin(glide(150, 46, seconds, 14)) * np.exp(-t * 13) + 0.15 * band(noise(seconds, 3), 800, 5000) * np.exp(-t * 260)


def clap(_=0, seconds=0.22):
    t = span(seconds)
    bursts = sum(np.exp(-np.clip(t - d, 0, None) * 90) * (t >= d) for d in (0, 0.011, 0.022)) + 0.7 * np.exp(-t * 24)
    return band(noise(seconds, 5), 900, 6500) * bursts * 0.6


def hat(_=0, seconds=0.07):
    return band(noise(seconds, 7), 6500, 15000) * np.exp(-span(seconds) * 70)


def shaker(_=0, seconds=0.1):
    t = span(seconds)
    return band(noise(seconds, 9), 4200, 12000) * np.clip(t / 0.02, 0, 1) * np.exp(-t * 38)


def tom(f=110, seconds=0.35):
    t = span(seconds)
    return np.sin(glide(f * 1.7, f, seconds, 12)) * np.exp(-t * 10) + 0.1 * band(noise(seconds, 11), 300, 2500) * np.exp(-t * 80)


def block(f=900, seconds=0.09):
    t = span(seconds)
    return (np.sin(2 * np.pi * f * t) + 0.4 * np.sin(2 * np.pi * f * 2.7 * t)) * np.exp(-t * 60)


# ---- Effects


def key(body, click, depth, bright, seed):
    """A switch bottoming out: a short knock of the case, a click of the cap, a softer one on the way up."""
    t = span(0.1)
    knock = np.sin(glide(body * 1.5, body, 0.1, 9)) * np.exp(-t * 48) * depth
    case = np.sin(2 * np.pi * body * 2.32 * t) * np.exp(-t * 60) * depth * 0.7
    top = band(noise(0.1, seed), click * 0.6, click * 1.7) * np.exp(-t * 130) * bright * 3
    back = band(noise(0.1, seed + 1), click * 0.9, click * 2.2) * np.exp(-np.clip(t - 0.031, 0, None) * 200) * (t > 0.031)
    return fade(knock + case + top + back * bright * 0.3, 0.0005, 0.02)


def creamy(i):
    """The key that everybody hears all day: a dry wooden knock, more case than cap, each of the eight in its own place."""
    t = span(0.11)
    tune = 1 + 0.03 * ((i * 3) % 8 - 3.5)
    case = sum(np.sin(2 * np.pi * f * tune * t) * np.exp(-t * fall) * strength
               for f, fall, strength in ((262, 52, 1.0), (433, 66, 0.75), (689, 90, 0.5), (1047, 130, 0.28)))
    floor = band(noise(0.11, 400 + i), 260, 1500) * np.exp(-t * 105) * 1.3
    cap = band(noise(0.11, 410 + i), 1500, 4200) * np.exp(-t * 170) * 4
    rise = band(noise(0.11, 420 + i), 500, 1900) * np.exp(-np.clip(t - 0.05, 0, None) * 170) * (t > 0.05) * 0.14
    return case + floor + cap + rise


def tones(instrument, *steps):
    """(when, note, loudness)"""
    return mix(*((at, instrument(pitch(n) if isinstance(n, str) else n) * loud) for at, n, loud in steps))


def thud(high, low, seconds, fall, seed):
    """Something soft and heavy: its bass, the overtones that small speakers have of it, and what rubs."""
    t = span(seconds)
    return (np.sin(glide(high, low, seconds, 10)) * np.exp(-t * fall)
            + 0.9 * np.sin(glide(high * 3.1, low * 4.2, seconds, 10)) * np.exp(-t * fall * 1.5)
            + 1.2 * band(noise(seconds, seed), 280, 1700) * np.exp(-t * fall * 1.8))


def hit():
    """A blade or a fist: short, with an edge."""
    t = span(0.2)
    edge = np.sin(2 * np.pi * 1870 * t) + 0.6 * np.sin(2 * np.pi * 2910 * t)
    return thud(270, 100, 0.2, 24, 21) + band(noise(0.2, 22), 1200, 5200) * np.exp(-t * 60) * 0.9 + edge * np.exp(-t * 55) * 0.14


def hit_heavy():
    """A hammer, a shield, a monster's club: a hit, then the thud of the ground."""
    return mix((0, thud(190, 62, 0.42, 11, 81) * 1.2), (0, band(noise(0.2, 82), 700, 3000) * np.exp(-span(0.2) * 45)), (0.07, thud(150, 70, 0.3, 16, 83) * 0.45))


def hit_soft():
    """A banana: a wet slap, then it gives way."""
    slap = band(noise(0.2, 84), 500, 2600) * np.exp(-span(0.2) * 32)
    return mix((0, slap), (0.015, drop(340, 820, 0.13, 0.6)), (0.1, drop(620, 300, 0.12, 0.35)))


def air(seconds, low, high, middle, width, seed):
    """The whoosh of something that is swung."""
    t = span(seconds)
    return band(noise(seconds, seed), low, high) * np.exp(-((t - middle) / width) ** 2)


def swing():
    return air(0.24, 500, 2600, 0.09, 0.05, 26) + air(0.24, 2200, 6000, 0.12, 0.035, 27) * 0.6


def swing_heavy():
    return air(0.42, 260, 900, 0.19, 0.09, 85) + air(0.42, 700, 1900, 0.23, 0.055, 86) * 0.7


def swing_soft():
    t = span(0.2)
    return air(0.2, 400, 1500, 0.07, 0.04, 87) + np.sin(glide(330, 610, 0.2, 2)) * np.exp(-((t - 0.08) / 0.04) ** 2) * 0.35


def zap():
    t = span(0.26)
    return np.tanh(2 * np.sin(glide(1900, 260, 0.26, 9) + 2 * np.sin(2 * np.pi * 90 * t))) * np.exp(-t * 13)


def jump():
    t = span(0.24)
    rise = 300 + 420 * (t / 0.24) ** 0.7
    p = 2 * np.pi * np.cumsum(rise) / rate
    return (np.sin(p) + 0.2 * np.sin(2 * p)) * np.clip(t / 0.008, 0, 1) * np.exp(-t * 11) * 0.8 \
        + band(noise(0.24, 22), 600, 3000) * np.exp(-t * 30) * 0.15


def splash():
    """Paint over the whole figure: a wet slap and a rising bubble."""
    wet = band(noise(0.4, 71), 500, 3200) * np.exp(-span(0.4) * 11)
    return mix((0, wet * 0.8), (0.05, fade(np.sin(glide(260, 720, 0.26)) * np.exp(-span(0.26) * 9), 0.001, 0.08)))


def land():
    return thud(180, 80, 0.2, 27, 23)


def hero_land():
    t = span(0.9)
    boom = np.sin(glide(140, 38, 0.9, 16)) * np.exp(-t * 7)
    crack = thud(230, 90, 0.5, 12, 28)
    dust = band(noise(0.9, 24), 300, 2200) * np.exp(-t * 8)
    return mix((0, np.tanh(boom + 0.9 * dust)), (0, crack * 0.9), (0.03, tones(block, (0, 620, 0.25), (0.05, 780, 0.2), (0.11, 560, 0.14))))


def heartbeat():
    """Loops. The second beat is the softer one."""
    beat = thud(125, 52, 0.3, 15, 25)
    return circle(0.86, (0, fade(beat, 0.002, 0.05)), (0.24, fade(beat, 0.002, 0.05) * 0.7))


def death():
    pieces = [(0, "A4", 0.8), (0.11, "F#4", 0.75), (0.22, "D#4", 0.7)]
    t = span(0.5)
    sink = np.sin(glide(262, 105, 0.5, 3.2) + 0.5 * np.sin(2 * np.pi * 13 * t)) * np.exp(-t * 5) * 0.7
    return mix((0, tones(pluck, *pieces)), (0.33, sink), (0, hit() * 0.5))


def explosion():
    t = span(0.9)
    boom = np.sin(glide(120, 34, 0.9, 12)) * np.exp(-t * 6)
    burst = band(noise(0.9, 33), 260, 2600) * np.exp(-t * 7)
    pop = band(noise(0.9, 34), 900, 6000) * np.exp(-t * 60)
    return np.tanh(boom + 2.4 * burst + pop)


def warning():
    t = span(0.26)
    horn = sum(np.sin(2 * np.pi * f * k * t) / k for f in (440, 554.4) for k in (1, 2, 3, 4)) * 0.4
    horn = np.tanh(horn) * np.clip(t / 0.012, 0, 1) * np.clip((0.26 - t) / 0.05, 0, 1)
    return mix((0, horn), (0.32, horn), (0.64, horn))


def countdown_tick():
    return tones(mallet, (0, "A4", 1.0), (0, "A5", 0.4))


def countdown_go():
    return tones(bell, (0, "A5", 1.0), (0, "C#6", 0.7), (0, "E6", 0.6), (0.0, "A4", 0.7))


def sweep(up):
    t = span(0.2)
    share = t / 0.2 if up else 1 - t / 0.2
    tone = np.sin(2 * np.pi * np.cumsum(340 + 420 * share**1.5) / rate) * np.sin(np.pi * t / 0.2) ** 0.8 * 0.5
    air = band(noise(0.2, 30), 900, 5000) * np.sin(np.pi * t / 0.2) ** 2 * 0.3
    end = mallet(pitch("E6" if up else "A5")) * 0.35
    return mix((0, tone + air), (0.13, end))


def drop(low, high, seconds, loud=1.0):
    """A bubble that closes."""
    t = span(seconds)
    return np.sin(glide(low, high, seconds, 3)) * np.clip(t / 0.003, 0, 1) * np.exp(-t * 4 / seconds) * loud


def key_sounds():
    """The keys of the shop, three clicks each: a soft key with something of its own."""
    soft = lambda pitch, seed: key(pitch, 2200, 0.6, 0.3, seed)
    crunch = lambda low, high, seconds, fall, seed: band(noise(seconds, seed), low, high) * np.exp(-span(seconds) * fall)
    kinds = {
        "chocolate": lambda i: key(128 + 12 * i, 1500, 1.0, 0.3, 101 + i),
        "candy": lambda i: mix((0, soft(300, 111 + i)), (0, mallet(pitch(("E6", "G6", "B6")[i]))[: rate // 9] * 0.4)),
        "clacky": lambda i: key(245 + 25 * i, 3900 + 300 * i, 0.6, 2.6, 121 + i),
        "premium": lambda i: mix((0, key(150 + 8 * i, 1900, 1.0, 0.3, 131 + i)), (0.01, bell(pitch(("D6", "F#6", "A6")[i]))[: rate // 4] * 0.14)),
        "water": lambda i: mix((0, soft(210, 141 + i) * 0.5), (0, drop(330 + 90 * i, 900 + 130 * i, 0.11))),
        "bubble": lambda i: mix((0, soft(380, 151 + i) * 0.2), (0, drop(520 + 120 * i, 1700 + 200 * i, 0.055))),
        "christmas": lambda i: mix((0, soft(260, 161 + i) * 0.5), (0, (bell(pitch(("A5", "F#5", "D6")[i])) + 0.5 * bell(pitch("A6")))[: rate // 5] * 0.5)),
        "lava": lambda i: mix((0, thud(150 + 15 * i, 75, 0.16, 20, 231 + i)), (0.01, crunch(700, 3800, 0.1, 48, 171 + i))),
        "honey": lambda i: mix((0, drop(470 - 35 * i, 255, 0.14)), (0.02, crunch(300, 1200, 0.09, 40, 181 + i) * 0.35)),
        "slime": lambda i: mix((0, drop(180 + 25 * i, 420, 0.09, 0.7)), (0.03, drop(500, 230 + 30 * i, 0.08, 0.6)), (0, crunch(500, 2100, 0.1, 42, 191 + i) * 0.5)),
        "snow": lambda i: mix(*((0.017 * k, crunch(1500, 6200, 0.05, 85, 201 + i * 5 + k) * (1 - 0.2 * k)) for k in range(4)), (0, soft(170, 221 + i) * 0.4)),
    }
    return {f"keys/{name}_{i + 1}": lambda make=make, i=i: typed(make(i)) for name, make in kinds.items() for i in range(3)}


def reels():
    """Pegs that tick past a spring, a loop of one second."""
    out = np.zeros(rate)
    for i in range(24):
        tick = block(820 + 160 * (i % 3), 0.05) * (1 if i % 2 == 0 else 0.7)
        np.add.at(out, (np.arange(len(tick)) + i * rate // 24) % rate, tick)
    hum = np.sin(2 * np.pi * 96 * span(1)) + 0.5 * np.sin(2 * np.pi * 192 * span(1))
    return out + hum * 0.12


def reel_stop(note):
    return mix((0, key(150, 2200, 1.0, 0.5, 51)), (0.01, bell(pitch(note), 0.5) * 0.6))


def glass(seed):
    crash = band(noise(0.35, seed), 2500, 14000) * np.exp(-span(0.35) * 14)
    rng = np.random.default_rng(seed)
    shards = [(at, bell(rng.uniform(1800, 4200), 0.3) * rng.uniform(0.2, 0.5)) for at in rng.uniform(0.02, 0.4, 9)]
    return mix((0, crash), *shards)


def circle(seconds, *pieces):
    """A loop without a seam from (when, signal) pieces: what reaches past its end goes on at its start."""
    out = np.zeros(int(seconds * rate))
    for at, s in pieces:
        np.add.at(out, (np.arange(len(s)) + int(at * rate)) % len(out), s)
    return out


def treadmill(tone, beat):
    """A motor, the belt it pulls, and feet on it."""
    seconds = beat * 8
    t = span(seconds)
    turns = lambda f: round(f * seconds) / seconds  # whole ones, so that it loops
    motor = sum(np.sin(2 * np.pi * turns(tone * k) * t + k) * strength for k, strength in ((1, 0.5), (2, 0.6), (4, 0.7), (5, 0.5), (7, 0.4), (9, 0.2)))
    motor *= 1 + 0.25 * np.sin(2 * np.pi * turns(1 / beat) * t)
    belt = fade(band(noise(seconds + 0.3, 299), 500, 2400), 0.3, 0.3)
    foot = lambda i: fade(thud(150 if i % 2 else 170, 90, 0.16, 30, 300 + i), 0.002, 0.05)
    return circle(seconds, (0, motor * 0.1), (0, belt * 0.12), *((i * beat, foot(i) * 0.5) for i in range(8)))


def steps():
    """Soft soles, no two steps alike."""
    pat = lambda i: thud(200 + 12 * (i % 3), 110, 0.1, 55, 320 + i) + band(noise(0.1, 340 + i), 900, 3200) * np.exp(-span(0.1) * 90) * 0.5
    return circle(1.6, *((i * 0.2, fade(pat(i), 0.002, 0.02) * (1 if i % 2 else 0.85)) for i in range(8)))


def scream(high, fall, wobble, seconds):
    """A toy that is knocked over: 'waaah', more funny than hurt."""
    t = span(seconds)
    f = high * (1 - fall * (t / seconds) ** 1.6) * (1 + wobble * np.sin(2 * np.pi * 9 * t)) * (1 - 0.35 * np.exp(-t * 30))
    p = 2 * np.pi * np.cumsum(f) / rate
    voice = sum(np.sin(k * p) / k**0.7 for k in range(1, 14))
    open_mouth = band(voice, 650, 1150, 0.5) + 0.7 * band(voice, 1500, 2100, 0.5) + 0.25 * band(voice, 2600, 3600, 0.5)
    return open_mouth * np.clip(t / 0.03, 0, 1) * np.clip((seconds - t) / 0.18, 0, 1) ** 1.5


def fading(note):
    """A tile that thins out under the feet."""
    return mix((0, mallet(pitch(note), 0.6)), (0.03, band(noise(0.45, 341), 3000, 9000) * np.sin(np.pi * span(0.45) / 0.45) ** 2 * 0.16))


def bounce(low):
    t = span(0.42)
    f = low * (1 + 1.5 * (t / 0.42) ** 0.6) * (1 + 0.09 * np.sin(2 * np.pi * 21 * t) * np.exp(-t * 6))
    p = 2 * np.pi * np.cumsum(f) / rate
    return (np.sin(p) + 0.45 * np.sin(2 * p) + 0.2 * np.sin(3 * p)) * np.clip(t / 0.004, 0, 1) * np.exp(-t * 7.5)


def gate_hum():
    """A shimmer that breathes; a loop of two seconds."""
    t = span(2)
    chord = sum(np.sin(2 * np.pi * f * t + 2 * np.sin(np.pi * n * t)) * strength
                for f, n, strength in ((147, 1, 0.6), (220, 2, 0.8), (293.5, 1, 1.0), (440, 3, 0.7), (587.5, 2, 0.5), (880, 1, 0.2)))
    return chord * (0.8 + 0.2 * np.sin(np.pi * t * 2))


def checkpoint():
    """Two warm strokes, a fourth apart: so far you are safe."""
    return mix((0, tones(mallet, (0, "A4", 0.9), (0, "A3", 0.4), (0.13, "D5", 1.0), (0.13, "D4", 0.5))), (0.13, flute(pitch("D5"), 0.3) * 0.22))


def respawn():
    """A soft plop."""
    return mix((0, drop(250, 640, 0.13)), (0.06, drop(420, 860, 0.1, 0.35)), (0, band(noise(0.09, 88), 400, 1400) * np.exp(-span(0.09) * 60) * 0.3))


def clock():
    return circle(2, (0, block(1900, 0.05)), (0, block(620, 0.07) * 0.5), (1, block(1550, 0.05) * 0.9), (1, block(520, 0.07) * 0.5))


def owl_song():
    """As long as the owl looks away."""
    steps = "E5 G5 A5 G5 E5 D5 C5 D5 E5 G5 E5 D5 C5 A4 C5 D5 E5 E5 D5 D5 C5".split()
    return mix(*((i * 0.25, flute(pitch(note), 0.24) * 0.8) for i, note in enumerate(steps)), *((i * 0.5, pluck(pitch(n), 0.4) * 0.5) for i, n in enumerate("C4 G4 A4 G4 F4 G4 C4 G4 F4 G4 C4".split())))


effects = {  # name: (signal, peak)
    **{f"key_click_{i + 1}": lambda i=i: typed(creamy(i)) for i in range(8)},
    "ui_click": lambda: (mix((0, mallet(pitch("G5"))[: rate // 8] * 0.8), (0, key(420, 5000, 0.4, 0.6, 49))), 0.55),
    "hit": lambda: loud(hit(), -16),
    "swing": lambda: loud(swing(), -18.5),
    "hit_heavy": lambda: loud(hit_heavy(), -15),
    "hit_soft": lambda: loud(hit_soft(), -17.5),
    "swing_heavy": lambda: loud(swing_heavy(), -18.5),
    "swing_soft": lambda: loud(swing_soft(), -20),
    "zap": lambda: (zap(), 0.45),
    "explosion": lambda: loud(explosion(), -13.5),
    "coin": lambda: loud(tones(bell, (0, "F#6", 0.8), (0.06, "D6", 1.0), (0.13, "A6", 0.5)), -17.5),
    "cups": lambda: loud(tones(bell, (0, "D5", 0.7), (0.09, "F#5", 0.75), (0.18, "A5", 0.8), (0.29, "D6", 1.0), (0.29, "F#6", 0.5),
                            (0.42, "A6", 0.3)), -17.5),
    "cup": lambda: loud(fade(tones(mallet, (0, "A5", 0.7), (0.05, "D6", 1.0))[: rate // 4], 0.001, 0.15), -25),
    "level_up": lambda: loud(fade(tones(pluck, (0, "D5", 0.8), (0.06, "F#5", 0.8), (0.12, "A5", 0.9), (0.19, "D6", 1.0), (0.19, "F#6", 0.4))[: rate // 2], 0.001, 0.2), -18),
    "checkpoint": lambda: loud(checkpoint(), -18),
    "jump": lambda: (jump(), 0.36),
    "splash": lambda: loud(splash(), -16),
    "land": lambda: loud(land(), -20.5),
    "hero_land": lambda: loud(hero_land(), -15),
    "death": lambda: loud(death(), -16),
    "respawn": lambda: loud(respawn(), -21),
    "warning": lambda: (warning(), 0.32),
    "countdown_tick": lambda: (countdown_tick(), 0.62),
    "countdown": lambda: (mix((0, countdown_tick()), (1, countdown_tick()), (2, countdown_tick()), (3, countdown_go())), 0.68),
    "heartbeat": lambda: loud(heartbeat(), -16.5),
    "reels": lambda: (reels(), 0.4),
    "reel_stop_1": lambda: (reel_stop("G4"), 0.62),
    "reel_stop_2": lambda: (reel_stop("C5"), 0.62),
    "reel_stop_3": lambda: (reel_stop("E5"), 0.64),
    "spin_lost": lambda: (tones(pluck, (0, "E4", 0.8), (0.16, "D#4", 0.8), (0.32, "D4", 0.9), (0.32, "A3", 0.5)), 0.5),
    "spin_won": lambda: loud(tones(bell, (0, "G5", 0.8), (0.1, "C6", 0.9), (0.2, "E6", 1.0), (0.2, "G5", 0.4)), -15.5),
    "spin_jackpot": lambda: loud(mix(*((i * 0.085, bell(pitch(n)) * (0.5 + i * 0.05)) for i, n in enumerate(("C5", "E5", "G5", "C6", "E5", "G5", "C6", "E6"))),
                                 (0.7, tones(bell, (0, "G6", 0.8), (0, "E6", 0.8), (0, "C6", 0.9), (0, "C5", 0.6), (0.18, "C7", 0.35)))), -13),
    "glass_1": lambda: loud(glass(71), -15),
    "glass_2": lambda: loud(glass(73), -15),
    "owl_song": lambda: (owl_song(), 0.36),
    "treadmill_1": lambda: loud(treadmill(74, 0.25), -22.5),
    "treadmill_2": lambda: loud(treadmill(83, 0.22), -22.5),
    "treadmill_3": lambda: loud(treadmill(66, 0.28), -22.5),
    "steps": lambda: loud(steps(), -26),
    "gate_hum": lambda: (gate_hum(), 0.3),
    "clock": lambda: (clock(), 0.3),
    "scream_1": lambda: loud(scream(620, 0.45, 0.05, 0.5), -17),
    "scream_2": lambda: loud(scream(480, 0.3, 0.09, 0.4), -17),
    "scream_3": lambda: loud(scream(760, 0.6, 0.03, 0.6), -17),
    "fading_1": lambda: (fading("E5"), 0.5),
    "fading_2": lambda: (fading("G5"), 0.5),
    "fading_3": lambda: (fading("A5"), 0.5),
    "bounce_1": lambda: (bounce(150), 0.6),
    "bounce_2": lambda: (bounce(175), 0.6),
    "popup_open": lambda: (sweep(True), 0.354),
    "popup_close": lambda: (sweep(False), 0.319),
    **key_sounds(),
}
loops = {"treadmill_1", "treadmill_2", "treadmill_3", "steps", "heartbeat", "gate_hum", "clock", "reels"}


# ---- Music: loops whose end runs into their beginning


class Song:
    def __init__(self, beats_a_minute, beats):
        self.beat = 60 / beats_a_minute
        self.beats = beats
        self.length = int(round(beats * self.beat * rate))
        self.dry = np.zeros((self.length, 2))
        self.wet = np.zeros((self.length, 2))

    def put(self, beat, signal, loud, side=0.0, room=0.2):
        start = int(beat * self.beat * rate) % self.length
        fits = self.length - start
        both = signal[:, None] * np.array([np.cos((side + 1) * np.pi / 4), np.sin((side + 1) * np.pi / 4)]) * loud * 1.4
        for track, part in ((self.dry, both), (self.wet, both * room)):
            track[start : start + len(part)] += part[:fits]
            track[: max(0, len(part) - fits)] += part[fits:]

    def tune(self, instrument, text, loud, at=0.0, side=0.0, room=0.25, hold=0.95):
        """'E5 G5:2 -:.5 C5' - a note with its beats (1 when left out), - for silence, | where a bar must end."""
        start = at
        for word in text.split():
            assert word != "|" or (at - start) % 4 == 0, f"bar of {(at - start) % 4} beats before {text[:40]}"
            name, _, beats = word.partition(":")
            beats = float(beats or 1)
            if name not in ("-", "|"):
                self.put(at, instrument(pitch(name), beats * self.beat * hold), loud, side, room)
            at += 0 if name == "|" else beats

    def chords(self, instrument, text, loud, beats, side=0.0, room=0.35):
        for i, word in enumerate(text.split()):
            for k, name in enumerate(word.split("+")):
                self.put(i * beats, instrument(pitch(name), beats * self.beat), loud, side + (k - 1) * 0.35, room)

    def drum(self, instrument, pattern, loud, step=0.5, side=0.0, room=0.08, rests=()):
        """'x..x' repeated to the end; o is a softer stroke. In some bars it rests, as ears need to."""
        count = int(round(self.beats / step))
        for i in range(count):
            stroke = pattern[i % len(pattern)]
            if stroke in "xo" and int(i * step) // 4 not in rests:
                self.put(i * step, instrument(), loud * (1 if stroke == "x" else 0.5), side, room)

    def done(self, peak):
        t = np.arange(self.length) / rate
        tail = np.stack([band(noise(self.length / rate + 0.001, seed)[: self.length], 250, 5200) * np.exp(-t * 5.5) for seed in (61, 62)], 1)
        tail[: int(0.012 * rate)] = 0
        tail /= np.sqrt((tail**2).sum(0))
        room = np.fft.irfft(np.fft.rfft(self.wet, axis=0) * np.fft.rfft(tail, axis=0), self.length, axis=0)
        out = self.dry + room
        out -= out.mean(0)
        out = out / np.percentile(np.abs(out), 99.9)
        out = np.tanh(out * 0.85)  # rounds off the few highest peaks
        return out / np.abs(out).max() * peak


def home():
    """Mellow: friends in the living room."""
    order = "C Am7 F G C Am Dm G7 F G F G Em Am Dm G7 C6 C6 C Am7 F G C Am Dm G7 F G Am Em F C6 Dm Am F G".split()
    chords = {  # pad, bass with its fifth, broken chord
        "C": ("E3+G3+B3", "C2 G2", "C4 E4 G4 B4"), "Am7": ("E3+G3+C4", "A1 E2", "A3 E4 G4 C5"), "F": ("F3+A3+C4", "F2 C3", "F3 C4 A4 C5"),
        "G": ("G3+B3+D4", "G2 D3", "G3 D4 B4 D5"), "Am": ("E3+A3+C4", "A1 E2", "A3 E4 A4 C5"), "Dm": ("F3+A3+D4", "D2 A2", "D4 F4 A4 D5"),
        "G7": ("F3+G3+B3", "G2 D3", "G3 D4 F4 B4"), "Em": ("E3+G3+B3", "E2 B2", "E4 G4 B4 E5"), "C6": ("E3+G3+C4", "C2 G2", "C4 E4 G4 C5")}
    s = Song(92, 4 * len(order))
    s.chords(pad, " ".join(chords[c][0] for c in order), 0.085, 4)
    for i, c in enumerate(order):
        low, fifth = chords[c][1].split()
        s.tune(bass, f"{low}:1.5 {low}:.5 {fifth}:1 {low}:1", 0.3, i * 4, room=0.03)
        for k, name in enumerate(chords[c][2].split()):
            s.put(i * 4 + k + 0.5, pluck(pitch(name), 0.3), 0.13, -0.3, 0.3)
    theme = """E5 G5:.5 A5:.5 G5:1.5 E5:.5 | C5 E5:.5 G5:.5 E5:2 | F5 A5:.5 C6:.5 A5:1.5 G5:.5 | D5 G5:.5 F5:.5 D5:2 |
               E5 G5:.5 A5:.5 B5:1.5 G5:.5 | A5 G5:.5 E5:.5 C5:2 | D5 F5:.5 A5:.5 G5:1.5 F5:.5 | D5 E5:.5 F5:.5 D5:2 |
               A5 G5:.5 F5:.5 C5:2 | B4:.5 D5:.5 G5 F5 D5"""
    s.tune(mallet, theme, 0.34, side=0.15)
    s.tune(flute, """A5:1.5 G5:.5 F5 C5 | B4 D5 G5:2 | G5:1.5 A5:.5 B5 G5 | C6:1.5 B5:.5 A5:2 |
                     F5:1.5 E5:.5 D5 A5 | G5:1.5 F5:.5 D5:2 | E5:1.5 D5:.5 E5 G5 | C5:3 -:1""", 0.2, 4 * 10, side=-0.15, room=0.4)
    s.tune(pluck, theme, 0.42, 4 * 18, side=0.15)
    s.tune(flute, "G4:4 | E4:4 | A4:4 | B4:4 | G4:4 | A4:4 | F4:4 | B4:4 | A4:4 | G4:3", 0.08, 4 * 18, side=-0.35, room=0.45)
    s.tune(mallet, """C5:1.5 B4:.5 C5 E5 | B4:2 G4:2 | A4:1.5 G4:.5 A4 C5 | G4:3 -:1 | F5:1.5 E5:.5 D5 F5 | E5:2 C5:2 | A4 C5 F5 A5 | G5:2 D5:2""",
           0.34, 4 * 28, side=0.15)
    for bar in (0, 18):
        s.tune(bell, "-:14 G6:.5 E6:.5 D6 | -:14 B5:.5 D6:.5 G6 | -:6 B5:.5 D6:.5 -:1", 0.09, 4 * bar, side=-0.5, room=0.6)
    s.drum(kick, "x...o...", 0.3, rests=range(28, 32))
    s.drum(shaker, "oxox", 0.075, side=0.4, rests=range(28, 36))
    s.drum(block, "....x..o", 0.05, side=-0.4, room=0.3, rests=range(10, 18))
    return s.done(0.42)


def course():
    """Bright and quick: feet on keys."""
    order = "D A B G D A G A B G D A G A E A D B E A G A D A B G D A G A G D A B G D G A B G D A G A".split()
    chords = {"D": "F#3+A3+D4", "A": "E3+A3+C#4", "B": "F#3+B3+D4", "G": "G3+B3+D4", "E": "G3+B3+E4"}
    s = Song(126, 4 * len(order))
    s.chords(pad, " ".join(chords[c] for c in order), 0.06, 4)
    for i, c in enumerate(order):
        low = {"D": "D2", "A": "A1", "B": "B1", "G": "G1", "E": "E2"}[c]
        high = low[0] + str(int(low[1]) + 1)
        s.tune(bass, f"{low}:.5 {high}:.5 " * 4, 0.29, i * 4, room=0.02, hold=0.8)
        tones_up = chords[c].split("+")
        for k in range(8):
            name = tones_up[(0, 1, 2, 1)[k % 4]]
            s.put(i * 4 + k * 0.5 + 0.25, pluck(pitch(name) * 2, 0.15), 0.1, 0.45 if k % 2 else -0.45, 0.2)
    answer = """D5:1.5 F#5:.5 B5:2 | A5:.5 G5:.5 D5 G5:2 | F#5:1.5 G5:.5 A5:2 | E5:1 F#5:.5 G5:.5 A5:2 | B5:1.5 A5:.5 G5 B5 | A5:3 -:1"""
    s.tune(mallet, """F#5:.5 A5:.5 D6 A5:.5 F#5:.5 E5:.5 F#5:.5 | E5:1.5 C#5:.5 E5 A5 | F#5:.5 B5:.5 D6 B5:.5 A5:.5 F#5:.5 A5:.5 | B5:1.5 A5:.5 G5 D5 |
                      F#5:.5 A5:.5 D6 A5:.5 F#5:.5 E5:.5 F#5:.5 | E5:1.5 C#5:.5 E5 A5 | B5:.5 A5:.5 B5 D6:.5 B5:.5 A5:.5 B5:.5 | C#6:1.5 B5:.5 A5:2""", 0.33)
    s.tune(flute, answer, 0.2, 4 * 8, room=0.4)
    s.tune(flute, """G5:2 B5:1.5 A5:.5 | A5:1.5 G5:.5 E5:2 | F#5:2 A5:1.5 G5:.5 | F#5:1.5 E5:.5 D5:2 |
                     E5 G5 B5 D6 | C#6:1.5 B5:.5 A5:2 | B5 A5:.5 G5:.5 D5 G5 | A5:3 -:1""", 0.2, 4 * 14, room=0.4)
    s.tune(mallet, """D6 A5:.5 F#5:.5 A5 F#5:.5 E5:.5 | E5:1.5 C#5:.5 E5 A5 | F#5:.5 B5:.5 D6 B5:.5 A5:.5 F#5:.5 A5:.5 | B5:1.5 A5:.5 G5 D5 |
                      F#5:.5 A5:.5 D6 F#6 E6:.5 D6:.5 | C#6:1.5 A5:.5 E5 A5 | B5:.5 D6:.5 B5 G5 A5:.5 B5:.5 | C#6:.5 B5:.5 A5 E5 A5""", 0.33, 4 * 22)
    s.tune(flute, "F#5:3 A5 | E5:4 | D5:3 F#5 | G5:4 | A5:3 F#5 | E5:4 | D5:2 G5:2 | E5:4", 0.08, 4 * 22, side=-0.3, room=0.45)
    s.tune(pluck, """B5:.5 -:.5 B5:.5 A5:.5 G5 D5 | A5:.5 -:.5 A5:.5 F#5:.5 D5:2 | E5:.5 -:.5 E5:.5 F#5:.5 E5 C#5 | D5:.5 F#5:.5 B5 F#5:2 |
                     B5:.5 -:.5 B5:.5 A5:.5 G5 B5 | D6:.5 C#6:.5 D6:.5 A5:.5 F#5:2 | G5:.5 A5:.5 B5 D6 B5 | C#6 A5 E5 A5""", 0.41, 4 * 30)
    s.tune(mallet, answer, 0.33, 4 * 38)
    for bar in (0, 22):
        s.tune(bell, "-:30 A6:.5 E6:.5 C#6 | -:22 E6:.5 A6:.5 C#7", 0.07, 4 * bar, side=0.5, room=0.6)
    s.drum(kick, "x.x.x.x.", 0.42, rests=range(14, 21))
    s.drum(clap, "..x...x.", 0.13, room=0.2, rests=range(14, 22))
    s.drum(hat, ".x.x.x.x", 0.09, side=0.3, rests=[*range(14, 18), *range(30, 34)])
    s.drum(shaker, "oxoxoxox", 0.05, step=0.25, side=-0.3)
    return s.done(0.42)


def boss():
    """A big toy stamps closer, stops to look about, and comes running."""
    order = "E E C D E E C B E E C D A C B B A A E E C C D D A A E E C D B B".split()
    s = Song(138, 4 * len(order))
    chords = {"E": "E3+G3+B3", "C": "E3+G3+C4", "D": "F#3+A3+D4", "B": "D#3+F#3+B3", "A": "E3+A3+C4"}
    s.chords(pad, " ".join(chords[c] for c in order), 0.075, 4)
    for i, c in enumerate(order):
        low = {"E": "E2", "C": "C2", "D": "D2", "B": "B1", "A": "A1"}[c]
        up = low[0] + str(int(low[1]) + 1)
        s.tune(growl, f"{low}:.5 {low}:.5 {up}:.5 {low}:.5 {low}:.5 {up}:.5 {low}:.5 {low}:.5", 0.2, i * 4, room=0.04, hold=0.6)
    theme = """E5 B4:.5 E5:.5 G5 F#5:.5 E5:.5 | B4:2 -:.5 B4:.5 D5:.5 D#5:.5 | E5 C5:.5 E5:.5 G5 A5:.5 G5:.5 | F#5:2 -:1 A5 |"""
    s.tune(reed, theme, 0.17, room=0.35)
    s.tune(reed, """B5 G5:.5 E5:.5 G5 F#5:.5 E5:.5 | B4:2 -:.5 B4:.5 E5:.5 G5:.5 | C6 B5:.5 G5:.5 E5 G5:.5 E5:.5 | D#5:2 F#5 B5 |""", 0.17, 16, room=0.35)
    s.tune(reed, theme, 0.17, 32, room=0.35)
    s.tune(reed, """A5 E5:.5 A5:.5 C6 B5:.5 A5:.5 | G5 E5:.5 G5:.5 C6:2 | B5:1.5 A5:.5 F#5 D#5 | B4:.5 D#5:.5 F#5:.5 A5:.5 B5:2""", 0.17, 48, room=0.35)
    s.tune(lambda f, seconds: mallet(f * 2, seconds), theme, 0.1, 32, side=0.4, room=0.4)
    s.tune(mallet, """A4 C5:.5 E5:.5 A5:2 | G5:.5 E5:.5 C5 A4:2 | G4 B4:.5 E5:.5 G5:2 | F#5:.5 E5:.5 B4 G4:2 |
                      C5 E5:.5 G5:.5 C6:2 | B5:.5 G5:.5 E5 C5:2 | D5 F#5:.5 A5:.5 D6:2 | C6:.5 A5:.5 F#5:.5 A5:.5 D6:2""", 0.33, 64, side=0.1, room=0.35)
    s.tune(reed, """E5:.5 E5:.5 -:.5 E5:.5 A5 C6 | B5:.5 A5:.5 E5 A5:2 | E5:.5 E5:.5 -:.5 E5:.5 G5 B5 | A5:.5 G5:.5 E5 G5:2 |
                    C6:1.5 B5:.5 G5 E5 | D6:1.5 C6:.5 A5 F#5 | B5 F#5:.5 D#5:.5 F#5 B4 | B4:.5 C#5:.5 D#5:.5 F#5:.5 A5:.5 F#5:.5 B4""", 0.17, 96, room=0.35)
    s.drum(kick, "x..xx...", 0.45, rests=range(16, 20))
    s.drum(clap, "....x...", 0.2, room=0.3, rests=range(16, 24))
    s.drum(hat, "xoxoxoxo", 0.07, side=0.3)
    for bar in range(3, len(order), 4):
        for k, f in enumerate((170, 150, 130, 105)):
            s.put(bar * 4 + 2 + k * 0.5, tom(f), 0.3, 0.5 - k * 0.33, 0.2)
    return s.done(0.42)


def snake():
    """Tiptoe past something that sleeps, turns over and sleeps on."""
    order = "A A Bb A A Bb G A D Bb G A D D G G Bb Bb A A G Bb A A".split()
    s = Song(112, 4 * len(order))
    chords = {"A": "C#4+E4+A3", "Bb": "D4+F4+Bb3", "G": "D4+G4+Bb3", "D": "D4+F4+A3"}
    for i, c in enumerate(order):
        low = {"A": "A1", "Bb": "Bb1", "G": "G1", "D": "D2"}[c]
        s.tune(bass, f"{low}:.75 -:.75 {low}:.5 -:1 {low}:.5 {low}:.5", 0.32, i * 4, room=0.03, hold=0.7)
        for k, name in enumerate(chords[c].split("+")):
            for at in (1, 2.5, 3.5):
                s.put(i * 4 + at, pluck(pitch(name), 0.2), 0.1, (k - 1) * 0.4, 0.3)
            if 12 <= i < 20:
                s.put(i * 4, pad(pitch(name), 4 * s.beat), 0.05, (k - 1) * 0.35, 0.4)
    phrase = "A4:.5 Bb4:.5 C#5 D5:.5 C#5:.5 Bb4:.5 C#5:.5 | A4:2 -:1 E5 |"
    s.tune(reed, phrase + """ F5:1.5 E5:.5 D5:.5 C#5:.5 D5:.5 F5:.5 | E5:2 C#5 A4 | """ + phrase.replace("-:1 E5", "C#5 E5")
           + """ G5 F5:.5 E5:.5 D5:.5 C#5:.5 Bb4 | A4:3 -:1 |""", 0.15, room=0.45)
    s.tune(mallet, """D5:.5 F5:.5 A5 F5:.5 D5:.5 A4 | Bb4:.5 D5:.5 F5 D5 Bb4 | G5:.5 F5:.5 E5:.5 D5:.5 C#5:.5 Bb4:.5 G4 | A4:.5 C#5:.5 E5:.5 G5:.5 A5:2""",
           0.28, 32, room=0.35)
    s.tune(flute, """F5:1.5 E5:.5 D5 A4 | D5:.5 E5:.5 F5 A5:2 | Bb5:1.5 A5:.5 G5 D5 | G5:.5 F5:.5 D5 Bb4:2 |
                     D5 F5:1.5 G5:.5 F5 | F5:.5 E5:.5 D5 F5:2 | E5:1.5 F5:.5 E5 C#5 | C#5:.5 D5:.5 E5 A4:2""", 0.2, 48, side=-0.15, room=0.45)
    s.tune(mallet, """G4:.5 -:.5 Bb4:.5 -:.5 D5:.5 -:.5 G5:.5 -:.5 | F5:.5 -:.5 D5:.5 -:.5 Bb4:.5 -:.5 F5:.5 -:.5 |
                      E5:.5 -:.5 C#5:.5 -:.5 A4:.5 -:.5 C#5:.5 -:.5 | E5:.5 G5:.5 F5:.5 E5:.5 C#5:.5 Bb4:.5 A4""", 0.28, 80, side=0.1, room=0.35)
    s.drum(tom, "x..o..x.", 0.22, room=0.15, rests=range(12, 16))
    s.drum(shaker, "xoooxooo", 0.07, step=0.25, side=0.35, rests=range(12, 14))
    s.drum(block, "..x..x..", 0.07, side=-0.45, room=0.4)
    return s.done(0.42)


def painting():
    """Easy-going: one stroke after the other."""
    order = "F D Bb C F D G C Bb C F F Bb F G C Bb F C F F D Bb C F D G C Bb C F F D Bb F C D Bb C C".split()
    chords = {"F": "F3+A3+C4", "D": "F3+A3+D4", "Bb": "F3+Bb3+D4", "C": "E3+G3+C4", "G": "G3+Bb3+D4"}
    s = Song(104, 4 * len(order))
    s.chords(pad, " ".join(chords[c] for c in order), 0.07, 4)
    for i, c in enumerate(order):
        low = {"F": "F2", "D": "D2", "Bb": "Bb1", "C": "C2", "G": "G1"}[c]
        s.tune(bass, f"{low}:1.5 {low}:.5 -:.5 {low}:1 {low}:.5", 0.3, i * 4, room=0.03, hold=0.8)
        for at in (0.5, 1.5, 2.5, 3.5):
            for k, name in enumerate(chords[c].split("+")):
                s.put(i * 4 + at, pluck(pitch(name) * 2, 0.2), 0.07, (k - 1) * 0.45, 0.25)
    theme = """F5 A5:.5 C6:.5 A5 -:.5 G5:.5 | F5:1.5 D5:.5 F5:2 | D5 F5:.5 G5:.5 F5 -:.5 G5:.5 | G5:1.5 E5:.5 C5:2 |
               F5 A5:.5 C6:.5 A5 -:.5 C6:.5 | D6:1.5 C6:.5 A5:2 | Bb5 A5:.5 G5:.5 D5 -:.5 D5:.5 | E5 G5:.5 C6:.5 G5:2 |
               D6 C6:.5 Bb5:.5 F5:2 | E5 G5:.5 Bb5:.5 A5 G5 | A5:1.5 G5:.5 F5 C5 | F5:3 -:1"""
    s.tune(mallet, theme, 0.33, side=0.1)
    s.tune(flute, """D6:1.5 C6:.5 Bb5:2 | C6:1.5 A5:.5 F5:2 | Bb5 A5:.5 G5:.5 D5 G5 | E5:1.5 G5:.5 C5:2 |
                     D5 F5 Bb5 D6 | C6:1.5 A5:.5 F5 A5 | G5:1.5 A5:.5 G5 E5 | F5:3 -:1""", 0.2, 4 * 12, side=-0.15, room=0.4)
    s.tune(pluck, theme, 0.41, 4 * 20, side=0.1)
    s.tune(mallet, """D5:.5 F5:.5 A5 F5 D5 | Bb4:.5 D5:.5 F5 D5:2 | C5:.5 F5:.5 A5 F5 C5 | E5:.5 G5:.5 C6 G5:2 |
                      A5:1.5 F5:.5 D5 F5 | D5:.5 F5:.5 Bb5 F5:2 | E5:.5 G5:.5 Bb5 G5 E5 | G5:2 C6:2""", 0.33, 4 * 32, side=0.1)
    for bar in (0, 20):
        s.tune(flute, "-:2 C5:.5 D5:.5 F5 | -:10 A5:.5 G5:.5 E5", 0.12, 4 * bar + 4, side=-0.35, room=0.45)
        s.tune(bell, "-:46 C6:.5 F6:.5 A6", 0.08, 4 * bar, side=0.5, room=0.6)
    s.drum(kick, "x...x..o", 0.34, rests=[*range(12, 16), *range(32, 36)])
    s.drum(shaker, "oxoxoxox", 0.07, side=0.4, rests=range(32, 36))
    s.drum(block, "..x...xo", 0.05, side=-0.4, room=0.3, rests=range(12, 20))
    return s.done(0.42)


def tower():
    """Up and up: each phrase begins where the last one had climbed to."""
    order = "G E C D G E A D C D B E C A D D E C G D E C A D G E C D G E A D C D G E C D G D".split()
    chords = {"G": "G3+B3+D4", "E": "G3+B3+E4", "C": "G3+C4+E4", "D": "F#3+A3+D4", "A": "A3+C4+E4", "B": "F#3+B3+D4"}
    s = Song(118, 4 * len(order))
    s.chords(pad, " ".join(chords[c] for c in order), 0.065, 4)
    for i, c in enumerate(order):
        low = {"G": "G1", "E": "E2", "C": "C2", "D": "D2", "A": "A1", "B": "B1"}[c]
        up = low[0] + str(int(low[1]) + 1)
        s.tune(bass, f"{low}:1 {up}:.5 {low}:.5 {low}:1 {up}:1", 0.29, i * 4, room=0.03, hold=0.75)
        for at in (0.5, 1.5, 2.5, 3.5):
            for k, name in enumerate(chords[c].split("+")):
                s.put(i * 4 + at, pluck(pitch(name) * 2, 0.18), 0.065, (k - 1) * 0.45, 0.25)
    climb = """G4:.5 B4:.5 D5:.5 G5:.5 D5 B4 | G4:.5 B4:.5 E5:.5 G5:.5 E5:2 | C5:.5 E5:.5 G5:.5 C6:.5 G5 E5 | D5:.5 F#5:.5 A5:.5 D6:.5 A5:2 |
               B5:1.5 A5:.5 G5 D5 | E5:.5 G5:.5 B5 G5:.5 E5:.5 B4 | C5:.5 E5:.5 A5 G5:.5 E5:.5 C5 | D5:.5 E5:.5 F#5:.5 A5:.5 D6:2"""
    s.tune(mallet, climb, 0.33, side=0.1)
    s.tune(flute, "E5:1.5 G5:.5 C6:2 | D6:.5 C6:.5 A5 F#5:2 | D5:1.5 F#5:.5 B5:2 | B5:.5 A5:.5 G5 E5:2", 0.2, 4 * 8, side=-0.2, room=0.4)
    s.tune(mallet, """C5:.5 D5:.5 E5:.5 G5:.5 C6 G5 | A4:.5 C5:.5 E5:.5 A5:.5 C6 A5 | F#5:.5 A5:.5 D6 A5:.5 F#5:.5 A5 |
                      D5:.5 F#5:.5 A5:.5 C6:.5 D6:2""", 0.33, 4 * 12, side=0.1)
    s.tune(flute, """E5:2 G5:1.5 F#5:.5 | E5:2 C5:2 | D5:2 G5:1.5 A5:.5 | A5:1.5 F#5:.5 D5:2 |
                     B5:2 A5:1.5 G5:.5 | G5:1.5 E5:.5 C6:2 | A5 G5:.5 E5:.5 C5 E5 | F#5:3 -:1""", 0.2, 4 * 16, side=-0.2, room=0.4)
    s.tune(pluck, climb, 0.41, 4 * 24, side=0.1)
    s.tune(flute, "D5:4 | E5:4 | G5:4 | F#5:4 | G5:4 | B5:4 | A5:4 | A5:4", 0.08, 4 * 24, side=-0.35, room=0.45)
    s.tune(mallet, """E5:.5 G5:.5 C6 G5:.5 E5:.5 G5 | F#5:.5 A5:.5 D6 A5:2 | B5:.5 A5:.5 G5 D5 G5 | E5:.5 G5:.5 B5 G5:2 |
                      C6:.5 B5:.5 C6 G5 E5 | D6:.5 C6:.5 D6 A5 F#5 | B5:1.5 A5:.5 G5:2 | A5:.5 F#5:.5 A5 D5:2""", 0.33, 4 * 32, side=0.1)
    for bar in (0, 24):
        s.tune(bell, "-:14 D6:.5 F#6:.5 A6 | -:14 F#6:.5 A6:.5 D7", 0.07, 4 * bar, side=0.5, room=0.6)
    s.drum(kick, "x..ox...", 0.4, rests=range(16, 20))
    s.drum(clap, "..x...x.", 0.1, room=0.25, rests=range(16, 24))
    s.drum(shaker, "oxoxoxox", 0.06, step=0.25, side=0.35, rests=range(16, 18))
    s.drum(block, "...x..x.", 0.05, side=-0.4, room=0.3)
    return s.done(0.42)


music = {"music_home": home, "music_course": course, "music_boss": boss, "music_snake": snake,
         "music_painting": painting, "music_tower": tower}


def write(name, signal, quality):
    channels = 1 if signal.ndim == 1 else signal.shape[1]
    path = folder / f"{name}.wav"
    with wave.open(str(path), "wb") as file:
        file.setnchannels(channels)
        file.setsampwidth(2)
        file.setframerate(rate)
        file.writeframes((np.clip(signal, -1, 1) * 32767).astype("<i2").tobytes())
    subprocess.run(["oggenc", "-Q", "--serial", "1", "-q", str(quality), str(path)], check=True)
    path.unlink()
    print(f"{name}: {len(signal) / rate:.2f} s, {(folder / f'{name}.ogg').stat().st_size // 1024} KB")


if __name__ == "__main__":
    chosen = set(sys.argv[1:])
    for name, make in effects.items():
        if not chosen or name in chosen:
            signal, peak = make()
            signal = signal / np.abs(signal).max() * peak
            write(name, signal if name in loops else fade(signal, 0.0005, min(0.03, len(signal) / rate / 4)), 5)
    for name, make in music.items():
        if not chosen or name in chosen:
            write(name, make(), 3)

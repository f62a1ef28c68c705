"""Makes all sounds: effects in mono, music loops in stereo. Needs python3-numpy and vorbis-tools.

    sounds.py [NAME ...]    only these, else all
"""
import pathlib
import subprocess
import sys
import wave

import numpy as np

rate = 44100
key_peak = 0.36  # several fields click at once
key_loudness = -14.4  # LUFS; the mixer takes two off, and then it is four above the music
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


def loudness(signal, times_a_second):
    """How loud it is when it comes so often, in LUFS (BS.1770), from both sides."""
    s = 1j * np.maximum(np.fft.rfftfreq(len(signal), 1 / rate), 1)
    head, low = s / 1682, s / 38.14
    head = (1.585 * head**2 + 1.779 * head + 1) / (head**2 + 1.414 * head + 1)
    low = low**2 / (low**2 + 1.999 * low + 1)
    heard = np.fft.irfft(np.fft.rfft(signal) * head * low, len(signal))
    return -0.691 + 10 * np.log10(2 * (heard**2).sum() / rate * times_a_second)


def typed(signal):
    """(signal, peak) of a click that is as loud as all others at a fast run. Rounds off what is too high for that."""
    signal = fade(signal, 0.0005, 0.015)
    for _ in range(60):
        signal = signal * 10 ** ((key_loudness - loudness(np.tanh(signal) * key_peak, 7.5)) / 20)
    signal = np.tanh(signal) * key_peak
    return signal, np.abs(signal).max()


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
    """A switch bottoming out: a short knock of the case, a click of the cap."""
    t = span(0.1)
    knock = np.sin(glide(body * 1.5, body, 0.1, 9)) * np.exp(-t * 48) * depth
    case = np.sin(2 * np.pi * body * 2.32 * t) * np.exp(-t * 70) * depth * 0.4
    top = band(noise(0.1, seed), click * 0.6, click * 1.7) * np.exp(-t * 130) * bright
    ring = np.sin(2 * np.pi * click * t) * np.exp(-t * 75) * bright * 0.5  # carries far at a low peak
    back = band(noise(0.1, seed + 1), click * 0.9, click * 2.2) * np.exp(-np.clip(t - 0.031, 0, None) * 200) * (t > 0.031)
    return fade(knock + case + top + ring + back * bright * 0.3, 0.0005, 0.02)


def tones(instrument, *steps):
    """(when, note, loudness)"""
    return mix(*((at, instrument(pitch(n) if isinstance(n, str) else n) * loud) for at, n, loud in steps))


def hit():
    t = span(0.22)
    return np.sin(glide(260, 70, 0.22, 9)) * np.exp(-t * 18) + band(noise(0.22, 21), 300, 3500) * np.exp(-t * 55) * 0.9


def swing():
    t = span(0.24)
    return band(noise(0.24, 26), 500, 2600) * np.exp(-((t - 0.09) / 0.05) ** 2) + band(noise(0.24, 27), 2200, 6000) * np.exp(-((t - 0.12) / 0.035) ** 2) * 0.6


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
    return mix((0, wet * 0.8), (0.05, np.sin(glide(260, 720, 0.22)) * np.exp(-span(0.22) * 9)))


def land():
    t = span(0.17)
    return np.sin(glide(170, 75, 0.17, 8)) * np.exp(-t * 27) + band(noise(0.17, 23), 200, 1800) * np.exp(-t * 45) * 0.7


def hero_land():
    t = span(0.9)
    boom = np.sin(glide(140, 38, 0.9, 16)) * np.exp(-t * 5.5)
    dust = band(noise(0.9, 24), 120, 1400) * np.exp(-t * 9) * 0.8
    return np.tanh(1.6 * boom + dust) + mix((0.03, tones(block, (0, 620, 0.25), (0.05, 780, 0.2), (0.11, 560, 0.14))), (0, t * 0))


def death():
    pieces = [(0, "A4", 0.8), (0.11, "F#4", 0.75), (0.22, "D#4", 0.7)]
    t = span(0.5)
    sink = np.sin(glide(262, 105, 0.5, 3.2) + 0.5 * np.sin(2 * np.pi * 13 * t)) * np.exp(-t * 5) * 0.7
    return mix((0, tones(pluck, *pieces)), (0.33, sink), (0, hit() * 0.5))


def explosion():
    t = span(0.9)
    boom = np.sin(glide(120, 34, 0.9, 12)) * np.exp(-t * 5)
    burst = band(noise(0.9, 33), 80, 2600) * np.exp(-t * 8)
    pop = band(noise(0.9, 34), 900, 6000) * np.exp(-t * 60)
    return np.tanh(1.8 * boom + 1.3 * burst + pop)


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
        "clacky": lambda i: key(245 + 25 * i, 4300 + 300 * i, 0.75, 1.1, 121 + i),
        "premium": lambda i: mix((0, key(150 + 8 * i, 1900, 1.0, 0.3, 131 + i)), (0.01, bell(pitch(("D6", "F#6", "A6")[i]))[: rate // 4] * 0.14)),
        "water": lambda i: mix((0, soft(210, 141 + i) * 0.5), (0, drop(330 + 90 * i, 900 + 130 * i, 0.11))),
        "bubble": lambda i: mix((0, soft(380, 151 + i) * 0.2), (0, drop(520 + 120 * i, 1700 + 200 * i, 0.055))),
        "christmas": lambda i: mix((0, soft(260, 161 + i) * 0.5), (0, (bell(pitch(("G6", "E6", "C7")[i])) + 0.5 * bell(pitch("G7")))[: rate // 5] * 0.5)),
        "lava": lambda i: mix((0, np.sin(glide(120 + 15 * i, 48, 0.16, 7)) * np.exp(-span(0.16) * 20)), (0.01, crunch(700, 3800, 0.1, 48, 171 + i) * 0.7)),
        "honey": lambda i: mix((0, drop(300 - 25 * i, 130, 0.14)), (0.02, crunch(300, 1200, 0.09, 40, 181 + i) * 0.35)),
        "slime": lambda i: mix((0, drop(180 + 25 * i, 420, 0.09, 0.7)), (0.03, drop(500, 230 + 30 * i, 0.08, 0.6)), (0, crunch(500, 2100, 0.1, 42, 191 + i) * 0.5)),
        "snow": lambda i: mix(*((0.017 * k, crunch(1500, 6200, 0.05, 85, 201 + i * 5 + k) * (1 - 0.2 * k)) for k in range(4)), (0, soft(170, 221 + i) * 0.4)),
    }
    return {f"keys/{name}_{i + 1}": lambda make=make, i=i: typed(make(i)) for name, make in kinds.items() for i in range(3)}


def reels():
    """Pegs that tick past a spring, a second that goes round."""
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
    """A sound that goes round without a seam: (when, signal), what is too long runs on at the start."""
    out = np.zeros(int(seconds * rate))
    for at, s in pieces:
        np.add.at(out, (np.arange(len(s)) + int(at * rate)) % len(out), s)
    return out


def treadmill(tone, beat):
    """A motor, and feet on its belt."""
    seconds = beat * 8
    t = span(seconds)
    turns = lambda f: round(f * seconds) / seconds  # whole ones, so that it goes round
    motor = sum(np.sin(2 * np.pi * turns(tone * k) * t + k) / k for k in (1, 2, 3, 5)) * (1 + 0.25 * np.sin(2 * np.pi * turns(1 / beat) * t))
    steps = [(i * beat, tom(105 if i % 2 else 118, 0.16) * 0.8 + band(noise(0.16, 300 + i), 400, 2400) * np.exp(-span(0.16) * 50) * 0.5) for i in range(8)]
    return circle(seconds, (0, motor * 0.12), *steps)


def steps():
    """Soft soles, no two steps alike."""
    pat = lambda i: (np.sin(glide(150 + 12 * (i % 3), 80, 0.09, 8)) * np.exp(-span(0.09) * 55) + band(noise(0.09, 320 + i), 500, 3000) * np.exp(-span(0.09) * 75) * 0.8)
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
    """A shimmer that breathes, two seconds round."""
    t = span(2)
    chord = sum(np.sin(2 * np.pi * f * t + 2 * np.sin(np.pi * n * t)) / (1 + i) for i, (f, n) in enumerate(((110, 1), (165, 2), (220, 1), (330.5, 3), (495, 2))))
    return chord * (0.8 + 0.2 * np.sin(np.pi * t * 2))


def clock():
    return circle(2, (0, block(1900, 0.05)), (0, block(620, 0.07) * 0.5), (1, block(1550, 0.05) * 0.9), (1, block(520, 0.07) * 0.5))


def owl_song():
    """As long as the owl looks away."""
    steps = "E5 G5 A5 G5 E5 D5 C5 D5 E5 G5 E5 D5 C5 A4 C5 D5 E5 E5 D5 D5 C5".split()
    return mix(*((i * 0.25, flute(pitch(note), 0.24) * 0.8) for i, note in enumerate(steps)), *((i * 0.5, pluck(pitch(n), 0.4) * 0.5) for i, n in enumerate("C4 G4 A4 G4 F4 G4 C4 G4 F4 G4 C4".split())))


effects = {  # name: (signal, peak)
    "key_click_1": lambda: typed(key(190, 2400, 0.8, 1.0, 41)),  # creamy
    "key_click_2": lambda: typed(key(215, 2600, 0.75, 1.1, 43)),
    "key_click_3": lambda: typed(key(205, 2900, 0.7, 1.15, 45)),
    "key_click_4": lambda: typed(key(172, 2500, 0.75, 1.1, 47)),
    "ui_click": lambda: (mix((0, mallet(pitch("G5"))[: rate // 8] * 0.8), (0, key(420, 5000, 0.4, 0.6, 49))), 0.55),
    "hit": lambda: (hit(), 0.97),
    "swing": lambda: (swing(), 0.7),
    "zap": lambda: (zap(), 0.45),
    "explosion": lambda: (explosion(), 0.72),
    "coin": lambda: (tones(bell, (0, "B5", 0.7), (0.07, "E6", 1.0)), 0.55),
    "cups": lambda: (tones(bell, (0, "C5", 0.7), (0.09, "E5", 0.75), (0.18, "G5", 0.8), (0.29, "C6", 1.0), (0.29, "E6", 0.5),
                           (0.42, "G6", 0.3)), 0.4),
    "level_up": lambda: (mix((0, tones(pluck, (0, "G4", 0.8), (0.08, "C5", 0.8), (0.16, "E5", 0.9), (0.24, "G5", 1.0))),
                             (0.33, tones(bell, (0, "C6", 0.9), (0, "E5", 0.5), (0, "G5", 0.5), (0.1, "G6", 0.25)))), 0.46),
    "jump": lambda: (jump(), 0.36),
    "splash": lambda: (splash(), 0.6),
    "land": lambda: (land(), 0.6),
    "hero_land": lambda: (hero_land(), 0.78),
    "death": lambda: (death(), 0.5),
    "respawn": lambda: (tones(bell, (0, "D5", 0.6), (0.07, "F#5", 0.65), (0.14, "A5", 0.7), (0.21, "D6", 0.8), (0.28, "F#6", 0.4)), 0.36),
    "warning": lambda: (warning(), 0.32),
    "countdown_tick": lambda: (countdown_tick(), 0.62),
    "countdown": lambda: (mix((0, countdown_tick()), (1, countdown_tick()), (2, countdown_tick()), (3, countdown_go())), 0.68),
    "heartbeat": lambda: (mix((0, kick()), (0.24, kick() * 0.7), (0.86, kick()[:1] * 0)), 0.7),  # goes round
    "reels": lambda: (reels(), 0.4),  # goes round
    "reel_stop_1": lambda: (reel_stop("G4"), 0.62),
    "reel_stop_2": lambda: (reel_stop("C5"), 0.62),
    "reel_stop_3": lambda: (reel_stop("E5"), 0.64),
    "spin_lost": lambda: (tones(pluck, (0, "E4", 0.8), (0.16, "D#4", 0.8), (0.32, "D4", 0.9), (0.32, "A3", 0.5)), 0.5),
    "spin_won": lambda: (tones(bell, (0, "G5", 0.8), (0.1, "C6", 0.9), (0.2, "E6", 1.0), (0.2, "G5", 0.4)), 0.6),
    "spin_jackpot": lambda: (mix(*((i * 0.085, bell(pitch(n)) * (0.5 + i * 0.05)) for i, n in enumerate(("C5", "E5", "G5", "C6", "E5", "G5", "C6", "E6"))),
                                 (0.7, tones(bell, (0, "G6", 0.8), (0, "E6", 0.8), (0, "C6", 0.9), (0, "C5", 0.6), (0.18, "C7", 0.35)))), 0.66),
    "glass_1": lambda: (glass(71), 0.6),
    "glass_2": lambda: (glass(73), 0.6),
    "owl_song": lambda: (owl_song(), 0.36),
    "treadmill_1": lambda: (treadmill(74, 0.25), 0.34),
    "treadmill_2": lambda: (treadmill(83, 0.22), 0.34),
    "treadmill_3": lambda: (treadmill(66, 0.28), 0.34),
    "steps": lambda: (steps(), 0.24),
    "gate_hum": lambda: (gate_hum(), 0.3),
    "clock": lambda: (clock(), 0.3),
    "scream_1": lambda: (scream(620, 0.45, 0.05, 0.75), 0.5),
    "scream_2": lambda: (scream(480, 0.3, 0.09, 0.6), 0.5),
    "scream_3": lambda: (scream(760, 0.6, 0.03, 0.9), 0.46),
    "fading_1": lambda: (fading("E5"), 0.5),
    "fading_2": lambda: (fading("G5"), 0.5),
    "fading_3": lambda: (fading("A5"), 0.5),
    "bounce_1": lambda: (bounce(150), 0.6),
    "bounce_2": lambda: (bounce(175), 0.6),
    "popup_open": lambda: (sweep(True), 0.5),
    "popup_close": lambda: (sweep(False), 0.45),
    **key_sounds(),
}
loops = {"treadmill_1", "treadmill_2", "treadmill_3", "steps", "gate_hum", "clock"}


# ---- Music: everything is written round a circle, so that the end runs into the beginning


class Song:
    def __init__(self, beats_a_minute, beats):
        self.beat = 60 / beats_a_minute
        self.beats = beats
        self.length = int(round(beats * self.beat * rate))
        self.dry = np.zeros((self.length, 2))
        self.wet = np.zeros((self.length, 2))

    def put(self, beat, signal, loud, side=0.0, room=0.2):
        where = (np.arange(len(signal)) + int(beat * self.beat * rate)) % self.length
        both = signal[:, None] * np.array([np.cos((side + 1) * np.pi / 4), np.sin((side + 1) * np.pi / 4)]) * loud * 1.4
        np.add.at(self.dry, where, both)
        np.add.at(self.wet, where, both * room)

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

    def drum(self, instrument, pattern, loud, step=0.5, side=0.0, room=0.08):
        """'x..x' repeated to the end; o is a softer stroke."""
        count = int(round(self.beats / step))
        for i in range(count):
            stroke = pattern[i % len(pattern)]
            if stroke in "xo":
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
    s = Song(92, 40)
    s.chords(pad, "E3+G3+B3 E3+G3+C4 F3+A3+C4 G3+B3+D4 E3+G3+B3 E3+A3+C4 F3+A3+D4 F3+G3+B3 F3+A3+C4 G3+B3+D4", 0.085, 4)
    for i, (low, fifth) in enumerate((("C2", "G2"), ("A1", "E2"), ("F2", "C3"), ("G2", "D3"), ("C2", "G2"), ("A1", "E2"),
                                      ("D2", "A2"), ("G2", "D3"), ("F2", "C3"), ("G2", "B2"))):
        s.tune(bass, f"{low}:1.5 {low}:.5 {fifth}:1 {low}:1", 0.3, i * 4, room=0.03)
    s.tune(mallet, """E5 G5:.5 A5:.5 G5:1.5 E5:.5 | C5 E5:.5 G5:.5 E5:2 | F5 A5:.5 C6:.5 A5:1.5 G5:.5 | D5 G5:.5 F5:.5 D5:2 |
                      E5 G5:.5 A5:.5 B5:1.5 C6:.5 | A5 G5:.5 E5:.5 C5:2 | D5 F5:.5 A5:.5 G5:1.5 F5:.5 | D5 E5:.5 F5:.5 D5:2 |
                      A5 G5:.5 F5:.5 C5:2 | B4:.5 D5:.5 G5 F5 D5""", 0.34, side=0.15)
    s.tune(bell, "-:14 G6:.5 E6:.5 D6 | -:14 B5:.5 D6:.5 G6 | -:6 B5:.5 D6:.5 -:1", 0.09, side=-0.5, room=0.6)
    for i, word in enumerate("C4 E4 G4 B4 A3 E4 G4 C5 F3 C4 A4 C5 G3 D4 B4 D5 C4 E4 G4 B4 A3 E4 A4 C5 D4 F4 A4 D5 G3 D4 F4 B4 F3 C4 A4 C5 G3 D4 B4 D5".split()):
        s.put(i + 0.5, pluck(pitch(word), 0.3), 0.13, -0.3, 0.3)
    s.drum(kick, "x...o...", 0.3)
    s.drum(shaker, "oxox", 0.075, side=0.4)
    s.drum(block, "....x..o", 0.05, side=-0.4, room=0.3)
    return s.done(0.42)


def course():
    """Bright and quick: feet on keys."""
    s = Song(126, 56)
    order = ("D", "A", "B", "G", "D", "A", "G", "A", "B", "G", "D", "A", "G", "A")
    chords = {"D": "F#3+A3+D4", "A": "E3+A3+C#4", "B": "F#3+B3+D4", "G": "G3+B3+D4"}
    s.chords(pad, " ".join(chords[c] for c in order), 0.06, 4)
    for i, c in enumerate(order):
        low = {"D": "D2", "A": "A1", "B": "B1", "G": "G1"}[c]
        high = low[0] + str(int(low[1]) + 1)
        s.tune(bass, f"{low}:.5 {high}:.5 " * 4, 0.29, i * 4, room=0.02, hold=0.8)
        tones_up = chords[c].split("+")
        for k in range(8):
            name = tones_up[(0, 1, 2, 1)[k % 4]]
            s.put(i * 4 + k * 0.5 + 0.25, pluck(pitch(name) * 2, 0.15), 0.1, 0.45 if k % 2 else -0.45, 0.2)
    s.tune(mallet, """F#5:.5 A5:.5 D6 A5:.5 F#5:.5 E5:.5 F#5:.5 | E5:1.5 C#5:.5 E5 A5 | F#5:.5 B5:.5 D6 B5:.5 A5:.5 F#5:.5 A5:.5 | B5:1.5 A5:.5 G5 D5 |
                      F#5:.5 A5:.5 D6 A5:.5 F#5:.5 E5:.5 F#5:.5 | E5:1.5 C#5:.5 E5 A5 | B5:.5 A5:.5 B5 D6:.5 B5:.5 A5:.5 B5:.5 | C#6:1.5 B5:.5 A5:2 |""", 0.33)
    s.tune(flute, """D5:1.5 F#5:.5 B5:2 | A5:.5 G5:.5 D5 G5:2 | F#5:1.5 G5:.5 A5:2 | E5:1 F#5:.5 G5:.5 A5:2 | B5:1.5 A5:.5 G5 B5 | A5:3 -:1""", 0.2, 32, room=0.4)
    s.tune(bell, "-:30 A6:.5 E6:.5 C#6 | -:22 E6:.5 A6:.5 C#7", 0.07, side=0.5, room=0.6)
    s.drum(kick, "x.x.x.x.", 0.42)
    s.drum(clap, "..x...x.", 0.13, room=0.2)
    s.drum(hat, ".x.x.x.x", 0.09, side=0.3)
    s.drum(shaker, "oxoxoxox", 0.05, step=0.25, side=-0.3)
    return s.done(0.42)


def boss():
    """A big toy stamps closer."""
    s = Song(138, 64)
    order = "E E C D E E C B E E C D A C B B".split()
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
    s.drum(kick, "x..xx...", 0.45)
    s.drum(clap, "....x...", 0.2, room=0.3)
    s.drum(hat, "xoxoxoxo", 0.07, side=0.3)
    for bar in range(3, 16, 4):
        for k, f in enumerate((170, 150, 130, 105)):
            s.put(bar * 4 + 2 + k * 0.5, tom(f), 0.3, 0.5 - k * 0.33, 0.2)
    return s.done(0.42)


def snake():
    """Tiptoe past something that sleeps."""
    s = Song(112, 48)
    order = "A A Bb A A Bb G A D Bb G A".split()
    chords = {"A": "C#4+E4+A3", "Bb": "D4+F4+Bb3", "G": "D4+G4+Bb3", "D": "D4+F4+A3"}
    for i, c in enumerate(order):
        low = {"A": "A1", "Bb": "Bb1", "G": "G1", "D": "D2"}[c]
        s.tune(bass, f"{low}:.75 -:.75 {low}:.5 -:1 {low}:.5 {low}:.5", 0.32, i * 4, room=0.03, hold=0.7)
        for at in (1, 2.5, 3.5):
            for k, name in enumerate(chords[c].split("+")):
                s.put(i * 4 + at, pluck(pitch(name), 0.2), 0.1, (k - 1) * 0.4, 0.3)
    phrase = "A4:.5 Bb4:.5 C#5 D5:.5 C#5:.5 Bb4:.5 C#5:.5 | A4:2 -:1 E5 |"
    s.tune(reed, phrase + """ F5:1.5 E5:.5 D5:.5 C#5:.5 D5:.5 F5:.5 | E5:2 C#5 A4 | """ + phrase.replace("-:1 E5", "C#5 E5")
           + """ G5 F5:.5 E5:.5 D5:.5 C#5:.5 Bb4 | A4:3 -:1 |""", 0.15, room=0.45)
    s.tune(mallet, """D5:.5 F5:.5 A5 F5:.5 D5:.5 A4 | Bb4:.5 D5:.5 F5 D5 Bb4 | G5:.5 F5:.5 E5:.5 D5:.5 C#5:.5 Bb4:.5 G4 | A4:.5 C#5:.5 E5:.5 G5:.5 A5:2""",
           0.28, 32, room=0.35)
    s.drum(tom, "x..o..x.", 0.22, room=0.15)
    s.drum(shaker, "xoooxooo", 0.07, step=0.25, side=0.35)
    s.drum(block, "..x..x..", 0.07, side=-0.45, room=0.4)
    return s.done(0.42)


def painting():
    """Easy-going: one stroke after the other."""
    s = Song(104, 48)
    order = "F D Bb C F D G C Bb C F F".split()
    chords = {"F": "F3+A3+C4", "D": "F3+A3+D4", "Bb": "F3+Bb3+D4", "C": "E3+G3+C4", "G": "G3+Bb3+D4"}
    s.chords(pad, " ".join(chords[c] for c in order), 0.07, 4)
    for i, c in enumerate(order):
        low = {"F": "F2", "D": "D2", "Bb": "Bb1", "C": "C2", "G": "G1"}[c]
        s.tune(bass, f"{low}:1.5 {low}:.5 -:.5 {low}:1 {low}:.5", 0.3, i * 4, room=0.03, hold=0.8)
        for at in (0.5, 1.5, 2.5, 3.5):
            for k, name in enumerate(chords[c].split("+")):
                s.put(i * 4 + at, pluck(pitch(name) * 2, 0.2), 0.07, (k - 1) * 0.45, 0.25)
    s.tune(mallet, """F5 A5:.5 C6:.5 A5 -:.5 G5:.5 | F5:1.5 D5:.5 F5:2 | D5 F5:.5 G5:.5 A5 -:.5 G5:.5 | G5:1.5 E5:.5 C5:2 |
                      F5 A5:.5 C6:.5 A5 -:.5 C6:.5 | D6:1.5 C6:.5 A5:2 | Bb5 A5:.5 G5:.5 F5 -:.5 D5:.5 | E5 G5:.5 C6:.5 G5:2 |
                      D6 C6:.5 Bb5:.5 F5:2 | E5 G5:.5 Bb5:.5 A5 G5 | A5:1.5 G5:.5 F5 C5 | F5:3 -:1""", 0.33, side=0.1)
    s.tune(flute, "-:2 C5:.5 D5:.5 F5 | -:10 A5:.5 G5:.5 E5", 0.12, 4, side=-0.35, room=0.45)
    s.tune(bell, "-:46 C6:.5 F6:.5 A6", 0.08, side=0.5, room=0.6)
    s.drum(kick, "x...x..o", 0.34)
    s.drum(shaker, "oxoxoxox", 0.07, side=0.4)
    s.drum(block, "..x...xo", 0.05, side=-0.4, room=0.3)
    return s.done(0.42)


def tower():
    """Up and up: each phrase begins where the last one had climbed to."""
    s = Song(118, 64)
    order = "G E C D G E A D C D B E C A D D".split()
    chords = {"G": "G3+B3+D4", "E": "G3+B3+E4", "C": "G3+C4+E4", "D": "F#3+A3+D4", "A": "A3+C4+E4", "B": "F#3+B3+D4"}
    s.chords(pad, " ".join(chords[c] for c in order), 0.065, 4)
    for i, c in enumerate(order):
        low = {"G": "G1", "E": "E2", "C": "C2", "D": "D2", "A": "A1", "B": "B1"}[c]
        up = low[0] + str(int(low[1]) + 1)
        s.tune(bass, f"{low}:1 {up}:.5 {low}:.5 {low}:1 {up}:1", 0.29, i * 4, room=0.03, hold=0.75)
        for at in (0.5, 1.5, 2.5, 3.5):
            for k, name in enumerate(chords[c].split("+")):
                s.put(i * 4 + at, pluck(pitch(name) * 2, 0.18), 0.065, (k - 1) * 0.45, 0.25)
    s.tune(mallet, """G4:.5 B4:.5 D5:.5 G5:.5 D5 B4 | G4:.5 B4:.5 E5:.5 G5:.5 E5:2 | C5:.5 E5:.5 G5:.5 C6:.5 G5 E5 | D5:.5 F#5:.5 A5:.5 D6:.5 A5:2 |
                      B5:1.5 A5:.5 G5 D5 | E5:.5 G5:.5 B5 G5:.5 E5:.5 B4 | C5:.5 E5:.5 A5 G5:.5 E5:.5 C5 | D5:.5 E5:.5 F#5:.5 A5:.5 D6:2""", 0.33, side=0.1)
    s.tune(flute, "E5:1.5 G5:.5 C6:2 | D6:.5 C6:.5 A5 F#5:2 | D5:1.5 F#5:.5 B5:2 | B5:.5 A5:.5 G5 E5:2", 0.2, 32, side=-0.2, room=0.4)
    s.tune(mallet, """C5:.5 D5:.5 E5:.5 G5:.5 C6 G5 | A4:.5 C5:.5 E5:.5 A5:.5 C6 A5 | F#5:.5 A5:.5 D6 A5:.5 F#5:.5 A5 |
                      D5:.5 F#5:.5 A5:.5 C6:.5 D6:2""", 0.33, 48, side=0.1)
    s.tune(bell, "-:14 D6:.5 F#6:.5 A6 | -:14 F#6:.5 A6:.5 D7", 0.07, side=0.5, room=0.6)
    s.drum(kick, "x..ox...", 0.4)
    s.drum(clap, "..x...x.", 0.1, room=0.25)
    s.drum(shaker, "oxoxoxox", 0.06, step=0.25, side=0.35)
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


chosen = set(sys.argv[1:])
for name, make in effects.items():
    if not chosen or name in chosen:
        signal, peak = make()
        signal = signal / np.abs(signal).max() * peak
        write(name, signal if name in loops else fade(signal, 0.0005, min(0.03, len(signal) / rate / 4)), 5)
for name, make in music.items():
    if not chosen or name in chosen:
        write(name, make(), 3)

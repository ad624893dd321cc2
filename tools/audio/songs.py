"""The music. Each song has two themes of eight bars, and its own scale, voices, accompaniment and drums.

A text such as "1.35" divides its bar evenly: `.` lets the last note sound on, `-` is a rest.
- Tunes count the steps of the scale: 8 is the octave of 1; A, B, C follow on 9, and x, y, z lead up to 1.
- Chords are named by the step they stand on; `+` makes one major.
- `bass` and `chords` count within the chord: 1, 3, 5 and 8; `c` strikes all of it.
- Drums: Kick, snare, hat, open hat, tom, big Tom, rim, clap, x a shaker. `/` divides what is played together.
"""
import numpy as np

from synth import DRUMS, RATE, VOICES, evened, leveled, room

MAJOR, MINOR, DORIAN = (0, 2, 4, 5, 7, 9, 11), (0, 2, 3, 5, 7, 8, 10), (0, 2, 3, 5, 7, 9, 10)
LYDIAN, PHRYGIAN, DESERT = (0, 2, 4, 6, 7, 9, 11), (0, 1, 3, 5, 7, 8, 10), (0, 1, 4, 5, 7, 8, 10)
STEPS = "xyz123456789ABCD"

SONGS = {
    "bgm_green_hollow": dict(
        tempo=116, key=60, scale=MAJOR, lead="flute", answer="glass", plucked="guitar",
        bass="1..15.1.", chords="-.c.-.cc", drums="k...s..k.k..s.../x.x.x.x.x.x.x.x.",
        a=("1 5 6 4 1 5 4 5", "3.58..5. 2.57..5. 3.68..6. 4.56..4. 3.58..A. 9.79..7. 8.68.6.4 5...2..."),
        b=("6 3 4 1 6 3 2 5", "8..767.. 5..3.5.. 6..565.. 3..1.... 8..767.. 5..3.7.. 6.8.9.8. 7...5...")),
    "bgm_gloomcap": dict(
        tempo=100, key=62, scale=DORIAN, lead="marimba", answer="clarinet", plucked="harp",
        bass="1--1-51-", chords="1-5-3-5-", drums="k..r..r.k.r..r../--h---h---h---h-",
        a=("1 4 1 4 3 7 4 1", "1.3.5-53 4.6.8-64 5.3.1-13 4...6-4- 7.5.3-57 9.7.4-24 6.4.8-64 5.3.1---"),
        b=("5 4 1 7 5 4 7 1", "5.7.9..7 8.6.4... 3.5.8..5 7.4.2... 9.7.5..7 6.8.B..8 9.7.4.2. 1.......")),
    "bgm_mirefen": dict(
        tempo=88, key=52, scale=MINOR, lead="clarinet", answer="marimba", plucked="guitar",
        bass="1..5..1.", chords="-.1.3.5.", drums="k.....k.s......./r--r--r-r--r-r--",
        a=("1 6 4 5+ 1 3 4 5+", "1..35..3 8..63... 4..68..6 5..2.... 5..35..8 7..53... 6..48.6. 7.5.2..."),
        b=("6 7 1 1 6 4 5+ 1", "8.A.8.6. 9.B.9.7. A..85... 3..5.... 8.A.8.6. 6.8.6.4. 5..79..7 8.......")),
    "bgm_sunscar": dict(
        tempo=108, key=50, scale=DESERT, lead="reed", answer="lute", plucked="lute",
        bass="1..1..5.", chords="1.53..5.", drums="t..r--t-r--rt-r-/x-xxx-xxx-xxx-xx",
        a=("1 2 1 2 4 2 2 1", "1..2343. 2.4.6.54 5.6543.. 4.32.1.2 8.7.6.4. 6.5.4.2. 4.56.4.2 1......."),
        b=("4 7 4 1 4 2 7 1", "8..98.6. 7..87.4. 6..86.4. 5....... 8..9A.8. 9..B9.6. 7.6.4.2. 3...1...")),
    "bgm_pearl_coast": dict(
        tempo=120, key=53, scale=MAJOR, lead="steel", answer="flute", plucked="marimba",
        bass="1..5..8.", chords="-cc--cc-", drums="k..k..s.k..k..s./h-h-h-hhh-h-h-hh",
        a=("1 4 5 1 6 4 5 1", "3..5.58. 6..8.86. 7..9.97. 8..5.3.. 8..A.A8. 6..8.86. 5..7.97. 8...-..."),
        b=("4 1 5 1 4 1 2 5", "4.6.8.6. 5..3..5. 2.5.7.5. 3..5..8. B.A.8.6. A..8..5. 9.8.6.4. 5...7...")),
    "bgm_frostpeak": dict(
        tempo=96, key=59, beats=3, scale=MINOR, lead="glass", answer="flute", plucked="harp", pad=True,
        bass="1.....", chords="1.5.8.", drums="------h-----/------x---x-",
        a=("1 6 3 7 1 4 6 5+", "5.8... A.8.6. 7.5.3. 2..... 3.5.8. B.A.8. 6.8.A. 9....."),
        b=("6 7 1 1 4 6 7 1", "A...98 9...7. 8...56 5..... 6.8.B. A.8.6. 7.9.7. 8.....")),
    "bgm_cogsworth": dict(
        tempo=132, key=60, scale=MINOR, lead="glass", answer="lute", plucked="lute",
        bass="1-5-1-5-", chords="-c-c-c-c", drums="k-------s-------/r-r-r-r-r-r-r-rr",
        a=("1 5+ 1 5+ 6 3 4 5+", "1-3-5-3- 2-5-7-5- 8-5-3-5- 7-9-7-5- 6-8-A-8- 5-7-A-7- 4-6-8-6- 5-5-5---"),
        b=("4 1 5+ 1 4 1 5+ 1", "8.6-8.6- A.8-5... 9.7-9.7- 8.5-3... B.8-6.8- A.8-5.3- 2.5-7.9- 8---8---")),
    "bgm_cinder_mount": dict(
        tempo=138, key=57, scale=PHRYGIAN, lead="brass", answer="reed", plucked="lute", pad=True,
        bass="1-11-11-", chords="1-1-5-1-", drums="T-tt--t-T-t-T-tt/--------s-------",
        a=("1 2 1 7 6 7 2 1", "1.115.3. 2.224.6. 5.558.5. 7.4.2... 6.668.A. 9.7.4.7. 6.4.2.4. 1......."),
        b=("4 1 2 1 4 6 2 1", "8...6.4. 5...3... 6...4.2. 1...5... 8...6.8. A...8.6. 9.6.4.2. 3.5.8...")),
    "bgm_cloud_isles": dict(
        tempo=104, key=55, scale=LYDIAN, lead="flute", answer="harp", plucked="harp", pad=True,
        bass="1...5...", chords="15358535", drums="k-------c-------/x---x-x-x---x-x-",
        a=("1 2 1 2 6 2 5 1", "5..35... 6..46... 8..58... 9..69... A..86... 9..64... 7..59... 8......."),
        b=("3 6 2 5 3 6 2 1", "7.A.7.5. 8...6... 6.9.6.4. 7...5... A.C.A.7. A...8... B.9.6.4. 5.......")),
    "bgm_long_night": dict(
        tempo=88, key=49, scale=MINOR, lead="strings", answer="bell", plucked="harp", pad=True,
        bass="1...1.5.", chords="1-5-8-5-", drums="T-----T-----T---/--------s-------",
        a=("1 6 4 5+ 1 3 6 5+", "5....35. 8...6... 6....46. 5...2... 8....78. A...7... A.8.6.3. 5......."),
        b=("4 1 5+ 1 6 4 5+ 1", "B...A.8. A...8... 9...7... 8...5... 6.8.A... B.8.6... 9.7.5... 8.......")),
    "bgm_openning": dict(
        tempo=104, key=48, scale=MAJOR, lead="brass", answer="flute", plucked="harp", pad=True,
        bass="1...1.5.", chords="15853585", drums="k-----k-s-------/h---h---h---h-h-",
        a=("1 5 4 1 6 3 4 5", "1.5...56 7.5.2... 6.8...64 5....... 6.A...89 7.5.3... 4.6.8.6. 9......."),
        b=("4 5 3 6 4 2 5 1", "8..78.A. 9..79... 7..57.A. 8....... 8..A8.6. 6..86.4. 5.7.9.7. 8.......")),
    "bgm_parking": dict(
        tempo=84, key=53, scale=MAJOR, lead="glass", answer="guitar", plucked="guitar",
        bass="1..1..5.", chords="-.c.-.c.", drums="k-----k-r-------/x-x-x-x-x-x-x-x-",
        a=("4 5 3 6 2 5 1 1", "--8.6.8. 7...5... --7.5.7. 6...3... --6.4.6. 5.4.2... 3....... ----5..."),
        b=("6 4 1 5 6 4 5 1", "8...A.8. 6....... 5...8.5. 2....... 3...6.8. 8...6... 7...9... 8.......")),
    "bgm_boss": dict(
        tempo=156, key=50, scale=MINOR, lead="brass", answer="strings", plucked="lute", pad=True,
        bass="11-11-15", chords="1-1-1-1-", drums="k--k--k-s--k--k-/h-h-h-h-h-h-h-o-",
        a=("1 1 6 7 1 4 6 5+", "1.1.3.1. 5.4.3.1. 6.6.8.6. 7.9.7... 8.8.A.8. B.A.8.6. 8.6.3.6. 5...7..."),
        b=("6 7 1 1 6 7 5+ 5+", "A...8... B...9... A.8.5.8. 5....... A...8.6. 9...7.4. 5.7.9.7. 5.5.5-5-")),
    "bgm_defence": dict(
        tempo=122, key=55, scale=MINOR, lead="brass", answer="reed", plucked="lute",
        bass="1--15--1", chords="-c-c-c-c", drums="k---s-ssk-s-s-ss/T-------T-------",
        a=("1 3 7 4 1 6 7 1", "1..15... 7..53... 4..47... 6..4.... 5..58... A..86... 9..7.4.2 1..1.1.."),
        b=("6 3 4 1 6 3 5+ 5+", "8..68.A. 7..5.... 6..46.8. 5..3.... 8..68.A. A..75... 9..7.5.7 5.......")),
    "bgm_dungeon": dict(
        tempo=92, key=57, scale=MINOR, lead="bell", answer="clarinet", plucked="harp", pad=True,
        bass="1.....5.", chords="1-3-5-3-", drums="k---------k-----/----r-------r-r-",
        a=("1 1 4 1 6 4 5+ 1", "5.3.1... 3.5.8... 8.6.4... 5....... A.8.6... 6.4.8... 7.5.2.5. 1......."),
        b=("3 7 1 5+ 3 7 5+ 1", "7...5.3. 4...7.4. 3...5.8. 7...2... A...7.5. 9...7.4. 2.5.7.9. 8.......")),
    "bgm_league": dict(
        tempo=138, key=50, scale=MAJOR, lead="brass", answer="steel", plucked="guitar",
        bass="1-1-5-5-", chords="-c-cc-c-", drums="k---c-k-k-k-c---/h-h-h-h-h-h-h-h-",
        a=("1 4 1 5 6 4 5 1", "5.558... 6.668... A.A85... 9.97.... A.A8A... B.B86... 9.797.5. 8...8-8-"),
        b=("4 5 6 6 4 5 1 5", "8...6.8. 9...7.9. A...8.A. 8...6... B...A.8. 9...7.5. 8.5.3.5. 7.7.9.9.")),
    "bgm_raid": dict(
        tempo=112, key=52, scale=MINOR, lead="brass", answer="strings", plucked="guitar", pad=True,
        bass="1-1-1-51", chords="1-5-1-5-", drums="T--T--T-T--T-TTT/----s-------s---",
        a=("1 7 6 7 1 3 6 5+", "1...35.. 4...27.. 6...86.. 7...9... 8...A8.. 7...A7.. 6.8.A.8. 9...7..."),
        b=("4 1 6 7 4 1 5+ 1", "B..A8... A..85... 8..63... 4.7.9... B..A8.6. 5..8A... 9..75.7. 8.......")),
    "bgm_tower": dict(
        tempo=126, key=57, scale=DORIAN, lead="harp", answer="reed", plucked="glass",
        bass="1-8-5-8-", chords="13581358", drums="k---r---k---r-r-/h-hhh-hhh-hhh-hh",
        a=("1 3 4 5 1 3 4 1", "1.3.5.8. 3.5.7.A. 4.6.8.B. 9...7.5. 8.5.8.A. A.7.A.C. B.8.6.4. 5......."),
        b=("7 4 1 1 7 4 5 5", "9..B9... 8..68... A..8A... 5..35... 7..97... 6..86... 5.7.9.7. 9.......")),
    "bgm_undying": dict(
        tempo=104, key=60, scale=MINOR, lead="organ", answer="bell", plucked="harp", pad=True,
        bass="1---1-1-", chords="15853585", drums="k-----k-s-----k-/--------T-------",
        a=("1 6 1 5+ 1 4 6 5+", "1.3.5.3. 6.8.A.8. A.8.5.3. 2...5... 8.5.8.A. B.8.6.8. A.8.6.3. 5.7.9.7."),
        b=("4 7 3 6 4 1 5+ 1", "8...6... 9...7... 7...5... 8...6... B.A.8.6. 5.8.A... 9.7.5.2. 1.......")),
}

# What is played in the five parts of a song, by strength. The quiet fourth leads to the fullest, and that to the start.
FORM = (dict(theme="a", lead=1, plucked=1, bass=0.8, drums=0.5),
        dict(theme="a", lead=1, below=0.5, plucked=1, bass=1, drums=1, pad=0.7),
        dict(theme="b", lead=1, plucked=1, bass=1, drums=1, pad=1),
        dict(theme="a", answer=1, plucked=0.7, pad=1.2),
        dict(theme="b", lead=1, answer=0.5, below=0.6, plucked=1, bass=1, drums=1, pad=1))


def notes(text):
    """Where in the bar each sign starts, how much of the bar it lasts, and the sign."""
    start = None
    for i, sign in enumerate(text + "-"):
        if sign == ".":
            continue
        if start is not None:
            yield start / len(text), (i - start) / len(text), text[start]
        start = None if sign == "-" else i


class Chord:
    def __init__(self, name, key, scale):
        self.step, self.is_major, self.key, self.scale = int(name[0]) - 1, name.endswith("+"), key, scale

    def pitch(self, step):
        """Of a step of the scale, counted from 0, as it sounds above this chord."""
        octave, place = divmod(step, 7)
        is_raised = self.is_major and place == (self.step + 2) % 7
        return self.key + 12 * octave + self.scale[place] + is_raised

    def step_below(self, step):
        """The next one of the chord, a third lower or more."""
        return next(lower for lower in range(step - 2, step - 5, -1) if (lower - self.step) % 7 in (0, 2, 4))

    def tone(self, sign, lowest=None):
        """A note of the chord, whose root lies in the octave above `lowest`."""
        shift = 0 if lowest is None else (self.pitch(self.step) - lowest) // 12 * 12
        return self.pitch(self.step + int(sign) - 1) - shift


class Loop:
    """A stereo mix, counted in bars. What rings on at its end is heard at its start."""

    def __init__(self, bars, seconds):
        # Transforms are slow where the length has great prime factors.
        samples = round(seconds * RATE / 512) * 512
        self.mix, self.bar = np.zeros((2, bars * samples)), samples / RATE

    def put(self, at, wave, gain, side):
        """`side` is -1 on the left and 1 on the right."""
        place = (int(at * self.bar * RATE) + np.arange(len(wave))) % self.mix.shape[1]
        self.mix[0, place] += wave * gain * np.sqrt(0.5 - side / 2)
        self.mix[1, place] += wave * gain * np.sqrt(0.5 + side / 2)

    def sound(self, voice, at, key, length, gain, side):
        if gain > 0:
            self.put(at, VOICES[voice].note(key, round(length * self.bar, 3)), gain, side)


def play_tune(loop, bar, song, chord, melody, form):
    for at, length, sign in notes(melody):
        step, gain = STEPS.index(sign) - STEPS.index("1"), 0.55 if at == 0 else 0.475
        loop.sound(song["lead"], bar + at, chord.pitch(step) + 12, length, gain * form.get("lead", 0), -0.1)
        loop.sound(song["answer"], bar + at, chord.pitch(step) + 12, length, gain * form.get("answer", 0), 0.3)
        loop.sound(song["lead"], bar + at, chord.pitch(chord.step_below(step)), length, 0.4 * form.get("below", 0), 0.35)


def accompany(loop, bar, song, chord, form):
    for at, length, sign in notes(song["bass"]):
        loop.sound("bass", bar + at, chord.tone(sign, 33), length, 0.5 * form.get("bass", 0), 0)
    for at, length, sign in notes(song["chords"]):
        gain = (0.17 if sign == "c" else 0.3) * form["plucked"]
        for tone in "135" if sign == "c" else sign:
            loop.sound(song["plucked"], bar + at, chord.tone(tone, 52), length, gain, -0.45)
    if song.get("pad") and "pad" in form:
        for tone in "135":
            loop.sound("strings", bar, 55 + (chord.tone(tone) - 55) % 12, 1, 0.16 * form["pad"], 0.4)


def drum(loop, bar, song, strength, is_last):
    """The last bar of a theme ends in a fill."""
    for line in song["drums"].split("/"):
        for at, _, sign in notes(line):
            loop.put(bar + at, DRUMS[sign], 0.32 * strength, 0.15 if sign in "hxo" else 0)
    if is_last:
        for i, sign in enumerate("stst"):
            loop.put(bar + 0.75 + i / 16, DRUMS[sign], (0.12 + 0.06 * i) * strength, 0.1)


def play(song):
    loop = Loop(8 * len(FORM), song.get("beats", 4) * 60 / song["tempo"])
    for part, form in enumerate(FORM):
        names, tune = (text.split() for text in song[form["theme"]])
        for i, (name, melody) in enumerate(zip(names, tune, strict=True)):
            bar, chord = 8 * part + i, Chord(name, song["key"], song["scale"])
            play_tune(loop, bar, song, chord, melody, form)
            accompany(loop, bar, song, chord, form)
            if "drums" in form:
                drum(loop, bar, song, form["drums"], i == 7)
    room(loop.mix, 1.8 if song.get("pad") else 1.1, 0.2)
    return leveled(evened(loop.mix), -14)

"""The music. Each song has themes of eight bars, and its own home, voices, accompaniment, drums and form.

All songs share the seven notes of F major, so that whatever chimes in the game fits the music below it. They differ by
the note that is their home: F is bright, C easy-going, B flat floats, G wanders, D is dark, and A threatens.

A text such as "1.35" divides its bar evenly: `.` lets the last note sound on, `-` is a rest.
- Tunes count the steps of the scale: 8 is the octave of 1; A, B, C follow on 9, and x, y, z lead up to 1.
- Chords are named by the step they stand on; `+` makes one major.
- `bass` and `chords` count within the chord: 1, 3, 5 and 8; `c` strikes all of it. `/` parts what takes turns.
- Drums: Kick, snare, hat, open hat, tom, big Tom, rim, clap, x a shaker. `/` divides what is played together.
"""
import numpy as np

from synth import DRUMS, RATE, VOICES, evened, leveled, room

NOTES = (0, 2, 4, 5, 7, 9, 10)  # of F major, from C
BARS = 8  # of a theme
LEVEL, CALM_LEVEL = -19, -21  # LUFS
STEPS = "xyz123456789ABCD"
SMOOTH = {2 ** i * 3 ** j * 5 ** k for i in range(10) for j in range(6) for k in range(4)}

# What is played in the parts of a song, by strength; `level` in decibels.
FULL = (dict(theme="a", lead=1, plucked=1, bass=0.8, drums=0.5, level=-1),
         dict(theme="a", lead=1, below=0.5, plucked=1, bass=1, drums=1, pad=0.7),
         dict(theme="b", lead=1, plucked=1, bass=1, drums=1, pad=1),
         dict(theme="a", answer=1, plucked=0.8, bass=0.6, pad=1.2, level=-4),
         dict(theme="b", lead=1, answer=0.5, below=0.6, plucked=1, bass=1, drums=1, pad=1))
MARCH = (dict(theme="a", lead=1, plucked=1, bass=1, drums=1, pad=0.6),
         dict(theme="b", lead=1, plucked=1, bass=1, drums=1, pad=0.8),
         dict(theme="a", answer=1, below=0.4, plucked=1, bass=1, drums=0.6, pad=1, level=-2),
         dict(theme="b", lead=1, answer=0.5, below=0.5, plucked=1, bass=1, drums=1, pad=1))
BOSS = (dict(theme="a", lead=1, below=0.5, plucked=1, bass=1, drums=1, pad=0.8),
        dict(theme="b", lead=1, plucked=1, bass=1, drums=1, pad=1),
        dict(theme="a", answer=1, lead=0.6, plucked=1, bass=1, drums=1, pad=0.6),
        dict(theme="b", lead=1, answer=0.6, below=0.6, plucked=1, bass=1, drums=1.1, pad=1))
CLIMB = (dict(theme="a", lead=1, plucked=1, bass=0.5, level=-5),
         dict(theme="a", lead=1, plucked=1, bass=0.8, drums=0.4, level=-3),
         dict(theme="b", answer=1, plucked=1, bass=1, drums=0.7, pad=0.7, level=-1.5),
         dict(theme="a", lead=1, below=0.6, plucked=1, bass=1, drums=1, pad=0.9),
         dict(theme="b", lead=1, answer=0.7, below=0.6, plucked=1, bass=1, drums=1, pad=1.1))
# For half a minute, until the boss comes.
STAGE = FULL[:3]
# For hours: three themes, each of which comes back in other clothes.
CALM = (dict(theme="a", lead=1, plucked=0.9, bass=0.7, pad=0.5),
        dict(theme="b", lead=0.9, plucked=0.9, bass=0.8, drums=0.5, pad=0.8),
        dict(theme="c", answer=1, plucked=0.8, bass=0.7, drums=0.3, pad=0.9, level=-1),
        dict(theme="a", lead=0.9, below=0.45, plucked=0.9, bass=0.8, drums=0.6, pad=0.8),
        dict(theme="c", lead=0.9, plucked=1, bass=0.8, drums=0.5, pad=0.7),
        dict(theme="b", answer=0.9, below=0.35, plucked=0.8, bass=0.7, pad=1, level=-1),
        dict(theme="a", answer=0.9, lead=0.35, plucked=0.9, bass=0.8, drums=0.5, pad=0.8),
        dict(theme="c", lead=0.9, below=0.4, plucked=0.8, bass=0.7, drums=0.3, pad=1, level=-1))
DREAM = (dict(theme="c", lead=0.9, plucked=0.9, bass=0.7, pad=0.9),
         dict(theme="a", lead=0.9, plucked=0.9, bass=0.8, pad=0.8),
         dict(theme="a", answer=1, below=0.35, plucked=0.8, bass=0.7, pad=1, level=-1),
         dict(theme="b", lead=0.9, plucked=1, bass=0.8, drums=0.5, pad=0.7),
         dict(theme="c", answer=0.9, lead=0.35, plucked=0.8, bass=0.7, drums=0.5, pad=0.9),
         dict(theme="b", answer=0.9, plucked=0.9, bass=0.8, drums=0.5, pad=0.8, level=-1),
         dict(theme="a", lead=0.9, below=0.4, plucked=0.9, bass=0.8, drums=0.3, pad=0.8),
         dict(theme="b", lead=0.9, plucked=0.7, bass=0.7, pad=1.1, level=-1))

# The worlds' songs. `calm` is what their idle stage changes: it plays the same themes, slower, and a third one.
WORLDS = {
    "green_hollow": dict(
        tempo=116, home=53, lead="flute", answer="glass", plucked="guitar", fill="--s-",
        bass="1..15.1.", chords="-.c.-.cc", drums="k...s..k.k..s.../x.x.x.x.x.x.x.x.",
        a=("1 5 6 4 1 5 4 5", "3..45.6. 7.6.5... 6..56.7. 8...6... 5..43.2. 2..34.5. 6.5.4.3. 2......."),
        b=("6 3 4 1 6 3 2 5", "8..78.9. A..97... 8..76.5. 5...3... 6..78.9. A..97... 6..78.6. 7.6.5...")),
    "gloomcap": dict(
        tempo=100, home=55, lead="marimba", answer="clarinet", plucked="harp", fill="r-rr",
        bass="1--1-51-", chords="1-5-3-5-", drums="k..r..r.k.r..r../--h---h---h---h-",
        a=("1 4 1 4 3 7 4 1", "1.2.3-43 4.3.1-2. 3.4.5-65 6...4-5. 7.6.5-43 4.3.2-1. 1.2.4-32 1...---."),
        b=("5 4 1 7 5 4 7 1", "9.8.7-56 6.5.4-3. 5.6.8-76 7...9... 9.8.7-9. 8.7.6-4. 4.3.2-z. 1......."),
        c=("1 7 4 1 3 7 5 1", "5..4..3. 4...2... 1..2..3. 3...5... 7..6..5. 4..3..2. 2..3..4. 3..2..1."),
        calm=dict(tempo=80, lead="clarinet", answer="marimba", chords="1-5-3-5-/1-3-5-8-",
                  drums="k.....r...r...../----x---x---x---")),
    "mirefen": dict(
        tempo=88, home=50, lead="clarinet", answer="marimba", plucked="guitar", fill="--tT",
        bass="1..5..1.", chords="-.1.3.5.", drums="k.....k.s......./r--r--r-r--r-r--",
        a=("1 6 4 5+ 1 3 4 5+", "1..23..4 3..21... 4..56..7 5...2... 5..43..4 5..67... 8..76.5. 5...2..."),
        b=("6 7 1 1 6 4 5+ 1", "8.9.8.7. 7.8.9.7. 8..76..5 5...3... 6.7.8.6. 4.5.6.8. 7.6.5.4. 3.2.1..."),
        c=("4 1 7 3 4 1 5+ 1", "6..54... 5...3... 4..32... 3...5... 8..76... 5..43... 2..32... 1......."),
        calm=dict(form=DREAM, tempo=74, lead="flute", answer="clarinet", chords="1.3.5.3./-.5.3.5.",
                  drums="k.......r......./--x---x---x---x-")),
    "sunscar": dict(
        tempo=108, home=45, lead="reed", answer="lute", plucked="lute", fill="trtT",
        bass="1..1..5.", chords="1.53..5.", drums="t..r--t-r--rt-r-/x-xxx-xxx-xxx-xx",
        a=("1+ 2 1+ 2 4 2 7 1+", "1..2343. 2.4.3.21 5.6543.. 4.32.1.2 8.7.6.5. 6.5.4.2. 4.5.4.32 1......."),
        b=("4 7 4 1+ 4 2 7 1+", "8..98.7. 7..87.6. 6..76.5. 5....... 8..9A.9. 9..A9.8. 7.6.5.4. 3.2.1..."),
        c=("1+ 7 6 7 1+ 2 7 1+", "5...65.. 4...2... 3...45.. 4...2... 5...67.. 6...54.. 4...32.. 1......."),
        calm=dict(tempo=78, home=57, lead="lute", answer="reed", plucked="harp", chords="1.5.8.5./1.3.5.3.",
                  drums="t.....r...t...../--x---x---x---x-")),
    "pearl_coast": dict(
        tempo=120, home=60, lead="steel", answer="flute", plucked="marimba", fill="s-ss",
        bass="1..5..8.", chords="-cc--cc-", drums="k..k..s.k..k..s./h-h-h-hhh-h-h-hh",
        a=("1 4 7 1 6 4 7 1", "3..45.65 6..54.32 2..34.54 3...5... 6..78.76 6..54.56 7..65.4. 5...-..."),
        b=("4 1 7 1 4 1 2 7", "8..76.5. 5..43... 4..56.7. 8...5... B..A9.8. 8..76.5. 6..54.32 2...4..."),
        c=("1 5 4 1 2 5 7 1", "5..4..3. 2...5... 6..5..4. 3...1... 2..3..4. 5..6..7. 7..6..4. 5......."),
        calm=dict(tempo=80, home=48, lead="steel", answer="flute", plucked="guitar", chords="-.c.-.c./1.5.3.5.",
                  drums="k...r...k..r..../x-x-x-x-x-x-x-x-")),
    "frostpeak": dict(
        tempo=96, home=55, beats=3, lead="glass", answer="flute", plucked="harp", pad=True, fill="---h",
        bass="1.....", chords="1.5.8.", drums="------h-----/------x---x-",
        a=("1 7 4 1 3 7 4 5", "5.4.3. 2..... 1.2.4. 3..... 5.6.7. 9.8.7. 6.5.4. 5....."),
        b=("1 4 7 3 1 4 5 1", "8...9A B...A8 9...87 7..... 8...76 6...54 5.4.2. 1....."),
        c=("4 1 7 1 4 3 7 1", "6...5. 5...3. 4...2. 3..... 6...8. 7...5. 4.3.2. 1....."),
        calm=dict(form=DREAM, tempo=60, lead="flute", answer="glass", chords="1.5.8./1.3.5.", drums="--------x---")),
    "cogsworth": dict(
        tempo=132, home=62, lead="glass", answer="harp", plucked="lute", fill="rrr-",
        bass="1-5-1-5-", chords="-c-c-c-c", drums="k-------s-------/r-r-r-r-r-r-r-rr",
        a=("1 5+ 1 5+ 6 3 4 5+", "1-2-3-4- 5-4-2-2- 3-4-5-6- 7-6-5-5- 6-7-8-7- 7-6-5-3- 4-5-6-4- 5-5-5---"),
        b=("4 1 5+ 1 4 1 5+ 1", "8.7-6.5- 5.4-3... 2.3-4.5- 3.2-1... 8.9-8.6- 5.6-5.3- 2.3-4.2- 1---1---"),
        c=("6 7 1 1 4 7 5+ 1", "8.7.6... 7.6.5.4. 5...3.4. 5....... 6.5.4... 4.3.2... 2.3.2.z. 1......."),
        calm=dict(tempo=82, lead="harp", answer="glass", plucked="marimba", chords="1-5-3-5-/1-3-5-3-",
                  drums="r---r---r---r---")),
    "cinder_mount": dict(
        tempo=138, home=57, lead="brass", answer="reed", plucked="lute", pad=True, fill="tTtT",
        bass="1-11-11-", chords="1-1-5-1-", drums="T-tt--t-T-t-T-tt/--------s-------",
        a=("1 2 1 7 6 7 2 1", "1.123.2. 2.234.2. 3.345.4. 4.3.2... 6.678.7. 7.6.5.4. 6.5.4.2. 1......."),
        b=("4 1 2 1 4 6 2 1", "8...7.6. 5...4.3. 4...3.2. 1...5... 6...7.8. A...9.8. 9.8.7.6. 5......."),
        c=("1 7 6 7 1 7 2 1", "5...4.5. 4...2... 3...2.3. 4...5.7. 8...7.5. 7...6.4. 6...5.4. 3...2.1."),
        calm=dict(tempo=76, lead="clarinet", answer="strings", plucked="guitar", bass="1...1...",
                  chords="1.5.8.5./1.5.3.5.", drums="T.......t......./------x-------x-")),
    "cloud_isles": dict(
        tempo=104, home=58, lead="flute", answer="harp", plucked="harp", pad=True, fill="----",
        bass="1...5...", chords="15358535", drums="k-------c-------/x---x-x-x---x-x-",
        a=("1 2 1 2 6 2 5 1", "5..43... 4..56... 5..67... 6..78.9. 8..76... 6..54... 5..43.2. 3......."),
        b=("3 6 2 5 3 6 2 1", "7.8.7.6. 6...8... 9.8.7.6. 7...5... 7.8.9.A. A...8... 9.8.7.6. 5......."),
        c=("1 5 6 3 2 5 1 1", "3.4.5... 5...2... 3.2.1... 3...5... 6.5.4... 5.4.2... 3.2.1... 1......."),
        calm=dict(form=DREAM, tempo=78, lead="glass", answer="flute", chords="1.5.3.8./1.3.5.8.",
                  drums="x-------x-------")),
    "long_night": dict(
        tempo=88, home=50, lead="strings", answer="bell", plucked="harp", pad=True, fill="--TT",
        bass="1...1.5.", chords="1-5-8-5-", drums="T-----T-----T---/--------s-------",
        a=("1 6 4 5+ 1 3 6 5+", "5....43. 3...1... 4....56. 5...2... 5....67. 7...5... 6.5.4.3. 2......."),
        b=("4 1 5+ 1 6 4 5+ 1", "8...7.6. 5...6.5. 5...4.2. 3....... 6...7.8. 8.7.6... 5.4.3.2. 1......."),
        c=("6 7 3 1 4 1 5+ 1", "A.....98 9...7... 7.....87 5...3... 6.....54 3.....45 2.....32 1......."),
        calm=dict(form=DREAM, tempo=72, lead="bell", answer="strings", chords="1.5.8.5./1.5.3.5.",
                  drums="T.......--------")),
}

SONGS = {
    "bgm_openning": dict(
        tempo=104, home=53, form=FULL, lead="brass", answer="flute", plucked="harp", pad=True, entrance=True,
        fill="s-ss",
        bass="1...1.5.", chords="15853585", drums="k-----k-s-------/h---h---h---h-h-",
        a=("1 5 4 1 6 3 4 5", "1.2.3..4 5...2... 4.5.6..5 5....... 6.7.8..9 7...5... 6.5.4.3. 2......."),
        b=("4 5 3 6 4 2 5 1", "8..78.9. 9..87... 7..89.A. A...8... 8..76.4. 6..54... 5.6.7.9. 8.......")),
    # The idle stage of the first world.
    "bgm_parking": dict(
        tempo=80, home=53, lead="glass", answer="flute", plucked="guitar", pad=True, form=CALM,
        bass="1..1..5.", chords="-.c.-.c./1.5.3.5.", drums="k-----k-r-------/x-x-x-x-x-x-x-x-",
        a=("4 5 3 6 2 5 1 1", "--9.8.7. 7...5.6. --6.7.8. 8...6.5. --5.4.3. 2...5.4. 3....... ----5.6."),
        b=("6 4 1 5 6 4 5 1", "A...8.9. 8...6.7. 8...A.9. 7....... 8...6.5. 4...6.7. 7...9.A. 8......."),
        c=WORLDS["green_hollow"]["a"]),
    "bgm_boss": dict(
        tempo=156, home=50, lead="brass", answer="strings", plucked="lute", pad=True, entrance=True, form=BOSS,
        fill="stsT",
        bass="11-11-15", chords="1-1-1-1-", drums="k--k--k-s--k--k-/h-h-h-h-h-h-h-o-",
        a=("1 1 6 7 1 4 6 5+", "1.123.2. 3.345.4. 6.5.4.3. 2.3.4... 5.567.6. 8.7.6.4. 6.5.4.3. 2...5..."),
        b=("6 7 1 1 6 7 5+ 5+", "A...9.8. 9...8.7. 8.9.8.7. 5....... 8...9.A. B...A.9. 9.8.7.5. 5.5.5-5-")),
    "bgm_defence": dict(
        tempo=122, home=55, lead="brass", answer="reed", plucked="lute", form=MARCH, fill="ssss",
        bass="1--15--1", chords="-c-c-c-c", drums="k---s-ssk-s-s-ss/T-------T-------",
        a=("1 3 7 4 1 3 7 1", "1..23... 5..43... 4..32... 4..56... 5..67..8 7..65... 4..32.z. 1..1.1.."),
        b=("4 3 7 1 4 3 7 5", "8..76.4. 7..65... 4..56.7. 5..43... 8..9A.9. 7..65... 4..32.4. 5.......")),
    "bgm_dungeon": dict(
        tempo=92, home=62, form=FULL, lead="bell", answer="flute", plucked="harp", pad=True, fill="-r-r",
        bass="1.....5.", chords="1-3-5-3-", drums="k---------k-----/----r-------r-r-",
        a=("1 1 4 1 6 4 5+ 1", "5.4.3... 3.4.5... 6.5.4... 5....... 8.7.6... 6.5.4... 5.4.2.3. 1......."),
        b=("3 7 1 5+ 3 7 5+ 1", "7...6.5. 4...3.2. 3...4.5. 5...2... 7...8.9. 9...8.7. 7.6.5.4. 3.2.1...")),
    "bgm_league": dict(
        tempo=138, home=53, lead="brass", answer="steel", plucked="guitar", form=MARCH, fill="cscc",
        bass="1-1-5-5-", chords="-c-cc-c-", drums="k---c-k-k-k-c---/h-h-h-h-h-h-h-h-",
        a=("1 4 1 5 6 4 5 1", "3.345... 6.654... 5.543... 2.234... 6.678... 8.876... 7.765.4. 3...1-1-"),
        b=("4 5 6 6 4 5 1 5", "8...7.6. 7...8.9. 8...9.A. A...8... 8...7.6. 7...6.5. 5.4.3.4. 5.5.7.9.")),
    "bgm_raid": dict(
        tempo=112, home=50, lead="brass", answer="strings", plucked="guitar", pad=True, form=MARCH, fill="TTTT",
        bass="1-1-1-51", chords="1-5-1-5-", drums="T--T--T-T--T-TTT/----s-------s---",
        a=("1 7 6 7 1 3 6 5+", "1...2.3. 4...3.2. 3...4.3. 4...2... 5...6.7. 7...6.5. 6.7.8.6. 5...7..."),
        b=("4 1 6 7 4 1 5+ 1", "8..98... 8..76.5. 6..78.9. 9...7... B..A9.8. 8..9A... 9..87.5. 8.......")),
    "bgm_tower": dict(
        tempo=126, home=55, lead="harp", answer="flute", plucked="glass", form=CLIMB, fill="r-rs",
        bass="1-8-5-8-", chords="13581358", drums="k---r---k---r-r-/h-hhh-hhh-hhh-hh",
        a=("1 3 4 5 1 3 4 1", "1.2.3.4. 3.4.5.6. 6.5.4.6. 7.6.5... 5.6.7.8. 7.8.9.A. B.A.9.8. 8......."),
        b=("7 4 1 1 7 4 5 5", "9..87... 8..76... 5..67.8. 8....... 9..A9.8. 8..76.4. 5.6.7.8. 9.......")),
    "bgm_undying": dict(
        tempo=104, home=50, form=FULL, lead="organ", answer="bell", plucked="harp", pad=True, fill="--TT",
        bass="1---1-1-", chords="15853585", drums="k-----k-s-----k-/--------T-------",
        a=("1 6 1 5+ 1 4 6 5+", "1.2.3.4. 3.2.1... 5.4.3.4. 5...2... 5.6.7.8. 8.7.6.4. 6.5.4.3. 5.6.7.9."),
        b=("4 7 3 6 4 1 5+ 1", "8...7.6. 7...6.4. 5...4.3. 3...1... 8.7.6.4. 5.6.5.3. 2.3.4.2. 1.......")),
}
for world, song in WORLDS.items():
    SONGS["bgm_" + world] = song
    if "calm" in song:
        SONGS[f"bgm_{world}_calm"] = song | dict(pad=True, form=CALM) | song["calm"]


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
    def __init__(self, name, home):
        self.step, self.is_major, self.key = int(name[0]) - 1, name.endswith("+"), home
        self.scale = [step for step in range(12) if (home + step) % 12 in NOTES]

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
        samples = 512 * min(SMOOTH, key=lambda count: abs(512 * count - seconds * RATE))
        self.mix, self.bar = np.zeros((2, bars * samples)), samples / RATE
        self._hand = np.random.default_rng(5)

    def put(self, at, wave, gain, side):
        """`side` is -1 on the left and 1 on the right."""
        place = (int(at * self.bar * RATE) + np.arange(len(wave))) % self.mix.shape[1]
        self.mix[0, place] += wave * gain * np.sqrt(0.5 - side / 2)
        self.mix[1, place] += wave * gain * np.sqrt(0.5 + side / 2)

    def sound(self, voice, at, key, length, gain, side):
        """As by hand: never quite the same, nor quite on time."""
        if gain > 0:
            late, strength = self._hand.uniform(0, 0.012), self._hand.uniform(0.85, 1.1)
            self.put(at + late / self.bar, VOICES[voice].note(key, round(length * self.bar, 3)), gain * strength, side)

    def shape(self, levels):
        """Brings each part to its level, in decibels, and glides from one to the next."""
        part = self.mix.shape[1] / len(levels)
        glide = self.bar * RATE / 4
        at = [point for i in range(len(levels)) for point in (i * part + glide, (i + 1) * part - glide)]
        gains = np.repeat([10 ** (level / 20) for level in levels], 2)
        self.mix *= np.interp(np.arange(self.mix.shape[1]), at, gains, period=self.mix.shape[1])


def play_tune(loop, bar, song, chord, melody, form):
    for at, length, sign in notes(melody):
        step, gain = STEPS.index(sign) - STEPS.index("1"), 0.55 if at == 0 else 0.475
        loop.sound(song["lead"], bar + at, chord.pitch(step) + 12, length, gain * form.get("lead", 0), -0.1)
        loop.sound(song["answer"], bar + at, chord.pitch(step) + 12, length, gain * form.get("answer", 0), 0.3)
        loop.sound(song["lead"], bar + at, chord.pitch(chord.step_below(step)), length, 0.4 * form.get("below", 0),
                   0.35)


def accompany(loop, bar, song, chord, form, chords):
    for at, length, sign in notes(song["bass"]):
        loop.sound("bass", bar + at, chord.tone(sign, 33), length, 0.5 * form["bass"], 0)
    for at, length, sign in notes(chords):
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
        for at, _, sign in notes(song["fill"]):
            loop.put(bar + 0.75 + at / 4, DRUMS[sign], (0.12 + 0.24 * at) * strength, 0.1)


def play(song):
    """Its samples, and the seconds of a phrase."""
    form, is_calm = song.get("form", STAGE), song.get("form") in (CALM, DREAM)
    loop = Loop(BARS * len(form), song.get("beats", 4) * 60 / song["tempo"])
    for i, part in enumerate(form):
        names, tune = (text.split() for text in song[part["theme"]])
        turns = song["chords"].split("/")
        for bar, (name, melody) in enumerate(zip(names, tune, strict=True), BARS * i):
            # A chord that was made major has a note of its own, against which a chime would rub.
            chord = Chord(name[0] if is_calm else name, song["home"])
            play_tune(loop, bar, song, chord, melody, part)
            accompany(loop, bar, song, chord, part, turns[i % len(turns)])
            if "drums" in part:
                drum(loop, bar, song, part["drums"], bar % BARS == BARS - 1 and not is_calm)
    room(loop.mix, 1.8 if song.get("pad") else 1.1, 0.2)
    loop.mix = evened(loop.mix)
    loop.shape([part.get("level", 0) for part in form])
    return leveled(loop.mix, CALM_LEVEL if is_calm else LEVEL).astype(np.float32), BARS * loop.bar

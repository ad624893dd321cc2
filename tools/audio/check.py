"""What tools/sounds tells about the files and about a stretch of play, and the bounds that both have to keep."""
import collections
import multiprocessing
import pathlib
import re
import subprocess
import sys
import tempfile

import numpy as np

from measure import decibels, integrated, peak, powers
from songs import CALM, DREAM, SONGS, STEPS
from synth import RATE

MUSIC = (-23, -17)  # LUFS, and what is heard at the sliders' default
EFFECT = (-33, -12)  # the loudest 0.4 s
HIGHEST_PEAK = -1.0  # dB
DEEPEST_HOLE = 20  # dB below the tune, for 0.4 s
LOST_ON_PHONE = 5  # dB
CALM_SECONDS, STEPWISE = 180, 0.5
MIX = (-20, -16)  # LUFS


def read(path):
    """Its takes, each with its channels."""
    packed = path.read_bytes()
    starts = [page.start() for page in re.finditer(rb"OggS\x00\x02", packed)] + [len(packed)]
    takes = []
    for start, end in zip(starts, starts[1:]):
        raw = subprocess.run(["oggdec", "--quiet", "--raw", "--output", "-", "-"], input=packed[start:end],
                             capture_output=True, check=True).stdout
        takes.append(np.frombuffer(raw, "<i2").reshape(-1, packed[start + 39]).T / 32768)
    return takes


def measure_file(path):
    """The table's row, and what is wrong."""
    takes, is_music = read(path), path.parent.name == "Bgm"
    power = np.concatenate([powers(take, RATE // 5 if is_music else RATE // 50) for take in takes], axis=1)
    loudness, phone = (integrated(each) if is_music else decibels(each.max()) for each in power)
    row = {"name": path.stem, "seconds": takes[0].shape[1] / RATE, "takes": len(takes), "loudness": loudness,
           "peak": max(map(peak, takes)), "hole": loudness - decibels(power[0].min()) if is_music else 0,
           "phone": loudness - phone}
    low, high = MUSIC if is_music else EFFECT
    faults = {f"is not between {low} and {high} LUFS": not low <= loudness <= high,
              f"peaks above {HIGHEST_PEAK} dB": row["peak"] > HIGHEST_PEAK,
              "falls silent on the way": row["hole"] > DEEPEST_HOLE,
              f"loses more than {LOST_ON_PHONE} dB on a phone": row["phone"] > LOST_ON_PHONE}
    if is_music:
        row["steps"] = stepwise(SONGS[path.stem])
        faults["leaps more than it steps"] = row["steps"] < STEPWISE
        is_calm = SONGS[path.stem].get("form") in (CALM, DREAM)
        faults[f"repeats within {CALM_SECONDS} s"] = is_calm and row["seconds"] < CALM_SECONDS
    return row, [f"{path.stem} {fault}" for fault, holds in faults.items() if holds]


def stepwise(song):
    """The share of a melody's moves that go to the next note of the scale."""
    moves = []
    for theme in {part["theme"] for part in song["form"]} if "form" in song else "ab":
        notes = [STEPS.index(sign) for sign in song[theme][1] if sign in STEPS]
        moves += [abs(to - at) for at, to in zip(notes, notes[1:] + notes[:1]) if to != at]
    return moves.count(1) / len(moves)


def names_in(root):
    """All names of sounds that code and content speak of."""
    files = [path for folder in ("src", "content") for path in (root / folder).rglob("*")
             if path.suffix in (".cpp", ".h", ".csv", ".xml", ".json")]
    return {name for path in files for name in re.findall(r"\b(?:se|bgm|hit)_[a-z]\w*", path.read_text())}


class Recording:
    """A stretch of play: what was heard, and when each sound began."""

    def __init__(self, root, folder, *arguments):
        wave = pathlib.Path(folder) / "play.wav"
        subprocess.run([root / "build/dev/bin/playtest", "--record", wave, "--report", wave.with_suffix(".md"),
                        *arguments], stdin=subprocess.DEVNULL, stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL,
                       cwd=root, check=True)
        self.wave = np.fromfile(wave, "<i2", offset=44).reshape(-1, 2).T / 32768
        self.starts = [(float(second), root / "content" / (clip + ".ogg"), float(volume), is_covered == "1")
                       for second, clip, volume, is_covered in
                       (line.split("\t") for line in wave.with_suffix(".tsv").read_text().splitlines())]


# What sounds at the same time, and must not hide each other.
KINDS = {"the hero's pain": "hit_hero|se_body_damage|se_hero_dead", "walls": "hit_wall", "blows": "hit_",
         "weapons and shots": "se_(sword|swipe|throw|shoot|magic|fire|ice|hammer|quake|spores|thunder|beam|dash|jump)$",
         "skills": "se_(skill_|whirlwind|charge|impact|blackhole)", "finds": "se_(get_|heal)",
         "fallen foes": "se_enemy_dead",
         "great moments": "se_(boss_dead|levelup|userlevel_up|ascend|world_clear|win|lose|gacha_|alert|horn|howl)",
         "windows": "se_"}
# Behind windows these are dim, and needn't be noticed.
FIELD = ("the hero's pain", "walls", "blows", "weapons and shots", "skills", "finds", "fallen foes")
LONGEST = 4  # seconds of an effect
MOMENT = RATE // 10  # seconds in which one notices a sound
EDGES = 200 * 2 ** (np.arange(12) / 2)  # half octaves
NOTICED = -6  # dB against all else in one of them
LOUDNESS = 2  # by which the mixer raises all


def bands(wave):
    spectrum = np.abs(np.fft.rfft(wave * np.hanning(MOMENT), axis=1)) ** 2
    places = np.searchsorted(np.fft.rfftfreq(MOMENT, 1 / RATE), EDGES)
    return np.add.reduceat(spectrum.sum(axis=0), places)[:-1]


class Effect:
    """The moment in which one notices it: when it comes, and the power of its bands."""

    def __init__(self, path):
        wave = np.pad(read(path)[0][0], (0, MOMENT))
        total = np.cumsum(wave ** 2)
        self.after = int((total[MOMENT:] - total[:-MOMENT]).argmax())
        own = wave[self.after:self.after + MOMENT]
        self.power = bands(np.stack((own, own)) * LOUDNESS)

    def rise(self, heard, second, volume):
        """By how much it stands out from all else, in decibels."""
        at = int(second * RATE) + self.after
        own, power = self.power * volume ** 2, bands(heard[:, at:at + MOMENT])
        if power.sum() < own.sum() / 8:
            return -np.inf  # it isn't there
        return 10 * np.log10((own / np.maximum(power - own, own * 0.03)).max())


def measure_play(root, *arguments):
    """The table's lines, and what is wrong."""
    with tempfile.TemporaryDirectory() as folder:
        recording = Recording(root, folder, *arguments)
    power = powers(recording.wave, RATE // 10)
    loudness, highest = integrated(power[0]), peak(recording.wave)
    lines = [f"Play {' '.join(arguments)}: {loudness:.1f} LUFS, {loudness - integrated(power[1]):.1f} dB less on a "
             f"phone, peak {highest:.1f} dB"]
    faults = []
    if not MIX[0] <= loudness <= MIX[1]:
        faults.append(f"play is not between {MIX[0]} and {MIX[1]} LUFS")
    if highest > HIGHEST_PEAK:
        faults.append(f"play peaks above {HIGHEST_PEAK} dB")

    found, files = collections.defaultdict(list), {}
    for second, path, volume, is_covered in recording.starts:
        kind = next((kind for kind, names in KINDS.items() if re.match(names, path.stem)), None)
        is_over = second > recording.wave.shape[1] / RATE - LONGEST
        if not kind or is_over or (is_covered and kind in FIELD):
            continue
        effect = files[path] = files.get(path) or Effect(path)
        found[kind].append(effect.rise(recording.wave, second, volume))
    for kind, rises in found.items():
        heard = np.mean([rise > NOTICED for rise in rises])
        lines.append(f"  {kind:18} {len(rises):5} times, {heard:4.0%} noticed, "
                     f"{np.median(rises):5.1f} dB above all else")
        if heard < 0.6:
            faults.append(f"{kind} can't be heard in play")
    return lines, faults


def check(root):
    """Prints all, and tells how many faults there are."""
    subprocess.run([root / "tools/build", "dev", "playtest"], check=True)
    paths = sorted((root / "content/Sound").rglob("*.ogg"))
    known, spoken = {path.stem for path in paths}, names_in(root)
    faults = [f"nothing plays {name}" for name in sorted(known - spoken)]
    faults += [f"there is no {name}" for name in sorted(spoken - known)]
    with multiprocessing.Pool() as workers:
        plays = [workers.apply_async(measure_play, (root, "--minutes", "3", *more)) for more in ((), ("--late",))]
        measured = workers.map(measure_file, paths, 1)
        plays = [play.get() for play in plays]
    print("name                   takes seconds   LUFS  peak  phone  hole steps")
    for row, wrong in measured:
        print("{name:22} {takes:5} {seconds:7.2f} {loudness:6.1f} {peak:5.1f} {phone:6.1f}".format(**row)
              + (" {hole:5.1f} {steps:5.0%}".format(**row) if "steps" in row else ""))
        faults += wrong
    for lines, wrong in plays:
        print("", *lines, sep="\n")
        faults += wrong
    for fault in faults:
        print("FAULT:", fault, file=sys.stderr)
    return len(faults) > 0

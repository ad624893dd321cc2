"""The effects: what each is made of, and how loud it is, so that what comes every second stays below the music and
what the player has earned stands out."""
import numpy as np

from synth import RATE, VOICES, harmonics, leveled, room, seconds_of

_random = np.random.default_rng(11)
WOOD, SOFT, ROUGH = {1: 1, 3.9: 0.25}, {1: 1, 2: 0.35, 3: 0.12}, harmonics(8, 1)


# Parts: a start in seconds, and samples.
def glide(seconds, start, end, at=0.0, gain=0.5, partials=SOFT, decay=4.0, attack=0.003, vibrato=0.0,
          fade=0.02):
    """A tone from one pitch to another."""
    t = seconds_of(seconds)
    pitch = start * (end / start) ** (t / seconds) * (1 + vibrato * np.sin(2 * np.pi * 7 * t))
    phase = 2 * np.pi * np.cumsum(pitch) / RATE
    wave = sum(strength * np.sin(phase * factor) for factor, strength in partials.items())
    return at, gain * wave * _shape(t, seconds, decay, attack, fade)


def hiss(seconds, low, high, at=0.0, gain=0.5, decay=4.0, attack=0.002, sharpness=0.6, fade=0.02):
    """Noise around a pitch that glides from `low` to `high`."""
    t = seconds_of(seconds)
    turns = 2 * np.sin(np.pi * np.minimum(low * (high / low) ** (t / seconds), 5000) / RATE)
    wave, band, slow = np.zeros(len(t)), 0.0, 0.0
    for i, (turn, push) in enumerate(zip(turns.tolist(), _random.uniform(-1, 1, len(t)).tolist())):
        slow += turn * band
        band += turn * (push - slow - sharpness * band)
        wave[i] = band
    return at, gain * wave * _shape(t, seconds, decay, attack, fade)


def _shape(t, seconds, decay, attack, fade):
    return np.minimum(1, t / attack) * np.exp(-decay * t / seconds) * np.minimum(1, (seconds - t) / min(fade, seconds / 3))


def swish(seconds, low, high, at=0.0, gain=0.5):
    return hiss(seconds, low, high, at, gain, decay=2.5, attack=seconds / 3)


def thud(seconds, pitch, at=0.0, gain=0.9):
    return glide(seconds, pitch, pitch / 3, at, gain, {1: 1, 2: 0.3}, decay=5)


def run(voice, keys, gap, length=0.15, at=0.0, gain=0.5):
    """Notes one after the other."""
    return [(at + gap * i, gain * VOICES[voice].note(key, length)) for i, key in enumerate(keys)]


def chord(voice, keys, length, at=0.0, gain=0.3):
    return run(voice, keys, 0.012, length, at, gain)


# How loud, in decibels below full scale over 0.4 s; then the parts. The battle plays its sounds at half and less, but
# for what the hero in play shoots: music sounds at -23.
def _battle():
    yield "hit_common_1", -21, thud(0.09, 240, gain=0.8), hiss(0.04, 1900, 700, gain=0.35)
    yield "se_sword", -27, swish(0.16, 900, 3000), glide(0.1, 1500, 1900, 0.03, 0.03)
    yield "se_throw", -27, swish(0.2, 500, 1500), glide(0.14, 280, 520, gain=0.1)
    yield "se_shoot", -27, hiss(0.1, 2200, 900, gain=0.4), glide(0.1, 420, 190, gain=0.5)
    yield "se_magic", -27, glide(0.22, 700, 1250, gain=0.3, vibrato=0.02), *run("glass", (84, 88), 0.05, 0.05, gain=0.2)
    yield "se_dash", -22, swish(0.24, 2400, 500)
    yield "se_jump", -22, glide(0.2, 240, 700, decay=3)
    yield "se_touch_ground", -24, glide(0.07, 480, 640, partials=WOOD)
    yield "se_body_damage", -17, thud(0.2, 170), hiss(0.1, 900, 300, gain=0.6)
    yield "se_enemy_dead", -21, glide(0.08, 330, 720, decay=2), hiss(0.2, 1100, 300, 0.05, 0.5)
    yield "se_impact_3", -18, thud(0.4, 150), hiss(0.3, 1500, 160, gain=0.7), *chord("brass", (55, 62), 0.2)
    yield "se_whirlwind", -24, *(swish(0.26, 600, 1700, 0.18 * i) for i in range(4))
    yield ("se_thunder", -19, hiss(0.08, 3200, 1200, gain=0.7), hiss(0.5, 1300, 120, 0.03, 0.9, 5),
          hiss(0.05, 2800, 1200, 0.09))
    yield ("se_beam", -17, glide(0.8, 160, 130, gain=0.4, partials=ROUGH, decay=1.5, attack=0.03, vibrato=0.02),
          swish(0.8, 900, 1900, gain=0.2))
    yield "se_blackhole", -16, glide(1.1, 320, 60, gain=0.6, decay=2, attack=0.1, vibrato=0.06), swish(1.1, 1800, 120)
    yield "se_charge_1", -18, glide(0.7, 200, 900, decay=0.5, attack=0.2, vibrato=0.03)
    yield ("se_alert", -13,
          *(part for at in (0, 0.45, 0.9) for part in (*chord("brass", (57, 63, 69), 0.25, at), thud(0.3, 160, at, 0.2))))


def _skills():
    yield "se_skill_heal", -18, *run("harp", (76, 79, 83, 88, 91), 0.07, 0.2), swish(0.6, 1500, 3500, gain=0.05)
    yield "se_skill_fire", -19, swish(0.4, 300, 1500, gain=0.8), glide(0.3, 180, 90, gain=0.3, partials=ROUGH)
    yield "se_skill_frost", -19, hiss(0.3, 3000, 1800, gain=0.15), *run("glass", (100, 96, 91, 98), 0.04, 0.1, gain=0.3)
    yield "se_skill_rain", -27, glide(0.16, 1800, 700, gain=0.2, decay=2), swish(0.16, 2800, 1400, gain=0.2)
    yield "se_skill_blades", -20, swish(0.25, 1100, 3000), *run("bell", (81, 85), 0.05, 0.05, 0.05, 0.2)
    yield "se_skill_crater", -16, thud(0.6, 120), hiss(0.5, 1200, 90, gain=1.0), thud(0.15, 240, 0.18, 0.4)
    yield "se_skill_volley", -21, *(swish(0.1, 2600, 1100, 0.035 * i, 0.4) for i in range(5))
    yield "se_skill_rush", -18, *(thud(0.12, 190, 0.08 * i, 0.6) for i in range(4)), swish(0.35, 400, 1500, gain=0.3)
    yield ("se_skill_orb", -19, glide(0.5, 600, 160, gain=0.4, partials=ROUGH, decay=3, vibrato=0.08),
          hiss(0.2, 2600, 900, gain=0.3))
    yield "se_skill_breath", -20, hiss(1.1, 520, 520, decay=0, attack=0.1, sharpness=1.0, fade=0.1)
    yield ("se_skill_ray", -20,
          *(glide(1.1, pitch, pitch, gain=0.14, decay=0, attack=0.1, vibrato=0.01, fade=0.1) for pitch in (220, 330, 441)))
    yield "se_skill_sanctuary", -18, *chord("strings", (67, 71, 74, 79), 0.8), *run("glass", (91, 95), 0.15, 0.3, 0.1, 0.15)
    yield "se_skill_dragon", -18, glide(0.45, 330, 620, partials=ROUGH, decay=2, attack=0.05, vibrato=0.09)
    yield "se_skill_knight", -18, *run("brass", (62, 69, 74), 0.12, 0.15)
    yield "se_skill_thorns", -20, *(hiss(0.07, 700 + 250 * i, 450, 0.05 * i, 0.7) for i in range(5))
    yield "se_skill_shield", -18, *chord("bell", (72, 79, 84), 0.3)
    yield "se_skill_cry", -17, thud(0.3, 140), glide(0.6, 165, 220, partials=ROUGH, decay=2, attack=0.04, vibrato=0.04)


def _finds():
    yield "se_get_coin_1", -18, *run("glass", (88, 91, 86, 93, 89, 96), 0.055, 0.06)
    yield "se_get_coin_2", -18, *run("glass", (88, 93), 0.045, 0.03)
    yield "se_get_score", -19, *run("marimba", (84, 91), 0.04, 0.04)
    yield "se_get_magnet", -18, glide(0.45, 180, 720, gain=0.3, partials=ROUGH, decay=2, vibrato=0.08)
    yield "se_get_mana", -18, *(glide(0.12, pitch, pitch * 1.5, 0.07 * i) for i, pitch in enumerate((440, 587, 784)))
    yield "se_get_thunder", -17, hiss(0.25, 2600, 500, gain=0.5), *run("brass", (79, 91), 0.06, 0.12)
    yield "se_get_star", -17, *run("glass", (84, 88, 91, 96, 100), 0.05, 0.1)
    yield "se_get_treasure", -20, thud(0.08, 300, gain=0.4), *run("glass", (79, 83, 86, 91), 0.06, 0.1)
    yield "se_heal", -18, *run("harp", (72, 76, 79, 84), 0.07, 0.2)


def _windows():
    yield "se_click", -25, glide(0.07, 820, 560, partials=WOOD)
    yield "se_tab", -26, glide(0.06, 640, 820, partials=WOOD)
    yield "se_select", -24, *run("marimba", (79, 86), 0.05, 0.05)
    yield "se_open", -25, swish(0.16, 500, 2000, gain=0.2), glide(0.15, 420, 760, 0.02)
    yield "se_close", -25, glide(0.13, 660, 380)
    yield "se_open_jar", -23, glide(0.08, 300, 900, decay=3)
    yield ("se_equip", -21, thud(0.08, 320, gain=0.6), hiss(0.05, 2200, 1500, gain=0.2),
          *run("bell", (84,), 0, 0.08, 0.04, 0.3))
    yield "se_ability_open", -26, glide(0.05, 900, 1250, partials=WOOD)
    yield "se_status_up", -25, *run("glass", (81, 88), 0.04, 0.03)
    yield "se_upgrade", -22, *run("glass", (81, 88, 93), 0.035, 0.04), glide(0.06, 500, 700, partials=WOOD, gain=0.3)
    yield ("se_wheel_spin", -23,
          *(glide(0.03, 700 + 25 * i, 700 + 25 * i, 0.95 * (i / 15) ** 1.5, 0.4, WOOD) for i in range(16)))


def _rewards():
    yield "se_wheel_spin_complete", -19, *run("glass", (79, 84, 91), 0.06, 0.2)
    yield "se_reward_open", -18, swish(0.2, 800, 3000, gain=0.1), *run("harp", (76, 81, 85, 88), 0.05, 0.2)
    yield ("se_chest_open", -17, thud(0.1, 220), glide(0.25, 170, 300, 0.06, 0.15, ROUGH, 1, vibrato=0.1),
          *run("glass", (84, 88, 91, 96), 0.05, 0.2, 0.3))
    yield "se_gacha_rare", -16, *run("harp", (74, 78, 81), 0.07), *chord("bell", (81, 86, 90), 0.4, 0.21)
    yield ("se_gacha_epic", -14, swish(0.35, 400, 3000, gain=0.2), thud(0.4, 140, 0.3),
          *chord("brass", (62, 69, 74, 78), 0.7, 0.3), *run("glass", (86, 90, 93, 98, 102), 0.07, 0.3, 0.35))
    yield "se_upgrade_ruby", -17, *run("bell", (69, 76, 81, 85), 0.07, 0.2)
    yield "se_upgrade_fail", -18, hiss(0.12, 2400, 700), glide(0.5, 330, 140, 0.06, decay=3)
    yield ("se_unlock", -17, thud(0.06, 800, gain=0.3), thud(0.07, 600, 0.09, 0.4),
          *run("glass", (79, 84, 91), 0.08, 0.2, 0.18))
    yield "se_powerup", -17, glide(0.3, 260, 1040, gain=0.25, decay=1), *chord("bell", (79, 84, 88), 0.3, 0.26)
    yield "se_fusion_complete", -15, *run("bell", (76, 76), 0.16, 0.1), *chord("brass", (69, 73, 76, 81), 0.5, 0.32)
    yield "se_purchase", -17, hiss(0.05, 2400, 1600, gain=0.2), *run("bell", (84, 91), 0.09, 0.25, 0.04)
    yield "se_get_monthly", -17, *run("harp", (72, 76, 79, 76, 84), 0.09, 0.2)
    yield ("se_title_start", -16, swish(0.3, 600, 2800, gain=0.12), *run("brass", (67, 72), 0.08, 0.1),
          *chord("brass", (72, 79, 84), 0.4, 0.16))
    yield ("se_userlevel_up", -14, *run("brass", (67, 67, 67, 72, 76), 0.11, 0.06),
          *chord("brass", (72, 76, 79, 84), 0.6, 0.55), *run("glass", (96, 100, 103), 0.07, 0.2, 0.6, 0.25))
    yield ("se_win", -14, *run("brass", (72, 76, 79), 0.12, 0.08), *chord("brass", (72, 76, 79, 84), 0.7, 0.36),
          thud(0.4, 150, 0.36, 0.4))
    yield ("se_lose", -16, *run("brass", (67, 66, 65), 0.3, 0.25), *chord("strings", (52, 60, 64, 55), 0.9, 0.9),
          thud(0.5, 110, 0.9, 0.5))


# Seconds after which they begin again, while their end still sounds.
LOOPS = {"se_whirlwind": 0.72, "se_skill_breath": 1, "se_skill_ray": 1}


def effects():
    """Pairs of a name and its samples. What rewards the player rings in a room; loops and blows are dry."""
    for tail, group in ((0, _battle), (0, _skills), (0, _windows), (0.25, _finds), (0.5, _rewards)):
        for name, level, *parts in group():
            wave = np.zeros(max(int(at * RATE) + len(part) for at, part in parts) + int(tail * RATE))
            for at, part in parts:
                wave[int(at * RATE):int(at * RATE) + len(part)] += part
            if tail:
                room([wave], tail, 0.15)
            if name in LOOPS:
                end = int(LOOPS[name] * RATE)
                wave[:len(wave) - end] += wave[end:]
                wave = wave[:end]
            yield name, leveled(wave, level, 0.4)

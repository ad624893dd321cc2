"""The effects: what each is made of, and how loud it is, so that what comes every second stays below the music and
what the player has earned stands out. A phone's speaker plays little below 500 Hz: each thud has a slap above it.

Chimes use five notes of F major, which fit every key and chord of the music."""
import numpy as np

from synth import RATE, VOICES, harmonics, leveled, room, seconds_of

WOOD, SOFT, ROUGH = {1: 1, 3.9: 0.25}, {1: 1, 2: 0.35, 3: 0.12}, harmonics(8, 1)
CHIMES = [key for key in range(128) if key % 12 in (5, 7, 9, 0, 2)]

# What comes every moment is made five times: a little higher, lower, louder, softer.
PITCHES, STEPS, LEVELS = (1, 0.94, 1.06, 0.97, 1.1), (0, 1, -1, 2, 0), (0, -1, 0.5, -0.5, -1.5)
OFTEN = {
    "hit_common_1", "hit_hero", "hit_blade", "hit_arrow", "hit_magic", "hit_fire", "hit_ice", "hit_lightning",
    "hit_wall",
    "hit_wall_magic", "se_body_damage", "se_enemy_dead", "se_sword", "se_swipe", "se_throw", "se_shoot", "se_magic",
    "se_fire", "se_ice", "se_thunder", "se_hammer", "se_quake", "se_impact_3", "se_dash", "se_skill_fire",
    "se_skill_frost",
    "se_skill_rain", "se_skill_blades", "se_get_coin_2", "se_get_score", "se_get_treasure", "se_open", "se_open_jar"}


class Take:
    """That which is being made."""
    number = 0
    random = np.random.default_rng(11)


# Parts: a start in seconds, and samples.
def glide(seconds, start, end, at=0.0, gain=0.5, partials=SOFT, decay=4.0, attack=0.003, vibrato=0.0,
          fade=0.02):
    """A tone from one pitch to another."""
    t = seconds_of(seconds)
    pitch = PITCHES[Take.number] * start * (end / start) ** (t / seconds) * (1 + vibrato * np.sin(2 * np.pi * 7 * t))
    phase = 2 * np.pi * np.cumsum(pitch) / RATE
    wave = sum(strength * np.sin(phase * factor) for factor, strength in partials.items())
    return at, gain * wave * _shape(t, seconds, decay, attack, fade)


def hiss(seconds, low, high, at=0.0, gain=0.5, decay=4.0, attack=0.002, sharpness=0.6, fade=0.02):
    """Noise around a pitch that glides from `low` to `high`."""
    t = seconds_of(seconds)
    turns = 2 * np.sin(np.pi * np.minimum(PITCHES[Take.number] * low * (high / low) ** (t / seconds), 5000) / RATE)
    wave, band, slow = np.zeros(len(t)), 0.0, 0.0
    for i, (turn, push) in enumerate(zip(turns.tolist(), Take.random.uniform(-1, 1, len(t)).tolist())):
        slow += turn * band
        band += turn * (push - slow - sharpness * band)
        wave[i] = band
    return at, gain * wave * _shape(t, seconds, decay, attack, fade)


def _shape(t, seconds, decay, attack, fade):
    end = np.minimum(1, (seconds - t) / min(fade, seconds / 3))
    return np.minimum(1, t / attack) * np.exp(-decay * t / seconds) * end


def swish(seconds, low, high, at=0.0, gain=0.5):
    return hiss(seconds, low, high, at, gain, decay=2.5, attack=seconds / 3)


def thud(seconds, pitch, at=0.0, gain=0.9):
    return glide(seconds, pitch, pitch / 3, at, gain, {1: 1, 2: 0.3}, decay=5)


def run(voice, keys, gap, length=0.15, at=0.0, gain=0.5):
    """Notes one after the other."""
    keys = [CHIMES[CHIMES.index(key) + STEPS[Take.number]] for key in keys]
    return [(at + gap * i, gain * VOICES[voice].note(key, length)) for i, key in enumerate(keys)]


def chord(voice, keys, length, at=0.0, gain=0.3):
    return run(voice, keys, 0.012, length, at, gain)


# How loud, in decibels below full scale over 0.4 s; then the parts. The battle plays its sounds at half and less, but
# for what the hero in play shoots: music sounds at -20.
def _blows():
    yield "hit_common_1", -21, thud(0.09, 240, gain=0.5), hiss(0.05, 2600, 1200, gain=1.2), glide(0.06, 1100, 600)
    yield ("hit_blade", -22, hiss(0.05, 4200, 2600, gain=1.1), thud(0.06, 300, gain=0.4),
          glide(0.14, 2500, 2420, gain=0.16, partials={1: 1, 1.47: 0.7, 2.1: 0.4}))
    yield "hit_arrow", -21, glide(0.09, 1500, 500, gain=0.6, partials=WOOD), hiss(0.05, 3000, 2000, gain=0.9)
    yield ("hit_magic", -22, glide(0.16, 1500, 760, gain=0.5, vibrato=0.05), *run("glass", (93,), 0, 0.03, gain=0.2),
          thud(0.06, 260, gain=0.3))
    yield ("hit_fire", -22, hiss(0.2, 1500, 700, gain=1.0, decay=3, attack=0.008),
          *(hiss(0.012, 3600, 3000, 0.03 + 0.035 * i, 0.7) for i in range(4)), thud(0.07, 220, gain=0.4))
    yield ("hit_ice", -22, *(glide(0.07, pitch, pitch * 0.98, 0.018 * i, 0.3, {1: 1, 2.76: 0.4})
                             for i, pitch in enumerate((3100, 2300, 3700, 2700))), hiss(0.03, 4800, 4200, gain=0.6))
    yield ("hit_lightning", -22, *(hiss(0.02, 4500 - 900 * i, 3000, 0.028 * i, 1.1 - 0.2 * i) for i in range(4)),
          glide(0.1, 900, 220, gain=0.3, partials=ROUGH))
    yield "hit_wall", -26, glide(0.05, 900, 640, gain=0.7, partials=WOOD), hiss(0.03, 2200, 1400, gain=0.5)
    yield "hit_wall_magic", -27, hiss(0.16, 3200, 1100, gain=0.5, decay=3), glide(0.1, 1300, 700, gain=0.2)
    yield ("se_body_damage", -17, thud(0.2, 170, gain=0.6), hiss(0.12, 2200, 700, gain=1), glide(0.12, 700, 330),
          glide(0.1, 1400, 700, gain=0.25, partials=ROUGH))
    yield ("hit_hero", -22, thud(0.1, 230, gain=0.5), hiss(0.07, 2000, 800, gain=0.8),
          glide(0.09, 900, 480, gain=0.4, partials=ROUGH))
    yield "se_enemy_dead", -21, glide(0.08, 430, 920, decay=2), hiss(0.2, 1500, 450, 0.05, 0.6)


def _battle():
    yield "se_sword", -27, swish(0.16, 900, 3000), glide(0.1, 1500, 1900, 0.03, 0.03)
    yield "se_swipe", -29, swish(0.14, 1400, 700), glide(0.1, 520, 330, 0.02, 0.15, ROUGH)
    yield "se_throw", -27, swish(0.2, 500, 1500), glide(0.14, 280, 520, gain=0.1)
    yield "se_shoot", -27, hiss(0.1, 2200, 900, gain=0.4), glide(0.1, 420, 190, gain=0.5)
    yield "se_magic", -27, glide(0.22, 700, 1250, gain=0.3, vibrato=0.02), *run("glass", (84, 89), 0.05, 0.05, gain=0.2)
    yield "se_fire", -26, swish(0.3, 500, 1700, gain=0.8), glide(0.2, 260, 140, gain=0.15, partials=ROUGH)
    yield ("se_ice", -27, swish(0.18, 2600, 4400, gain=0.25),
          *(glide(0.09, pitch, pitch, 0.03 * i, 0.3, {1: 1, 2.76: 0.3}) for i, pitch in enumerate((1900, 2500, 3300))))
    yield ("se_hammer", -27, thud(0.15, 150, gain=0.6), hiss(0.12, 2200, 600, gain=0.9),
          glide(0.08, 800, 400, gain=0.4))
    yield ("se_quake", -25, thud(0.25, 130, gain=0.5), hiss(0.3, 1800, 500, gain=0.9, decay=3),
          *(hiss(0.03, 1400 + 300 * i, 900, 0.06 * i, 0.6) for i in range(4)))
    yield "se_spores", -26, hiss(0.45, 900, 1500, gain=0.5, decay=2, attack=0.08), glide(0.12, 380, 620, gain=0.2)
    yield "se_dash", -22, swish(0.24, 2400, 500)
    yield "se_jump", -22, glide(0.2, 330, 960, decay=3), hiss(0.06, 1600, 900, gain=0.3)
    yield "se_touch_ground", -24, glide(0.07, 480, 640, partials=WOOD), hiss(0.04, 1500, 800, gain=0.4)
    yield ("se_impact_3", -18, thud(0.4, 150, gain=0.6), hiss(0.35, 2600, 400, gain=1.1),
          *chord("brass", (57, 65), 0.2))
    yield "se_whirlwind", -24, *(swish(0.26, 600, 1700, 0.18 * i) for i in range(4))
    yield ("se_thunder", -19, hiss(0.08, 3200, 1200, gain=0.7), hiss(0.5, 1300, 120, 0.03, 0.9, 5),
          hiss(0.05, 2800, 1200, 0.09))
    yield ("se_beam", -17, glide(0.8, 330, 270, gain=0.35, partials=ROUGH, decay=1.5, attack=0.03, vibrato=0.02),
          swish(0.8, 1200, 2600, gain=0.3))
    yield ("se_blackhole", -16, glide(1.1, 640, 130, gain=0.5, decay=2, attack=0.1, vibrato=0.06, partials=ROUGH),
          swish(1.1, 2600, 500, gain=0.7))
    yield "se_charge_1", -18, glide(0.7, 300, 1200, decay=0.5, attack=0.2, vibrato=0.03)
    yield ("se_alert", -13,
          *(part for at in (0, 0.45, 0.9)
            for part in (*chord("brass", (62, 69, 74), 0.25, at), thud(0.3, 160, at, 0.2))))
    # The pack is called.
    yield ("se_horn", -16, *run("brass", (57, 62), 0.22, 0.2), *chord("brass", (62, 69), 0.5, 0.44),
           *run("reed", (62,), 0, 0.5, 0.44))
    yield ("se_howl", -17, glide(0.5, 330, 720, gain=0.4, decay=0.3, attack=0.1, vibrato=0.02),
          glide(0.9, 720, 480, 0.48, 0.4, decay=1.2, attack=0.01, vibrato=0.025, fade=0.3))
    yield ("se_rage", -14, thud(0.5, 130, gain=0.5), hiss(0.9, 1500, 600, gain=0.8, decay=2.5, attack=0.06),
           glide(1.0, 300, 170, gain=0.5, partials=ROUGH, decay=2, attack=0.06, vibrato=0.06, fade=0.2))


def _moments():
    yield ("se_boss_dead", -13, thud(0.7, 120, gain=0.6), hiss(0.7, 3000, 300, gain=1.1),
           hiss(0.1, 4200, 2000, gain=0.8),
          *chord("brass", (50, 57, 62, 69), 0.5, 0.02, 0.35), hiss(0.5, 2200, 300, 0.3, 0.7), thud(0.5, 100, 0.3, 0.5),
          *run("glass", (93, 91, 89, 86, 84, 81), 0.08, 0.2, 0.45, 0.25))
    yield ("se_hero_dead", -16, hiss(0.12, 2200, 700, gain=0.7), *run("strings", (69, 65, 62), 0.2, 0.25),
          *run("bell", (57,), 0, 0.5, 0.6), thud(0.4, 130, 0.6, 0.3))
    yield ("se_levelup", -18, swish(0.35, 800, 3600, gain=0.15), *run("harp", (65, 69, 72, 77, 81), 0.05, 0.15),
          *chord("bell", (77, 84, 89), 0.4, 0.27))
    yield ("se_ascend", -14, swish(1.2, 300, 4200, gain=0.3), *chord("strings", (53, 60, 65, 69), 1.6, 0, 0.3),
          *run("harp", (65, 69, 72, 77, 81, 84, 89, 93, 96, 101), 0.11, 0.3, 0.1, 0.4),
          *chord("brass", (65, 72, 77, 81), 1.0, 1.25, 0.3), *chord("bell", (89, 93, 96), 0.8, 1.25),
          thud(0.5, 140, 1.25, 0.4))
    yield ("se_world_clear", -13, *run("brass", (60, 65, 69, 72), 0.13, 0.1),
           *chord("brass", (65, 69, 72, 77), 0.35, 0.52),
          *chord("brass", (62, 69, 74, 77), 0.35, 0.95), *chord("brass", (65, 72, 77, 81), 1.4, 1.38),
          *(thud(0.4, 150, at, 0.4) for at in (0.52, 0.95, 1.38)),
          *run("glass", (89, 93, 96, 101, 96, 101), 0.1, 0.3, 1.5, 0.3),
          *chord("strings", (53, 60, 65), 1.4, 1.38, 0.25))


def _skills():
    yield "se_skill_heal", -18, *run("harp", (77, 81, 84, 89, 93), 0.07, 0.2), swish(0.6, 1500, 3500, gain=0.05)
    yield "se_skill_fire", -19, swish(0.4, 450, 2200, gain=0.8), glide(0.3, 240, 120, gain=0.2, partials=ROUGH)
    yield "se_skill_frost", -19, hiss(0.3, 3000, 1800, gain=0.15), *run("glass", (101, 96, 91, 98), 0.04, 0.1, gain=0.3)
    yield "se_skill_rain", -27, glide(0.16, 1800, 700, gain=0.2, decay=2), swish(0.16, 2800, 1400, gain=0.2)
    yield "se_skill_blades", -20, swish(0.25, 1100, 3000), *run("bell", (81, 84), 0.05, 0.05, 0.05, 0.2)
    yield ("se_skill_crater", -16, thud(0.6, 120, gain=0.5), hiss(0.5, 2600, 300, gain=1.3), thud(0.15, 240, 0.18, 0.4),
          hiss(0.2, 1800, 700, 0.18, 0.7))
    yield "se_skill_volley", -21, *(swish(0.1, 2600, 1100, 0.035 * i, 0.4) for i in range(5))
    yield ("se_skill_rush", -18, *(thud(0.12, 190, 0.08 * i, 0.3) for i in range(4)),
          *(hiss(0.06, 2400, 1100, 0.08 * i, 0.9) for i in range(4)), swish(0.35, 600, 2200, gain=0.5))
    yield ("se_skill_orb", -19, glide(0.5, 600, 160, gain=0.4, partials=ROUGH, decay=3, vibrato=0.08),
          hiss(0.2, 2600, 900, gain=0.3))
    yield "se_skill_breath", -20, hiss(1.1, 620, 620, decay=0, attack=0.1, sharpness=1.0, fade=0.1)
    yield ("se_skill_ray", -20,
          *(glide(1.1, pitch, pitch, gain=0.14, decay=0, attack=0.1, vibrato=0.01, fade=0.1)
            for pitch in (440, 660, 882)))
    yield ("se_skill_sanctuary", -18, *chord("strings", (65, 72, 77, 81), 0.8),
           *run("glass", (89, 93), 0.15, 0.3, 0.1, 0.15))
    yield "se_skill_dragon", -18, glide(0.45, 330, 620, partials=ROUGH, decay=2, attack=0.05, vibrato=0.09)
    yield "se_skill_knight", -18, *run("brass", (62, 69, 74), 0.12, 0.15)
    yield "se_skill_thorns", -20, *(hiss(0.07, 700 + 250 * i, 450, 0.05 * i, 0.7) for i in range(5))
    yield "se_skill_shield", -18, *chord("bell", (72, 77, 84), 0.3)
    yield ("se_skill_cry", -17, thud(0.3, 140, gain=0.3),
           glide(0.6, 330, 440, partials=ROUGH, decay=2, attack=0.04, vibrato=0.04),
          hiss(0.4, 1500, 900, gain=0.5))


def _finds():
    yield "se_get_coin_1", -18, *run("glass", (89, 93, 86, 96, 91, 98), 0.055, 0.06)
    yield "se_get_coin_2", -18, *run("glass", (89, 96), 0.045, 0.03)
    yield "se_get_score", -19, *run("marimba", (84, 91), 0.04, 0.04)
    yield "se_get_magnet", -18, glide(0.45, 300, 1200, gain=0.3, partials=ROUGH, decay=2, vibrato=0.08)
    yield "se_get_mana", -18, *(glide(0.12, pitch, pitch * 1.5, 0.07 * i) for i, pitch in enumerate((440, 587, 784)))
    yield "se_get_thunder", -17, hiss(0.25, 2600, 500, gain=0.5), *run("brass", (79, 91), 0.06, 0.12)
    yield "se_get_star", -17, *run("glass", (84, 89, 93, 96, 101), 0.05, 0.1)
    yield "se_get_treasure", -20, thud(0.08, 300, gain=0.4), *run("glass", (77, 84, 86, 93), 0.06, 0.1)
    yield "se_heal", -18, *run("harp", (72, 77, 81, 84), 0.07, 0.2)


def _windows():
    yield "se_click", -25, glide(0.07, 820, 560, partials=WOOD)
    yield "se_tab", -26, glide(0.06, 640, 820, partials=WOOD)
    yield "se_select", -24, *run("marimba", (79, 86), 0.05, 0.05)
    yield "se_open", -25, swish(0.16, 700, 2400, gain=0.3), glide(0.15, 420, 760, 0.02)
    yield "se_close", -25, glide(0.13, 660, 380)
    yield "se_open_jar", -23, glide(0.08, 420, 1100, decay=3)
    yield ("se_equip", -21, thud(0.08, 320, gain=0.4), hiss(0.05, 2200, 1500, gain=0.4),
          *run("bell", (84,), 0, 0.08, 0.04, 0.3))
    yield "se_ability_open", -26, glide(0.05, 900, 1250, partials=WOOD)
    yield "se_status_up", -25, *run("glass", (81, 89), 0.04, 0.03)
    yield "se_upgrade", -22, *run("glass", (81, 89, 93), 0.035, 0.04), glide(0.06, 500, 700, partials=WOOD, gain=0.3)
    yield ("se_wheel_spin", -23,
          *(glide(0.03, 700 + 25 * i, 700 + 25 * i, 0.95 * (i / 15) ** 1.5, 0.4, WOOD) for i in range(16)))


def _rewards():
    yield "se_wheel_spin_complete", -19, *run("glass", (77, 84, 89), 0.06, 0.2)
    yield "se_reward_open", -18, swish(0.2, 800, 3000, gain=0.1), *run("harp", (77, 84, 89, 93), 0.05, 0.2)
    yield ("se_chest_open", -17, thud(0.1, 220), glide(0.25, 170, 300, 0.06, 0.15, ROUGH, 1, vibrato=0.1),
          *run("glass", (84, 89, 93, 96), 0.05, 0.2, 0.3))
    yield "se_gacha_rare", -16, *run("harp", (77, 81, 84), 0.07), *chord("bell", (84, 89, 93), 0.4, 0.21)
    yield ("se_gacha_epic", -14, swish(0.35, 400, 3000, gain=0.2), thud(0.4, 140, 0.3, 0.6),
           hiss(0.3, 3000, 800, 0.3, 0.4),
          *chord("brass", (65, 72, 77, 81), 0.8, 0.3), *run("glass", (89, 93, 96, 101, 105, 108), 0.07, 0.3, 0.35))
    yield "se_upgrade_ruby", -17, *run("bell", (72, 77, 81, 84), 0.07, 0.2)
    yield "se_upgrade_fail", -18, hiss(0.12, 2400, 700), glide(0.5, 660, 280, 0.06, decay=3)
    yield ("se_unlock", -17, thud(0.06, 800, gain=0.3), thud(0.07, 600, 0.09, 0.4),
          *run("glass", (77, 84, 89), 0.08, 0.2, 0.18))
    yield "se_powerup", -17, glide(0.3, 260, 1040, gain=0.25, decay=1), *chord("bell", (77, 84, 89), 0.3, 0.26)
    yield "se_fusion_complete", -15, *run("bell", (77, 77), 0.16, 0.1), *chord("brass", (69, 72, 77, 81), 0.5, 0.32)
    yield "se_purchase", -17, hiss(0.05, 2400, 1600, gain=0.2), *run("bell", (84, 89), 0.09, 0.25, 0.04)
    yield "se_get_monthly", -17, *run("harp", (72, 77, 81, 77, 84), 0.09, 0.2)
    yield ("se_title_start", -16, swish(0.3, 600, 2800, gain=0.12), *run("brass", (65, 69), 0.08, 0.1),
          *chord("brass", (72, 77, 84), 0.4, 0.16))
    yield ("se_userlevel_up", -14, *run("brass", (65, 65, 65, 69, 72), 0.11, 0.06),
          *chord("brass", (69, 72, 77, 81), 0.6, 0.55), *run("glass", (93, 96, 101), 0.07, 0.2, 0.6, 0.25))
    yield ("se_win", -14, *run("brass", (65, 69, 72), 0.12, 0.08), *chord("brass", (65, 72, 77, 81), 0.7, 0.36),
          thud(0.4, 150, 0.36, 0.4))
    yield ("se_lose", -16, *run("brass", (69, 67, 65), 0.3, 0.25), *chord("strings", (57, 62, 65, 69), 0.9, 0.9),
          thud(0.5, 110, 0.9, 0.15), *chord("bell", (69, 74), 0.6, 0.9, 0.2))


# Seconds after which they begin again, while their end still sounds.
LOOPS = {"se_whirlwind": 0.72, "se_skill_breath": 1, "se_skill_ray": 1}


def _make(parts, tail, level, loop):
    wave = np.zeros(max(int(at * RATE) + len(part) for at, part in parts) + int(tail * RATE))
    for at, part in parts:
        wave[int(at * RATE):int(at * RATE) + len(part)] += part
    if tail:
        room([wave], tail, 0.15)
    if loop:
        end = int(loop * RATE)
        wave[:len(wave) - end] += wave[end:]
        wave = wave[:end]
    return leveled(wave, level, 0.4)


def effects():
    """By name: the takes of each. What rewards the player rings in a room; loops and blows are dry."""
    takes = {}
    for Take.number in range(len(PITCHES)):
        for tail, group in ((0, _blows), (0, _battle), (0.6, _moments), (0, _skills), (0, _windows), (0.25, _finds),
                            (0.5, _rewards)):
            for name, level, *parts in group():
                if Take.number == 0 or name in OFTEN:
                    takes.setdefault(name, []).append(
                        _make(parts, tail, level + LEVELS[Take.number], LOOPS.get(name)))
    return takes

#pragma once
#include "framework/save/SaveData.h"

/// The options of this device, the same on every server. Of them only `AutoSkill` and `AutoDash` follow the player to a
/// new device. Change the fields of `Instance()` and save it.
struct OptionSaveData : SaveData<OptionSaveData> {
  static constexpr int32_t CurrentVersion = 0;

  int32_t Version = CurrentVersion;
  float MusicVolume = 0.5f, SeVolume = 0.5f, VoiceVolume = 1;
  int32_t LanguageIndex = 0;         ///< `E_Language`.
  int32_t ResolutionTypeIndex = 0;   ///< `ResolutionType`.
  int32_t PerformanceTypeIndex = 0;  ///< `PerformanceType`.
  int32_t DashTypeIndex = 0;
  bool IsBatterSaveMode = false;
  bool IsIgnoreSleep = false;  ///< Rest mode never begins.
  bool BossChatButtonDeactivate = false;
  bool TouchMove = true;  ///< Otherwise the hero is moved by the pad.
  bool DisableAutoMove = false;
  bool AutoSkill = false, AutoDash = false;
  bool IsNotifyRaidCreate = false;
  bool HideDamage = false, HideDamageFlash = false;
  bool AutoSkillWaitBuff = true;  ///< A skill isn't cast by itself while its buff lasts.
  bool Vibration = false;
  FIELDS(Version, MusicVolume, SeVolume, VoiceVolume, LanguageIndex, ResolutionTypeIndex, PerformanceTypeIndex,
         DashTypeIndex, IsBatterSaveMode, IsIgnoreSleep, BossChatButtonDeactivate, TouchMove, DisableAutoMove,
         AutoSkill, AutoDash, IsNotifyRaidCreate, HideDamage, HideDamageFlash, AutoSkillWaitBuff, Vibration)
  TYPE(Brisolt.UserData.Option.OptionSaveData)

  /// Loaded at the first call.
  static const Ref<OptionSaveData>& Instance();
  /// The next `Instance` loads anew: for a run that moves to another home folder.
  static void Refresh();
  /// Brings a record of another version to the present one and saves it.
  static Ref<OptionSaveData> VersionResolve(Ref<OptionSaveData> record);

  /// Takes the device's language and saves.
  void FirstSetting();
  /// Applies the language too.
  void Save();
  /// From now on texts and their font are those of `LanguageIndex`.
  void ApplyLanguage() const;

  int32_t PerformanceType() const { return PerformanceTypeIndex; }
  int32_t Language() const { return LanguageIndex; }
  int32_t DashType() const { return DashTypeIndex; }
};

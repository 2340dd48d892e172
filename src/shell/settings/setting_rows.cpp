/*
 * Joins the rows of the settings page to the functions that read and write their values. The
 * getters turn what is stored, be it a share, a flag or a performance tier, into a small index,
 * and the setters turn it back, so whoever shows a row need not know where its setting is kept.
 * The same index picks the picture name of the value.
 */
#include "shell/settings/setting_rows.h"

#include <algorithm>

#include "base/numbers/rounding.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/player/local_settings.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "device/system/equipment.h"

namespace shell {

using core::GameManager;
using core::LocalSettings;
using device::SoundManager;

namespace {

// The position is the value, so the order must stay: level 2 shows "middle". Volumes and opacities
// share these five.
constexpr const char* MUSICTEXTNAME[] = {"no", "low", "middle", "high", "strong"};
constexpr const char* QUALITYTEXTNAME[] = {"low", "middle", "high"};
constexpr const char* ANIMATIONTEXTNAME[] = {"turnoff", "turnon"};
constexpr const char* YAOGANTEXTNAME[] = {"YGguding", "YGfree"};

// Of a volume or an opacity between 0 and 1.
constexpr double kLevel = 0.25;
// A quarter is exact in binary, so a stored level survives the way back: 3 * 0.25 = 0.75 gives 3
// again. The clamp keeps a stored share above 1 within the five names: 1.5 would be 6 and becomes
// 4.
int LevelOf(double share) { return std::clamp(base::Cut(share / kLevel), 0, 4); }

int GetQuality(GameManager& game) {
  return std::clamp(game.ground.device.equipment.performance(), 0, 2);
}
void SetQuality(GameManager& game, int tier) { game.ground.device.equipment.SetPerformance(tier); }

// The type of sound is a template argument, so that each instance is a plain function that fits
// the pointers in SettingRow.
template <const char* const& kType>
int GetVolume(GameManager& game) {
  return LevelOf(game.ground.device.sounds.GetSoundVolume(kType));
}
template <const char* const& kType>
void SetVolume(GameManager& game, int level) {
  game.ground.device.sounds.SetSoundVolume(kType, level * kLevel);
}

// Animations count as on until the player has chosen.
int GetAnimation(GameManager& game) {
  return game.ground.cookie.baseCookie()["opState"].boolOr(true);
}
void SetAnimation(GameManager& game, int on) {
  game.ground.cookie.baseCookie().Set("opState", on == 1);
  game.ground.cookie.FlushCookie();
}

template <const std::string_view& kKey>
int GetAlpha(GameManager& game) {
  return LevelOf(game.settings.ReadGameCfg(kKey));
}
template <const std::string_view& kKey>
void SetAlpha(GameManager& game, int level) {
  game.settings.SaveGameCfg(kKey, level * kLevel);
}

int GetStick(GameManager& game) {
  return game.settings.ReadGameCfg(LocalSettings::GAME_CFG_CTL) != 0;
}
void SetStick(GameManager& game, int floats) {
  game.settings.SaveGameCfg(LocalSettings::GAME_CFG_CTL, floats);
}

// The order is fixed by kQualityRow and kButtonAlphaRow, which are positions here: a row put in
// above them must shift both. The number of names must suit the kind: five for a slider, three for
// steps, two for a switch.
constexpr SettingRow kRows[] = {
    {"kuang_quality", "qualityText", SettingRow::kSteps, QUALITYTEXTNAME, GetQuality, SetQuality},
    {"kuang_music", "musicText", SettingRow::kSlider, MUSICTEXTNAME,
     GetVolume<SoundManager::Type_Bgm>, SetVolume<SoundManager::Type_Bgm>},
    {"kuang_sound", "soundEffectText", SettingRow::kSlider, MUSICTEXTNAME,
     GetVolume<SoundManager::Type_Sound>, SetVolume<SoundManager::Type_Sound>},
    {"kuang_animation", "animationText", SettingRow::kSwitch, ANIMATIONTEXTNAME, GetAnimation,
     SetAnimation},
    {"kuang_btnAlpha", "btnAlphaText", SettingRow::kSlider, MUSICTEXTNAME,
     GetAlpha<LocalSettings::GAME_CFG_BTN>, SetAlpha<LocalSettings::GAME_CFG_BTN>},
    {"kuang_danmuAlpha", "danmuAlphaText", SettingRow::kSlider, MUSICTEXTNAME,
     GetAlpha<LocalSettings::GAME_CFG_MSG>, SetAlpha<LocalSettings::GAME_CFG_MSG>},
    {"kuang_yaogan", "yaoganText", SettingRow::kSwitch, YAOGANTEXTNAME, GetStick, SetStick},
};

}  // namespace

std::span<const SettingRow> SettingRows() { return kRows; }

}  // namespace shell

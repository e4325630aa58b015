#pragma once

#include "game/settings/options/SettingsBase.h"

namespace Settings
{

enum class EnemyHpBarType
{
	AlwaysOn = 0,
	Targeted = 1,
	AlwaysOff = 2
};

enum class SinglePlayerVisibility
{
	AlwaysSingle = 0,
	VisibleForFriends = 1,
	VisibleAll = 2
};

enum class HealthBarType
{
	Classic = 0,
	Absolute = 1,
	Percentage = 2
};

// Settings of the game's displays, notifications and assistance.
class GameSettings final : public SettingsBase
{
public:
	static inline Value<bool> m_AutoMelee{true};
	static inline Value<bool> m_Subtitles{true}; // unused: there are no subtitles
	static inline Value<bool> m_ShowFps{false};
	static inline Value<bool> m_ShowObjective{false};
	static inline Value<bool> m_ShowNotifications{true}; // device notifications while the game isn't running
	static inline Value<EnemyHpBarType> m_EnemyBars{EnemyHpBarType::Targeted};
	static inline Value<Settings::SinglePlayerVisibility> m_SinglePlayerVisibility{
	    Settings::SinglePlayerVisibility::VisibleAll};
	static inline Value<HealthBarType> m_HealthBar{HealthBarType::Classic};

	// Whether the weapon fires automatically at what it points at: in every shoot mode but `Button`.
	static bool AutoFire();

	void LoadSettings(const DataParsing::DataNode* inNode) override;
	void SaveSettings(DataParsing::DataNode* outNode) override;
};

} // namespace Settings

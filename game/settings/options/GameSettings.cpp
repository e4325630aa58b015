/*
 * Loads and saves the game options through one list of values and names, and derives automatic
 * fire from the shoot mode in the control settings.
 */
#include "game/settings/options/GameSettings.h"

#include "game/settings/controls/Controlls.h"
#include "game/settings/options/SettingsValues.h"

namespace Settings
{

namespace
{

// Used for both directions, so a new option needs just one line here. Changing a name leaves the
// value in existing files unread.
template <class Visit>
void VisitStoredGame(Visit inVisit)
{
	inVisit(GameSettings::m_AutoMelee, "m_AutoMelee");
	inVisit(GameSettings::m_Subtitles, "m_Subtitles");
	inVisit(GameSettings::m_ShowFps, "m_ShowFps");
	inVisit(GameSettings::m_ShowObjective, "m_ShowObjective");
	inVisit(GameSettings::m_ShowNotifications, "m_ShowNotifications");
	inVisit(GameSettings::m_EnemyBars, "m_EnemyBars");
	inVisit(GameSettings::m_SinglePlayerVisibility, "m_SinglePlayerVisibility");
	inVisit(GameSettings::m_HealthBar, "m_HealthBar");
}

} // namespace

bool GameSettings::AutoFire()
{
	return Controlls::m_ShootMode.Value() != Controlls::ShootMode::Button;
}

void GameSettings::LoadSettings(const DataParsing::DataNode* inNode)
{
	VisitStoredGame(Loader(inNode));
}

void GameSettings::SaveSettings(DataParsing::DataNode* outNode)
{
	VisitStoredGame(Saver(outNode));
}

} // namespace Settings

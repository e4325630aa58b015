#include "game/hud/feed/LogLineHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/hud/feed/LogWeaponsHUD.h"

namespace
{

const engine::Registration<LogLineHUD> LOG_LINE_HUD_REGISTRATION("LogLineHUD");

} // namespace

void LogLineHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_EnemyText", &LogLineHUD::m_EnemyText);
	outType.Field("m_FriendText", &LogLineHUD::m_FriendText);
	outType.Field("m_Back", &LogLineHUD::m_Back);
	outType.Field("m_LogWeaponsHud", &LogLineHUD::m_LogWeaponsHud);
}

void LogLineHUD::SetLine(const std::string& inKiller, const std::string& inVictim, WeaponDefs::WeaponID inWeapon)
{
	m_EnemyText->SetText(inKiller);
	m_FriendText->SetText(inVictim);
	m_Back->SetEnabled(true);
	m_LogWeaponsHud->SetWeaponIcon(inWeapon);
}

void LogLineHUD::Reset()
{
	m_EnemyText->SetText({});
	m_FriendText->SetText({});
	m_Back->SetEnabled(false);
	m_LogWeaponsHud->Reset();
}

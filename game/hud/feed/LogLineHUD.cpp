#include "game/hud/feed/LogLineHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/hud/feed/LogWeaponsHUD.h"

#include <algorithm>

namespace
{

const engine::Registration<LogLineHUD> LOG_LINE_HUD_REGISTRATION("LogLineHUD");

constexpr float MAX_FONT_SIZE = 28.0f;
// Shared by both names. Score and clock begin beyond it.
constexpr float NAMES_WIDTH = 528.0f;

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
	FitNames();
	m_Back->SetEnabled(true);
	m_LogWeaponsHud->SetWeaponIcon(inWeapon);
}

// Each name can use half of the width, plus what the other one leaves free. So a long name can't make the other one
// illegible.
void LogLineHUD::FitNames()
{
	m_EnemyText->SetFontSize(MAX_FONT_SIZE);
	m_FriendText->SetFontSize(MAX_FONT_SIZE);
	const float killer = m_EnemyText->PreferredWidth();
	const float victim = m_FriendText->PreferredWidth();
	const auto sizeFor = [](float inWidth, float inOther) {
		const float room = std::max(NAMES_WIDTH / 2.0f, NAMES_WIDTH - inOther);
		return inWidth > room ? MAX_FONT_SIZE * room / inWidth : MAX_FONT_SIZE;
	};
	m_EnemyText->SetFontSize(sizeFor(killer, victim));
	m_FriendText->SetFontSize(sizeFor(victim, killer));
}

void LogLineHUD::Reset()
{
	m_EnemyText->SetText({});
	m_FriendText->SetText({});
	m_Back->SetEnabled(false);
	m_LogWeaponsHud->Reset();
}

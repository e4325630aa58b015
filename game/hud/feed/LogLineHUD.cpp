#include "game/hud/feed/LogLineHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/hud/feed/LogWeaponsHUD.h"

#include <algorithm>

namespace
{

const engine::Registration<LogLineHUD> LOG_LINE_HUD_REGISTRATION("LogLineHUD");

constexpr float LARGEST_LETTERS = 28.0f;
constexpr float SMALLEST_LETTERS = 14.0f;
// For both names together. The points and the clock lie beyond it.
constexpr float ROOM_FOR_NAMES = 528.0f;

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

void LogLineHUD::FitNames()
{
	const auto setSize = [this](float inSize) {
		m_EnemyText->SetFontSize(inSize);
		m_FriendText->SetFontSize(inSize);
	};
	setSize(LARGEST_LETTERS);
	const float width = m_EnemyText->PreferredWidth() + m_FriendText->PreferredWidth();
	if (width > ROOM_FOR_NAMES)
	{
		setSize(std::max(LARGEST_LETTERS * ROOM_FOR_NAMES / width, SMALLEST_LETTERS));
	}
}

void LogLineHUD::Reset()
{
	m_EnemyText->SetText({});
	m_FriendText->SetText({});
	m_Back->SetEnabled(false);
	m_LogWeaponsHud->Reset();
}

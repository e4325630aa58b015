/*
 * Fills one row of the statistics with a name, a value and, if wanted, the side that the value is
 * about. The SetStat for numbers turns its value into text according to the kind and hands it to
 * the SetStat for texts, which sets the labels. FormatTime is also used by the overview page, so
 * both show times alike.
 */
#include "game/menus/profile/PlayerProfileStat.h"

#include "engine/core/Fields.h"
#include "engine/ui/Label.h"
#include "game/core/text/NumberText.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/widgets/LocalizedText.h"

#include <cmath>

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<PlayerProfileStat> PLAYER_PROFILE_STAT("PlayerProfileStat");

std::string AmountText(float inValue, PlayerProfileStat::StatValueKind inKind)
{
	constexpr int DECIMALS = 3;
	using Kind = PlayerProfileStat::StatValueKind;
	switch (inKind)
	{
	case Kind::Raw:
		return FormatShortNumber(inValue, DECIMALS);
	case Kind::Percents:
		// Expects a value that is already scaled to 100: 75.4 becomes "75 %", while 0.75 would
		// become "1 %".
		return FormatShortNumber(std::nearbyint(inValue), 0) + " %";
	case Kind::Time:
		return PlayerProfileStat::FormatTime(inValue);
	case Kind::Multiplier:
		return "x " + FormatShortNumber(inValue, DECIMALS);
	// Kind::Text has no number to format and gives an empty string.
	default:
		return {};
	}
}

} // namespace

void PlayerProfileStat::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_StatNameLocalizedText", &PlayerProfileStat::m_StatNameLocalizedText);
	outType.Field("m_StatAmountText", &PlayerProfileStat::m_StatAmountText);
	outType.Field("m_AsSideText", &PlayerProfileStat::m_AsSideText);
	outType.Field("m_AsSideLocalizedText", &PlayerProfileStat::m_AsSideLocalizedText);
}

std::string PlayerProfileStat::FormatTime(float inSeconds)
{
	constexpr float MINUTE = 60.0f;
	constexpr float HOUR = 3600.0f;
	constexpr float HOURS_PER_DAY = 24.0f;
	const auto text = [](float inValue) { return FormatShortNumber(inValue, 1); };
	const float hours = inSeconds / HOUR;
	// 95400 seconds are 26.5 hours, shown as 1 day and 2.5 hours. Exactly 24 hours still count as
	// hours.
	if (hours > HOURS_PER_DAY)
	{
		return GetText("PLAYER_PROFILE_DAYS_HOURS", text(std::trunc(hours / HOURS_PER_DAY)),
		               text(std::fmod(hours, HOURS_PER_DAY)));
	}
	if (hours >= 1.0f)
	{
		return GetText("PLAYER_PROFILE_HOURS", text(hours));
	}
	// 150 seconds give 2 minutes and 30 seconds. Exactly 60 stay in seconds.
	if (inSeconds > MINUTE)
	{
		return GetText("PLAYER_PROFILE_MINUTES_SECONDS", text(std::trunc(inSeconds / MINUTE)),
		               text(std::fmod(inSeconds, MINUTE)));
	}
	return GetText("PLAYER_PROFILE_SECONDS", text(inSeconds));
}

void PlayerProfileStat::SetStat(const std::string& inNameKey, float inValue, StatValueKind inKind,
                                const engine::Color& inColor, const std::string& inAsSideKey)
{
	// Has to come first, because this overload hides the side's label, which is shown again below
	// if there is a key.
	SetStat(inNameKey, AmountText(inValue, inKind), inKind);
	if (!inAsSideKey.empty())
	{
		m_AsSideText->Holder().SetActive(true);
		m_AsSideText->SetColor(inColor);
		m_AsSideLocalizedText->SetKey(inAsSideKey);
	}
}

void PlayerProfileStat::SetStat(const std::string& inNameKey, const std::string& inValue, StatValueKind)
{
	m_StatNameLocalizedText->SetKey(inNameKey);
	m_StatAmountText->SetText(inValue);
	m_AsSideText->Holder().SetActive(false);
}

/*
 * Turns the number behind a stat bonus into text for the player. FormatOf picks a number format
 * from the effect type, GetVisualValue applies it, and the description methods insert the result
 * into a localized text whose key is built from the enumerator's name. GetLocalizedDescription
 * goes one step further and appends a coloured difference to another effect of the same type. Only
 * SetValue changes an effect and tells its listeners.
 */
#include "unused/defs/abilities/AbilityEffect.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/core/text/NumberText.h"
#include "game/core/text/TextBase.h"

#include <cmath>

namespace
{

enum class Format
{
	Unknown,
	Whole,
	OneDecimal,
	Percentage
};

Format FormatOf(AbilityEffectType inType)
{
	// Checked first, because the range comparison in the default branch would give a format even
	// to a number that has no enumerator.
	if (inType == AbilityEffectType::Undefined || engine::EnumName(inType).empty())
	{
		return Format::Unknown;
	}
	switch (inType)
	{
	case AbilityEffectType::HpBonus:
	case AbilityEffectType::PowerBonus:
	case AbilityEffectType::StaminaBonus:
	case AbilityEffectType::ExplosiveCarry:
		return Format::Whole;
	case AbilityEffectType::InstantKillCharge:
	case AbilityEffectType::Genesis:
		return Format::OneDecimal;
	case AbilityEffectType::Explorer:
		return Format::Percentage;
	// The order of the enumerators matters here: a new effect that isn't listed above gets its
	// format from its place in the enumeration.
	default:
		// General effects and those of weapons are percentages; the ones in between belong to single abilities.
		return inType < AbilityEffectType::ShockwaveHarm || inType >= AbilityEffectType::WeaponUpgradeDiscount
		           ? Format::Percentage
		           : Format::OneDecimal;
	}
}

std::string EffectKey(AbilityEffectType inType)
{
	return "AbilityEffect_" + std::string(engine::EnumName(inType));
}

// Replaces each "{0}". Nothing else in the text counts as a format, because it comes from data.
std::string Insert(std::string inFormat, const std::string& inValue)
{
	constexpr std::string_view MARK = "{0}";
	// The search goes on behind the inserted value, so a value that contained the mark itself
	// couldn't make the loop endless.
	for (std::size_t place = inFormat.find(MARK); place != std::string::npos;
	     place = inFormat.find(MARK, place + inValue.size()))
	{
		inFormat.replace(place, MARK.size(), inValue);
	}
	return inFormat;
}

} // namespace

void AbilityEffect::Initialize(const AbilityGenData& inData, int)
{
	m_EffectType = inData.Type();
	m_BasicValue = 0.0f;
}

void AbilityEffect::SetValue(float inValue)
{
	const float oldValue = Value();
	if (inValue != oldValue)
	{
		// Value() is the sum of both parts, so only the rest above the basic value is stored: with
		// a basic value of 2, setting 5 stores 3.
		m_AddedValue = inValue - m_BasicValue;
		ValueChanged(*this, EffectValueChangedEventArgs{oldValue, Value()});
	}
}

std::string AbilityEffect::GetVisualValue(AbilityEffectType inType, float inValue)
{
	switch (FormatOf(inType))
	{
	case Format::Whole:
		return FormatNumber(inValue, 0);
	case Format::Percentage:
	{
		const float percentage = inValue * 100.0f;
		// Small percentages keep a decimal: 0.05 is shown as 5 with one decimal, 0.25 as 25 with
		// none. Exactly 10 still gets one.
		return FormatNumber(percentage, percentage > 10.0f ? 0 : 1) + "%";
	}
	case Format::Unknown:
	{
		const std::string_view name = engine::EnumName(inType);
		engine::Log::Warning("Unknown effect type " +
		                     (name.empty() ? std::to_string(static_cast<int>(inType)) : std::string(name)));
		// Leaves the switch, so an unknown type is still shown, with one decimal.
		break;
	}
	case Format::OneDecimal:
		break;
	}
	return FormatNumber(inValue, 1);
}

std::string AbilityEffect::GetSpecialDescription() const
{
	const bool isSpecial =
	    m_EffectType == AbilityEffectType::InstantKillCharge || m_EffectType == AbilityEffectType::Genesis;
	return isSpecial ? TextLocalization::TextBase::Get(EffectKey(m_EffectType)) : "";
}

std::string AbilityEffect::LocalizedDescription() const
{
	const std::string special = GetSpecialDescription();
	return !special.empty() ? special : Insert(TextLocalization::TextBase::Get(EffectKey(m_EffectType)), VisualValue());
}

std::string AbilityEffect::GetNegativeDescription() const
{
	const std::string description = LocalizedDescription();
	// Replaces a leading plus instead of putting the minus in front of it: "+5%" becomes "-5%".
	return "-" + (description.starts_with('+') ? description.substr(1) : description);
}

std::string AbilityEffect::GetLocalizedDescription(const std::vector<const AbilityEffect*>& inOthers) const
{
	const std::string special = GetSpecialDescription();
	if (!special.empty())
	{
		return special;
	}
	// The first effect of the same type decides; later ones are ignored.
	for (const AbilityEffect* other : inOthers)
	{
		if (other->m_EffectType == m_EffectType)
		{
			const std::string comparison = AddComparisonValue(m_EffectType, Value(), other->Value());
			return LocalizedDescription() + (comparison.empty() ? "" : "\n" + comparison);
		}
	}
	return LocalizedDescription();
}

std::string AbilityEffect::AddComparisonValue(AbilityEffectType inType, float inOwnValue, float inOtherValue)
{
	const float difference = inOwnValue - inOtherValue;
	// Differences below 0.001 count as equal, which also hides rounding noise: 0.0005 * 100 is
	// 0.05, less than 0.1.
	if (std::abs(difference) * 100.0f < 0.1f)
	{
		return "";
	}
	const std::string text = GetVisualValue(inType, difference);
	return difference > 0.0f ? "<color=#20FF20>+" + text + "</color>" : "<color=#FF0000>" + text + "</color>";
}

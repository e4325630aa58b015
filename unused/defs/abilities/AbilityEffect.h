/*
 * Holds a stat bonus as the sum of a basic and an added value, together with the parameters that
 * can initialize one. SetValue moves the added part and raises ValueChanged, while the editor
 * methods write the fields directly and raise nothing. The texts are computed from the type and
 * the current sum at each call, so they need no update after a change.
 */
#pragma once

#include "engine/core/Event.h"
#include "unused/defs/abilities/AbilityEffectType.h"

#include <string>
#include <vector>

class AbilityEffect;

// Both are full values as Value() returns them, not just the added part.
struct EffectValueChangedEventArgs
{
	float OldValue;
	float NewValue;
};

// Parameters of a new effect.
class AbilityGenData
{
public:
	AbilityGenData(AbilityEffectType inType, float inModifier) : m_Type(inType), m_Modifier(inModifier) {}

	AbilityEffectType Type() const { return m_Type; }
	float Modifier() const { return m_Modifier; }
	float FixedValue() const { return m_FixedValue; }

	static void Editor_ChangeAbilityType(AbilityGenData& outData, AbilityEffectType inType) { outData.m_Type = inType; }
	static void Editor_ChangeAbilityModifier(AbilityGenData& outData, float inModifier)
	{
		outData.m_Modifier = inModifier;
	}
	static void Editor_ChangeAbilityFixedValue(AbilityGenData& outData, float inValue)
	{
		outData.m_FixedValue = inValue;
	}

private:
	AbilityEffectType m_Type;
	float m_Modifier;
	// Not a constructor parameter: it stays 0 until Editor_ChangeAbilityFixedValue sets it.
	float m_FixedValue = 0.0f;
};

// A stat bonus: its value, and the texts that describe it to the player.
class AbilityEffect
{
public:
	// Raised after the new value is stored, so a listener that calls Value() gets the same number
	// as NewValue.
	engine::Event<AbilityEffect&, const EffectValueChangedEventArgs&> ValueChanged;

	// The whole value counts as added, and the basic value stays 0.
	AbilityEffect(AbilityEffectType inType, float inValue) : m_EffectType(inType), m_AddedValue(inValue) {}
	// Listeners aren't copied.
	AbilityEffect(const AbilityEffect& inOther)
	    : m_EffectType(inOther.m_EffectType), m_BasicValue(inOther.m_BasicValue), m_AddedValue(inOther.m_AddedValue)
	{
	}
	AbilityEffect& operator=(const AbilityEffect&) = delete;

	void Initialize(const AbilityGenData& inData, int inLevel);

	AbilityEffectType Type() const { return m_EffectType; }
	float Value() const { return m_BasicValue + m_AddedValue; }
	void SetValue(float inValue);

	std::string VisualValue() const { return GetVisualValue(m_EffectType, Value()); }
	static std::string GetVisualValue(AbilityEffectType inType, float inValue);
	// Empty for effects without a text of their own.
	std::string GetSpecialDescription() const;
	std::string LocalizedDescription() const;
	std::string GetNegativeDescription() const;
	// Adds the difference to the effect of the same type in `inOthers`, if there is one.
	std::string GetLocalizedDescription(const std::vector<const AbilityEffect*>& inOthers) const;
	static std::string AddComparisonValue(AbilityEffectType inType, float inOwnValue, float inOtherValue);

	void EditorChangeType(AbilityEffectType inType) { m_EffectType = inType; }
	// Shifts Value() too, because the added part stays as it is: with 3 added, a basic value of 2
	// gives 5.
	void EditorChangeBasicValue(float inValue) { m_BasicValue = inValue; }
	float EditorGetBasicValue() const { return m_BasicValue; }

private:
	AbilityEffectType m_EffectType;
	float m_BasicValue = 0.0f;
	// Has no default, so each constructor must set it.
	float m_AddedValue;
};

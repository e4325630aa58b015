#pragma once

#include "game/defs/abilities/AbilityType.h"

struct AbilityCustomData;

// An ability's values, for players and bots alike. They come from the backend; abilities that it doesn't know keep
// these defaults.
struct AbilityValues
{
	float m_RechargeTime = 1.0f; // seconds
	float m_Duration = 10.0f;    // seconds
	float m_Range = 5.0f;        // metres
	float m_Damage = 20.0f;
	float m_Amount = 200.0f; // meaning depends on the ability

	// One of the values grows with the ability's level and rarity.
	void Take(const AbilityCustomData& inData, AbilityType inType, int inLevel);

	// Returns nullptr if the backend has no data for the ability.
	static const AbilityCustomData* Find(AbilityType inType);
};

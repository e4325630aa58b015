#pragma once

#include "game/defs/abilities/AbilityType.h"

struct AbilityCustomData;

// What an ability does, for players and bots alike. The backend says so; whatever it does not know stays as it is here.
struct AbilityValues
{
	float m_RechargeTime = 1.0f; // seconds
	float m_Duration = 10.0f;    // seconds
	float m_Range = 5.0f;        // metres
	float m_Damage = 20.0f;
	float m_Amount = 200.0f; // of what, each ability knows

	void Take(const AbilityCustomData& inData);

	// None without the backend's word.
	static const AbilityCustomData* Find(AbilityType inType);
	// A figure raised by the ability's level and by how rare it is.
	static float ScaleByLevel(int inFigure, const AbilityCustomData& inData, int inLevel, AbilityType inRarityOf);
};

#include "game/abilities/effects/HeavyArmorBuff.h"

#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/HumanGameData.h"
#include "game/core/scene/NetworkingUtilities.h"

#include <algorithm>

HeavyArmorBuff::HeavyArmorBuff(HumanStatus* inStatus, HumanGameData* inData, float inShield)
    : m_Status(inStatus), m_Data(inData)
{
	if (m_Status && NetworkingUtilities::HasAuthority())
	{
		m_Shield = Shield{m_Status->ActualSP(), m_Status->MaximumSP()};
		m_Status->SetMaximumSP(inShield);
		m_Status->SetActualSP(inShield);
	}
	if (m_Data)
	{
		m_Data->SetIsMovementReduced(true);
	}
}

HeavyArmorBuff::~HeavyArmorBuff()
{
	if (m_Status && m_Shield)
	{
		m_Status->SetMaximumSP(m_Shield->Maximum);
		if (!m_Status->IsDeath())
		{
			m_Status->SetActualSP(m_Shield->Actual);
		}
	}
	if (m_Data)
	{
		m_Data->SetIsMovementReduced(false);
	}
}

void HeavyArmorBuff::UpdateMaximumShield(float inShield)
{
	s_MaximumSP = std::max(s_MaximumSP, static_cast<int>(inShield));
}

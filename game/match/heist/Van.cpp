#include "game/match/heist/Van.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "game/characters/health/HumanUtilities.h"
#include "game/characters/records/HumanGameData.h"
#include "game/match/heist/SetAllActive.h"
#include "game/match/heist/VaultDoor.h"
#include "game/match/interaction/TargetInteraction.h"
#include "game/match/modes/HumanGameModeData.h"

namespace
{

const engine::Registration<Van> VAN_REGISTRATION("Van");

} // namespace

void Van::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_TargetInteraction", &Van::m_TargetInteraction);
	outType.Field("m_ObjectsToHide", &Van::m_ObjectsToHide);
	outType.Field("m_TimeToPutBag", &Van::m_TimeToPutBag);
	outType.Field("m_Bags", &Van::m_Bags);
}

void Van::HandleCreated()
{
	if (!m_TargetInteraction)
	{
		m_TargetInteraction = GetComponentInChildren<TargetInteraction>(true);
	}
	if (m_TargetInteraction)
	{
		m_TargetInteraction->SetTargetObject(this);
	}
	else
	{
		engine::Log::Error("The van " + Holder().Name() + " takes no bags: it has no TargetInteraction");
	}
	Reset();
}

engine::SceneObject* Van::TargetTransform() const
{
	return m_TargetInteraction ? &m_TargetInteraction->Holder() : nullptr;
}

void Van::SetState(VanState inState)
{
	if (m_State == inState)
	{
		return;
	}
	m_State = inState;
	Reset();
	SetAllActive(m_ObjectsToHide, inState != VanState::Disabled);
	OnVanStateChanged(*this);
}

void Van::Reset()
{
	m_ContentCount = 0;
	SetAllActive(m_Bags, false);
}

void Van::SetContentCount(int inCount, bool inIsHeard)
{
	if (inCount == m_ContentCount)
	{
		return;
	}
	m_ContentCount = inCount;
	if (inCount == 0)
	{
		Reset();
	}
	// Bags beyond the visible ones still count.
	for (std::size_t i = 0; i < m_Bags.size(); ++i)
	{
		if (m_Bags[i])
		{
			if (auto* door = m_Bags[i]->GetComponent<engine::AudioSource>())
			{
				door->SetPlaysOnWake(inIsHeard);
			}
			m_Bags[i]->SetActive(static_cast<int>(i) < inCount);
		}
	}
	OnVanContentCountChanged(inCount, m_BagSafeDifficulty);
}

bool Van::GetActualStateByTarget(const HumanGameData& inHuman, bool inIsInRange) const
{
	return m_State != VanState::Disabled && inIsInRange && !HumanUtilities::CheckIfCop(&inHuman) &&
	       inHuman.IsCarryingBag();
}

void Van::OnTargetUsed(HumanGameData& outHuman)
{
	outHuman.SetIsCarryingBag(false);
	HumanGameModeData* data = outHuman.GetComponent<HumanGameModeData>();
	if (data != nullptr && data->BagSafe() != nullptr)
	{
		m_BagSafeDifficulty = data->BagSafe()->Difficulty();
		data->SetBagSafe(nullptr);
	}
	ShowBag();
}

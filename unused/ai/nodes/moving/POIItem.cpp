/*
 * Keeps a place in the hands of at most one character and passes that character on to a following
 * place. Waiting work carries an ID and gives up once m_TaskID differs, which is how Unlock and
 * HandleDisabled cancel it. The hand-over changes both locks and the character's ActualPOI without
 * a wait in between.
 */
#include "unused/ai/nodes/moving/POIItem.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "game/ai/framework/HumanBrain.h"

#include <algorithm>
#include <stdexcept>

void POIItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_NextPOIItems", &POIItem::m_NextPOIItems);
	outType.Field("m_RemoveFromScript", &POIItem::m_RemoveFromScript);
}

void POIItem::HandleCreated()
{
	m_Position = Holder().Position();
	m_Direction = Holder().Forward();
}

void POIItem::Lock(HumanBrain* inBrain)
{
	if (m_LockedByHumanBrain)
	{
		throw std::logic_error("POI is already Locked!");
	}
	if (inBrain == nullptr)
	{
		throw std::invalid_argument("Brain is null!");
	}
	m_LockedByHumanBrain = inBrain;
}

void POIItem::Unlock(const HumanBrain* inBrain)
{
	if (!IsLockedBy(inBrain))
	{
		throw std::logic_error("Unlocking with invalid Brain!");
	}
	m_LockedByHumanBrain = nullptr;
	++m_TaskID;
}

engine::Task POIItem::SelectNextAvailablePOI(int inTaskID)
{
	constexpr float RETRY = 0.5f; // seconds
	if (m_RemoveFromScript && m_LockedByHumanBrain)
	{
		m_LockedByHumanBrain->HumanMemory().Script.ScriptOverride = false;
	}
	RandomizePOIs();
	// Polls twice a second while the following places are taken or gone. This place is skipped if
	// it lists itself, as it is still locked.
	while (!m_NextPOIItems.empty() && inTaskID == m_TaskID && m_LockedByHumanBrain)
	{
		for (const engine::Ref<POIItem>& next : m_NextPOIItems)
		{
			if (next && !next->IsLocked())
			{
				SendBrainToPOI(*next, *m_LockedByHumanBrain);
				co_return;
			}
		}
		co_await engine::Seconds(RETRY);
	}
}

void POIItem::RandomizePOIs()
{
	for (std::size_t i = 0; i + 1 < m_NextPOIItems.size(); ++i)
	{
		if (engine::Random::Value() > 0.5f)
		{
			std::swap(m_NextPOIItems[i], m_NextPOIItems[i + 1]);
		}
	}
}

void POIItem::SendBrainToPOI(POIItem& outNext, HumanBrain& inBrain)
{
	// Lock comes first: if it throws, ActualPOI and the present lock are still unchanged.
	outNext.Lock(&inBrain);
	inBrain.HumanMemory().Script.ActualPOI = outNext;
	Unlock(&inBrain);
}

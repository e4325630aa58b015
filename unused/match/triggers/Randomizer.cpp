/*
 * Holds weighted sets of scene objects, with one method to draw an index and another to switch the
 * objects to match it. The manager calls Randommize on the randomizers below it, which draws and
 * switches nothing.
 */
#include "unused/match/triggers/Randomizer.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "game/match/heist/SetAllActive.h"

namespace
{

const engine::Registration<Randomizer> RANDOMIZER_REGISTRATION("Randomizer");
const engine::Registration<RandomizerManager> RANDOMIZER_MANAGER_REGISTRATION("RandomizerManager");

} // namespace

void Randomizer::RandomItem::Describe(engine::RecordDescription<RandomItem>& outRecord)
{
	outRecord.Field("m_SceneObjectsActivate", &RandomItem::m_SceneObjectsActivate);
	outRecord.Field("m_SceneObjectsDeactivate", &RandomItem::m_SceneObjectsDeactivate);
	outRecord.Field("m_Weight", &RandomItem::m_Weight);
}

void Randomizer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Items", &Randomizer::m_Items);
}

int Randomizer::GetRadnomIndex() const
{
	float sum = 0.0f;
	for (const RandomItem& item : m_Items)
	{
		sum += item.m_Weight;
	}
	float draw = engine::Random::Range(0.0f, sum);
	const int last = static_cast<int>(m_Items.size()) - 1;
	// With weights 1, 2, 1 and a draw of 2.5, the first item leaves 1.5, and 2 > 1.5 picks index
	// 1. The last item is never compared: it takes what remains, including a draw equal to the
	// sum.
	for (int i = 0; i < last; ++i)
	{
		const float weight = m_Items[static_cast<std::size_t>(i)].m_Weight;
		if (weight > draw)
		{
			return i;
		}
		draw -= weight;
	}
	return last;
}

void Randomizer::ActivateItem(int inIndex)
{
	for (std::size_t i = 0; i < m_Items.size(); ++i)
	{
		const bool isChosen = static_cast<int>(i) == inIndex;
		SetAllActive(m_Items[i].m_SceneObjectsActivate, isChosen);
		// An object listed by several items ends up as the last of them sets it.
		SetAllActive(m_Items[i].m_SceneObjectsDeactivate, !isChosen);
	}
}

void RandomizerManager::HandleCreated()
{
	for (Randomizer* randomizer : Holder().GetComponentsInChildren<Randomizer>(true))
	{
		randomizer->Randommize();
	}
}

#include "game/match/policies/VansPolicy.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "game/match/heist/Van.h"

#include <algorithm>

VansPolicy::VansPolicy(engine::Component& outOwner) : GameModePolicy(outOwner)
{
	for (Van* van : engine::FindComponents<Van>(true))
	{
		m_Vans.emplace_back(van);
	}
}

void VansPolicy::Release()
{
	GameModePolicy::Release();
	Restart();
}

void VansPolicy::Restart()
{
	m_VanSubscriptions.End();
	m_ChosenVans.clear();
}

void VansPolicy::PrepareForRound()
{
	Restart();
	ChooseVan();
	PrepareVans();
}

void VansPolicy::ChooseVan()
{
	if (!m_Vans.empty())
	{
		const int index = engine::Random::Range(0, static_cast<int>(m_Vans.size()));
		m_ChosenVans.push_back(m_Vans[static_cast<std::size_t>(index)]);
	}
}

void VansPolicy::PrepareVans()
{
	for (const engine::Ref<Van>& van : m_Vans)
	{
		const bool isChosen = std::find(m_ChosenVans.begin(), m_ChosenVans.end(), van) != m_ChosenVans.end();
		van->SetState(isChosen ? Van::VanState::Initialize : Van::VanState::Disabled);
	}
}

void VansPolicy::PrepareChosenVansClient()
{
	Restart();
	for (const engine::Ref<Van>& van : m_Vans)
	{
		m_VanSubscriptions.Add(van->OnVanStateChanged, this, &VansPolicy::OnVanStateChanged);
		if (van->State() != Van::VanState::Disabled)
		{
			m_ChosenVans.push_back(van);
		}
	}
}

void VansPolicy::OnVanStateChanged(Van& inVan)
{
	std::erase_if(m_ChosenVans, [&](const engine::Ref<Van>& inChosen) { return inChosen == &inVan; });
	if (inVan.State() == Van::VanState::Initialize)
	{
		m_ChosenVans.emplace_back(inVan);
	}
	engine::Log::Warning("OnVanStateChanged m_ChosenVans.Count: " + std::to_string(m_ChosenVans.size()));
}

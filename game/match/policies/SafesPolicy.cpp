#include "game/match/policies/SafesPolicy.h"

#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/match/heist/Drill.h"
#include "game/match/modes/GameModeBase.h"

#include <algorithm>
#include <cmath>
#include <iterator>

using DrillState = Drill::DrillState;
using DrillDifficulty = Drill::DrillDifficulty;

namespace
{

bool IsEarlier(const engine::Ref<Drill>& inA, const engine::Ref<Drill>& inB)
{
	return inA->Index() < inB->Index();
}

SafesPolicy::Drills Select(const SafesPolicy::Drills& inDrills, DrillDifficulty inDifficulty)
{
	SafesPolicy::Drills selected;
	std::copy_if(inDrills.begin(), inDrills.end(), std::back_inserter(selected),
	             [&](const engine::Ref<Drill>& inDrill) { return inDrill->Difficulty() == inDifficulty; });
	std::stable_sort(selected.begin(), selected.end(), IsEarlier);
	return selected;
}

bool IsAtWork(const Drill& inDrill)
{
	return inDrill.State() == DrillState::Drilling || inDrill.State() == DrillState::Placing ||
	       inDrill.State() == DrillState::Jamming;
}

} // namespace

SafesPolicy::SafesPolicy(engine::Component& outOwner) : GameModePolicy(outOwner)
{
	for (Drill* drill : engine::FindComponents<Drill>(true))
	{
		m_Drills.emplace_back(drill);
	}
	m_PremiumDrills = Select(m_Drills, DrillDifficulty::Premium);
	m_StandardDrills = Select(m_Drills, DrillDifficulty::Standard);
}

void SafesPolicy::Release()
{
	GameModePolicy::Release();
	Restart();
}

GameModeBase* SafesPolicy::GameMode() const
{
	return dynamic_cast<GameModeBase*>(m_Component.Get());
}

void SafesPolicy::Restart()
{
	m_DrillSubscriptions.End();
	m_ChosenDrills.clear();
	m_DrillCounter = 0;
}

void SafesPolicy::OnDrillStateChanged(Drill& inDrill)
{
	if (NetworkingUtilities::IsServer())
	{
		OnDrillStateChangedServer(inDrill);
	}
	else
	{
		OnDrillStateChangedClient(inDrill);
	}
}

// --- Selecting the drills ---

void SafesPolicy::PrepareForRound()
{
	Restart();
	ChooseDrills();
	PrepareDrills();
}

void SafesPolicy::ChooseDrills()
{
	ChooseDrill(m_PremiumDrills);
	ChooseDrill(m_StandardDrills);
	ChooseAdditionalDrill(m_StandardDrills);
	SortChosen();
	for (std::size_t i = 0; i < m_ChosenDrills.size(); ++i)
	{
		m_ChosenDrills[i]->SetIndex(static_cast<int>(i));
	}
}

void SafesPolicy::ChooseDrill(const Drills& inDrills)
{
	if (!inDrills.empty())
	{
		const int index = engine::Random::Range(0, static_cast<int>(inDrills.size()));
		m_ChosenDrills.push_back(inDrills[static_cast<std::size_t>(index)]);
	}
}

void SafesPolicy::ChooseAdditionalDrill(const Drills& inDrills)
{
	Drills others;
	std::copy_if(inDrills.begin(), inDrills.end(), std::back_inserter(others),
	             [&](const engine::Ref<Drill>& inDrill) { return !IsChosen(*inDrill); });
	ChooseDrill(others);
}

void SafesPolicy::SortChosen()
{
	std::stable_sort(m_ChosenDrills.begin(), m_ChosenDrills.end(),
	                 [](const engine::Ref<Drill>& inA, const engine::Ref<Drill>& inB) {
		                 const bool isPremiumA = inA->Difficulty() == DrillDifficulty::Premium;
		                 const bool isPremiumB = inB->Difficulty() == DrillDifficulty::Premium;
		                 return isPremiumA != isPremiumB ? isPremiumA : IsEarlier(inA, inB);
	                 });
}

bool SafesPolicy::IsChosen(const Drill& inDrill) const
{
	return std::find(m_ChosenDrills.begin(), m_ChosenDrills.end(), &inDrill) != m_ChosenDrills.end();
}

void SafesPolicy::AddChosen(Drill& inDrill)
{
	if (!IsChosen(inDrill))
	{
		m_ChosenDrills.emplace_back(inDrill);
		SortChosen();
	}
}

void SafesPolicy::RemoveChosen(const Drill& inDrill)
{
	std::erase_if(m_ChosenDrills, [&](const engine::Ref<Drill>& inChosen) { return inChosen == &inDrill; });
}

void SafesPolicy::PrepareDrills()
{
	m_DrillCounter = 0;
	m_DrillSubscriptions.End();
	for (const engine::Ref<Drill>& drill : m_Drills)
	{
		drill->SetIsExtraTime(false);
		if (IsChosen(*drill))
		{
			m_DrillSubscriptions.Add(drill->OnDrillStateChanged, this, &SafesPolicy::OnDrillStateChanged);
			drill->SetState(DrillState::Initialize);
		}
		else
		{
			drill->SetState(DrillState::Disabled);
		}
	}
}

void SafesPolicy::SetWaiting()
{
	for (const engine::Ref<Drill>& drill : Drills(m_ChosenDrills))
	{
		drill->SetState(DrillState::Waiting);
	}
}

void SafesPolicy::SetJammed()
{
	for (const engine::Ref<Drill>& drill : m_Drills)
	{
		if (drill->State() == DrillState::Drilling || drill->State() == DrillState::Jamming)
		{
			drill->SetState(DrillState::Jammed);
		}
	}
}

void SafesPolicy::OnDrillStateChangedServer(Drill& inDrill)
{
	switch (inDrill.State())
	{
	case DrillState::Finished:
		++m_DrillCounter;
		if (m_DrillCounter == static_cast<int>(m_ChosenDrills.size()) && GameMode() != nullptr && GameMode()->IsRound())
		{
			GameMode()->SetIsWon(true);
		}
		break;
	case DrillState::Disabled:
		RemoveChosen(inDrill);
		break;
	case DrillState::Jamming:
		// Pauses the clock until the interaction is over.
		++m_ExtraTimeTaskID;
		return;
	default:
		break;
	}
	if (m_IsExtraTime && m_Component)
	{
		m_Component->StartTask(ExtraTimeTask(++m_ExtraTimeTaskID));
	}
}

// --- Extra time ---

engine::Task SafesPolicy::StartExtraTime()
{
	m_IsExtraTime = true;
	// The task counts the working drills before `StartTask` returns.
	m_Component->StartTask(ExtraTimeTask(++m_ExtraTimeTaskID));
	while (m_ExtraCounter != 0)
	{
		co_await engine::NextFrame();
	}
	m_IsExtraTime = false;
}

engine::Task SafesPolicy::ExtraTimeTask(int inTaskId)
{
	m_ExtraCounter = 0;
	GameModeBase* mode = GameMode();
	if (mode == nullptr)
	{
		co_return;
	}
	const engine::Ref<Drill> drill = GetExtraTimeDrill();
	if (!drill)
	{
		mode->SetSecondsLeft(0);
		co_return;
	}
	SetRemainingTime(*drill, *mode);
	while (drill && mode->SecondsLeft() > 0 && inTaskId == m_ExtraTimeTaskID)
	{
		SetRemainingTime(*drill, *mode);
		co_await engine::NextFrame();
	}
}

Drill* SafesPolicy::GetExtraTimeDrill()
{
	Drill* slowest = nullptr;
	for (const engine::Ref<Drill>& drill : m_ChosenDrills)
	{
		drill->SetIsExtraTime(true);
		if (!IsAtWork(*drill))
		{
			continue;
		}
		++m_ExtraCounter;
		if (slowest == nullptr || drill->RemainingTime() > slowest->RemainingTime())
		{
			slowest = drill.Get();
		}
	}
	return slowest;
}

void SafesPolicy::SetRemainingTime(const Drill& inDrill, GameModeBase& outMode)
{
	float seconds = 0.0f;
	switch (inDrill.State())
	{
	case DrillState::Drilling:
		seconds = inDrill.RemainingTime();
		break;
	case DrillState::Jamming:
	case DrillState::Placing:
		seconds = inDrill.RemainingTime() + inDrill.HoldTime() - inDrill.TargetProgressTime();
		break;
	default:
		break;
	}
	outMode.SetSecondsLeft(static_cast<int>(std::ceil(seconds)));
}

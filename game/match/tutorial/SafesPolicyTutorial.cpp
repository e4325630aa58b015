/*
 * Picks one premium drill for the tutorial, gives it fixed times and turns its state changes on
 * the server into analytics steps, prompts and tutorial states. SetTutorialTimes runs both where
 * the drill is chosen and where the client prepares it. PrepareCopRound then overrides one of
 * those times, so it has to come after both. The two first-time flags keep repeated attempts at
 * the safe from being reported again.
 */
#include "game/match/tutorial/SafesPolicyTutorial.h"

#include "game/match/heist/Drill.h"
#include "game/match/tutorial/GameModeTutorial.h"
#include "game/stats/feed/NetTutorialEventListener.h"

#include <algorithm>
#include <utility>

using DrillState = Drill::DrillState;
using Message = NetTutorialEventListener::TutorialMessageType;
using TutorialState = GameModeTutorial::TutorialModeState;

namespace
{

constexpr float TIME_TO_DRILL = 30.0f;
constexpr float TIME_TO_USE = 5.0f;
constexpr float NEVER = 999999.0f;

} // namespace

void SafesPolicyTutorial::SetTutorialTimes(Drill& outDrill)
{
	outDrill.m_TimeToDrill = TIME_TO_DRILL;
	outDrill.m_TimeToPlaceDrill = TIME_TO_USE;
	outDrill.m_TimeToJamDrill = TIME_TO_USE;
	// Jamming the drill is the player's task as police, and ends that half.
	outDrill.m_RandomJam = false;
}

void SafesPolicyTutorial::ChooseDrills()
{
	// Compares heights, so the order of the list matters only for equal ones, where the first
	// wins. An empty list gives end(), and no drill is chosen.
	const auto lowest = std::min_element(m_PremiumDrills.begin(), m_PremiumDrills.end(),
	                                     [](const engine::Ref<Drill>& inA, const engine::Ref<Drill>& inB) {
		                                     return inA->Holder().Position().Y < inB->Holder().Position().Y;
	                                     });
	if (lowest != m_PremiumDrills.end())
	{
		m_ChosenDrills.push_back(*lowest);
		SetTutorialTimes(**lowest);
	}
}

void SafesPolicyTutorial::PrepareChosenDrillsClient()
{
	// The base goes first so that the tutorial's times are the last ones written.
	SafesPolicy::PrepareChosenDrillsClient();
	for (const engine::Ref<Drill>& drill : m_ChosenDrills)
	{
		SetTutorialTimes(*drill);
	}
}

void SafesPolicyTutorial::PrepareCopRound()
{
	for (const engine::Ref<Drill>& drill : m_ChosenDrills)
	{
		// Replaces the 30 from SetTutorialTimes. The times for placing and jamming stay at 5, so
		// the player can still jam the drill.
		drill->m_TimeToDrill = NEVER;
	}
}

void SafesPolicyTutorial::StartDrilling()
{
	for (const engine::Ref<Drill>& drill : Drills(m_ChosenDrills))
	{
		drill->SetState(DrillState::Drilling);
	}
}

void SafesPolicyTutorial::FinishDrilling()
{
	for (const engine::Ref<Drill>& drill : Drills(m_ChosenDrills))
	{
		// Sets the state directly instead of waiting for the drilling time, which PrepareCopRound
		// may have made practically endless.
		drill->SetState(DrillState::Finished);
	}
}

void SafesPolicyTutorial::OnDrillStateChangedServer(Drill& inDrill)
{
	SafesPolicy::OnDrillStateChangedServer(inDrill);
	auto* mode = dynamic_cast<GameModeTutorial*>(GameMode());
	if (mode == nullptr)
	{
		return;
	}
	switch (inDrill.State())
	{
	case DrillState::Drilling:
		OnDrillStarted(*mode);
		break;
	case DrillState::Finished:
		mode->SendDrillingComplete();
		break;
	case DrillState::Jammed:
		GameModeTutorial::SendStep(23, "Player jams safe");
		NetTutorialEventListener::SendTutorialMessageEventToClients(Message::DefendSafe);
		mode->SetTutorialState(TutorialState::Scene4Heister);
		break;
	case DrillState::Jamming:
		// The exchange returns the old flag and clears it, so a player who breaks off and starts
		// again reports step 22 once.
		if (std::exchange(m_IsFirstJamming, false))
		{
			GameModeTutorial::SendStep(22, "Player gets to the safe");
		}
		break;
	case DrillState::Placing:
		if (std::exchange(m_IsFirstPlacing, false))
		{
			GameModeTutorial::SendStep(16, "Player gets to the safe");
		}
		break;
	default:
		break;
	}
}

void SafesPolicyTutorial::OnDrillStarted(GameModeTutorial& outMode) const
{
	// Outside the first round a drill that starts must not set the tutorial back to
	// Scene2SecondCop.
	if (outMode.GameState() == GameModeBase::GameModeState::RoundOne)
	{
		GameModeTutorial::SendStep(17, "Player drills safe");
		outMode.SetTutorialState(TutorialState::Scene2SecondCop);
		NetTutorialEventListener::SendTutorialMessageEventToClients(Message::DrillPlanted);
	}
}

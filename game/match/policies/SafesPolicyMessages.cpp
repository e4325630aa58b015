// Reactions of clients to the states of the drills: the list of safes, the player's voice lines, and what to do next.

#include "engine/core/EnumNames.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/health/HumanUtilities.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/characters/voice/PlayerChatter.h"
#include "game/characters/voice/PlayerChatterManager.h"
#include "game/match/heist/Drill.h"
#include "game/match/modes/GameManager.h"
#include "game/match/policies/SafesPolicy.h"

#include <algorithm>
#include <optional>

using DrillState = Drill::DrillState;

namespace
{

constexpr double MESSAGE_SECONDS = 8.0;

// Only living players comment on drills, and not while they are saying something else.
void PlayLocalChatter(ChatterType inLine)
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const HumanStatus* status = player != nullptr ? player->HumanState() : nullptr;
	PlayerChatterManager* chatter = PlayerChatterManager::Instance();
	if (chatter != nullptr && status != nullptr && !status->IsDeath() &&
	    PlayerChatter::PresentLine(player->Holder()).empty())
	{
		chatter->PlayOnSelf(inLine, false, PlayerDefs::PlayerCharacter::Unknown);
	}
}

// Voice line for a drill's last state change. No line for aborted interactions and late joiners.
std::optional<ChatterType> ChatterForStateChange(const Drill& inDrill)
{
	const DrillState before = inDrill.StateBefore();
	const bool hasWorked = before == DrillState::Drilling || before == DrillState::Jamming;
	switch (inDrill.State())
	{
	case DrillState::Drilling:
		return before == DrillState::Placing ? std::optional(ChatterType::DrillStarted) : std::nullopt;
	case DrillState::Finished:
		return hasWorked ? std::optional(ChatterType::SafeOpen) : std::nullopt;
	case DrillState::Jammed:
		return hasWorked ? std::optional(ChatterType::DrillJammed) : std::nullopt;
	default:
		return std::nullopt;
	}
}

} // namespace

void SafesPolicy::SetIsExtraTime(bool inIsExtraTime)
{
	m_IsExtraTime = inIsExtraTime;
	for (const engine::Ref<Drill>& drill : m_Drills)
	{
		if (drill)
		{
			drill->SetIsExtraTime(inIsExtraTime);
		}
	}
}

void SafesPolicy::PrepareChosenDrillsClient()
{
	Restart();
	for (const Drills* drills : {&m_PremiumDrills, &m_StandardDrills})
	{
		for (const engine::Ref<Drill>& drill : *drills)
		{
			m_DrillSubscriptions.Add(drill->OnDrillStateChanged, this, &SafesPolicy::OnDrillStateChanged);
			if (drill->State() != DrillState::Disabled)
			{
				m_ChosenDrills.push_back(drill);
			}
		}
	}
}

void SafesPolicy::OnDrillStateChangedClient(Drill& inDrill)
{
	if (const std::optional<ChatterType> news = ChatterForStateChange(inDrill))
	{
		PlayLocalChatter(*news);
	}
	switch (inDrill.State())
	{
	case DrillState::Disabled:
		RemoveChosen(inDrill);
		break;
	case DrillState::Initialize:
	case DrillState::Waiting:
		AddChosen(inDrill);
		break;
	default:
		break;
	}
	if (m_Component)
	{
		m_Component->StartTask(SetStateMessage(inDrill));
	}
}

engine::Task SafesPolicy::SetStateMessage(engine::Ref<Drill> inDrill)
{
	while (PlayerGameData::CurrentClient() == nullptr)
	{
		co_await engine::NextFrame();
	}
	if (!inDrill || !m_Component)
	{
		co_return;
	}
	SetMessage(*inDrill);
	++m_MessageTaskID;
	// Counting the events would fail: late joiners find some safes already open, and the state of a round can arrive
	// before its safes.
	const bool areAllOpen =
	    std::all_of(m_ChosenDrills.begin(), m_ChosenDrills.end(),
	                [](const engine::Ref<Drill>& inChosen) { return inChosen->State() == DrillState::Finished; });
	if (areAllOpen)
	{
		SetMessage("All safes are now open!");
	}
	else if (!m_IsBaseMessageShown)
	{
		m_Component->StartTask(ResetMessage(m_MessageTaskID));
	}
}

engine::Task SafesPolicy::ResetMessage(int inTaskId)
{
	co_await engine::Seconds(MESSAGE_SECONDS);
	if (inTaskId == m_MessageTaskID)
	{
		ShowBaseMessage();
	}
}

void SafesPolicy::ShowBaseMessage()
{
	SetMessage(HumanUtilities::LocalIsCop() ? "Guard the safes!" : "Go place the drill at the safes!");
	m_IsBaseMessageShown = true;
}

void SafesPolicy::SetMessage(const Drill& inDrill)
{
	const bool isCop = HumanUtilities::LocalIsCop();
	const std::string safe(engine::EnumName(inDrill.Difficulty()));
	std::string text;
	switch (inDrill.State())
	{
	case DrillState::Initialize:
		SetMessage("");
		return;
	case DrillState::Waiting:
		ShowBaseMessage();
		return;
	case DrillState::Drilling:
		text = isCop ? "The drill was placed at " + safe + " safe! Jam it!" : "Guard the drill at " + safe + " safe!";
		break;
	case DrillState::Finished:
		text = "The " + safe + " safe is now open!";
		break;
	case DrillState::Jammed:
	case DrillState::Jamming:
		text =
		    isCop ? "Guard the " + safe + " safe!" : "The drill has been jammed at " + safe + " safe! Go restart it!";
		break;
	case DrillState::Disabled:
	case DrillState::Placing:
		return;
	}
	SetMessage(text.c_str());
	m_IsBaseMessageShown = false;
}

void SafesPolicy::SetMessage(const char* inText)
{
	if (GameManager* manager = GameManager::Instance())
	{
		manager->SetGameMessage(inText);
	}
}

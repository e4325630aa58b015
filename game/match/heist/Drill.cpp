#include "game/match/heist/Drill.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/characters/health/HumanUtilities.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/ColorDefs.h"
#include "game/match/heist/VaultDoor.h"

#include <algorithm>
#include <utility>

using HumanUtilities::CheckIfCop;

namespace
{

const engine::Registration<Drill> DRILL_REGISTRATION("Drill");

// How a drill can be used in a state: heisters place or repair it, police jam it.
struct DrillUse
{
	Drill::DrillState State;
	TargetKind Kind;
	float Drill::*Seconds; // for players who begin in this state
};

constexpr DrillUse USES[] = {
    {Drill::DrillState::Waiting, TargetKind::Drill, &Drill::m_TimeToPlaceDrill},
    {Drill::DrillState::Placing, TargetKind::Drill, &Drill::m_TimeToPlaceDrill},
    {Drill::DrillState::Jammed, TargetKind::Drill, &Drill::m_TimeToUnjamDrill},
    {Drill::DrillState::Drilling, TargetKind::Jamm, &Drill::m_TimeToJamDrill},
    {Drill::DrillState::Jamming, TargetKind::Jamm, &Drill::m_TimeToJamDrill},
};

// Returns nullptr if the drill can't be used.
const DrillUse* FindUse(Drill::DrillState inState)
{
	const auto* const use = std::ranges::find(USES, inState, &DrillUse::State);
	return use != std::end(USES) ? use : nullptr;
}

} // namespace

void ReadValue(const engine::ValueSource& inSource, Drill::PositiveSeconds& outValue)
{
	float seconds = outValue;
	engine::ReadValue(inSource, seconds);
	if (!(seconds > 0.0f))
	{
		inSource.Fail("the drilling time must be above 0 s");
	}
	outValue = seconds;
}

void Drill::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Vault", &Drill::m_Vault);
	outType.Field("m_Difficulty", &Drill::m_Difficulty);
	outType.Field("m_Index", &Drill::m_Index);
	outType.Field("m_TimeToPlaceDrill", &Drill::m_TimeToPlaceDrill);
	outType.Field("m_TimeToJamDrill", &Drill::m_TimeToJamDrill);
	outType.Field("m_TimeToUnjamDrill", &Drill::m_TimeToUnjamDrill);
	outType.Field("m_TimeToDrill", &Drill::m_TimeToDrill);
	outType.Field("m_RandomJam", &Drill::m_RandomJam);
	outType.Field("m_DrillBody", &Drill::m_DrillBody);
	outType.Field("m_MaxDrilledPos", &Drill::m_MaxDrilledPos);
	outType.Field("m_CopHiddenObjects", &Drill::m_CopHiddenObjects);
	outType.Field("m_Indicator", &Drill::m_Indicator);
	outType.Field("m_Sparks", &Drill::m_Sparks);
	outType.Field("m_DrillSound", &Drill::m_DrillSound);
	outType.Field("m_JammedSound", &Drill::m_JammedSound);
	outType.Field("m_DrillRenderers", &Drill::m_DrillRenderers);
	outType.Field("m_WriteToStencilMaterial", &Drill::m_WriteToStencilMaterial);
}

bool Drill::IsClient()
{
	return !NetworkingUtilities::IsServer();
}

void Drill::HandleCreated()
{
	m_Visuals.HandleDrillCreated();
	if (m_Vault)
	{
		m_Vault->SetDifficulty(m_Difficulty);
		m_Vault->OnRangeChange.Add(this, &Drill::HandleRangeChanged);
	}
}

void Drill::HandleRangeChanged(bool inIsInRange)
{
	m_IsInRange = inIsInRange;
	OnRangeChange(*this, inIsInRange);
}

void Drill::HandleEnabled()
{
	StartTask(WaitForPlayer());
}

engine::Task Drill::WaitForPlayer()
{
	engine::Until somebodyIsThere([] { return PlayerGameData::CurrentClient() != nullptr || !IsClient(); });
	co_await somebodyIsThere;
	if (IsClient() && NetworkingUtilities::IsMultiplayerRunning())
	{
		m_Visuals.ShowToPlayer();
	}
	else
	{
		ResetCounters();
	}
}

void Drill::HandleStarted()
{
	// A late joiner may have received another state by now.
	m_Visuals.ShowState();
}

void Drill::SetState(DrillState inState)
{
	const bool hasChanged = inState != m_State;
	if (hasChanged)
	{
		m_StateBefore = std::exchange(m_State, inState);
	}
	ApplyStateRules();
	m_Visuals.ShowState();
	if (hasChanged)
	{
		OnDrillStateChanged(*this);
	}
}

void Drill::ClientSetState(DrillState inState, bool inIsBeingRepaired)
{
	m_IsJammed = inIsBeingRepaired;
	SetState(inState);
}

void Drill::ApplyStateRules()
{
	const bool isPrepared = m_State == DrillState::Initialize || m_State == DrillState::Waiting;
	m_IsJammed = m_State == DrillState::Jammed || IsBeingRepaired();
	if (isPrepared)
	{
		m_PlayersUsingInteraction.clear();
		m_PlayersEverUsedInteraction.clear();
	}
	if (isPrepared || m_State == DrillState::Finished)
	{
		ResetCounters();
	}
}

void Drill::SetDrilledTime(float inSeconds)
{
	m_Time = inSeconds;
	m_NormalizedTime = m_Time / m_TimeToDrill;
	m_Visuals.PlaceBody(std::min(m_NormalizedTime, 1.0f));
}

void Drill::SetIsExtraTime(bool inIsExtraTime)
{
	m_IsExtraTime = inIsExtraTime;
	if (IsOutOfPlay())
	{
		m_Visuals.ShowDrillIcon(false);
	}
}

engine::Color Drill::DifficultyColor() const
{
	return m_Difficulty == DrillDifficulty::Premium ? ColorDefs::SafeGold : engine::Color();
}

void Drill::ResetCounters()
{
	SetDrilledTime(0.0f);
	m_JamTime = 0.0f;
	m_JammedCounter = 0;
	m_IsRandomJamActive = false;
	m_DrilledCount = 1;
	m_JammedCount = 1;
}

// --- Timers ---

void Drill::HandleUpdate()
{
	if (IsClient())
	{
		m_Visuals.FollowSide();
	}
	if (m_State == DrillState::Jammed && !IsClient())
	{
		ServerCountJammedTime();
	}
	else if (m_State == DrillState::Drilling)
	{
		if (!IsClient())
		{
			ServerCountDrilledTime();
		}
		m_NormalizedTime = m_Time / m_TimeToDrill;
		if (m_NormalizedTime <= 1.0f)
		{
			m_Visuals.PlaceBody(m_NormalizedTime);
		}
		else if (!IsClient())
		{
			SetState(DrillState::Finished);
		}
	}
}

void Drill::ServerCountJammedTime()
{
	m_JamTime += engine::Time::Delta();
	if (m_JamTime >= static_cast<float>(m_JammedCount * TimeForScore))
	{
		OnScoreTimeChanged(*this);
		++m_JammedCount;
	}
}

void Drill::ServerCountDrilledTime()
{
	m_Time += engine::Time::Delta();
	if (m_Time >= static_cast<float>(m_DrilledCount * TimeForScore))
	{
		OnScoreTimeChanged(*this);
		++m_DrilledCount;
	}
}

// --- Interaction ---

bool Drill::GetActualStateByTarget(const HumanGameData& inHuman, bool inIsInRange) const
{
	const bool isUnknown = m_State > DrillState::Placing; // doesn't restrict its use
	return inIsInRange && (isUnknown || GeTargetKind(inHuman) != TargetKind::None) && !IsOutOfPlay();
}

TargetKind Drill::GeTargetKind(const HumanGameData& inHuman) const
{
	const DrillUse* const use = FindUse(m_State);
	return use != nullptr && CheckIfCop(&inHuman) == (use->Kind == TargetKind::Jamm) ? use->Kind : TargetKind::None;
}

float Drill::GetRequiredTime() const
{
	const DrillUse* const use = FindUse(m_State);
	return use != nullptr ? this->*use->Seconds : 0.0f;
}

float Drill::HoldTime() const
{
	return IsBeingRepaired() ? m_TimeToUnjamDrill : GetRequiredTime();
}

void Drill::OnTargetStartedUsing(const std::string& inPlayerId)
{
	m_PlayersUsingInteraction.push_back(inPlayerId);
	if (std::find(m_PlayersEverUsedInteraction.begin(), m_PlayersEverUsedInteraction.end(), inPlayerId) ==
	    m_PlayersEverUsedInteraction.end())
	{
		m_PlayersEverUsedInteraction.push_back(inPlayerId);
	}
	if (m_State == DrillState::Waiting || m_State == DrillState::Jammed)
	{
		SetState(DrillState::Placing);
	}
	else if (m_State == DrillState::Drilling)
	{
		SetState(DrillState::Jamming);
	}
}

void Drill::OnTargetStoppedUsing()
{
	m_PlayersUsingInteraction.clear();
	if (m_State == DrillState::Placing)
	{
		SetState(m_IsJammed ? DrillState::Jammed : DrillState::Waiting);
	}
	else if (m_State == DrillState::Jamming)
	{
		SetState(DrillState::Drilling);
	}
}

void Drill::OnTargetUsed(HumanGameData& outHuman)
{
	const bool isCop = CheckIfCop(&outHuman);
	if (isCop && (m_State == DrillState::Drilling || m_State == DrillState::Jamming))
	{
		m_IsAutoJam = false;
		SetState(DrillState::Jammed);
		++m_JammedCounter;
	}
	else if (!isCop && m_State == DrillState::Jammed)
	{
		SetState(DrillState::Drilling);
	}
	else if (!isCop && m_State == DrillState::Placing)
	{
		SetState(DrillState::Drilling);
		if (m_RandomJam && !m_IsRandomJamActive)
		{
			StartTask(JamAtRandom(++m_TaskID));
		}
	}
}

// --- Random jams ---

engine::Task Drill::JamAtRandom(int inTaskId)
{
	m_IsRandomJamActive = true;
	const float interval = m_TimeToDrill / 3.0f;
	const float spread = interval * 0.5f;
	co_await engine::Seconds(interval + engine::Random::Range(-spread, spread));
	TryRandomJam(1, inTaskId);
	engine::Until drilling([this] { return m_State == DrillState::Drilling; });
	co_await drilling;
	co_await engine::Seconds(interval + engine::Random::Range(-spread, spread));
	TryRandomJam(2, inTaskId);
}

void Drill::TryRandomJam(int inNumber, int inTaskId)
{
	// A jam by police replaces a random one.
	if (m_JammedCounter < inNumber && m_State == DrillState::Drilling && inTaskId == m_TaskID)
	{
		m_IsAutoJam = true;
		SetState(DrillState::Jammed);
	}
}

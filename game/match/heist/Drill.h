#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"
#include "game/match/heist/DrillVisuals.h"
#include "game/match/interaction/ITargetedObject.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class AudioSource;
class Material;
class Renderer;
class ValueSource;
} // namespace engine

class VaultDoor;

// The objective of a round: heisters place it on a safe, police jam it, heisters repair it. The server decides all
// state changes.
class Drill final : public engine::Component, public ITargetedObject
{
public:
	enum class DrillState : int
	{
		Initialize = 0, // prepared for a round
		Waiting = 1,    // can be placed
		Drilling = 2,
		Finished = 3, // the safe is open
		Jammed = 4,
		Disabled = 5, // not used in this match
		Jamming = 6,  // police are jamming it
		Placing = 7   // heisters are placing or repairing it
	};
	enum class DrillDifficulty : int
	{
		None = 0,
		Standard = 1,
		Premium = 3
	};

	// Duration in seconds. Loading fails unless it is positive.
	struct PositiveSeconds
	{
		constexpr PositiveSeconds(float inValue = 10.0f) : Value(inValue) {}
		constexpr operator float() const { return Value; }
		float Value;
	};

	static constexpr int TimeForScore = 15;
	static constexpr float TimeToDrillEasy = 30.0f; // these five aren't used: see m_TimeToDrill below
	static constexpr float TimeToDrillMedium = 45.0f;
	static constexpr float TimeToDrillHard = 60.0f;
	static constexpr float TimeToPlaceDrillGreen = 5.0f;
	static constexpr float TimeToPlaceDrillRed = 10.0f;

	engine::Event<Drill&> OnDrillStateChanged;
	// On the server, for every `TimeForScore` seconds of drilling or being jammed.
	engine::Event<Drill&> OnScoreTimeChanged;
	// True if a player has entered the vault's trigger area, false if they have left it.
	engine::Event<Drill&, bool> OnRangeChange;

	// In seconds, from the drill's template or its level. The tutorial sets its own.
	float m_TimeToPlaceDrill = 5.0f;
	float m_TimeToJamDrill = 10.0f;
	bool m_RandomJam = false;
	float m_TimeToUnjamDrill = 10.0f;
	PositiveSeconds m_TimeToDrill;

	DrillState State() const { return m_State; }
	// Also updates the visuals if the state is the same, but raises events only for changes.
	void SetState(DrillState inState);
	void ClientSetState(DrillState inState, bool inIsBeingRepaired);
	bool IsBeingRepaired() const { return m_State == DrillState::Placing && m_IsJammed; }
	// The state before the last change. Shows whether a state was only restored by an aborted interaction.
	DrillState StateBefore() const { return m_StateBefore; }

	DrillDifficulty Difficulty() const { return m_Difficulty; }
	engine::Color DifficultyColor() const;
	VaultDoor* Vault() const { return m_Vault.Get(); }
	// Identifies the drill in its level.
	int Index() const { return m_Index; }
	// Index among the drills of this match, used for the score.
	int DrillIndex() const { return m_DrillIndex; }
	void SetIndex(int inIndex) { m_DrillIndex = inIndex; }

	// Seconds drilled in this round.
	float DrilledTime() const { return m_Time; }
	// For clients, which receive the value from the server.
	void SetDrilledTime(float inSeconds);
	float NormalizedTime() const { return m_NormalizedTime; }
	float RemainingTime() const { return m_TimeToDrill - m_Time; }
	// Whether the last jam was a random one.
	bool IsAutoJam() const { return m_IsAutoJam; }
	// In extra time, drills can't be placed or repaired any more.
	bool IsExtraTime() const { return m_IsExtraTime; }
	void SetIsExtraTime(bool inIsExtraTime);
	// Whether it can't finish any more, because heisters would have to place or repair it.
	bool IsOutOfPlay() const { return m_IsExtraTime && IsWaitingForHeisters(m_State); }
	static bool IsWaitingForHeisters(DrillState inState)
	{
		return inState == DrillState::Waiting || inState == DrillState::Jammed;
	}
	bool IsInRange() const { return m_IsInRange; }

	// IDs of players and bots: those who are using it now, and all who have in this round.
	const std::vector<std::string>& PlayersUsingInteraction() const { return m_PlayersUsingInteraction; }
	const std::vector<std::string>& PlayersEverUsedInteraction() const { return m_PlayersEverUsedInteraction; }

	// Also true offline.
	static bool IsClient();

	float TargetProgressTime() const override { return m_TargetProgressTime; }
	void SetTargetProgressTime(float inSeconds) override { m_TargetProgressTime = inSeconds; }
	bool GetActualStateByTarget(const HumanGameData& inHuman, bool inIsInRange) const override;
	float GetRequiredTime() const override;
	// Total seconds needed for the current interaction.
	float HoldTime() const;
	void OnTargetUsed(HumanGameData& outHuman) override;
	void OnTargetStartedUsing(const std::string& inPlayerId) override;
	void OnTargetStoppedUsing() override;
	TargetKind GeTargetKind(const HumanGameData& inHuman) const override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleUpdate() override;

private:
	friend class DrillVisuals; // shows the parts that are set in the level

	// Resets timers, score counters and participants as the new state requires.
	void ApplyStateRules();
	engine::Task WaitForPlayer();
	engine::Task JamAtRandom(int inTaskId);
	void TryRandomJam(int inNumber, int inTaskId);
	void HandleRangeChanged(bool inIsInRange);

	void ServerCountJammedTime();
	void ServerCountDrilledTime();
	void ResetCounters();

	// --- Set in the level ---
	engine::Ref<VaultDoor> m_Vault;
	DrillDifficulty m_Difficulty = DrillDifficulty::None;
	int m_Index = 0;
	engine::Ref<engine::SceneObject> m_DrillBody;
	engine::Vector3 m_MaxDrilledPos; // offset of the body when finished
	std::vector<engine::Ref<engine::SceneObject>> m_CopHiddenObjects;
	engine::Ref<engine::SceneObject> m_Indicator;
	engine::Ref<engine::SceneObject> m_Sparks;
	engine::Ref<engine::AudioSource> m_DrillSound;
	engine::Ref<engine::AudioSource> m_JammedSound;
	std::vector<engine::Ref<engine::Renderer>> m_DrillRenderers;
	std::shared_ptr<engine::Material> m_WriteToStencilMaterial;

	// --- Runtime state ---
	DrillVisuals m_Visuals{*this};
	DrillState m_State = DrillState::Initialize;
	DrillState m_StateBefore = DrillState::Initialize;
	float m_Time = 0.0f;
	float m_NormalizedTime = 0.0f;
	float m_JamTime = 0.0f;
	int m_DrilledCount = 1; // number of the next score tick
	int m_JammedCount = 1;
	int m_JammedCounter = 0; // jams by police in this round
	bool m_IsRandomJamActive = false;
	int m_TaskID = 0;        // of JamAtRandom
	bool m_IsJammed = false; // also during a repair
	bool m_IsAutoJam = false;
	bool m_IsExtraTime = false;
	bool m_IsInRange = false;
	int m_DrillIndex = 0;
	float m_TargetProgressTime = 0.0f;
	std::vector<std::string> m_PlayersUsingInteraction;
	std::vector<std::string> m_PlayersEverUsedInteraction;
};

#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"
#include "game/match/interaction/ITargetedObject.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class AudioSource;
class ClipPlayer;
class Material;
class Renderer;
class ValueSource;
} // namespace engine

class VaultDoor;

// What a round turns around: a heister places it on a safe, it works its way in, police jam it, heisters set it going
// again. The server decides every change of its state; clients follow through the same setter and show the same things.
class Drill final : public engine::Component, public ITargetedObject
{
public:
	enum class DrillState : int
	{
		Initialize = 0, // prepared for a round
		Waiting = 1,    // to be placed
		Drilling = 2,
		Finished = 3, // the safe is open
		Jammed = 4,
		Disabled = 5, // not in this match
		Jamming = 6,  // police are at it
		Placing = 7   // heisters are at it, to place or to mend it
	};
	enum class DrillDifficulty : int
	{
		None = 0,
		Standard = 1,
		Premium = 3
	};

	// Seconds that must be more than nothing; a data file with anything else is told so.
	struct PositiveSeconds
	{
		constexpr PositiveSeconds(float inValue = 10.0f) : Value(inValue) {}
		constexpr operator float() const { return Value; }
		float Value;
	};

	static constexpr int TimeForScore = 15;
	static constexpr float TimeToDrillEasy = 30.0f; // these five change nothing: a drill's own times do, below
	static constexpr float TimeToDrillMedium = 45.0f;
	static constexpr float TimeToDrillHard = 60.0f;
	static constexpr float TimeToPlaceDrillGreen = 5.0f;
	static constexpr float TimeToPlaceDrillRed = 10.0f;

	engine::Event<Drill&> OnDrillStateChanged;
	// On the server, for every `TimeForScore` seconds of drilling, and of being jammed.
	engine::Event<Drill&> OnScoreTimeChanged;
	// Somebody came into the vault's trigger area (true), or left it.
	engine::Event<Drill&, bool> OnRangeChange;

	// Seconds, from the drill's template or its level; the tutorial has its own.
	float m_TimeToPlaceDrill = 5.0f;
	float m_TimeToJamDrill = 10.0f;
	bool m_RandomJam = false;
	float m_TimeToUnjamDrill = 10.0f;
	PositiveSeconds m_TimeToDrill;

	DrillState State() const { return m_State; }
	// Shows the state again even if it is the present one, but tells of changes only.
	void SetState(DrillState inState);
	// What it was before the last change: a hold that is let go of leads back to an old state, which is no news.
	DrillState StateBefore() const { return m_StateBefore; }

	DrillDifficulty Difficulty() const { return m_Difficulty; }
	engine::Color DifficultyColor() const;
	VaultDoor* Vault() const { return m_Vault.Get(); }
	// The order of the level's drills.
	int Index() const { return m_Index; }
	// Its place among those of the match; scores are kept by it.
	int DrillIndex() const { return m_DrillIndex; }
	void SetIndex(int inIndex) { m_DrillIndex = inIndex; }

	// Seconds drilled since it was prepared.
	float DrilledTime() const { return m_Time; }
	// For clients, which hear it from the server.
	void SetDrilledTime(float inSeconds);
	float NormalizedTime() const { return m_NormalizedTime; }
	float RemainingTime() const { return m_TimeToDrill - m_Time; }
	// It jammed by itself the last time.
	bool IsAutoJam() const { return m_IsAutoJam; }
	// From now on nobody may place or mend it.
	bool IsExtraTime() const { return m_IsExtraTime; }
	void SetIsExtraTime(bool inIsExtraTime) { m_IsExtraTime = inIsExtraTime; }
	// It waits for heisters who may not come any more, neither to place nor to mend it.
	bool IsOutOfPlay() const { return m_IsExtraTime && IsWaitingForHeisters(m_State); }
	static bool IsWaitingForHeisters(DrillState inState)
	{
		return inState == DrillState::Waiting || inState == DrillState::Jammed;
	}
	bool IsInRange() const { return m_IsInRange; }

	// Ids of players and bots: those who hold on to it now, and all who have since it was prepared.
	const std::vector<std::string>& PlayersUsingInteraction() const { return m_PlayersUsingInteraction; }
	const std::vector<std::string>& PlayersEverUsedInteraction() const { return m_PlayersEverUsedInteraction; }

	// Also true without a network.
	static bool IsClient();

	float TargetProgressTime() const override { return m_TargetProgressTime; }
	void SetTargetProgressTime(float inSeconds) override { m_TargetProgressTime = inSeconds; }
	bool GetActualStateByTarget(const HumanGameData& inHuman, bool inIsInRange) const override;
	float GetRequiredTime() const override;
	// Seconds from the beginning to the end of what somebody is at now.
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
	using Materials = std::vector<std::shared_ptr<engine::Material>>;

	engine::Task WaitForPlayer();
	engine::Task JamAtRandom(int inTaskId);
	void TryRandomJam(int inNumber, int inTaskId);

	// --- Showing a state ---
	void ShowState();
	bool IsBeingMended() const;
	bool IsStuck() const;
	void ShowStandstill();
	void ShowPrepared();
	void ShowWork();
	void ShowRest();
	// The player at this machine plays another side now, or is there at last.
	void FollowSide();
	void HideIndicator();
	void HideIndicatorFrom(bool inIsPolice);
	void ShowEffects(bool inAreOn);
	void CloseVault(bool inAreObjectsVisible);
	void ShowDrillIcon(bool inIsVisible);
	void PlaceBody(float inProgress);
	engine::Task HighlightVault();
	void OutlineVault();
	void AddStencil();
	void HandleContentCountChanged(int inCount);
	void HandleRangeChanged(bool inIsInRange);

	void ServerCountJammedTime();
	void ServerCountDrilledTime();
	void ResetCounters();

	// --- From the level ---
	engine::Ref<VaultDoor> m_Vault;
	DrillDifficulty m_Difficulty = DrillDifficulty::None;
	int m_Index = 0;
	engine::Ref<engine::SceneObject> m_DrillBody;
	engine::Vector3 m_MaxDrilledPos; // how far the body has moved at the end
	std::vector<engine::Ref<engine::SceneObject>> m_CopHiddenObjects;
	engine::Ref<engine::SceneObject> m_Indicator;
	engine::Ref<engine::SceneObject> m_Sparks;
	engine::Ref<engine::AudioSource> m_DrillSound;
	engine::Ref<engine::AudioSource> m_JammedSound;
	std::vector<engine::Ref<engine::Renderer>> m_DrillRenderers;
	std::shared_ptr<engine::Material> m_WriteToStencilMaterial;

	// --- While playing ---
	DrillState m_State = DrillState::Initialize;
	DrillState m_StateBefore = DrillState::Initialize;
	float m_Time = 0.0f;
	float m_NormalizedTime = 0.0f;
	float m_JamTime = 0.0f;
	int m_DrilledCount = 1; // the next score tick
	int m_JammedCount = 1;
	int m_JammedCounter = 0; // by police, since it was prepared
	bool m_IsRandomJamActive = false;
	int m_TaskID = 0;        // of the random jams
	bool m_IsJammed = false; // where an abandoned hold leads back to
	bool m_IsAutoJam = false;
	bool m_IsExtraTime = false;
	bool m_LastLocalCop = false;
	bool m_IsInRange = false;
	int m_DrillIndex = 0;
	float m_TargetProgressTime = 0.0f;
	std::vector<std::string> m_PlayersUsingInteraction;
	std::vector<std::string> m_PlayersEverUsedInteraction;

	engine::Vector3 m_LocalPosition; // of the body at the start
	engine::Ref<engine::ClipPlayer> m_Animation;
	struct VaultRenderer
	{
		engine::Ref<engine::Renderer> Renderer;
		Materials Shared; // as the level has them
		Materials Own;    // with the outline's colour
	};
	std::vector<VaultRenderer> m_VaultRenderers;
	bool m_IsMaterialAdded = false;
};

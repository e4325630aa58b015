#pragma once

#include "game/match/heist/Drill.h"
#include "game/match/heist/IContentState.h"

class TargetInteraction;

// Takes the loot away: heisters throw their bags in.
class Van final : public engine::Component, public ITargetedObject, public IContentState
{
public:
	enum class VanState : int
	{
		Initialize = 0, // it takes part
		Disabled = 1
	};

	engine::Event<Van&> OnVanStateChanged;
	// The new number, and the kind of safe that the last bag came from; only the server knows that one.
	engine::Event<int, Drill::DrillDifficulty> OnVanContentCountChanged;

	VanState State() const { return m_State; }
	// A change empties it.
	void SetState(VanState inState);
	int ContentCount() const override { return m_ContentCount; }
	void SetContentCount(int inCount) override;
	void ShowBag() { SetContentCount(m_ContentCount + 1); }
	// Empty, without a word.
	void Reset();
	// Where to stand to use it; none without its interaction.
	engine::SceneObject* TargetTransform() const;

	float TargetProgressTime() const override { return m_TargetProgressTime; }
	void SetTargetProgressTime(float inSeconds) override { m_TargetProgressTime = inSeconds; }
	bool GetActualStateByTarget(const HumanGameData& inHuman, bool inIsInRange) const override;
	float GetRequiredTime() const override { return m_TimeToPutBag; }
	void OnTargetUsed(HumanGameData& outHuman) override;
	void OnTargetStartedUsing(const std::string&) override {}
	void OnTargetStoppedUsing() override {}
	TargetKind GeTargetKind(const HumanGameData&) const override { return TargetKind::Throw; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	// --- From the level ---
	engine::Ref<TargetInteraction> m_TargetInteraction;
	std::vector<engine::Ref<engine::SceneObject>> m_ObjectsToHide;
	float m_TimeToPutBag = 2.0f;
	std::vector<engine::Ref<engine::SceneObject>> m_Bags; // in the order of delivery

	// --- While playing ---
	int m_ContentCount = 0;
	VanState m_State = VanState::Initialize;
	Drill::DrillDifficulty m_BagSafeDifficulty = Drill::DrillDifficulty::None;
	float m_TargetProgressTime = 0.0f;
};
